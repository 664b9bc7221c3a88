/*
 * Builds the player's controls and places them along one line. Build runs once and sets no
 * horizontal positions; InitializeAudio calls Arrange for each narration, so the line follows the
 * reading direction of the current chapter.
 */
using Norvel.Ui;

namespace Norvel.Templates;

partial class StoryPlayer
{
    public const float Height = 130;

    const float Tool = 88, Play = 104, Inner = 27, Gap = 18, TimeWidth = 96;

    public static StoryPlayer Build(Builder inInside)
    {
        var ground = inInside.Box("Player", Look.Sand, 28).Edge(Anchor.Bottom, Height);
        var player = ground.Object.Add<StoryPlayer>();
        var inside = ground.Inside();
        player.backwardButton = SkipButton(inside, "Backward");
        player.playButton = inside.Tool("Play", "play", Look.Adult, Play);
        player.playButton.Get<Box>()!.Corner = Play / 2;
        player.forwardButton = SkipButton(inside, "Forward");
        player.currentSecText = inside.Text("Now", "", 34, 700, Look.Ink).Size(TimeWidth, 60);
        // The range 0 to 1 holds only until InitializeAudio sets the maximum to the narration's
        // length.
        player.slider = inside.Knob("Position", 0, 1);
        player.slider.Object.Find("track")!.Get<Box>()!.Color = Look.Paper;
        player.audioLengthText = inside.Text("Length", "", 34, 600, Look.InkSoft).Size(TimeWidth, 60);
        player.resetButton = inside.Tool("FromStart", "retry");
        return player;
    }

    static Button SkipButton(Builder inInside, string inName)
    {
        // Both skip buttons share this picture; Arrange mirrors one of them to tell them apart.
        var button = inInside.Tool(inName, "retry");
        button.Dress().Picture!.Size(76, 76);
        button.Dress().Content.Inside().Text("Seconds", "10", 26, 800, Look.Ink).Fill(0, 2, 0, 0);
        return button;
    }

    // The time bar runs in reading direction.
    void Arrange()
    {
        var reading = Reading.Chapter;
        backwardButton.At(reading, Anchor.Left, Inner);
        playButton.At(reading, Anchor.Left, Inner + Tool + Gap);
        forwardButton.At(reading, Anchor.Left, Inner + Tool + Play + 2 * Gap);
        // Three buttons and their gaps come first: 27 + 176 + 104 + 54 = 361.
        var start = Inner + 2 * Tool + Play + 3 * Gap;
        currentSecText.At(reading, Anchor.Left, start);
        resetButton.At(reading, Anchor.Right, -Inner);
        audioLengthText.At(reading, Anchor.Right, -Inner - Tool - Gap);
        // The bar fills what the times leave: it begins at 361 + 96 + 28 = 485 and ends 257 before
        // the other edge.
        slider.Edge(reading, Anchor.Center, Tool, start + TimeWidth + 28, Inner + Tool + Gap + TimeWidth + 28);
        slider.Direction = reading.FromRight ? SliderDirection.RightToLeft : SliderDirection.LeftToRight;
        // Exactly one picture is mirrored, and reading from the right swaps which.
        backwardButton.Dress().Picture!.Mirrored = !reading.FromRight;
        forwardButton.Dress().Picture!.Mirrored = reading.FromRight;
    }
}

/*
 * Creates the intro's controls and stores them in the panel's fields, which playback and skipping
 * then use. The skip button and the waiting message start hidden, until ShowSkipButton and
 * SayThatItTakesLonger reveal them. ArrangeSkip runs from SetSkipText, so the reading direction is
 * read again whenever the text is set.
 */
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Shell.Intro;

partial class IntroPanel
{
    public static IntroPanel Build(Builder inScene)
    {
        var panel = inScene.Add<IntroPanel>("Intro").Fill();
        var inside = panel.Inside();
        panel.introPlayer = inside.Intro();
        panel.showSkipButton = inside.Button("ShowSkip", SKColors.Transparent).Fill();
        var waiting = inside.Group("Waiting").At(Anchor.Bottom, 0, 24).Size(900, 130).Hidden();
        waiting.Inside().BusyLamps(inRadius: 18).At(Anchor.Top);
        panel.waitingLabel = waiting.Inside().Text("Label", "", 36, 700, Look.Ink).At(Anchor.Bottom).Size(900, 60);
        panel.waiting = waiting.Object;
        panel.skipButton = inside.Push("Skip", "Skip", Look.White, Look.Medium).At(Anchor.LowerRight, -48, 48).Width(250);
        var dress = panel.skipButton.Dress();
        panel.skipLabel = dress.Label!;
        dress.Picture = dress.Content.Inside().Image("Glyph").Size(44, 44).Untouchable();
        panel.skipGroup = panel.skipButton.Object.Add<CanvasGroup>();
        panel.skipGroup.Alpha = 0;
        panel.skipGroup.LetPress(false);
        return panel;
    }

    /// <summary>Places the arrow after the text, in reading direction.</summary>
    void ArrangeSkip()
    {
        var (dress, reading) = (skipButton.Dress(), Reading.Program);
        dress.SetGlyph(reading.Onward);
        // The arrow is 44 wide and 32 from the edge, so it takes up 76. The inset of 84 below
        // keeps the text 8 clear of it.
        dress.Picture!.At(reading, Anchor.Right, -32);
        skipLabel.Fill(reading, 32, 0, 84, 0);
    }
}

using Norvel.Play.List;
using Norvel.Ui;

namespace Norvel.Play.Hud;

partial class InGameHUDPanel
{
    const float StoryWidth = 242;

    public static InGameHUDPanel Build(Builder inScene)
    {
        var panel = inScene.Add<InGameHUDPanel>("HUD").Fill();
        panel.Canvas.Order = 2;
        var (inside, reading) = (panel.Inside(), Reading.Chapter);
        panel.returnButton = inside.Tool("Leave", "close").LeadsOut().At(reading, Anchor.UpperLeft, 40, -32);
        panel.exercisesList = inside.Tool("List", "grid").At(reading, Anchor.UpperLeft, 144, -32);
        panel.exerciseBanner = ExerciseBanner.Build(inside).At(reading, Anchor.UpperLeft, 248, -32);
        panel.contactBtn = inside.Tool("Chat", "chat").At(reading, Anchor.UpperRight, -40, -32);
        panel.zoomBtn = inside.Tool("Zoom", "zoom").At(reading, Anchor.UpperRight, -144, -32);
        panel.situationButton = inside.Push("Story", PlayLanguage.Text("PlayStory"), Look.White, Look.Medium with { TextSize = 32 }, "scroll").Size(StoryWidth, 88).At(reading, Anchor.UpperRight, -248, -32);
        var story = panel.situationButton.Dress();
        story.Picture!.Size(46, 46).At(reading, Anchor.Left, 22);
        story.Label!.Fill(reading, 76, 0, 20, 0);
        panel.settingsBtn = inside.Tool("Settings", "gear");
        panel.validate = ValidationButton.Build(inside).At(Anchor.Bottom, 0, 36);
        return panel;
    }

    // In a window taller than 16:9, the button for the next exercise is in this corner.
    void PlaceSettings() => settingsBtn.At(Reading.Chapter, Anchor.LowerRight, PlayableExercisePanel.CardScale(this) > 1 ? -144 : -40, 56);

    // Authors leave with the bar above the screen, so the buttons for leaving and for the chat are hidden. The other buttons move into the gaps.
    void CloseGap()
    {
        returnButton.Hidden();
        contactBtn.Hidden();
        settingsBtn.Hidden();
        zoomBtn.At(Reading.Chapter, Anchor.UpperRight, -40, -32);
        situationButton.At(Reading.Chapter, Anchor.UpperRight, -144, -32);
        exercisesList.At(Reading.Chapter, Anchor.UpperLeft, 40, -32);
        exerciseBanner.At(Reading.Chapter, Anchor.UpperLeft, 144, -32);
    }
}

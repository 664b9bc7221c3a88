using Norvel.Engine;
using Norvel.Pet.Figure;
using Norvel.Ui;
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
        panel.skipButton = inside.Push("Skip", "تخطّي", Look.White, Look.Medium).At(Anchor.LowerRight, -48, 48).Width(250);
        var dress = panel.skipButton.Dress();
        panel.skipLabel = dress.Label!.Fill(32, 0, 84, 0);
        dress.Picture = dress.Content.Inside().Image("Glyph").At(Anchor.Right, -32).Size(44, 44).Untouchable();
        dress.SetGlyph("next");
        panel.skipGroup = panel.skipButton.Object.Add<CanvasGroup>();
        panel.skipGroup.Alpha = 0;
        panel.skipGroup.LetPress(false);
        return panel;
    }
}

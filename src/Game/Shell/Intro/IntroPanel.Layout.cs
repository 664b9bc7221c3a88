using Norvel.Engine;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Intro;

partial class IntroPanel
{
    public static IntroPanel Build(Builder inScene)
    {
        var panel = inScene.Add<IntroPanel>("Intro").Fill();
        var inside = panel.Inside();
        panel.showSkipButton = inside.Button("Show skip", new SKColor(0xFF2C3A6B)).Fill();
        panel.skipButton = inside.Push("Skip", "تخطّي", Look.White, Look.Medium).At(Anchor.LowerRight, -48, 48).Width(240);
        panel.skipLabel = panel.skipButton.Dress().Label!;
        panel.skipGroup = panel.skipButton.Object.Add<CanvasGroup>();
        panel.skipGroup.Alpha = 0;
        panel.skipGroup.Interactable = panel.skipGroup.BlocksPointer = false;
        return panel;
    }
}

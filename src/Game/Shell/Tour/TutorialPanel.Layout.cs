using Norvel.Figure;
using Norvel.Pet;
using Norvel.Ui;

namespace Norvel.Shell.Tour;

partial class TutorialPanel
{
    /// <summary>The sort order: above the whole hub, below the pop-ups.</summary>
    const int Order = 15;

    public static TutorialPanel Build(Builder inScene)
    {
        var (panel, reading) = (inScene.Add<TutorialPanel>("Tour").Fill(), Ui.Reading.Program);
        panel.lesson = Lesson.Build(panel.Inside(), Look.Scrim, Order);
        var front = panel.lesson.Front;
        panel.press = front.Button("Target");
        panel.tumbo = front.Tumbo("Guide").Size(480, 504);
        panel.tumbo.TakesTaps = false;
        panel.speech = SpeechBubble.Build(front, "Speech", true, true, 52).Size(640, 230);
        panel.nextBtn = front.Push("Next", UiTexts.Get("ButtonNext"), Look.Primary, Look.Large).Width(270).At(reading, Anchor.LowerRight, -48, 44);
        panel.nextBtn.Dress().ShowGlyph(reading.Onward, inIsBehind: true);
        panel.nextBtn.TakesEnter = true;
        panel.skipBtn = front.Push("Skip", UiTexts.Get("SkipIntroText"), Look.White, Look.Large).LeadsOut().At(reading, Anchor.LowerRight, -342, 44);
        panel.skipBtn.Width(panel.skipBtn.Dress().Label!.PreferredWidth + 76);
        panel.lesson.Understood.Width(270).At(reading, Anchor.LowerRight, -48, 50);
        panel.lesson.Understood.Dress().ShowGlyph("check");
        return panel;
    }

    /// <summary>Places the pet on the other side of the screen than the button that it explains, and the speech bubble between them.</summary>
    void Arrange(TutorialElement inElement, bool inIsLast)
    {
        var reading = Ui.Reading.Program;
        var isOnRight = inElement.IsAtStart != reading.FromRight;
        tumbo.At(isOnRight ? Anchor.Right : Anchor.Left, isOnRight ? -280 : 280, -12);
        tumbo.Play(TumboState.Happy);
        speech.PointTo(isOnRight);
        speech.Show(UiTexts.Get(inElement.TextId));
        speech.At(Anchor.Center, isOnRight ? -200 : 200, 288 - speech.Rect.Height / 2);
        nextBtn.Object.Active = skipBtn.Object.Active = !inIsLast;
        lesson.Understood.Object.Active = inIsLast;
        lesson.Show(inElement.IsLow ? new LessonStep(inElement.Target, 0.5f + 0.28f * reading.Way, 1, FromAbove: true) : new LessonStep(inElement.Target, 0.58f, 0));
    }

    /// <summary>
    /// Keeps an invisible button above the one that is explained, wherever that is in the window. A press on it continues the tour.
    /// </summary>
    protected override void OnUpdate()
    {
        if (shown is not { Target: { Rect: var target } thing } || !thing.IsAlive()) return;
        press.Size(target.Width, target.Height);
        press.Rect.Position = target.ToWorld(target.Center);
    }
}

using System.Numerics;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Pet.Choice;

/// <summary>A hand shows how to see other pets and how to choose one, until the pupil has understood. Whoever does it alone has understood, too.</summary>
sealed class ChoiceTutorial : Component
{
    /// <summary>The panel itself has 10.</summary>
    const int Above = 11;

    SelectTumboDialog dialog = null!;
    Button submit = null!, stopBgTutorialBtn = null!;
    CanvasGroup front = null!;
    Text tutorialText = null!;
    HandIndicator handIndicator = null!;
    Button? lifted;
    string key = "";

    internal static ChoiceTutorial Build(Builder inInside, SelectTumboDialog inDialog, Button inSubmit)
    {
        var scrim = inInside.Button("Scrim", Look.Scrim).Fill().Hidden();
        var tutorial = inInside.Add<ChoiceTutorial>("Tutorial").Size(0, 0);
        (tutorial.dialog, tutorial.submit, tutorial.stopBgTutorialBtn) = (inDialog, inSubmit, scrim);
        tutorial.front = inInside.Group("Explained").Fill().Hidden();
        var (front, reading) = (tutorial.front.Inside(), Reading.Program);
        var bubble = front.Box("Bubble", Look.Paper, 40).At(Anchor.Top, 0, -40).Size(1000, 116).Untouchable();
        tutorial.tutorialText = bubble.Inside().Text("Words", "", 44, 700, Look.Ink).Fill(32, 0, 32, 0);
        tutorial.tutorialText.Overflow = TextOverflow.Shrink;
        var understood = front.Push("Understood", UiTexts.Get("TutorialUnderstood"), Look.White, Look.Large).Width(224).At(reading, Anchor.UpperRight, -48, -40);
        tutorial.handIndicator = HandIndicator.Build(front);
        understood.OnClick += tutorial.StopTutorial;
        scrim.OnClick += tutorial.StopTutorial;
        foreach (var own in (Button[])[inDialog.MoveLeftButton, inDialog.MoveRightButton]) own.OnClick += tutorial.StopTutorial;
        return tutorial;
    }

    public void Check(string inKey)
    {
        key = inKey;
        var known = Host.Settings.Get(key);
        Host.Log.Info($"Tumbo Tutorial Key {key} {known}");
        if (known.Length == 0) PlayTutorial();
        else Rest();
    }

    void PlayTutorial()
    {
        Show(true);
        handIndicator.MoveTo(
        [
            Point(dialog.MoveRightButton, "PetChoiceTutorialArrow", () => dialog.Step(1)),
            Point(dialog.MoveLeftButton, "PetChoiceTutorialArrow", () => dialog.Step(-1)),
            Point(submit, "PetChoiceTutorialButton")
        ], true);
    }

    HandPosition Point(Button inButton, string inText, Action? inThen = null)
    {
        var rect = inButton.Rect;
        return new HandPosition(rect.ToWorld(rect.Center + new Vector2(rect.Width * 0.3f, -rect.Height * 0.3f)), inThen, () =>
        {
            if (lifted != null) Lift(lifted, null);
            lifted = inButton;
            Lift(lifted, Above);
            tutorialText.Value = UiTexts.Get(inText);
        });
    }

    /// <summary>Over the dark, beside the pets, lies only what the hand points at.</summary>
    static void Lift(Component inThing, int? inOrder) => (inThing.Get<Canvas>() ?? inThing.Object.Add<Canvas>()).Order = inOrder;

    void Show(bool inPlays)
    {
        stopBgTutorialBtn.Object.Active = front.Object.Active = inPlays;
        dialog.LetTouch(!inPlays);
        Lift(dialog.Row, inPlays ? Above : null);
        Lift(front, inPlays ? Above + 1 : null);
        if (inPlays) return;
        if (lifted != null) Lift(lifted, null);
        lifted = null;
        handIndicator.StopAnimation(false);
    }

    /// <summary>It comes again the next time.</summary>
    public void Rest() => Show(false);

    public void StopTutorial()
    {
        if (!front.Object.Active) return;
        Rest();
        Host.Settings.Set(key, "true");
    }
}

using Norvel.Ui;

namespace Norvel.Pet.Choice;

/// <summary>
/// Shows a pupil how to look at other pets and how to choose one, until the pupil has closed the lesson, pressed an arrow or chosen a pet.
/// </summary>
sealed class ChoiceTutorial : Component
{
    /// <summary>The sort order of the dark layer: above the panel, which has 10.</summary>
    const int Above = 11;

    SelectTumboDialog dialog = null!;
    Button submit = null!;
    Lesson lesson = null!;
    Text tutorialText = null!;
    string key = "";

    internal static ChoiceTutorial Build(Builder inInside, SelectTumboDialog inDialog, Button inSubmit)
    {
        var lesson = Lesson.Build(inInside, Look.Scrim, Above);
        var tutorial = lesson.Object.Add(new ChoiceTutorial { dialog = inDialog, submit = inSubmit, lesson = lesson });
        lesson.Understood.At(Reading.Program, Anchor.UpperRight, -48, -40);
        var bubble = lesson.Front.Box("Bubble", Look.Paper, 40).At(Anchor.Top, 0, -40).Size(1000, 116).Untouchable();
        tutorial.tutorialText = bubble.Inside().Text("Words", "", 44, 700, Look.Ink).Fill(32, 0, 32, 0);
        tutorial.tutorialText.Overflow = TextOverflow.Shrink;
        lesson.OnUnderstood += tutorial.StopTutorial;
        foreach (var own in (Button[])[inDialog.MoveLeftButton, inDialog.MoveRightButton]) own.OnClick += tutorial.StopTutorial;
        return tutorial;
    }

    public void Check(string inKey)
    {
        key = inKey;
        var known = Host.Settings.Get(key);
        Host.Log.Info($"Tumbo Tutorial Key {key} {known}");
        if (known.Length == 0) PlayTutorial();
        else StopUnseen();
    }

    void PlayTutorial()
    {
        dialog.LetTouch(false);
        lesson.Begin(dialog.Row);
        lesson.Show(Point(dialog.MoveRightButton, "PetChoiceTutorialArrow", () => dialog.Step(1)), Point(dialog.MoveLeftButton, "PetChoiceTutorialArrow", () => dialog.Step(-1)),
            Point(submit, "PetChoiceTutorialButton"));
    }

    LessonStep Point(Button inButton, string inText, Action? inThen = null) => new(inButton, 0.8f, 0.2f, () => tutorialText.Value = UiTexts.Get(inText), inThen);

    /// <summary>Ends the lesson without storing that the pupil has seen it, so it is shown again the next time.</summary>
    public void StopUnseen()
    {
        dialog.LetTouch(true);
        lesson.End();
    }

    public void StopTutorial()
    {
        if (!lesson.IsRunning) return;
        StopUnseen();
        Host.Settings.Set(key, "true");
    }
}

using Norvel.Figure;

namespace Norvel.Ui;

/// <summary>Shown when there is nothing to list, or when something has failed: the pet Tumbo, a sentence, and a button to go on.</summary>
public sealed class EmptyNote : Component
{
    public TumboFigure Tumbo { get; private set; } = null!;
    public Text Title { get; private set; } = null!;
    public Text Message { get; private set; } = null!;
    public Button Button { get; private set; } = null!;

    /// <summary>Creates the note for data that could not be loaded. Its button is for a retry.</summary>
    public static EmptyNote BuildFailure(Builder inInside) =>
        Build(inInside, "Note", TumboState.WrongAnswer, UiTexts.Get("SomethingWrongTitle"), UiTexts.Get("SomethingWrongText"), UiTexts.Get("ButtonTryAgain"));

    /// <param name="inButton">The button's text. Empty if the screen offers another way to go on.</param>
    public static EmptyNote Build(Builder inInside, string inName, TumboState inState, string inTitle, string inMessage = "", string inButton = "")
    {
        var note = inInside.Add<EmptyNote>(inName).Size(1000, 860);
        var inside = note.Inside();
        note.Tumbo = inside.Tumbo("Tumbo").At(Anchor.Top).Size(400, 420);
        note.Tumbo.Play(inState);
        // The pet must not smile beside an error.
        note.Tumbo.OnEnded += ended =>
        {
            if (ended == TumboState.WrongAnswer) note.Tumbo.Play(TumboState.Sad);
        };
        note.Title = inside.Text("Title", inTitle, 56, 800, Look.Ink).At(Anchor.Top, 0, -440).Size(1000, 90);
        note.Message = inside.Text("Message", inMessage, 36, 500, Look.InkSoft).At(Anchor.Top, 0, -530).Size(1000, 60);
        note.Title.Overflow = note.Message.Overflow = TextOverflow.Shrink;
        note.Button = inside.Push("On", inButton, Look.Primary, Look.Huge).At(Anchor.Top, 0, -630).Size(600, 128);
        note.Button.Object.Active = note.Button.TakesEnter = inButton.Length > 0;
        return note;
    }
}

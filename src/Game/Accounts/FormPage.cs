using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Fields;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts;

/// <summary>A page of the parent's home with a form on a card. If a save fails, the form keeps its values, and its button retries.</summary>
public abstract class FormPage : AppPanel, IForm
{
    protected const float Width = 858, Edge = 40, Inner = Width - 2 * Edge, Label = FieldVerbs.LabelHeight, Field = 88;
    const float Top = 145;

    RefusedNote note = null!;

    public Button returnButton = null!, submit = null!;

    protected Text Title { get; private set; } = null!;
    protected Box Card { get; private set; } = null!;
    /// <summary>The ids of the title above the card and of the text on its button.</summary>
    protected abstract (string title, string submit) Words { get; }

    /// <param name="inWidth">The width of the card. If it is wider than usual, its title may take the width of the screen.</param>
    protected static T Begin<T>(Builder inScene, string inName, int inOrder, float inHeight, float inNoteTop, float inSubmitTop, float inWidth = Width) where T : FormPage, new()
    {
        // The box keeps taps from the screen behind.
        var panel = inScene.Box(inName, Look.Cream).Fill().Object.Add<T>();
        panel.Canvas.Order = inOrder;
        panel.Inside().Scenery(SceneryKind.Parent);
        var column = panel.Inside().Group("Column").Size(Width, 1080);
        if (inWidth > Width) column.Edge(Anchor.Center, 1080, 48, 48);
        var reading = Reading.Program;
        panel.returnButton = column.Inside().Tool("Back", reading.Back).LeadsOut().Framed(false).At(reading, Anchor.UpperLeft, 0, -26);
        panel.Title = column.Inside().Text("Title", UiTexts.Get(panel.Words.title), 60, 800, Look.Ink, reading.Start).Edge(reading, Anchor.Top, 88, 116, 0, 26);
        panel.Title.Overflow = TextOverflow.Shrink;
        panel.Card = column.Inside().Card("Card", 40, inFloats: true).Size(inWidth, inHeight).At(Anchor.Top, 0, -Top);
        panel.submit = panel.Card.Inside().Push("Save", UiTexts.Get(panel.Words.submit), Look.Adult).At(Anchor.Top, 0, -inSubmitTop).Width(inWidth - 2 * Edge);
        panel.note = RefusedNote.Build(panel.Card.Inside(), inWidth - 2 * Edge).At(Anchor.Top, 0, -inNoteTop);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        returnButton.OnClick += () => UnsavedForms.Leave(Close, this);
        submit.OnClick += Submit;
        // As the last sibling, the button comes after the fields when the Tab key is pressed.
        submit.Object.SiblingIndex = int.MaxValue;
    }

    public virtual void Close()
    {
        if (IsOpen) ClosePanel();
    }

    protected void Submit()
    {
        if (!IsOpen || !submit.IsInteractable) return;
        ShowRefusal("");
        UpdateData();
    }

    public abstract void UpdateData();

    public abstract bool IsUnsaved { get; }

    /// <summary>True when all fields are valid and there is something to save.</summary>
    public abstract bool IsValid();

    protected void SetSubmit() => submit.Interactable = IsValid();

    /// <summary>Removes the message about the last failed save, and enables the button if there is something valid to save.</summary>
    protected void Changed()
    {
        ShowRefusal("");
        SetSubmit();
    }

    /// <param name="inTextId">The id of the text that says what was refused and what to do. Empty to remove the message.</param>
    public virtual void ShowRefusal(string inTextId)
    {
        note.Show(inTextId);
        submit.Dress().Label!.Value = UiTexts.Get(inTextId.Length > 0 ? "ButtonTryAgain" : Words.submit);
    }
}

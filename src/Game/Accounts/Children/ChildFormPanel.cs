using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts.Children;

/// <summary>A page of the parent's home with the form of one child. What could not be saved stays in it.</summary>
public abstract class ChildFormPanel : AppPanel
{
    const float Edge = 55, CardWidth = ProfileFieldsManager.Width + 2 * Edge, CardHeight = 874;

    RefusedNote note = null!;
    Text title = null!;
    string refusal = "";

    public ProfileFieldsManager profileFieldsManager = null!;
    public Button returnButton = null!, submit = null!;

    /// <summary>Above the fields, and on the button that saves.</summary>
    protected abstract (string title, string submit) Words { get; }

    protected static T Build<T>(Builder inScene, string inName, bool inIsNew) where T : ChildFormPanel, new()
    {
        // The empty face keeps taps from what lies behind.
        var panel = inScene.Box(inName, Look.Cream).Fill().Object.Add<T>();
        panel.Canvas.Order = 10;
        panel.Inside().Scenery(SceneryKind.Parent);
        var page = panel.Inside().Group("Page").Edge(Anchor.Center, 1080).Inside();
        panel.returnButton = page.Tool("Back", "back").LeadsOut();
        panel.title = page.Text("Title", "", 60, 800, Look.Ink);
        panel.title.Overflow = TextOverflow.Shrink;
        var card = page.Card("Card", 40, inFloats: true).Size(CardWidth, CardHeight).At(Anchor.Top, 0, -168).Inside();
        panel.submit = card.Push("Save", "", Look.Adult).Size(424, 112);
        panel.note = RefusedNote.Build(card, ProfileFieldsManager.Width).At(Anchor.Bottom, 0, 176);
        // Last: its lists open over the button.
        panel.profileFieldsManager = ProfileFieldsManager.Build(card, "Fields", inIsNew).At(Anchor.Top, 0, -40);
        return panel;
    }

    public override void Initialize(Application app)
    {
        profileFieldsManager.Initialize();
        base.Initialize(app);
        profileFieldsManager.OnChanged += UpdateSubmitButton;
        profileFieldsManager.OnSubmitted += Submit;
        returnButton.OnClick += Close;
        submit.OnClick += Submit;
    }

    protected void Open(UserModel inChild)
    {
        profileFieldsManager.BindData(inChild);
        Say("");
        UpdateSubmitButton();
        OpenPanel();
    }

    public void UpdateSubmitButton() => submit.Interactable = profileFieldsManager.HasValidFields();

    public virtual void Close()
    {
        if (IsOpen) ClosePanel();
    }

    void Submit()
    {
        if (!IsOpen || !submit.IsInteractable) return;
        Say("");
        OnClickSubmit();
    }

    public abstract void OnClickSubmit();

    /// <summary>The back-end did not take it, or nobody knows whether it did.</summary>
    /// <param name="inTextId">What to do.</param>
    public void SayNotSaved(string inTextId) => Say(inTextId);

    void Say(string inRefusal)
    {
        refusal = inRefusal;
        note.Say(refusal);
        submit.Dress().Label!.Value = refusal.Length > 0 ? UiTexts.Get("ButtonTryAgain") : Words.submit;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        var reading = Reading.Program;
        returnButton.At(reading, Anchor.UpperLeft, 48, -36).Dress().SetGlyph(reading.Back);
        title.Anchor = reading.Start;
        title.Edge(reading, Anchor.Top, 88, 164, 48, 36);
        submit.At(reading, Anchor.LowerRight, -Edge, 44);
        profileFieldsManager.Arrange();
        ShowTitle();
        Say(refusal);
    }

    protected void ShowTitle() => title.Value = Words.title;
}

using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Exercises.Settings;

/// <summary>
/// The panel on which authors lay out a question, or one of its pieces, while they look at it. Whoever shows questions to
/// authors has one and hands it the <see cref="LayoutSettings"/> of the template that plays.
/// </summary>
public sealed partial class SelectableTemplatesSettings : Component
{
    Box body = null!, refusal = null!;
    Image mark = null!;
    Text title = null!;
    ScrollView rows = null!;
    Button closeButton = null!, againButton = null!;
    // All questions of a kind share their settings: this tells them apart, and a layout from what the author made of it since.
    int shown;
    LayoutSettings? settings, all;
    SelectableTemplatesSettings? piece;
    Action? leave;
    bool isOpen, isUnsaved;

    public Button settingsButton = null!, saveButton = null!;
    public Text saveMessage = null!;

    public bool IsOpen => body.Object.Active;
    /// <summary>Of the piece that was chosen, below those of the question.</summary>
    public SelectableTemplatesSettings? Piece => piece is { Object.Active: true } ? piece : null;

    protected override void OnCreated()
    {
        settingsButton.OnClick += Open;
        closeButton.OnClick += Close;
        saveButton.OnClick += SaveChanges;
        againButton.OnClick += SaveChanges;
    }

    /// <summary>Works on these settings from now on; nothing is seen of the panel where there is nothing to set.</summary>
    public void Initialise(LayoutSettings? inSettings)
    {
        KeepChanges();
        shown++;
        if (all != null) all.OnPieceChanged -= ShowPiece;
        all = inSettings;
        if (all != null) all.OnPieceChanged += ShowPiece;
        settings = inSettings is { Rows.Count: > 0 } ? inSettings : null;
        Object.Active = inSettings != null;
        if (settings != null)
        {
            title.Value = settings.Title.Length > 0 ? settings.Title : UiTexts.Get("SettingsPage");
            BuildRows(settings);
            Say("", isChanged: false);
        }
        Show(isOpen);
        ShowPiece();
    }

    public void Open()
    {
        Show(true);
        if (!HasRoomFor(piece)) all?.Choose(null);
        Stack();
    }

    public void Close()
    {
        Show(false);
        leave?.Invoke();
        Stack();
    }

    void Show(bool inOpen)
    {
        isOpen = inOpen;
        body.Object.Active = settings != null && inOpen;
        settingsButton.Object.Active = settings != null && !inOpen && leave == null;
    }

    void ShowPiece()
    {
        if (all?.Piece is { } chosen)
        {
            piece ??= Host.Build(Object, Build);
            piece.leave = () => all?.Choose(null);
            piece.isOpen = true;
            piece.Initialise(chosen);
            // Both are seen whole, or the question's own settings fold up.
            if (!HasRoomFor(piece)) Show(false);
        }
        else piece?.Initialise(null);
        Stack();
    }

    void Change(LayoutRow inRow, float inValue)
    {
        shown++;
        inRow.Set(inValue);
        Say("SettingsNotYet", isChanged: true);
    }

    /// <summary>Saves what was changed, before the author goes on to something else.</summary>
    public void KeepChanges()
    {
        if (isUnsaved) SaveChanges();
        piece?.KeepChanges();
    }

    /// <summary>Forgets what was changed: the question that it belongs to is another one by now.</summary>
    public void DropChanges()
    {
        isUnsaved = false;
        piece?.DropChanges();
    }

    public void SaveChanges()
    {
        if (settings is not { } saved) return;
        Say("SettingsSaving", isChanged: false);
        // The author may have gone on meanwhile.
        var mine = shown;
        saved.Save(() => { if (mine == shown && IsAlive()) Say("SettingsSaved", isChanged: false, Look.LeafLip); },
            () => { if (mine == shown && IsAlive()) Say("SettingsNotSaved", isChanged: true, Look.CoralLip); });
    }

    bool IsAlive() => this.OrNull() != null;

    void Say(string inTextId, bool isChanged, SkiaSharp.SKColor? inColor = null)
    {
        isUnsaved = isChanged;
        saveMessage.Value = inTextId.Length == 0 ? "" : UiTexts.Get(inTextId);
        saveMessage.Color = inColor ?? Look.InkSoft;
        var isRefused = isChanged && inColor != null;
        mark.Object.Active = inColor != null;
        if (inColor is { } ink) mark.Picture = Host.Pictures.Glyph(isRefused ? "warn" : "check", ink);
        saveMessage.Edge(Anchor.Bottom, StaffLook.Control, inColor == null ? MessageStart : MessageStart + 34, 190, 18);
        refusal.Object.Active = againButton.Object.Active = isRefused;
        saveButton.Object.Active = !isRefused;
        saveButton.Dress().Colours = isChanged ? StaffLook.Next : StaffLook.White;
    }
}

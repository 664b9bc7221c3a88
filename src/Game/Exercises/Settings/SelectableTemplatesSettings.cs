using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Exercises.Settings;

/// <summary>
/// The panel on which authors arrange a question, or one of its pieces, while they see the result. The screen on which
/// authors try out a question passes it the <see cref="LayoutSettings"/> of the current exercise.
/// </summary>
public sealed partial class SelectableTemplatesSettings : Component
{
    Box body = null!, refusal = null!;
    Image mark = null!;
    Text title = null!;
    ScrollView rows = null!;
    Button closeButton = null!, againButton = null!;
    // Counts the questions shown and the values changed. When a save ends, this number tells whether its message still applies.
    int shown;
    LayoutSettings? settings, all;
    SelectableTemplatesSettings? piece;
    Action? leave;
    bool isOpen, isUnsaved;

    public Button settingsButton = null!, saveButton = null!;
    public Text saveMessage = null!;

    public bool IsOpen => body.Object.Active;
    /// <summary>The panel for the chosen piece, below that of the question; null if no piece is chosen.</summary>
    public SelectableTemplatesSettings? Piece => piece is { Object.Active: true } ? piece : null;

    protected override void OnCreated()
    {
        settingsButton.OnClick += Open;
        closeButton.OnClick += Close;
        saveButton.OnClick += SaveChanges;
        againButton.OnClick += SaveChanges;
    }

    /// <summary>Shows these settings from now on. If there is nothing to set, the panel is hidden.</summary>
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
            // If both panels don't fit below each other, that of the question closes.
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

    /// <summary>Saves unsaved changes. Call this before the author goes on to something else.</summary>
    public void KeepChanges()
    {
        if (isUnsaved) SaveChanges();
        piece?.KeepChanges();
    }

    /// <summary>Discards unsaved changes. Call this when the question has got another exercise kind, which can't use them.</summary>
    public void DropChanges()
    {
        isUnsaved = false;
        piece?.DropChanges();
    }

    public void SaveChanges()
    {
        if (settings is not { } saved) return;
        Say("SettingsSaving", isChanged: false);
        // When the response arrives, the author may already have gone on to something else.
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

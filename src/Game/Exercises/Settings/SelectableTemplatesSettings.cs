using Norvel.Engine;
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
    LayoutSettings? settings;
    // All questions of a kind share their settings: this tells them apart.
    int shown;

    public Button settingsButton = null!, saveButton = null!;
    public Text saveMessage = null!;

    public bool IsOpen => body.Object.Active;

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
        shown++;
        settings = inSettings is { Rows.Count: > 0 } ? inSettings : null;
        Object.Active = settings != null;
        if (settings == null) return;
        title.Value = settings.Title.Length > 0 ? settings.Title : UiTexts.Get("SettingsPage");
        BuildRows(settings);
        Say("", isChanged: false);
    }

    public void Open() => Show(true);
    public void Close() => Show(false);

    void Show(bool inOpen)
    {
        body.Object.Active = inOpen;
        settingsButton.Object.Active = !inOpen;
    }

    void Change(LayoutRow inRow, float inValue)
    {
        inRow.Set(inValue);
        Say("SettingsNotYet", isChanged: true);
    }

    public void SaveChanges()
    {
        if (settings is not { } saved) return;
        Say("SettingsSaving", isChanged: false);
        // The author may have gone on to another question meanwhile.
        var mine = shown;
        saved.Save(() => { if (mine == shown && IsAlive()) Say("SettingsSaved", isChanged: false, Look.LeafLip); },
            () => { if (mine == shown && IsAlive()) Say("SettingsNotSaved", isChanged: true, Look.CoralLip); });
    }

    bool IsAlive() => this.OrNull() != null;

    void Say(string inTextId, bool isChanged, SkiaSharp.SKColor? inColor = null)
    {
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

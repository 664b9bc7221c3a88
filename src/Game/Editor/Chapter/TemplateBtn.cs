/*
 * Shows one template as a card that is built once and bound again whenever the pool hands it out.
 * Build creates all parts, Bind fills them for a template, and Select, Unselect and Disable change
 * the state and then call Arrange, which decides what is visible. The lower part of the card is
 * shared: it holds the example picture, a mark with a short word, or the count with the "Choose"
 * button.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Chapter;

/// <summary>An exercise kind in the dialog, with a solved example. The chosen one shows how many questions of the chapter already have it.</summary>
public sealed class TemplateBtn : SelectableButton
{
    internal const float Width = 306, Height = 187;
    const float Edge = 10, PlateSide = 56, PictureHeight = 106;

    static readonly SKColor locked = new(0xFFF4F6FA);

    Box face = null!, plate = null!, mark = null!;
    Image templateIcon = null!, example = null!, markGlyph = null!;
    Text markText = null!, count = null!;
    Button submitBtn = null!;
    /// <summary>
    /// Kept from Bind, because Arrange needs it again at each later change of state.
    /// </summary>
    bool isInUse;

    /// <summary>
    /// Null until the first Bind, so Arrange reads it with a null check.
    /// </summary>
    public TemplateMap Data { get; private set; } = null!;

    public event Action<TemplateBtn>? OnSubmit;

    internal static TemplateBtn Build(Builder inInside)
    {
        var button = inInside.Button("TemplateButton", Look.Paper, StaffLook.PanelCorner).Size(Width, Height).Object.Add<TemplateBtn>();
        button.face = button.Get<Box>()!;
        button.Button = button.Get<Button>()!;
        var inside = button.Inside();
        button.plate = inside.Box("Plate", StaffLook.Page, StaffLook.Corner).At(Anchor.UpperLeft, Edge, -Edge).Size(PlateSide, PlateSide).Untouchable();
        button.templateIcon = button.plate.Inside().Image("Picture").Size(36, 36).Untouchable();
        button.LabelText = inside.Text("Label", "", StaffLook.TextSize, 700, Look.Ink, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, Edge + PlateSide + 14, -Edge + 4).Size(Width - 2 * Edge - PlateSide - 18, PlateSide + 8);
        button.example = inside.Image("Example").Edge(Anchor.Bottom, PictureHeight, Edge, Edge, Edge).Untouchable();
        button.mark = inside.Box("Mark", StaffLook.Used, 10).At(Anchor.LowerLeft, Edge, Edge).Size(200, 38).Untouchable();
        button.markGlyph = button.mark.Inside().Image("Glyph").At(Anchor.Left, 10).Size(24, 24).Untouchable();
        button.markText = button.mark.Inside().Text("Word", "", StaffLook.CaptionSize, 600, Look.InkSoft, TextAnchor.MiddleLeft).Fill(42, 0, 0, 0);
        button.count = inside.Text("Count", "", StaffLook.CaptionSize, 600, Look.LagoonLip, TextAnchor.MiddleLeft).At(Anchor.LowerLeft, 16, 14).Size(110, 60);
        button.submitBtn = inside.StaffPush("Choose", "Choose", StaffLook.Next).Size(164, 56).At(Anchor.LowerRight, -14, 14);
        button.submitBtn.Dress().ShowGlyph("check", false, 26, new(FromRight: false));
        // Arrange shows this button only on the selected card, so the Enter key belongs to the
        // template chosen last.
        button.submitBtn.TakesEnter = true;
        button.submitBtn.OnClick += () => button.OnSubmit?.Invoke(button);
        button.Initialize();
        return button;
    }

    /// <param name="inIsInUse">True for the present kind of the question that is to get another one.</param>
    public void Bind(TemplateMap inMap, string inName, bool inIsInUse)
    {
        (Data, isInUse) = (inMap, inIsInUse);
        LabelText.Value = inName;
        LabelText.PreferLines();
        templateIcon.Picture = Host.Pictures.Get(inMap.picture);
        example.Picture = Host.Pictures.FromFile($"kinds/{inMap.model.id}{(Reading.Chapter.FromRight ? "-ar" : "")}");
        // Being in use goes before the status: an unstable template that the question already has
        // is marked "In use now", not "Use with care". An empty word means that no mark is needed,
        // and Arrange then shows the example.
        var (glyph, word) = inIsInUse ? ("check", "In use now") : inMap.model.templateStatus switch
        {
            TemplateStatus.CannotUse => ("lock", "Coming soon"),
            TemplateStatus.ResponsibleUse => ("warn", "Use with care"),
            _ => ("", ""),
        };
        var isCare = glyph == "warn";
        var ink = isCare ? StaffLook.WarningText : Look.InkSoft;
        mark.Color = isCare ? StaffLook.Warning : StaffLook.Used;
        markText.Value = word;
        markText.Color = ink;
        // Without a word there is no glyph to look up. The picture of an earlier binding may
        // remain, but the mark that holds it is hidden.
        if (word.Length > 0) markGlyph.Picture = Host.Pictures.Glyph(glyph, ink);
        // The word starts at 42, after the glyph, and keeps 14 free behind it. A word 100 wide
        // gives a mark of 156.
        mark.Width(42 + markText.PreferredWidth + 14);
        // A kind that isn't ready looks locked. It can still be clicked, and a message then gives the reason.
        var isLocked = inMap.model.templateStatus == TemplateStatus.CannotUse;
        colors = colors with { unselectedBg = isLocked ? locked : Look.Paper, unselectedTxt = isLocked ? StaffLook.Off : Look.Ink, disabledBg = locked };
        // This comes last, because both calls end in Arrange, which reads the mark's text and
        // isInUse. Unselect also clears the selection that a pooled button may have kept.
        if (inIsInUse) Disable();
        else Unselect();
    }

    public override void Select()
    {
        // The base method comes first, since Arrange goes by IsSelected. The count must already be
        // in the model; SelectTemplateSystem writes it just before this call.
        base.Select();
        count.Value = $"Total in Chapter {Data.model.countTemplateInChapter}";
        Arrange();
    }

    public override void Unselect()
    {
        base.Unselect();
        Arrange();
    }

    public override void Disable()
    {
        base.Disable();
        Arrange();
    }

    void Arrange()
    {
        face.Border = IsSelected ? 3 : 2;
        face.BorderColor = IsSelected ? Look.Lagoon : StaffLook.Line;
        plate.Color = IsSelected ? Look.Paper : StaffLook.Page;
        templateIcon.Color = SKColors.White.WithAlpha(isInUse || Data?.model.templateStatus == TemplateStatus.CannotUse ? (byte)100 : (byte)255);
        // Exactly one of three contents is visible: count and "Choose" button when selected,
        // otherwise the mark if it has a word, otherwise the example.
        count.Object.Active = submitBtn.Object.Active = IsSelected;
        mark.Object.Active = !IsSelected && markText.Value.Length > 0;
        example.Object.Active = !IsSelected && markText.Value.Length == 0;
    }

    /// <summary>
    /// Called before a pooled button gets new listeners. OnSubmit is declared here, so it is
    /// cleared here in addition to what the base method removes.
    /// </summary>
    public override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        OnSubmit = null;
    }
}

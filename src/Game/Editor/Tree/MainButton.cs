using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

/// <summary>A level, subject, chapter type or chapter in its column. The entry is arranged for the direction of its name.</summary>
public sealed class MainButton : SelectableButton
{
    public const float Height = 68;
    const float TwoLines = 104, Margin = 16, Side = 40, Arrow = 28, MarkWidth = 104, EditSide = 48, Gap = 8;

    AppModel? model;
    Image icon = null!, arrow = null!;
    Box mark = null!;
    Button editButton = null!;
    bool hasPicture, leadsOn, isInUse;

    /// <summary>Raised when the author wants to edit the record. Entries without a listener have no button for that.</summary>
    public event Action<AppModel>? OnEdit;

    internal static MainButton Build(Builder inInside)
    {
        var button = inInside.Button(nameof(MainButton), default, StaffLook.Corner).Edge(Anchor.Top, Height);
        var entry = button.Object.Add<MainButton>();
        entry.Button = button;
        var inside = button.Inside();
        entry.icon = inside.Image("Picture").Size(Side, Side).Untouchable();
        entry.icon.Object.Add<CanvasGroup>();
        entry.LabelText = inside.Text("Label", "", StaffLook.TextSize, 600, Look.Ink);
        entry.LabelText.Overflow = TextOverflow.Ellipsis;
        entry.arrow = inside.Image("Arrow").Size(Arrow, Arrow).Untouchable();
        entry.mark = inside.Box("In use", StaffLook.Warning, 8).Size(MarkWidth, 36).Untouchable();
        entry.mark.Inside().Text("Label", "in use", StaffLook.CaptionSize, 700, StaffLook.WarningText, TextAnchor.MiddleLeft).Fill(10, 0, 0, 0);
        entry.mark.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("user", StaffLook.WarningText)).At(Anchor.Right, -8).Size(22, 22).Untouchable();
        entry.editButton = inside.StaffTool("Edit entry", "pen", new(Look.Paper, SkiaSharp.SKColors.Transparent, Look.Ink), EditSide).Hidden();
        entry.editButton.OnClick += () => entry.OnEdit?.Invoke(entry.model!);
        entry.Initialize();
        return entry;
    }

    public T? GetModel<T>() where T : AppModel => model as T;

    /// <param name="inHasPicture">Whether the entry has room for a picture, which may be loaded later.</param>
    /// <param name="inLeadsOn">Whether the chosen entry shows an arrow to the next column.</param>
    public void BindData(AppModel inModel, string inLabel, bool inHasPicture, bool inLeadsOn)
    {
        model = inModel;
        (hasPicture, leadsOn) = (inHasPicture, inLeadsOn);
        isInUse = inModel is ChapterModel { isAvailableToEdit: false };
        LabelText.Value = inLabel;
        SetPicture(null);
        Unselect();
    }

    public void SetPicture(Picture? inPicture) => icon.Picture = inPicture;

    public void ResetButton()
    {
        Unselect();
        model = null;
        LabelText.Value = "";
        SetPicture(null);
    }

    public override void Select()
    {
        base.Select();
        Arrange();
    }

    public override void Unselect()
    {
        base.Unselect();
        if (isInUse) LabelText.Color = Look.InkSoft;
        Arrange();
    }

    void Arrange()
    {
        var reading = new Reading(LabelText.Layout.RightToLeft);
        var showsArrow = IsSelected && leadsOn;
        icon.Object.Active = hasPicture;
        icon.At(reading, Anchor.Left, Margin);
        icon.Get<CanvasGroup>()!.Alpha = isInUse && !IsSelected ? 0.5f : 1;
        // The width that the controls at the end of the line need.
        var end = Gap;
        arrow.Object.Active = showsArrow;
        arrow.Picture = Host.Pictures.Glyph(reading.Onward, Look.LagoonLip);
        arrow.At(reading, Anchor.Right, -Margin);
        if (showsArrow) end = Margin + Arrow + Gap;
        var canEdit = editButton.Object.Active = IsSelected && OnEdit != null;
        editButton.At(reading, Anchor.Right, -end);
        if (canEdit) end += EditSide + Gap;
        mark.Object.Active = isInUse;
        mark.At(reading, Anchor.Right, -end);
        if (isInUse) end += MarkWidth + Gap;
        LabelText.Anchor = reading.Start;
        var start = hasPicture ? Margin + Side + 12 : Margin;
        end = MathF.Max(end, Margin);
        // Only the chosen entry may have a second line.
        var isLong = IsSelected && LabelText.PreferredWidth > Rect.Width - start - end;
        Rect.SizeDelta = new(Rect.SizeDelta.X, isLong ? TwoLines : Height);
        LabelText.Fill(reading, start, 14, end, 14);
    }

    public override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        OnEdit = null;
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        model = null;
    }
}

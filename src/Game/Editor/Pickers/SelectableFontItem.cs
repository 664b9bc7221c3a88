/*
 * Builds a list entry for one font and switches it between two looks. The first click, reported by
 * the base class, selects the entry; selecting it reveals an inner button, whose click raises
 * OnSubmit to confirm the font. Select and Unselect extend the base methods, which set colours and
 * clickability, with the border and that inner button.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>A font in the dialog, whose name is written in the font itself.</summary>
public sealed class SelectableFontItem : SelectableButton
{
    internal const float Height = 91;

    Box face = null!;
    Button submitBtn = null!;

    public event Action? OnSubmit;

    /// <summary>The name under which records store the font; empty for none.</summary>
    public string FontName { get; private init; } = "";

    internal static SelectableFontItem Build(Builder inInside, string inName, string inFamily, EditorGroupColors inColors)
    {
        var label = inName.Length == 0 ? "None" : inFamily;
        var button = inInside.Button(label, default, StaffLook.Corner).Edge(Anchor.Top, Height);
        var item = button.Object.Add(new SelectableFontItem { FontName = inName, face = button.Get<Box>()! });
        item.Button = button;
        item.colors = new(inColors.selected, inColors.foregroundContrast, inColors.unselected, inColors.foreground, inColors.disabled, StaffLook.Off);
        item.LabelText = button.Inside().Text("Label", label, 30, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(28, 0, 210, 0);
        item.LabelText.Style = item.LabelText.Style with { Font = inFamily };
        item.submitBtn = button.Inside().StaffPush("Choose font", "Choose", StaffLook.Next, "check").At(Anchor.Right, -16);
        item.submitBtn.OnClick += () => item.OnSubmit?.Invoke();
        // Must come last: it calls Unselect, which already uses the colours, the label, the box
        // and the inner button set above.
        item.Initialize();
        return item;
    }

    public override void Select()
    {
        base.Select();
        Frame(true);
    }

    public override void Unselect()
    {
        base.Unselect();
        Frame(false);
    }

    void Frame(bool inIsSelected)
    {
        (face.Border, face.BorderColor) = inIsSelected ? (3, Look.Lagoon) : (2, StaffLook.Line);
        submitBtn.Object.Active = inIsSelected;
    }

    /// <summary>
    /// The base class also calls this from ReleaseReferences, so OnSubmit is emptied there too.
    /// </summary>
    public override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        OnSubmit = null;
    }
}

/*
 * Builds a category button as wide as its name needs, with an optional picture before the name.
 * Build gives the base class its button, colours and label before it calls Initialize. Select and
 * Unselect leave the rest to the base class and change only the border.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>A category of a library. The open one is dark.</summary>
public sealed class CategoryButton : SelectableButton
{
    internal const float Height = 68;

    Box face = null!;

    public int Id { get; private init; }

    /// <param name="inPicture">Null for the categories of voices.</param>
    internal static CategoryButton Build(Builder inInside, int inId, string inName, EditorGroupColors inColors, string? inPicture = null)
    {
        const float Edge = 24, Side = 40;
        var face = inInside.Button(inName, default, StaffLook.Corner);
        var button = face.Object.Add(new CategoryButton { Id = inId, face = face.Get<Box>()! });
        button.Button = face;
        // Pairs each background with its text colour, so the order differs from that of
        // EditorGroupColors.
        button.colors = new(inColors.selected, inColors.foregroundContrast, inColors.unselected, inColors.foreground, inColors.disabled, StaffLook.Off);
        var start = Edge;
        if (inPicture != null)
        {
            face.Inside().Image("Picture", inInside.Host.Pictures.Get(inPicture)).At(Anchor.Left, 18).Size(Side, Side).Untouchable();
            // With a picture the name starts at 18 + 40 + 10 = 68 instead of 24, so a name 100
            // wide makes a button of 192 instead of 148.
            start = 18 + Side + 10;
        }
        button.LabelText = face.Inside().Text("Label", inName, StaffLook.TextSize, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(start, 0, 0, 0);
        face.Size(start + button.LabelText.PreferredWidth + Edge, Height);
        button.Initialize();
        return button;
    }

    public override void Select()
    {
        base.Select();
        face.Border = 0;
    }

    public override void Unselect()
    {
        base.Unselect();
        (face.Border, face.BorderColor) = (2, StaffLook.Frame);
    }
}

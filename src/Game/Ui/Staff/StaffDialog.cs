namespace Norvel.Ui.Staff;

/// <summary>A form of the authoring tool on a card over the screen. Its layout begins with <see cref="StaffDialogVerb.StaffDialog{T}"/>.</summary>
public abstract class StaffDialog : CardScreen
{
    protected const float Edge = 28;

    StaffPath detail = null!;

    /// <summary>Shows the second line of the title: a sentence, or the path to where something new will be added.</summary>
    protected void Explain(params string?[] inParts) => detail.Show(inParts);

    internal void Dress(string inTitle)
    {
        var width = Card.Rect.Width - 2 * Edge - StaffLook.Control;
        Card.Corner = 24;
        Title.Size = 34;
        Title.Anchor = TextAnchor.MiddleLeft;
        Title.Value = inTitle;
        Title.At(Anchor.UpperLeft, Edge, -22).Size(width, 46);
        detail = Card.Inside().StaffPath("Detail", StaffLook.CaptionSize).At(Anchor.UpperLeft, Edge, -64).Size(width, 32);
    }

    /// <summary>Adds a close button at the end of the title, which the Escape key presses, too.</summary>
    protected Button Cross(Action inLeave)
    {
        var cross = Card.Inside().StaffTool("Close", "close", StaffLook.Quiet).At(Anchor.UpperRight, -Edge, -Edge).LeadsOut();
        cross.OnClick += inLeave;
        return cross;
    }
}

public static class StaffDialogVerb
{
    public static T StaffDialog<T>(this Builder inScene, string inName, string inTitle, float inWidth, float inHeight, int inOrder = 10) where T : StaffDialog, new()
    {
        var dialog = inScene.CardScreen<T>(inName, inOrder, inWidth, inHeight);
        dialog.Dress(inTitle);
        return dialog;
    }
}

using Norvel.Figure;

namespace Norvel.Ui.Staff;

/// <summary>Shown when there is nothing yet, or when something has failed: a small pet, a short text, and what the author can do.</summary>
public static class StaffNotes
{
    const float Width = 380, Height = 480;

    /// <param name="inDo">Called when the button is pressed. Without a label there is no button.</param>
    public static CanvasGroup StaffNote(this Builder inInside, TumboState inState, string inTitle, string inText,
        string inLabel, string inGlyph, ButtonLook inLook, Action? inDo, float inWidth = Width)
    {
        var note = inInside.Group("Note").Size(inWidth, Height);
        var inside = note.Inside();
        var tumbo = inside.Tumbo("Tumbo").At(Anchor.Top).Size(210, 220);
        tumbo.Play(inState);
        tumbo.TakesTaps = false;
        inside.Text("Title", inTitle, 30, 800, Look.Ink).At(Anchor.Top, 0, -234).Size(inWidth, 44);
        inside.Text("Text", inText, StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.UpperCenter).At(Anchor.Top, 0, -282).Size(inWidth, 64);
        if (inLabel.Length > 0) inside.StaffPush("Note button", inLabel, inLook, inGlyph).At(Anchor.Top, 0, -360).OnClick += inDo;
        return note;
    }
}

/*
 * Lays out one chat message as a bubble that is sized to its own text, with a foot for sender and
 * time, in one static call that keeps no state.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Families;

/// <summary>Builds a message of an open conversation: those of the family on the left, the answers on the right.</summary>
static class TalkBubble
{
    const float MostWidth = 760, Side = 22, Above = 12, FootHeight = 30, Below = 10;

    internal static void Build(Builder inColumn, MessagesModel inMessage)
    {
        var isAnswer = inMessage.senderType == "support";
        var line = inColumn.Group("Message");
        var bubble = line.Inside().Box("Bubble", isAnswer ? Look.LagoonPale : Look.Paper, StaffLook.Corner);
        var text = bubble.Inside().Text("Text", inMessage.message, 24, 500, Look.Ink, TextAnchor.UpperLeft);
        var time = TalkEntry.TimeOf($"{inMessage.sentDate}T{inMessage.sentTime}Z");
        // The automatic answer has no author.
        var foot = bubble.Inside().Text("Sent", inMessage.senderId.Length == 0 ? time : $"{inMessage.senderId}  {time}", 20, 500, Look.InkSoft, TextAnchor.MiddleRight);
        // Text and foot share one width: the wider of the two plus 1, but at most 760 - 2 * 22 =
        // 716. Longer text has to grow in height instead.
        var width = MathF.Min(MostWidth - 2 * Side, MathF.Max(text.PreferredWidth, foot.PreferredWidth) + 1);
        // The width is set first because the preferred height depends on where the lines break at
        // that width.
        text.Size(width, 0);
        var height = text.PreferredHeight;
        if (text.Layout.RightToLeft) text.Anchor = TextAnchor.UpperRight;
        text.Size(width, height).At(Anchor.UpperLeft, Side, -Above);
        foot.Size(width, FootHeight).At(Anchor.LowerLeft, Side, Below);
        bubble.Size(width + 2 * Side, Above + height + FootHeight + Below).At(isAnswer ? Anchor.UpperRight : Anchor.UpperLeft);
        line.Edge(Anchor.Top, bubble.Rect.Height);
    }
}

using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages.Chat;

/// <summary>An item in the list of messages.</summary>
interface IChatLine;

/// <summary>Places the messages below each other, the user's own on one side and those of support on the other, and scrolls to the newest.</summary>
public sealed class CustomGridLayoutChat : SceneBehaviour
{
    public ScrollView scrollRect = null!;
    public float spacing = 10;
    /// <summary>The distance from the edge: of the user's own messages, and of those from support, which leave room for Tumbo.</summary>
    public float adjustedPosition = 40, originalPosition = 110;

    public void UpdateLayout()
    {
        var reading = Reading.Program;
        var y = spacing;
        foreach (var child in Object.Children)
        {
            if (!child.Active || child.Get<IChatLine>() is not Component line) continue;
            var isOwn = line is MessageItem { IsSender: true };
            line.At(reading, isOwn ? Anchor.UpperRight : Anchor.UpperLeft, isOwn ? -adjustedPosition : originalPosition, -y);
            y += child.Rect.Height + spacing;
        }
        Rect.Height = y;
        SetScrollToBottom();
    }

    public void SetScrollToBottom() => scrollRect.VerticalPosition = 0;

    public override void ReleaseReferences() { }
}

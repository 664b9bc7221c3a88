/*
 * Draws one chat bubble that is built once and then reused for different messages. BindData fills
 * in the text, time and colours and measures the block through SetNewRectSize; Mark then adds or
 * removes the strip for a message that was not sent. Mark relies on the measured block, so
 * BindData has to come first. Both change the item's height without moving its neighbours, so the
 * caller has to update the layout of the list afterwards.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Messages.Chat;

/// <summary>One message of the chat: as wide as its text, with the time, and with Tumbo beside it if it comes from support.</summary>
public sealed class MessageItem : SceneBehaviour, IChatLine
{
    const float MinLengthBlock = 450, MaxLengthBlock = 1080, SpaceToAdd = 100, Inset = 36, Above = 16, Below = 46, AgainHeight = 44;
    const float Round = 36, Pointed = 12;

    Text text = null!, textTime = null!;
    Image image = null!;
    Box imageTumbo = null!;
    TumboFigure tumbo = null!;
    Button again = null!;
    Image againGlyph = null!;
    Text againText = null!;

    /// <summary>Called when the user presses a message that was not sent.</summary>
    public Action? OnSendAgain { get; set; }
    public bool IsSender { get; private set; }

    public static MessageItem Build(Builder inParent)
    {
        var item = inParent.Add<MessageItem>("Message").Size(MinLengthBlock, 108);
        var inside = item.Inside();
        item.image = inside.Image("Block").Untouchable();
        item.text = item.image.Inside().Text("Text", "", 36, 600, Look.Ink, TextAnchor.UpperLeft);
        item.textTime = item.image.Inside().Text("Time", "", 26, 600, Look.Ink);
        item.imageTumbo = inside.Box("Tumbo", Look.LagoonPale, 16).Size(56, 56).Untouchable();
        item.imageTumbo.Object.Add<ClipArea>().Corner = 16;
        item.tumbo = item.imageTumbo.Inside().Tumbo("Face").Size(52, 55).At(Anchor.Center, 0, -2);
        (item.tumbo.TakesTaps, item.tumbo.IsStill) = (false, true);
        // Fills the whole item and not just the strip below the block, so the area to press is
        // large.
        item.again = inside.Button("Send again", SKColors.Transparent, Round).Fill().Hidden();
        // Reads OnSendAgain at the time of the press, so a reused bubble calls the handler of its
        // current message.
        item.again.OnClick += () => item.OnSendAgain?.Invoke();
        item.againGlyph = item.again.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("retry", Look.CoralLip)).Size(32, 32).Untouchable();
        item.againText = item.again.Inside().Text("Not sent", "", 28, 700, Look.CoralLip);
        return item;
    }

    public void BindData(MessagesModel inMessage, bool inIsSender)
    {
        // A reused bubble may still have the handler of its previous message.
        OnSendAgain = null;
        IsSender = inIsSender;
        text.Value = inMessage.message;
        textTime.Value = SupportChat.TimeOf(inMessage, TimeZoneInfo.Local);
        image.Ground = inIsSender ? Look.Lagoon : Look.Paper;
        text.Color = inIsSender ? Look.Paper : Look.Ink;
        textTime.Color = inIsSender ? Look.Paper : Look.InkSoft;
        imageTumbo.Object.Active = !inIsSender;
        if (!inIsSender) tumbo.LookLikePet();
        again.Object.Active = false;
        SetNewRectSize();
    }

    void SetNewRectSize()
    {
        var reading = Reading.Program;
        text.Size(0, 0);
        text.Wrap = false;
        // Measured without wrapping. A text 200 wide gives 300, raised to 450; one 700 wide gives
        // 800; one 1500 wide is held at 1080 and wraps.
        var width = Math.Clamp(text.PreferredWidth + SpaceToAdd, MinLengthBlock, MaxLengthBlock);
        text.Wrap = true;
        // The height depends on the line breaks, so it is measured only after the final width is
        // set.
        text.Size(width - 2 * Inset, 0);
        var height = text.PreferredHeight;
        // The text is aligned by its own language, whichever side the message is on.
        text.Anchor = text.Layout.RightToLeft ? TextAnchor.UpperRight : TextAnchor.UpperLeft;
        text.Size(width - 2 * Inset, height).At(Anchor.Top, 0, -Above);
        image.Size(width, height + Above + Below).At(Anchor.Top);
        textTime.Anchor = reading.End;
        textTime.Size(120, 34).At(reading, Anchor.LowerRight, -28, 10);
        // The pointed corner is on the sender's side.
        var isAtRight = IsSender != reading.FromRight;
        // An own message is at the right in a left-to-right program and at the left in a
        // right-to-left one; for support it is the reverse.
        image.SetCorners(Round, Round, isAtRight ? Pointed : Round, isAtRight ? Round : Pointed);
        imageTumbo.At(reading, Anchor.LowerLeft, -72);
        Rect.Size = image.Rect.Size;
    }

    public void Mark(bool inIsNotSent)
    {
        again.Object.Active = inIsNotSent;
        // Starts from the block and not from the current size, so marking twice doesn't add the
        // strip twice: a block 106 high gives 150 each time.
        Rect.Size = image.Rect.Size + new System.Numerics.Vector2(0, inIsNotSent ? AgainHeight : 0);
        image.At(Anchor.Top);
        if (!inIsNotSent) return;
        var reading = Reading.Program;
        againText.Value = UiTexts.Get("ChatNotSent");
        againText.Anchor = reading.End;
        againText.Size(againText.PreferredWidth + 2, AgainHeight).At(reading, Anchor.LowerRight, -8);
        // For a text box 122 wide the offset is -18 - 122 = -140, which leaves a gap of 10 before
        // the box.
        againGlyph.At(reading, Anchor.LowerRight, -18 - againText.Rect.Width, 6);
    }

    public override void ReleaseReferences() => OnSendAgain = null;
}

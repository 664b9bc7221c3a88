using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A pop-up on a card that is as high as its words need.</summary>
public abstract partial class CardPopup : PopupBase
{
    /// <summary>Room that is kept free above the words, for a figure on the edge or a picture.</summary>
    internal float headRoom;
    Control? before;
    internal PopupStyle style = null!;

    public PopUpIcon icon = null!;
    public Text titleValue = null!, textValue = null!;

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        icon.Initialize();
    }

    /// <param name="inIsShown">Whether it is seen that Enter presses it.</param>
    protected void Await(Button inAnswer, bool inIsShown = false)
    {
        before = Host.Input.Focused as InputField;
        inAnswer.AwaitAnswer(inIsShown);
    }

    /// <param name="inThen">Runs once the pop-up has gone.</param>
    protected void Answer(Action? inThen) => Close(() =>
    {
        inThen?.Invoke();
        before.TakeKeyboardBack();
    });

    /// <summary>Of several lines the first is the title.</summary>
    protected void Say(string inText, PopUpIconType inIcon)
    {
        var lines = (inText ?? "").Split('\n', 2);
        Say(lines[0], lines.Length > 1 ? lines[1] : "", inIcon);
    }

    protected void Say(string inTitle, string? inText, PopUpIconType inIcon)
    {
        titleValue.Value = inTitle.Trim();
        textValue.Value = inText?.Trim() ?? "";
        // Some messages to staff are always in Arabic.
        if (style.IsForStaff) language = titleValue.Layout.RightToLeft ? ContentLanguage.Arabic : ContentLanguage.English;
        icon.SetIcon(inIcon);
    }

    /// <summary>Places everything; the last button stands at the end.</summary>
    protected void Arrange(params Button[] inButtons)
    {
        // The card reads like its message: staff work in several languages, and some messages are always in Arabic.
        var reading = new Reading(titleValue.Layout.RightToLeft);
        var top = MathF.Max(headRoom, style.Edge);
        var beside = icon.HasIcon ? style.Icon + style.Edge / 2 : 0;
        var room = style.Width - 2 * style.Edge - beside;
        titleValue.Anchor = textValue.Anchor = !icon.HasIcon && !style.IsForStaff ? TextAnchor.UpperCenter : reading.Of(TextAnchor.UpperLeft);
        titleValue.Size = style.TitleSize;
        var titleHeight = Measure(titleValue, room);
        // A whole paragraph is read better in smaller letters.
        if (titleHeight > style.TitleSize * 4.2f)
        {
            titleValue.Size = style.BodySize;
            titleHeight = Measure(titleValue, room);
        }
        var textHeight = textValue.Value.Length == 0 ? 0 : Measure(textValue, room) + 8;
        var words = titleHeight + textHeight;
        var start = top + (icon.HasIcon ? MathF.Max(0, (style.Icon - words) / 2) : 0);
        titleValue.At(reading, Anchor.Top, beside / 2, -start).Size(room, titleHeight);
        textValue.At(reading, Anchor.Top, beside / 2, -start - titleHeight - 8).Size(room, MathF.Max(0, textHeight - 8));
        if (icon.HasIcon)
        {
            words = MathF.Max(words, style.Icon);
            icon.At(reading, Anchor.UpperLeft, style.Edge, -top);
        }
        top += words + (style.IsForStaff ? 20 : 40);
        PlaceButtons(inButtons, top, reading);
        this.Size(style.Width, top + style.Buttons.Height + style.Edge);
    }

    static float Measure(Text inText, float inWidth)
    {
        inText.Size(inWidth, 0);
        return inText.PreferredHeight;
    }

    void PlaceButtons(Button[] inButtons, float inTop, Reading inReading)
    {
        var room = style.Width - 2 * style.Edge;
        var width = (room - style.ButtonGap) / 2;
        if (style.IsForStaff)
        {
            width = MathF.Min(width, MathF.Max(128, inButtons.Max(static b => b.Dress().Label!.PreferredWidth) + 56));
            for (var i = 0; i < inButtons.Length; i++)
            {
                var fromEnd = style.Edge + (inButtons.Length - 1 - i) * (width + style.ButtonGap);
                inButtons[i].At(inReading, Anchor.UpperRight, -fromEnd, -inTop).Size(width, style.Buttons.Height);
            }
            return;
        }
        if (inButtons.Length == 1)
        {
            inButtons[0].At(Anchor.Top, 0, -inTop).Size(MathF.Min(room, 480), style.Buttons.Height);
            return;
        }
        var place = (width + style.ButtonGap) / 2;
        inButtons[0].At(inReading, Anchor.Top, -place, -inTop).Size(width, style.Buttons.Height);
        inButtons[1].At(inReading, Anchor.Top, place, -inTop).Size(width, style.Buttons.Height);
    }

    /// <summary>One button stands out; the other is white with a frame, for the card is white too.</summary>
    protected void Dress(Button inNext, Button? inOther, PopUpIconType inIcon)
    {
        // Staff are asked with a warning before something is deleted.
        inNext.Dress().Colours = style.IsForStaff && inOther != null && inIcon is (PopUpIconType.Warning or PopUpIconType.Error) ? Look.Wrong : style.Next;
        inNext.Get<Box>()!.Border = 0;
        if (inOther == null) return;
        inOther.Dress().Colours = Look.White;
        var face = inOther.Get<Box>()!;
        face.Border = style.IsForStaff ? 2 : 4;
        face.BorderColor = PopupStyle.Frame(style);
    }
}

using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>
/// A pop-up on a card that is as high as its text needs. A text that is too long for the screen scrolls, but a question to authors always
/// stays visible below it.
/// </summary>
public abstract partial class CardPopup : PopupBase
{
    /// <summary>The space above and below the card, and the space between a long text and its scroll bar.</summary>
    const float Margin = 40, BarRoom = 40;
    const float AboveAsked = 12;
    /// <summary>
    /// The height from which a text for authors gets a wider card, and by how much. Such texts name records and quote them, often in the
    /// other writing direction.
    /// </summary>
    const float MostNarrow = 160, Wider = 380;

    /// <summary>The space above the text for a picture, or for a figure that looks over the card's edge.</summary>
    internal float headRoom;
    Control? before;
    /// <summary>Runs once the only button of the pop-up was pressed and the pop-up has closed.</summary>
    protected Action? action;
    internal PopupStyle style = null!;
    internal ScrollView words = null!;

    public PopUpIcon icon = null!;
    public Text titleValue = null!, textValue = null!, askedValue = null!;

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        icon.Initialize();
    }

    /// <param name="inIsShown">Whether the button shows that the Enter key presses it.</param>
    protected void Await(Button inAnswer, bool inIsShown = false)
    {
        before = Host.Keyboard.Focused as InputField;
        inAnswer.AwaitAnswer(inIsShown);
    }

    /// <summary>Lets the only button of the pop-up close it.</summary>
    protected void LetClose(Button inButton)
    {
        inButton.IsWayOut = true;
        inButton.OnClick += () =>
        {
            var done = action;
            action = null;
            CloseWith(done);
        };
    }

    /// <param name="inThen">Runs once the pop-up has closed.</param>
    protected void CloseWith(Action? inThen) => Close(() =>
    {
        inThen?.Invoke();
        before.TakeKeyboardBack();
    });

    /// <summary>If the text has several lines, the first one is the title.</summary>
    /// <param name="inAsks">The last line is the question that the buttons answer. The line before it may be the same question in another language.</param>
    protected void ShowText(string inText, PopUpIconType inIcon, bool inAsks = false)
    {
        var lines = (inText ?? "").Split('\n');
        var told = inAsks && style.IsForStaff ? lines.Length - 1 : 0;
        if (told > 0 && lines[told - 1].EndsWith('?')) told--;
        askedValue.Value = told == 0 ? "" : string.Join('\n', lines[told..]).Trim();
        if (told > 0) lines = lines[..told];
        ShowText(lines[0], string.Join('\n', lines[1..]), inIcon);
    }

    protected void ShowText(string inTitle, string? inText, PopUpIconType inIcon)
    {
        titleValue.Value = inTitle.Trim();
        textValue.Value = inText?.Trim() ?? "";
        // While an author tries a question, some messages are in the chapter's language.
        if (style.IsForStaff) language = titleValue.Layout.RightToLeft ? ContentLanguage.Arabic : ContentLanguage.English;
        icon.SetIcon(inIcon);
    }

    /// <summary>Places the icon, the text and the buttons. The last button is at the end of the line.</summary>
    protected void Arrange(params Button[] inButtons)
    {
        // The layout follows the language of the message. During play, that is the chapter's language.
        var reading = new Reading(titleValue.Layout.RightToLeft);
        var top = MathF.Max(headRoom, style.Edge);
        var beside = icon.HasIcon ? style.Icon + style.Edge / 2 : 0;
        var (width, room) = (style.Width, style.Width - 2 * style.Edge - beside);
        titleValue.Anchor = textValue.Anchor = askedValue.Anchor = !icon.HasIcon && !style.IsForStaff ? TextAnchor.UpperCenter : reading.Of(TextAnchor.UpperLeft);
        if (style.IsForStaff && PlaceWords(room) > MostNarrow) (width, room) = (width + Wider, room + Wider);
        var gap = style.IsForStaff ? 20 : 40;
        var asked = askedValue.Value.Length == 0 ? 0 : Measure(askedValue, room) + AboveAsked;
        var below = asked + gap + style.Buttons.Height + style.Edge;
        var most = Rect.Parent!.Height - 2 * Margin - top - below;
        var height = PlaceWords(room);
        // A text that fits is neither clipped nor scrollable.
        var isLong = words.Enabled = words.Get<ClipArea>()!.Enabled = height > most;
        if (isLong) height = PlaceWords(room - BarRoom);
        words.Turn(reading, isLong ? BarRoom : 0);
        words.Content.Height = height;
        height = MathF.Min(height, most);
        var start = top + (icon.HasIcon ? MathF.Max(0, (style.Icon - height - asked) / 2) : 0);
        words.At(reading, Anchor.Top, beside / 2, -start).Size(room, height);
        askedValue.At(reading, Anchor.Top, beside / 2, -start - height - AboveAsked).Size(room, MathF.Max(0, asked - AboveAsked));
        words.VerticalPosition = 1;
        if (icon.HasIcon)
        {
            height = MathF.Max(height, style.Icon - asked);
            icon.At(reading, Anchor.UpperLeft, style.Edge, -top);
        }
        PlaceButtons(inButtons, top + height + asked + gap, reading);
        this.Size(width, top + height + below);
    }

    /// <returns>The height of title and text together.</returns>
    float PlaceWords(float inWidth)
    {
        titleValue.Size = style.TitleSize;
        var titleHeight = Measure(titleValue, inWidth);
        // If the title is a whole paragraph, smaller letters are easier to read.
        if (titleHeight > style.TitleSize * 4.2f)
        {
            titleValue.Size = style.BodySize;
            titleHeight = Measure(titleValue, inWidth);
        }
        var textHeight = textValue.Value.Length == 0 ? 0 : Measure(textValue, inWidth) + 8;
        titleValue.At(Anchor.Top).Size(inWidth, titleHeight);
        textValue.At(Anchor.Top, 0, -titleHeight - 8).Size(inWidth, MathF.Max(0, textHeight - 8));
        return titleHeight + textHeight;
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

    /// <summary>Makes one button stand out. The other one is white with a frame, because the card is white, too.</summary>
    protected void Dress(Button inNext, Button? inOther, PopUpIconType inIcon)
    {
        // A warning icon on a question to authors means that something may be lost, so the button that continues is red.
        inNext.Dress().Colours = style.IsForStaff && inOther != null && inIcon is (PopUpIconType.Warning or PopUpIconType.Error) ? Look.Wrong : style.Next;
        inNext.Get<Box>()!.Border = 0;
        if (inOther == null) return;
        inOther.Dress().Colours = Look.White;
        var face = inOther.Get<Box>()!;
        face.Border = style.IsForStaff ? 2 : 4;
        face.BorderColor = PopupStyle.Frame(style);
    }
}

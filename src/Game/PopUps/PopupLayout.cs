/*
 * Builds the object trees of the pop-ups and wires their parts into the fields that the pop-up
 * classes use later. View makes the scrim that carries a PopupsView, Card makes the frame shared
 * by the card pop-ups, and the Build methods add buttons and pictures to it. Each pop-up must have
 * its tweenConfig before PopupBase.Initialize runs, because that method throws without one. Toast
 * uses no card, and computes its size and place in Arrange.
 */
using System.Numerics;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Keyboard;
using SkiaSharp;

namespace Norvel.PopUps;

/// <summary>Builds the pop-ups.</summary>
static class PopupLayout
{
    /// <summary>Above all ordinary panels, and below the message about a lost connection.</summary>
    const int ViewOrder = 20;

    public static T View<T>(Builder inScene, string inName) where T : PopupsView, new()
    {
        // The scrim covers the whole parent but starts fully transparent.
        var scrim = inScene.Box(inName, Look.Scrim.WithAlpha(0)).Fill();
        var view = scrim.Object.Add<T>();
        view.Canvas.Order = ViewOrder;
        return view;
    }

    public static T Card<T>(Builder inInside, string inName, PopupStyle inStyle) where T : CardPopup, new()
    {
        var card = inInside.Card(inName, inStyle.Corner).At(Anchor.Center).Size(inStyle.Width, 400);
        card.Shadow = Look.Lifted;
        // When the tween fades, PopupBase.Initialize takes this value as the opacity of the closed
        // state, so it must be 0 before that call.
        card.Object.Add<CanvasGroup>().Alpha = 0;
        var popup = card.Object.Add<T>();
        // Button reads the style from the pop-up, so it has to be set before any button is added.
        popup.style = inStyle;
        // For parents and authors the card only fades in; for pupils it also grows.
        popup.tweenConfig = new TweenConfig { startScale = new Vector2(inStyle.Next == Look.Primary ? 0.8f : 1) };
        var inside = card.Inside();
        popup.words = inside.Scroll("Words");
        popup.words.VerticalBar!.AddKeys();
        var words = popup.words.Content.Object.Inside();
        popup.titleValue = words.Text("Title", "", inStyle.TitleSize, inStyle.TitleWeight, Look.Ink);
        popup.textValue = words.Text("Text", "", inStyle.BodySize, 500, Look.InkSoft);
        // This text is outside the scroll area, so it stays in place while the title and the body
        // scroll.
        popup.askedValue = inside.Text("Asked", "", inStyle.BodySize, inStyle.TitleWeight, Look.Ink);
        popup.icon = Icon(inside, inStyle);
        return popup;
    }

    static PopUpIcon Icon(Builder inInside, PopupStyle inStyle)
    {
        var icon = inInside.Add<PopUpIcon>("Icon").Size(inStyle.Icon, inStyle.Icon);
        // Adds one plate with its glyph and registers it under its type, since PopUpIcon.SetIcon
        // finds pictures by type. The sizes follow the icon: at 80 units the corner is 20 and the
        // glyph 40.
        void Add(PopUpIconType inType, string inGlyph, SKColor inGround, SKColor inInk)
        {
            var plate = icon.Inside().Box(inType.ToString(), inGround, inStyle.Icon * 0.25f).Fill().Untouchable();
            plate.Inside().Image("Glyph", inInside.Host.Pictures.Glyph(inGlyph, inInk)).Size(inStyle.Icon * 0.5f, inStyle.Icon * 0.5f).Untouchable();
            icon.icons.Add(new PopUpIconMap(inType, plate.Object));
        }
        Add(PopUpIconType.Info, "info", Look.LagoonPale, Look.LagoonLip);
        // The colour of the next step tells the pupils' styles from the others, as it does for the
        // scale in Card.
        if (inStyle.Next == Look.Primary)
        {
            // Pupils see the same friendly picture for warnings and errors, so that no message looks like a reproach.
            foreach (var type in (PopUpIconType[])[PopUpIconType.Warning, PopUpIconType.Error])
                icon.icons.Add(new PopUpIconMap(type, icon.Inside().Image(type.ToString(), inInside.Host.Pictures.Get("warning")).Fill().Untouchable().Object));
            return icon;
        }
        Add(PopUpIconType.Warning, "warn", new SKColor(0xFFFFF1CF), new SKColor(0xFF8A5A00));
        // Errors share the glyph of warnings, so only the colours tell them apart.
        Add(PopUpIconType.Error, "warn", Look.CoralPale, Look.CoralLip);
        return icon;
    }

    /// <summary>Builds a Tumbo who looks over the upper edge of a card.</summary>
    public static TumboFigure Tumbo(Builder inCard)
    {
        var tumbo = inCard.Tumbo("Tumbo").Size(300, 315).At(Anchor.Top, 0, 252);
        // Behind the card there is no ground for a shadow.
        tumbo.Object.Find("shadow")!.Active = false;
        tumbo.TakesTaps = false;
        return tumbo;
    }

    public static Button Button(CardPopup inPopup, string inName, string inTextId)
    {
        // The button is a child of the card itself, not of the scrolling words, so long messages
        // can't move it out of reach.
        var button = inPopup.Inside().Push(inName, UiTexts.Get(inTextId), inPopup.style.Next, inPopup.style.Buttons);
        // PopupBase.Open rewrites every registered label in the language of the message. A label
        // missing from this list would keep the text it got here.
        inPopup.languageSetters.Add((button.Dress().Label!, inTextId));
        return button;
    }
}

public sealed partial class QuickPopup
{
    internal static QuickPopup Build(Builder inInside, PopupStyle inStyle)
    {
        var popup = PopupLayout.Card<QuickPopup>(inInside, "Message", inStyle);
        popup.btn = PopupLayout.Button(popup, "Ok", "ButtonOk");
        return popup;
    }
}

public sealed partial class YesOrNoPopup
{
    internal static YesOrNoPopup Build(Builder inInside, PopupStyle inStyle)
    {
        var popup = PopupLayout.Card<YesOrNoPopup>(inInside, "Question", inStyle);
        // Only this style gets a Tumbo and the extra head room; in the other styles both fields
        // keep their initial values.
        if (inStyle == PopupStyle.Question)
        {
            popup.tumbo = PopupLayout.Tumbo(popup.Inside());
            popup.headRoom = 76;
        }
        popup.yesBtn = PopupLayout.Button(popup, "Yes", "ButtonYes");
        popup.noBtn = PopupLayout.Button(popup, "No", "ButtonNo");
        return popup;
    }
}

public sealed partial class DetailsPopup
{
    internal static DetailsPopup Build(Builder inInside, PopupStyle inStyle)
    {
        const float Margin = 20, Height = 400;
        var popup = PopupLayout.Card<DetailsPopup>(inInside, "Details", inStyle);
        // The plate's corner is the card's corner less the margin, so the two curves run parallel:
        // a corner of 48 gives 28.
        var plate = popup.Inside().Box("Plate", new SKColor(0xFFFFF1D3), inStyle.Corner - Margin).Edge(Anchor.Top, Height, Margin, Margin, Margin).Untouchable();
        // The rays measure 900 units and the plate is only 400 high, so they are cut off at its
        // rounded edge.
        plate.Object.Add<ClipArea>().Corner = inStyle.Corner - Margin;
        plate.Inside().Add<Rays>("Rays").Size(900, 900);
        // A corner of half the side makes a circle. The picture of 264 units leaves 24 units of it
        // on each side.
        plate.Inside().Box("Moon", SKColors.White, 156).Size(312, 312).Untouchable();
        popup.img = plate.Inside().Image("Picture").Size(264, 264).Untouchable();
        popup.btn = PopupLayout.Button(popup, "Ok", "ButtonOk");
        // 20 + 400 + 28 = 448 units are kept free for the plate and the gap below it.
        popup.headRoom = Margin + Height + 28;
        return popup;
    }
}

public sealed partial class Toast
{
    const float Height = 76, Distance = 64, AboveButton = 16, Side = 44, Edge = 44, Gap = 16;

    internal static Toast Build(Builder inInside)
    {
        var pill = inInside.Box("Toast", Look.Ink, Height / 2).At(Anchor.Bottom, 0, Distance).Size(400, Height).Untouchable();
        pill.Object.Add<CanvasGroup>().Alpha = 0;
        var toast = pill.Object.Add<Toast>();
        toast.messageTxt = pill.Inside().Text("Message", "", 32, 700, Look.Paper);
        toast.picture = pill.Inside().Image("Picture").Size(Side, Side).Untouchable();
        toast.messageTxt.Overflow = TextOverflow.Shrink;
        // A first value so that Initialize finds a configuration; Arrange replaces it.
        toast.tweenConfig = new TweenConfig { startPosition = new Vector2(0, Distance) };
        return toast;
    }

    /// <summary>
    /// Fits the pill to its message and picture, then places it. The animation reads tweenConfig
    /// and homePosition at each step, so this must run after both contents are set and before Open.
    /// </summary>
    void Arrange()
    {
        var (reading, before) = (Reading.Program, picture.Picture == null ? 0 : Side + Gap);
        // A text of 300 units with a picture gives 300 + 60 + 88 = 448, and without one 388. The
        // pill stays 96 units narrower than the screen, and a longer text shrinks.
        this.Width(MathF.Min(messageTxt.PreferredWidth + before + 2 * Edge, Host.Display.ScreenSize.X - 96));
        picture.Object.Active = before > 0;
        picture.At(reading, Anchor.Left, Edge - 8);
        // With a picture the text starts at 96, which is the picture's start at 36 plus its side
        // of 44 and the gap of 16.
        messageTxt.Fill(reading, Edge + before - 8, 0, Edge - 8, 0);
        var screen = Rect.Parent!;
        // The width is read only now, because it was changed above.
        var (place, half) = (Distance, Rect.Width / 2);
        // A toast appears above the buttons at the lower edge, so that the user can press them while reading it.
        foreach (var thing in KeptInSight.All)
        {
            // Both corners are converted to the parent's coordinates and measured from its lower
            // left corner, like the toast's own place.
            var (low, high) = (screen.ToLocal(thing.Rect.ToWorld(thing.Rect.Min)) - screen.Min, screen.ToLocal(thing.Rect.ToWorld(thing.Rect.Max)) - screen.Min);
            var middle = screen.Width / 2;
            // Only things that overlap the centred pill sideways and begin below 64 + 76 = 140
            // count. One that reaches from 50 to 178 lifts the toast to 178 + 16 = 194, and the
            // highest result wins.
            if (low.X < middle + half && high.X > middle - half && low.Y < Distance + Height) place = MathF.Max(place, high.Y + AboveButton);
        }
        tweenConfig = new TweenConfig { startPosition = new Vector2(0, place) };
        // The toast rises by half its height, 38 units, while it opens, wherever it was placed.
        homePosition = new Vector2(0, place + Height / 2);
    }
}

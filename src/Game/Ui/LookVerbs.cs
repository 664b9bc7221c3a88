using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Creates the controls in the program's look, from which layout methods build the screens.</summary>
public static class LookVerbs
{
    static readonly ButtonLook closedTab = new(Look.Paper, Look.PaperLip, Look.InkSoft), openTab = new(Look.Ink, Look.Ink, Look.Paper);

    /// <summary>Creates a button with a label, and with a picture before it if one is named.</summary>
    public static Button Push(this Builder inInside, string inName, string inText, ButtonLook inLook, ButtonSize? inSize = null, string? inPicture = null)
    {
        var size = inSize ?? Look.Large;
        var button = inInside.Button(inName, inLook.Face, size.Corner).Size(size.Height * 2.4f, size.Height);
        var dress = Dress(button, inLook, size.Lip);
        var inside = dress.Content.Inside();
        dress.Label = inside.Text("Label", inText, size.TextSize, 800, inLook.Text).Fill(24, 0, 24, 0);
        dress.Label.Overflow = TextOverflow.Shrink;
        if (inPicture == null) return button;
        var side = size.Height * 0.62f;
        dress.Picture = inside.Image("Picture", inInside.Host.Pictures.Get(inPicture)).At(Anchor.Left, 28).Size(side, side).Untouchable();
        dress.Label.Fill(28 + side + 8, 0, 24, 0);
        return button;
    }

    /// <summary>Creates a square button with one glyph. The button is white unless another look is given.</summary>
    public static Button Tool(this Builder inInside, string inName, string inGlyph, ButtonLook? inLook = null, float inSide = 88)
    {
        var look = inLook ?? Look.White;
        var button = inInside.Button(inName, look.Face, inSide * 0.32f).Size(inSide, inSide);
        var dress = Dress(button, look, inSide >= 80 ? 7 : 6);
        dress.Glyph = inGlyph;
        dress.Picture = dress.Content.Inside().Image("Glyph", inInside.Host.Pictures.Glyph(inGlyph, look.Text)).Size(inSide * 0.57f, inSide * 0.57f).Untouchable();
        return button;
    }

    /// <summary>Lets the Escape key press this button, too.</summary>
    public static Button LeadsOut(this Button inButton)
    {
        inButton.IsWayOut = true;
        return inButton;
    }

    /// <summary>Gives the program's look to any control whose object has a box, which becomes its face.</summary>
    public static ButtonDress Dress(Control inControl, ButtonLook inLook, float inLip)
    {
        var face = inControl.Get<Box>()!;
        var content = inControl.Inside().Group("Content").Fill();
        var dress = new ButtonDress { Control = inControl, Face = face, Content = content.Object, Lip = inLip };
        inControl.Object.Add(dress);
        dress.Colours = inLook;
        return dress;
    }

    /// <summary>Returns the look of a button that a method of this class has created.</summary>
    public static ButtonDress Dress(this Component inButton) => inButton.Get<ButtonDress>()!;

    /// <summary>Creates a white card for other content.</summary>
    public static Box Card(this Builder inInside, string inName, float inCorner = 40, bool inFloats = false)
    {
        var card = inInside.Box(inName, Look.Paper, inCorner);
        if (inFloats) card.Shadow = Look.Floating;
        return card;
    }

    /// <summary>Adds a number to the upper right corner of an object, in Arabic to the upper left one. It is hidden at 0.</summary>
    public static Badge Badge(this Component inOwner, int inCount = 0)
    {
        var ground = inOwner.Inside().Box("Badge", Look.Coral, 20).Size(40, 40).At(Reading.Program, Anchor.UpperRight, 11, 14).Untouchable();
        ground.Border = 4;
        ground.BorderColor = Look.Paper;
        var badge = ground.Object.Add<Badge>();
        badge.Number = ground.Inside().Text("Number", "", 26, 800, Look.Paper).Fill();
        badge.Count = inCount;
        return badge;
    }

    /// <summary>Creates a white pill with a picture and a number.</summary>
    public static Counter Counter(this Builder inInside, string inName, string inPicture, int inAmount = 0)
    {
        var pill = inInside.Box(inName, Look.Paper, 34).Size(130, 68);
        var counter = pill.Object.Add<Counter>();
        counter.Picture = pill.Inside().Image("Picture", inInside.Host.Pictures.Get(inPicture)).At(Anchor.Left, 14).Size(46, 46).Untouchable();
        counter.Number = pill.Inside().Text("Number", "", 36, 800, Look.Ink, TextAnchor.MiddleLeft).Fill(70, 0, 0, 0);
        counter.Amount = inAmount;
        return counter;
    }

    /// <summary>Creates a flat tab for one of several views. The screen with the tabs sets the colours of the selected tab.</summary>
    public static Button Tab(this Builder inInside, string inName, string inText) =>
        inInside.Push(inName, inText, new ButtonLook(Look.Sand, SKColors.Transparent, Look.InkSoft), new ButtonSize(76, 24, 0, 32));

    /// <summary>
    /// Creates a tab for one of several views on a coloured background, as wide as
    /// its label. Its screen calls <see cref="ShowOpen"/> to mark the open one.
    /// </summary>
    public static Button ViewTab(this Builder inInside, string inName, string inText)
    {
        var tab = inInside.Push(inName, inText, closedTab, new ButtonSize(88, 28, 7, 38));
        return tab.Width(tab.Dress().Label!.PreferredWidth + 74);
    }

    public static void ShowOpen(this Button inTab, bool inIsOpen)
    {
        inTab.Dress().Colours = inIsOpen ? openTab : closedTab;
        inTab.Dress().IsSelected = inIsOpen;
    }

    /// <summary>Creates a small label with a background of its own.</summary>
    public static Text Chip(this Builder inInside, string inName, string inText, SKColor? inGround = null, SKColor? inInk = null)
    {
        var ground = inInside.Box(inName, inGround ?? Look.Sand, 26).Untouchable().Size(120, 52);
        var text = ground.Inside().Text("Label", inText, 28, 700, inInk ?? Look.Ink).Fill(16, 0, 16, 0);
        ground.Width(text.PreferredWidth + 44);
        return text;
    }

    /// <summary>Creates a progress bar: a track with a yellow fill.</summary>
    public static Progress Progress(this Builder inInside, string inName, SKColor? inFill = null, SKColor? inTrack = null)
    {
        var track = inInside.Box(inName, inTrack ?? Look.Sand, 14).Size(400, 28).Untouchable();
        return track.Object.Add(new Progress { Fill = track.Inside().Box("Fill", inFill ?? Look.Sun, 14).Untouchable() });
    }

    /// <summary>
    /// Shrinks the text only if its lines don't fit, because several lines are
    /// easier to read than small letters. Call it again when the text has changed.
    /// </summary>
    public static void PreferLines(this Text inText)
    {
        inText.Overflow = TextOverflow.Overflow;
        if (inText.PreferredHeight > inText.Rect.Height) inText.Overflow = TextOverflow.Shrink;
    }
}

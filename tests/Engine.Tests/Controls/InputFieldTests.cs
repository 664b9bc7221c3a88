/*
 * Types, pastes, undoes and scrolls in an InputField as a user would, with Arabic, French and
 * mixed texts. Field builds a field 400 units wide in the host of the test, and a tap gives it the
 * keyboard before keys are pressed. Tests compare Value, which the program reads, with Text, which
 * is what the user sees; the two differ for masked content and while a character is being
 * composed. CaretPoint turns a place in the text into a point on the screen, to click there or to
 * ask whether it is visible.
 */
using System.Numerics;
using Norvel.Engine;

namespace Norvel.Tests.Controls;

public class InputFieldTests
{
    static InputField Field(GameHost host, string name = "field", float y = 0) =>
        host.Build(null, b => b.Input(name, "Name", new TextStyle(40) { Anchor = TextAnchor.MiddleLeft }).At(Anchor.Center, 0, y).Size(400, 88));

    /// <summary>
    /// Gives the middle of the caret at this place in world coordinates. The layout measures
    /// downwards from its top and the world upwards, so the height is subtracted from Max.Y.
    /// </summary>
    static Vector2 CaretPoint(InputField field, int place)
    {
        var text = field.Text;
        var origin = text.Layout.OriginIn(new SkiaSharp.SKRect(0, 0, text.Rect.Width, text.Rect.Height));
        var line = text.Layout.CaretAt(place);
        return text.Rect.ToWorld(new Vector2(text.Rect.Min.X + origin.X + line.Left, text.Rect.Max.Y - origin.Y - line.MidY));
    }

    [Fact]
    public void ArabicAndFrenchAreTypedInOneFieldAndMendedInTheMiddle()
    {
        using var host = new GameHost();
        var field = Field(host);
        var told = new List<string>();
        field.OnChanged += told.Add;
        host.Tap(field.Rect);
        host.Type("كتاب");
        host.Type(" livre");
        Assert.Equal("كتاب livre", field.Value);
        // Clicks before the last letter of the Arabic word, which is at its left end.
        var point = CaretPoint(field, 3);
        host.Post(InputKind.PointerDown, point);
        host.Post(InputKind.PointerUp, point);
        host.Frames();
        Assert.Equal(3, field.Caret);
        // The caret is between the third and the fourth letter, so this deletes the ا and leaves
        // the caret at 2.
        host.Press(Key.Backspace);
        Assert.Equal("كتب livre", field.Value);
        // Selects from 2 to the end, which is "ب livre". Pasted at the start, it stands before the
        // whole text.
        host.Press(Key.End, KeyMods.Shift);
        host.Press(Key.C, KeyMods.Control);
        host.Press(Key.Home);
        host.Press(Key.V, KeyMods.Control);
        Assert.Equal("ب livreكتب livre", field.Value);
        // Selecting, copying and moving the caret are not told as changes.
        Assert.Equal(["كتاب", "كتاب livre", "كتب livre", "ب livreكتب livre"], told);
        // The first undo takes back the pasting, the second the deleted letter. Redo then deletes
        // the letter again, and that is told like typing.
        host.Press(Key.Z, KeyMods.Control);
        host.Press(Key.Z, KeyMods.Control);
        Assert.Equal("كتاب livre", field.Value);
        host.Press(Key.Y, KeyMods.Control);
        Assert.Equal("كتب livre", field.Value);
        Assert.Equal(field.Value, told[^1]);
    }

    [Fact]
    public void APastedTextIsUndoneByItself()
    {
        using var host = new GameHost();
        var field = Field(host);
        host.Tap(field.Rect);
        foreach (var letter in "My cat") host.Type($"{letter}");
        host.WriteClipboard(" (a wrong text)");
        host.Press(Key.V, KeyMods.Control);
        host.Type("s");
        // The steps are undone from the last: the "s", the pasted text as a whole, then " cat" and
        // "My". Typed letters are grouped by word, although they arrived one by one.
        foreach (var text in new[] { "My cat (a wrong text)", "My cat", "My", "" })
        {
            host.Press(Key.Z, KeyMods.Control);
            Assert.Equal(text, field.Value);
        }
    }

    [Fact]
    public void AFieldFinishesBeforeThePressedButtonReacts()
    {
        using var host = new GameHost();
        var heard = new List<string>();
        var field = Field(host);
        field.OnChanged += t => heard.Add("changed " + t);
        field.OnFinished += t => heard.Add("finished " + t);
        field.OnSubmitted += t => heard.Add("submitted " + t);
        var button = host.Build(null, static b => b.Button("send").At(Anchor.Top));
        button.OnStateChanged += s => heard.Add(s.ToString());
        field.Value = "a";
        field.Value = "a";
        field.SetSilently("b");
        host.Tap(field.Rect);
        host.Press(Key.Enter);
        // Assigning "a" twice is told once and SetSilently not at all, so no change to "b" is
        // heard, only its finish and submission.
        Assert.Equal(["changed a", "finished b", "submitted b"], heard);
        heard.Clear();
        host.Pass(0.5f);
        host.Tap(field.Rect);
        host.Post(new InputEvent(InputKind.Composition) { Text = "é" });
        host.Frames();
        // A character that is still being composed is shown, but does not count as part of the
        // value yet.
        Assert.Equal("b", field.Value);
        Assert.Equal("bé", field.Text.Value);
        host.Tap(button.Rect);
        // The press first ends the composition and finishes the field, and only then reaches the
        // button. A handler of the button thus finds the final value. Nothing is submitted,
        // because Enter was not pressed.
        Assert.Equal(["Hovered", "changed bé", "finished bé", "Hovered, Pressed", "Hovered"], heard);
    }

    /// <summary>
    /// The columns are content, limit, typed text, value and shown text; a limit of 0 means none.
    /// In a whole number ٢ becomes 2, and a minus counts only at the start, where it uses up one
    /// place of the limit. The emoji takes two chars, so with "a" it would need 3 of 2 places and
    /// is left out whole instead of being cut in half.
    /// </summary>
    public static TheoryData<InputContent, int, string, string, string> Contents => new()
    {
        { InputContent.WholeNumber, 0, "1٢a3-", "123", "123" },
        { InputContent.WholeNumber, 3, "-1234", "-12", "-12" },
        { InputContent.Masked, 0, "sécret", "sécret", "●●●●●●" },
        { InputContent.Standard, 4, "un\ndeux", "un d", "un d" },
        { InputContent.Masked, 0, "1234\r\n", "1234", "●●●●" },
        { InputContent.Standard, 2, "a😀", "a", "a" },
    };

    [Theory, MemberData(nameof(Contents))]
    public void AFieldAcceptsOnlyCharactersOfItsContentType(InputContent content, int limit, string typed, string value, string shown)
    {
        using var host = new GameHost();
        var field = Field(host);
        field.Content = content;
        field.Limit = limit;
        host.Tap(field.Rect);
        host.Type(typed);
        Assert.Equal(value, field.Value);
        Assert.Equal(shown, field.Text.Value);
        host.Press(Key.A, KeyMods.Control);
        host.Press(Key.C, KeyMods.Control);
        // Masked text must not reach the clipboard.
        Assert.Equal(content == InputContent.Masked ? "" : value, host.ReadClipboard());
    }

    [Fact]
    public void APointAfterANumberMovesToItsPlaceWhenTheTypingEnds()
    {
        using var host = new GameHost();
        var field = Field(host);
        field.Text.RightToLeft = true;
        host.Tap(field.Rect);
        host.Type("1909.");
        float Point() => field.Text.Layout.RangeRects(4, 5)[0].Left;
        // While more digits may follow, the full stop belongs to the number.
        Assert.True(Point() > 0);
        // Without the focus, the full stop goes to the left end, where a sentence written from
        // right to left ends.
        host.Keyboard.Focus(null);
        Assert.Equal(0, Point());
    }

    [Fact]
    public void ANumberAtAnEndOfALongArabicTextIsSeen()
    {
        using var host = new GameHost();
        var field = Field(host);
        field.Text.RightToLeft = true;
        host.Tap(field.Rect);
        host.Type("15 نهج الحبيب بورقيبة في مدينة تونس العاصمة 1000");
        // True when the place between the first two digits of the number that begins at this index is visible.
        bool Sees(int inNumber) => field.Text.Rect.Parent!.Contains(CaretPoint(field, inNumber + 1));
        // While typing, the field follows the caret to the end of the text. Once the focus is
        // gone, it shows the beginning again.
        Assert.True(Sees(field.Value.Length - 4));
        host.Keyboard.Focus(null);
        Assert.True(Sees(0));
    }

    /// <summary>The texts are as word processors, browsers and editors put several paragraphs on the clipboard.</summary>
    [Theory]
    [InlineData("Lina marche\r\nau bord de\u00A0la rivière.\r\n", "Lina marche au bord de\u00A0la rivière.", "Lina marche\nau bord de\u00A0la rivière.\n")]
    [InlineData("Lina marche \vau bord\r\n\r\n\tLe soir\u00A0!", "Lina marche au bord Le soir\u00A0!", "Lina marche\nau bord\n\nLe soir\u00A0!")]
    [InlineData("سلمى\u2028تمشي\u2029في الحديقة\n", "سلمى تمشي في الحديقة", "سلمى\nتمشي\nفي الحديقة\n")]
    [InlineData("chat\tcat\r\nchien\tdog\r\n", "chat cat chien dog", "chat cat\nchien dog\n")]
    public void PastedTextsArriveWordByWord(string inText, string inOneLine, string inSeveral)
    {
        using var host = new GameHost();
        var field = Field(host);
        host.WriteClipboard(inText);
        // The first round pastes into one line, the second into several, after MultiLine is set at
        // the end of the loop. With several lines, each kind of break becomes \n and an empty
        // paragraph stays, but spaces and tabs next to a break are dropped.
        foreach (var expected in new[] { inOneLine, inSeveral })
        {
            host.Tap(field.Rect);
            host.Press(Key.A, KeyMods.Control);
            host.Press(Key.V, KeyMods.Control);
            Assert.Equal(expected, field.Value);
            field.MultiLine = true;
        }
    }

    /// <summary>A line break becomes a space only between two words. At the end of the pasted text it is dropped.</summary>
    [Fact]
    public void APastedLineIsSeparatedFromTheWordBeforeIt()
    {
        using var host = new GameHost();
        var field = Field(host);
        field.Value = "Lina marche";
        field.Type("\r\nau bord\r\n");
        // A break alone has no word after it, so it adds no space.
        field.Type("\r\n");
        Assert.Equal("Lina marche au bord", field.Value);
    }

    [Theory]
    [InlineData("Lina marche au bord de la rivière.\n\nFin")]
    [InlineData("تمشي سلمى مع أختها في الحديقة الجميلة.\n\nنهاية")]
    public void HomeAndEndStayInTheLineThatIsSeen(string inText)
    {
        using var host = new GameHost();
        var field = Field(host);
        field.Text.Wrap = field.MultiLine = true;
        host.Tap(field.Rect);
        host.Type(inText);
        // The first paragraph wraps into two lines; the empty line and the last word make four.
        Assert.Equal(4, field.Text.Layout.LineCount);
        for (var place = 0; place <= inText.Length; place++)
            foreach (var key in new[] { Key.Home, Key.End })
            {
                field.Caret = place;
                var line = field.Text.Layout.CaretAt(place).Top;
                host.Press(key);
                Assert.Equal(line, field.Text.Layout.CaretAt(field.Caret).Top);
                // One place before Home must be on another line or outside the text, which proves
                // that the key went all the way. For End the check looks two places on, so End may
                // stop one place early, as before the space where a line wraps.
                var beyond = field.Caret + (key == Key.Home ? -1 : 2);
                Assert.True(beyond < 0 || beyond > inText.Length || field.Text.Layout.CaretAt(beyond).Top != line);
            }
    }

    [Fact]
    public void TheWheelMovesALongTextButThePageAroundAShortOne()
    {
        using var host = new GameHost();
        var page = host.Build(null, static b => b.Scroll("page").At(Anchor.Center).Size(500, 500));
        page.Content.Height = 1500;
        var field = host.Build(page.Content.Object, static b => b.Input("field", "Text", new TextStyle(40) { Anchor = TextAnchor.UpperLeft }).At(Anchor.Top).Size(400, 450));
        field.Text.Wrap = true;
        (float text, float page) Turn(int inSteps)
        {
            var window = host.Display.PixelSize;
            host.Post(new InputEvent(InputKind.Wheel) { X = window.Width / 2, Y = window.Height / 2, WheelY = inSteps });
            host.Frames();
            return (field.Text.Rect.AnchoredPosition.Y, page.Content.AnchoredPosition.Y);
        }
        var top = page.Content.AnchoredPosition.Y;
        field.Value = string.Join('\n', Enumerable.Range(1, 40));
        field.Caret = 0;
        // One step moves the text by 60. Of the three steps back, two reach the start, and the
        // spare one does not move the page.
        Assert.Equal((120, top), Turn(-2));
        Assert.Equal((0, top), Turn(3));
        var end = Turn(-100);
        Assert.Equal(top, end.page);
        // The turn that reaches the end of the text leaves the page alone. Only the next one moves
        // it, by 120 a step.
        Assert.Equal((end.text, top + 120), Turn(-1));
        field.Value = "1";
        // A text that fits has nothing to scroll, so the page moves at once.
        Assert.Equal((0, top + 240), Turn(-1));
    }

    /// <summary>The user types the last line, scrolls back to read the first one, and goes to another field.</summary>
    [Fact]
    public void AParagraphStaysWhereTheUserReadsIt()
    {
        using var host = new GameHost();
        var field = Field(host);
        field.Text.Wrap = field.MultiLine = true;
        host.Tap(field.Rect);
        host.Type(string.Join('\n', Enumerable.Range(1, 40)));
        var end = field.Text.Rect.AnchoredPosition;
        field.OnScroll(new(0, 2));
        var place = field.Text.Rect.AnchoredPosition;
        host.Keyboard.Focus(null);
        // Unlike a field of one line, this one does not jump when it loses the focus. The false
        // proves that the scrolling had moved the text at all.
        Assert.Equal((place, false), (field.Text.Rect.AnchoredPosition, place == end));
    }

    [Fact]
    public void ALongTextScrollsWithTheCaretAndAFieldCanRefuseTheKeys()
    {
        using var host = new GameHost();
        var field = Field(host);
        var window = field.Text.Rect.Parent!;
        host.Tap(field.Rect);
        host.Type("une très longue phrase qui ne tient pas");
        // The caret may stand exactly on the right edge of the window, so the point is moved one
        // unit inwards.
        Assert.True(window.Contains(CaretPoint(field, field.Value.Length) - new Vector2(1, 0)));
        host.Press(Key.Home);
        Assert.Equal(0, field.Text.Rect.AnchoredPosition.X, 2);
        field.TakesKeys = false;
        host.Type("x");
        host.Press(Key.Delete);
        // The caret is at 0, so an accepted "x" would give "xune" and an accepted Delete "ne".
        Assert.StartsWith("une", field.Value);
    }
}

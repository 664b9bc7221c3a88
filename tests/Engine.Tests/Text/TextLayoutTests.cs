/*
 * Checks how TextLayout measures, orders, wraps, shrinks and draws texts that mix Arabic, Latin
 * and sums. Most tests create a layout and ask for its size, its lines or the places of carets and
 * characters, as equal caret tops mean the same line. OnScreen and Shown turn such places into a
 * string that reads from left to right, while Ink draws the layout and finds the painted area. A
 * width of 0 sets no limit, so that the text is not wrapped.
 */
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests;

public class TextLayoutTests
{
    /// <summary>
    /// Shared by the tests. They derive variants with "with", which makes a copy and leaves this
    /// one as it is.
    /// </summary>
    static readonly TextStyle style = new(40);

    static TextLayout Arabic(string inText, float inWidth = 0) => TextLayout.Create(inText, style, TextMode.RightToLeft, inWidth);

    [Theory]
    [InlineData("Où est l’élève ?", TextMode.Plain)]
    [InlineData("أَكْمِلُ الفَقْرَةَ بِالكَلِماتِ", TextMode.RightToLeft)]
    [InlineData("كلمة livre تعني 12 - 5", TextMode.RightToLeft)]
    public void ATextFitsIntoTheWidthItWasMeasuredWith(string inText, TextMode inMode)
    {
        foreach (var size in new[] { 26f, 33.3f, 52f })
        {
            var (width, height) = TextLayout.Measure(inText, new(size), inMode, 5000);
            // The measured width is used without any reserve, so the smallest difference in
            // rounding between measuring and laying out would push the last word into a second
            // line.
            var laidOut = TextLayout.Create(inText, new(size), inMode, width);
            Assert.Equal((1, width, height), (laidOut.LineCount, laidOut.Width, laidOut.Height));
            // The limit of 50 does not narrow the result: the measured width is that of the
            // unwrapped text.
            Assert.Equal(width, TextLayout.Measure(inText, new(size), inMode, 50).width);
        }
    }

    [Fact]
    public void AnEmptyTextHasNoWidthButRoomForACaret()
    {
        var empty = TextLayout.Create("", style, TextMode.Plain, 300);
        Assert.Equal(0, empty.Width);
        Assert.True(empty.CaretAt(0).Height > 20 && empty.Height >= empty.CaretAt(0).Height);
        // A tap anywhere on an empty text must give the only valid index.
        Assert.Equal(0, empty.IndexAt(10, 10));
    }

    /// <summary>Code that cuts a text may cut an emoji in half.</summary>
    [Fact]
    public void HalfAnEmojiCountsAsOneCharacter()
    {
        // Takes the first of the two UTF-16 units of the emoji. Three of them with two spaces make
        // a length of 5, and a tap far to the right has to give 5 as well.
        var text = string.Join(' ', Enumerable.Repeat("🎉"[..1], 3));
        Assert.Equal(text.Length, TextLayout.Create(text, style, TextMode.Plain, 0).IndexAt(1000, 10));
    }

    /// <summary>Returns the parts of a text as they stand on the screen, from left to right.</summary>
    static string OnScreen(string inText, TextMode inMode, params string[] inParts)
    {
        var layout = TextLayout.Create(inText, style, inMode, 0);
        float Left(string part)
        {
            // Finds the first occurrence, so a part must not appear earlier inside something else.
            var start = inText.IndexOf(part, StringComparison.Ordinal);
            // A part may consist of several boxes if the direction changes within it. The leftmost
            // one decides.
            return layout.RangeRects(start, start + part.Length).Min(box => box.Left);
        }
        return string.Join(" | ", inParts.OrderBy(Left));
    }

    /// <summary>
    /// The expected parts are listed from left to right. In a text read from the right, its
    /// beginning therefore stands at the end of the list.
    /// </summary>
    [Theory]
    [InlineData("كلمة livre تعني كتاب", TextMode.RightToLeft, "تعني|livre|كلمة")]
    [InlineData("\u200Fملف Abdelrahmane Trabelsi نهائيا", TextMode.Plain, "نهائيا|Abdelrahmane|ملف")]
    [InlineData("Le mot كتاب 123 جديد veut dire", TextMode.Plain, "Le|جديد|123|كتاب|veut")]
    [InlineData("العدد 12 - 5 = 7 صحيح", TextMode.RightToLeft, "صحيح|7|5|12|العدد")]
    [InlineData("العدد 12-5=7 صحيح", TextMode.RightToLeft, "صحيح|7|5|12|العدد")]
    [InlineData("48:6=9", TextMode.RightToLeft, "9|=|6|:|48")]
    [InlineData("12×6 > 2,5+30", TextMode.RightToLeft, "30|+|2,5|>|6|×|12")]
    [InlineData("5 - 9 = -4", TextMode.RightToLeft, "-4|=|9|5")]
    [InlineData("12 cm + 3 cm", TextMode.RightToLeft, "3 cm|+|12 cm")]
    [InlineData("الساعة 7:30 يوم 12/05/2026", TextMode.RightToLeft, "12|05|2026|يوم|7:30|الساعة")]
    [InlineData("عندي 1 000 درهم", TextMode.RightToLeft, "درهم|1|000|عندي")]
    [InlineData("الهاتف +216 71 234 567", TextMode.RightToLeft, "+216|71|234|567|الهاتف")]
    [InlineData("الأعداد 5، 7، 9", TextMode.RightToLeft, "9|7|5|الأعداد")]
    [InlineData("Bonjour Ali!", TextMode.RightToLeft, "Bonjour|Ali|!")]
    [InlineData("مرحبا!", TextMode.Plain, "!|مرحبا")]
    [InlineData(@"أكلت 1 \frac{1}{2} كعكة", TextMode.Math, @"كعكة|1|\frac{1}{2}|أكلت")]
    public void MixedLanguagesStandInReadingOrder(string inText, TextMode inMode, string inExpected)
    {
        var parts = inExpected.Split('|');
        // The parts are handed over in sorted order and not in the expected one. OrderBy keeps the
        // order of equal keys, so parts that lie on the same spot would otherwise pass unnoticed.
        Assert.Equal(string.Join(" | ", parts), OnScreen(inText, inMode, [.. parts.Order()]));
    }

    /// <summary>Returns the letters as they stand on the screen, from left to right.</summary>
    static string Shown(string inText, bool inFromRight, int inLetters = int.MaxValue, TextMode inMode = TextMode.Plain)
    {
        var layout = TextLayout.Create(inText, style with { RightToLeft = inFromRight }, inMode, 0);
        // Leaves out blanks and characters without a box of their own. inLetters limits the view
        // to the first characters, so that a text can be compared with a longer one that begins
        // the same way.
        var places = Enumerable.Range(0, Math.Min(inLetters, inText.Length)).Where(i => inText[i] != ' ' && layout.RangeRects(i, i + 1).Count > 0);
        // Sorts by the place on the screen but returns the characters as typed. An Arabic word
        // comes out reversed, and a bracket appears as it was typed, even if it is drawn mirrored.
        return string.Concat(places.OrderBy(i => layout.RangeRects(i, i + 1)[0].MidX).Select(i => inText[i]));
    }

    /// <summary>
    /// The expected strings show the screen from left to right. Their blanks are removed before the
    /// comparison, because Shown does not return any.
    /// </summary>
    [Theory]
    [InlineData("Supprimer le profil de أحمد ?", "Supprimer le profil de دمحأ ?")]
    [InlineData("Le mot « كتاب » (livre) : 12 + 3 = 15", "Le mot « باتك » (livre) : 12 + 3 = 15")]
    [InlineData("Mon ami علي, 12 ans", "Mon ami يلع, 12 ans")]
    [InlineData("كتاب veut dire livre.", "باتك veut dire livre.")]
    [InlineData("كلمة livre تعني كتاب", "باتك ينعت livre ةملك")]
    [InlineData("١٥ + ٢٩ = ٤٤", "١٥ + ٢٩ = ٤٤")]
    [InlineData("45-؟=19", "45-؟=19")]
    public void ATextOfALatinScreenIsOrderedAsInABrowser(string inText, string inShown) =>
        Assert.Equal(inShown.Replace(" ", ""), Shown(inText, false));

    /// <summary>
    /// The order of numbers and signs is reversed, but not the digits within a number. 12x(3+4)=84
    /// begins at the right with 12 and ends at the left with 84. Times, dates, phone numbers and
    /// quantities with a Latin unit also stay whole.
    /// </summary>
    [Theory]
    [InlineData("الثمن 1 250,500 د", "د 1 250,500 نمثلا")]
    [InlineData("أحسب 12 x 3 = 36.", ".36 = 3 x 12 بسحأ")]
    [InlineData("12x(3+4)=84", "84=)4+3(x12")]
    [InlineData("11 = 2 + 36:4", "4:36 + 2 = 11")]
    [InlineData("من 7:30 إلى 8:15", "8:15 ىلإ 7:30 نم")]
    [InlineData("7:30 + 0:45 = 8:15", "8:15 = 0:45 + 7:30")]
    [InlineData("البقرة (2:255)، كوفيد-19", "19-ديفوك ،)2:255( ةرقبلا")]
    [InlineData("شاهدنا Paris 2024 في 37 °C.", ".37 °C يف Paris 2024 اندهاش")]
    [InlineData("رسالة Error 0x80070057 في Windows 10 x64", "Windows 10 x64 يف Error 0x80070057 ةلاسر")]
    [InlineData("دام 7 h 30 و 20 min", "20 min و 7 h 30 ماد")]
    [InlineData("ڨفصة 45 °C، ٱلبروج 85:1", "85:1 جوربلٱ ،45 °C ةصفڨ")]
    [InlineData("3 × 1/4 = 3/4", "3/4 = 1/4 × 3")]
    [InlineData("؟ -5 + 9 = 4", "4 = 9 + 5- ؟")]
    [InlineData("الهاتف: 71-234-567", "71-234-567 :فتاهلا")]
    [InlineData("بين –5 و 3 سنة 2010–2014", "2014–2010 ةنس 3 و –5 نيب")]
    public void InArabicASumRunsFromTheRightAndANumberStaysWhole(string inText, string inShown) =>
        Assert.Equal(inShown.Replace(" ", ""), Shown(inText, true));

    /// <summary>
    /// The style asks for right to left in all cases, but the content can overrule it: "3 cats"
    /// runs from the left, while "12 kg" keeps the side of the screen.
    /// </summary>
    [Theory]
    [InlineData("cat (قطة)", true)]
    [InlineData("bird (عصفور)", true)]
    [InlineData("12 kg", true)]
    [InlineData("3 cats", false)]
    [InlineData("ترجم: The cat is on the table", true)]
    public void TheSideOfATextOnAnArabicScreenFollowsItsContent(string inText, bool inFromRight) =>
        Assert.Equal(inFromRight, TextLayout.Create(inText, style with { RightToLeft = true }, TextMode.Plain, 0).RightToLeft);

    /// <summary>
    /// The product is too long for 240, so it has to wrap, and the break must fall between its
    /// numbers and signs.
    /// </summary>
    [Fact]
    public void ALongProductIsNotCutInsideANumber() => Assert.False(TextLayout.Create("12 × 25 × 4 × 2 × 50 × 10 = ?", style, TextMode.Plain, 240).BreaksWord);

    /// <summary>An attacker can send such texts, for example as the name of a chapter.</summary>
    [Theory]
    [InlineData("a ", 4000, "1%", "", "ع a")]
    [InlineData("a ع", 8000, " 123", "", " ع")]
    [InlineData("", 12_000, "√(", ")", "")]
    public void ATextOfManyEqualPartsNeitherStopsNorEndsTheProgram(string inStart, int inTimes, string inPart, string inClosing, string inEnd)
    {
        // The part is repeated before a 2 and the closing after it. The last case gives roots
        // nested 12,000 deep, where a parser that calls itself for each level could overflow the
        // stack, which ends a .NET process at once.
        var text = inStart + string.Concat(Enumerable.Repeat(inPart, inTimes)) + 2 + string.Concat(Enumerable.Repeat(inClosing, inTimes)) + inEnd;
        new MainThread().Result(Task.Run(() => TextLayout.Create(text, style with { Overflow = TextOverflow.Shrink }, TextMode.Math, 300, 60)));
    }

    [Theory]
    [InlineData("1 250,5 + 2,5")]
    [InlineData("12 cm x 3 = 36 cm")]
    [InlineData("5-9=-4")]
    [InlineData("9=36:4")]
    [InlineData("1 1/2 > 3/4")]
    [InlineData("7 h 30 min")]
    [InlineData("+216 71 234 567")]
    public void CharactersKeepTheirOrderWhileTheyAreTyped(string inText)
    {
        // Compares each beginning of the text with the one that is a character longer, looking
        // only at the characters both have. After "5-" has become "5-9", the 5 and the minus must
        // still be in the same order, or they would jump before the eyes of the person typing.
        foreach (var fromRight in new[] { true, false })
            for (var typed = 1; typed < inText.Length; typed++)
                Assert.Equal(Shown(inText[..typed], fromRight), Shown(inText[..(typed + 1)], fromRight, typed));
    }

    [Fact]
    public void FractionsAndPowersTakePartInSumsFromTheRight()
    {
        const string text = @"\frac{36}{3} + 5^2 = 37";
        var layout = TextLayout.Create(text, style with { RightToLeft = true }, TextMode.Math, 0);
        float Left(string inPart)
        {
            var start = text.IndexOf(inPart, StringComparison.Ordinal);
            // Single fails if the part has been torn apart, which matters for the fraction with
            // its two numbers.
            return layout.RangeRects(start, start + inPart.Length).Single().Left;
        }
        // Larger values are further to the right, so the sum is read from the fraction at the
        // right edge to the 37 at the left.
        Assert.True(Left(@"\frac{36}{3}") > Left("+") && Left("+") > Left("5") && Left("5") > Left("=") && Left("=") > Left("37"));
        // The power is on the right of its number, although the text is read from right to left.
        Assert.True(Left("^2") > Left("5"));
    }

    [Theory]
    [InlineData("السلام عليكم")]
    [InlineData("سلاح 125 قلم")]
    [InlineData("Où est-ce ?")]
    public void ATapOnACaretFindsItsPlaceAgain(string inText)
    {
        // Once in a single line and once with a limit of 150, because a tap then has to find the
        // right line as well.
        foreach (var width in new[] { 0f, 150f })
        {
            var layout = TextLayout.Create(inText, style, TextMode.RightToLeft, width);
            for (var i = 0; i <= inText.Length; i++)
            {
                var caret = layout.CaretAt(i);
                var again = layout.CaretAt(layout.IndexAt(caret.Left, caret.MidY));
                // Compares the carets and not the indexes, since two indexes may share one place,
                // for example where the direction changes.
                Assert.Equal(caret, again);
            }
        }
        // The caret moves to the left while Arabic is typed.
        var line = Arabic("سلام");
        Assert.True(line.CaretAt(0).Left > line.CaretAt(2).Left && line.CaretAt(2).Left > line.CaretAt(3).Left && line.CaretAt(3).Left > line.CaretAt(4).Left);
    }

    [Theory]
    [InlineData(TextOverflow.Shrink, 300, 60)]
    [InlineData(TextOverflow.Shrink, 90, 44)]
    [InlineData(TextOverflow.Shrink, 300, 20)]
    [InlineData(TextOverflow.Ellipsis, 300, 120)]
    [InlineData(TextOverflow.Ellipsis, 90, 60)]
    [InlineData(TextOverflow.Ellipsis, 300, 20)]
    [InlineData(TextOverflow.Ellipsis, 12, 60)]
    public void ALongTextStaysInsideItsFrame(TextOverflow inOverflow, float inWidth, float inHeight)
    {
        // One text of many words, one with vowel marks above and below its letters, and one long
        // word without a blank to wrap at.
        foreach (var text in new[] { "Un texte vraiment beaucoup trop long pour ce cadre", "نَصٌّ طَويلٌ جِدًّا لا يَدْخُلُ في هَذا الإِطارِ أَبَدًا", "Anticonstitutionnellement" })
            foreach (var anchor in new[] { TextAnchor.UpperLeft, TextAnchor.MiddleCenter, TextAnchor.LowerRight })
            {
                var fitted = style with { Overflow = inOverflow, Anchor = anchor };
                var ink = Ink(TextLayout.Create(text, fitted, TextMode.RightToLeft, inWidth, inHeight), inWidth, inHeight);
                // A layout that paints nothing would not leave its frame either, so it has to be
                // ruled out first.
                Assert.False(ink.IsEmpty);
                // The frame begins at 100, 100. One pixel more on each side is allowed for
                // smoothed edges: with a width of 300 the ink may reach from 99 to 401.
                Assert.True(SKRectI.Create(99, 99, (int)inWidth + 2, (int)inHeight + 2).Contains(ink), $"{text} {anchor}: {ink}");
            }
    }

    [Theory]
    [InlineData("أُعِدُّ الأُمَّ لِلَّهِ", TextMode.RightToLeft)]
    [InlineData("الأم ج ع ي", TextMode.RightToLeft)]
    [InlineData("جمع عجوز", TextMode.RightToLeft)]
    [InlineData("ÉÀÔ Çgjp", TextMode.Plain)]
    [InlineData("x^2 )1/4( )g/É(", TextMode.Math)]
    public void AccentsAndMarksStayInsideTheMeasuredHeight(string inText, TextMode inMode)
    {
        foreach (var font in new[] { null, "Amiri" })
        {
            var layout = TextLayout.Create(inText, new(100) { Font = font }, inMode, 0);
            var ink = Ink(layout, layout.Width, layout.Height);
            // The ink must not begin above the layout at all. Below it one pixel is allowed for
            // rounding.
            Assert.True(ink.Top >= 100 && ink.Bottom <= 100 + layout.Height + 1, $"{ink} in {layout.Height}");
        }
    }

    [Theory]
    [InlineData(64)]
    [InlineData(46)]
    public void VowelMarksDoNotTouchTheFrameOfALowPiece(int inHeight)
    {
        // The layout is told of a frame 6 wide, and the ink has to keep 5 of them free. With a
        // height of 46 it must lie between 105 and 141, which leaves 36 pixels for letters and
        // marks.
        const int Frame = 6, Line = 5;
        foreach (var font in new[] { null, "Amiri" })
            foreach (var word in "مَدْرَسَةٌ مُعَلِّمٌ قِطٌّ كِتَابٌ تُفَّاحَةٌ لِلَّهِ".Split(' '))
            {
                // A width of 500 is ample for one word, so only the height can force it to shrink.
                var ink = Ink(TextLayout.Create(word, new(50, 700) { Font = font, Overflow = TextOverflow.Shrink, Anchor = TextAnchor.MiddleCenter, Frame = Frame }, TextMode.RightToLeft, 500, inHeight), 500, inHeight);
                Assert.True(ink.Top >= 100 + Line && ink.Bottom <= 100 + inHeight - Line, $"{word} in {font}: from {ink.Top - 100} to {ink.Bottom - 100} of {inHeight}");
            }
    }

    [Theory]
    [InlineData("Où est le chat ?", '?')]
    [InlineData("Il a dit « chat »", '»')]
    [InlineData("Il y en a 12 000", '0')]
    [InlineData("Le train roule à 90 km/h", 'k')]
    [InlineData("Il fait 37 °C", '°')]
    [InlineData("he knows 5 × 8", '8')]
    [InlineData("طول الحبل 12 سم", 'س')]
    public void ALineNeverStartsWithWhatBelongsToTheWordBefore(string inText, char inLast)
    {
        var blank = inText.LastIndexOf(' ');
        // Just enough for the text before the last blank. A wrap at that blank would look natural,
        // but would put the last piece alone on the second line.
        var width = TextLayout.Measure(inText[..blank], style, TextMode.Plain).width + 1;
        var layout = TextLayout.Create(inText, style, TextMode.Plain, width);
        Assert.Equal(2, layout.LineCount);
        // The character before the blank and the last piece must be in the same line, so the word
        // before has to move down too: "12 000" wraps before the 12. The search starts at the
        // blank, because the same character may occur earlier.
        Assert.Equal(layout.CaretAt(blank - 1).Top, layout.CaretAt(inText.IndexOf(inLast, blank)).Top);
    }

    [Theory]
    [InlineData("Carrots are vegetables!", '!')]
    [InlineData("Aujourd’hui, il aide", ',')]
    [InlineData("Marrakech-Safi", '-')]
    public void ASignStaysAtItsWordOnANarrowCard(string inText, char inSign)
    {
        var card = TextLayout.Create(inText, style with { Overflow = TextOverflow.Shrink }, TextMode.Plain, 200, 160);
        var sign = inText.IndexOf(inSign);
        // Compares the line of the sign with that of the character before it. The layout may
        // shrink or wrap the text as it likes, as long as the two stay together.
        Assert.Equal(card.CaretAt(sign - 1).Top, card.CaretAt(sign).Top);
    }

    [Theory]
    [InlineData("aide-", "la")]
    [InlineData("km/", "h")]
    [InlineData("élève(", "s)")]
    public void AShortEndingStaysAtItsWordAndItsSignLooksLikeOthers(string inWord, string inEnding)
    {
        static float Width(string inText) => TextLayout.Measure(inText, style, TextMode.Plain).width;
        // The sign still fits into the first line, but the ending does not.
        var layout = TextLayout.Create("Lis et " + inWord + inEnding, style, TextMode.Plain, Width("Lis et " + inWord) + 1);
        // The word begins at index 7, after "Lis et ". Index 8 lies within it and 5 in "et", so
        // the whole word has moved down and not only its ending.
        Assert.True(layout.CaretAt(8).Top > layout.CaretAt(5).Top);
        // Keeping the ending at its word must not change the room that the sign takes: the word
        // with its ending is as wide as both parts measured alone.
        Assert.Equal(Width(inWord), Width(inWord + inEnding) - Width(inEnding), 2f);
    }

    [Theory]
    [InlineData("soixante-", "dix-sept")]
    [InlineData("soixante-dix-", "sept")]
    public void ALongWordEndsItsLineAtAHyphen(string inStart, string inRest)
    {
        // The first line has room up to and including the hyphen. In the second case both hyphens
        // fit, and the later one has to be used.
        var layout = TextLayout.Create(inStart + inRest, style, TextMode.Plain, TextLayout.Measure(inStart, style, TextMode.Plain).width + 1);
        // A break after a hyphen does not count as breaking the word.
        Assert.Equal((2, false), (layout.LineCount, layout.BreaksWord));
        // Looks one character to each side of the break, because the caret at the break itself
        // could belong to either line.
        Assert.True(layout.CaretAt(inStart.Length + 1).Top > layout.CaretAt(inStart.Length - 1).Top);
    }

    /// <summary>A letter that stands alone is much wider.</summary>
    [Fact]
    public void ABoldLetterJoinsItsNeighbours() =>
        Assert.Equal(1, TextLayout.Measure("كِ<b>تَ</b>اب", style, TextMode.Rich).width / TextLayout.Measure("كِتَاب", style, TextMode.Plain).width, 0.1f);

    [Fact]
    public void ArabicLettersJoinAfterALatinOne()
    {
        // Takes away the width of the sign itself, so what remains is the sentence around it. If
        // the Arabic letters after a Latin x stood alone instead of joining, this rest would be
        // wider than with the × sign.
        static float Width(string inSign) => Arabic($"احسب 5 {inSign} ؟ ثم اكتب الجواب").Width - Arabic(inSign).Width;
        Assert.Equal(Width("×"), Width("x"), 1f);
    }

    /// <summary>
    /// In the first case a whole paragraph is hidden, which the dots have to show. In the second
    /// nothing but an empty line is lost, so there are none.
    /// </summary>
    [Theory]
    [InlineData("Chat\nChien", "Chat…")]
    [InlineData("Chat\n", "Chat")]
    public void ATextThatIsCutAfterAParagraphEndsWithDots(string inText, string inShown)
    {
        var cut = TextLayout.Create(inText, style with { Overflow = TextOverflow.Ellipsis }, TextMode.Plain, 300, 50);
        Assert.Equal(1, cut.LineCount);
        // The shown text cannot be read from the layout, so its width is compared with that of the
        // expected one.
        Assert.Equal(TextLayout.Measure(inShown, style, TextMode.Plain).width, cut.Width, 1f);
    }

    [Fact]
    public void VowelMarksDoNotMakeANameSmaller()
    {
        var shrink = style with { Overflow = TextOverflow.Shrink };
        // The frame is 60 high. If the marks above and below the letters were counted as needed
        // height, names with vowels would appear smaller than those without on the same screen.
        foreach (var name in new[] { "محمد", "محمّد", "سُعادُ" }) Assert.Equal(40, TextLayout.Create(name, shrink, TextMode.RightToLeft, 300, 60).Size);
    }

    [Theory]
    [InlineData("12 + ", "12 + 3")]
    [InlineData("12 +", "12 + 3")]
    public void ASumKeepsItsOrderWhileItIsTyped(string inBefore, string inAfter)
    {
        // Index 4 is the place right after the plus. Whether the 3 is still to come must not
        // change its distance from the right edge, with or without a blank at the end.
        var before = TextLayout.Create(inBefore, style, TextMode.RightToLeft, 0);
        var after = TextLayout.Create(inAfter, style, TextMode.RightToLeft, 0);
        // The text is read from right to left, so positions are compared from the right edge.
        Assert.Equal(after.Width - after.CaretAt(4).Left, before.Width - before.CaretAt(4).Left, 1f);
    }

    [Fact]
    public void ATextThatIsALittleTooLongShrinksBeforeItWraps()
    {
        var shrink = style with { Overflow = TextOverflow.Shrink };
        var width = TextLayout.Measure("Un peu trop long", style, TextMode.Plain).width;
        // With 85 % of the needed width the text shrinks to about 34 and keeps its single line.
        Assert.Equal(1, TextLayout.Create("Un peu trop long", shrink, TextMode.Plain, width * 0.85f, 200).LineCount);
        var wrapped = TextLayout.Create("Un peu trop long", shrink, TextMode.Plain, width * 0.7f, 200);
        // 70 % would need a size of about 28. Here two lines at the full size of 40 are preferred,
        // as the height of 200 has room for them.
        Assert.Equal((2, 40f), (wrapped.LineCount, wrapped.Size));
    }

    [Fact]
    public void LineSpacingAppliesOnlyBetweenLines()
    {
        var spread = style with { LineSpacing = 3 };
        // A single line has no neighbour, so triple spacing must not make it higher.
        Assert.Equal(TextLayout.Create("Un mot", style, TextMode.Plain, 0).Height, TextLayout.Create("Un mot", spread, TextMode.Plain, 0).Height);
        Assert.Equal(3 * TextLayout.Create("Un mot", style, TextMode.Plain, 80).Height, TextLayout.Create("Un mot", spread, TextMode.Plain, 80).Height, 1f);
    }

    [Fact]
    public void AWordIsBrokenBeforeItBecomesTooSmallToRead()
    {
        var shrink = style with { Overflow = TextOverflow.Shrink };
        // The word has no place to wrap. At 60 % of its width it fits at a size of about 24 and
        // therefore stays whole.
        var whole = TextLayout.Create("anticonstitutionnellement", shrink, TextMode.Plain, TextLayout.Measure("anticonstitutionnellement", style, TextMode.Plain).width * 0.6f, 200);
        Assert.Equal(1, whole.LineCount);
        // 200 letters in a width of 1200 leave 6 for each, far too little for one line at a
        // readable size, so this word has to be broken.
        var broken = TextLayout.Create(new string('m', 200), shrink, TextMode.Plain, 1200, 300);
        // The broken text must not fall below 20. The limits for width and height below allow 1
        // for rounding.
        Assert.InRange(broken.Size, 20, 40);
        Assert.InRange(broken.Width, 1, 1201);
        Assert.InRange(broken.Height, 1, 301);
    }

    /// <summary>On a narrow card a word shrinks to the smallest size that is easy to read. Only then is it broken, as few times as possible.</summary>
    [Theory]
    [InlineData("internationalisation", 22, 1)]
    [InlineData("internationalisation", 12, 2)]
    [InlineData("Extraordinairement ?", 22, 1)]
    [InlineData("12 500 000 km", 22, 1)]
    public void ANarrowCardKeepsItsWordTogether(string inWord, float inSizeThatFits, int inLines)
    {
        // The card is as wide as the word would be at the given size. At 22 the word can shrink
        // from 52 and stay in one line. At 12 it would have to go below 20, so it is broken into
        // two lines instead.
        var card = TextLayout.Create(inWord, new(52) { Overflow = TextOverflow.Shrink }, TextMode.Plain, TextLayout.Measure(inWord, new(inSizeThatFits), TextMode.Plain).width, 200);
        Assert.Equal((inLines, inLines > 1), (card.LineCount, card.BreaksWord));
        Assert.True(card.Size >= 20);
    }

    [Fact]
    public void CharactersThatOurFontsLackComeFromTheSystem()
    {
        // The test depends on the fonts of the machine, so it is skipped where this one is missing
        // instead of failing.
        Assert.SkipUnless(SKFontManager.Default.FontFamilies.Contains("DejaVu Sans"), "There is no system font here that is known to have them");
        Assert.False(Ink(TextLayout.Create("Жשლ", style, TextMode.Plain, 0), 300, 100).IsEmpty);
    }

    [Fact]
    public void AnEmojiWithASkinToneIsOnePicture()
    {
        Assert.SkipUnless(Fonts.Substitute(0x1F3FD, 500) != null, "There is no emoji font here");
        // The thumb consists of two code points, the hand and its skin tone. If the tone were
        // drawn as a picture of its own, the text would be about twice as wide as the single emoji
        // it is compared with.
        Assert.Equal(TextLayout.Measure("🎉", style, TextMode.Plain).width, TextLayout.Measure("👍🏽", style, TextMode.Plain).width, 1f);
    }

    /// <summary>Measured on a new thread, because threads reuse the buffers of earlier texts.</summary>
    [Fact]
    public void ATextOfTwiceTheLengthTakesTwiceTheMemory()
    {
        static long Taken(int inLetters)
        {
            // The sentence has more than 40 characters, so one copy for each 40 letters and one
            // more are enough to cut the text to the exact length.
            var text = string.Concat(Enumerable.Repeat("زار Jean المدينة يوم 12/05/2026 ومعه 3 كتب. ", inLetters / 40 + 1))[..inLetters];
            long bytes = 0;
            var thread = new Thread(() =>
            {
                TextLayout.Create(text, style, TextMode.RightToLeft, 800);
                // Counts what the new thread has allocated since its start. Other tests that run
                // at the same time do not disturb the number.
                bytes = GC.GetAllocatedBytesForCurrentThread();
            });
            thread.Start();
            // Join also makes sure that bytes has been written before it is returned.
            thread.Join();
            return bytes;
        }
        // This result is dropped. The first run also pays for things that are set up only once,
        // which would distort the ratio.
        Taken(100);
        // Twice the letters should take about twice the memory. If the use grew with the square of
        // the length, the ratio would be near 4.
        Assert.InRange((double)Taken(20_000) / Taken(10_000), 1.5, 2.5);
    }

    /// <summary>Returns the area that is painted when the text is drawn into a frame at 100, 100.</summary>
    internal static SKRectI Ink(TextLayout inLayout, float inWidth, float inHeight)
    {
        // With one byte for each pixel a row can be searched as plain bytes. The bitmap is larger
        // than the frames in use and leaves 100 free at the top and left, so ink outside a frame
        // is found too.
        using var bitmap = new SKBitmap(900, 600, SKColorType.Gray8, SKAlphaType.Opaque);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.White);
        inLayout.Draw(canvas, SKRect.Create(100, 100, inWidth, inHeight));
        var pixels = bitmap.GetPixelSpan();
        // Start values that the first row with ink replaces. If there is none, bottom stays 0,
        // which serves as the sign for an empty picture.
        int left = int.MaxValue, top = int.MaxValue, right = 0, bottom = 0;
        for (var y = 0; y < bitmap.Height; y++)
        {
            // RowBytes may be larger than the width, so rows are found by it, but only the real
            // pixels of a row are searched.
            var row = pixels.Slice(y * bitmap.RowBytes, bitmap.Width);
            // Values up to 160 count as ink. Paler pixels at smoothed edges do not, so the area
            // found can be slightly smaller than what was touched.
            var first = row.IndexOfAnyInRange((byte)0, (byte)160);
            if (first < 0) continue;
            (top, bottom) = (Math.Min(top, y), y + 1);
            (left, right) = (Math.Min(left, first), Math.Max(right, row.LastIndexOfAnyInRange((byte)0, (byte)160) + 1));
        }
        // Right and bottom lie one past the last pixel with ink, as is usual for SKRectI. A single
        // dark pixel at 100, 100 gives 100, 100, 101, 101.
        return bottom == 0 ? SKRectI.Empty : new SKRectI(left, top, right, bottom);
    }
}

/*
 * Checks how formulas, Arabic words and markup are drawn. Most tests do not look at single glyphs:
 * Picture draws a text into a bitmap, and two texts count as alike if all bytes are equal. The
 * others compare the painted size, the boxes that RangeRects returns or the colours of pixels.
 * Positions in a layout refer to the text as it was typed, including its commands and tags.
 */
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests;

public class MathTextTests
{
    static readonly TextStyle style = new(40);

    /// <summary>
    /// The size of the bitmap, the frame and the font size are fixed, so two pictures can differ
    /// only by text, mode and weight.
    /// </summary>
    static byte[] Picture(string inText, TextMode inMode, int inWeight = 500)
    {
        using var bitmap = new SKBitmap(600, 150);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.White);
        TextLayout.Create(inText, style with { Weight = inWeight }, inMode, 0).Draw(canvas, SKRect.Create(10, 10, 580, 130));
        return bitmap.Bytes;
    }

    /// <summary>
    /// A fraction may be typed as a command, in brackets or in reversed brackets, as happens in
    /// texts written from right to left. Brackets that hold no fraction, as in f(x), stay brackets.
    /// </summary>
    [Theory]
    [InlineData("من) 3/4 (الكعكة", @"من\frac { 3} {4 }الكعكة")]
    [InlineData("x )3/4( y", @"x \frac {3}{4} y")]
    [InlineData("x (3/4) y", @"x \frac {3} {4} y")]
    [InlineData("x = {4} {3} \\frac ", @"x =\frac{3}{4}")]
    [InlineData(")1/2( + )3/4(", @"\frac{1}{2} + \frac{3}{4}")]
    [InlineData("f(x) = )1/2(", @"f(x) = \frac{1}{2}")]
    [InlineData(@"f(x\frac { = )1}{2}", @"f(x) = \frac{1}{2}")]
    [InlineData(")x^2/\\sqrt{3}(", @"\frac{x^{2}}{√3}")]
    [InlineData(@"\color[black] 3*4 - 1", "3×4 − 1")]
    [InlineData(@"3 \times 4 \leq \pi", "3 × 4 ≤ π")]
    public void EquivalentFormulasAreDrawnAlike(string inText, string inSame) =>
        Assert.Equal(Picture(inSame, TextMode.Math), Picture(inText, TextMode.Math));

    /// <summary>
    /// Where the font has no such letter or mark, a similar one takes its place, as ڤ does for ڨ,
    /// or the mark is left out, as ۚ is.
    /// </summary>
    [Theory]
    [InlineData("الڨصبة بوڨَرنين", "الڤصبة بوڤَرنين")]
    [InlineData("فِرۡعَوۡنَ أَحَدٌۚ قال", "فِرْعَوْنَ أَحَدٌ قال")]
    public void WhatTheFontLacksLeavesNoHole(string inText, string inSame)
    {
        foreach (var weight in new[] { 500, 800 }) Assert.Equal(Picture(inSame, TextMode.Plain, weight), Picture(inText, TextMode.Plain, weight));
    }

    [Theory]
    [InlineData("برڨ")]
    [InlineData("ﷺ")]
    public void AWordThatTheFontCannotWriteIsWholeInAnotherOne(string inText)
    {
        // If only the missing letter came from the other font, the size of the painted area would
        // differ from that of the word written wholly in Amiri.
        static SKSizeI Ink(string inText, string? inFont) => TextLayoutTests.Ink(TextLayout.Create(inText, style with { Font = inFont }, TextMode.Plain, 0), 300, 100).Size;
        Assert.Equal(Ink(inText, "Amiri"), Ink(inText, null));
    }

    /// <summary>
    /// Slashes in dates and between words, brackets of list labels and unfinished commands must not
    /// turn into fractions. The mathematical mode then has to draw the same as the plain one.
    /// </summary>
    [Theory]
    [InlineData("le 12/05, (12/05/2024)")]
    [InlineData("(garçon/fille) peut-être")]
    [InlineData("a) 3/4 (trois)")]
    [InlineData("1.a) 3/4 (trois)")]
    [InlineData(@"{1; 2} ^ \nom \frac {1")]
    public void TextsWithoutMathematicsStayAsTyped(string inText) =>
        Assert.Equal(Picture(inText, TextMode.Plain), Picture(inText, TextMode.Math));

    [Fact]
    public void AnArabicSentenceKeepsWordNumberAndFractionInReadingOrder()
    {
        const string text = "أكلت Lina القطعة 12 ثم )3/4( الفطيرة";
        var layout = TextLayout.Create(text, style, TextMode.Math, 0);
        float last = float.MaxValue;
        foreach (var part in new[] { "أكلت", "Lina", "القطعة", "12", "ثم", ")3/4(", "الفطيرة" })
        {
            var start = text.IndexOf(part, StringComparison.Ordinal);
            // Single also checks that the part was not torn into several boxes.
            var box = Assert.Single(layout.RangeRects(start, start + part.Length));
            Assert.True(box.Right <= last, part);
            // The next part has to end where this one begins or further left. The 0.01 allows for
            // rounding.
            last = box.Left + 0.01f;
        }
        // The fraction is drawn with the 3 above the 4, so it needs more height than the same characters in one line.
        Assert.True(layout.Height > TextLayout.Create(text, style, TextMode.RightToLeft, 0).Height);
    }

    [Fact]
    public void VowelMarksDoNotCountAsLetters() =>
        Assert.Equal("المدرسة", ArabicText.StripMarks("المَدْرَسَةِ"));

    [Fact]
    public void MarkupColoursItsWordsOnlyAndTakesNoRoom()
    {
        const string text = "un <color=#FF0000>mot</color> <sprite=duck>";
        var drawn = new List<string>();
        // The callback draws nothing and only notes the name, so the picture adds no pixels that
        // would disturb the check of colours.
        var rich = TextLayout.Create(text, style with { Pictures = (_, name, _) => drawn.Add(name) }, TextMode.Rich, 0);
        using var bitmap = new SKBitmap(300, 60);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.White);
        rich.Draw(canvas, SKRect.Create(0, 0, 300, 60), SKColors.Blue);
        var word = rich.RangeRects(text.IndexOf("mot", StringComparison.Ordinal), text.IndexOf("mot", StringComparison.Ordinal) + 3)[0];
        for (var x = 0; x < word.Right; x++)
            for (var y = 0; y < 60; y++)
            {
                var pixel = bitmap.GetPixel(x, y);
                // A low green value means ink, as white has 255 and both red and blue have 0. Pale
                // pixels at the edges of letters are left out. Ink has to be red from the left
                // edge of the word on and blue before it.
                if (pixel.Green < 100) Assert.Equal(x >= (int)word.Left, pixel.Red > pixel.Blue);
            }
        Assert.Equal(["duck"], drawn);
    }
}

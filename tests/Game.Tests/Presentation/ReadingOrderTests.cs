using System.Globalization;
using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Messages.Chat;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Texts that mix languages, numbers and punctuation must appear in the order that their readers expect.</summary>
public class ReadingOrderTests
{
    /// <param name="Language">The language of the screen.</param>
    /// <param name="Side">Where the text begins: "left" or "right".</param>
    /// <param name="Shown">All characters from left to right.</param>
    sealed record Line(string Language, string Side, string Text, string Shown);

    static readonly Line[] lines = [.. File.ReadLines(Repository.PathOf("tests/Game.Tests/Presentation/reading-order.tsv")).Select(static line => line.Split('\t') is [var language, var side, var text, var shown] ? new Line(language, side, text, shown) : throw new FormatException(line))];

    /// <summary>Returns the characters from left to right, each with its vowel marks. The text must stand in one row.</summary>
    static string OnScreen(Text inText)
    {
        var layout = inText.Layout;
        Assert.Equal(1, layout.LineCount);
        var signs = new List<(string sign, float place)>();
        for (int start = 0, end; start < inText.Value.Length; start = end)
        {
            for (end = start + 1; end < inText.Value.Length && char.GetUnicodeCategory(inText.Value[end]) is UnicodeCategory.NonSpacingMark; end++) ;
            if (layout.RangeRects(start, end) is [var box, ..]) signs.Add((inText.Value[start..end], box.MidX));
        }
        return string.Concat(signs.OrderBy(static sign => sign.place).Select(static sign => sign.sign)).Trim();
    }

    static void Expect(Line inLine, Text inText, List<string> ioWrong)
    {
        var (shown, side) = (OnScreen(inText), inText.Layout.RightToLeft ? "right" : "left");
        if (shown != inLine.Shown.Trim() || side != inLine.Side) ioWrong.Add($"{inLine.Text}\n  \u202D{shown}\u202C, from the {side}\n  \u202D{inLine.Shown}\u202C, from the {inLine.Side}");
    }

    [Fact]
    public void PiecesOfAnExerciseAreInReadingOrder()
    {
        using var host = new GameHost();
        var piece = host.Build(null, static b => b.Add<MultiStyleText>("piece").Size(0, 0));
        var wrong = new List<string>();
        foreach (var line in lines)
        {
            var layout = line.Language == "ar" ? LayoutType.RTL : LayoutType.LTR;
            piece.SetText(line.Text, MultiStyleText.KindFor(layout), layout);
            Expect(line, piece.Renderer, wrong);
        }
        Assert.Empty(wrong);
    }

    /// <summary>A word on a piece of its own is still read as a part of its sentence.</summary>
    [Theory]
    [InlineData(15, "عاصمتنا#هي#Tunis.#", ".Tunis")]
    [InlineData(130, "عاصمتنا@هي&Tunis.&", ".Tunis")]
    [InlineData(130, "The@word&قطة.&means cat&", "ةطق.")]
    [InlineData(130, "Voici@Tunis.&", "Tunis.")]
    [InlineData(110, null, ".Tunis")]
    public void WordsOfASentenceAreInReadingOrder(int inTemplate, string? inText, string inShown)
    {
        using var app = new ExerciseApp();
        var question = inText != null ? ExerciseApp.Question(inTemplate, 1, "fieldMaker|" + inText) : ExerciseApp.EveryKind().First(question => question.templateId == inTemplate);
        if (inText == null)
            foreach (var (place, part) in question.Fields.Where(static field => field.isParent).Index()) part.textA = place == 0 ? "Tunis." : "عاصمتنا هي";
        var template = app.Open(question, 1)!;
        Assert.Contains(inShown, template.Object.GetAll<Text>().Select(static text => OnScreen(text).Trim(ArabicText.FromLeft, ArabicText.FromRight)));
        Assert.Empty(app.Problems);
    }

    /// <summary>
    /// Pieces of a text or a word are arranged in the direction of its language, whatever the chapter's language is. Sums and pieces to sort follow the chapter.
    /// </summary>
    /// <param name="inChapter">The chapter's language: 1 is Arabic, 10 English, 14 French.</param>
    /// <param name="inShown">The pieces from left to right once the right answer is shown.</param>
    [Theory]
    [InlineData(15, 10, "fieldMaker|هذا#كتاب#جديد#", "جديد|كتاب|هذا")]
    [InlineData(15, 1, "fieldMaker|It#is#in#Tunis.#", "It|is|in|Tunis.")]
    [InlineData(15, 1, "fieldMaker|12#+#3#=#15#", "15|=|3|+|12")]
    [InlineData(49, 14, "fieldMaker|أين#المحطة#", "المحطة|أين")]
    [InlineData(30, 10, "fieldMaker|ذهب&الولد@إلى&المدرسة@", "المدرسة|إلى|الولد|ذهب")]
    [InlineData(31, 10, "fieldMaker|ذهب&الولد@إلى&المدرسة@", "المدرسة|إلى|الولد|ذهب")]
    [InlineData(31, 1, "fieldMaker|He&went@to&school.@", "He|went|to|school.")]
    [InlineData(148, 10, "fieldMaker|الولد@في&البيت@", "البيت|في|الولد")]
    [InlineData(125, 10, "text|شمس;text|بدل", "س|م|ش")]
    [InlineData(125, 1, "text|cat;text|xyz", "c|a|t")]
    [InlineData(125, 1, "text|2025;text|789", "2|0|2|5")]
    [InlineData(132, 10, "text|ق1&م&ر&_;paragraphetext|1. يضيء في الليل.;paragraphetext|", "ر|م|ق")]
    [InlineData(132, 1, "text|C1&A&T&_;paragraphetext|1. It meows.;paragraphetext|", "C|A|T")]
    [InlineData(121, 1, "checkBox|;text|12;text|25;text|38", "38|25|12")]
    [InlineData(121, 10, "checkBox|;text|12;text|25;text|38", "12|25|38")]
    [InlineData(20, 1, "text|;text|Each child gets;text|12;textCheckBox|pears;paragraphetext|", "Each child gets|12|pears")]
    [InlineData(20, 10, "text|;text|لكل طفل;text|12;textCheckBox|إجاصة|right;paragraphetext|", "إجاصة|12|لكل طفل")]
    [InlineData(59, 10, "fieldMaker|هذا@كتاب@جديد@", "جديد|كتاب|هذا")]
    [InlineData(110, 1, null, "The sun rises|in the west|every morning.")]
    [InlineData(130, 1, "fieldMaker|This&is my@book.&", "This|is my|book.")]
    [InlineData(130, 10, "fieldMaker|تنام&القطة@_The&cat@sleeps.&", "The|cat|sleeps.")]
    public void AsPiecesOfATextInAnotherLanguage(int inTemplate, int inChapter, string? inFields, string inShown)
    {
        using var app = new ExerciseApp();
        var template = app.Open(inFields == null ? ExerciseApp.EveryKind().First(question => question.templateId == inTemplate) : ExerciseApp.Fixed(ExerciseApp.Question(inTemplate, inChapter, inFields.Split(';'))), inChapter)!;
        template.ShowCorrectAnswer();
        app.Pass(1);
        app.Picture($"other-language-{inTemplate}-{inChapter}-{inShown.Length}");
        var pieces = inShown.Split('|');
        var seen = template.Object.GetAll<Text>().Select(static text => (value: text.Value.Trim(ArabicText.FromLeft, ArabicText.FromRight), text.Rect)).Where(text => pieces.Contains(text.value));
        Assert.Equal(pieces, seen.OrderBy(static text => text.Rect.ToWorld(text.Rect.Center).X).Select(static text => text.value));
    }

    /// <summary>In the order of the text, the Tab key goes from gap to gap, and the Enter key moves each word into the next free gap.</summary>
    [Theory]
    [InlineData(10, "ذهب&الولد@إلى&المدرسة@")]
    [InlineData(1, "He&went@to&school.@")]
    [InlineData(1, "ترجم:&my@name&is@إلى&العربية@")]
    public void AsGapsForTheKeyboard(int inChapter, string inText)
    {
        using var app = new ExerciseApp();
        app.Card.Add<TabGroup>();
        var typed = app.Open(ExerciseApp.Question(30, inChapter, "fieldMaker|" + inText))!;
        foreach (var word in WordGaps.Read(inText, null).Where(static run => run.Kind == RunKind.Answer))
        {
            app.Press(Key.Tab);
            app.Type(word.Text);
        }
        Assert.True(typed.GetResult());
        var carried = app.Open(ExerciseApp.Question(31, inChapter, "fieldMaker|" + inText))!;
        foreach (var word in carried.Object.GetAll<DraggableParagraphBlock>().OrderBy(static word => word.ParentID).ToList())
        {
            word.Get<DragBlock>()!.Focus();
            app.Press(Key.Enter);
            app.Pass(0.8f);
        }
        Assert.True(carried.GetResult());
    }

    [Theory]
    [InlineData("ar")]
    [InlineData("fr")]
    public void ChatMessagesAreInReadingOrder(string inLanguage)
    {
        MessageItem message = null!;
        using var app = new UiApp(inLanguage, inContent: (_, scene) => message = MessageItem.Build(scene));
        var text = message.Object.Find("Text")!.Get<Text>()!;
        var wrong = new List<string>();
        foreach (var line in lines.Where(line => line.Language == inLanguage))
        {
            message.BindData(new MessagesModel { message = line.Text }, true);
            text.Wrap = false;
            Expect(line, text, wrong);
        }
        Assert.Empty(wrong);
    }

    [Fact]
    public void AnOpenTextTurnsWithTheProgramsLanguage()
    {
        Text text = null!;
        using var app = new UiApp("fr", inContent: (_, scene) => text = scene.Text("Pupil", "سلمى Ben Abdallah", 30, 500, Look.Ink).Size(600, 60));
        Assert.Equal("Ben Abdallah", OnScreen(text)[^12..]);
        Sheet.Paint(app.Host).Dispose();
        app.Models.appLanguagesData!.SetData(BuiltInTexts.Read("ar"));
        Assert.Equal(("Ben Abdallah", true), (OnScreen(text)[..12], app.Host.NeedsDraw));
    }

    /// <summary>Messages to authors are English, in whatever language the quoted text is.</summary>
    [Theory]
    [InlineData("سمكة", "Replace “ةكمس”, “ةكمس” (“ةكمس”)? “ةكمس”: deleted")]
    [InlineData("سمكة.", "Replace “.ةكمس”, “.ةكمس” (“.ةكمس”)? “.ةكمس”: deleted")]
    [InlineData("3 سمكات", "Replace “تاكمس 3”, “تاكمس 3” (“تاكمس 3”)? “تاكمس 3”: deleted")]
    [InlineData("le mot سمكة", "Replace “le mot ةكمس”, “le mot ةكمس” (“le mot ةكمس”)? “le mot ةكمس”: deleted")]
    [InlineData("أحمد Sami سلمى", "Replace “ىملس Sami دمحأ”, “ىملس Sami دمحأ” (“ىملس Sami دمحأ”)? “ىملس Sami دمحأ”: deleted")]
    [InlineData("أحمد Sami", "Replace “Sami دمحأ”, “Sami دمحأ” (“Sami دمحأ”)? “Sami دمحأ”: deleted")]
    [InlineData("Sami سلمى أحمد 12", "Replace “Sami 12 دمحأ ىملس”, “Sami 12 دمحأ ىملس” (“Sami 12 دمحأ ىملس”)? “Sami 12 دمحأ ىملس”: deleted")]
    public void QuotationsInAMessageAreInReadingOrder(string inText, string inShown)
    {
        using var host = new GameHost();
        var quoted = Quotation.Of(inText);
        var message = host.Build(null, inside => inside.Text("Message", $"Replace {quoted}, {quoted} ({quoted})? {quoted}: deleted", new(20)));
        Assert.Equal(inShown, OnScreen(message));
        // The message may also begin with a quotation.
        message.Value = $"{quoted}: ok";
        Assert.False(message.Layout.RightToLeft);
    }

    /// <summary>A quotation in lines of its own has the direction of its language: an Arabic one opens on the right and closes on the left.</summary>
    [Fact]
    public void QuotationsInTheirOwnLinesAreInReadingOrder()
    {
        using var host = new GameHost();
        foreach (var (text, shown) in (ValueTuple<string, string>[])[("سمكة.", "”.ةكمس“"), ("La loutre", "“La loutre”")])
            Assert.Equal(shown, OnScreen(host.Build(null, inside => inside.Text("Message", Quotation.Of([text]), new(20)))));
    }

    [Fact]
    public void PanelsAroundAQuestionUseTheDirectionOfTheChapter() =>
        Assert.All(typeof(LumoraGame).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(AppPanel)) && type.Namespace!.StartsWith("Norvel.Play", StringComparison.Ordinal)),
            static panel => Assert.True(panel.IsAssignableTo(typeof(IReadsWithChapter)), panel.Name));
}

using System.Globalization;
using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Engine;
using Norvel.Messages.Chat;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Texts that mix languages, numbers and signs, as their readers expect them on the screen.</summary>
public class ReadingOrderTests
{
    /// <param name="Language">Of the screen.</param>
    /// <param name="Side">Where the text begins: "left" or "right".</param>
    /// <param name="Shown">All signs from left to right.</param>
    sealed record Line(string Language, string Side, string Text, string Shown);

    static readonly Line[] lines = [.. File.ReadLines(Repository.PathOf("tests/Game.Tests/Presentation/reading-order.tsv")).Select(static line => line.Split('\t') is [var language, var side, var text, var shown] ? new Line(language, side, text, shown) : throw new FormatException(line))];

    /// <summary>A sign with its marks is one. The text must stand in one row.</summary>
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
    public void AsPiecesOfAnExercise()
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

    /// <summary>On a piece of its own a word still belongs to its sentence.</summary>
    [Theory]
    [InlineData(15, "عاصمتنا#هي#Tunis.#", ".Tunis")]
    [InlineData(130, "عاصمتنا@هي&Tunis.&", ".Tunis")]
    [InlineData(130, "The@word&قطة.&means cat&", "ةطق.")]
    [InlineData(130, "Voici@Tunis.&", "Tunis.")]
    [InlineData(110, null, ".Tunis")]
    public void AsWordsOfASentence(int inTemplate, string? inText, string inShown)
    {
        using var app = new ExerciseApp();
        var question = inText != null ? ExerciseApp.Question(inTemplate, 1, "fieldMaker|" + inText) : ExerciseApp.EveryKind().First(question => question.templateId == inTemplate);
        if (inText == null)
            foreach (var (place, part) in question.Fields.Where(static field => field.isParent).Index()) part.textA = place == 0 ? "Tunis." : "عاصمتنا هي";
        var template = app.Open(question, 1)!;
        Assert.Contains(inShown, template.Object.GetAll<Text>().Select(static text => OnScreen(text).Trim(ArabicText.FromLeft, ArabicText.FromRight)));
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData("ar")]
    [InlineData("fr")]
    public void AsMessages(string inLanguage)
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

    /// <summary>Messages to authors are English, whatever is quoted in them.</summary>
    [Theory]
    [InlineData("سمكة", "Replace “ةكمس”, “ةكمس” (“ةكمس”)? “ةكمس”: deleted")]
    [InlineData("سمكة.", "Replace “.ةكمس”, “.ةكمس” (“.ةكمس”)? “.ةكمس”: deleted")]
    [InlineData("3 سمكات", "Replace “تاكمس 3”, “تاكمس 3” (“تاكمس 3”)? “تاكمس 3”: deleted")]
    [InlineData("le mot سمكة", "Replace “le mot ةكمس”, “le mot ةكمس” (“le mot ةكمس”)? “le mot ةكمس”: deleted")]
    [InlineData("أحمد Sami سلمى", "Replace “ىملس Sami دمحأ”, “ىملس Sami دمحأ” (“ىملس Sami دمحأ”)? “ىملس Sami دمحأ”: deleted")]
    [InlineData("أحمد Sami", "Replace “Sami دمحأ”, “Sami دمحأ” (“Sami دمحأ”)? “Sami دمحأ”: deleted")]
    [InlineData("Sami سلمى أحمد 12", "Replace “Sami 12 دمحأ ىملس”, “Sami 12 دمحأ ىملس” (“Sami 12 دمحأ ىملس”)? “Sami 12 دمحأ ىملس”: deleted")]
    public void AsQuotationsInAMessage(string inText, string inShown)
    {
        using var host = new GameHost();
        var quoted = Quotation.Of(inText);
        var message = host.Build(null, inside => inside.Text("Message", $"Replace {quoted}, {quoted} ({quoted})? {quoted}: deleted", new(20)));
        Assert.Equal(inShown, OnScreen(message));
        // It may also begin with one.
        message.Value = $"{quoted}: ok";
        Assert.False(message.Layout.RightToLeft);
    }

    /// <summary>It may go on in further lines: its marks stand where Arabic begins and ends.</summary>
    [Fact]
    public void AsQuotationsInLinesOfTheirOwn()
    {
        using var host = new GameHost();
        foreach (var (text, shown) in (ValueTuple<string, string>[])[("سمكة.", "”.ةكمس“"), ("La loutre", "“La loutre”")])
            Assert.Equal(shown, OnScreen(host.Build(null, inside => inside.Text("Message", Quotation.Of([text]), new(20)))));
    }

    [Fact]
    public void WhatStandsAroundAQuestionReadsWithTheChapter() =>
        Assert.All(typeof(LumoraGame).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(AppPanel)) && type.Namespace!.StartsWith("Norvel.Play", StringComparison.Ordinal)),
            static panel => Assert.True(panel.IsAssignableTo(typeof(IReadsWithChapter)), panel.Name));
}

using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.PopUps;
using Norvel.Presentation;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Exercises in which pupils type, with the computer's keyboard, the keys on the screen and the clipboard.</summary>
public class TypingTests
{
    const string Fraction = @"\frac {3} {4}";

    /// <summary>The expected answer, then what is accepted in its place and what isn't, each separated by bars.</summary>
    static readonly Dictionary<ContentLanguage, (string Expected, string Same, string Other)[]> typed = new()
    {
        [ContentLanguage.English] =
        [
            ("12", " 12 |١٢", "1 2|21"),
            ("12,500", "12500|12 500|12,500", "12.500|12,50|12,5 00"),
            ("1,250,000 km", "1250000km|1 250 000 km", "1,250 km|1.250.000 km"),
            ("0.125", "0,125|0.125", "0125|125|0.1250"),
            ("$1,250.75", "$1250.75|$ 1,250.75|$1 250,75", "$125075|$1.250,75"),
            ("2, 4", "2,4|2 , 4", "24|2 4"),
            ("2, 4, 6", "2,4,6|2, 4,6", "2.4.6|246|2 4 6"),
            ("ice cream", "ice  cream|ice cream ", "icecream|ice-cream"),
            ("two o’clock", "two o'clock", "two oclock|twoo'clock"),
            ("7:30 a.m.", "7:30a.m.|7:30 a.m.", "7.30 a.m.|730 a.m.|7:30"),
            ("3 × 4 = 12", "3x4=12|3 x 4 = 12|3*4=12|3 X 4=12", "34=12|3+4=12|3 x 4 = 1 2"),
            ("6 × (2 + 1)", "6x(2+1)|6 * (2+1)", "6(2+1)"),
            ("10 + 20 + 30 + 40", "10+20+30+40", "10+20+3040"),
            ("10+20+30+40", "10 + 20 + 30 + 40", "10 + 20 + 30 - 40"),
            ("12 ÷ 4", "12:4|12 : 4|12/4|12 / 4", "124|12-4"),
            ("1/2 ÷ 3 = 1/6", "1/2:3=1/6|½ ÷ 3 = 1/6", "1/23=1/6"),
            ("1,000, 2,000, 3,000", "1000, 2000, 3000|1,000, 2,000, 3,000|1000,2000,3000", "100020003000|1.000, 2.000, 3.000"),
            ("100, 200, 300", "100,200,300|100, 200, 300", "100200300|100 200 300"),
            ("2.5 m, 1,000 m", "2.5m, 1000m|2.5 m,1000 m", "25 m, 1000 m|2.5 m 1000 m"),
            ("123 456 789", "123456789|123,456,789", "123 456789"),
            ("90°", "90|90°|90 °", "900|9"),
            ("12°30′", "12°30'|12° 30'|12 30'", "1230'"),
            ("25 °C", "25°C|25 C|25 ºC", "25"),
            ("5′ 30″", "5' 30\"|5'30\"", "530"),
            ("5 ≤ 7", "5<=7|5 <= 7", "5<7|5>=7"),
            ("5 ≠ 7", "5<>7", "5=7"),
            ("CO₂", "CO2", "CO|CO 3"),
            ("1ˢᵗ", "1st|1 st", "1|1th"),
            ("fox", "fox", "fo*|fo"),
            ("×", "x|*", "+"),
            ("100,000 200,000", "100000 200000|100,000 200,000", "100000200000"),
            ("020 7946 0958", "02079460958|020  7946 0958", "02079460985"),
            ("“Yes…”", "\"Yes...\"|\" Yes ...\"", "Yes|\"Yes\""),
        ],
        [ContentLanguage.French] =
        [
            ("20 €", "20€|20  €|20 euros|20euros|20 EUR", "20|2 0 €|€20|20 eu"),
            ("€", "€|euros|Euro", "e|$"),
            ("deux euros", "deux euros", "deux euro|deux €"),
            ("60 min", "60min", "60|6 0min"),
            ("14 h 30", "14h30|14 h30|14h 30", "14:30|1430|14 30"),
            ("25 + 17", "25+17|25 +17", "2517|25-17|2 5+17"),
            ("25+17", "25 + 17", "25 17"),
            ("12,50 €", "12.50 €|12,50€|12.50€", "12,5 €|1250 €|12 50 €"),
            ("2,50", "2.50", "2.5|2,5|250"),
            ("-1 250.5", "-1250,5|−1 250,5|- 1250.5", "1250,5|-1,250.5"),
            ("12 500", "12500|12\u202F500", "12,500|12.500|125 00|1 2500"),
            ("2000", "2 000", "2 00|20 00"),
            ("2 1/2", "2  1/2|2 1 / 2", "21/2|2 12|2,1/2"),
            ("2½", "2 1/2", "21/2"),
            (Fraction, "3/4|(3/4)", "34|4/3|3 4"),
            ("2" + Fraction, "2 3/4|2¾", "23/4"),
            ("3 4", "3  4", "34|3,4"),
            ("98 99 100", "98  99 100", "9899 100|9899100"),
            ("99 101", "99  101|٩٩ ١٠١", "99,101"),
            ("100 101", "100101|100 101", "100 102"),
            ("100200300", "100 200 300", "100 200300"),
            ("12 500 12 600", "12500 12600|12 500 12600", "1250012600"),
            ("800 900 1 000 1 100", "800 900 1000 1100", "800 900 10001100"),
            ("8, 9 et 10,5", "8, 9 et 10.5|8,9 et 10,5|8 , 9 et 10,5", "89 et 10,5"),
            ("2 m, 4,5 m", "2m, 4.5m|2 m,4,5 m", "2 m, 45 m"),
            ("12 : 4 = 3", "12/4=3|12:4=3|12÷4=3", "124=3|12-4=3"),
            ("45:9=5", "45/9=5|45 ÷ 9 = 5", "459=5|45-9=5"),
            ("24 / 6", "24:6|24÷6", "246"),
            ("24/12=2", "24:12=2", "2412=2"),
            ("7:30", "7:30|7 : 30", "730"),
            ("+216 71 234 567", "+21671234567|+216 71234567", "+21671234576"),
            ("+33 6 12 34 56 78", "+33612345678|+33 612345678", "+33 6 12 34 56 7"),
            ("+41 44 123 456", "+4144123456|+41 44123456", "4144123456|+41 44 123 465"),
            ("10+20 30 40 50 60", "10 + 20 30 40 50 60", "10+2030405060"),
            ("044 123 45 67", "0441234567", "0441234576"),
            ("06 12 34 56 78", "0612345678", "06 12 34 56 87"),
            ("12/05/2026", "12 / 05 / 2026", "12-05-2026"),
            ("× 2", "x2|x 2|*2", "2|+2"),
            ("12 cm × 5 cm", "12cm x 5cm|12cmx5cm", "12 cm 5 cm"),
            ("25 cL", "25cl|25 cL", "25 ml"),
            ("l’œuf", "l'oeuf|l´œuf", "loeuf|l'euf"),
            ("5² = 25", "5²=25|5^2=25|5 ^ 2 = 25", "52=25|5=25|5^25"),
            ("3 × 10¹²", "3x10^12|3 × 10¹²", "3x1012|3x10^1^2"),
            ("25 cm²", "25cm2|25 cm²", "25 cm|25 cm3"),
            ("n° 5", "n°5|nº 5", "5"),
            ("H₂O", "H2O|H₂O", "H20|HO"),
            ("1ᵉʳ", "1er", "1|1ère"),
            ("12.5.2026", "12.5.2026", "12,5.2026|12.52026"),
            ("a, b", "a,b", "a. b|ab"),
            ("Bonjour !", "Bonjour!|Bonjour  !", "Bon jour !"),
            ("« C’est l’été »", "\"C'est l'été\"|«C'est l'été»", "\"C'est l'ete\"|\"Cest lété\""),
            ("été", "e\u0301te\u0301", "ete"),
            ("À l’école", "à l'école|À l'école", "A l'école"),
            ("Œuf", "Oeuf|Œuf", "Euf|Oef"),
            ("un cœur", "un coeur|un  cœur", "un cour|uncoeur"),
            ("peut-être", "peut-être|peut–être|peut - être", "peut être|peutêtre"),
            ("x", "x", "s"),
        ],
        [ContentLanguage.Arabic] =
        [
            ("قِطٌّ", "قط|قطّ|قِطٌّ", "قَطٌّ"),
            ("قط", "قِطٌّ", "قطة"),
            ("مَنْ", "مَن|من", "مِن"),
            ("تُشْرِقُ", "تُشرق|تُشْرِق", "تُشْرِقَ"),
            ("هَٰذَا", "هَذَا|هذا", "هذه"),
            ("مُدَرِّسَةٌ", "مدرسةٌ|مدرسة", "مدرس"),
            ("مدرّسةٌ", "مدرّسة", "مدرّسةٍ"),
            ("كِتَابٌ جَدِيدٌ", "كتاب جديد|كِتَابٌ  جَدِيدٌ", "كتابجديد|كِتَابٌجَدِيدٌ"),
            ("كِتابٌ", "كتاب", "كتابٍ"),
            ("كَتَبَ", "كتب", "كَتَّبَ"),
            ("كِتاباً", "كِتابًا|كتابا", "كتاب"),
            ("جِدًّا", "جِدّاً|جدا", "جِدٌّ"),
            ("فَتًى", "فَتىً", "فتاة"),
            ("مِتْر", "متر|مـتـر", "متران"),
            ("ڨابِسَ", "قابس|ڨابس", "فاس"),
            ("ٱلۡكِتَٰبُ", "الْكِتَٰبُ", "الكاتب"),
            ("هٰذا", "هذا|هَذا", "هذه"),
            ("عَلَىٰ", "عَلَى|على", "عَلِيّ"),
            ("ﻛﺘﺎﺏ", "كتاب", "كاتب"),
            ("کتابی", "كتابي", "كتاب"),
            ("التفاح،", "التفاح،|التفاح ،|التفاح,", "التفاحة،"),
            ("مَرْحَبًا !", "مرحبا!", "مرحبة!"),
            ("كَيْفَ حالُكَ؟", "كيف حالك؟|كيف حالك ؟|كيف حالك?", "كيف حالكم؟"),
            ("قَلَمٌ؛ كِتابٌ", "قلم؛ كتاب|قلم ; كتاب", "قلم كتاب|قلم، كتاب"),
            ("٦ ÷ ٢", "6/2|٦:٢", "62"),
            ("٤٥:٩=٥", "45/9=5|٤٥ ÷ ٩ = ٥", "459=5"),
            ("12,5 كغ", "١٢٫٥ كغ|12.5كغ|١٢،٥ كغ", "125 كغ|١٢٥ كغ"),
            ("١٢٬٥٠٠٫٥", "12500.5|12 500,5", "125005"),
            ("12 500 مترًا", "١٢٬٥٠٠ مترا|12500مترا", "12,500 مترا"),
            ("50 ٪", "50 %|50%|٥٠٪", "50"),
            ("الساعة 8:30", "الساعة ٨:٣٠|الساعة8:30", "الساعة 830"),
            ("2 {4} {3} \\frac ", "2 3/4", "23/4"),
            (@"2 و {4} {3} \frac ", "2 و3/4|2 و 3/4", "2 و4/3"),
        ],
    };

    /// <summary>Tries each answer in a gap, as result and unit of a word problem, and as result and unit of a sum.</summary>
    [Theory]
    [InlineData(ContentLanguage.English)]
    [InlineData(ContentLanguage.French)]
    [InlineData(ContentLanguage.Arabic)]
    public void InvisibleAndUntypableDifferencesAreIgnored(ContentLanguage inLanguage)
    {
        using var app = new ExerciseApp();
        var faults = new List<string>();
        foreach (var (expected, same, other) in typed[inLanguage])
            foreach (var question in new[]
            {
                ExerciseApp.Question(30, (int)inLanguage, $"fieldMaker|{expected}@"),
                ExerciseApp.Question(20, (int)inLanguage, "text|", "text|", $"text|{expected}", $"textCheckBox|{expected}|right"),
                Sums(inLanguage, ["", "", "", $"* {expected}", ""], ["", "", "", "1", $"* {expected}"]),
            })
            {
                var template = app.Open(question)!;
                foreach (var (answer, isSame) in same.Split('|').Select(static answer => (answer, true)).Concat(other.Split('|').Select(static answer => (answer, false))))
                {
                    template.RestartTemplate();
                    foreach (var field in Answers(template)) field.Field.Type(answer);
                    template.HighlightAnswers(true);
                    foreach (var (place, field) in Answers(template).Index())
                        if (field.Dress.State != (isSame ? PieceState.Right : PieceState.Wrong)) faults.Add($"{template.GetType().Name}, field {place}: \"{field.Value}\" for \"{expected}\" is {field.Dress.State}");
                }
            }
        Assert.Empty(faults);
    }

    /// <summary>Returns the fields for answers, without the one for the steps that lead to a result.</summary>
    static IEnumerable<TypedAnswer> Answers(TemplateBase inTemplate) => Fields(inTemplate).Where(static field => !field.Field.MultiLine);

    [Fact]
    public void TheStepsToAWrongResultAreKeptForTheNextAttempt()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(20, 10, @"text|\frac{36}{3} = 12", "text|Each child gets", "text|12", "textCheckBox|pears", "paragraphetext|I share."))!;
        var (way, result) = template.Object.GetAll<TypedAnswer>().ToList() switch { var all => (all[0], all[1]) };
        (way.Value, result.Value) = ("36 : 3", "13");
        template.RestartTemplate();
        Assert.Equal(("36 : 3", ""), (way.Value, result.Value));
        // The end of a tutorial clears the steps, too, because the hand types a sample there.
        template.PlayTutorial();
        template.StopTutorial();
        Assert.Equal("", way.Value);
    }

    [Theory]
    [InlineData("Tunis", "tunis")]
    [InlineData("Tunis.", "Tunis")]
    [InlineData("Tunis", "Tunis !")]
    [InlineData("تونس؟", "تونس")]
    public void CapitalsAndFinalPunctuationOnlyMatterOutsideASentence(string inExpected, string inTyped)
    {
        using var app = new ExerciseApp();
        foreach (var (question, isRight) in new[]
        {
            (ExerciseApp.Question(30, 14, $"fieldMaker|{inExpected}@"), true),
            (ExerciseApp.Question(20, 14, "text|", "text|", $"text|{inExpected}"), false),
            (Sums(ContentLanguage.French, ["", "", "", "1", $"* {inExpected}"]), false),
        })
        {
            var template = app.Open(question)!;
            Answers(template).Single().Value = inTyped;
            Assert.Equal(isRight, template.GetResult());
        }
    }

    [Theory]
    [InlineData(30, "fieldMaker|It costs&£10@", false)]
    [InlineData(20, "text|;text|It costs;text|£10", true)]
    public void OnlyAResultMayLackTheSignOfItsCurrency(int inTemplate, string inFields, bool isRight)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(inTemplate, 10, inFields.Split(';')))!;
        Answers(template).Single().Value = "10";
        Assert.Equal(isRight, template.GetResult());
    }

    /// <summary>A keyboard without é writes a minus as a minus.</summary>
    [Theory]
    [InlineData(true, "670", "-èà", "670")]
    [InlineData(true, "4,2", "',é", "4,2")]
    [InlineData(false, "670", "-", "-")]
    public void AFrenchKeyboardNeedsNoShiftKeyForANumber(bool inHasAccents, string inAnswer, string inTyped, string inWritten)
    {
        using var app = new ExerciseApp();
        app.Host.HasKey = letter => inHasAccents || char.IsAscii(letter);
        foreach (var question in new[] { ExerciseApp.Question(30, 14, $"fieldMaker|{inAnswer}@"), Sums(ContentLanguage.French, ["* " + inAnswer, "", "", "", ""]) })
        {
            var field = Answers(app.Open(question)!).Single();
            app.Tap(field);
            app.Type(inTyped);
            Assert.Equal(inWritten, field.Value);
        }
    }

    [Fact]
    public void AGapForAPunctuationMarkRequiresThatMark()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(30, 14, "fieldMaker|Quelle joie&!@"))!;
        var sign = Answers(template).Single();
        sign.Value = "?";
        Assert.False(template.GetResult());
        sign.Value = "!";
        Assert.True(template.GetResult());
    }

    /// <param name="inRight">Accepted answers, separated by semicolons. Each has a value for every part that begins with a star.</param>
    [Theory]
    [InlineData(14, "* 3|<|4||", "3;2;3,9;0", "9;4;40")]
    [InlineData(14, "* 4|>|3 1/2||", "4;3,6;3 3/4;15/2", "3,5;3;7/2")]
    [InlineData(1, "* 3|≤|4||", "4;٢", "5")]
    [InlineData(14, "5|≥|* 4||", "5;1", "6")]
    [InlineData(14, "5|≠|* 4||", "6", "5;5,0")]
    [InlineData(14, "2/4|=|* 1/2||", "0,5;3/6", "1/4;12")]
    [InlineData(14, "* 3|* <|4||", "3 <;1 <", "9 >;3 >")]
    [InlineData(14, "* 3|* ≤|4||", "3 <=;4 ≤", "3 <;5 >=")]
    [InlineData(14, "* 3 m|=|300||cm", "3m", "3;300")]
    [InlineData(14, "* 3|et|* 4||", "3 4", "4 3;7 7")]
    [InlineData(14, "* 3|+|* 4||", "3 4", "4 3")]
    [InlineData(14, "* 3||||", "3", "4")]
    [InlineData(14, "90|-|* 30|* 60°|* °", "30 60", "30 61")]
    [InlineData(14, "* 3,5|+|1|4,5|", "3,50;7/2", "35")]
    [InlineData(14, "* 1/2|+|* 1/4|3/4|", "1/2 1/4;1/4 1/2;0,5 0,25", "1/2 1/2;12 14")]
    [InlineData(14, "* 34|+|1|35|", "34", "3 4")]
    [InlineData(14, "* 2 1/2|+|1/2|3|", "2 1/2;2½;2,5;5/2", "21/2;2 12")]
    [InlineData(14, "* 12|÷|* 4|3|", "12 4;6 2", "4 12;3 0")]
    [InlineData(10, "* 1,500|+|* 500|2,000|", "1500 500;1,000 1,000", "1.5 500")]
    [InlineData(14, "66 000|+|33 101|* 99 101|", "99101;99 101", "99,101")]
    [InlineData(14, "0,1|+|* 0,6|* 0,7|", "0,6 0.7", "0,6 0,70;0,5 0,6")]
    [InlineData(10, "* 4|×|* £2.50|£10|", "4 £2.50;£2.50 4", "4 2.50;2.50 £4;2 £5;4 4")]
    [InlineData(14, "* 4|x|* 2,50|10 €|", "4 2,50;2,50 4", "2 5")]
    [InlineData(10, "* £2.50|×|4|* £10|", "£2.50 £10;£2.50 10", "2.50 10;2.50 £10;£2.50 $10;£2.50 1")]
    [InlineData(10, "$600|+|$650|* $1,250|", "$1,250;1250;1,250", "€1250;1.250;125;650")]
    [InlineData(1, "٢|+|٣|* €٥|", "٥;5;€5", "6")]
    [InlineData(14, "4|x|2,50 €|* 10 €|", "10 €", "10;€10")]
    [InlineData(10, "£2|+|£3|* £2 + £3|", "£2+£3", "2+£3;2+3")]
    [InlineData(1, "* 3كغ|+|* 500غ|3500غ|", "٣كغ 500غ;500غ 3كغ", "500كغ 3غ")]
    [InlineData(10, "* £20|-|* £5|£15|", "£20 £5", "£5 £20")]
    [InlineData(10, "* £2|+|* 50p||", "£2 50p", "50p £2")]
    [InlineData(10, "* sun|+|* flower|sunflower|", "sun flower", "flower sun")]
    public void WhateverMakesASumTrueIsRight(int inLanguage, string inSum, string inRight, string inWrong)
    {
        using var app = new ExerciseApp();
        var template = app.Open(Sums((ContentLanguage)inLanguage, inSum.Split('|')))!;
        foreach (var (answer, isRight) in inRight.Split(';').Select(static answer => (answer, true)).Concat(inWrong.Split(';').Select(static answer => (answer, false))))
        {
            template.RestartTemplate();
            var fields = Fields(template);
            foreach (var (field, text) in fields.Zip(answer.Split(' ', fields.Count))) field.Field.Type(text);
            Assert.True(template.IsFinished());
            Assert.True(isRight == template.GetResult(), $"{answer} for {inSum}");
        }
    }

    /// <summary>Creates a question with sums. Each array contains the parts of one sum, and a star marks the parts that the pupil types.</summary>
    static QuestionModel Sums(ContentLanguage inLanguage, params string[][] inSums)
    {
        var question = ExerciseApp.Question(119, (int)inLanguage, [.. inSums.SelectMany(static parts => parts.Select(static part => part.StartsWith("* ") ? $"childTextCheckBox|{part[2..]}|right" : $"childTextCheckBox|{part}").Prepend("parentText|"))]);
        foreach (var (place, field) in question.Fields.Index()) (field.isParent, field.isChild, field.parentId) = (place % 6 == 0, place % 6 > 0, place % 6 > 0 ? question.Fields[place - place % 6].id : 0);
        return question;
    }

    /// <summary>Whatever parts a sum consists of, they stand side by side on the card and can be typed.</summary>
    [Theory]
    [InlineData(ContentLanguage.French)]
    [InlineData(ContentLanguage.Arabic)]
    public void PartsThatASumLacksTakeNoRoom(ContentLanguage inLanguage)
    {
        using var app = new ExerciseApp();
        string[] whole = ["12", "+", "24", "36", "cm"];
        for (var parts = 1; parts < 1 << whole.Length; parts++)
        {
            var expected = whole.Where((_, place) => (parts & 1 << place) > 0).ToList();
            var template = app.Open(Sums(inLanguage, [.. whole.Select((part, place) => (parts & 1 << place) > 0 ? "* " + part : "")]))!;
            var row = template.Object.GetAll<ExpressionBlock>().Single();
            var seen = row.elementsHolder.Object.Children.Where(static part => part.Active).Select(static part => part.Rect).OrderBy(part => part.LocalPosition.X * (inLanguage == ContentLanguage.Arabic ? -1 : 1)).ToList();
            foreach (var (one, next) in seen.Zip(seen.Skip(1))) Assert.True(Math.Abs(one.LocalPosition.X - next.LocalPosition.X) > (one.Width + next.Width) / 2, $"{one.Object.Name} lies on {next.Object.Name}");
            Assert.All(seen, part => Assert.True(row.Rect.ToLocal(part.ToWorld(part.Min)).X > row.Rect.Min.X && row.Rect.ToLocal(part.ToWorld(part.Max)).X < row.Rect.Max.X));
            var sum = row.elementsHolder.Rect;
            Assert.Equal(row.Rect.Center.X, row.Rect.ToLocal(sum.ToWorld(sum.Center)).X, 1f);
            Assert.Equal(expected, seen.Select(static part => part.Object.Get<ExpressionElement>()).OfType<ExpressionElement>().Select(static part => part.Data.correctValue));
            foreach (var (field, text) in Fields(template).Zip(expected))
            {
                app.Press(Key.Enter);
                app.Tap(field);
                app.Type(text);
            }
            app.Press(Key.Enter);
            app.Picture($"typed-parts-{(int)inLanguage}-{parts:00}");
            Assert.True(template.IsFinished() && template.GetResult());
        }
        Assert.Empty(app.Problems);
    }

    static List<TypedAnswer> Fields(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<TypedAnswer>().Where(static field => !field.IsGiven)];

    /// <param name="inTyped">The text for each field, separated by semicolons. A bar separates the wrong answer from the right one.</param>
    [Theory]
    [InlineData(30, 10, "fieldMaker|A week has&7@days.&_Half a week has&3.5@days.&", "7;4|7;3.5")]
    [InlineData(30, 14, "fieldMaker|Le matin, Lina&ouvre@la fenêtre et dit : «&C’est l’été@»&", "ouvres;c'est l'été|Ouvre ;c'est l'été")]
    [InlineData(30, 1, "fieldMaker|ذَهَبَ&الوَلَدُ@إِلى&المَدْرَسَةِ@", "البنت;المدرسة|الولد;المَدْرَسَةِ")]
    [InlineData(128, 10, "text|12 ", "13|12")]
    [InlineData(128, 1, "text|3,5", "3.6|٣,٥")]
    [InlineData(128, 14, "text|100 200 300", "100200301|100200300")]
    [InlineData(57, 10, "imageStaticText|;checkBox|;textCheckBox|bed ;textCheckBox|3+4;textCheckBox|room|right", "bed;7|bed;3+4")]
    [InlineData(153, 1, "checkBox||right;parentImage|;parentImage|;childTextCheckBox|12;childTextCheckBox|7;childTextCheckBox|3:00|right", "12;8|12;7")]
    [InlineData(153, 10, "checkBox||right;parentImage|;parentImage|;childTextCheckBox|+3;childTextCheckBox|-7;childTextCheckBox|3:00|right", "+2;-7|+3;-7")]
    [InlineData(122, 14, "text|poire ;text|am u", "poira|PO🎉IRE")]
    [InlineData(122, 14, "text|Bravo !;text|u", "Bravu!|bravo!")]
    [InlineData(122, 1, "text|موزة;text|لبرس", "مورة|موزة")]
    [InlineData(122, 14, "text|aujourd’hui;text|x", "aujourd'hux|aujourd'hui")]
    [InlineData(122, 14, "text|l’œuf;text|x", "l'oeux|l'oeuf")]
    [InlineData(122, 14, "text|l'oeuf;text|x", "l’œux|l’œuf")]
    [InlineData(122, 14, "text|3,5;text|7", "3.7|3.5")]
    [InlineData(122, 14, "text|12:4=3;text|8", "12/4=8|12/4=3")]
    [InlineData(122, 1, "text|3 x 4;text|٨", "٣×٨|٣×٤")]
    [InlineData(132, 14, "text|É1&T&E&_;paragraphetext|1. Après le printemps.;paragraphetext|", "e;t;a|e;T;É")]
    [InlineData(132, 1, "text|أ1&م&_;paragraphetext|1. أُحِبُّها.;paragraphetext|", "ا;م|أ;م")]
    [InlineData(119, 10, "parentText|How long are they together?;childTextCheckBox|12;childTextCheckBox|×|right;childTextCheckBox|3;childTextCheckBox|36|right;childTextCheckBox|cm;parentText|How much of 50 cm is left?;childTextCheckBox|50;childTextCheckBox|-;childTextCheckBox|36|right;childTextCheckBox|14|right;childTextCheckBox|cm", "+;36;36;14|x;36;36;14")]
    [InlineData(119, 1, "parentText|كَمْ طولُها مَعًا؟;childTextCheckBox|12;childTextCheckBox|x|right;childTextCheckBox|3;childTextCheckBox|36|right;childTextCheckBox|سم", "*;46|*;٣٦")]
    [InlineData(119, 14, "parentText|;childTextCheckBox|3|right;childTextCheckBox|+;childTextCheckBox|4|right;childTextCheckBox|7;childTextCheckBox|", "6;5|2;5")]
    [InlineData(119, 10, "parentText|;childTextCheckBox|4|right;childTextCheckBox|×;childTextCheckBox|£2.50|right;childTextCheckBox|£10;childTextCheckBox|", "4;2.50|£2.50;4")]
    [InlineData(119, 10, "parentText|;childTextCheckBox|2;childTextCheckBox|×|right;childTextCheckBox|2;childTextCheckBox|4;childTextCheckBox|", "-|+")]
    [InlineData(132, 10, "text|C1&A&T2&_A& &E&_R&@N&_;paragraphetext|1. It meows.;paragraphetext|1. It has four wheels. 2. Five and five.", "c;a;p;a;e;r;n|C;a;T;A;E;r;n")]
    [InlineData(132, 1, "text|ق1&م&ر2&_ل&@م&_م3&@ل&_;paragraphetext|1. يُضيءُ في اللَّيْلِ.;paragraphetext|1. أَكْتُبُ بِهِ. 2. نَجِدُهُ عَلى الشّاطِئِ.", "ق;م;ر;ل;م;ن;ل|ق;م;ر;ل;م;م;ل")]
    public void PupilsTypeAndTryAgain(int inTemplate, int inLanguage, string inFields, string inTyped)
    {
        using var app = new ExerciseApp();
        var picture = app.Course.First(static q => q.templateId == 57).Fields[0].iconA;
        var wrongAndRight = inTyped.Split('|').Select(static typed => typed.Split(';')).ToList();
        // The second round uses the same screen again.
        for (var round = 0; round < 2; round++)
        {
            var question = ExerciseApp.Question(inTemplate, inLanguage, inFields.Split(';'));
            // In kind 119, child fields follow the field to which they belong.
            var parent = question.Fields[0];
            foreach (var field in question.Fields.Where(_ => inTemplate == 119))
                if (field.isParent = field.type == "parentText") parent = field;
                else (field.isChild, field.parentId) = (true, parent.id);
            var places = new[] { (-380, -180), (380, -180), (0, 200) };
            var pictures = 0;
            foreach (var field in question.Fields.Where(static field => field.type.Contains("ext") && !field.type.Contains("mage")).Take(3).Index()) (field.Item.xPos, field.Item.yPos) = places[field.Index];
            foreach (var field in question.Fields.Where(static field => field.type.Contains("mage"))) (field.iconA, field.additionalData) = (picture, field.type == "parentImage" ? $"{{\"posX\":{(pictures++ == 0 ? -380 : 380)},\"posY\":80,\"scale\":320}}" : "");
            app.ShowPictures(question);
            var template = app.Open(question)!;
            var name = $"typed-{template.GetType().Name}-{inLanguage}-";
            Assert.False(template.IsFinished());
            Fill(wrongAndRight[0]);
            app.Pass(0.5f);
            app.Picture(name + "typing");
            // Closes the keyboard on the screen, as the button that checks the answer does.
            app.Press(Key.Enter);
            Assert.False(template.GetResult());
            template.HighlightAnswers(true);
            app.Picture(name + "judged");
            Assert.All(Fields(template), static field => Assert.Equal(field.IsCorrect ? PieceState.Right : PieceState.Wrong, field.Dress.State));
            template.RestartTemplate();
            Assert.False(template.IsFinished());
            Assert.All(Fields(template), static field => Assert.Equal("", field.Value));
            Fill(wrongAndRight[1]);
            Assert.True(template.GetResult());
            app.Press(Key.Enter);
            template.HighlightAnswers(true);
            Assert.All(Fields(template), static field => Assert.Equal(PieceState.Right, field.Dress.State));
            template.RestartTemplate();
            template.ShowCorrectAnswer();
            app.Pass(0.4f);
            app.Picture(name + "answer");
            Assert.True(template.IsFinished() && template.GetResult());

            void Fill(string[] inTexts)
            {
                foreach (var (field, text) in Fields(template).Zip(inTexts))
                {
                    Assert.False(template.IsFinished());
                    // The keyboard on the screen may cover the next field, so Enter closes it first.
                    app.Press(Key.Enter);
                    app.Tap(field);
                    Assert.Equal(PieceState.Typing, field.Dress.State);
                    app.Type(text);
                }
                Assert.True(template.IsFinished());
            }
        }
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void KeysOnTheScreenKeysOfTheComputerAndTheClipboardWriteIntoOneField()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(30, 14, "fieldMaker|Une semaine, c’est&7@jours ; une demi-semaine,&3,5@jours.&"))!;
        var field = Fields(template)[1];
        app.Tap(field);
        app.Pass(1);
        app.Tap("Key 3");
        app.Tap("Key ,");
        app.Type("5");
        Assert.Equal("3,5", field.Value);
        Assert.True(field.IsCorrect);
        // The other answer is a plain number. For such answers the keyboard on the screen stays closed, because it would cover the text.
        app.Tap(Fields(template)[0]);
        Assert.False(app.Host.Scenes.Active.GetAll<Ui.Keyboard.VirtualKeyboardDialog>().Single().IsOpen);
        app.Press(Key.Tab);
        app.Host.WriteClipboard("3,5 jours et beaucoup d’heures");
        app.Press(Key.V, KeyMods.Control);
        app.Pass(1);
        Assert.Equal("3,5 jo", field.Value);
        app.Picture("typed-pasted");
        Assert.Single(Application.GetPanel<PlayerPopUpsView>()!.Object.GetAll<Text>(), static text => text.Value == "Cela fait trop de lettres.");
    }

    /// <summary>
    /// The keyboard on the screen covers part of the exercise. So it opens only for answers that contain a sign such as + or a comma, and only if it has
    /// keys for the whole answer.
    /// </summary>
    [Theory]
    [InlineData("3,5", true)]
    [InlineData("25 + 17", true)]
    [InlineData("3 ≤ 4", true)]
    [InlineData("12", false)]
    [InlineData("peut-être", false)]
    [InlineData("12,50 €", false)]
    [InlineData("التفاح،", false)]
    [InlineData("£2.50", false)]
    // In results, the sign of the currency may be left out.
    [InlineData("£2.50", true, 20)]
    [InlineData("£10", true, 119)]
    [InlineData("10 €", false, 119)]
    public void TheKeysOnTheScreenComeOnlyWhereTheyHaveAllThatIsNeeded(string inAnswer, bool inComes, int inTemplate = 30)
    {
        using var app = new ExerciseApp();
        var question = inTemplate switch
        {
            20 => ExerciseApp.Question(20, 10, "text|", "text|", $"text|{inAnswer}"),
            119 => Sums(ContentLanguage.English, ["5", "x", "2", $"* {inAnswer}", ""]),
            _ => ExerciseApp.Question(30, 14, $"fieldMaker|{inAnswer}@"),
        };
        app.Tap(Answers(app.Open(question)!).Single());
        Assert.Equal(inComes, app.Host.Scenes.Active.GetAll<Ui.Keyboard.VirtualKeyboardDialog>().Any(static keys => keys.IsOpen));
    }

    [Fact]
    public void TheResultIsJudgedWhenTheStepsAreEmpty()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(20, 14, "text|36 : 3 = 12", "text|", "text|12", "textCheckBox|poires|right"))!;
        foreach (var (field, text) in Answers(template).Zip(["12", "poires"])) field.Value = text;
        Assert.Equal("12 poires", template.GetUserAnswer());
        Fields(template)[0].Value = "Je partage.";
        Assert.Equal("Je partage.", template.GetUserAnswer());
    }

    [Fact]
    public void ALongSolutionBecomesSmallerBeforeItScrolls()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(20, 14, "text|Départ : 8 h 45\nArrivée : 10 h 15\nDurée : 1 h 30 = 1,5 h\n141 ÷ 1,5 = 94", "text|La vitesse moyenne du train est de", "text|94", "textCheckBox|km/h|right"))!;
        template.ShowCorrectAnswer();
        app.Pass(0.4f);
        app.Picture("typed-solution");
        var text = template.Object.GetAll<LongText>().Single();
        Assert.InRange(text.Needs, 1, text.Rect.Height);
    }

    [Fact]
    public void TheTextBeforeAResultCanBeSpoken()
    {
        using var app = new ExerciseApp();
        Application.GetDataModel()!.audioModelHolder.AudioClips = [new AudioModel { id = 210, audioClip = AudioTests.Clip("voice", 10) }];
        var question = ExerciseApp.Question(20, 14, "text|36 : 3 = 12", "text|Chaque enfant reçoit", "text|12");
        question.Fields[1].textAVocal = 210;
        var template = (MathApproachTemplate)app.Open(question)!;
        app.Picture("typed-result-voice");
        app.Tap(template.resultVoice);
        Assert.True(AudioSystem.IsSpeaking);
    }

    [Fact]
    public void TheKeypadCoversNoOtherSum()
    {
        using var app = new ExerciseApp(1280, 720);
        var question = ExerciseApp.Question(119, 10, [.. Enumerable.Repeat("parentText|;childTextCheckBox|12;childTextCheckBox|×|right;childTextCheckBox|3;childTextCheckBox|36|right;childTextCheckBox|cm", 5).SelectMany(static sum => sum.Split(';'))]);
        foreach (var (place, field) in question.Fields.Index()) (field.isParent, field.isChild, field.parentId) = (place % 6 == 0, place % 6 > 0, place % 6 > 0 ? question.Fields[place - place % 6].id : 0);
        foreach (var field in Fields(app.Open(question)!))
        {
            app.Tap(field);
            Assert.True(field.Field.HasFocus);
            Assert.True(app.Host.Scenes.Active.GetAll<Ui.Keyboard.VirtualKeyboardDialog>().Single().IsOpen);
        }
    }

    /// <summary>Pupils read the answer from the pictures, and the heading of a calculation says what to calculate.</summary>
    [Theory]
    [InlineData(153)]
    [InlineData(119)]
    public void TheKeysOnTheScreenHideNeitherPicturesNorHeadings(int inTemplate)
    {
        using var app = new ExerciseApp();
        var question = Sums(ContentLanguage.English, ["4", "x", "* 2.50", "10", "£"]);
        if (inTemplate == 153)
        {
            question = app.Course.First(static question => question.templateId == 153);
            foreach (var answer in question.Fields.Where(static field => field.isChild)) answer.textA = "7:30";
            app.ShowPictures(question);
        }
        var template = app.Open(question)!;
        app.Tap(Fields(template)[0]);
        app.Picture($"typed-keys-{inTemplate}");
        var keys = Ends(app.Host.Scenes.Active.GetAll<Ui.Keyboard.VirtualKeyboardDialog>().Single().keyboard);
        Component[] hints = [.. template.Object.GetAll<DraggableImageBlock>(), .. template.Object.GetAll<ExpressionBlock>().Select(static sum => sum.titleText)];
        Assert.NotEmpty(hints);
        Assert.DoesNotContain(hints.Select(static hint => Ends(hint.Rect)), hint => Vector2.Min(keys.max, hint.max) - Vector2.Max(keys.min, hint.min) is { X: > 0, Y: > 0 });

        static (Vector2 min, Vector2 max) Ends(RectTransform inThing) => (inThing.ToWorld(inThing.Min), inThing.ToWorld(inThing.Max));
    }

    [Fact]
    public void AMixedNumberIsTypedWithTheKeysOnTheScreen()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(128, 10, @"text|1 \frac {1} {2}"))!;
        app.Pass(1);
        foreach (var key in "1 1/2") app.Tap($"Key {key}");
        app.Picture("typed-mixed");
        Assert.True(template.GetResult());
        // The right answer appears while the field still has the focus.
        template.ShowCorrectAnswer();
        Assert.Equal((false, TextMode.Math), (Fields(template)[0].Field.HasFocus, Fields(template)[0].Field.Text.Mode));
    }

    [Fact]
    public void TooManyLettersAreReported()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(122, 14, "text|chat", "text|xo"))!;
        app.Type("cha");
        Assert.Equal((false, false), (template.IsFinished(), template.UnfinishedTextId == "PlayTooManyLetters"));
        app.Type("tx");
        Assert.Equal((false, true), (template.IsFinished(), template.UnfinishedTextId == "PlayTooManyLetters"));
        // In play, the field loses the focus when the pupil presses the button that checks the answer. The Backspace key must still reach it.
        app.Host.Keyboard.Focus(null);
        app.Press(Key.Backspace);
        Assert.True(template.GetResult());

        // A letter is deleted together with its vowel mark.
        template = app.Open(ExerciseApp.Question(122, 1, "text|كِتاب"))!;
        app.Type("بكِ");
        ((WriteWordTemplate)template).Delete();
        Assert.Equal("ب", Fields(template)[0].Value);
    }

    [Fact]
    public void AFieldOnAPictureGrowsUpToItsNeighbour()
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(57, 10, "imageStaticText|", "checkBox|", "textCheckBox|bed", "textCheckBox|teddy");
        question.Fields[0].iconA = app.Course.First(static q => q.templateId == 57).Fields[0].iconA;
        (question.Fields[2].xPos, question.Fields[3].xPos) = (-202, 80);
        app.ShowPictures(question);
        var fields = Fields(app.Open(question)!);
        foreach (var field in fields)
        {
            app.Tap(field);
            app.Type("bedroom furniture");
            Assert.True(Right(fields[0]) < fields[1].Rect.ToWorld(fields[1].Rect.Min).X);
        }
        app.Picture("typed-neighbours");
        fields[1].Value = string.Join(' ', Enumerable.Repeat("furniture", 4));
        app.Picture("typed-long");
        Assert.True(fields[1].Field.Text.Layout.Height < fields[1].Rect.Height);

        static float Right(TypedAnswer inField) => inField.Rect.ToWorld(inField.Rect.Max).X;
    }

    /// <summary>The whole text is visible, whether the author has given it or the answer is shown.</summary>
    [Theory]
    [InlineData(57, "imageStaticText|", "checkBox|", "textCheckBox|the cat sat on the mat|right", "textCheckBox|bed")]
    [InlineData(57, "imageStaticText|", "checkBox|", "textCheckBox|the cat sat on the mat", "textCheckBox|bed")]
    [InlineData(122, "text|anticonstitutionnellement", "text|xo")]
    public void ALongTextIsSeenWhole(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(inTemplate, 10, inFields);
        question.Fields[0].iconA = app.Course.First(static q => q.templateId == 57).Fields[0].iconA;
        app.ShowPictures(question);
        var template = app.Open(question)!;
        template.ShowCorrectAnswer();
        app.Pass(0.4f);
        app.Picture($"typed-whole-{inTemplate}-{question.Fields.Exists(static field => field.toggleA)}");
        var text = template.Object.GetAll<TypedAnswer>().First().Field.Text;
        Assert.Equal(question.Fields.Find(static field => field.textA.Length > 0)!.textA, text.Value);
        Assert.Equal(default, text.Rect.AnchoredPosition);
        Assert.True(text.Layout.Height <= text.Rect.Parent!.Height && text.Layout.Width <= text.Rect.Parent.Width);
    }

    [Fact]
    public void TypingContinuesAcrossTheStartOfAnotherWord()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(132, 1, "text|م1&م&م2&م&_@@م&@_", "paragraphetext|1. م", "paragraphetext|2. م"))!;
        app.Press(Key.Tab);
        app.Type("مممم");
        Assert.Equal([4], Fields(template).Index().Where(static cell => cell.Item.IsEmpty).Select(static cell => cell.Index));
        app.Picture("typed-crossword-small");
    }

    [Theory]
    [InlineData(1, 44)]
    [InlineData(3, 40)]
    [InlineData(9, 36)]
    public void TheCluesOfACrosswordAreAsLargeAsTheyFit(int inClues, int inSize)
    {
        using var app = new ExerciseApp();
        var clues = "paragraphetext|" + string.Join(' ', Enumerable.Range(1, inClues).Select(static number => $"{number}. It meows."));
        var template = (CrossWordTemplate)app.Open(ExerciseApp.Question(132, 10, "text|C1&A&T&_", clues, clues))!;
        Assert.Equal((inSize, inSize), ((int)template.horizontalWords.Size, (int)template.verticalWords.Size));
    }

    /// <summary>A small square has no room for both its number and a letter.</summary>
    [Fact]
    public void InASmallSquareALetterTakesThePlaceOfItsNumber()
    {
        using var app = new ExerciseApp();
        var row = "M1&" + string.Concat(Enumerable.Repeat("M&", 14)) + "_";
        var template = app.Open(ExerciseApp.Question(132, 10, "text|" + string.Concat(Enumerable.Repeat(row, 12)), "paragraphetext|1. M", "paragraphetext|1. M"))!;
        var cell = template.Object.GetAll<CharacterInputBlock>().First();
        Assert.True(cell.wordTxt.Object.Active);
        app.Tap(cell);
        app.Type("m");
        app.Picture("typed-crossword-full");
        Assert.False(cell.wordTxt.Object.Active);
        template.RestartTemplate();
        Assert.True(cell.wordTxt.Object.Active);
    }

    [Fact]
    public void TheTabKeyLeadsThroughALongText()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(30, 10, "fieldMaker|" + string.Concat(Enumerable.Range(0, 400).Select(static i => i % 40 == 39 ? "gap@" : "word&"))))!;
        var fields = Fields(template);
        foreach (var field in fields)
        {
            app.Press(Key.Tab);
            Assert.True(field.Field.HasFocus);
            app.Type("g");
            Assert.Equal("g", field.Field.Text.Value);
        }
        app.Picture("typed-scrolled");
    }

    /// <summary>Older crosswords have Œ in one square. Many keyboards lack this letter, so O or E is right, too.</summary>
    [Theory]
    [InlineData("nof", true)]
    [InlineData("nef", true)]
    [InlineData("nœf", true)]
    [InlineData("nif", false)]
    public void ASquareWithTwoLettersTakesEither(string inTyped, bool inIsRight)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(132, 10, "text|N1&Œ&F&_", "paragraphetext|1. ...", "paragraphetext|"))!;
        app.Tap(Fields(template)[0]);
        app.Type(inTyped);
        Assert.Equal((true, inIsRight), (template.IsFinished(), template.GetResult()));
    }

    [Fact]
    public void ACrosswordLeadsFromLetterToLetter()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(132, 10, "text|C1&A&T2&_A&@E&_R&@N&_", "paragraphetext|1. It meows.", "paragraphetext|1. It has wheels. 2. Five and five."))!;
        var cells = Fields(template);
        string Typed() => string.Concat(cells.Select(static cell => cell.IsEmpty ? "." : cell.Value));
        int[] Next() => [.. cells.Index().Where(static cell => cell.Item.IsNext).Select(static cell => cell.Index)];
        app.Tap(cells[0]);
        app.Type("cot");
        Assert.Equal("COT....", Typed());
        // The last letter has the caret. Backspace removes this letter, then goes back one square, then removes the letter there.
        foreach (var _ in "...") app.Press(Key.Backspace);
        app.Type("at");
        Assert.Equal("CAT....", Typed());
        // A tap on the square where a word begins selects that word.
        app.Tap(cells[2]);
        app.Type("ten");
        // Two words begin in the corner: a second tap selects the other one.
        app.Tap(cells[0]);
        Assert.Equal([3, 5], Next());
        app.Tap(cells[0]);
        Assert.Equal([1, 2], Next());
        app.Tap(cells[0]);
        app.Picture("typed-crossword-down");
        app.Type("car");
        Assert.Equal("CATAERN", Typed());
        // The arrow keys skip blocked squares.
        foreach (var key in new[] { Key.Up, Key.Right, Key.Down }) app.Press(key);
        Assert.Equal(6, cells.FindIndex(static cell => cell.Field.HasFocus));
        Assert.True(template.IsFinished() && template.GetResult());
    }

    [Theory]
    [InlineData("chat")]
    [InlineData("a", "bc", "XYZ")]
    [InlineData("1", "12", "3,5")]
    [InlineData("أب", "د")]
    public void TheSampleTextContainsNoAnswer(params string[] inAnswers)
    {
        var sample = TypedText.Sample(inAnswers);
        Assert.Equal(4, sample.Length);
        Assert.All(inAnswers, answer => Assert.DoesNotContain(answer, sample, StringComparison.OrdinalIgnoreCase));
    }
}

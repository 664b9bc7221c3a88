using Norvel.App;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.PopUps;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>The kinds in which one types, played with the keys of the computer, those on the screen, and the clipboard.</summary>
public class TypingTests
{
    [Theory]
    [InlineData("été", "e\u0301te\u0301", true)]
    [InlineData("l’eau", "l'eau", true)]
    [InlineData("l'eau", "l’eau", true)]
    [InlineData("2 000", "2\u00A0000", true)]
    [InlineData("12", "١٢", true)]
    [InlineData("−5", "-5", true)]
    [InlineData(@"\frac {3} {4}", "3/4", true)]
    [InlineData("(3/4)", "3/4", true)]
    [InlineData("½", "1/2", true)]
    [InlineData("2½", "2 1/2", true)]
    [InlineData("2½", "21/2", false)]
    [InlineData(@"2 و {4} {3} \frac ", "2 و3/4", true)]
    [InlineData("2 000", "2000", true)]
    [InlineData("1000000", "1 000 000", true)]
    [InlineData("2 125/1000", "2125/1000", false)]
    [InlineData("1 2", "12", false)]
    [InlineData("cœur", "coeur", true)]
    [InlineData("قِطٌّ", "قط", true)]
    [InlineData("قِطٌّ", "قَطٌّ", false)]
    [InlineData("قط", "قِطٌّ", true)]
    [InlineData("قِطٌّ", "قطّ", true)]
    [InlineData("مُدَرِّسَةٌ", "مدرسةٌ", true)]
    [InlineData("مدرّسةٌ", "مدرّسة", true)]
    [InlineData("كِتابٌ", "كتابٍ", false)]
    [InlineData("كَتَبَ", "كَتَّبَ", false)]
    [InlineData("été", "ete", false)]
    [InlineData("Paris", "paris", false)]
    [InlineData("12", " 12 ", true)]
    [InlineData("3,5", "3.5", true)]
    [InlineData("-1 250.5", "-1250,5 ", true)]
    [InlineData("1000", "1,000", false)]
    [InlineData("a, b", "a. b", false)]
    [InlineData("2,50", "2.5", false)]
    [InlineData("12.5.2026", "12,5.2026", false)]
    [InlineData("12 500", "12\u202F500", true)]
    [InlineData("١٢٬٥٠٠٫٥", "12500.5", true)]
    [InlineData("12 500", "١٢٬٥٠٠", true)]
    [InlineData("12,5", "١٢٫٥", true)]
    [InlineData("125", "١٢٫٥", false)]
    [InlineData("ice cream", "ice  cream", true)]
    [InlineData("–5", "-5", true)]
    [InlineData("5", "-5", false)]
    [InlineData("12,5", "١٢،٥", true)]
    [InlineData("50 ٪", "50 %", true)]
    [InlineData("m²", "m2", true)]
    [InlineData("4²", "42", false)]
    [InlineData("12 ÷ 4", "12 : 4", true)]
    [InlineData("“Yes…”", "\"Yes...\"", true)]
    [InlineData("كِتاباً", "كِتابًا", true)]
    [InlineData("فَتًى", "فَتىً", true)]
    [InlineData("ڨابِسَ", "قابس", true)]
    [InlineData("ٱلۡكِتَٰبُ", "الْكِتَٰبُ", true)]
    public void WhatNobodyCanSeeOrTypeMakesNoDifference(string inExpected, string inTyped, bool inIsSame) => Assert.Equal(inIsSame, TypedText.IsSame(inTyped, inExpected));

    static List<TypedAnswer> Fields(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<TypedAnswer>().Where(static field => !field.IsGiven)];

    /// <param name="inTyped">Into each field; a bar divides the wrong answer from the right one.</param>
    [Theory]
    [InlineData(30, 10, "fieldMaker|A week has&7@days.&_Half a week has&3.5@days.&", "7;4|7;3.5")]
    [InlineData(30, 14, "fieldMaker|Le matin, Lina&ouvre@la fenêtre et dit : «&C’est l’été@»&", "ouvres;c'est l'été|Ouvre ;c'est l'été")]
    [InlineData(30, 1, "fieldMaker|ذَهَبَ&الوَلَدُ@إِلى&المَدْرَسَةِ@", "البنت;المدرسة|الولد;المَدْرَسَةِ")]
    [InlineData(128, 10, "text|12 ", "13|12")]
    [InlineData(128, 1, "text|3,5", "3.6|٣,٥")]
    [InlineData(57, 10, "imageStaticText|;checkBox|;textCheckBox|bed ;textCheckBox|3+4;textCheckBox|room|right", "bed;7|bed;3+4")]
    [InlineData(153, 1, "checkBox||right;parentImage|;parentImage|;childTextCheckBox|12;childTextCheckBox|7;childTextCheckBox|3:00|right", "12;8|12;7")]
    [InlineData(122, 14, "text|poire ;text|am u", "poira|POIRE")]
    [InlineData(122, 1, "text|موزة;text|لبرس", "مورة|موزة")]
    [InlineData(119, 10, "parentText|How long are they together?;childTextCheckBox|12;childTextCheckBox|×|right;childTextCheckBox|3;childTextCheckBox|36|right;childTextCheckBox|cm;parentText|How much of 50 cm is left?;childTextCheckBox|50;childTextCheckBox|-;childTextCheckBox|36|right;childTextCheckBox|14|right;childTextCheckBox|cm", "+;36;36;14|x;36;36;14")]
    [InlineData(119, 1, "parentText|كَمْ طولُها مَعًا؟;childTextCheckBox|12;childTextCheckBox|x|right;childTextCheckBox|3;childTextCheckBox|36|right;childTextCheckBox|سم", "*;46|*;٣٦")]
    [InlineData(119, 14, "parentText|;childTextCheckBox|3|right;childTextCheckBox|+;childTextCheckBox|4|right;childTextCheckBox|7;childTextCheckBox|", "3;5|2;5")]
    [InlineData(132, 10, "text|C1&A&T2&_A& &E&_R&@N&_;paragraphetext|1. It meows.;paragraphetext|1. It has four wheels. 2. Five and five.", "c;a;p;a;e;r;n|C;a;T;A;E;r;n")]
    [InlineData(132, 1, "text|ق1&م&ر2&_ل&@م&_م3&@ل&_;paragraphetext|1. يُضيءُ في اللَّيْلِ.;paragraphetext|1. أَكْتُبُ بِهِ. 2. نَجِدُهُ عَلى الشّاطِئِ.", "ق;م;ر;ل;م;ن;ل|ق;م;ر;ل;م;م;ل")]
    public void PupilsTypeAndTryAgain(int inTemplate, int inLanguage, string inFields, string inTyped)
    {
        using var app = new ExerciseApp();
        var picture = app.Course.First(static q => q.templateId == 57).Fields[0].iconA;
        var wrongAndRight = inTyped.Split('|').Select(static typed => typed.Split(';')).ToList();
        // The second question is another one on the same object.
        for (var round = 0; round < 2; round++)
        {
            var question = ExerciseApp.Question(inTemplate, inLanguage, inFields.Split(';'));
            // The children of a field follow it.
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
            // Takes the keyboard on the screen away, as the large button does.
            app.Press(Key.Enter);
            Assert.False(template.GetResult());
            template.HighlightAnswers(true);
            app.Picture(name + "judged");
            // A sum is right or wrong as a whole.
            if (inTemplate == 119) Assert.Equal(PieceState.Wrong, Fields(template)[0].Dress.State);
            else Assert.All(Fields(template), static field => Assert.Equal(field.IsCorrect ? PieceState.Right : PieceState.Wrong, field.Dress.State));
            template.RestartTemplate();
            Assert.False(template.IsFinished());
            Assert.All(Fields(template), static field => Assert.Equal("", field.Value));
            Fill(wrongAndRight[1]);
            Assert.True(template.GetResult());
            app.Press(Key.Enter);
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
                    // The keyboard on the screen may lie over the next field.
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
        // Pressed elsewhere, the keyboard gives the text free.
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

    [Fact]
    public void TheKeysHideNoOtherSum()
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

    [Fact]
    public void AMixedNumberIsTypedWithTheKeysOnTheScreen()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(128, 10, @"text|1 \frac {1} {2}"))!;
        app.Pass(1);
        foreach (var key in "1 1/2") app.Tap($"Key {key}");
        app.Picture("typed-mixed");
        Assert.True(template.GetResult());
        // The answer to a question that is open, caret and all.
        template.ShowCorrectAnswer();
        Assert.Equal((false, TextMode.Math), (Fields(template)[0].Field.HasFocus, Fields(template)[0].Field.Text.Mode));
    }

    [Fact]
    public void WhoHasTooManyLettersIsToldSo()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(122, 14, "text|chat", "text|xo"))!;
        app.Type("cha");
        Assert.Equal((false, false), (template.IsFinished(), template.UnfinishedTextId == "PlayTooManyLetters"));
        app.Type("tx");
        Assert.Equal((false, true), (template.IsFinished(), template.UnfinishedTextId == "PlayTooManyLetters"));
        // The message has taken the keyboard from the only field there is.
        app.Host.Input.Focus(null);
        app.Press(Key.Backspace);
        Assert.True(template.GetResult());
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

    /// <summary>Whether an author gave it or the answer is shown.</summary>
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
    public void TypingGoesOnAcrossWhereAnotherWordBegins()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(132, 1, "text|م1&م&م2&م&_@@م&@_", "paragraphetext|1. م", "paragraphetext|2. م"))!;
        app.Press(Key.Tab);
        app.Type("مممم");
        Assert.Equal([4], Fields(template).Index().Where(static cell => cell.Item.IsEmpty).Select(static cell => cell.Index));
        app.Picture("typed-crossword-small");
    }

    /// <summary>There is no room for both.</summary>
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
            // What is typed is drawn in the next frame.
            app.Type("g");
            Assert.Equal("g", field.Field.Text.Value);
        }
        app.Picture("typed-scrolled");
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
        // The last letter has the caret: back over it and the one before.
        foreach (var _ in "...") app.Press(Key.Backspace);
        app.Type("at");
        Assert.Equal("CAT....", Typed());
        // Where a word begins, that one is meant.
        app.Tap(cells[2]);
        app.Type("ten");
        // Two begin in the corner: a second press means the other one.
        app.Tap(cells[0]);
        Assert.Equal([3, 5], Next());
        app.Tap(cells[0]);
        Assert.Equal([1, 2], Next());
        app.Tap(cells[0]);
        app.Picture("typed-crossword-down");
        app.Type("car");
        Assert.Equal("CATAERN", Typed());
        // Arrows lead over blocked squares.
        foreach (var key in new[] { Key.Up, Key.Right, Key.Down }) app.Press(key);
        Assert.Equal(6, cells.FindIndex(static cell => cell.Field.HasFocus));
        Assert.True(template.IsFinished() && template.GetResult());
    }

    [Theory]
    [InlineData("chat")]
    [InlineData("a", "bc", "XYZ")]
    [InlineData("1", "12", "3,5")]
    [InlineData("أب", "د")]
    public void ASampleHoldsNoAnswer(params string[] inAnswers)
    {
        var sample = TypedText.Sample(inAnswers, ArabicText.HasArabic(inAnswers[0]));
        Assert.Equal(4, sample.Length);
        Assert.All(inAnswers, answer => Assert.DoesNotContain(answer, sample, StringComparison.OrdinalIgnoreCase));
    }
}

using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Draws every state of the exercises, for comparison with the designs, and checks that the answer that pupils are shown is right.</summary>
public class ExerciseLooks
{
    static QuestionModel FromCourse(ExerciseApp inApp, int inTemplate, int inLanguage, int inPlace = 0) =>
        ExerciseApp.Fixed(inApp.Course.Where(q => q.templateId == inTemplate && q.languageId == inLanguage).ElementAt(inPlace));

    [Theory]
    [InlineData(14, 1920, 1080)]
    [InlineData(1, 1920, 1080)]
    [InlineData(10, 1024, 768)]
    public void Phrases(int inLanguage, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var name = $"phrases-{inLanguage}-";
        var template = app.Open(FromCourse(app, 1, inLanguage))!;
        var options = template.Object.GetAll<SelectablePhraseBlock>().ToArray();
        app.Tap(options[1]);
        app.Pass(0.5f);
        app.Picture(name + "chosen");
        template.HighlightAnswers(true);
        app.Picture(name + "judged");
        template.ShowCorrectAnswer();
        app.Picture(name + "correction");
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(1, 0, 1920, 1080)]
    [InlineData(14, 3, 1920, 1080)]
    [InlineData(10, 1, 1024, 768)]
    public void Words(int inLanguage, int inPlace, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var name = $"words-{inLanguage}-";
        var question = FromCourse(app, 31, inLanguage, inPlace);
        app.ShowPictures(question);
        var template = app.Open(question)!;
        app.Picture(name + "to-use");
        var words = template.Object.GetAll<DraggableParagraphBlock>().OrderBy(w => w.ParentID).Where(w => w.ParentID >= 0).ToArray();
        var gaps = template.Object.GetAll<SlotParagraphBlock>().ToArray();
        app.Drag(words[0], ExerciseApp.Middle(gaps[0]));
        app.Hold(words[^1], ExerciseApp.Middle(gaps[^1]) + new System.Numerics.Vector2(20, -20));
        app.Picture(name + "held");
        app.Drop();
        var decoy = template.Object.GetAll<DraggableParagraphBlock>().FirstOrDefault(w => w.ParentID < 0);
        if (decoy != null && gaps.Length > 2) app.Drag(decoy, ExerciseApp.Middle(gaps[2]));
        app.Picture(name + "placed");
        template.HighlightAnswers(true);
        app.Picture(name + "judged");
        template.ShowCorrectAnswer();
        app.Pass(1);
        app.Picture(name + "correction");
        Assert.True(template.GetResult());
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(103, 10, 0, 1920, 1080)]
    [InlineData(103, 14, 0, 1024, 768)]
    [InlineData(103, 1, 0, 1920, 1080)]
    [InlineData(113, 10, 0, 1920, 1080)]
    [InlineData(113, 10, 1, 1024, 768)]
    [InlineData(114, 10, 0, 1024, 768)]
    [InlineData(114, 14, 0, 1920, 1080)]
    [InlineData(114, 1, 0, 1920, 1080)]
    [InlineData(143, 10, 0, 1920, 1080)]
    [InlineData(143, 1, 0, 1024, 768)]
    [InlineData(51, 10, 0, 1024, 768)]
    [InlineData(51, 14, 0, 1920, 1080)]
    [InlineData(130, 10, 0, 1920, 1080)]
    [InlineData(130, 14, 0, 1024, 768)]
    [InlineData(130, 1, 0, 1920, 1080)]
    [InlineData(102, 10, 0, 1920, 1080)]
    [InlineData(102, 14, 0, 1920, 1080)]
    [InlineData(102, 1, 0, 1024, 768)]
    [InlineData(141, 10, 0, 1920, 1080)]
    [InlineData(141, 1, 0, 1920, 1080)]
    public void Choices(int inTemplate, int inLanguage, int inPlace, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var question = FromCourse(app, inTemplate, inLanguage, inPlace);
        app.ShowPictures(question);
        var template = app.Open(question)!;
        var name = $"{template.GetType().Name}-{inLanguage}-{inPlace}-";
        foreach (var option in template.Object.GetAll<SelectableBlock>().Take(2).ToList()) app.Tap(option);
        app.Pass(0.5f);
        app.Picture(name + "chosen");
        Judge(app, template, name);
    }

    static void Judge(ExerciseApp inApp, TemplateBase inTemplate, string inName)
    {
        inTemplate.HighlightAnswers(true);
        inApp.Picture(inName + "judged");
        inTemplate.ShowCorrectAnswer();
        inApp.Pass(0.5f);
        inApp.Picture(inName + "correction");
        // Options of the right answer are only marked. A pupil who chooses exactly these must be right.
        foreach (var option in inTemplate.Object.GetAll<SelectableBlock>().Where(static option => option.Dress.State == PieceState.Right).ToList()) option.Select();
        Assert.True(inTemplate.GetResult());
        Assert.Empty(inApp.Problems);
    }

    [Theory]
    [InlineData(6, 1, 0, 1920, 1080)]
    [InlineData(6, 14, 0, 1024, 768)]
    [InlineData(6, 10, 0, 1920, 1080)]
    [InlineData(105, 14, 0, 1920, 1080)]
    [InlineData(105, 10, 0, 1024, 768)]
    [InlineData(147, 10, 0, 1920, 1080)]
    public void Lines(int inTemplate, int inLanguage, int inPlace, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var question = FromCourse(app, inTemplate, inLanguage, inPlace);
        app.ShowPictures(question);
        var template = app.Open(question)!;
        var name = $"{template.GetType().Name}-{inLanguage}-{inPlace}-";
        var ends = template.Object.GetAll<JoinableBlock>().ToLookup(static piece => piece.Type);
        var (origins, targets) = (ends[ConnectType.Origin].ToList(), ends[ConnectType.Target].ToList());
        app.Drag(origins[0], ExerciseApp.Middle(targets[1]));
        app.Hold(origins[1], targets[0].Slot.Position + new System.Numerics.Vector2(-12, 18));
        app.Picture(name + "held");
        app.Drop();
        Judge(app, template, name);
    }

    [Theory]
    [InlineData(123, 10, 1920, 1080, "R U")]
    [InlineData(15, 10, 1920, 1080, "me makes You")]
    [InlineData(15, 1, 1024, 768, "هٰذِهِ كُتُبُ")]
    [InlineData(49, 14, 1920, 1080, "la est gare\u00a0? Où")]
    [InlineData(49, 10, 1024, 768, "Where")]
    [InlineData(59, 10, 1920, 1080, "0 3")]
    [InlineData(59, 1, 1024, 768, "1")]
    [InlineData(148, 10, 1920, 1080, "slept market")]
    [InlineData(148, 1, 1024, 768, "ذَهَبْتُ")]
    [InlineData(110, 14, 1920, 1080, "chante. > chantes.")]
    [InlineData(110, 1, 1024, 768, "ذَهَبوا_التَّلاميذُ")]
    [InlineData(131, 10, 1920, 1080, "dog=dog fish=bird")]
    [InlineData(131, 1, 1024, 768, "مَوْزَةٌ=مَوْزَةٌ")]
    public void Sentences(int inTemplate, int inLanguage, int inWidth, int inHeight, string inAnswer)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var question = FromCourse(app, inTemplate, inLanguage);
        app.ShowPictures(question);
        var template = app.Open(question)!;
        var name = $"{template.GetType().Name}-{inLanguage}-";
        app.Picture(name + "new");
        SentenceTests.Answer(app, inAnswer);
        app.Picture(name + "answered");
        if (template is Templates.PhraseTemplate phrase)
        {
            app.Hold(phrase.phraseLayout.Words[0], ExerciseApp.Middle(phrase.tankLayout));
            app.Pass(0.4f);
            app.Picture(name + "taken");
            app.Drop();
            app.Hold(phrase.tankLayout.Object.GetAll<WordBlock>().First(), ExerciseApp.Middle(phrase.phraseLayout));
            app.Pass(0.4f);
            app.Picture(name + "held");
            app.Drop();
        }
        if (template is Templates.DisassembleSentenceTemplate sentence)
        {
            app.Hold(sentence.options.Object.GetAll<DraggableSeparatorBlock>().First(), ExerciseApp.Middle(template.Object.GetAll<SlotSeparatorBlock>().ElementAt(2)) - new System.Numerics.Vector2(0, 90));
            app.Pass(0.4f);
            app.Picture(name + "held");
            app.Drop();
        }
        template.HighlightAnswers(true);
        app.Picture(name + "judged");
        template.ShowCorrectAnswer();
        app.Pass(0.5f);
        app.Picture(name + "correction");
        Assert.True(template.GetResult());
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(7, 1, 0, 1920, 1080)]
    [InlineData(7, 10, 0, 1024, 768)]
    [InlineData(11, 1, 0, 1920, 1080)]
    [InlineData(11, 10, 0, 1024, 768)]
    [InlineData(121, 10, 0, 1920, 1080)]
    [InlineData(124, 10, 0, 1920, 1080)]
    [InlineData(124, 14, 0, 1024, 768)]
    [InlineData(60, 10, 0, 1920, 1080)]
    [InlineData(60, 1, 0, 1024, 768)]
    public void Carried(int inTemplate, int inLanguage, int inPlace, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var question = FromCourse(app, inTemplate, inLanguage, inPlace);
        app.ShowPictures(question);
        var template = app.Open(question)!;
        var name = $"{template.GetType().Name}-{inLanguage}-{inPlace}-";
        var (pieces, places) = (template.Object.GetAll<CarriedBlock>().ToList(), template.Object.GetAll<IPiecePlace>().Cast<Component>().ToList());
        app.Drag(pieces[0], ExerciseApp.Middle(places[0]));
        app.Hold(pieces[1], ExerciseApp.Middle(places[1]) + new System.Numerics.Vector2(60, -30));
        app.Picture(name + "held");
        app.Drop();
        Judge(app, template, name);
    }

    [Theory]
    [InlineData(1, 1920, 1080)]
    [InlineData(14, 1024, 768)]
    public void Ordered(int inLanguage, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var template = app.Open(FromCourse(app, 100, inLanguage))!;
        var blocks = template.Object.GetAll<PhraseBlock>().ToList();
        app.Hold(blocks[1], ExerciseApp.Middle(blocks[2]) + new System.Numerics.Vector2(0, -10));
        app.Pass(0.3f);
        app.Picture($"order-{inLanguage}-held");
        app.Drop();
        Judge(app, template, $"order-{inLanguage}-");
    }

    /// <summary>Questions with long texts or many gaps, for pupils and for authors.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Crowded(bool inEditor)
    {
        using var app = new ExerciseApp(inEditor: inEditor);
        var name = inEditor ? "editor-" : "crowded-";
        app.Open(ExerciseApp.Question(1, 10, [.. Enumerable.Range(0, 7).Select(static i => $"textCheckBox|A phrase that is long enough for two lines or so, number {i}|right")]));
        app.Layout?.Open();
        app.Picture(name + "phrases");
        var text = string.Concat(Enumerable.Range(0, 60).Select(static i => i % 6 == 5 ? $"gap{i}@" : "word&"));
        app.Open(ExerciseApp.Question(31, 10, "fieldMaker|" + text, "WrongfieldMaker|decoy&"));
        app.Layout?.Open();
        app.Picture(name + "words");
        app.Open(FromCourse(app, 51, 10));
        app.Picture(name + "dialogue");
        var template = app.Open(ExerciseApp.Question(31, 1, "fieldMaker|" + string.Concat(Enumerable.Range(0, 400).Select(static i => i % 8 == 7 ? "كَلِمَةٌ@" : "وَجْهَهُ&")), "WrongfieldMaker|decoy&"))!;
        app.Drag(template.Object.GetAll<DraggableParagraphBlock>().First(), ExerciseApp.Middle(template.Object.GetAll<SlotParagraphBlock>().First()));
        app.Picture(name + "text");
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData("sun", "piort", 10, 1920, 1080)]
    [InlineData("شمس", "بدلرنكو", 1, 1024, 768)]
    [InlineData("I", "a", 10, 1920, 1080)]
    [InlineData("elephant", "xyzabc", 10, 1920, 1080)]
    [InlineData("anniversaires", "kdfghplo", 14, 1920, 1080)]
    [InlineData("anticonstitutionnellement", "kdfghplo", 14, 1920, 1080)]
    public void Wheels(string inWord, string inDecoys, int inLanguage, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var template = app.Open(ExerciseApp.Question(125, inLanguage, "text|" + inWord, "text|" + inDecoys))!;
        var name = $"wheels-{inLanguage}-{inWord.Length}-";
        app.Picture(name + "new");
        WheelTests.Spell(app, template, inWord[..^1]);
        var last = template.Object.GetAll<LetterSlot>().Last();
        app.Hold(last, ExerciseApp.Middle(last) + new System.Numerics.Vector2(0, 62));
        app.Picture(name + "held");
        app.Drop();
        Judge(app, template, name);
    }

    /// <summary>Tables with one to four columns, for pupils and for authors.</summary>
    [Theory]
    [InlineData(1, 4, 10, false)]
    [InlineData(2, 3, 10, false)]
    [InlineData(3, 8, 10, false)]
    [InlineData(3, 8, 1, false)]
    [InlineData(4, 8, 10, false)]
    [InlineData(3, 8, 10, true)]
    public void Tables(int inColumns, int inRows, int inLanguage, bool inEditor)
    {
        string[] words = inLanguage == 1 ? ["نَهْرٌ", "نافِذَةٌ", "يَسْمَعُ", "مَطْبَخٌ"] : ["river", "window", "write", "whatever a long text says"];
        using var app = new ExerciseApp(inEditor: inEditor);
        var question = ExerciseApp.Question(60, inLanguage, ["checkBox|", .. Enumerable.Range(0, inColumns).Select(static i => $"parentText|Column {i + 1}")]);
        foreach (var parent in question.Fields.Skip(1).ToList())
        {
            parent.isParent = true;
            for (var i = 0; i < inRows; i++)
                question.Fields.Add(new QuizFieldModel(7, 60, 0) { id = parent.id * 100 + i, isChild = true, parentId = parent.id, type = "childTextCheckBox", textA = words[i % words.Length], toggleA = i == 0 && inColumns > 1 });
        }
        var template = app.Open(question)!;
        var name = $"table-{inColumns}x{inRows}-{inLanguage}-{(inEditor ? "editor-" : "")}";
        app.Layout?.Open();
        var (pieces, cells) = (template.Object.GetAll<DragOption>().Where(static piece => piece.Dress.State == PieceState.ToUse).ToList(), template.Object.GetAll<CaseBlock>().Where(static cell => !cell.IsGiven).ToList());
        app.Drag(pieces[0], ExerciseApp.Middle(cells[0]));
        if (pieces.Count > 1) app.Hold(pieces[1], ExerciseApp.Middle(cells[1]) + new System.Numerics.Vector2(30, -15));
        app.Picture(name + "held");
        app.Drop();
        Judge(app, template, name);
    }

    /// <summary>Pictures with as many parts as authors may place on them, for pupils and for authors.</summary>
    [Theory]
    [InlineData(10, false)]
    [InlineData(1, false)]
    [InlineData(10, true)]
    public void CrowdedPictures(int inLanguage, bool inEditor)
    {
        using var app = new ExerciseApp(inEditor: inEditor);
        var name = $"full-{inLanguage}-{inEditor}-";
        var from = FromCourse(app, 54, 10);
        app.ShowPictures(from);
        var labels = ExerciseApp.Question(135, inLanguage, ["imageCheckBox|", .. Enumerable.Range(1, 10).Select(static i => $"text|{(i == 4 ? "a very long name of a part" : "the part " + i)}")]);
        labels.Fields[0].iconA = from.Fields[0].iconA;
        app.Open(labels);
        app.Layout?.Open();
        app.Pass(0.2f);
        app.Picture(name + "labels");
        var places = ExerciseApp.Question(54, inLanguage, ["imageStaticText|", "parentText|In the sky", "parentText|On the ground", "parentText|Under the ground", "parentText|In a rather small house"]);
        places.Fields[0].iconA = from.Fields[0].iconA;
        for (var i = 1; i <= 4; i++) (places.Fields[i].isParent, places.Fields[i].xPos, places.Fields[i].yPos) = (true, i % 2 * 320 - 160, i > 2 ? -130 : 130);
        var pictures = from.Fields.Where(static field => field.isChild).Select(static field => field.iconA).ToArray();
        for (var i = 0; i < 15; i++)
            places.Fields.Add(new QuizFieldModel(7, 54, i) { id = 20 + i, isChild = true, parentId = 2 + i % 4, type = "childToggleImage", iconA = pictures[i % pictures.Length], toggleA = i < 13 });
        var template = app.Open(places)!;
        app.Picture(name + "places");
        if (!inEditor) app.Tap("Next pictures");
        else app.Tap(template.Object.GetAll<Button>().First(static button => button.Object.Name == "Name"));
        app.Pass(0.5f);
        app.Picture(name + "next");
        template.ShowCorrectAnswer();
        app.Pass(0.5f);
        app.Picture(name + "answer");
        Assert.True(template.GetResult());
        Assert.Empty(app.Problems);
    }

    /// <summary>Long questions to type into, such as a large crossword and a long paragraph.</summary>
    [Theory]
    [InlineData(14, 1920, 1080)]
    [InlineData(1, 1024, 768)]
    public void MuchToType(int inLanguage, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var isArabic = inLanguage == 1;
        void Show(string inName, QuestionModel inQuestion, int inField, string inText)
        {
            var template = app.Open(inQuestion)!;
            var fields = template.Object.GetAll<Norvel.Exercises.TypedAnswer>().Where(static f => !f.IsGiven).ToList();
            fields[0].Value = inText;
            app.Tap(fields[inField]);
            app.Type(inText);
            app.Press(Key.Tab);
            app.Pass(0.6f);
            app.Picture($"much-{inName}-{inLanguage}");
            template.ShowCorrectAnswer();
            app.Picture($"much-{inName}-{inLanguage}-answer");
            Assert.True(template.GetResult());
        }
        var sums = ExerciseApp.Question(119, inLanguage, [.. Enumerable.Range(0, 5).SelectMany(i => new[] { "parentText|" + (isArabic ? "ثَمَنُ التُّفّاحِ" : "Trois kilos de pommes") + i, "childTextCheckBox|2,5", "childTextCheckBox|x|right", "childTextCheckBox|(1/2)|" + (i == 2 ? "right" : ""), "childTextCheckBox|1 250,75|right", isArabic ? "childTextCheckBox|دينار" : "childTextCheckBox|€" })]);
        foreach (var (place, field) in sums.Fields.Index()) (field.isParent, field.isChild, field.parentId) = (place % 6 == 0, place % 6 != 0, place / 6 * 6 + 1);
        Show("sums", sums, 1, "12");
        var row = string.Concat(Enumerable.Range(0, 10).Select(i => i % 3 == 2 ? "@" : (isArabic ? "م" : "M") + (i == 0 ? "1" : "") + "&")) + "_";
        var clues = string.Concat(Enumerable.Range(1, 9).Select(i => $"{i}. " + (isArabic ? "حَيَوانٌ يُحِبُّ الحَليبَ وَيَنامُ كَثيرًا. " : "Un animal qui aime le lait et qui dort beaucoup. ")));
        Show("crossword", ExerciseApp.Question(132, inLanguage, "text|" + string.Concat(Enumerable.Repeat(row, 8)), "paragraphetext|" + clues, "paragraphetext|" + clues), 1, isArabic ? "م" : "m");
        Show("paragraph", ExerciseApp.Question(30, inLanguage, "fieldMaker|" + string.Concat(Enumerable.Range(0, 60).Select(i => i % 10 == 9 ? "31@" : isArabic ? "يَوْمٌ&" : "jours&"))), 1, "31");
    }

    [Fact]
    public void OtherOptions()
    {
        using var app = new ExerciseApp();
        app.ShowPictures(FromCourse(app, 31, 10, 1));
        var field = new QuizFieldModel { textA = "12", textAVocal = 1, iconA = FromCourse(app, 31, 10, 1).Fields[^1].iconA };
        Func<Builder, SelectableBlock>[] kinds = [SelectableNumberBlock.Build, SelectableImageBlock.Build, SelectableAudioBlock.Build, SelectableWordBlock.Build];
        for (var row = 0; row < 2; row++)
            for (var i = 0; i < kinds.Length; i++)
            {
                var piece = app.Host.Build(app.Card, kinds[i]).At(Anchor.Center, -520 + i * 340, 160 - row * 360).Scaled(0.9f);
                if (piece is SelectableWordBlock word) word.Initialize("ouvre", false);
                else piece.Initialize(field);
                app.Pass(1);
                if (row == 0 && i < 3) piece.Select();
                else if (row == 1) piece.SetCorrectAnswer();
            }
        app.Pass(1);
        app.Picture("options");
        Assert.DoesNotContain(app.Problems, static p => p.Contains("rror", StringComparison.Ordinal));
    }
}

using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.PopUps;
using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Tests;

public class QuestionFieldTests
{
    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static IEnumerable<QuestionModel> Questions => Chapter.Exercises.SelectMany(static exercise => exercise.Questions);
    static QuizFieldContainerSystem Fields => Application.GetSystem<QuizFieldContainerSystem>()!;
    static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;

    static IEnumerable<T> Shown<T>() where T : Component => Application.GetPanel<FieldsContainer>()!.Object.GetAll<T>();

    internal static void Bind(GameSession inGame, QuestionModel inQuestion)
    {
        Fields.BindData(inQuestion, Application.GetSystem<TemplatesSystem>()!.GetTemplateMap(inQuestion.templateId).model);
        inGame.WaitFor(() => inQuestion.Fields.TrueForAll(static field => field.id > 0), "the fields");
        // The next frame arranges the fields.
        inGame.Step();
    }

    static void Write(GameSession inGame, EditedText inText, string inWords)
    {
        inGame.Tap(inText.Field);
        inGame.Type(inWords);
    }

    /// <summary>Creates a question that has no fields yet.</summary>
    internal static QuestionModel New(GameSession inGame, int inTemplate)
    {
        QuestionModel? question = null;
        Records.Create(new QuestionModel(Chapter.id, Chapter.Exercises[0].id, 10, inTemplate, (int)ContentLanguage.French), stored => question = stored);
        inGame.WaitFor(() => question != null, "the question");
        return question!;
    }

    /// <summary>
    /// Authors can choose a voice for the whole text wherever its gaps stand. Stored voices that pupils never hear have a button, too, so that authors
    /// can remove them. The test chooses clip 301 with the first voice button, 302 with the second.
    /// </summary>
    [Theory]
    // Plain text ends with "&", a gap or a single word with "@".
    [InlineData(31, "Le chat&dort@ici&", "0&0@0&", "301&302@0&")]
    [InlineData(31, "dort@le chat&ici&", "0@0&0&", "301@302&0&")]
    [InlineData(31, "dort@le chat&ici&", "202@0&203&", "301@0&302&")]
    [InlineData(31, "Hier&le chat&dort@", "202&203&0@", "301&302&303@")]
    [InlineData(148, "dort@_le chat&", "202@_0&", "301@_302&")]
    [InlineData(59, "le@chat@dort@", "0@0@0@", "301@0@0@")]
    [InlineData(59, "le@chat@dort@", "0@202@203@", "0@301@302@")]
    public void AWholeTextCanBeReadWhereverItsGapsStand(int inTemplate, string inText, string inBefore, string inAfter)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = New(game, inTemplate);
        Bind(game, question);
        Fields.ClearAllFields();
        (question.Fields[0].textA, question.Fields[0].audioData) = (inText, inBefore);
        Bind(game, question);
        List<VoiceButton> Offered() => [.. Shown<WordsGenerator>().First().Object.GetAll<VoiceButton>()];
        for (var at = Offered().Count - 1; at >= 0; at--) Offered()[at].SubmitAudio(new(301 + at));
        Assert.Equal((inText, inAfter), (question.Fields[0].textA, question.Fields[0].audioData));
    }

    /// <summary>Pupils order, tap or separate single words, but a piece that its author changes may consist of several words.</summary>
    [Theory]
    [InlineData(15, "Je#vis#à#New York.#", "vit%es%")]
    [InlineData(130, "Je&vis&à&New York.&")]
    [InlineData(59, "Je@vis@à@New York.@")]
    public void ASentenceThatIsTypedInOneGoBecomesWords(int inTemplate, params string[] inStored)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = New(game, inTemplate);
        Bind(game, question);
        var sentence = Shown<EditedText>().First();
        foreach (var (line, words) in Shown<EditedText>().Zip((string[])["Je vis à Sfax.", "vit es"]).ToList())
        {
            Write(game, line, words);
            game.Press(Key.Enter);
        }
        TapWord(game, "Sfax.");
        sentence.Field.Value = "New York.";
        game.Press(Key.Enter);
        Assert.Equal(inStored, question.Fields.Take(2).Select(static field => field.textA));
    }

    /// <summary>
    /// The back-end doesn't create a field at first. What the author types into it meanwhile stays. After an error the tool retries
    /// by itself; only a refusal is reported.
    /// </summary>
    [Theory]
    [InlineData(500)]
    [InlineData(503)]
    [InlineData(412)]
    public void FieldsThatCouldNotBeMadeAreAskedForAgain(int inStatus)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = New(game, 1);
        game.Server.Fault("/v2/fields", inStatus: inStatus, inMethod: "POST");
        Fields.BindData(question, Application.GetSystem<TemplatesSystem>()!.GetTemplateMap(1).model);
        Write(game, Shown<EditedText>().First(), "la loutre");
        if (inStatus == 412) game.Tap("Help");
        game.WaitFor(() => Desk.Unsaved == 0 && question.Fields.TrueForAll(static field => field.id > 0), "the fields");
        Assert.Null(game.Find("Help") ?? game.Find("Ok"));
        Assert.Equal(["la loutre 0", " 1", " 2"], UnheardTests.Stored(game).Exercises.SelectMany(static exercise => exercise.Questions).First(stored => stored.id == question.id).Fields.Select(static field => $"{field.textA} {field.index}"));
    }

    /// <summary>Authors can leave an optional picture empty, or remove its field and add it again.</summary>
    [Theory]
    [InlineData(114)]
    [InlineData(26)]
    [InlineData(143)]
    [InlineData(147)]
    public void AnOptionalPictureCanBeRemovedAndRestored(int inTemplate)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = New(game, inTemplate);
        Bind(game, question);
        var count = question.Fields.Count;
        Assert.Contains(Shown<ImageField>().Single().Object.GetAll<Text>(), static text => text.Value == "Choose");
        game.Tap(Shown<ImageField>().Single().Object.Find("Remove")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Add: Picture"), "the way back");
        game.Tap("Add a field");
        game.WaitFor(() => question.Fields.Count == count, "the picture");
        game.Pass(0.5f);
        Assert.Equal((0, Fields.AllFields.Min(static field => field.Object.SiblingIndex)), (Shown<ImageField>().Single().model.index, Shown<ImageField>().Single().Object.SiblingIndex));
        game.Picture($"fields-picture-back-{inTemplate}");
        game.Tap("Add a field");
        game.WaitFor(() => question.Fields.Count == count + 1, "one more answer");
        Assert.Equal(count, question.Fields[^1].index);
    }

    /// <summary>While the optional picture is missing, the button below the answers only adds the picture again.</summary>
    [Fact]
    public void TheEnterKeyAddsAnAnswerAlsoWithoutTheOptionalPicture()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = New(game, 114);
        Bind(game, question);
        var count = question.Fields.Count;
        game.Tap(Shown<ImageField>().Single().Object.Find("Remove")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(() => question.Fields.Count == count - 1, "the picture's end");
        Write(game, Shown<EditedText>().Last(), "la loutre");
        game.Press(Key.Enter);
        game.WaitFor(() => question.Fields.Count == count && Desk.Unsaved == 0, "one more answer");
        Assert.Equal((count, question.Fields[^2].type), (question.Fields[^1].index, question.Fields[^1].type));
    }

    /// <summary>Returns what an author sees of a field, and what connects it with other fields.</summary>
    static string Describe(QuizFieldModel inField) =>
        $"{inField.id} {inField.index} {inField.type} {inField.parentId} {inField.isParent} \"{inField.textA}\" \"{inField.textB}\" {inField.toggleA} {inField.audioData.Replace('@', '&')}";

    /// <summary>A question of every kind gets its fields, is filled in by hand, and is the same after a restart.</summary>
    [Fact]
    public void QuestionsOfEveryKindAreWrittenAndFoundAgain()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var written = new Dictionary<int, string[]>();
        foreach (var map in Application.GetSystem<TemplatesSystem>()!.Templates.Where(static map => map.model.templateStatus != TemplateStatus.CannotUse))
        {
            var question = New(game, map.model.id);
            Bind(game, question);
            Assert.Equal(map.model.fieldsBoundaries.x + (map.model.HasPlacesInside ? map.model.childrenFieldsBoundaries.x : 0), question.Fields.Count);
            Assert.DoesNotContain(question.Fields, EditModeSystem.HoldsSomething);
            if (game.Find("Add inside") != null)
            {
                if (map.model.id == 110) Assert.True(game.Sees("Add: Corrections"));
                var count = question.Fields.Count;
                if (map.model.id == 119) Assert.True(game.Sees("Add: Unit"));
                else
                {
                    game.Pass(0.5f);
                    game.Tap("Add inside");
                    game.WaitFor(() => question.Fields.Count > count, "a field inside");
                }
                if (map.model.id == 119)
                {
                    // The result can't be removed, because a unit that is added later would then take its place.
                    game.Tap(Fields.AllFields[^1].Object.Find("Remove")!.Get<Button>()!);
                    Assert.Null(game.Find("Yes"));
                }
            }
            game.Picture($"fields-new-{map.model.id}");
            foreach (var text in Shown<EditedText>().ToArray()) Write(game, text, "Mot " + map.model.id);
            foreach (var toggle in Shown<Toggle>().ToArray()) game.Tap(toggle);
            Fields.ClearAllFields();
            game.WaitFor(() => question.Fields.TrueForAll(static field => field.id > 0), "the fields");
            written[question.id] = [.. question.Fields.Select(Describe)];
        }
        game.WaitFor(static () => Desk.Unsaved == 0, "all saves");

        game.Restart();
        game.WaitFor(() => game.Scene == "MainEditor" && game.Find("Edit chapter") != null && Application.GetEditorModel()!.selectedChapter != null, "the tree");
        game.Tap("Edit chapter");
        game.WaitForScene("InEditor");
        foreach (var question in Questions.Where(question => written.ContainsKey(question.id)))
        {
            Bind(game, question);
            Assert.Equal(written[question.id], question.Fields.Select(Describe));
            written.Remove(question.id);
        }
        Assert.Empty(written);
    }

    /// <summary>
    /// Two numbers, their sign and the result have fields from the start. Many calculations have no unit: an author who has added one can remove it
    /// again.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(1000)]
    public void ACalculationIsWrittenAsItsTextAsksAndPlayed(int inDelayMs)
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        if (inDelayMs > 0) game.Server.Fault("/v2/**", "pass", inTimes: -1, inDelayMs: inDelayMs, inMethod: "POST");
        game.Tap("New question");
        WritingTests.Choose(game, "Calculation", "Numerical expression");
        foreach (var part in (string[])["How much are four cartons of milk?", "", "", "", "£2.50", "x", "4"])
        {
            game.Type(part);
            game.Press(Key.Enter);
        }
        game.Type("£10");
        game.WaitFor(static () => Fields.AllFields.Count == 5, "the calculation", 60);
        game.Server.EndFaults();
        WritingTests.WaitUntilSaved(game);
        Assert.True(game.Sees("Text above the calculation"));
        // A unit isn't added automatically, and the last part keeps the focus.
        Assert.Equal(["", "£2.50", "x", "4", "£10"], Fields.AllFields.Select(static field => field.model.textA));
        Assert.True(game.Sees("switch on “Pupils write this”") && Shown<EditedText>().Last().Field.HasFocus);
        game.Tap(Shown<Toggle>().Last());
        Assert.Null(TemplatesSystem.WhatIsMissing(Fields.AllFields[0].question));
        game.Tap("Add inside");
        game.WaitFor(static () => Fields.AllFields.Count == 6, "the unit");
        Assert.All(Fields.AllFields, static field => Assert.True(field.IsComplete));
        game.Picture("calculation-written");
        game.Tap(Fields.AllFields[^1].Object.Find("Remove")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(static () => Fields.AllFields.Count == 5, "its end");

        game.Tap("Try it");
        var stage = Application.GetSystem<Editor.Trial.DesignModeSystem>()!.Stage;
        game.WaitFor(() => stage.IsShown, "the question");
        game.Pass(1);
        stage.Template!.Object.GetAll<TypedAnswer>().Single(static answer => !answer.IsGiven && answer.Object.ActiveInTree).Field.Focus();
        game.Type("£10");
        game.Picture("calculation-played");
        Assert.True(stage.Template.IsFinished() && stage.Template.GetResult());
    }

    internal static QuestionModel OfKind(int inTemplate) => Questions.First(question => question.templateId == inTemplate);

    internal static void TapWord(GameSession inGame, string inWord) => inGame.Tap(Shown<Text>().First(text => text.Name == "Word" && text.Value == inWord).Object.Parent!.Get<Button>()!);

    /// <summary>
    /// A message may still be closing when the confirmation appears, and a colleague's change may replace the form while the confirmation is open.
    /// </summary>
    [Fact]
    public void AConfirmationClosesTogetherWithItsForm()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (menu, question) = (Application.GetSystem<MenuSystem>()!, OfKind(31));
        var exercise = Chapter.Exercises.Find(exercise => exercise.Questions.Contains(question))!;
        menu.OpenSelectedExercise(exercise, question);
        game.Pass(0.5f);
        var other = menu.SelectedGroupQuestion!.Holders.First(holder => holder.Model != question);
        game.Tap(Shown<EditedText>().First().Field);
        game.Type("#");
        game.WaitFor(() => game.Sees("can’t be used here"), "the message");
        game.Tap("Remove word");
        game.Step();
        game.WaitFor(() =>
        {
            Assert.False(game.Host.Display.Hit(other.Rect.ToWorld(other.Rect.Center))?.Object.IsWithin(other.Object), "another question can be chosen");
            return game.Find("Yes") != null;
        }, "the question");
        var text = question.Fields[0].textA;
        menu.OpenSelectedExercise(exercise, other.Model);
        game.WaitFor(() => game.Find("Yes") == null, "its end", 2);
        Assert.Equal(text, question.Fields[0].textA);
    }

    /// <summary>Enter leads from one answer to the next. At least one must be right, because pupils could never go on otherwise.</summary>
    [Fact]
    public void EnterLeadsToTheNextAnswerAndOneHasToBeRight()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = New(game, 1);
        Bind(game, question);
        game.WaitFor(() => Shown<EditedText>().Count() == 3, "the answers");
        game.Tap(Shown<EditedText>().First().Field);
        foreach (var word in (string[])["pomme", "poire", "chat"])
        {
            game.Type(word);
            game.Press(Key.Enter);
        }
        game.WaitFor(() => question.Fields.Count == 4, "one more answer");
        // Enter in an empty answer doesn't add another one.
        game.Press(Key.Enter);
        game.Pass(0.5f);
        Assert.Equal(["pomme", "poire", "chat", ""], question.Fields.Select(static field => field.textA));
        Assert.True(game.Sees("No answer is right yet"));
        game.Tap(Shown<Toggle>().ElementAt(2));
        Assert.False(game.Sees("No answer is right yet"));
        Assert.Equal(3, game.Texts.Count(static text => text == "Wrong"));
    }

    /// <summary>The author goes on typing where no more answers or calculations can be added. That must not change the last one.</summary>
    [Theory]
    [InlineData(1, 8, "pomme")]
    [InlineData(119, 5, "Poires", "2", "+", "3", "5")]
    public void EnterGoesOnUntilThereIsNoRoomForMore(int inTemplate, int inMost, params string[] inTexts)
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = New(game, inTemplate);
        Bind(game, question);
        game.Tap(Shown<EditedText>().First().Field);
        foreach (var text in Enumerable.Repeat(inTexts, inMost + 1).SelectMany(static texts => texts))
        {
            game.Type(text);
            game.Press(Key.Enter);
        }
        Assert.Equal(Enumerable.Repeat(inTexts, inMost).SelectMany(static texts => texts), question.Fields.Select(static field => field.textA));
    }

    /// <summary>
    /// The author writes a success message and then, with the Enter key, one text after another through a new question of every kind. The button
    /// for new fields gets the focus only when the question is full.
    /// </summary>
    [Fact]
    public void EnterLeadsThroughTheTextsOfEveryKind()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var message = Application.GetPanel<EditModePanel>()!.questionForm.successMessage.Field;
        var unfinished = new List<TemplateName>();
        foreach (var map in Application.GetSystem<TemplatesSystem>()!.Templates.Where(static map => map.model.templateStatus != TemplateStatus.CannotUse))
        {
            Bind(game, New(game, map.model.id));
            game.Tap(message);
            game.Type("Bravo");
            game.Press(Key.Enter);
            var (typed, last) = (new List<string>(), message);
            while (game.Host.Keyboard.Focused is InputField text && text != last && text.Object.GetUpwards<QuizFieldBase>() is { TakesText: true })
            {
                typed.Add($"{typed.Count + 1}");
                game.Type(typed[^1]);
                game.Press(Key.Enter);
                last = text;
            }
            Assert.Equal(typed, Shown<EditedText>().Take(typed.Count).Select(static text => text.Field.Value.Trim()));
            if (!Fields.CanAddField) continue;
            Assert.True(game.Host.Keyboard.Focused is InputField, $"{map.name}");
            // In a text of several lines, Enter begins a new line.
            if (typed.Count > 0 && !last.MultiLine) unfinished.Add(map.name);
        }
        // After its two headings, this kind has only pictures.
        Assert.Equal([TemplateName.TableC1], unfinished);
    }

    /// <summary>
    /// Replaces the texts of every exercise kind by voices, except texts with gaps and lists of words. If no field is marked as incomplete
    /// afterwards, the game must be able to play the question.
    /// </summary>
    [Fact]
    public void ATextIsMissingOnlyWhereTheGameNeedsIt()
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        List<int> spoken = [1, 4, 131, 143, 144], unmarked = [];
        List<string> missing = [];
        foreach (var question in ExerciseApp.EveryKind().ToList())
        {
            // A field that is only a switch has no text for pupils: its text names the column of a picture.
            foreach (var (place, field) in question.Fields.Index().Where(static entry => entry.Item.QFType is not (QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator or QuizFieldsType.Toggle)))
            {
                // Authors can't choose a voice where pupils would never hear it.
                var voice = FieldHeading.Of(TemplatesSystem.KindOf(question).templateName, field.index, field.isChild).IsSilent ? 0 : 201 + place;
                (field.textA, field.textB, field.textAVocal, field.textBVocal) = ("", "", voice, voice);
            }
            Bind(game, question);
            if (Fields.AllFields.TrueForAll(static field => field.IsComplete))
            {
                unmarked.Add(question.templateId);
                if (TemplatesSystem.WhatIsMissing(question) is { } word) missing.Add($"{question.templateId}: {word}");
            }
            Fields.ClearAllFields();
        }
        Assert.Equal([], missing);
        Assert.Equal([], spoken.Except(unmarked));
        // Pupils see no text in this kind, so only a missing voice makes a field incomplete.
        var sounds = ExerciseApp.EveryKind().First(static question => question.templateId == 143);
        sounds.Fields[1].textAVocal = 0;
        Bind(game, sounds);
        Assert.Equal([1], Fields.AllFields.Index().Where(static entry => !entry.Item.IsComplete).Select(static entry => entry.Index));
    }

    /// <summary>
    /// An author types a text with gaps with the keyboard and then changes single pieces. The text reads in the direction of its chapter.
    /// </summary>
    [Theory]
    [InlineData("To the right", "Year 3", "Français", "Lecture", "Au bord de la rivière")]
    [InlineData("To the left", "Year 3", "اللغة العربية", "القراءة", "في بيتنا")]
    public void ATextWithGapsGrowsPieceByPiece(string inLater, params string[] inPlace)
    {
        using var game = WritingTests.Open(inPlace);
        var question = OfKind(31);
        Bind(game, question);
        var words = question.Fields[0];
        var before = words.textA;
        var line = Shown<EditedText>().First();
        Write(game, line, "un &soir");
        game.Press(Key.Enter);
        // The keyboard alone leads back to the kinds of pieces, and from there into the line again.
        game.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.Tab, Mods = KeyMods.Shift });
        game.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.Tab, Mods = KeyMods.Shift });
        game.Press(Key.Enter);
        game.Type("dort");
        game.Press(Key.Enter);
        Assert.Equal(before + "un soir&dort@", words.textA);

        TapWord(game, "un soir");
        game.Picture("words-" + inLater);
        game.Tap(inLater);
        Assert.Equal(before + "dort@un soir&", words.textA);
        game.Tap(line.Field);
        game.Press(Key.End);
        game.Type("s");
        game.Tap("Change");
        Assert.Equal(before + "dort@un soirs&", words.textA);
        game.Tap(Shown<Text>().First(static text => text.Name == "Word" && text.Value == "dort").Object.Parent!.Find("Remove word")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(() => words.textA == before + "un soirs&", "one piece less");
        // The piece is typed, but not added before the author opens another question.
        Write(game, line, "fin");
        Bind(game, OfKind(1));
        Assert.Equal(before + "un soirs&fin&", words.textA);
        game.WaitFor(static () => Desk.Unsaved == 0, "the save");
        // The back-end stores the two separators the other way round.
        Assert.Contains($"textA={Swapped(before)}un soirs@fin@&", SavesOf(game, words)[^1], StringComparison.Ordinal);

        // The back-end has deleted the fields, so the typed piece isn't saved.
        Bind(game, question);
        Write(game, Shown<EditedText>().First(), "rien");
        question.Fields.Clear();
        Fields.ClearAllFields();
        Assert.Equal(0, Desk.Unsaved);
    }

    [Fact]
    public void WhatIsTypedStaysInSight()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var page = Fields.AllFields[^1].Object.GetUpwards<ScrollView>()!;
        foreach (var text in Shown<EditedText>().Where(text => text.Object.IsWithin(page.Object)).ToArray())
        {
            // The text stands at the lower edge, where the Tab key brings it.
            page.VerticalPosition = 1;
            page.Reveal(text.Rect);
            text.Field.Focus();
            game.Host.Post(new InputEvent(InputKind.Text) { Text = string.Concat(Enumerable.Repeat(" Il était une fois un tout petit poisson d’argent qui voulait voir la mer.", 6)) });
            game.Pass(0.1f);
            Assert.InRange(page.Rect.ToLocal(text.Rect.ToWorld(text.Rect.Min)).Y, page.Rect.Min.Y, page.Rect.Max.Y);
        }
    }

    [Fact]
    public void AParagraphShowsUpToEightWholeLines()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        Bind(game, New(game, 50));
        var text = Shown<EditedText>().First(static text => text.IsParagraph);
        for (var lines = 1; lines <= 8; lines++)
        {
            text.Show(string.Join('\n', Enumerable.Range(1, lines)), text.Object.GetUpwards<QuizFieldBase>()!.model, "textA");
            Assert.InRange(text.Field.Text.PreferredHeight, 1, text.Field.Text.Object.Parent!.Rect.Height);
        }
    }

    /// <summary>The message about the refusal takes room from the text, which gets another line.</summary>
    [Fact]
    public void ARefusedTextDoesNotScrollBackIntoView()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        for (var count = 4; count <= 6; count++)
        {
            game.Tap("Add a field");
            game.WaitFor(() => Fields.AllFields.Count == count, "one more answer");
            game.Pass(0.5f);
        }
        var text = Fields.AllFields[^1].Object.GetAll<EditedText>().First();
        var page = text.Object.GetUpwards<ScrollView>()!;
        game.Server.Fault("/v2/fields/*", inStatus: 503, inTimes: 9, inMethod: "PUT");
        while (text.Field.PreferredWidth < text.Rect.Width - 150) game.Type("poisson ");
        var height = text.Rect.Height;
        page.VerticalPosition = 1;
        bool IsSeen() => page.Rect.ToLocal(text.Rect.ToWorld(text.Rect.Min)).Y > page.Rect.Min.Y;
        Assert.False(IsSeen());
        game.WaitFor(() => text.Rect.Height > height, "the word about the refusal");
        game.Pass(0.5f);
        Assert.Equal((true, false), (text.Field.HasFocus, IsSeen()));
        // When the author goes on typing, the text is scrolled into view.
        game.Type("s");
        game.Pass(0.1f);
        Assert.True(IsSeen());
    }

    /// <summary>
    /// Whatever stands in the input line of a text with gaps is added to the text, wherever the author goes next. A message about refused characters
    /// doesn't prevent the confirmation of a deletion.
    /// </summary>
    [Fact]
    public void NothingThatWasTypedIntoTheLineIsLost()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = OfKind(31);
        Bind(game, question);
        var words = question.Fields[0];
        var before = words.textA;
        var line = Shown<EditedText>().First();
        Write(game, line, "&&&&un ____ soir");
        game.Press(Key.Enter);
        Write(game, line, "dort encore");
        TapWord(game, "un  soir");
        Assert.Equal(before + "un  soir&dort encore&", words.textA);
        // Typing changes the selected piece at once.
        game.Type(" noir");
        TapWord(game, "dort encore");
        Assert.Equal(before + "un  soir noir&dort encore&", words.textA);
        game.Tap("Gap");
        TapWord(game, "dort encore");
        Assert.Equal(before + "un  soir noir&dort encore@", words.textA);
        // A new line is inserted after the selected piece.
        TapWord(game, "un  soir noir");
        game.Tap("New line");
        game.Picture("words-new-line");
        TapWord(game, "dort encore");
        Assert.Equal(before + "un  soir noir&_dort encore@", words.textA);
        // Words that are typed while the line break is selected follow it, too.
        var broken = Shown<Image>().First(static image => image.Name == "New line").Object.Parent!;
        game.Tap(broken.Get<Button>()!);
        game.Type("Il");
        game.Press(Key.Enter);
        Assert.Equal(before + "un  soir noir&_Il&dort encore@", words.textA);
        game.Tap(Shown<Text>().First(static text => text.Name == "Word" && text.Value == "Il").Object.Parent!.Find("Remove word")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(() => words.textA == before + "un  soir noir&_dort encore@", "one word less");
        TapWord(game, "dort encore");
        game.Tap(Shown<Image>().First(static image => image.Name == "New line").Object.Parent!.Find("Remove word")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(() => words.textA == before + "un  soir noir&dort encore@", "one line less");
        TapWord(game, "dort encore");

        game.Type("ici");
        game.Tap("New line");
        game.Tap("Add");
        Assert.StartsWith(before + "un  soir noir&dort encore@ici&", words.textA, StringComparison.Ordinal);
        Assert.Equal(WordType.Line, WordGaps.ReadWords(words.textA, words.audioData, false).Last().Type);
        // This kind of piece is already selected, so pressing its button again changes nothing.
        game.Tap(Shown<ChoiceRow>().First().Object.Find("Text")!.Get<Button>()!);
        game.Type("fin");
        game.Tap(Shown<Text>().First(static text => text.Name == "Word" && text.Value == "dort encore").Object.Parent!.Find("Remove word")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(() => !words.textA.Contains("dort encore", StringComparison.Ordinal), "one piece less");
        Assert.EndsWith("fin&", words.textA, StringComparison.Ordinal);
        // Words that are typed after "New line" follow the line break. Pressed in the middle of a piece, the button doesn't divide it.
        game.Tap("New line");
        game.Type("puis");
        game.Tap("New line");
        game.Type(" rien");
        game.Press(Key.Enter);
        Assert.EndsWith("fin&_puis rien&", words.textA, StringComparison.Ordinal);
        Write(game, line, "bon");
        // Another piece gets a voice meanwhile.
        Shown<VoiceButton>().First().SubmitAudio(new(205));
        Assert.EndsWith("puis rien&bon&", words.textA, StringComparison.Ordinal);
        game.Tap("Try it");
        Assert.EndsWith("puis rien&bon&", words.textA, StringComparison.Ordinal);
    }

    /// <summary>
    /// The arrows move a piece to the side that they point to, also when the text gets another reading direction while the piece is selected.
    /// </summary>
    [Fact]
    public void APieceMovesTheWayItsTextReads()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = OfKind(31);
        Bind(game, question);
        TapWord(game, "la rivière");
        Application.GetSystem<MLSystem>()!.SetArabic();
        // At the beginning of the text, further taps change nothing.
        game.Tap("To the right", 3, 0.6f);
        Assert.Equal("la rivière@Le poisson nage dans&.&", question.Fields[0].textA);
        game.Picture("words-first");
        game.Tap("To the left", 5, 0.6f);
        Assert.Equal("Le poisson nage dans&.&la rivière@", question.Fields[0].textA);
    }

    static string Swapped(string inText) => string.Concat(inText.Select(static sign => sign switch { '&' => '@', '@' => '&', _ => sign }));

    static List<string> SavesOf(GameSession inGame, QuizFieldModel inField) =>
        inGame.Server.Requests().FindAll(request => request.StartsWith($"PUT /v2/fields/{inField.id} ", StringComparison.Ordinal));

    /// <summary>Opens the sample question with phrases and changes its first answer.</summary>
    static (EditedText text, QuizFieldModel field) Change(GameSession inGame, string inWords)
    {
        Bind(inGame, OfKind(1));
        var text = Shown<EditedText>().First();
        Write(inGame, text, inWords);
        text.End();
        return (text, OfKind(1).Fields[0]);
    }

    /// <summary>
    /// The save of a field is repeated every half second until the first response. If two different texts were sent, another save follows, because the
    /// older text may have arrived last.
    /// </summary>
    [Fact]
    public void SavesAreRepeatedUntilTheyAreAnswered()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (text, field) = Change(game, "A");
        game.WaitFor(static () => Desk.Unsaved == 0, "the save");
        // The back-end lists a request after its response, the program as soon as the request is sent.
        int Sent() => game.Lines.Count(line => line.Contains($"/v2/fields/{field.id} ", StringComparison.Ordinal));
        Assert.Equal(1, Sent());

        game.Server.Fault("/v2/fields/*", "pass", inTimes: 100, inDelayMs: 60000, inMethod: "PUT");
        game.Type("B");
        text.End();
        game.Pass(1.2f);
        Assert.Equal(4, Sent());
        game.Type("C");
        text.End();
        Assert.Equal(5, Sent());
        game.Server.EndFaults();
        game.WaitFor(static () => Desk.Unsaved == 0, "all answers");
        var saves = SavesOf(game, field);
        Assert.Contains($" textA={text.Field.Value}&", saves[^1], StringComparison.Ordinal);
        Assert.True(Sent() > 5);
    }

    /// <summary>The first save is delayed and arrives last, after the next one was repeated and confirmed.</summary>
    [Fact]
    public void AnOlderTextThatArrivesLateIsReplacedAgain()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/fields/*", "pass", inDelayMs: 60000, inMethod: "PUT");
        var (text, field) = Change(game, "A");
        // The back-end must receive the saves in this order. After half a second, the first one would be repeated.
        game.Pass(0.3f);
        game.Server.Fault("/v2/fields/*", "pass", inDelayMs: 3000, inMethod: "PUT");
        game.Type("B");
        text.End();
        game.Pass(0.6f);
        game.WaitFor(() => SavesOf(game, field).Count >= 2, "the second save and its repetition");
        game.Server.EndFaults();
        game.WaitFor(static () => Desk.Unsaved == 0, "all answers");
        Assert.Contains($"textA={text.Field.Value}", SavesOf(game, field)[^1], StringComparison.Ordinal);
    }

    /// <summary>Several repetitions of a save wait for the connection, but only one of them is sent.</summary>
    [Fact]
    public void SavesThatWaitedTogetherAreSentOnce()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Stop();
        QuizFieldModel field;
        using (game.Server.Silence())
        {
            (_, field) = Change(game, "A");
            game.Pass(1.7f);
            Assert.False(Desk.IsOffline);
        }
        game.WaitFor(static () => Desk.IsOffline, "the loss", 60);
        // The operating system repeats the connection attempt after a second. Only then do the requests fail.
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the failures");
        game.Server.Start();
        game.WaitFor(static () => Desk.Unsaved == 0, "the save", 60);
        game.Pass(1);
        Assert.Single(SavesOf(game, field));
    }

    /// <summary>
    /// A refused text stays in its field with a message until the author sends it again. After a lost connection, it is sent automatically.
    /// </summary>
    [Fact]
    public void ARefusedFieldSaysSoAndALostConnectionSendsOneSave()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Server.Fault("/v2/fields/*", inStatus: 500, inMethod: "PUT");
        var (_, field) = Change(game, "A");
        game.WaitFor(() => game.Sees("Not saved"), "the refusal");
        game.Pass(0.3f);
        game.Picture("fields-refused");
        game.Tap("TryAgain");
        game.WaitFor(() => Desk.Unsaved == 0 && !game.Sees("Not saved"), "the second try");

        // The connection fails for this request only.
        game.Server.Fault("/v2/fields/*", "cut", inMethod: "PUT");
        game.Tap(Shown<EditedText>().First().Field);
        game.Type("A");
        Shown<EditedText>().First().End();
        game.WaitFor(static () => Desk.Refused == 1, "the broken line");
        game.WaitFor(static () => Desk.Unsaved == 0, "the next look at the connection");

        game.Server.Stop();
        game.WaitFor(static () => Desk.IsOffline, "the loss", 60);
        game.Tap(Shown<EditedText>().First().Field);
        game.Type("B");
        game.Pass(5);
        game.Server.Start();
        game.WaitFor(static () => Desk.Unsaved == 0, "the connection");
        // After a restart the back-end no longer lists the earlier requests.
        Assert.Single(SavesOf(game, field));
    }

    [Fact]
    public void FieldsAreAddedAndRemovedWithinTheirLimits()
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var question = OfKind(60);
        Bind(game, question);
        Assert.All(Fields.AllFields, static field => Assert.InRange(field.Get<CanvasGroup>()!.Alpha, 0, 0.9f));
        game.Pass(1);
        Assert.All(Fields.AllFields, static field => Assert.Equal(1, field.Get<CanvasGroup>()!.Alpha));
        var parent = question.Fields.Last(static field => field.isParent);
        var inside = question.Fields.Count(field => field.parentId == parent.id);
        Assert.True(inside > 0);

        // The response arrives when another question is open.
        game.Server.Fault("/v2/fields", "pass", inDelayMs: 60000, inMethod: "POST");
        var count = question.Fields.Count;
        var add = Shown<Button>().First(static button => button.Name == "Add a field");
        game.Tap(add);
        var other = OfKind(102);
        Bind(game, other);
        game.Server.EndFaults();
        game.WaitFor(() => question.Fields.Count == count + 1, "the new field");
        Assert.Equal(other.Fields.Count, Fields.AllFields.Count);
        game.Pass(0.5f);

        // This kind always has three fields, and none of them can be removed.
        game.Tap("Add a field");
        game.WaitFor(() => game.Sees(EditorPopUpText.MaxField), "the limit");
        game.Tap("Ok");
        game.Tap(Shown<Button>().First(static button => button.Name == "Remove"));
        game.WaitFor(() => game.Sees(EditorPopUpText.PermanentField), "the reason");

        Bind(game, question);
        var field = Fields.AllFields.Find(field => field.model == question.Fields[^1])!;
        Assert.True(field.model.isParent);
        field = Fields.AllFields.Find(field => field.model == parent)!;
        game.Tap(field.Object.Find("Remove")!.Get<Button>()!);
        game.Tap("Yes");
        game.WaitFor(() => !question.Fields.Contains(parent), "the removal");
        Assert.Equal(count - inside, question.Fields.Count);
        Assert.Equal(question.Fields.Count, Fields.AllFields.Count);

        // A new field has the focus at once.
        count = question.Fields.Count;
        foreach (var word in (string[])["Fruits", "Légumes"])
        {
            game.Tap(add);
            game.WaitFor(() => question.Fields.Count > count, "the new field");
            count = question.Fields.Count;
            game.Type(word);
            game.Pass(1);
            Assert.Equal(word, question.Fields[^1].textA);
        }
        game.Picture("fields-added");
    }
}

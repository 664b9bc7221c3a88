using System.Numerics;
using System.Text.Json;
using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Chapter;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Editor.Situations;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Server;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>An author writes one question of every kind, finds it again and solves it in a trial. Pupils see the same questions.</summary>
public partial class EveryKindTests
{
    sealed record Sample(QuestionModel Question, JsonElement Answer);

    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static QuizFieldContainerSystem Fields => Application.GetSystem<QuizFieldContainerSystem>()!;
    static DesignModeSystem Trial => Application.GetSystem<DesignModeSystem>()!;

    /// <summary>Each line contains a question as it is stored, and its right answer, which names fields by their index.</summary>
    static List<Sample> Samples() => [.. File.ReadLines(Repository.PathOf("tests/Game.Tests/Editor/every-kind.jsonl")).Select(static line =>
    {
        var sample = JsonDocument.Parse(line).RootElement;
        return new Sample(ExerciseApp.Read(sample.GetProperty("question").GetRawText()), sample.GetProperty("right"));
    })];

    [Fact]
    public void AQuestionOfEveryKindIsWrittenFoundAgainAndSolved()
    {
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var exercise = Chapter.Exercises[0];
        var written = new Dictionary<int, Sample>();
        var samples = Samples();
        Assert.Equal([], Application.Need<TemplatesSystem>().Templates.Where(map => map.model.templateStatus != TemplateStatus.CannotUse && !samples.Exists(sample => sample.Question.templateId == map.model.id))
            .Select(static map => $"{map.name} has no line in every-kind.jsonl"));
        Assert.Equal([], samples.Select(static sample => Application.Need<TemplatesSystem>().GetTemplateMap(sample.Question.templateId).model.templateName).Where(static kind => FieldHeading.Of(kind, 0, false).Title == "Fields").Select(static kind => $"{kind} has no line in FieldHeading"));
        foreach (var sample in samples)
        {
            UseChapter(sample.Question, $"{game.Server.Address}/resources/documents");
            QuestionModel question = null!;
            Records.Create(new QuestionModel(Chapter.id, exercise.id, 100 + written.Count, sample.Question.templateId, sample.Question.languageId) { mainQuestion = sample.Question.mainQuestion }, stored => question = stored);
            game.WaitFor(() => question != null, "the question");
            QuestionFieldTests.Bind(game, question);
            Write(game, sample.Question, question);
            Assert.Null(TemplatesSystem.WhatIsMissing(question));
            Fields.UpdateQuestionStatusMark();
            Assert.All(Fields.AllFields, field => Assert.True(field.IsComplete,
                $"{TemplatesSystem.KindOf(question).templateName}: \"{field.model.textA}\" is marked as wrong under the heading \"{field.heading.Title}\". Each field needs a FieldHeading of its own."));
            written[question.id] = sample;
            Fields.ClearAllFields();
            // Game time runs so fast here that saves would be repeated many times before their responses arrive.
            game.WaitFor(static () => Application.GetSystem<SavingDesk>()!.Unsaved == 0, "the saves");
        }
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        WritingTests.GoIn(game);

        exercise = Chapter.Exercises[0];
        var found = exercise.Questions.FindAll(question => written.ContainsKey(question.id));
        Assert.Equal(written.Count, found.Count);
        Assert.All(found, question => Assert.Equal(Describe(written[question.id].Question), Describe(question)));

        var tried = new Dictionary<int, List<(string name, Vector2 size)>>();
        game.Tap("Try it");
        game.WaitFor(static () => Trial.Stage is { IsShown: true }, "the trial");
        foreach (var question in found)
        {
            Application.Need<GameplaySystem>().GoTo(exercise.Questions.IndexOf(question));
            game.WaitFor(static () => Trial.Stage.IsShown, "the question");
            Assert.False(Trial.Stage.IsBroken, Describe(question));
            Pass(game, 1);
            tried[question.id] = PiecesOf(Trial.Stage.Template!);
            Solve(game, Trial.Stage.Template!, question.Fields, written[question.id].Answer);
            game.Picture("kind-" + question.templateId + "-" + question.languageId);
            // Pages that are only read aren't judged.
            if (Trial.Stage.Template!.Model.verificationType != TemplateVerificationType.Skip) Assert.True(Trial.Stage.Template.IsFinished() && Trial.Stage.Template.GetResult(), Describe(question));
        }

        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.RestartAsParent("20000001", "fr");
        var play = new PlaySession(game, 5);
        play.Models.selectedSubject = game.WaitForSubjects().First(static subject => subject.title == "English");
        play.Models.selectedChapter = new ChapterModel(563) { language = (int)ContentLanguage.English };
        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
        game.WaitForScene(PlayerSceneName.InGame);
        game.WaitFor(() => play.Play.Stage is { IsShown: true }, "the first question");
        foreach (var (place, question) in play.Models.selectedChapter!.Exercises[0].Questions.Index().Where(entry => tried.ContainsKey(entry.Item.id)).ToList())
        {
            Application.Need<GameplaySystem>().GoTo(place);
            game.WaitFor(() => play.Play.Stage.IsShown, "the question");
            Pass(game, 1);
            game.Picture($"kind-played-{question.templateId}-{question.languageId}");
            var played = PiecesOf(play.Play.CurrentPlayableTemplate!);
            Assert.Equal(tried[question.id].Select(static piece => piece.name), played.Select(static piece => piece.name));
            Assert.All(tried[question.id].Zip(played), static pair => Assert.True(Vector2.Distance(pair.First.size, pair.Second.size) < 1, $"{pair.First} {pair.Second}"));
            tried.Remove(question.id);
        }
        Assert.Empty(tried);
    }

    /// <summary>Right answers must also count as right when their texts are so long that they take several lines.</summary>
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(1024, 768)]
    public void LongAnswersAreRight(int inWidth, int inHeight)
    {
        using var play = new PlaySession("en");
        var samples = Samples().FindAll(static sample => sample.Answer.ValueKind != JsonValueKind.Null && sample.Question.templateId != 39);
        play.Game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, $$"""{"Items":[{{string.Join(',', samples.Select(static sample => sample.Question.templateId).Distinct())}}]}""");
        foreach (var field in samples.SelectMany(static sample => sample.Question.Fields))
            (field.textA, field.textB, field.iconA, field.iconB) = (Lengthen(field.textA), Lengthen(field.textB), Math.Min(field.iconA, 1), Math.Min(field.iconB, 1));
        play.Game.Host.Resize(inWidth, inHeight);
        play.Open([.. samples.GroupBy(static sample => sample.Question.languageId, (language, group) => PlaySession.Exercise(language + 1, [.. group.Select(static sample => sample.Question)]))]);
        play.Models.chapterIconsHolder.Icons = [new IconModel(1) { sprite = play.Game.Host.Pictures.Get("tumbo") }];
        var gameplay = Application.Need<GameplaySystem>();
        var wrong = new List<string>();
        foreach (var (question, answer) in samples)
        {
            var exercise = play.Models.selectedChapter!.Exercises.First(exercise => exercise.questions.Contains(question));
            if (gameplay.CurrentExercise != exercise) gameplay.ExerciseSelected(exercise, 0);
            play.Game.Pass(0.1f);
            gameplay.GoTo(exercise.questions.IndexOf(question));
            play.Game.WaitFor(() => play.Play.Stage.IsShown, "the question");
            Assert.False(play.Play.Stage.IsBroken, Describe(question));
            Pass(play.Game, 1);
            Solve(play.Game, play.Play.Stage.Template!, question.Fields, JsonDocument.Parse(Lengthen(answer.GetRawText())).RootElement);
            play.Game.Picture($"long-{question.templateId}-{question.languageId}-{inWidth}");
            if (!play.Play.Stage.Template!.IsFinished() || !play.Play.Stage.Template.GetResult()) wrong.Add(Describe(question));
        }
        Assert.Equal([], wrong);

        static string Lengthen(string inText) => Word().Replace(inText, "$0$0$0$0$0");
    }

    // Words that pupils read, but not those in formulas and addresses.
    [System.Text.RegularExpressions.GeneratedRegex(@"(?<![\\/{.\p{L}])(?>\p{L}{2,})(?!://|[/}.]\p{L})")]
    private static partial System.Text.RegularExpressions.Regex Word();

    /// <summary>
    /// Pastes the special characters of the keyboard and the lines of a document into every text. Characters that can't be stored there are refused
    /// at once.
    /// </summary>
    [Fact]
    public void WhatIsWrittenAndPastedIsThereAgainWordByWord()
    {
        const string Typed = "a!b\"c#d$e%f&g'h(i)j*k+l,m-n.o/p:q;r<s=t>u?v@w[x\\y]z^a_b`c{d|e}f~g€h£i°j²k«l»m\r\n\r\n\tLina marche\r\nau bord\tde la rivière.\r\n";
        using var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box");
        var exercise = Chapter.Exercises[0];
        var form = Application.GetPanel<EditModePanel>()!.questionForm;
        foreach (var text in (EditedText[])[form.mainQuestion, form.subQuestion, form.successMessage]) Paste(game, text.Field, "");
        var first = (exercise.Questions[0].mainQuestion, exercise.Questions[0].subQuestion, exercise.Questions[0].successMessage);
        game.Tap("Situation");
        var view = Application.GetPanel<SituationView>()!;
        game.WaitFor(() => view.IsOpen, "the dialog");
        game.Pass(0.6f);
        foreach (var text in (InputDress[])[view.situationTitle, view.inputField]) Paste(game, text.Field, "");
        game.Tap("Save situation");
        game.WaitFor(() => !view.IsOpen, "the end of the dialog");
        game.Pass(0.6f);
        var situation = (exercise.Questions[0].situation!.title, exercise.Questions[0].situation!.text);

        var written = new Dictionary<int, string>();
        foreach (var sample in Samples().DistinctBy(static sample => sample.Question.templateId))
        {
            UseChapter(sample.Question, "");
            QuestionModel question = null!;
            Records.Create(new QuestionModel(Chapter.id, exercise.id, 100 + written.Count, sample.Question.templateId, sample.Question.languageId) { mainQuestion = sample.Question.mainQuestion }, stored => question = stored);
            game.WaitFor(() => question != null, "the question");
            QuestionFieldTests.Bind(game, question);
            Write(game, sample.Question, question);
            foreach (var text in Application.GetPanel<FieldsContainer>()!.Object.GetAll<EditedText>().ToList())
                Paste(game, text.Field, text.Object.GetUpwards<QuizFieldBase>() is WordsGenerator words ? Separators.Of(question.templateId, words.model.QFType) : "");
            Fields.EndEdit();
            Fields.ClearAllFields();
            game.WaitFor(static () => Application.GetSystem<SavingDesk>()!.Unsaved == 0, "the saves");
            // The response to the last change contains the download address of an exam paper.
            written[question.id] = Describe(question);
            HasSeen(game, question);
        }
        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.WaitFor(static () => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        WritingTests.GoIn(game);
        var found = Chapter.Exercises[0].Questions;
        found.ForEach(question => HasSeen(game, question));
        Assert.Equal(first, (found[0].mainQuestion, found[0].subQuestion, found[0].successMessage));
        Assert.Equal(situation, (found[0].situation!.title, found[0].situation!.text));
        Assert.Contains(Application.GetEditorModel()!.situationModels!, known => (known.title, known.text) == situation);
        Assert.All(found.FindAll(question => written.ContainsKey(question.id)), question => Assert.Equal(written[question.id], Describe(question)));

        // The tool must not take the form in which the back-end stores a question for a colleague's change. Otherwise it would ask the author
        // twice before deleting the question.
        static void HasSeen(GameSession inGame, QuestionModel inQuestion)
        {
            QuestionModel? stored = null;
            DataBaseManager.SendRequest(Records.SaveRequest(inQuestion, static () => []), reply => stored = Json.Read<QuestionModel>(reply), null, true);
            inGame.WaitFor(() => stored != null, "the question as it is stored");
            Assert.Empty(new KnownTexts(inQuestion).Learn(stored!));
        }

        static void Paste(GameSession inGame, InputField inField, string inRefused)
        {
            Tap(inGame, inField);
            inGame.Host.WriteClipboard(Typed);
            inGame.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.V, Mods = KeyMods.Control });
            inGame.Step();
            Assert.Contains(WordsIn(string.Concat(Typed.Where(sign => !inRefused.Contains(sign)))), WordsIn(inField.Value), StringComparison.Ordinal);
        }

        static string WordsIn(string inText) => string.Join(' ', inText.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
    }

    /// <summary>
    /// Gives a voice and a font to everything in a question of every kind that can have one, and then checks that pupils hear and see them.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void EveryVoiceThatIsOfferedIsHeardAndEveryFontSeen(bool inFromTheLast)
    {
        var spoken = new List<(QuestionModel question, List<int> clips, int fonts)>();
        using (var game = WritingTests.Open("Year 5", "English", "Picture games", "The picture box"))
        {
            foreach (var question in ExerciseApp.EveryKind())
            {
                foreach (var field in question.Fields) (field.iconA, field.iconB, field.textAVocal, field.textBVocal, field.audioData) = (Math.Min(field.iconA, 1), Math.Min(field.iconB, 1), 0, 0, "");
                QuestionFieldTests.Bind(game, question);
                List<VoiceButton> Offered() => [.. Application.GetPanel<FieldsContainer>()!.Object.GetAll<VoiceButton>().Where(static voice => voice.Get<Button>()!.Interactable)];
                var clips = new List<int>();
                // Each choice may change which other voices are offered.
                while (Offered().FindAll(static voice => voice.GetCurrentAudio == 0) is { Count: > 0 } silentOnes)
                {
                    clips.Add(9001 + clips.Count);
                    silentOnes[inFromTheLast ? ^1 : 0].SubmitAudio(new(clips[^1]));
                }
                var fonts = Application.GetPanel<FieldsContainer>()!.Object.GetAll<FontButton>().ToList();
                fonts.ForEach(static font => font.SubmitFont(FontTable.All[^1].name));
                game.Picture($"voices-{question.templateId}{(inFromTheLast ? "-last" : "")}");
                spoken.Add((question, clips, fonts.Count));
                Fields.ClearAllFields();
            }
        }

        using var app = new ExerciseApp();
        app.Models.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("tumbo") }];
        var heard = new HashSet<int>();
        app.Host.Log.OnEntry += entry =>
        {
            if (entry.Text.StartsWith("Getting audio clip: ", StringComparison.Ordinal)) heard.Add(int.Parse(entry.Text.Split(' ')[^1]));
        };
        var silent = new List<string>();
        foreach (var (question, clips, fonts) in spoken)
        {
            heard.Clear();
            var template = app.Open(question)!;
            if (template.Object.GetAll<Text>().Count(static text => text.Font == FontTable.All[^1].family) < fonts) silent.Add($"{template.Model.templateName}: a font");
            // Waits until the cards can be turned.
            if (template is MatchCardsTemplate) app.WaitFor(() => template.Area.Interactable);
            foreach (var button in template.Object.GetAll<Button>().Where(button => button.Object.Get<ImageZoomElement>() == null && app.Host.Keyboard.IsReachable(button)).ToList()) app.Tap(button);
            if (template is CorrectMistakeTemplate)
                foreach (var part in template.Object.GetAll<SelectablePhraseBlock>().Where(static phrase => phrase.Model!.isParent).ToList())
                {
                    template.RestartTemplate();
                    app.Tap(part);
                    template.NextPhase();
                }
            // Pupils hear these voices when the right answer is shown beside their own.
            heard.UnionWith(template.GetCorrectAudios());
            silent.AddRange(clips.Except(heard).Select(clip => $"{template.Model.templateName}: voice {clip - 9000} of {clips.Count}"));
        }
        Assert.True(silent.Count == 0, string.Join('\n', silent));
    }

    /// <summary>Returns the pieces with their sizes on the question's card. Their positions are left out, because many are random.</summary>
    static List<(string name, Vector2 size)> PiecesOf(TemplateBase inTemplate)
    {
        var card = inTemplate.Area.Rect;
        return [.. from piece in inTemplate.Object.GetAll<BlockBase>()
                   where piece.Object.ActiveInTree
                   let size = card.ToLocal(piece.Rect.ToWorld(piece.Rect.Max)) - card.ToLocal(piece.Rect.ToWorld(piece.Rect.Min))
                   orderby piece.GetType().Name, MathF.Round(size.X), size.Y
                   select (piece.GetType().Name, size)];
    }

    /// <summary>Replaces the pictures and clips of the sample by those of the chapter.</summary>
    static void UseChapter(QuestionModel inSample, string inDocuments)
    {
        if (inSample.languageId == 0) inSample.languageId = Chapter.language;
        var models = Application.GetEditorModel()!;
        var (icons, clips) = (models.chapterIconsHolder.Icons, models.audioModelHolder.AudioClips);
        foreach (var field in inSample.Fields)
        {
            field.iconA = field.iconA > 0 ? icons[field.iconA % icons.Count].id : -1;
            field.iconB = field.iconB > 0 ? icons[field.iconB % icons.Count].id : -1;
            field.textAVocal = field.textAVocal > 0 ? clips[field.textAVocal % clips.Count].id : 0;
            field.textBVocal = field.textBVocal > 0 ? clips[field.textBVocal % clips.Count].id : 0;
            (field.textA, field.textB) = (field.textA.Replace("{res}", inDocuments), field.textB.Replace("{res}", inDocuments));
            // New fields are created with this value.
            if (field.groupId.Length == 0) field.groupId = "0";
        }
    }

    static string Describe(QuestionModel inQuestion) => $"{inQuestion.templateId} {inQuestion.mainQuestion}\n" + string.Join('\n', inQuestion.Fields.Select(field =>
    {
        var parent = field.isChild ? inQuestion.Fields.FindIndex(other => other.id == field.parentId) : -1;
        // Words that were stored in an older form are read and written in the present one.
        var text = field.type switch
        {
            "fieldMaker" => WordsOf(WordGaps.ReadWords(field.textA, field.audioData, inQuestion.templateId is 15 or 49)),
            "WrongfieldMaker" => WordsOf(WordGaps.ReadDecoys(field)),
            _ => field.textA,
        };
        return $"{field.type} in {parent}: {text} | {field.textB} | {Math.Max(0, field.iconA)} {Math.Max(0, field.iconB)} {field.toggleA} {field.textAVocal} {field.textBVocal} {field.fontFamily} {field.Position} {field.groupId}";
    }));

    static string WordsOf(IEnumerable<WordModel> inWords) => string.Join(' ', inWords.Select(static word => $"{word.Type}:{word.TextValue}:{word.AudioId}"));

    static void Write(GameSession inGame, QuestionModel inSample, QuestionModel inQuestion)
    {
        var places = new Dictionary<int, QuizFieldModel>();
        foreach (var (place, sample) in inSample.Fields.Index())
        {
            if (place >= inQuestion.Fields.Count)
            {
                var add = sample.isChild ? EditorOf(places[sample.parentId]).Object.Find("Add inside")! : Application.GetPanel<FieldsContainer>()!.Object.Find("Add a field")!;
                // Shortly after another click, this one would count as a double click.
                inGame.Pass(0.5f);
                Tap(inGame, add.Get<Button>()!);
                inGame.WaitFor(() => inQuestion.Fields.Count > place, "the next field");
                inGame.Step();
            }
            var field = places[sample.id] = inQuestion.Fields[place];
            var editor = EditorOf(field);
            switch (editor)
            {
                case WordsGenerator: WriteWords(inGame, editor, inQuestion.templateId, sample); break;
                case BoardGenerator: WriteBoard(inGame, editor, LetterBoard.Read(sample.textA)); break;
                case ArrowsGenerator:
                    foreach (var step in sample.textA.Split('#')) Tap(inGame, Named<Button>(editor, ArrowBlock.TypeOf(step).ToString()!));
                    break;
                default: WriteParts(inGame, editor, sample); break;
            }
            // Authors set the position on a picture by dragging in the trial, so it is copied here.
            (field.xPos, field.yPos, field.groupId, field.additionalData) = (sample.xPos, sample.yPos, sample.groupId, sample.additionalData);
            if (sample.additionalData.Length > 0 || sample.Position != default) editor.UpdateDataBase();
        }
    }

    static QuizFieldBase EditorOf(QuizFieldModel inField) => Fields.AllFields.Find(editor => editor.model == inField)!;

    /// <summary>Returns the components of the field itself, without those of the fields inside it.</summary>
    static IEnumerable<T> Parts<T>(QuizFieldBase inEditor) where T : Component => inEditor.Object.GetAll<T>().Where(part => part.Object.GetUpwards<QuizFieldBase>() == inEditor);
    static T Named<T>(QuizFieldBase inEditor, string inName) where T : Component => Parts<T>(inEditor).First(part => part.Name == inName);

    static void Tap(GameSession inGame, Control inControl)
    {
        inControl.Object.GetUpwards<ScrollView>()?.Reveal(inControl.Rect);
        inGame.Tap(inControl);
    }

    static void Type(GameSession inGame, InputField inField, string inText)
    {
        Tap(inGame, inField);
        Type(inGame, inText);
    }

    /// <summary>Types the whole text in a single event, as input methods do.</summary>
    static void Type(GameSession inGame, string inText)
    {
        inGame.Host.Post(new InputEvent(InputKind.Text) { Text = inText });
        inGame.Step();
    }

    static void WriteParts(GameSession inGame, QuizFieldBase inEditor, QuizFieldModel inSample)
    {
        foreach (var text in Parts<EditedText>(inEditor).ToList())
            if ((text.Name == "Text B" ? inSample.textB : inSample.textA) is { Length: > 0 } value) Type(inGame, text.Field, value);
        foreach (var toggle in Parts<Toggle>(inEditor).ToList())
            if (toggle.IsOn != inSample.toggleA) Tap(inGame, toggle);
        // Sets pictures, voices and fonts as the dialogs for choosing them do.
        foreach (var (picture, icon) in Parts<PictureButton>(inEditor).Zip((int[])[inSample.iconA, inSample.iconB]).ToList())
            if (icon > 0) picture.SubmitIcon(Application.GetEditorModel()!.chapterIconsHolder.Icons.Find(model => model.id == icon)!);
        foreach (var voice in Parts<VoiceButton>(inEditor).ToList())
            if ((voice.Name == "Voice B" ? inSample.textBVocal : inSample.textAVocal) is > 0 and var clip) voice.SubmitAudio(new(clip));
        foreach (var font in Parts<FontButton>(inEditor).ToList())
            if (inSample.fontFamily.Length > 0) font.SubmitFont(inSample.fontFamily);
        if (Parts<ChoiceRow>(inEditor).FirstOrDefault() is { } column) Tap(inGame, column.Object.Find(inSample.textA)!.Get<Button>()!);
    }

    static void WriteWords(GameSession inGame, QuizFieldBase inEditor, int inTemplate, QuizFieldModel inSample)
    {
        var line = Parts<EditedText>(inEditor).First().Field;
        var isMain = inSample.type == "fieldMaker";
        List<WordModel> words = [.. isMain ? WordGaps.ReadWords(inSample.textA, inSample.audioData, inTemplate is 15 or 49) : WordGaps.ReadDecoys(inSample)];
        foreach (var word in words)
        {
            if (Parts<ChoiceRow>(inEditor).FirstOrDefault() is { } kind)
                Tap(inGame, kind.Object.GetAll<Button>().ElementAt(word.Type switch { WordType.Static => 0, WordType.Field => 1, _ => 2 }));
            if (word.Type == WordType.Line)
            {
                Tap(inGame, Named<Button>(inEditor, "Add"));
                continue;
            }
            Type(inGame, line, word.TextValue);
            inGame.Press(Key.Enter);
        }
        foreach (var (place, word) in words.Index())
            if (word.AudioId > 0) Parts<WordElement>(inEditor).ElementAt(place).Object.GetAll<VoiceButton>().Single().SubmitAudio(new(word.AudioId));
    }

    static void WriteBoard(GameSession inGame, QuizFieldBase inEditor, LetterBoard inBoard)
    {
        Type(inGame, Named<InputField>(inEditor, "Rows"), $"{inBoard.Rows}");
        Type(inGame, Named<InputField>(inEditor, "Columns"), $"{inBoard.Columns}");
        inGame.Press(Key.Enter);
        for (var row = 0; row < inBoard.Rows; row++)
        {
            Tap(inGame, Parts<InputField>(inEditor).Where(static letter => letter.Name == "Letter").ElementAt(row * inBoard.Columns));
            foreach (var cell in inBoard.Cells.Skip(row * inBoard.Columns).Take(inBoard.Columns)) Type(inGame, cell.Letter.Length > 0 ? cell.Letter : " ");
        }
        Tap(inGame, Named<Button>(inEditor, "Mark word starts"));
        foreach (var (place, _) in inBoard.Cells.Index().Where(static cell => cell.Item.Number > 0).OrderBy(static cell => cell.Item.Number).ToList())
            Tap(inGame, Parts<Button>(inEditor).Where(static button => button.Name == "Word start").ElementAt(place));
    }

    /// <summary>Lets game time pass in large steps, because no response from the back-end is needed.</summary>
    static void Pass(GameSession inGame, float inSeconds)
    {
        for (var left = inSeconds; left > 0; left -= 0.1f) inGame.Host.Step(0.1f);
    }

    /// <summary>Gives the answer with the pointer and the keyboard.</summary>
    static void Solve(GameSession inGame, TemplateBase inTemplate, List<QuizFieldModel> inFields, JsonElement inAnswer)
    {
        if (inAnswer.ValueKind == JsonValueKind.Null || inTemplate is StoryTemplate) return;
        IEnumerable<T> All<T>() where T : Component => inTemplate.Object.GetAll<T>().ToList();
        var parts = inAnswer.ValueKind == JsonValueKind.Array ? inAnswer.EnumerateArray().ToList() : [inAnswer];
        QuizFieldModel Field(JsonElement inPlace) => inFields[inPlace.GetInt32()];
        void Drag(Component inPiece, Component inPlace)
        {
            inGame.Carry(inPiece, inPlace);
            Pass(inGame, 0.4f);
        }

        switch (inTemplate)
        {
            case SortingPhrasesTemplate:
                foreach (var (place, part) in parts.Index())
                {
                    var phrase = All<PhraseBlock>().Single(block => block.Model == Field(part));
                    while (phrase.Object.SiblingIndex > place)
                    {
                        phrase.Item.Focus();
                        inGame.Press(Key.Up);
                        Pass(inGame, 0.4f);
                    }
                }
                break;
            case var _ when All<JoinableBlock>().Any():
                foreach (var pair in parts)
                    Drag(All<JoinableBlock>().Single(piece => piece.Type == ConnectType.Origin && piece.Model == Field(pair[0])), All<JoinableBlock>().Single(piece => piece.Type == ConnectType.Target && piece.Model == Field(pair[1])));
                break;
            case MatchCardsTemplate:
                inGame.WaitFor(() => inTemplate.Area.Interactable, "the cards to be turned");
                foreach (var pair in parts)
                    foreach (var (side, type) in (ValueTuple<int, CardType>[])[(0, CardType.Origin), (1, CardType.Target)])
                    {
                        inGame.Tap(All<SelectableCardBlock>().Single(card => card.cardType == type && card.Model == Field(pair[side])));
                        Pass(inGame, 0.5f);
                    }
                break;
            case SelectByColumnOneTemplate:
                foreach (var pair in parts) Drag(All<ColSelect1ImageBlock>().Single(piece => piece.Model == Field(pair[0])), All<TableColumn>().Single(column => column.type == (pair[1].GetInt32() == 1 ? ColumnType.RightColumn : ColumnType.LeftColumn)));
                break;
            case FillInTablesTemplate:
                foreach (var pair in parts)
                    Drag(All<DragOption>().Single(piece => piece.Model == Field(pair[0])), All<ColumnBlock>().Single(column => column.Model == Field(pair[1])).Object.GetAll<CaseBlock>().First(static cell => !cell.IsGiven && !cell.IsConnected));
                break;
            case DragMultipleImageTemplate:
                foreach (var pair in parts) Drag(All<DraggableOption>().Single(piece => piece.Model == Field(pair[0])).Card, All<SlotDropBlock>().Single(slot => slot.Model == Field(pair[1])));
                break;
            case CompleteFieldsTemplate:
                foreach (var pair in parts) Drag(All<DraggableBlock>().Single(label => label.Content == Field(pair[0]).textA), All<FixedBlock>().Single(slot => slot.CorrectSentence == Field(pair[1]).textA));
                break;
            case DirectionArrowsTemplate:
                foreach (var part in parts) inGame.Tap(All<ArrowButton>().Single(button => button.Type == ArrowBlock.TypeOf(part.GetString()!)));
                break;
            case PhraseTemplate phrase:
                foreach (var part in parts) Drag(All<WordBlock>().First(word => word.Content == part.GetString() && !word.IsPlaced), phrase.phraseLayout);
                break;
            case DisassembleSentenceTemplate sentence:
                // At the end of a row, no separator is needed.
                var words = All<StaticSentenceBlock>().Select(static word => word.Rect.Position.Y).ToList();
                foreach (var part in parts.Select(static part => part.GetInt32()).Where(part => MathF.Abs(words[part] - words[part + 1]) < 1))
                    Drag(sentence.options.Object.GetAll<DraggableSeparatorBlock>().First(), All<SlotSeparatorBlock>().ElementAt(part));
                break;
            case GapTemplate:
                foreach (var part in parts) Drag(All<DraggableParagraphBlock>().First(word => word.Content == part.GetString() && word.Object.GetUpwards<SlotParagraphBlock>() == null), All<SlotParagraphBlock>().First(static gap => !gap.IsConnected));
                break;
            case DragLetterFormWordTemplate:
                foreach (var (wheel, letter) in All<LetterSlot>().Zip(Letters.Of(inAnswer.GetString()!)))
                {
                    wheel.draggableHolder.Focus();
                    foreach (var _ in wheel.draggableHolder.Letters) inGame.Press(Key.Up);
                    while (wheel.draggableHolder.Letter!.Value != letter) inGame.Press(Key.Down);
                }
                break;
            case CorrectMistakeTemplate:
                inGame.Tap(All<SelectablePhraseBlock>().Single(phrase => phrase.Model == Field(parts[0])));
                inTemplate.NextPhase();
                Pass(inGame, 1);
                inGame.Tap(All<SelectablePhraseBlock>().Single(phrase => phrase.Model == Field(parts[1])));
                break;
            case ViewPDFTemplate paper:
                inGame.WaitFor(() => paper.pdfViewer.State == DocumentState.Open, "the paper");
                paper.ShowCorrectAnswer();
                break;
            case SelectWordsTemplate:
                foreach (var part in parts) inGame.Tap(All<SelectableWordBlock>().Single(word => word.Content == part.GetString()));
                break;
            case var _ when All<PlaceBlock>().Any():
                // The answer lists the pieces in the order of their places, or pairs of a piece and its place.
                foreach (var (place, part) in parts.Index())
                {
                    var isPair = part.ValueKind == JsonValueKind.Array;
                    var target = isPair ? All<PlaceBlock>().Single(other => other.Model == Field(part[1])) : All<PlaceBlock>().OrderBy(other => inFields.IndexOf(other.Model!)).ElementAt(place);
                    Drag(All<CarriedBlock>().Single(piece => piece.Model == Field(isPair ? part[0] : part)), target);
                }
                break;
            default:
                if (All<TypedAnswer>().Where(static answer => !answer.IsGiven).ToList() is not { Count: > 0 } typed)
                {
                    foreach (var part in parts)
                        inGame.Tap(All<SelectableBlock>().SingleOrDefault(option => option.Model == Field(part))
                            ?? throw new InvalidOperationException($"{inTemplate.GetType().Name} has nothing to tap for {part}: Solve has to say how pupils answer it"));
                    break;
                }
                // The steps that lead to a result may contain anything.
                if (inTemplate is MathApproachTemplate)
                {
                    typed[0].Value = "36 : 3";
                    typed.RemoveAt(0);
                }
                foreach (var (answer, part) in typed.Zip(parts))
                {
                    answer.Field.Focus();
                    Type(inGame, part.GetString()!);
                }
                break;
        }
    }
}

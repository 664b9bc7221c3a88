using System.Numerics;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Fields;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Play.Hud;
using Norvel.Play.Zoom;
using Norvel.PopUps;
using Norvel.Presentation;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Whole question cards, for every exercise kind: everything on them can be read and heard.</summary>
public sealed class CardTests : IDisposable
{
    const int Voice = 210;
    const string French = "Après la récréation, les élèves de la classe de madame Lefèvre découvrent, au fond de la cour, une étrange boîte en bois ; ";
    const string Arabic = "بَعْدَ الاسْتِراحَةِ، اكْتَشَفَ تَلاميذُ قِسْمِ السَّيِّدَةِ سَلْمى في آخِرِ السّاحَةِ صُنْدوقًا خَشَبِيًّا عَجيبًا؛ ";

    ExerciseApp app = null!;
    QuestionCard card = null!;
    QuestionStage stage = null!;

    void Start(int inLanguage = 10, int inWidth = 1280, int inHeight = 720)
    {
        app = new ExerciseApp(inWidth, inHeight, inMore: plan => plan.Panel(scene =>
        {
            var panel = PlayableExercisePanel.Build(scene);
            card = panel.card;
            return panel;
        }, inOpens: true));
        Application.GetDataModel()!.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("scene-valley") }];
        Application.GetDataModel()!.audioModelHolder.AudioClips = [new AudioModel { id = Voice, audioClip = AudioTests.Clip("voice", 3) }];
        if (Application.Need<MLSystem>().CurrentLanguage!.language != inLanguage) Application.Need<MLSystem>().ChangeLanguage(inLanguage);
        stage = new QuestionStage(() => card);
    }

    public void Dispose() => app.Dispose();

    static IEnumerable<QuestionModel> EveryKind()
    {
        foreach (var question in ExerciseApp.EveryKind())
        {
            foreach (var field in question.Fields) (field.iconA, field.iconB) = (Math.Min(field.iconA, 1), Math.Min(field.iconB, 1));
            yield return question;
        }
    }

    void Show(QuestionModel inQuestion)
    {
        stage.Show(inQuestion, AppSection.Player);
        app.Pass(1);
    }

    [Theory]
    [InlineData(14, 1280, 720)]
    [InlineData(14, 1024, 768)]
    [InlineData(1, 1280, 720)]
    [InlineData(1, 1024, 768)]
    public void ALongQuestionWithLongTextsCanBeReadToItsEndAlsoOnceItIsSolved(int inLanguage, int inWidth, int inHeight)
    {
        Start(inLanguage, inWidth, inHeight);
        var line = inLanguage == 1 ? Arabic : French;
        var text = string.Concat(Enumerable.Repeat(line, 3));
        var faults = new List<string>();
        foreach (var question in EveryKind())
        {
            (question.mainQuestion, question.subQuestion) = (text[..250], text[..80]);
            foreach (var field in question.Fields) Lengthen(field, question.templateId, line);
            Show(question);
            if (question.templateId == 70)
            {
                Check("cover");
                app.Tap("Read");
                app.Pass(0.5f);
            }
            Check("open");
            stage.ShowAnswer();
            app.Pass(1);
            Check("solved");
            Show(question);
            faults.AddRange(card.Object.GetAll<ScrollView>().Where(static view => view is { Vertical: true, VerticalPosition: < 0.99f }).Select(view => $"{question.templateId}: {view.Name} doesn't begin at its top"));

            void Check(string inState)
            {
                var name = $"{question.templateId}-{inLanguage}-{inWidth}-{inState}";
                app.Picture("card-" + name);
                RoomTests.AssertRoom(stage.Template!);
                faults.AddRange(Unreadable().Concat(OutOfReach()).Select(fault => $"{name}: {fault}"));
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    static void Lengthen(QuizFieldModel inField, int inTemplate, string inLine)
    {
        if (inField.QFType == QuizFieldsType.Paragraph || inTemplate == 20 && inField.index == 0) inField.textA = string.Join('\n', Enumerable.Repeat(inLine[..90], 60));
        if (inTemplate is 30 or 31 or 130 && inField.QFType == QuizFieldsType.WordsGenerator) inField.textA = string.Concat(Enumerable.Range(0, 60).Select(i => i % 6 == 5 ? $"{inLine[..20]}@_" : $"{inLine[..50]}&_"));
    }

    static bool Scrolls(Component inThing) => inThing.Object.GetUpwards<ScrollView>() is { Enabled: true };

    IEnumerable<string> Unreadable()
    {
        foreach (var text in card.Object.GetAll<Text>().Where(static text => text.Value.Length > 0))
        {
            var (size, start) = (text.Layout.Size * text.Rect.WorldScale.X, text.Value[..Math.Min(20, text.Value.Length)]);
            if (size < 25.5f) yield return $"{size:0.0} for \"{start}\"";
            // Vowel marks may reach beyond the line.
            if (text.Layout.Height > text.Rect.Height + 12) yield return $"\"{start}\" is cut";
            if (text.Object.GetUpwards<PieceFlow>() is { Scrolls: true, Name: "Paragraph" } rows && rows.Rect.Height < 4 * rows.Scale * rows.rowHeight) yield return $"\"{start}\" and hardly more is seen at once";
            if (!Scrolls(text) && !(card.Rect.Contains(text.Rect.ToWorld(text.Rect.Min)) && card.Rect.Contains(text.Rect.ToWorld(text.Rect.Max)))) yield return $"\"{start}\" lies outside";
        }
    }

    /// <summary>
    /// Checks that the mouse wheel scrolls everything that can be scrolled to its end. On a locked card, where no piece can be dragged, dragging
    /// the text and pressing the scroll bar must scroll it back. Returns the faults.
    /// </summary>
    IEnumerable<string> OutOfReach()
    {
        foreach (var view in card.Object.GetAll<ScrollView>().Where(static view => view is { Enabled: true, VerticalBar.Object.Active: true }).ToList())
        {
            var (middle, pixels) = (ExerciseApp.Middle(view), ExerciseApp.Middle(view) * app.Host.Display.PixelsPerUnit);
            for (var i = 0; i < 200; i++) app.Host.Post(new InputEvent(InputKind.Wheel) { X = pixels.X, Y = app.Host.Display.PixelSize.Height - pixels.Y, WheelY = -1 });
            app.Pass(0.1f);
            if (view.VerticalPosition > 0.01f) yield return $"the wheel leaves {view.Name} at {view.VerticalPosition}";
            if (!card.exerciseLock.Object.Active) continue;
            app.Hold(middle, middle - new Vector2(0, 120));
            app.Drop();
            if (view.VerticalPosition < 0.001f) yield return $"the finger doesn't move {view.Name}";
            app.Tap(view.VerticalBar!.Rect.ToWorld(view.VerticalBar.Rect.Max - new Vector2(4)));
            if (view.VerticalPosition < 0.99f) yield return $"the bar doesn't move {view.Name}";
        }
    }

    /// <summary>
    /// The positions of the fields that the next test leaves out, by exercise kind: fields that can't be played without their text, and fields
    /// that appear only when pupils compare their answer.
    /// </summary>
    static readonly Dictionary<int, int[]> silent = new()
    {
        [20] = [4, 5], [26] = [2, 3], [57] = [2, 3, 4], [110] = [0, 1, 2, 3, 4, 5], [128] = [0], [132] = [0], [147] = [2, 3, 4], [153] = [3, 4],
    };

    static readonly QuizFieldsType[] withTwoVoices = [QuizFieldsType.TextText, QuizFieldsType.ImageABTextAB];

    static bool MaySpeak(QuizFieldModel inField, bool inIsFirst) => withTwoVoices.Contains(inField.QFType) || inIsFirst && inField.QFType is
        QuizFieldsType.Text or QuizFieldsType.ImageText or QuizFieldsType.ToggleText or QuizFieldsType.Paragraph or QuizFieldsType.ParentText or QuizFieldsType.ParentImage or QuizFieldsType.ChildToggleText;

    [Fact]
    public void FieldsWithOnlyAVoiceHaveAButtonThatSpeaks()
    {
        Start();
        var faults = new List<string>();
        foreach (var (kind, count) in ExerciseApp.EveryKind().Select(static question => (question.templateId, question.Fields.Count)))
            foreach (var (place, isFirst) in Enumerable.Range(0, count).Except(silent.GetValueOrDefault(kind, [])).SelectMany(static place => new[] { (place, true), (place, false) }))
            {
                var question = EveryKind().First(question => question.templateId == kind);
                // In kind 143 pupils choose between sounds, so every field needs one.
                foreach (var other in question.Fields) (other.textAVocal, other.textBVocal, other.audioData) = (kind == 143 ? Voice : 0, 0, "");
                var field = question.Fields[place];
                if (!MaySpeak(field, isFirst)) continue;
                // Authors can't give these fields a voice, and a stored one is never played.
                var isSilent = FieldHeading.Of(TemplatesSystem.KindOf(question).templateName, place, field.isChild).IsSilent;
                // In kinds 7 and 153 the voice belongs to a picture, which stays.
                if (isSilent) (field.textAVocal, field.textBVocal) = (Voice, Voice);
                else if (isFirst) (field.textA, field.iconA, field.textAVocal) = ("", kind is 7 or 153 ? 1 : -1, Voice);
                else (field.textB, field.iconB, field.textBVocal) = ("", -1, Voice);
                Show(question);
                if (kind == 70) app.Tap("Read");
                // Waits until the cards can be turned.
                if (kind == 131) app.Pass(4);
                if (stage.IsBroken || Buttons().Any(Speaks) == isSilent) faults.Add($"{kind}, field {place}, {(isFirst ? "first" : "second")} side");
                app.Picture($"spoken-{kind}-{place}-{isFirst}");
                AudioSystem.StopAllAudio();
            }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        List<Button> Buttons() => [.. stage.Template!.Object.GetAll<Button>().Where(static button => !button.IsWayOut && button.Object.Get<ImageZoomElement>() == null).Where(app.Host.Keyboard.IsReachable)];

        bool Speaks(Button inButton)
        {
            app.Tap(inButton);
            return AudioSystem.IsSpeaking || stage.Template!.Object.GetAll<StoryPlayer>().Any(static player => player.IsPlaying);
        }
    }

    /// <summary>Except for pages and for questions that pupils only read, no question may count as answered before the pupil has done anything.</summary>
    [Fact]
    public void NoQuestionIsAnsweredFromTheStart()
    {
        Start();
        var faults = new List<int>();
        foreach (var question in EveryKind())
        {
            Show(question);
            var (template, kind) = (stage.Template!, TemplatesSystem.KindOf(question));
            if (template.IsFinished() && template.GetResult() && !kind.IsPage && !kind.isRightOnceRead) faults.Add(question.templateId);
        }
        Assert.Empty(faults);
    }

    /// <summary>Whatever authors leave out, either they are told that it is missing, or the rest is a question that can be finished.</summary>
    [Fact]
    public void MissingPartsDoNotBreakAQuestion()
    {
        Start();
        var faults = new List<string>();
        foreach (var (kind, count) in ExerciseApp.EveryKind().Select(static question => (question.templateId, question.Fields.Count)))
            foreach (var (place, part) in Enumerable.Range(0, count).SelectMany(static place => new[] { (place, "text"), (place, "picture"), (place, "second"), (place, "all") }))
            {
                var question = EveryKind().First(question => question.templateId == kind);
                var field = question.Fields[place];
                var before = (field.textA, field.iconA, field.textB, field.iconB);
                if (part is "text" or "all") field.textA = "";
                if (part is "picture" or "all") field.iconA = -1;
                if (part is "second" or "all") (field.textB, field.iconB) = ("", -1);
                if (before == (field.textA, field.iconA, field.textB, field.iconB)) continue;
                Show(question);
                if (stage.IsBroken) continue;
                try
                {
                    RoomTests.AssertRoom(stage.Template!);
                    stage.ShowAnswer();
                    app.Pass(1);
                    RoomTests.AssertRoom(stage.Template!);
                    // Showing the answer doesn't finish every question: right choices are marked, not selected, and kind 26 needs the pupil's words.
                    if (kind == 26 || stage.Template!.Object.GetAll<SelectableBlock>().Any()) continue;
                    Assert.True(stage.Template.IsFinished(), "can't be finished");
                    if (kind is not (39 or 70)) Assert.True(stage.Template.GetResult(), "its own answer is wrong");
                }
                catch (Xunit.Sdk.XunitException error) { faults.Add($"{kind}, field {place} without {part}: {error.Message}"); }
            }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Fact]
    public void AVoiceEndsTogetherWithItsPieceOrQuestion()
    {
        Start();
        var question = ExerciseApp.Question(31, 10, "fieldMaker|The cat&sits@on the&mat@");
        (question.mainQuestionVocalId, question.Fields[0].audioData) = (Voice, $"0&{Voice}@0&0@");
        Show(question);
        DraggableParagraphBlock Word(string inText) => stage.Template!.Object.GetAll<DraggableParagraphBlock>().First(word => word.Content == inText);
        var gaps = stage.Template!.Object.GetAll<SlotParagraphBlock>().ToList();
        // A word without a voice doesn't interrupt the voice of the question.
        app.Tap(card.questionHeader.mainQuestionAudioBtn);
        app.Drag(Word("mat"), ExerciseApp.Middle(gaps[1]));
        Assert.True(AudioSystem.IsSpeaking);
        AudioSystem.StopAudio();
        app.Hold(Word("sits"), ExerciseApp.Middle(gaps[0]));
        Assert.True(AudioSystem.IsSpeaking);
        app.Drop();
        Assert.False(AudioSystem.IsSpeaking);
        // A word that is moved with the keyboard is spoken to its end.
        Word("sits").Get<DragBlock>()!.Focus();
        app.Press(Key.Enter);
        app.Pass(0.6f);
        Assert.True(AudioSystem.IsSpeaking);
        // Once the answer is checked, neither the question nor its pieces go on speaking.
        question.isAutoPlay = true;
        stage.Template.ReadAloud();
        stage.Verify(isTimer: true);
        app.Pass(4);
        Assert.False(AudioSystem.IsSpeaking);
    }

    [Fact]
    public void ATapInTheMiddleOfAShortPieceChoosesIt()
    {
        Start();
        var question = EveryKind().First(static question => question.templateId == 110);
        (question.Fields[0].textA, question.Fields[0].textAVocal) = ("is.", Voice);
        Show(question);
        var piece = stage.Template!.Object.GetAll<SelectablePhraseBlock>().First();
        app.Tap(piece);
        Assert.True(piece.IsSelected);
    }

    /// <summary>The sample questions are English, so every Arabic text on the card comes from the program.</summary>
    [Fact]
    public void WhatTheProgramSaysInAnArabicExerciseHasItsVowelMarks()
    {
        Start(1);
        var bare = new HashSet<string>();
        foreach (var question in EveryKind())
        {
            Show(question);
            if (question.templateId == 128) PlayMessages.Show("PlayNotFinished");
            app.Pass(1);
            Listen();
        }
        // Messages that may appear over any question.
        var trouble = InternetLostPanel.Build(app.Card.AddChild("Trouble").Inside());
        trouble.Initialize(null, null);
        foreach (var (title, text) in new[] { ("ConnectionLostTitle", "ConnectionLostText"), ("DeviceFullTitle", "DeviceFullText"), ("ServerBusyTitle", "ServerBusyText"), ("SomethingWrongTitle", "DownloadFailedText") })
        {
            trouble.OpenPopup(title, text, true);
            app.Pass(1);
            Assert.Contains(trouble.Object.GetAll<Text>(), static said => ArabicText.HasArabic(said.Value));
            Listen();
        }
        Application.Need<PlayerPopUpsSystem>().QuickError(PlayLanguage.Text("TapOnceMore"));
        app.Pass(1);
        Listen();
        Assert.Empty(bare);

        void Listen() =>
            bare.UnionWith(app.Host.Scenes.Additive.Append(app.Host.Scenes.Active).SelectMany(static scene => scene.GetAll<Text>()).Select(static text => text.Value).Where(static text => ArabicText.HasArabic(text) && !ArabicText.HasMarks(text)));
    }

    [Fact]
    public void ACorrectedPhraseLosesItsOldVoice()
    {
        Start();
        var question = EveryKind().First(static question => question.templateId == 110);
        foreach (var field in question.Fields) field.textAVocal = field.isParent ? Voice : 0;
        Show(question);
        var phrase = stage.Template!.Object.GetAll<SelectablePhraseBlock>().First(static phrase => phrase.IsToggle);
        app.Tap(phrase);
        stage.Template.NextPhase();
        app.Pass(1);
        Assert.True(phrase.audioBtn!.Object.Active);
        var correction = stage.Template.Object.GetAll<SelectablePhraseBlock>().First(static phrase => phrase.Model!.isChild);
        app.Tap(correction);
        Assert.Equal((correction.GetCurrentText(), false), (phrase.GetCurrentText(), phrase.audioBtn.Object.Active));
        stage.Template.RestartTemplate();
        Assert.True(phrase.audioBtn.Object.Active);
    }

    [Fact]
    public void ButtonsThatInviteATapReactOnASolvedCard()
    {
        Start();
        app.Host.Assets.AddScene(nameof(AddressableScenesList.ImagesZoom), static scene => ScenePlan.Additive(scene, [ImageZoomPanel.Build]));
        var (faults, found) = (new List<string>(), 0);
        foreach (var question in EveryKind())
        {
            // Some pieces show their loudspeaker only where it replaces a text.
            foreach (var field in question.Fields) (field.textAVocal, field.textBVocal, field.textB, field.iconB) = (Voice, Voice, question.templateId == 131 ? "" : field.textB, question.templateId == 131 ? -1 : field.iconB);
            foreach (var field in question.Fields) field.audioData = Regex.Replace(field.audioData ?? "", "[1-9][0-9]*", $"{Voice}");
            question.mainQuestionVocalId = Voice;
            ImageZoomElement.Animate = true;
            Show(question);
            if (stage.IsBroken) continue;
            stage.ShowAnswer();
            app.Pass(1);
            card.Lock();
            var signs = (Picture?[])[app.Host.Pictures.Glyph("sound", Look.Lagoon), app.Host.Pictures.Glyph("sound", Look.Paper), app.Host.Pictures.Glyph("zoom", Look.Ink)];
            var calling = stage.Template!.Object.GetAll<Image>().Where(image => signs.Contains(image.Picture) && !SlotFinder.IsHidden(image.Rect)).Select(static image => (image.Name, ExerciseApp.Middle(image))).ToList();
            if (question.templateId == 4) calling.AddRange(stage.Template.Object.GetAll<SelectableDragZone>().Select(static zone => ("Zone", ExerciseApp.Middle(zone))));
            foreach (var (name, place) in calling)
            {
                found++;
                ImageZoomElement.Animate = true;
                AudioSystem.StopAllAudio();
                app.Tap(place);
                if (!AudioSystem.IsSpeaking && ImageZoomElement.Animate) faults.Add($"{question.templateId}: {name} at {place}");
                app.Pass(0.5f);
                ImageZoomPanel.Close();
                app.Pass(0.5f);
            }
            AudioSystem.StopAllAudio();
        }
        Assert.True(faults.Count == 0 && found > 50, $"{found} found\n" + string.Join('\n', faults));
    }

    [Theory]
    [InlineData(1, "textCheckBox|A|right", "textCheckBox|B")]
    [InlineData(102, "textImage|A", "textCheckBox|B|right", "textCheckBox|C")]
    [InlineData(121, "checkBox|", "text|1", "text|2")]
    public void ALockedCardCanStillBeHeardButNotWhileTheHandShowsHow(int inTemplate, params string[] inFields)
    {
        Start();
        var question = ExerciseApp.Question(inTemplate, 10, inFields);
        question.mainQuestionVocalId = Voice;
        foreach (var field in question.Fields) field.textAVocal = Voice;
        Show(question);
        stage.ShowAnswer();
        app.Pass(1);
        var questionVoice = card.questionHeader.mainQuestionAudioBtn;
        var others = stage.Template!.Object.GetAll<Button>().Where(static button => button.Name is "Voice" or "Face").ToList();
        Assert.NotEmpty(others);
        foreach (var (isTight, speaks) in new[] { (false, true), (true, false) })
        {
            card.LockForTutorial(isTight);
            if (!isTight) card.Lock();
            foreach (var voice in others.Append(questionVoice))
            {
                app.Tap(voice);
                Assert.Equal(speaks, AudioSystem.IsSpeaking);
                AudioSystem.StopAudio();
            }
        }
        Assert.True(inTemplate != 121 || stage.Template.GetResult());
    }
}

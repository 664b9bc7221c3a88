using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Fields;
using Norvel.Editor.Pickers;
using Norvel.Engine;
using Norvel.Presentation;

namespace Norvel.Tests;

public class PickerTests
{
    static QuestionModel Question => Application.GetSystem<Norvel.Editor.Chapter.EditModeSystem>()!.SelectedQuestion!;

    static List<string> Saves(GameSession inGame, string inPath) => inGame.Server.Requests().FindAll(request => request.StartsWith("PUT " + inPath, StringComparison.Ordinal));

    static RecyclableIconItem Icon(GameSession inGame, string inName)
    {
        RecyclableIconItem? Find() => inGame.Host.Scenes.Active.GetAll<RecyclableIconItem>().FirstOrDefault(item => item.Object.ActiveInTree && item.IconModel?.name == inName);
        inGame.WaitFor(() => Find() != null, "the picture " + inName);
        return Find()!;
    }

    static GameSession AtQuestion() => WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");

    [Fact]
    public void APictureIsFoundSeenLargeAndTaken()
    {
        using var game = AtQuestion();
        game.Tap("Success picture");
        var cat = Icon(game, "cat");
        game.Tap(cat);
        game.Tap(cat);
        game.WaitFor(() => game.Find("Hide picture") != null, "the large picture");
        game.Pass(0.5f);
        game.Picture("picker-large");
        game.Press(Key.Escape);
        game.Tap("Edit");
        game.Tap("New name");
        // A picture without a name could not be found any more.
        game.Press(Key.A, KeyMods.Control);
        game.Press(Key.Backspace);
        game.Press(Key.Enter);
        game.Pass(0.5f);
        game.Picture("picker-nameless");
        Assert.True(Application.GetPanel<IconPreview>()!.IsOpen);
        game.Type("cats");
        game.Press(Key.Enter);
        Icon(game, "cats");
        game.Tap("Choose");
        game.WaitFor(() => Question.successIconId == cat.IconModel.id, "the choice");
        WritingTests.WaitUntilSaved(game);
        game.Picture("picker-taken");

        // The picture in use comes first, whichever page contains it.
        game.Tap("Success picture");
        Icon(game, "dog");
        game.Tap("Next page");
        game.Tap(Icon(game, "penguin"));
        game.Tap("Choose");
        game.Pass(1);
        game.Tap("Success picture");
        var held = Icon(game, "penguin");
        game.WaitFor(() => game.Sees("In use now") && game.Sees("dog"), "the first page");
        Look(game, "picker-held");
        Assert.Equal((false, 0), (held.Get<Button>()!.Interactable, held.Object.SiblingIndex));
        game.Tap("Next page");
        game.WaitFor(() => game.Sees("2 / "), "the second page");
        game.Tap("No picture");
        game.WaitFor(() => Question.successIconId == 0, "no picture");
        WritingTests.WaitUntilSaved(game);
        Assert.Contains("successIconId=0", Saves(game, $"/v2/questions/{Question.id}")[^1], StringComparison.Ordinal);

        // The author chooses the removed picture again. Its name can be typed at once, and a single tap chooses the picture without enlarging it.
        game.Tap("Success picture");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the search line");
        game.Type("penguin");
        game.Press(Key.Enter);
        game.Tap(Icon(game, "penguin"));
        game.Pass(0.5f);
        Assert.Null(game.Find("Hide picture"));
    }

    [Fact]
    public void AFieldLacksAPictureUntilOneIsTaken()
    {
        using var game = AtQuestion();
        var question = QuestionFieldTests.New(game, 50);
        QuestionFieldTests.Bind(game, question);
        var field = game.Host.Scenes.Active.GetAll<ImageField>().First();
        Assert.False(field.IsComplete);
        game.Tap(field.Object.GetAll<PictureButton>().First());
        game.Tap(Icon(game, "dog"));
        game.Tap("Choose");
        game.WaitFor(() => field.IsComplete, "the picture");
        Look(game, "picker-field");
        game.Tap("Change picture");
        game.Tap("No picture");
        game.WaitFor(() => !field.IsComplete, "no picture");
        WritingTests.WaitUntilSaved(game);
        Assert.Contains("iconA=-1", Saves(game, $"/v2/fields/{field.model.id}")[^1], StringComparison.Ordinal);
        // Fields that pupils sort into two columns need a picture, too. Otherwise their cards would be empty.
        question = QuestionFieldTests.New(game, 124);
        QuestionFieldTests.Bind(game, question);
        Assert.All(game.Host.Scenes.Active.GetAll<ExclusiveFieldTabC1>(), static card => Assert.False(card.IsComplete));
        // A picture also needs its column, which the author has to choose.
        Assert.Equal([-1, -1], game.Host.Scenes.Active.GetAll<ChoiceRow>().Select(static row => row.Chosen));
    }

    /// <summary>When the picture library can't show anything, it says why and how to go on. Responses that arrive too late change nothing.</summary>
    [Fact]
    public void ALibraryThatIsEmptySlowOrAwaySaysSo()
    {
        using var game = AtQuestion();
        game.Tap("Success picture");
        Icon(game, "cat");
        game.Tap("Search");
        game.Type("دَرّاجَة");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("No picture has this name"), "the word about it");
        game.Pass(0.5f);
        game.Picture("picker-nothing");
        game.Tap("Animals");
        Icon(game, "cow");
        game.Tap("Search");
        game.Type("cow&");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("No picture has this name"), "the sign to be looked for too");

        game.Server.Fault("/v2/iconCategories/**", inStatus: 500);
        game.Tap("Plants");
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Picture("picker-failed");
        game.Tap("Note button");
        Icon(game, "rose");

        game.Server.Fault("/v2/iconCategories/3/icons", "pass", inDelayMs: 60000);
        game.Tap("Others");
        game.WaitFor(() => game.Sees("One moment"), "the wait");
        game.Pass(0.3f);
        game.Picture("picker-waiting");
        game.Tap("Animals");
        Icon(game, "cat");
        game.Server.EndFaults();
        game.Pass(1);
        Icon(game, "cat");

        game.Server.Stop();
        game.Tap("Plants");
        game.WaitFor(() => game.Sees("Waiting for the connection"), "the loss", 60);
        game.Tap("Close");
        game.Pass(1);
        game.Server.Start();
        game.Tap("Success picture");
        Icon(game, "cat");
    }

    sealed class ChapterPicture : IIconReceiver
    {
        public int GetCurrentIcon => Application.GetEditorModel()!.selectedChapter!.iconId;
        public IconModel? Icon { get; private set; }
        public void SubmitIcon(IconModel inIcon) => Icon = inIcon;
    }

    [Fact]
    public void AChaptersPictureIsSavedOnce()
    {
        using var game = AtQuestion();
        var (receiver, chapter) = (new ChapterPicture(), Application.GetEditorModel()!.selectedChapter!);
        void Open() => Application.GetSystem<SelectIconDialogSystem>()!.OpenLevelIconsDialog(receiver, chapter.iconId);
        Open();
        game.Tap(Icon(game, "abacus"));
        game.Tap("Close");
        game.Pass(1);
        Assert.Empty(Saves(game, "/v2/chapters"));
        // The picture that was chosen last stays chosen, but can't be confirmed while the list shows others.
        Open();
        game.WaitFor(() => game.Find("Choose")?.Get<Button>() is { IsInteractable: true }, "the chosen picture");
        game.Tap("Search");
        game.Type("cat");
        game.Press(Key.Enter);
        Icon(game, "cat");
        Assert.False(game.Find("Choose")!.Get<Button>()!.IsInteractable);
        game.Tap("Others");
        game.WaitFor(() => game.Find("Choose")?.Get<Button>() is { IsInteractable: true }, "the chosen picture");
        game.Tap("Choose");
        game.Pass(1);
        game.WaitFor(() => Saves(game, "/v2/chapters").Count > 0, "the save");
        game.Pass(1);
        Assert.Contains($"iconId={receiver.Icon!.id}", Assert.Single(Saves(game, "/v2/chapters")), StringComparison.Ordinal);
        Assert.True(Application.HasLevelIcon(chapter.iconId));
    }

    [Fact]
    public void TheDatesOfTheLastSearchAreForgotten()
    {
        using var game = AtQuestion();
        game.Tap("Success picture");
        Icon(game, "cat");
        game.Tap("From");
        game.Type("2099-03-05");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("No picture here"), "the empty page");
        game.Tap("Close");
        game.Pass(1);
        game.Tap("Success picture");
        Icon(game, "cat");
    }

    /// <summary>The dialog is still closing when it is opened for another picture.</summary>
    [Theory]
    [InlineData("Success picture", "Chapter picture")]
    [InlineData("Chapter picture", "Success picture")]
    public void APictureGoesOnlyWhereItWasChosenFor(string inFirst, string inNext)
    {
        using var game = AtQuestion();
        var chapter = Application.GetEditorModel()!.selectedChapter!;
        var (ofChapter, ofQuestion) = (chapter.iconId, Question.successIconId);
        game.Tap(inFirst);
        game.Pass(1);
        RecyclableIconItem? chosen = null;
        game.WaitFor(() => (chosen = game.Host.Scenes.Active.GetAll<RecyclableIconItem>()
            .FirstOrDefault(item => item.Object.ActiveInTree && item.IconModel.id != ofChapter && item.IconModel.id != ofQuestion && item.IconModel.sprite.IsAlive())) != null, "another picture");
        var icon = chosen!.IconModel.id;
        game.Tap(chosen);
        game.Tap("Choose");
        game.Tap(inNext);
        game.Pass(1);
        game.Tap("Close");
        game.Pass(1);
        Assert.Equal(inFirst == "Chapter picture" ? (icon, ofQuestion) : (ofChapter, icon), (chapter.iconId, Question.successIconId));
    }

    static RecyclableAudioItem Clip(GameSession inGame, string inWords)
    {
        RecyclableAudioItem? Find() => inGame.Host.Scenes.Active.GetAll<RecyclableAudioItem>().FirstOrDefault(item => item.Object.ActiveInTree && item.AudioModel?.text.Contains(inWords, StringComparison.Ordinal) == true);
        inGame.WaitFor(() => Find() != null, $"the clip \"{inWords}\"");
        return Find()!;
    }

    static void Look(GameSession inGame, string inPicture)
    {
        inGame.Pass(0.5f);
        inGame.Picture(inPicture);
    }

    [Fact]
    public void AClipIsHeardBeforeItIsTaken()
    {
        using var game = AtQuestion();
        var held = Question.mainQuestionVocalId;
        game.Tap("Voice");
        game.WaitFor(() => game.Sees("In use now"), "the clip in use");
        Look(game, "voices-held");
        game.Server.Fault("/resources/**", inStatus: 404, inTimes: -1);
        game.Tap("Arabic");
        game.WaitFor(() => game.Sees("No sound"), "the word about it");
        Look(game, "voices-silent");
        game.Server.EndFaults();
        game.Tap("Search");
        game.Type("rivière");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Next page")!.Get<Button>()!.Interactable == false, "the one page that was found");
        var clip = Clip(game, "rivière");
        game.WaitFor(() => clip.AudioModel.audioClip.IsAlive(), "its sound");
        game.Tap(clip.Object.Find("Hear")!.Get<Button>()!);
        game.WaitFor(static () => AudioSystem.IsSpeaking, "the voice");
        game.Tap(clip);
        Look(game, "voices-heard");
        game.Tap(clip.Object.Find("Details")!.Get<Button>()!);
        Assert.False(AudioSystem.IsSpeaking);
        Look(game, "voices-details");
        game.Tap("Choose");
        game.WaitFor(() => Question.mainQuestionVocalId == clip.AudioModel.id, "the choice");
        Assert.NotEqual(held, Question.mainQuestionVocalId);
        game.Pass(1);
        Assert.True(Application.GetAudioClip(Question.mainQuestionVocalId).IsAlive());
        Assert.True(Application.GetAudioClip(held).IsAlive());
        Look(game, "voices-taken");
        // Where no voice was chosen yet, the voices in the question's language come first.
        game.Tap(game.Host.Scenes.Active.GetAll<VoiceButton>().First(static voice => voice.Object.ActiveInTree && voice.GetCurrentAudio == 0));
        game.WaitFor(() => game.Host.Scenes.Active.GetAll<CategoryButton>().Any(static group => group.IsSelected && group.Id == (int)ContentLanguage.French), "the French voices");
    }

    /// <summary>The Enter key alone finds the voice of the text beside which the list was opened, also that of a story with several lines.</summary>
    [Fact]
    public void TheVoiceOfATextIsFoundWithoutTyping()
    {
        using var game = WritingTests.Open("Year 3", "English", "Reading", "Hello, friends!");
        string First() => game.Host.Scenes.Active.GetAll<RecyclableAudioItem>().FirstOrDefault(static item => item.Object.ActiveInTree)?.AudioModel.text ?? "";
        void Find(string inWords)
        {
            game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the search line");
            game.Press(Key.Enter);
            game.WaitFor(() => First().StartsWith(inWords, StringComparison.OrdinalIgnoreCase), inWords);
        }
        var answer = game.Host.Scenes.Active.GetAll<ToggleTextField>().First();
        answer.Object.GetAll<InputField>().First().Value = "Rain";
        game.Tap(answer.Object.GetAll<VoiceButton>().First());
        game.WaitFor(() => game.Sees("Enter finds “Rain”"), "the suggestion");
        Look(game, "voices-suggested");
        Find("rain");
        Assert.Equal(4, First().Length);
        game.Type("brain");
        Find("brain");
        // French and English write this word alike, so each entry names its language.
        game.Type("table");
        Find("table");
        string[] languages = [.. game.Host.Scenes.Active.GetAll<RecyclableAudioItem>().Where(static item => item.AudioModel?.text == "table").Select(static item => item.Object.Find("Mark")!.Get<Text>()!.Value).Order()];
        Assert.Equal(["English", "French"], languages);
        // Keyboards have only the straight apostrophe.
        game.Type("it's blue");
        Find("It’s blue");
        // Another clip says the same letters with another vowel.
        game.Type("الخُبْزِ");
        Find("الخُبْزِ");
        // Some keyboards type the shadda before the vowel.
        game.Type("الن\u0651\u064Eهْرُ");
        Find("النَّهْرُ");
        game.Press(Key.Escape);
        game.Pass(0.6f);
        game.Tap("Situation");
        game.Pass(0.6f);
        game.Tap("Choose voice");
        Look(game, "voices-story");
        Find("Hello! My name is Sam, and I am eight.");
    }

    /// <summary>A shorter or empty page of results arrives while the details beside the entries are being closed.</summary>
    [Fact]
    public void EntriesAndDetailsGoInAnyOrder()
    {
        using var game = AtQuestion();
        game.Tap("Voice");
        game.WaitFor(() => game.Sees("In use now"), "the clip in use");
        void ShowDetails() => game.Tap(game.Host.Scenes.Active.GetAll<RecyclableAudioItem>().First(static item => item.Object.ActiveInTree).Object.Find("Details")!.Get<Button>()!);
        ShowDetails();
        game.Server.Fault("/v2/vocals/search", "pass", inDelayMs: 60000);
        game.Tap("Search");
        game.Type("rivière");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("One moment"), "the wait");
        game.Tap("Close details");
        game.Server.EndFaults();
        Clip(game, "rivière");
        ShowDetails();
        game.Tap("Search");
        game.Type("xyz");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("No voice says this"), "the word about it");
        game.Tap("Close details");
        game.Pass(0.5f);
        Assert.True(game.Sees("No voice says this"));
    }

    /// <summary>
    /// The author closes the dialog while the sound of the chosen voice is still loading, which cancels the choice. The text for which the dialog is
    /// opened next must not get this voice either.
    /// </summary>
    [Fact]
    public void AVoiceGoesOnlyWhereItWasChosenFor()
    {
        using var game = AtQuestion();
        var held = Question.mainQuestionVocalId;
        game.Tap("Voice");
        game.WaitFor(() => game.Sees("In use now"), "the clip in use");
        game.Server.Fault("/resources/**", "pass", inTimes: -1, inDelayMs: 60000);
        game.Tap("Arabic");
        game.WaitFor(() => game.Host.Scenes.Active.GetAll<CategoryButton>().Any(static group => group.IsSelected && group.Id == (int)ContentLanguage.Arabic) && !game.Sees("In use now") && Voice() != null, "the Arabic voices");
        game.Tap(Voice()!);
        game.Tap("Choose");
        game.Tap("Close");
        game.Pass(0.5f);
        var other = game.Host.Scenes.Active.GetAll<VoiceButton>().First(static voice => voice.Object.ActiveInTree && voice.GetCurrentAudio == 0);
        game.Tap(other);
        game.Pass(0.5f);
        game.Server.EndFaults();
        game.Pass(2);
        Assert.Equal((held, 0), (Question.mainQuestionVocalId, other.GetCurrentAudio));
        Assert.NotNull(game.Find("Choose"));

        RecyclableAudioItem? Voice() => game.Host.Scenes.Active.GetAll<RecyclableAudioItem>().FirstOrDefault(static item => item.Object.ActiveInTree);
    }

    /// <summary>The list shows the clip in use at once, wherever it stands in its group.</summary>
    [Fact]
    public void TheClipInUseIsSeenAtOnce()
    {
        using var game = AtQuestion();
        game.Tap(game.Host.Scenes.Active.GetAll<Norvel.Editor.Chapter.QuestionHolderButton>().First(static entry => entry.Model.index == 3));
        game.Tap("Voice");
        game.WaitFor(() => game.Host.Scenes.Active.GetAll<RecyclableAudioItem>().Any(static item => item.Object.ActiveInTree && item.AudioModel?.id == Question.mainQuestionVocalId), "the clip in use");
        Look(game, "voices-scrolled");
    }

    /// <summary>A piece of an Arabic text gets a voice. Another piece that is being typed meanwhile stays.</summary>
    [Fact]
    public void AWordGetsAVoice()
    {
        using var game = WritingTests.Open("Year 3", "اللغة العربية", "القراءة", "في بيتنا");
        var question = Application.GetEditorModel()!.selectedChapter!.Exercises.SelectMany(static exercise => exercise.Questions).First(static question => question.templateId == 31);
        QuestionFieldTests.Bind(game, question);
        var words = game.Host.Scenes.Active.GetAll<WordsGenerator>().First();
        var line = words.Object.GetAll<InputField>().First();
        game.Tap(line);
        game.Type("ق");
        var voice = words.Object.GetAll<VoiceButton>().First();
        game.Tap(voice);
        // The search finds texts with vowel marks, although authors type none.
        game.Tap("Search");
        game.Type("بيت سلمى");
        game.Press(Key.Enter);
        Clip(game, "بَيْتُ سَلْمى");
        Look(game, "voices-arabic");
        RecyclableAudioItem? Found() => game.Host.Scenes.Active.GetAll<RecyclableAudioItem>().FirstOrDefault(static item => item.Object.ActiveInTree && item.Get<Button>()!.Interactable);
        game.WaitFor(() => Found() != null, "a clip that can be chosen");
        var clip = Found()!;
        game.Tap(clip);
        game.Tap("Choose");
        game.Pass(1);
        Look(game, "voices-word");
        Assert.StartsWith($"{clip.AudioModel.id}", question.Fields[0].audioData, StringComparison.Ordinal);
        Assert.Equal("ق", line.Value);
    }

    [Fact]
    public void AFontIsTakenForAQuestionAndAnAnswer()
    {
        using var game = AtQuestion();
        Button InForm() => game.Host.Scenes.Active.GetAll<Norvel.Editor.Chapter.QuestionForm>().First().Object.Find("Font")!.Get<Button>()!;
        game.Tap(InForm());
        Look(game, "fonts-none");
        game.Tap("Amiri");
        Look(game, "fonts-chosen");
        game.Tap("Choose font");
        game.WaitFor(static () => Question.HasFontFamily, "the font");
        game.Pass(0.5f);
        game.Tap(game.Host.Scenes.Active.GetAll<FieldsContainer>().First().Object.GetAll<FontButton>().First());
        game.Tap("Amiri");
        game.Tap("Choose font");
        game.Pass(0.5f);
        Assert.Equal(Question.fontFamily, Question.Fields[0].fontFamily);
        Look(game, "fonts-taken");
        game.Tap(InForm());
        game.Tap("None");
        game.Tap("Choose font");
        WritingTests.WaitUntilSaved(game);
        Assert.Contains("fontFamily=", Saves(game, $"/v2/questions/{Question.id}")[^1], StringComparison.Ordinal);
        Assert.Contains($"fontFamily={Question.Fields[0].fontFamily}", Saves(game, $"/v2/fields/{Question.Fields[0].id}")[^1], StringComparison.Ordinal);
    }
}

using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Tree;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

public class TreeEditingTests
{
    static EditorModels Models => Application.GetEditorModel()!;

    /// <summary>Selects the entry of this name and opens its form.</summary>
    static void Edit(GameSession inGame, string inName)
    {
        var entry = TreeTests.Entry(inGame, inName);
        if (!entry.IsSelected) inGame.Tap(entry);
        inGame.WaitFor(() => entry.Object.Find("Edit entry") != null, "its pen");
        inGame.Tap(entry.Object.Find("Edit entry")!.Get<Button>()!);
        inGame.WaitFor(() => inGame.Find("Save it") != null, "the form");
        inGame.Pass(0.3f);
    }

    /// <param name="inQuestion">The question that the tool asks first, and that is answered with "Yes"; "" if it asks none.</param>
    static void Save(GameSession inGame, string inQuestion = "")
    {
        inGame.Tap("Save it");
        if (inQuestion.Length > 0)
        {
            inGame.WaitFor(() => inGame.Sees(inQuestion), inQuestion);
            inGame.Pass(0.5f);
            inGame.Tap("Yes");
        }
        inGame.WaitFor(() => inGame.Find("Save it") == null, "the answer");
        inGame.Pass(0.3f);
    }

    static void Retype(GameSession inGame, string inText)
    {
        ((InputField)inGame.Host.Keyboard.Focused!).SelectAll();
        inGame.Type(inText);
    }

    static SubjectButtonEditor Subject(GameSession inGame, string inTitle) => inGame.Host.Scenes.Active.GetAll<SubjectButtonEditor>().First(button => button.Data.title == inTitle);

    [Fact]
    public void ALevelGetsAnotherNamePlaceAndSubjects()
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v3/subjects", ("name", "Maths"), ("levels[]", "5"), ("language", "fr"));
        Edit(game, "Year 3");
        game.WaitFor(() => game.Find(nameof(SubjectButtonEditor)) != null, "the subjects");
        game.Picture("editor-edit-level");
        Assert.Contains("Maths – Français", game.Texts);
        var level = Models.levels.First(static level => level.name == "Year 3");
        var before = Application.GetPanel<EditMainDataPanel>()!.SubjectListLevel.ToList();
        var gone = Subject(game, "Français").Data.id;
        game.Tap(Subject(game, "Français").Get<Button>()!);
        Assert.False(Subject(game, "Français").IsSelected);
        var added = game.Host.Scenes.Active.GetAll<SubjectButtonEditor>().First(button => !button.IsSelected && button.Data.id != gone);
        game.Tap(added.Get<Button>()!);
        var addedId = added.Data.id;
        // A colleague adds a subject meanwhile, which this form doesn't know.
        var created = 0;
        CreateSubject(level.id, id => created = id);
        game.WaitFor(() => created > 0, "the colleague's subject");
        game.Tap(Application.GetPanel<EditMainDataPanel>()!.titleField);
        Retype(game, "السنة \"الثالثة\" & أكثر");
        game.Press(Key.Enter);
        Retype(game, "99");
        Save(game, "Take “Français” out of “Year 3”?");
        game.WaitFor(() => Models.selectedLevel?.id == level.id && Models.selectedLevel.subjects.Count > 0 && !game.Sees("One moment"), "the tree");
        game.Picture("editor-edited-level");
        Assert.Equal("السنة \"الثالثة\" & أكثر", Models.selectedLevel!.name);
        Assert.Equal(["Year 5", "Drafts", Models.selectedLevel.name], Levels(game));
        Assert.Equal([.. before.Where(id => id != gone).Append(addedId).Append(created).Order()], Models.selectedLevel.subjects.Select(static subject => subject.id).Order());
    }

    /// <summary>Returns the names of the levels as the tree shows them, from the top.</summary>
    static IEnumerable<string> Levels(GameSession inGame) => inGame.Host.Scenes.Active.GetAll<MainButton>()
        .Where(static entry => entry.Object.ActiveInTree && entry.GetModel<LevelModel>() != null).OrderByDescending(static entry => entry.Rect.LocalPosition.Y).Select(static entry => entry.LabelText.Value);

    [Fact]
    public void ANewLevelStandsAtThePositionThatItsAuthorTypes()
    {
        using var game = StaffSignInTests.AtTree();
        game.Tap("New Level");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        game.Type("Year 4");
        game.Press(Key.Enter);
        Assert.Equal("4", Application.GetPanel<CreateDataPanel>()!.indexField.Value);
        Retype(game, "2");
        game.Tap("Create it");
        game.WaitFor(() => game.Find("Create it") == null && Models.selectedLevel?.name == "Year 4", "the new level");
        game.Pass(0.5f);
        game.Picture("editor-new-level");
        Assert.Equal(["Year 3", "Year 4", "Year 5", "Drafts"], Levels(game));
        // The form shows the place, and saving another name doesn't change it.
        Edit(game, "Year 5");
        Assert.Equal("3", Application.GetPanel<EditMainDataPanel>()!.indexField.Value);
        game.WaitFor(() => game.Find(nameof(SubjectButtonEditor)) != null, "the subjects");
        Retype(game, "Fifth year");
        Save(game);
        game.WaitFor(() => Models.selectedLevel?.name == "Fifth year", "the tree");
        Assert.Equal(["Year 3", "Year 4", "Fifth year", "Drafts"], Levels(game));
    }

    static void CreateSubject(int inLevel, Action<int> inDone)
    {
        var request = DataBaseManager.CreatePostRequest(ApiList.Subject());
        request.form = new Form { { "name", "Musique" }, { "levels[]", inLevel }, { "index", 50 }, { "language", "fr" } };
        DataBaseManager.SendRequestGeneric<SubjectModel>(request, reply => inDone(reply.Record!.id), null);
    }

    /// <summary>The first three requests or their responses get lost. The next one is sent after a colleague has changed the same level.</summary>
    [Theory]
    [InlineData("lose")]
    [InlineData("cut")]
    public void ARepeatedChangeKeepsWhatAColleagueHasChanged(string inLine)
    {
        using var game = StaffSignInTests.AtTree();
        Edit(game, "Year 3");
        game.WaitFor(() => game.Find(nameof(SubjectButtonEditor)) != null, "the subjects");
        game.Pass(0.3f);
        game.Server.Fault("/v2/levels/3", inLine, inTimes: 3, inMethod: "PUT");
        game.Tap(Subject(game, "English").Get<Button>()!);
        game.Tap(Application.GetPanel<EditMainDataPanel>()!.titleField);
        Retype(game, "CE2");
        game.Tap("Save it");
        game.WaitFor(() => game.Sees("Take “English” out of “Year 3”?"), "the question");
        game.Pass(0.5f);
        game.Tap("Yes");
        game.WaitFor(static () => DataBaseManager.HasRefused, "the last of the lost answers");
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v3/subjects", ("name", "Musique"), ("levels[]", "3"), ("index", "50"), ("language", "fr"));
        if (inLine == "lose") game.Server.ElsewhereAsStaff(HttpMethod.Put, "/v2/levels/3", ("name", "Troisième année"), ("seen[subjects]", ""));
        game.WaitFor(static () => DataBaseManager.Changes.Count == 0, "the answer", 60);
        game.WaitFor(() => Models.selectedLevel?.subjects.Count > 0 && !game.Sees("One moment"), "the tree");
        Assert.Equal(inLine == "lose" ? "Troisième année" : "CE2", Models.selectedLevel!.name);
        Assert.Contains("Musique", Models.selectedLevel.subjects.Select(static subject => subject.title));
        Assert.DoesNotContain("English", Models.selectedLevel.subjects.Select(static subject => subject.title));
    }

    /// <summary>Without a connection authors go on working. A late response must not change the form that is open by then.</summary>
    [Fact]
    public void ALateAnswerLeavesTheNextFormAlone()
    {
        using var game = StaffSignInTests.AtTree();
        Edit(game, "Year 3");
        game.WaitFor(() => game.Find(nameof(SubjectButtonEditor)) != null, "the subjects");
        game.Server.Stop();
        game.Tap(Application.GetPanel<EditMainDataPanel>()!.titleField);
        game.Type(" bis");
        game.Tap("Save it");
        game.WaitFor(() => game.Sees("Waiting for the connection"), "a word about it", 60);
        game.Tap("Close");
        game.Pass(0.5f);
        game.Tap("New Subject");
        game.WaitFor(() => game.Find("Create it") != null, "the other form");
        game.Server.Start();
        game.WaitFor(() => Models.levels.Exists(static level => level.name == "Year 3 bis"), "the late answer", 60);
        game.Pass(0.5f);
        game.Type("Chant");
        Assert.False(game.Find("Create it")!.Get<Button>()!.IsInteractable);
        game.Tap("Français");
        game.Tap("Create it");
        game.WaitFor(() => game.Find("Create it") == null && Models.selectedSubject?.title == "Chant", "the new subject");
        Assert.Equal("Year 3 bis", Models.selectedLevel!.name);
        Assert.Contains("Year 3 bis", game.Texts);
    }

    [Fact]
    public void ALateAnswerLeavesTheSameFormAloneWhenItIsOpenAgain()
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.Stop();
        Begin("Year 4");
        game.Tap("Create it");
        game.WaitFor(() => game.Sees("Waiting for the connection"), "a word about it", 60);
        game.Tap("Close");
        game.Pass(0.5f);
        Begin("Year 6");
        game.Server.Start();
        game.WaitFor(static () => Models.levels.Exists(static level => level.name == "Year 4"), "the late answer", 60);
        game.Pass(0.5f);
        Assert.Equal((true, "Year 6"), (game.Find("Create it") != null, Application.GetPanel<CreateDataPanel>()!.titleField.Value));

        void Begin(string inName)
        {
            game.Tap("New Level");
            game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
            game.Type(inName);
        }
    }

    /// <summary>Years 3 and 5 have the subject. So has the level "Drafts", but no pupil sees that one.</summary>
    [Fact]
    public void ASubjectKeepsItsLanguageUnlessTheAuthorChangesIt()
    {
        const string Question = "It also changes in “Year 5”, “Year 4”. Save it anyway?";
        using var game = StaffSignInTests.AtTree();
        // A colleague adds the subject to a level that this tool doesn't know.
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v3/levels", ("name", "Year 4"));
        game.Server.ElsewhereAsStaff(HttpMethod.Post, "/v3/subjects", ("name", "English"), ("levels[]", "100"), ("language", "en"));
        game.Tap(TreeTests.Entry(game, "Year 3"));
        Edit(game, "English");
        game.Picture("editor-edit-subject");
        Retype(game, "English & more");
        game.Tap("Save it");
        game.WaitFor(() => game.Sees(Question), Question);
        game.Pass(0.5f);
        game.Picture("editor-edit-subject-question");
        game.Tap("No");
        game.Pass(0.5f);
        Assert.Equal("English & more", Application.GetPanel<EditMainDataPanel>()!.titleField.Value);
        Save(game, Question);
        game.WaitFor(() => Models.selectedSubject?.title == "English & more", "the tree");
        Assert.Equal(ContentLanguage.English, Models.selectedSubject!.Language);
        Edit(game, "English & more");
        game.Tap("Français");
        // A colleague has renamed the subject meanwhile.
        game.Server.ElsewhereAsStaff(HttpMethod.Put, $"/v2/subjects/{Models.selectedSubject.id}", ("name", "Langue"));
        Save(game, Question);
        Assert.Equal("Langue", Models.selectedSubject?.title);
        game.WaitFor(() => Models.selectedSubject?.Language == ContentLanguage.French, "the other language");
        Edit(game, "Langue");
        game.Tap("English");
        Save(game, Question);
        game.WaitFor(() => Models.selectedSubject?.Language == ContentLanguage.English, "the first language");
    }

    [Fact]
    public void AChapterMovesToAnotherLevel()
    {
        using var game = StaffSignInTests.AtTree();
        foreach (var name in (string[])["Year 3", "Français", "Lecture"]) game.Tap(TreeTests.Entry(game, name));
        game.Server.Fault("/v2/levels/3/subjects", inStatus: 500);
        Edit(game, "Au bord de la rivière");
        game.Tap("Ok");
        game.WaitFor(() => game.Sees("The subjects did not load"), "a word about it");
        game.Pass(0.5f);
        Assert.False(game.Find("Save it")!.Get<Button>()!.IsInteractable);
        game.Picture("editor-edit-chapter-failed");
        game.Tap("Try again");
        var panel = Application.GetPanel<EditMainDataPanel>()!;
        game.WaitFor(() => panel.subjectDropDown.SelectedItem?.Label == "Français", "the subjects");
        game.Pass(0.3f);
        game.Picture("editor-edit-chapter");
        Assert.Equal("1", panel.indexField.Value);
        game.Tap(panel.levelsDropDown.mainButton);
        game.Pass(0.2f);
        game.Picture("editor-edit-chapter-levels");
        game.Tap(panel.levelsDropDown.Items.First(static item => item.Label == "Year 5"));
        game.WaitFor(() => game.Find("Save it")!.Get<Button>()!.IsInteractable && panel.subjectDropDown.SelectedItem?.Label == "Français", "the other subjects");
        // The position in the other level isn't chosen yet, so the chapter comes last there.
        Assert.Equal("", panel.indexField.Value);
        game.Picture("editor-edit-chapter-moving");
        // In its own level, the chapter still has its position.
        foreach (var (level, place) in (ValueTuple<string, string>[])[("Year 3", "1"), ("Year 5", "")])
        {
            game.Tap(panel.levelsDropDown.mainButton);
            game.Tap(panel.levelsDropDown.Items.First(item => item.Label == level));
            game.WaitFor(() => game.Find("Save it")!.Get<Button>()!.IsInteractable, "the subjects");
            Assert.Equal(place, panel.indexField.Value);
        }
        Save(game);
        game.WaitFor(() => Models is { selectedLevel.name: "Year 5", selectedChapter.title: "Au bord de la rivière" }, "the chapter in its new place");
        game.Pass(0.5f);
        game.Picture("editor-moved-chapter");
        foreach (var name in (string[])["Year 3", "Français", "Lecture"])
        {
            game.Tap(TreeTests.Entry(game, name));
            game.WaitFor(() => !game.Sees("One moment"), "what follows");
        }
        TreeTests.Entry(game, "Le renard et les pommes");
        Assert.DoesNotContain("Au bord de la rivière", game.Texts);
    }
}

using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.PopUps;
using Norvel.Presentation;
using Norvel.Scenes;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Runs a question card with the systems that exercises need. Tests operate it with the pointer and the keyboard.</summary>
sealed class ExerciseApp : IDisposable
{
    sealed class Entry : AppEntry;

    /// <summary>The address of the course's documents. No server listens there.</summary>
    public const string Documents = "http://127.0.0.1:9";

    // Repairing and playing questions changes their records, so every test reads its own.
    readonly Lazy<CourseFile> course = new(static () => Json.Read<CourseFile>(WithDocuments(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "course", "course.json")))));

    sealed class CourseFile
    {
        public List<ChapterModel> chapters = [];
        public List<CourseIcon> icons = [];
    }

    sealed class CourseIcon
    {
        public int id = -1, index = -1;
        public string name = "", atlasReference = "";
    }

    // The setting with which the back-end lists the exercise kinds whose stored questions need repair.
    static readonly RemoteConfigModel switches = new() { inGameParams = [new() { key = "FixTemplates", toFix = true, ids = [11, 12, 30, 31, 41, 57] }] };

    Text title = null!, second = null!;
    Vector2 pointer;
    string fault = "";

    public GameHost Host { get; }
    public PlayerModels Models { get; } = new();
    public List<string> Problems { get; } = [];
    /// <summary>The template's messages about questions that it can't show.</summary>
    public List<string> Errors { get; } = [];
    public TemplateBase? Template { get; private set; }
    public SceneObject Card { get; private set; } = null!;
    /// <summary>The settings beside the card, which only authors have.</summary>
    public SelectableTemplatesSettings? Layout { get; private set; }
    /// <summary>True for tests of questions that can't be shown. In all other tests such a question is a failure.</summary>
    public bool ExpectsErrors { get; init; }
    /// <summary>All questions of the course. Those of the chapters that show the most kinds come first, so that tests of a kind get the same question when lessons are added elsewhere.</summary>
    public IEnumerable<QuestionModel> Course => course.Value.chapters.OrderByDescending(static c => c.id is 312 or 326 or 345 or 503 or 522 or 543 or 562 or 563).SelectMany(static c => c.exercises).SelectMany(static e => e.questions);

    /// <param name="inMore">Adds other parts to the scene.</param>
    public ExerciseApp(int inWidth = 1920, int inHeight = 1080, bool inEditor = false, Action<ScenePlan>? inMore = null, HostOptions? inOptions = null)
    {
        Host = new GameHost(inOptions);
        Host.Log.OnEntry += entry =>
        {
            // The clips of the course aren't loaded, and its documents have no server, so messages about them don't count.
            if (entry.Kind != LogKind.Log && !entry.Text.Contains("audio clip", StringComparison.Ordinal) && !entry.Text.Contains(Web.NoConnection, StringComparison.Ordinal)) Problems.Add(entry.Text);
            if (entry.Kind == LogKind.Exception) fault = $"{entry.Text}\n{entry.StackTrace}";
        };
        Host.Resize(inWidth, inHeight);
        Host.Display.ReadsFromRight = static place => Reading.At(place).FromRight;
        FocusRing.Install(Host);
        Host.Settings.Set("language", "en");
        PresentationAssets.Register(Host.Assets);
        Host.Assets.AddScene("PlayerPopUps", static popUps => ScenePlan.Additive(popUps, [PlayerPopUpsView.Build]));
        ExerciseAssets.Register(Host.Assets);
        Host.Assets.AddPrefab(nameof(AddressableObjectsList.VirtualKeyboard), Ui.Keyboard.VirtualKeyboardDialog.Build);
        var name = inEditor ? nameof(EditorSceneName.InEditor) : nameof(PlayerSceneName.InGame);
        Host.Assets.AddScene(name, scene =>
        {
            var plan = ScenePlan.Begin<Entry>(scene, inEditor ? AppSection.Editor : AppSection.Player);
            plan.Permanent(inEditor ? new EditorModels() : Models, static systems =>
            {
                systems.AddChild("audio").Add<AudioSystem>();
                systems.AddChild("languages").Add<MLSystem>();
            });
            plan.System<AddressableScenesSystem>();
            plan.System<PlayerPopUpsSystem>();
            plan.System<PoolSystem>();
            InGameScene.ExerciseSystems(plan);
            inMore?.Invoke(plan);
            scene.Box("Ground", Look.Subjects[0].Pale).Fill();
            var card = scene.Card("Card", 40, inFloats: true).Size(1584, 704).At(Anchor.Center, 0, 4);
            title = card.Inside().Text("Title", "", 52, 800, Look.Ink).Edge(Anchor.Top, 80, 152, 48, 32);
            second = card.Inside().Text("Second", "", 34, 500, Look.InkSoft).Edge(Anchor.Top, 50, 152, 48, 92);
            Card = card.Object;
            if (!inEditor) return;
            // The authoring tool shows the pupil's screen a little smaller and keeps a column free beside it.
            card.Scaled(0.733f).At(Anchor.Center, -228, 35);
            Layout = SelectableTemplatesSettings.Build(scene).At(Anchor.UpperRight, -20, -105);
        });
        Host.Assets.LoadScene(name);
        Pass(0.2f);
        Problems.Clear();
    }

    /// <summary>Starts this back-end and signs in there. It then receives everything that is saved.</summary>
    public static void SignInAsAuthor(GameServer inServer)
    {
        inServer.Start();
        Application.Parameters.database._baseUrl = inServer.Address;
        using var form = new FormUrlEncodedContent([new("username", "editor"), new("password", "1234")]);
        DataBaseManager.SetToken(inServer.Send(HttpMethod.Post, "/v2/auth/login/EDITOR", form).GetProperty("token").GetProperty("token").GetString()!, "Bearer");
    }

    /// <summary>Shows a question as the play screen does, until it can be answered or has failed.</summary>
    public TemplateBase? Open(QuestionModel inQuestion, int inLanguage = 0)
    {
        Close();
        Errors.Clear();
        if (Application.GetSystem<MLSystem>() is { } languages && (inLanguage > 0 ? inLanguage : inQuestion.languageId) is > 0 and var wanted && wanted != languages.CurrentLanguage!.language)
            languages.ChangeLanguage(wanted);
        (title.Value, second.Value) = (inQuestion.mainQuestion, inQuestion.subQuestion);
        var isRightToLeft = Application.GetSystem<MLSystem>()!.CurrentLanguage!.layout == LayoutType.RTL;
        title.Anchor = second.Anchor = isRightToLeft ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
        var system = Application.GetSystem<TemplatesSystem>()!;
        var map = system.GetTemplateMap(inQuestion.templateId);
        system.GetTemplate(map.reference, template =>
        {
            Template = template;
            template.Object.SetParent(Card);
            template.OnError += Errors.Add;
            template.Initialize(new TemplateInfo(inQuestion, Application.Section, map.model));
            Layout?.Initialise(template.Layout);
        }, Errors.Add);
        for (var i = 0; i < 60 && Template?.IsReady != true && Errors.Count == 0; i++) Host.Step(0.02f);
        if (Template?.IsReady != true && !ExpectsErrors) Assert.Fail($"Question {inQuestion.id} of kind {inQuestion.templateId} can't be shown: {string.Join("; ", Errors)}\n{fault}");
        return Template;
    }

    public void Close()
    {
        if (Template == null) return;
        Template.OnError -= Errors.Add;
        Application.GetSystem<TemplatesSystem>()!.ResetTemplate(Template);
        Template = null;
    }

    /// <summary>Inserts the address of the documents, as the back-end does.</summary>
    static string WithDocuments(string inJson) => inJson.Replace("{res}", Documents);

    public static QuestionModel Read(string inJson) => Fixed(Json.Read<QuestionModel>(inJson));

    /// <summary>Returns one English question of every kind, in new copies.</summary>
    public static IEnumerable<QuestionModel> EveryKind() => File.ReadLines(Repository.PathOf("tests/Game.Tests/Editor/every-kind.jsonl"))
        .Select(static line => Read(WithDocuments(System.Text.Json.JsonDocument.Parse(line).RootElement.GetProperty("question").GetRawText()))).Where(static question => question.languageId == 0);

    /// <summary>Creates a question from its fields, each as "type|text|right", in the form that is played.</summary>
    public static QuestionModel Question(int inTemplate, int inLanguage, params string[] inFields)
    {
        var question = new QuestionModel(1, 1, 1, inTemplate, inLanguage) { id = 7, mainQuestion = "What is right?", subQuestion = "Have a look." };
        foreach (var parts in inFields.Select(static f => f.Split('|')))
        {
            var id = question.Fields.Count + 1;
            question.Fields.Add(new QuizFieldModel(7, inTemplate, id - 1) { id = id, type = parts[0], textA = parts[1], toggleA = parts.ElementAtOrDefault(2) == "right" });
            // Every answer of kind 143 needs a voice, because pupils see no text.
            if (inTemplate == 143) question.Fields[^1].textAVocal = id;
        }
        return question;
    }

    /// <summary>Repairs a stored question, as the game does before playing it.</summary>
    public static QuestionModel Fixed(QuestionModel inQuestion)
    {
        new ConvertOldDataToNew().Fix(new ChapterModel { language = inQuestion.languageId, exercises = [new() { questions = [inQuestion] }] }, switches);
        return inQuestion;
    }

    /// <summary>Loads those pictures of the sample course that a question uses.</summary>
    public void ShowPictures(QuestionModel inQuestion)
    {
        var folder = Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "course"), "catalog*.json", SearchOption.AllDirectories).Single();
        var cache = Directory.CreateDirectory(Path.Combine(Host.Options.DataFolder, "asset_cache")).FullName;
        Host.Remote.Load(folder);
        var icons = Application.GetDataModel()!.chapterIconsHolder;
        icons.Icons = [.. course.Value.icons.Select(static i => new IconModel(i.index, i.name, i.atlasReference, 0) { id = i.id })];
        foreach (var sheet in course.Value.icons.Where(i => inQuestion.Fields.Exists(f => f.iconA == i.id || f.iconB == i.id)).Select(static i => i.atlasReference).Distinct())
        {
            var file = Path.Combine(Path.GetDirectoryName(folder)!, "files", sheet + ".png");
            File.Copy(file, Path.Combine(cache, Convert.ToHexStringLower(System.Security.Cryptography.SHA256.HashData(File.ReadAllBytes(file)))), true);
            icons.RegisterAtlas(Host.Remote.LoadSpritesAsync(sheet).GetAwaiter().GetResult(), sheet);
        }
        icons.LinkIcons("chapter");
    }

    public void Pass(float inSeconds)
    {
        for (var left = inSeconds; left > 1e-4f; left -= 0.02f) Host.Step(MathF.Min(left, 0.02f));
    }

    /// <summary>Runs the game until a response or a background task has had its effect, for up to a minute.</summary>
    /// <param name="inFrame">The game time of a frame. With 0, a voice or an animation can't end during a long wait.</param>
    public void WaitFor(Func<bool> inCondition, float inFrame = 0.01f)
    {
        using var posted = new ManualResetEventSlim();
        Host.Main.OnPosted += posted.Set;
        for (var i = 0; i < 6000 && !inCondition(); i++)
        {
            posted.Wait(10);
            posted.Reset();
            Host.Step(inFrame);
        }
        Host.Main.OnPosted -= posted.Set;
        Assert.True(inCondition());
    }

    public static Vector2 Middle(Component inThing) => inThing.Rect.ToWorld(inThing.Rect.Center);

    public void Point(InputKind inKind, Vector2 inPlace)
    {
        Post(inKind, inPlace);
        Host.Step(0.01f);
    }

    void Post(InputKind inKind, Vector2 inPlace)
    {
        pointer = inPlace;
        var pixels = inPlace * Host.Display.PixelsPerUnit;
        Host.Post(new InputEvent(inKind) { X = pixels.X, Y = Host.Display.PixelSize.Height - pixels.Y });
    }

    public void Tap(string inName) => Tap(Host.Scenes.Active.GetAll<Button>().First(button => button.Name == inName && button.Rect.Alpha > 0.01f));

    public void Tap(Component inThing) => Tap(Middle(inThing));

    public void Tap(Vector2 inPlace)
    {
        // A control that has just appeared takes no taps for a moment.
        while (!Host.Input.Takes(inPlace)) Pass(0.1f);
        Point(InputKind.PointerDown, inPlace);
        Point(InputKind.PointerUp, pointer);
    }

    /// <summary>Types letter by letter, as the computer's keyboard does.</summary>
    public void Type(string inText)
    {
        foreach (var letter in inText)
        {
            Host.Post(new InputEvent(InputKind.Text) { Text = letter.ToString() });
            Host.Step(0.01f);
        }
    }

    public void Press(Key inKey, KeyMods inMods = KeyMods.None)
    {
        Host.Post(new InputEvent(InputKind.KeyDown) { Key = inKey, Mods = inMods });
        Host.Step(0.01f);
    }

    /// <summary>Drags a piece to a point in several steps and keeps holding it.</summary>
    public void Hold(Component inThing, Vector2 inPlace, int inSteps = 8) => Hold(Middle(inThing), inPlace, inSteps);

    public void Hold(Vector2 inFrom, Vector2 inPlace, int inSteps = 8)
    {
        Point(InputKind.PointerDown, inFrom);
        for (var i = 1; i <= inSteps; i++) Point(InputKind.PointerMove, Vector2.Lerp(inFrom, inPlace, i / (float)inSteps));
    }

    public void Drop()
    {
        Point(InputKind.PointerUp, pointer);
        Pass(0.4f);
    }

    /// <summary>Takes a piece, moves it and drops it between two frames.</summary>
    public void Flick(Component inThing, Vector2 inPlace)
    {
        Post(InputKind.PointerDown, Middle(inThing));
        Post(InputKind.PointerMove, inPlace);
        Post(InputKind.PointerUp, inPlace);
        Pass(0.4f);
    }

    public void Drag(Component inThing, Vector2 inPlace, int inSteps = 8)
    {
        Hold(inThing, inPlace, inSteps);
        Drop();
    }

    /// <summary>Lets the hand demonstrate the exercise for some seconds, and stops it as a pupil would. Afterwards all pieces must lie where they were.</summary>
    public void Watch(string inPicture, float inSeconds)
    {
        // Pieces of a new question may glide to their places.
        Pass(0.5f);
        var places = Template!.Object.GetAll<BlockBase>().ToDictionary(static piece => piece, static piece => piece.Rect.Position);
        Template.PlayTutorial();
        Pass(inSeconds);
        Picture("how-" + inPicture);
        // Some exercise kinds have no tutorial.
        if (Template.Object.GetAll<HandIndicator>().FirstOrDefault() is not { } hand) return;
        // The hand must be drawn above what it carries.
        Assert.Same(hand.Object, Template.Object.Children[^1]);
        Template.StopTutorial();
        // The hand looks for the play screen, which doesn't exist here, and logs that as a problem.
        Problems.Clear();
        Pass(0.5f);
        Assert.All(places, static piece => Assert.Equal(0, Vector2.Distance(piece.Value, piece.Key.Rect.Position), 0.5f));
    }

    public void Picture(string inName) => Sheet.Keep(Host, inName);

    public void Dispose() => Host.Dispose();
}

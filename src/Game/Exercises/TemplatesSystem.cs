using Norvel.App;

namespace Norvel.Exercises;

/// <summary>Knows all exercise kinds and lends the objects that play their questions. There is one object for each kind.</summary>
public sealed class TemplatesSystem : AppSystem
{
    readonly Dictionary<string, TemplateBase> pool = [];

    public List<TemplateCategory> categoriesMapping = [];
    public List<TemplateMap> templatesMapping = [];

    public IReadOnlyList<TemplateCategory> Categories => categoriesMapping;
    public IReadOnlyList<TemplateMap> Templates => templatesMapping;

    public override void Initialize()
    {
        base.Initialize();
        var table = TemplateTable.Read(Path.Combine(AppContext.BaseDirectory, "assets", "templates.json"));
        (categoriesMapping, templatesMapping) = (table.categories, table.templates);
    }

    /// <param name="templateId">The id that questions store.</param>
    /// <returns>An entry without a reference if the id is unknown.</returns>
    public TemplateMap GetTemplateMap(int templateId)
    {
        if (templatesMapping.Find(map => map.model.id == templateId) is { } found) return found;
        if (Application.Parameters.enableDebug) Host.Log.Error($"//. Template with ID: {templateId} Not mapped!");
        return new TemplateMap();
    }

    /// <summary>Returns the exercise kind of a question.</summary>
    public static TemplateModel KindOf(QuestionModel inQuestion) => Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId).model;

    /// <summary>True when all questions of the exercise are pages, which are only read. Such an exercise gives no stars.</summary>
    public static bool IsOnlyRead(ExerciseModel inExercise) => inExercise.questions.TrueForAll(static question => KindOf(question).IsPage);

    /// <summary>
    /// True for an exam paper that isn't the last question, or whose exercise also has questions to answer. The paper then counts like a page, because the
    /// program can't judge it.
    /// </summary>
    public static bool IsPaperAmongQuestions(QuestionModel inQuestion, ExerciseModel inExercise) =>
        KindOf(inQuestion).IsPaper && (inQuestion != inExercise.questions[^1] || !IsOnlyRead(inExercise));

    /// <summary>Returns how the list of exercises shows an exercise with a question of this kind.</summary>
    public ExerciseButtonType TileOf(int templateId) => GetTemplateMap(templateId).model.tile;

    /// <summary>Whether the program can play the exercise kind with this id.</summary>
    public bool CanPlay(int templateId) => ExerciseAssets.References.Contains(GetTemplateMap(templateId).reference);

    /// <summary>Returns what the author still has to do before the question can be played.</summary>
    /// <returns>A sentence; null when nothing is missing.</returns>
    public static string? WhatIsMissing(QuestionModel inQuestion)
    {
        var templates = Need<TemplatesSystem>();
        return templates.CanPlay(inQuestion.templateId) ? ExerciseAssets.WhatIsMissing(templates.GetTemplateMap(inQuestion.templateId).reference, inQuestion)
            : "This template can’t be played yet: choose another one.";
    }

    /// <summary>
    /// Like <see cref="WhatIsMissing"/>, but also checks whether the author has marked all positions on a picture, which is done while trying the
    /// question out. Without them the question can be played, but not solved.
    /// </summary>
    public static string? WhatIsLeftToDo(QuestionModel inQuestion) =>
        WhatIsMissing(inQuestion) ?? (ExerciseAssets.IsPlaced(Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId).reference, inQuestion)
            ? null : "Show under “Try it” where the places are.");

    /// <summary>Whether pupils can play and solve the question.</summary>
    public static bool IsComplete(QuestionModel inQuestion) => WhatIsLeftToDo(inQuestion) == null;

    /// <summary>
    /// Gives the exercises of a chapter the look and the number that pupils see. Exercises that show a picture in place of a number, such as stories,
    /// aren't counted and get the number of the exercise before them. Exercises that are disabled or have no playable question are hidden and have no number.
    /// </summary>
    /// <param name="inIsSingleQuestion">Whether only an exercise with a single question may show a picture in place of a number.</param>
    public void Number(IEnumerable<ExerciseModel> inExercises, bool inIsSingleQuestion = true)
    {
        var number = 0;
        foreach (var exercise in inExercises)
        {
            var isSeen = exercise.enabled && exercise.PlayableQuestions.Count > 0;
            if (exercise.SetType(inIsSingleQuestion, TileOf) == ExerciseButtonType.Index && isSeen) number++;
            exercise.displayIndex = isSeen ? number : 0;
        }
    }

    public TemplateMap GetTemplateMap(TemplateName inName) => templatesMapping.Find(map => map.name == inName) ?? new TemplateMap();
    public string GetReference(TemplateName inName) => GetTemplateMap(inName).reference;
    public void GetTemplate(TemplateName inName, Action<TemplateBase>? callback) => GetTemplate(GetReference(inName), callback);

    /// <summary>
    /// Passes the exercise object with this reference to the callback, before the method returns. The object is created if the scene hasn't used it before.
    /// </summary>
    /// <param name="inFailed">Called if the exercise doesn't exist or can't be created. Without this callback, the user sees a message.</param>
    public void GetTemplate(string inReference, Action<TemplateBase>? callback, Action<string>? inFailed = null)
    {
        this.LeaveTrace("On Get Template");
        if (pool.GetValueOrDefault(inReference).OrNull() is { } template)
        {
            template.Visibility = true;
            callback?.Invoke(template);
            return;
        }
        inFailed ??= LoadAssetFailed;
        if (inReference.Length == 0)
        {
            inFailed(ExceptionHandler.NullReference("template reference"));
            return;
        }
        if (ExerciseAssets.WhyUnknown(inReference, templatesMapping.Select(static map => map.reference)) is { } reason)
        {
            inFailed(reason);
            return;
        }
        var loader = new AssetLoader<TemplateBase>();
        loader.OnFailed += inFailed;
        loader.OnComplete += made =>
        {
            pool[inReference] = made;
            callback?.Invoke(made);
        };
        loader.Instantiate(inReference, null);
    }

    /// <summary>Ends a question. The exercise object waits here, without pieces, for the next question of its kind.</summary>
    public void ResetTemplate(TemplateBase inTemplate)
    {
        this.LeaveTrace("On Reset Template ");
        inTemplate.ResetTemplate();
        inTemplate.RemoveBlocks();
        inTemplate.Visibility = false;
        inTemplate.Object.SetParent(Object);
    }

    void LoadAssetFailed(string inError) => LoadFailure.Show("Template", inError);

    public override void ReleaseReferences()
    {
        categoriesMapping = [];
        templatesMapping = [];
    }
}

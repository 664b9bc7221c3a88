using Norvel.App;

namespace Norvel.Exercises;

/// <summary>Knows all kinds of exercises and lends the screen that plays a question. There is one object for each kind.</summary>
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

    /// <param name="templateId">As questions name it.</param>
    /// <returns>An entry without reference when nobody knows the id.</returns>
    public TemplateMap GetTemplateMap(int templateId)
    {
        if (templatesMapping.Find(map => map.model.id == templateId) is { } found) return found;
        if (Application.Parameters.enableDebug) Host.Log.Error($"//. Template with ID: {templateId} Not mapped!");
        return new TemplateMap();
    }

    /// <summary>What kind of question that is.</summary>
    public static TemplateModel KindOf(QuestionModel inQuestion) => Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId).model;

    /// <summary>Nothing in the exercise is judged, so it gives no stars.</summary>
    public static bool IsOnlyRead(ExerciseModel inExercise) => inExercise.questions.TrueForAll(static question => KindOf(question).IsPage);

    /// <summary>How an exercise with a question of this kind looks in the list.</summary>
    public ExerciseButtonType TileOf(int templateId) => GetTemplateMap(templateId).model.tile;

    /// <summary>Whether anybody has built the kind of this id.</summary>
    public bool CanPlay(int templateId) => ExerciseAssets.References.Contains(GetTemplateMap(templateId).reference);

    /// <summary>What the author of a question still has to do before anybody can play it.</summary>
    /// <returns>A sentence; null when nothing is missing.</returns>
    public static string? WhatIsMissing(QuestionModel inQuestion)
    {
        var templates = Need<TemplatesSystem>();
        return templates.CanPlay(inQuestion.templateId) ? ExerciseAssets.WhatIsMissing(templates.GetTemplateMap(inQuestion.templateId).reference, inQuestion)
            : "This template can’t be played yet: choose another one.";
    }

    /// <summary>The same for authors, who show places on a picture while they try the question out: before that it can be played, but not solved.</summary>
    public static string? WhatIsLeftToDo(QuestionModel inQuestion) =>
        WhatIsMissing(inQuestion) ?? (ExerciseAssets.IsPlaced(Need<TemplatesSystem>().GetTemplateMap(inQuestion.templateId).reference, inQuestion) ? null : "Show under “Try it” where the places are.");

    /// <summary>
    /// Gives the exercises of a chapter the look and the number by which pupils know them. Only those of the usual kind are counted;
    /// the others go with the number before them. Those without a question aren't seen and have none.
    /// </summary>
    public void Number(IEnumerable<ExerciseModel> inExercises, bool inIsSingleQuestion = true)
    {
        var number = 0;
        foreach (var exercise in inExercises)
        {
            var isSeen = exercise.PlayableQuestions.Count > 0;
            if (exercise.SetType(inIsSingleQuestion, TileOf) == ExerciseButtonType.Index && isSeen) number++;
            exercise.displayIndex = isSeen ? number : 0;
        }
    }

    public TemplateMap GetTemplateMap(TemplateName inName) => templatesMapping.Find(map => map.name == inName) ?? new TemplateMap();
    public string GetReference(TemplateName inName) => GetTemplateMap(inName).reference;
    public void GetTemplate(TemplateName inName, Action<TemplateBase>? callback) => GetTemplate(GetReference(inName), callback);

    /// <summary>Hands out the template of that reference: at once when the scene has used it before, else a moment later.</summary>
    /// <param name="inFailed">Told instead of the user when there is no such template or it can't be made.</param>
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

    /// <summary>The question is over: the template waits here, without pieces, for the next one of its kind.</summary>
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

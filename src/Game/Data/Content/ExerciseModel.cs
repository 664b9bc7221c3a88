namespace Norvel.Data;

/// <summary>An exercise: several questions that are played and scored together.</summary>
public sealed class ExerciseModel : AppModel
{
    public int id;
    public int chapterId;
    public string title = "";
    public int index;
    public bool enabled;
    public int scoreId;
    public int displayIndex;
    public ExerciseButtonType buttonType;
    public ScoreModel? score;
    public List<QuestionModel> questions = [];

    Dictionary<int, QuestionModel>? map;

    public ExerciseModel() { }
    public ExerciseModel(int inExerciseId) => id = inExerciseId;

    public ExerciseModel(int inChapterId, string inTitle, int inIndex)
    {
        title = inTitle;
        chapterId = inChapterId;
        index = inIndex;
        enabled = true;
    }

    public ExerciseButtonType ButtonType { get => buttonType; set => buttonType = value; }
    public ScoreModel? Score { get => score; set => score = value; }
    public List<QuestionModel> Questions { get => questions; set => questions = value; }

    /// <summary>The questions by id, built at the first access. Questions that are added later are missing here.</summary>
    public Dictionary<int, QuestionModel> QuestionsMap => map ??= MapById(questions);

    /// <summary>The questions that pupils see if the exercise is enabled.</summary>
    public List<QuestionModel> PlayableQuestions => questions.FindAll(static question => question.isComplete);

    public bool IsDone => score is { isDone: true };

    public QuestionModel? GetQuestionHolder(int questionId) => QuestionsMap.GetValueOrDefault(questionId);

    /// <summary>Chooses the look of the exercise's tile by the templates of its questions, stores it and returns it.</summary>
    /// <param name="inTileOf">Returns the tile for a template's id.</param>
    public ExerciseButtonType SetType(bool isSingleQuestion, Func<int, ExerciseButtonType> inTileOf)
    {
        var playable = PlayableQuestions;
        if (isSingleQuestion)
            return buttonType = playable is [var only] ? inTileOf(only.templateId) : ExerciseButtonType.Index;

        // The first of these that occurs among the questions decides: a text before a story, a story before an exam, an exam before a picture.
        ReadOnlySpan<ExerciseButtonType> order =
            [ExerciseButtonType.Text, ExerciseButtonType.Story, ExerciseButtonType.Exam, ExerciseButtonType.Image];
        foreach (var tile in order)
            if (playable.Exists(question => inTileOf(question.templateId) == tile))
                return buttonType = tile;
        return buttonType = ExerciseButtonType.Index;
    }

    public override string ToJson() => Json.WriteIndented(this);
    public override Form ToForm() => new()
    {
        { "id", id }, { "chapterId", chapterId }, { "title", title }, { "index", index }, { "scoreId", scoreId }, { "enabled", enabled },
    };

    /// <summary>
    /// Returns the values that authors can change in an exercise. They include the order of
    /// its questions, but not the exercise's own position, which belongs to the chapter.
    /// </summary>
    internal override Form PlainForm()
    {
        var form = ToForm();
        form.Remove("index");
        form.Add("questions", string.Join(',', questions.Select(static question => question.id)));
        return form;
    }

    internal override Form Changes(Form? inSent = null) => PlainForm().ChangedFrom(Stored ?? [], inSent);

    public override int GetId() => id;
    public override int GetIndex() => index;
    public override string GetUri(bool includeBase) => ApiList.Exercise(includeBase);
}

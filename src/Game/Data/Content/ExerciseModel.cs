namespace Norvel.Data;

/// <summary>An exercise: a row of questions that are played and scored together.</summary>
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

    /// <summary>Built from the questions at the first look-up; questions added later are not found here.</summary>
    public Dictionary<int, QuestionModel> QuestionsMap => map ??= MapById(questions);

    /// <summary>Those that children see. Where the fields were never made, there is nothing to answer.</summary>
    public List<QuestionModel> PlayableQuestions => questions.FindAll(static question => question.fields.Count > 0);

    public bool IsDone => score is { isDone: true };

    public QuestionModel? GetQuestionHolder(int questionId) => QuestionsMap.GetValueOrDefault(questionId);

    /// <summary>Chooses the look of the tile by the templates of the questions, keeps it and returns it.</summary>
    /// <param name="inTileOf">By the id of a template.</param>
    public ExerciseButtonType SetType(bool isSingleQuestion, Func<int, ExerciseButtonType> inTileOf)
    {
        var playable = PlayableQuestions;
        if (isSingleQuestion)
            return buttonType = playable is [var only] ? inTileOf(only.templateId) : ExerciseButtonType.Index;

        // A text to read shows before a story, a story before an exam, an exam before a picture.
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

    /// <summary>What authors change here: the order of its questions, all of them. Its own place is its chapter's business.</summary>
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

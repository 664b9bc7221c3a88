namespace Norvel.Data;

/// <summary>The repairs that the back-end can switch on.</summary>
public enum FixDataTypes { FixQuestions = 1, FixSituation = 2, FixQuizFields = 3, FixTemplates = 4 }

/// <summary>
/// Repairs a loaded chapter in memory: converts older conventions to those that the exercises expect. The stored content stays as it is
/// (<see cref="StoredContent"/>), except that missing fields are created for authors. Repairing a chapter again changes nothing.
/// </summary>
public sealed partial class ConvertOldDataToNew
{
    static readonly HashSet<QuizFieldsType> WithTexts =
    [
        QuizFieldsType.Text, QuizFieldsType.TextText, QuizFieldsType.ImageText, QuizFieldsType.ToggleText, QuizFieldsType.Paragraph,
        QuizFieldsType.ImageABTextAB, QuizFieldsType.WordsGenerator, QuizFieldsType.DecoysGenerator,
        QuizFieldsType.ParentToggleTextField, QuizFieldsType.ChildToggleText, QuizFieldsType.ParentText,
    ];

    /// <summary>The direction that fractions are written in: that of the chapter's language.</summary>
    public LayoutType layout;

    QuestionModel? lastQuestionModel;

    /// <summary>Whether the repair decides which situations have voice clips. False in play, where the server's values are used.</summary>
    internal bool CountsAudio { get; init; } = true;

    /// <summary>Repairs the chapter that the pupil is about to play.</summary>
    public void FixData(PlayerModels inModels)
    {
        if (inModels.selectedChapter is { } chapter) Fix(chapter, inModels.remoteConfig);
    }

    /// <summary>Repairs the chapter that staff are about to edit.</summary>
    /// <param name="inCreate">Creates a field on the server, and passes on the stored record.</param>
    public void FixData(EditorModels inModels, Action<QuizFieldModel, Action<QuizFieldModel>> inCreate)
    {
        if (inModels.selectedChapter is { } chapter) Fix(chapter, inModels.remoteConfig, inCreate);
    }

    /// <param name="inCreate">Creates a missing field on the server. Null when the chapter is for a pupil.</param>
    internal void Fix(ChapterModel inChapter, RemoteConfigModel? inConfig, Action<QuizFieldModel, Action<QuizFieldModel>>? inCreate = null)
    {
        var inEditor = inCreate != null;
        if (inEditor) inChapter.MarkStored(inChapter.ToForm());
        layout = inChapter.Language.GetLayout();
        var switches = inConfig?.inGameParams ?? [];
        // This key may also be given as a number.
        var questions = switches.Find(entry => Enum.TryParse<FixDataTypes>(entry.key, out var key) && key == FixDataTypes.FixQuestions).toFix;
        var fields = switches.Find(entry => entry.key == nameof(FixDataTypes.FixQuizFields)).toFix;
        var situations = switches.Find(entry => entry.key == nameof(FixDataTypes.FixSituation)).toFix;
        var templates = switches.Find(entry => entry.key == nameof(FixDataTypes.FixTemplates)) is { toFix: true, ids: { } ids } ? ids : [];

        foreach (var exercise in inChapter.Exercises)
        {
            if (inEditor) exercise.MarkStored(exercise.PlainForm());
            foreach (var question in exercise.Questions)
                StoredContent.Repair(question, inKeeps: inEditor, () =>
                {
                    if (questions) FixQuestion(question);
                    if (fields) FixQuizFields(question);
                    if (templates.Contains(question.templateId)) FixTemplate(question, inCreate);
                    if (situations && question.situation != null) FixSituation(question.situation);
                });
            // Pupils get only the questions that can be played. Staff may still be about to write the others.
            if (!inEditor) exercise.Questions = exercise.PlayableQuestions;
        }
    }

    void FixQuestion(QuestionModel inQuestion)
    {
        DataLog.Debug("FixQuestion");
        FixParentheses(inQuestion.mainQuestion);
        FixParentheses(inQuestion.subQuestion);
        inQuestion.TimerType = inQuestion.time switch
        {
            > 0 => QuestionTimerType.TimedAnswer,
            0 => QuestionTimerType.None,
            < 0 => QuestionTimerType.WaitForCountdown,
        };
        if (inQuestion.mainQuestion == "") return;
        if (inQuestion.mainQuestion.StartsWith('@'))
        {
            inQuestion.mainQuestion = ConvertFractions(inQuestion.mainQuestion[1..]);
            inQuestion.subQuestion = ConvertFractions(inQuestion.subQuestion);
        }
        foreach (var field in inQuestion.Fields)
            if (WithTexts.Contains(field.QFType)) FixFractions(field, inQuestion.useMathExpressions);
    }

    void FixFractions(QuizFieldModel inField, bool inUsesMath)
    {
        var (textA, textB) = (ConvertFractions(inField.textA), ConvertFractions(inField.textB));
        if (inField.HasTextA && (inUsesMath || textA != inField.textA)) (inField.textA, inField.textAHasFraction) = (textA, true);
        if (textB != inField.textB) (inField.textB, inField.textBHasFraction) = (textB, true);
    }

    void FixQuizFields(QuestionModel inQuestion)
    {
        DataLog.Debug("FixQuizFields");
        foreach (var field in inQuestion.Fields)
        {
            FixParentheses(field.textA);
            FixParentheses(field.textB);
        }
    }

    public void FixSituations(List<SituationModel>? inSituations, Action? inCallbackAction = null)
    {
        foreach (var situation in inSituations ?? []) FixSituation(situation);
        inCallbackAction?.Invoke();
    }

    public void FixSituation(SituationModel situation)
    {
        DataLog.Debug("FixSituation");
        situation.hasText = !string.IsNullOrWhiteSpace(situation.text);
        situation.hasIcon = situation.iconId > 0;
        if (CountsAudio) situation.hasAudio = situation.vocalNameId > 0;
        if (situation.text == "") return;

        FixParentheses(situation.text);
        if (situation.text.EndsWith('#'))
        {
            situation.isText = true;
            situation.text = situation.text[..^1];
        }
        if (situation.text.StartsWith('@'))
        {
            DataLog.Debug("//Fix. Situation Text " + situation.text);
            situation.isMathematical = true;
            situation.text = ConvertFractions(situation.text[1..]);
            DataLog.Debug("//Fixed. Final Situation Text " + situation.text);
        }
        situation.elements = (!string.IsNullOrWhiteSpace(situation.text) ? 1 : 0) + (situation.isMathematical ? 2 : 0) + (situation.iconId != 0 ? 4 : 0)
            + (situation.isText ? 8 : 0) + (CountsAudio && situation.vocalNameId != 0 ? 16 : 0);
    }

    /// <summary>Shows the question's texts as mathematics from now on.</summary>
    /// <param name="inSave">Saves the question on the server.</param>
    public void FixQuestionUseMath(QuestionModel questionModel, Action<QuestionModel> inSave)
    {
        if (lastQuestionModel?.id == questionModel.id) return;
        lastQuestionModel = questionModel;
        questionModel.useMathExpressions = true;
        inSave(questionModel);
        DataLog.Debug($"---Fix useMath for Exercise {questionModel.exerciseId} Question id= {questionModel.id}");
    }

    public string ConvertFractions(string input) => FractionText.ConvertFractions(input, layout);

    /// <summary>Logs brackets that were typed the wrong way round. The text itself isn't changed.</summary>
    public void FixParentheses(string inFix)
    {
        var open = inFix.IndexOf('(');
        if (open < 0 || inFix.IndexOf(')') > open || inFix.Count(sign => sign == '(') != inFix.Count(sign => sign == ')')) return;
        var turned = string.Concat(inFix.Select(sign => sign switch { '(' => ')', ')' => '(', _ => sign }));
        DataLog.Debug($"<color=#58d124> Fixed Parentheses for: {turned} </color>");
    }
}

/// <summary>Repairs the chapter that the pupil is about to play.</summary>
public static class DataCorrectionHelper
{
    public static void FixData(PlayerModels inModels) => new ConvertOldDataToNew { CountsAudio = false }.FixData(inModels);
}

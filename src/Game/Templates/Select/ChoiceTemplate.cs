using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// Options to choose from: one, when one is right, else as many as one likes. A kind of this sort offers them (<see cref="Offer"/>)
/// and lays them out (<see cref="TemplateBase.GenerateCompleted"/>); everything about the answer is done here.
/// </summary>
public abstract class ChoiceTemplate<T> : TemplateBase where T : SelectableBlock
{
    protected List<T> Options { get; } = [];
    /// <summary>The options that are read or heard: a field without words and voice is none.</summary>
    protected static IEnumerable<QuizFieldModel> PhrasesOf(QuestionModel inQuestion) =>
        inQuestion.GetFieldsByType(QuizFieldsType.ToggleText).Where(static phrase => phrase.SaysA);

    /// <summary>What is missing where one chooses among these fields.</summary>
    protected static string? MissingAmong(IEnumerable<QuizFieldModel> inOptions) =>
        inOptions.Count() < 2 ? "Give at least two answers to choose from."
        : inOptions.Any(static option => option.toggleA) ? null : "No answer is right yet: switch on the one that is.";

    protected bool HasSeveralAnswers => Options.Count(static option => option.IsToggle) > 1;
    /// <summary>The choice moves from option to option; else each is turned on and off.</summary>
    protected virtual bool TakesOne => !HasSeveralAnswers;
    /// <summary>Where several are right, a single one is no whole answer yet.</summary>
    protected virtual bool AsksForSeveral => false;

    /// <summary>An option that shows a field, with its voice. The field's toggle says whether it is right.</summary>
    protected T Offer(BlockName inName, Component inParent, QuizFieldModel inField)
    {
        var option = Take<T>(inName, inParent);
        Offer(option, inField);
        return option;
    }

    protected void Offer(T inOption, QuizFieldModel inField)
    {
        inOption.Initialize(inField);
        Offer(inOption);
        AddVoice(inField.textAVocal, inOption.audioAnimations);
    }

    protected void Offer(T inOption)
    {
        inOption.OnTap += () => Choose(inOption);
        Options.Add(inOption);
    }

    void Choose(T inOption)
    {
        if (TakesOne) ClearAnswer();
        if (inOption.IsSelected) inOption.Unselect();
        else inOption.Select();
    }

    IEnumerable<T> Selected => Options.Where(static option => option.IsSelected);

    bool IsRight(T inSelected) => inSelected.IsRight(Selected, static option => option.Signs, Options.Where(static option => option.IsToggle).Select(static option => option.Signs));

    public override bool GetResult() => Selected.Count() == (TakesOne ? 1 : Options.Count(static option => option.IsToggle)) && Selected.All(IsRight);
    public override bool IsFinished() => Options.Count(static option => option.IsSelected) > (AsksForSeveral && HasSeveralAnswers ? 1 : 0);
    public override string UnfinishedTextId => Options.Exists(static option => option.IsSelected) ? "PlayChooseMore" : "PlayChooseAnswer";

    public override void ShowCorrectAnswer()
    {
        ClearAnswer();
        foreach (var option in Options) option.SetCorrectAnswer();
    }

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var option in Selected) option.Judge(IsRight(option));
    }

    public override void RestartTemplate() => ClearAnswer();

    protected override void ClearAnswer()
    {
        foreach (var option in Options) option.Unselect();
    }

    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        Options.Clear();
    }

    /// <summary>The first two options take turns, whichever is right: the question is still the pupil's own.</summary>
    protected override List<HandPosition> ShowHow() =>
        Options.Count < 2 ? [] : [Point(Options[0], Options[1]), Point(Options[1], Options[0])];

    static HandPosition Point(T inOption, T inOther) => new(LowerEdge(inOption), () =>
    {
        inOther.Unselect();
        inOption.Select();
    });
}

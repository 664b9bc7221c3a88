using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises in which pupils choose from options: one if only one is right, otherwise any number. A subclass creates the options (<see
/// cref="Offer"/>) and arranges them (<see cref="TemplateBase.GenerateCompleted"/>). Everything about the answer is done here.
/// </summary>
public abstract class ChoiceTemplate<T> : TemplateBase where T : SelectableBlock
{
    protected List<T> Options { get; } = [];
    /// <summary>Returns the options that have a text or a voice. Other fields are ignored.</summary>
    protected static IEnumerable<QuizFieldModel> PhrasesOf(QuestionModel inQuestion) =>
        inQuestion.GetFieldsByType(QuizFieldsType.ToggleText).Where(static phrase => phrase.SaysA);

    /// <summary>Returns what is missing in a question with these options; null if it is complete.</summary>
    protected static string? MissingAmong(IEnumerable<QuizFieldModel> inOptions) =>
        inOptions.Count() < 2 ? "Give at least two answers to choose from."
        : inOptions.Any(static option => option.toggleA) ? null : "No answer is right yet: switch on the one that is.";

    protected bool HasSeveralAnswers => Options.Count(static option => option.IsToggle) > 1;
    /// <summary>Whether choosing an option clears the previous choice. Otherwise, each option is turned on and off independently.</summary>
    protected virtual bool TakesOne => !HasSeveralAnswers;
    /// <summary>Whether a question with several right options can be judged only when at least two are chosen.</summary>
    protected virtual bool AsksForSeveral => false;

    /// <summary>Creates the option for a field and adds its voice. The field's toggle defines whether the option is right.</summary>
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
    public override bool OnlyLacksSomething => Selected.Count() < Options.Count(static option => option.IsToggle) && Selected.All(IsRight);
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

    /// <summary>Chooses the first two options in turn, whichever is right, so that the tutorial doesn't reveal the answer.</summary>
    protected override List<HandPosition> ShowHow() =>
        Options.Count < 2 ? [] : [Point(Options[0], Options[1]), Point(Options[1], Options[0])];

    static HandPosition Point(T inOption, T inOther) => new(LowerEdge(inOption), () =>
    {
        inOther.Unselect();
        inOption.Select();
    });
}

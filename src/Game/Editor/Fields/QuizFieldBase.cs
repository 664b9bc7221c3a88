using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Editor.Fields;

/// <summary>
/// The editor of one field. Every change is written into the field's record at once, and then saved.
/// Each type of field defines its controls, and which of them are marked while they are empty; see <see cref="FieldKinds"/>.
/// </summary>
public abstract partial class QuizFieldBase : SceneBehaviour
{
    readonly FieldPart[] parts;
    QuizFieldDataType required;
    private protected TemplateModel template = null!;

    protected QuizFieldBase(params FieldPart[] inParts) => parts = inParts;

    public QuizFieldModel model { get; private set; } = null!;
    public QuestionModel question { get; private set; } = null!;
    public QuizFieldContainerSystem container { get; private set; } = null!;
    public ComposedQuizFieldBase? parent { get; private set; }
    public FieldHeading heading { get; private set; } = null!;
    /// <summary>Whether the author can't remove the field.</summary>
    public bool isPermanent { get; private set; }

    /// <summary>The parts of the field that are marked while they are empty.</summary>
    protected virtual QuizFieldDataType All => QuizFieldDataType.None;
    /// <summary>The parts of the field that are only marked while all of them are empty.</summary>
    protected virtual QuizFieldDataType One => QuizFieldDataType.None;

    /// <summary>Whether the field is complete. An empty field is also complete if the question can be played without it.</summary>
    public bool IsComplete { get; private set; }

    /// <summary>Whether the field has an ordinary input field.</summary>
    internal bool TakesText => parts.Any(static part => part is FieldPart.TextA or FieldPart.Paragraph);

    internal bool IsGoing => Application.GetSystem<SavingDesk>()?.IsGoing(model) == true || parent is { IsGoing: true };

    public void MasterInitialize(QuestionModel inQuestion, TemplateModel inTemplate, QuizFieldModel inModel, QuizFieldContainerSystem inContainer, bool inIsPermanent, ComposedQuizFieldBase? inParent)
    {
        (question, template, model, container, isPermanent, parent) = (inQuestion, inTemplate, inModel, inContainer, inIsPermanent, inParent);
    }

    public virtual void SpecificInitialize(List<FieldsValidation>? inValidation, FieldHeading inHeading)
    {
        heading = inHeading;
        required = FieldsTypeMapping.Required(inValidation);
        Build(inHeading);
        CheckData();
    }

    protected virtual QuizFieldDataType Filled()
    {
        var filled = QuizFieldDataType.None;
        if (model.HasTextA && heading.Fits?.Invoke(model.textA) != false || heading.MayBeSpoken && model.HasAudioA) filled |= QuizFieldDataType.TextA;
        if (model.HasTextB || heading.MayBeSpoken && model.HasAudioB) filled |= QuizFieldDataType.TextB;
        if (model.HasIconA) filled |= QuizFieldDataType.SpriteA;
        if (model.HasIconB) filled |= QuizFieldDataType.SpriteB;
        if (model.toggleA) filled |= QuizFieldDataType.ToggleA;
        if (model.HasAudioA) filled |= QuizFieldDataType.VoiceA;
        return filled;
    }

    /// <summary>
    /// Marks whether the field is complete and, once the author has begun to fill it in, what
    /// is missing. An empty field counts as complete if the question can be played without it.
    /// </summary>
    public virtual void CheckData()
    {
        ShowGoing(IsGoing);
        var (missing, isBegun) = (Missing(), heading.IsTask || EditModeSystem.HoldsSomething(model));
        ShowMissing(isBegun ? missing : QuizFieldDataType.None);
        Mark(missing == QuizFieldDataType.None || !isBegun && TemplatesSystem.WhatIsMissing(question) == null);
    }

    QuizFieldDataType Missing()
    {
        var filled = Filled();
        var missing = (All | required) & ~filled;
        return (One & filled) == 0 ? missing | One : missing;
    }

    protected void Mark(bool inIsComplete)
    {
        IsComplete = inIsComplete;
        statusMark.SetIsValid(inIsComplete && Application.GetSystem<SavingDesk>()?.IsRefused(model) != true);
    }

    /// <summary>Reports that the author is typing. The record already has the new text.</summary>
    protected void NoteTyping() => Application.GetSystem<SavingDesk>()?.NoteTyping(model);

    /// <summary>Reports a change that the record already contains.</summary>
    protected void ReportChange(QuizFieldEvents inEvent, object inValue) => EventsManager.InvokeEvent(inEvent, this, inValue);

    public void UpdateDataBase() => Records.Save(model);

    /// <summary>Takes over text that is still being typed, because the author goes on elsewhere.</summary>
    public virtual void EndEdit() { }

    public void AskToRemoveField()
    {
        var popups = Need<EditorPopupsSystem>();
        if (isPermanent) popups.Toast("This row always stays · " + EditorPopUpText.PermanentField);
        else if (!container.CanRemoveField) popups.QuickInfo("Nothing more can be deleted here\n" + EditorPopUpText.MinField);
        else Need<EditModeSystem>().AskToDelete(model, question,
            $"Delete row {statusMark.Number} ({heading.Title})?\n{EditorPopUpText.RemoveQuizField}", () => container.RemoveField(question, model), this);
    }

    public override void ReleaseReferences() { }
}

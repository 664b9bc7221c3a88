using System.Globalization;
using Norvel.App;
using Norvel.Editor.Fields;
using Norvel.Editor.Situations;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

/// <summary>
/// The form for everything that belongs to a question besides its fields, such as its texts and its timer. Changes are saved automatically.
/// </summary>
public sealed partial class QuestionForm : SceneBehaviour
{
    QuestionModel? question;
    TemplateMap? template;

    public EditedText mainQuestion = null!, subQuestion = null!, successMessage = null!;
    public InputField time = null!;
    public Toggle useMathExpressionsToggle = null!, isAutoPlay = null!;
    public Button additionalDataButton = null!, templateBtn = null!, situationBtn = null!;
    public MLDropDown mlDropDown = null!;

    protected override void OnCreated()
    {
        mainQuestion.OnTyped += text =>
        {
            question?.mainQuestion = text;
            AskForTexts();
        };
        subQuestion.OnTyped += text => question?.subQuestion = text;
        successMessage.OnTyped += text =>
        {
            question?.successMessage = text;
            AskForTexts();
        };
        foreach (var text in (EditedText[])[mainQuestion, subQuestion, successMessage])
        {
            text.OnGrown += Arrange;
            text.Field.OnSubmitted += _ => Need<FieldsContainer>().GoOn(text);
        }
        audioMainQuestion.OnChosen += clip => Change(question => question.mainQuestionVocalId = clip);
        audioSubQuestion.OnChosen += clip => Change(question => question.subQuestionVocalId = clip);
        audioSuccessButton.OnChosen += clip => Change(question => question.successVocalId = clip);
        time.OnChanged += _ =>
        {
            CancelCall(nameof(TakeTime));
            CallLater(nameof(TakeTime), () => TakeTime(), SavingDesk.Rest);
        };
        time.OnFinished += _ =>
        {
            // A number that can't be used stays in the input field, marked as wrong.
            if (TakeTime()) ShowTime();
        };
        useMathExpressionsToggle.OnChanged += isOn => Change(question => question.useMathExpressions = isOn);
        isAutoPlay.OnChanged += isOn => Change(question => question.isAutoPlay = isOn);
        mlDropDown.OnUpdateQuestionLanguage += language =>
        {
            if (question?.languageId != language) Change(question => question.languageId = language);
            ShowTemplate();
        };
        fontButton.OnChosen += font => Change(question => question.fontFamily = font);
        situationBtn.OnClick += static () => Need<EditorSituationSystem>().OpenDialog();
        // The picker returns -1 for no picture, but questions store 0.
        successIconButton.OnChosen += icon => Change(question => question.successIconId = Math.Max(0, icon));
        additionalDataButton.OnClick += () =>
        {
            Change(static question => question.additionalData = "");
            additionalDataButton.Interactable = false;
        };
        Arrange();
    }

    void Change(Action<QuestionModel> inChange)
    {
        if (question == null) return;
        inChange(question);
        AskForTexts();
        question.UpdateDataBase(null);
    }

    bool IsPage => template?.model.IsPage == true;

    void AskForTexts()
    {
        // If pupils have to answer something, the main question must tell them what to do, as text or voice.
        mainQuestion.IsNeeded = template?.model is { IsPage: false, isRightOnceRead: false } && question is { mainQuestionVocalId: <= 0 } && string.IsNullOrWhiteSpace(question.mainQuestion);
        // Pupils only get the picture and the voice of the success message if it has a text.
        successMessage.IsNeeded = !IsPage && question is { successMessage: "" } and ({ successVocalId: > 0 } or { successIconId: > 0 });
    }

    /// <summary>
    /// Hides the success message for pages, which have no right answer. A message that was stored earlier stays visible, so that it can be removed.
    /// </summary>
    void OfferMessage()
    {
        var isOffered = !IsPage || question is not { successMessage: "", successVocalId: 0, successIconId: 0, fontFamily: "" };
        foreach (var part in (Component[])[successMessage, fontButton, successCaption, successIconButton]) part.Object.Active = isOffered;
        AskForTexts();
    }

    /// <summary>Saves the typed number of seconds. With a negative number, the pupil can only answer after the countdown.</summary>
    /// <returns>False if the number is not allowed. The question then keeps its old time.</returns>
    internal bool TakeTime()
    {
        CancelCall(nameof(TakeTime));
        _ = int.TryParse(time.Value, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var seconds);
        var isKnown = question == null || question.time == seconds;
        var isTaken = isKnown || QuestionModel.IsTime(seconds);
        MarkTime(!isTaken);
        if (isKnown || !isTaken) return isTaken;
        Change(question =>
        {
            question.time = seconds;
            question.TimerType = seconds switch { 0 => QuestionTimerType.None, > 0 => QuestionTimerType.TimedAnswer, _ => QuestionTimerType.WaitForCountdown };
        });
        return true;
    }

    internal void ShowTime()
    {
        time.SetSilently((question?.time ?? 0).ToString(CultureInfo.InvariantCulture));
        MarkTime(false);
    }

    void MarkTime(bool inIsWrong)
    {
        timeEntry.State = inIsWrong ? EntryState.Wrong : EntryState.Plain;
        timeAdvice.Object.Active = inIsWrong;
    }

    public void BindData(QuestionModel inQuestion, TemplateMap? inTemplate)
    {
        TakeTime();
        (question, template) = (inQuestion, inTemplate);
        // The template and the situation can only be changed once the question exists at the back-end.
        templateBtn.Interactable = situationBtn.Interactable = inQuestion.id > 0;
        var languages = Need<MLSystem>().AvailableLanguages;
        // Older questions may name a language that no longer exists.
        mlDropDown.SelectLanguage(languages.Any(language => language.language == inQuestion.languageId) ? inQuestion.languageId : Application.GetEditorModel()!.selectedChapter!.language);
        mainQuestion.Show(inQuestion.mainQuestion, inQuestion, nameof(inQuestion.mainQuestion));
        subQuestion.Show(inQuestion.subQuestion, inQuestion, nameof(inQuestion.subQuestion));
        successMessage.Show(inQuestion.successMessage, inQuestion, nameof(inQuestion.successMessage));
        audioMainQuestion.Show(inQuestion.mainQuestionVocalId);
        audioSubQuestion.Show(inQuestion.subQuestionVocalId);
        audioSuccessButton.Show(inQuestion.successVocalId);
        ShowTime();
        useMathExpressionsToggle.SetSilently(inQuestion.useMathExpressions);
        isAutoPlay.SetSilently(inQuestion.isAutoPlay);
        additionalDataButton.Interactable = inQuestion.additionalData.Length > 0;
        successIconButton.Show(inQuestion.successIconId);
        fontButton.Show(inQuestion.fontFamily);
        OfferMessage();
        ShowSituation((SituationElements)(inQuestion.situation?.elements ?? 0));
        ShowTemplate();
        Arrange();
    }

    /// <summary>Shows the exercise kind, with its name in the language of the question.</summary>
    void ShowTemplate()
    {
        templateIcon.Picture = Host.Pictures.Get(template?.picture ?? "puzzle-piece");
        ShowTemplateName(template?.model.GetName((ContentLanguage)Need<MLSystem>().CurrentLanguage!.language) ?? "Unknown");
    }

    internal void ShowSituation(SituationElements inElements)
    {
        ReadOnlySpan<SituationElements> parts = [SituationElements.Text, SituationElements.Icon, SituationElements.Audio, SituationElements.IsMathematical];
        for (var i = 0; i < parts.Length; i++) situationMarks[i].Color = inElements.HasFlag(parts[i]) ? Look.Leaf : StaffLook.Frame;
    }

    public override void ReleaseReferences() => question = null;
}

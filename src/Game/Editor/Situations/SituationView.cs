using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Situations;

/// <summary>
/// The dialog for the situation of a question, such as a story: its title, text, picture and voice. Only the button "Save" saves changes.
/// </summary>
public sealed partial class SituationView : StaffDialog, IReadsWithChapter, IIconReceiver
{
    SituationModel model = null!;
    int lastSelectedIcon, opening;
    string news = "";
    bool isBinding, isWaiting;
    // True if the back-end may have stored a version although no response has arrived. If the author types the old text back, it must be saved, too.
    bool hasSent;

    static EditorSituationSystem Situations => Need<EditorSituationSystem>();

    public int GetCurrentIcon => lastSelectedIcon;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        situationTitle.Field.OnChanged += _ => Change();
        situationTitle.Field.OnSubmitted += _ => inputField.Field.Focus();
        inputField.Field.OnChanged += _ => Change();
        isMathematicalToggle.OnChanged += _ => Change();
        isTextToggle.OnChanged += _ => Change();
        selectAudio.OnChosen += _ => Change();
        saveButton.OnClick += Save;
        deleteSituationBtn.OnClick += () => AskToDelete();
        clearButton.OnClick += () => situationTitle.Field.Value = inputField.Field.Value = "";
        previewBtn.OnClick += () => Need<SituationPreview>().Show(model, previewBtn);
        selectSituationBtn.OnClick += static () => Need<SelectSituationDialogView>().OpenDialog();
    }

    /// <param name="inDraft">The version that the author has written but never saved; null if there is none.</param>
    internal void OpenDialog(SituationModel inModel, SituationModel? inDraft)
    {
        opening++;
        hasSent = inDraft != null && Situations.HasSent;
        BindData(inModel);
        if (inDraft != null)
        {
            SubmitSituation(inDraft);
            KeepDraft();
        }
        news = inDraft != null && IsChanged ? "Your draft from last time, not saved yet" : "";
        ShowState();
        ShowWaiting(Situations.IsGoing);
        OpenPanel(isWaiting ? null : situationTitle.Field.Focus);
    }

    /// <summary>Called when the back-end has another version of the situation.</summary>
    /// <param name="inDraft">The author's unsaved version, which stays in the form and keeps the focus; null if there is none.</param>
    internal void ShowNewVersion(SituationModel inModel, SituationModel? inDraft)
    {
        CloseFrom(previewBtn.Object);
        if (inDraft == null)
        {
            BindData(inModel);
            return;
        }
        (model, hasSent, news) = (inModel, isWaiting, "");
        SubmitSituation(inDraft);
        ShowState();
        KeepDraft();
    }

    /// <summary>Shows the picture and the voice clip again, because their files may have been loaded meanwhile.</summary>
    internal void ShowFiles()
    {
        if (!IsOpen) return;
        selectAudio.Show(selectAudio.GetCurrentAudio);
        ShowState();
    }

    void BindData(SituationModel inModel)
    {
        isBinding = true;
        (model, news) = (inModel, "");
        situationTitle.Field.SetSilently("");
        inputField.Field.SetSilently("");
        isMathematicalToggle.SetSilently(inModel.isMathematical);
        isTextToggle.SetSilently(inModel.isText);
        lastSelectedIcon = inModel.iconId;
        selectAudio.Show(inModel.vocalNameId);
        inputField.Field.Value = inModel.text;
        inputField.Field.Caret = 0;
        situationTitle.Field.Value = inModel.title;
        isBinding = false;
        ShowState();
    }

    /// <summary>Copies another situation into the form, as if the author had entered it.</summary>
    public void SubmitSituation(SituationModel inSituation)
    {
        inputField.Field.Value = inSituation.text;
        situationTitle.Field.Value = inSituation.title;
        isMathematicalToggle.IsOn = inSituation.isMathematical;
        isTextToggle.IsOn = inSituation.isText;
        if (lastSelectedIcon != inSituation.iconId) TakeIcon(inSituation.iconId);
        if (selectAudio.GetCurrentAudio == inSituation.vocalNameId) return;
        selectAudio.Show(inSituation.vocalNameId);
        Change();
    }

    // The picker returns -1 for no picture, but situations store 0.
    public void SubmitIcon(IconModel inIcon) => TakeIcon(Math.Max(0, inIcon.id));

    void TakeIcon(int inIcon)
    {
        lastSelectedIcon = inIcon;
        Change();
    }

    void Change()
    {
        if (isBinding) return;
        ShowState();
        KeepDraft();
    }

    SituationModel Written
    {
        get
        {
            var written = new SituationModel(model.questionId, situationTitle.Field.Value, inputField.Field.Value, lastSelectedIcon, model.vocalTitleId, selectAudio.GetCurrentAudio)
            {
                id = Math.Max(-1, model.id),
                isMathematical = isMathematicalToggle.IsOn,
                isText = isTextToggle.IsOn,
            };
            written.CountParts();
            return written;
        }
    }

    /// <summary>Says what a new situation still needs before it can be saved; null if nothing is missing or the form is empty.</summary>
    string? Lacking => model.id > 0 || !HoldsSomething ? null
        : string.IsNullOrWhiteSpace(situationTitle.Field.Value) ? "It can be saved once it has a title"
        : Written.IsValid ? null : "It can be saved once it has a text, a picture or a voice";

    bool HasWords => situationTitle.Field.Value.Length + inputField.Field.Value.Length > 0;
    internal bool HoldsSomething => HasWords || lastSelectedIcon > 0 || selectAudio.GetCurrentAudio > 0;

    // In a new situation, the switches alone don't count as a change.
    bool IsChanged => Written is var written && ((written.title, written.text, written.iconId, written.vocalNameId) != (model.title, model.text, model.iconId, model.vocalNameId)
        || model.id > 0 && (written.isMathematical, written.isText) != (model.isMathematical, model.isText)) || hasSent;

    void KeepDraft()
    {
        if (IsChanged) Situations.KeepDraft(Written);
        else Situations.DropDraft();
    }

    void Save()
    {
        if (model.IsValid && !Written.IsValid)
        {
            AskToDelete("Without text, picture and voice pupils don't see it any more. ");
            return;
        }
        var others = Situations.Sharing;
        if (others.Count == 0) Save(others);
        else Need<EditorPopupsSystem>().YesOrNoInfo($"Other questions of this chapter have the same situation ({others.Count}). Change it there, too?",
            () => Save(others), () => Save([]), inBothChange: true);
    }

    void Save(List<QuestionModel> inOthers)
    {
        // The question may have been deleted while the message was open.
        if (!IsOpen) return;
        ShowWaiting(true);
        hasSent = true;
        var mine = opening;
        Situations.SaveSituationChanges(Written, inOthers, Answered(() => mine == opening));
    }

    /// <summary>Returns the callback for a response. If the open dialog still waits for it, the dialog is unlocked, and closed after a success.</summary>
    Action<bool> Answered(Func<bool> inIsAwaited) => isDone =>
    {
        if (!this.IsAlive() || !IsOpen || !inIsAwaited()) return;
        ShowWaiting(false);
        if (isDone) ClosePanel();
    };

    void AskToDelete(string inReason = "")
    {
        var question = $"{inReason}Delete the situation of this question?\n{EditorPopUpText.RemoveSituation}";
        var known = Situations.Known;
        Need<EditorPopupsSystem>().YesOrNoWarning(question, () =>
        {
            // The question may have been deleted while the warning was open.
            if (!IsOpen) return;
            ShowWaiting(true);
            Situations.DeleteSituation(known, question, Answered(static () => true));
        }, null);
    }

    void AskToClose()
    {
        // While a response is awaited, the author can close the dialog at once: the request continues without it.
        if (isWaiting || !IsChanged) Leave();
        else Need<EditorPopupsSystem>().YesOrNoWarning("What you changed here is not saved. Close it anyway?", Leave, null);
    }

    void Leave()
    {
        // The draft is deleted last, because closing the dialog ends typing, which may store the draft again.
        ClosePanel();
        if (!isWaiting) Situations.DropDraft();
    }
}

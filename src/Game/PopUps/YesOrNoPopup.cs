using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A question with two answers.</summary>
public sealed partial class YesOrNoPopup : CardPopup
{
    TumboFigure? tumbo;
    Text? yesLabel, noLabel;

    public event Action? OnClickYes, OnClickNo;
    internal Func<bool>? isSettled;

    public Button yesBtn = null!, noBtn = null!;
    /// <summary>What the answers are called in exercises of a language.</summary>
    public LanguageBasedLabel[] confirmMsgLabels = [], disagreeMsgLabels = [];

    Text YesLabel => yesLabel ??= yesBtn.Object.GetAll<Text>(true).First();
    Text NoLabel => noLabel ??= noBtn.Object.GetAll<Text>(true).First();

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        yesBtn.OnClick += () => Close(OnClickYes);
        noBtn.OnClick += () => Close(OnClickNo);
    }

    /// <summary>Tumbo thinks with the child, unless the question wants him otherwise.</summary>
    public void Prepare(Action<TumboFigure>? inFigure)
    {
        if (tumbo == null) return;
        tumbo.LookLikePet();
        if (inFigure != null) inFigure(tumbo);
        else tumbo.Play(TumboState.WrongAnswer);
    }

    public void RemoveEvents()
    {
        OnClickYes = null;
        OnClickNo = null;
        isSettled = null;
    }

    protected override void OnUpdate()
    {
        if (!IsClosing && isSettled?.Invoke() == true) Close(OnClickYes);
    }

    public override void SetBtnsTexts() => SetBtnsTexts((ContentLanguage)(Application.GetPlayerModel()?.selectedChapter?.language ?? 0));

    void SetBtnsTexts(ContentLanguage inLanguage)
    {
        YesLabel.Value = confirmMsgLabels.LabelFor(inLanguage);
        NoLabel.Value = disagreeMsgLabels.LabelFor(inLanguage);
    }

    /// <param name="callback">Runs when the pop-up has come.</param>
    /// <param name="inYesIsNextStep">Yes stands out as the next step, in place of the safe no.</param>
    /// <param name="inYesIsHarmless">Escape means yes, in place of no.</param>
    public void Open(string inText, string? inYesText, string? inNoText, PopUpIconType inIcon, Action? callback, bool inYesIsNextStep = false, bool inYesIsHarmless = false)
    {
        Say(inText, style == PopupStyle.Question ? PopUpIconType.None : inIcon);
        Open(callback);
        if (style.IsForStaff) SetBtnsTexts(titleValue.Layout.RightToLeft ? ContentLanguage.Arabic : ContentLanguage.English);
        if (!string.IsNullOrEmpty(inYesText)) YesLabel.Value = inYesText;
        if (!string.IsNullOrEmpty(inNoText)) NoLabel.Value = inNoText;
        var (next, other) = inYesIsNextStep ? (yesBtn, noBtn) : (noBtn, yesBtn);
        // Who only wants to be rid of the question changes nothing.
        var harmless = inYesIsHarmless ? yesBtn : noBtn;
        yesBtn.IsWayOut = yesBtn.TakesEnter = harmless == yesBtn;
        noBtn.IsWayOut = noBtn.TakesEnter = harmless == noBtn;
        Dress(next, other, inIcon);
        Arrange(other, next);
        // Enter must not do what can't be undone, nor what costs something. Where it means the other button than the one that stands out, that is seen.
        Host.Input.Focus(harmless, inByKeyboard: harmless != next);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        RemoveEvents();
        yesLabel = noLabel = null;
    }
}

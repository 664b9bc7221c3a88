using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A question with two answers.</summary>
public sealed partial class YesOrNoPopup : CardPopup
{
    TumboFigure? tumbo;

    public event Action? OnClickYes, OnClickNo;
    internal Func<bool>? isSettled;
    internal Component? form;
    internal Func<string?>? news;
    internal bool bothChange;
    string question = "";

    public Button yesBtn = null!, noBtn = null!;

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        yesBtn.OnClick += () => CloseWith(OnClickYes);
        noBtn.OnClick += () => CloseWith(OnClickNo);
    }

    /// <summary>Shows Tumbo thinking, unless the question sets another pose.</summary>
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
        form = null;
        news = null;
    }

    protected override void OnUpdate()
    {
        if (IsClosing) return;
        if (isSettled?.Invoke() == true) CloseWith(OnClickYes);
        else if (form != null && !form.IsAlive()) CloseWith(null);
        else if (news?.Invoke() is { } told)
        {
            news = null;
            ShowText($"{told}\n{question}", PopUpIconType.Warning, inAsks: true);
            Arrange(noBtn, yesBtn);
        }
    }

    /// <param name="callback">Runs once the pop-up is open.</param>
    /// <param name="inYesIsNextStep">Makes yes stand out as the next step. By default no stands out, as the safe answer.</param>
    /// <param name="inYesIsHarmless">The Escape key means yes instead of no.</param>
    public void Open(string inText, string? inYesText, string? inNoText, PopUpIconType inIcon, Action? callback, bool inYesIsNextStep = false, bool inYesIsHarmless = false)
    {
        question = inText;
        ShowText(inText, style == PopupStyle.Question ? PopUpIconType.None : inIcon, inAsks: true);
        Open(callback);
        if (!string.IsNullOrEmpty(inYesText)) yesBtn.Dress().Label!.Value = inYesText;
        if (!string.IsNullOrEmpty(inNoText)) noBtn.Dress().Label!.Value = inNoText;
        var (next, other) = inYesIsNextStep ? (yesBtn, noBtn) : (noBtn, yesBtn);
        // A user who only closes the question must change nothing.
        var harmless = inYesIsHarmless ? yesBtn : noBtn;
        yesBtn.IsWayOut = harmless == yesBtn && !bothChange;
        noBtn.IsWayOut = harmless == noBtn && !bothChange;
        yesBtn.TakesEnter = noBtn.TakesEnter = false;
        Dress(next, other, inIcon);
        Arrange(other, next);
        // The Enter key presses the harmless button, because it must never do something that can't be undone or that costs something. If the other
        // button stands out, the focus ring shows users of the keyboard which one Enter presses. Questions to authors with a harmless yes may
        // appear while they type, so neither Enter nor space may answer those.
        if (!bothChange && (!style.IsForStaff || !inYesIsHarmless)) Await(harmless, harmless != next && Host.Keyboard.Focused is Control asker && asker.State.HasFlag(ControlState.Focused));
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        RemoveEvents();
    }
}

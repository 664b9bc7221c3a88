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
    string question = "";

    public Button yesBtn = null!, noBtn = null!;

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        yesBtn.OnClick += () => Answer(OnClickYes);
        noBtn.OnClick += () => Answer(OnClickNo);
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
        form = null;
        news = null;
    }

    protected override void OnUpdate()
    {
        if (IsClosing) return;
        if (isSettled?.Invoke() == true) Answer(OnClickYes);
        else if (form != null && !form.IsAlive()) Answer(null);
        else if (news?.Invoke() is { } told)
        {
            news = null;
            Say($"{told}\n{question}", PopUpIconType.Warning, inAsks: true);
            Arrange(noBtn, yesBtn);
        }
    }

    /// <param name="callback">Runs when the pop-up has come.</param>
    /// <param name="inYesIsNextStep">Yes stands out as the next step, in place of the safe no.</param>
    /// <param name="inYesIsHarmless">Escape means yes, in place of no.</param>
    public void Open(string inText, string? inYesText, string? inNoText, PopUpIconType inIcon, Action? callback, bool inYesIsNextStep = false, bool inYesIsHarmless = false)
    {
        question = inText;
        Say(inText, style == PopupStyle.Question ? PopUpIconType.None : inIcon, inAsks: true);
        Open(callback);
        if (!string.IsNullOrEmpty(inYesText)) yesBtn.Dress().Label!.Value = inYesText;
        if (!string.IsNullOrEmpty(inNoText)) noBtn.Dress().Label!.Value = inNoText;
        var (next, other) = inYesIsNextStep ? (yesBtn, noBtn) : (noBtn, yesBtn);
        // Who only wants to be rid of the question changes nothing.
        var harmless = inYesIsHarmless ? yesBtn : noBtn;
        yesBtn.IsWayOut = harmless == yesBtn;
        noBtn.IsWayOut = harmless == noBtn;
        yesBtn.TakesEnter = noBtn.TakesEnter = false;
        Dress(next, other, inIcon);
        Arrange(other, next);
        // Enter must not do what can't be undone, nor what costs something. Where it means the other button than the one that stands out, whoever works with the keys sees that.
        // What staff are offered comes while they write: no key that they press then may answer it.
        if (!style.IsForStaff || !inYesIsHarmless) Await(harmless, harmless != next && Host.Input.Focused is Control asker && asker.State.HasFlag(ControlState.Focused));
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        RemoveEvents();
    }
}

using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A message box. It comes and goes with an animation and tells its view when it has gone.</summary>
public abstract class PopupBase : SceneBehaviour
{
    readonly List<Action> whenClosed = [];
    Action? closeAction;
    Tween? moving;
    Vector2 homeScale;
    CanvasGroup? group;
    // 0 away, 1 at home.
    float shown;
    float homeOpacity = 1;
    bool skipClose;

    /// <summary>Where it stands while it is open.</summary>
    protected Vector2 homePosition;

    public TweenConfig? tweenConfig;
    /// <summary>In which the message is said, where that isn't the program's own.</summary>
    internal ContentLanguage? language;
    /// <summary>The buttons' own words, with their ids. They stand in the language of the message.</summary>
    public List<(Text text, string textId)> languageSetters = [];

    public bool IsOpen { get; private set; }
    /// <summary>Answered, and on its way out.</summary>
    internal bool IsClosing { get; private set; }
    protected CanvasGroup CanvasGroup => group ??= Get<CanvasGroup>() ?? Object.Add<CanvasGroup>();

    public virtual void Initialize(Action? inCloseAction)
    {
        if (tweenConfig == null) throw new NullReferenceException(ExceptionHandler.NullReference("Popup Tween Config"));
        closeAction = inCloseAction;
        homePosition = Rect.AnchoredPosition;
        homeScale = Rect.Scale;
        if (tweenConfig.fadeCanvasGroup) homeOpacity = CanvasGroup.Alpha;
        CloseImmediately();
    }

    public void Open(Action? callback = null)
    {
        foreach (var (text, id) in languageSetters) text.Value = language is { } spoken ? UiTexts.InAllLanguages(id).LabelFor(spoken) : UiTexts.Get(id);
        whenClosed.Clear();
        IsOpen = true;
        IsClosing = false;
        Object.Active = true;
        CanvasGroup.LetPress(true);
        UiSounds.Play(AudioList.PopUp);
        Show(0);
        Move(1, callback);
    }

    /// <summary>Several may wait for one closing: the button's own action first, then whoever wants the place.</summary>
    public virtual void Close(Action? callback = null)
    {
        if (!IsOpen)
        {
            callback?.Invoke();
            return;
        }
        if (callback != null) whenClosed.Add(callback);
        if (IsClosing) return;
        IsClosing = true;
        // A second press on the way out would count twice.
        CanvasGroup.LetPress(false);
        Move(0, Leave);
    }

    public void CloseImmediately(Action? callback = null)
    {
        moving?.Kill();
        if (callback != null) whenClosed.Add(callback);
        Show(0);
        Leave();
    }

    /// <summary>The next close does not tell the view.</summary>
    public void SkipClose() => skipClose = true;

    void Leave()
    {
        moving = null;
        IsOpen = IsClosing = false;
        Object.Active = false;
        var isTold = !skipClose;
        skipClose = false;
        Action[] waiting = [.. whenClosed];
        whenClosed.Clear();
        if (isTold && closeAction != null) Host.Guard(closeAction);
        foreach (var action in waiting) Host.Guard(action);
    }

    // One movement at a time: what was under way ends where it is, and its callback with it.
    void Move(float inTo, Action? inDone)
    {
        moving?.Kill();
        moving = Host.Tweens.To(this, () => shown, Show, inTo, tweenConfig!.duration).Ease(tweenConfig.selectedEase);
        if (inDone != null) moving.OnComplete(inDone);
    }

    void Show(float inPart)
    {
        shown = inPart;
        Rect.AnchoredPosition = Vector2.Lerp(tweenConfig!.startPosition, homePosition, inPart);
        Rect.Scale = Vector2.Lerp(tweenConfig.startScale, homeScale, inPart);
        if (tweenConfig.fadeCanvasGroup) CanvasGroup.Alpha = Math.Clamp(float.Lerp(homeOpacity, tweenConfig.fadeAmount, inPart), 0, 1);
    }

    public override void ReleaseReferences()
    {
        tweenConfig = null;
        languageSetters = [];
        closeAction = null;
    }
}

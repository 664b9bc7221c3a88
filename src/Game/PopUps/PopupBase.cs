using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>A message box. It opens and closes with an animation, and notifies its view once it has closed.</summary>
public abstract class PopupBase : SceneBehaviour
{
    readonly List<Action> whenClosed = [];
    Action? closeAction;
    Tween? moving;
    Vector2 homeScale;
    CanvasGroup? group;
    // The state of the animation: 0 closed, 1 open.
    float shown;
    float homeOpacity = 1;
    bool skipClose;

    /// <summary>The position of the open pop-up.</summary>
    protected Vector2 homePosition;

    public TweenConfig? tweenConfig;
    /// <summary>The language of the message, if it isn't the program's own.</summary>
    internal ContentLanguage? language;
    /// <summary>The labels of the buttons, with their text ids. They are shown in the language of the message.</summary>
    public List<(Text text, string textId)> languageSetters = [];

    public bool IsOpen { get; private set; }
    /// <summary>True during the closing animation, when <see cref="IsOpen"/> is still true.</summary>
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

    /// <summary>Closes the pop-up. The callbacks of several calls run in their order: first the action of the pressed button, then the next pop-up.</summary>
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
        // Another press while the pop-up closes would count as a second answer.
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

    /// <summary>Prevents the next close from notifying the view.</summary>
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

    // Only one animation runs at a time. The previous one stops where it is, and its callback doesn't run.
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

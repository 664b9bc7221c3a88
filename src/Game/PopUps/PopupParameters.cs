using System.Numerics;
using Norvel.Figure;

namespace Norvel.PopUps;

/// <summary>Kinds of pop-ups. Their numbers must not change.</summary>
public enum PopupList { QuickPopup = 0, YesOrNoPopup = 1, Toast = 2, DetailsPopup = 3 }

public enum PopUpIconType { None = 0, Info = 1, Warning = 2, Error = 3 }

/// <summary>A request for a pop-up. If the message has several lines, the first one is its title.</summary>
public record struct PopupParameters
{
    public PopupList popupType;
    public string message;
    public string? extraText;
    public PopUpIconType popupIcon;
    public Action? action1, action2;
    /// <summary>Runs when another pop-up replaces this one before it was answered, or when the scene changes. Then no other action runs.</summary>
    public Action? unanswered;
    public Picture? image;
    /// <summary>The labels of the buttons. If one is empty, the button keeps its own label. The only button of a message uses YesText.</summary>
    public string? YesText, NoText;
    /// <summary>Makes yes stand out. By default no stands out, as the safe answer.</summary>
    public bool yesIsNextStep;
    /// <summary>Yes costs nothing, deletes nothing and doesn't leave the screen. So the Escape key presses yes instead of no.</summary>
    public bool yesIsHarmless;
    /// <summary>Both answers change something, so neither the Escape key nor the Enter key answers the question by accident.</summary>
    public bool bothChange;
    /// <summary>Once this returns true, the question is no longer needed. It closes as if the user had answered yes.</summary>
    public Func<bool>? isSettled;
    /// <summary>Returns a sentence that is shown before the question as soon as it is known; null until then.</summary>
    public Func<string?>? news;
    /// <summary>The form that asks the question. If the form is destroyed, the question closes, and none of its actions runs.</summary>
    public Component? form;
    /// <summary>Prepares the Tumbo who looks over the edge of a question to pupils. A message shows Tumbo only if this is set.</summary>
    public Action<TumboFigure>? figure;
}

/// <param name="lockScreen">Whether the screen behind the pop-up is dimmed and can't be pressed.</param>
public sealed record PopupMap(PopupList type, PopupBase popup, bool lockScreen);

/// <summary>The animation with which a pop-up opens and closes.</summary>
public sealed record TweenConfig
{
    /// <summary>Seconds.</summary>
    public float duration { get; init; } = 0.24f;
    /// <summary>The position from which the pop-up appears, and to which it returns.</summary>
    public Vector2 startPosition { get; init; }
    public Vector2 startScale { get; init; } = Vector2.One;
    public EaseType selectedEase { get; init; } = EaseType.BackEaseOut;
    public bool fadeCanvasGroup { get; init; } = true;
    /// <summary>Opacity of the open pop-up.</summary>
    public float fadeAmount { get; init; } = 1;
}

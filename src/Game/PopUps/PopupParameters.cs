using System.Numerics;
using Norvel.Figure;

namespace Norvel.PopUps;

/// <summary>Kinds of pop-ups. The numbers are stable.</summary>
public enum PopupList { QuickPopup = 0, YesOrNoPopup = 1, Toast = 2, DetailsPopup = 3 }

public enum PopUpIconType { None = 0, Info = 1, Warning = 2, Error = 3 }

/// <summary>One request for a pop-up. Of a message with several lines the first is its title.</summary>
public record struct PopupParameters
{
    public PopupList popupType;
    public string message;
    public string? extraText;
    public PopUpIconType popupIcon;
    public Action? action1, action2;
    /// <summary>Runs when another pop-up takes the place before this one was answered: then no other action ever runs.</summary>
    public Action? unanswered;
    public Picture? image;
    /// <summary>An absent or empty one leaves the button's own label. The only button of a message has the first.</summary>
    public string? YesText, NoText;
    /// <summary>In a question the safe answer stands out, and that is "no" unless this is set.</summary>
    public bool yesIsNextStep;
    /// <summary>Yes spends, deletes and leaves nothing, and whoever only wants to be rid of the question means it.</summary>
    public bool yesIsHarmless;
    /// <summary>From then on there is nothing left to ask, and a question goes on by itself as with yes.</summary>
    public Func<bool>? isSettled;
    /// <summary>What belongs before the question, and is known only while that stands there already. Nothing until then.</summary>
    public Func<string?>? news;
    /// <summary>The form that asks. A question goes with it, unanswered.</summary>
    public Component? form;
    /// <summary>Tumbo looks over the edge of a question to a child; this makes him ready for what is asked, and brings him to a message.</summary>
    public Action<TumboFigure>? figure;
}

/// <param name="lockScreen">The screen behind it is dimmed and takes no taps.</param>
public sealed record PopupMap(PopupList type, PopupBase popup, bool lockScreen);

/// <summary>How a pop-up comes and goes.</summary>
public sealed record TweenConfig
{
    /// <summary>Seconds.</summary>
    public float duration { get; init; } = 0.24f;
    /// <summary>Where it comes from and leaves to.</summary>
    public Vector2 startPosition { get; init; }
    public Vector2 startScale { get; init; } = Vector2.One;
    public EaseType selectedEase { get; init; } = EaseType.BackEaseOut;
    public bool fadeCanvasGroup { get; init; } = true;
    /// <summary>Opacity of the open pop-up.</summary>
    public float fadeAmount { get; init; } = 1;
}

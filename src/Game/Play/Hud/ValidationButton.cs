using System.Globalization;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Play.Hud;

/// <summary>The one large button under a question: it checks, or leads on where there is nothing to check, and shows the time.</summary>
public sealed partial class ValidationButton : SceneBehaviour
{
    const int LastSeconds = 10;

    QuestionTimerType validationType;
    int time, remainingTime = -1;
    bool isOnlyRead;

    /// <summary>Told whether the end of the time pressed it.</summary>
    public event Action<bool>? OnValidateClick;

    public Button mainButton = null!;
    public Text timerText = null!;
    public Image timerIcon = null!, arrow = null!;
    public Box timerPill = null!;

    /// <summary>A press moves on instead of checking.</summary>
    public bool IsSkip { get; private set; }
    /// <summary>A press begins the paper again.</summary>
    public bool IsPdf { get; set; }

    static InGameHUDSystem? Countdown => Application.GetSystem<InGameHUDSystem>();

    public void Initialize() => mainButton.OnClick += () => OnValidateClick?.Invoke(false);

    public void Assign()
    {
        if (Countdown is not { } countdown) return;
        countdown.OnTimeElapsed += UpdateTimer;
        countdown.OnTimerEnded += EndTimer;
    }

    public void EnableButton() => mainButton.Interactable = true;
    public void DisableButton() => mainButton.Interactable = false;

    void UpdateTimer(int inSeconds)
    {
        if (inSeconds == remainingTime) return;
        remainingTime = inSeconds;
        timerText.Value = Clock(inSeconds);
        ShowPill();
    }

    /// <summary>Minutes and seconds.</summary>
    internal static string Clock(int inSeconds) => string.Create(CultureInfo.InvariantCulture, $"{Math.Max(0, inSeconds) / 60}:{Math.Max(0, inSeconds) % 60:00}");

    void EndTimer()
    {
        if (validationType == QuestionTimerType.WaitForCountdown) ResetToDefault();
        else if (validationType == QuestionTimerType.TimedAnswer) OnValidateClick?.Invoke(true);
    }

    void ShowTimer()
    {
        timerPill.Object.Active = true;
        remainingTime = -1;
        UpdateTimer(time);
        Countdown?.StartTimer(time);
        Arrange();
    }

    public void HideTimer()
    {
        timerPill.Object.Active = false;
        Countdown?.StopTimer();
        Arrange();
    }

    /// <param name="inIsOnlyRead">A press is an answer all the same, but nothing is there to check.</param>
    public void SetValidationType(QuestionModel inQuestion, bool inIsOnlyRead = false)
    {
        IsSkip = false;
        isOnlyRead = inIsOnlyRead;
        // Below zero, too, it is the time to wait. Without seconds there is nothing to count.
        time = inQuestion.time < 0 ? -inQuestion.time : inQuestion.time;
        validationType = time > 0 ? inQuestion.TimerType : QuestionTimerType.None;
        ResetToDefault();
        if (validationType == QuestionTimerType.None) return;
        if (validationType == QuestionTimerType.WaitForCountdown) DisableButton();
        ShowTimer();
    }

    public void ResetToDefault()
    {
        HideTimer();
        SetToDefault();
    }

    public void SetToDefault()
    {
        EnableButton();
        if (isOnlyRead) Say("PlayNext", Reading.Chapter.Onward);
        else Say("PlayCheck", null);
    }

    /// <summary>A press leads on; nothing is checked.</summary>
    /// <param name="inComesAgain">To the same question.</param>
    public void SetButtonAsSkip(bool inComesAgain = false)
    {
        IsSkip = true;
        EnableButton();
        HideTimer();
        if (inComesAgain) Say("FeedbackTryAgain", "retry");
        else Say("PlayNext", Reading.Chapter.Onward);
    }

    public void SetDefaultExamText() => Leave("PlayExamDone", "check");

    public void SetButtonAsExam()
    {
        IsPdf = true;
        Leave("PlayExamAgain", "retry");
    }

    public void SetButtonAsCorrectionExam()
    {
        IsPdf = false;
        Say("PlayExamDone", "check");
    }

    void Leave(string inTextId, string inGlyph)
    {
        EnableButton();
        HideTimer();
        Say(inTextId, inGlyph);
    }

    /// <summary>What an earlier question made of the button ends here.</summary>
    public void Forget() => IsSkip = IsPdf = false;

    public override void ReleaseReferences() => OnValidateClick = null;
}

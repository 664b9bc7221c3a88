using System.Globalization;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Play.Hud;

/// <summary>The large button under a question. It checks the answer, or leads on if there is nothing to check, and shows the countdown.</summary>
public sealed partial class ValidationButton : SceneBehaviour
{
    const int LastSeconds = 10;

    QuestionTimerType validationType;
    int time, remainingTime = -1;
    bool isOnlyRead;

    /// <summary>Raised with false when the button is pressed, and with true when the time has run out.</summary>
    public event Action<bool>? OnValidateClick;

    public Button mainButton = null!;
    public Text timerText = null!;
    public Image timerIcon = null!, arrow = null!;
    public Box timerPill = null!;

    /// <summary>True when a press leads on without checking.</summary>
    public bool IsSkip { get; private set; }
    /// <summary>True when a press begins the exam paper again.</summary>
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

    /// <summary>Formats seconds as minutes and seconds.</summary>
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

    /// <param name="inIsOnlyRead">Whether the question only has to be read. The button then says "Next" in place of "Check".</param>
    public void SetValidationType(QuestionModel inQuestion, bool inIsOnlyRead = false)
    {
        IsSkip = false;
        isOnlyRead = inIsOnlyRead;
        // A negative number means as many seconds as a positive one. Without seconds there is no countdown.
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

    /// <summary>Makes the button lead on without checking.</summary>
    /// <param name="inComesAgain">Whether going on leads to the same question again.</param>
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

    /// <summary>Removes the settings that an earlier question has left.</summary>
    public void Reset() => IsSkip = IsPdf = false;

    public override void ReleaseReferences() => OnValidateClick = null;
}

using System.Globalization;
using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Play.Hud;
using Norvel.Play.List;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Unsent;
using Norvel.Server;
using Norvel.Shell.Loading;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.Exam;

/// <summary>Shows how an exam went. All of it is known on this device; only taking the exam again needs the back-end.</summary>
public sealed partial class ExamResultPanel : CardScreen, IReadsWithChapter, IOfflineScreen
{
    static readonly Vector2 resting = new(0, -68), below = new(0, -1100);

    TumboFigure tumbo = null!;
    BusyLamps waiting = null!;
    Box label = null!;
    Text labelText = null!;
    bool isWaiting;

    SceneObject stars = null!;

    public Text starsCounter = null!, progressPercentage = null!;
    public ProgressAnimator progressBarAnimator = null!;
    public ResultsFields doneExercisesField = null!, nbMistakesField = null!, timeField = null!;
    public Button resetExerciseButton = null!, closeButton = null!;
    /// <summary>Seconds that the card takes to slide in or out.</summary>
    public float dropRiseDuration = 0.6f;

    bool IOfflineScreen.IsEnough => IsOpen && !isWaiting;

    /// <summary>True when the pupil has asked for the next exam. Even after a lost response, the pupil isn't told that another device has begun it.</summary>
    public bool HasAskedForNext { get; private set; }

    /// <summary>True while the pupil waits for the next exam. A pupil who leaves before the back-end has begun it keeps the current one.</summary>
    bool IsAwaited => isWaiting && this.IsAlive();

    /// <summary>Shows the pupil the result of the current exam.</summary>
    public static void Show() => AddressableScenesSystem.OpenScene(AddressableScenesList.ExamResult, static () =>
    {
        // If another device has begun the exam again while this screen was loading, there is no result to show.
        if (Need<ScoreSubmitSystem>() is { IsExamOver: true } scores) Need<ExamResultPanel>().BindData(Models.selectedChapter!, scores.TotalChapterTime);
    });

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        resetExerciseButton.OnClick += ResetExercise;
        closeButton.OnClick += Leave;
        ClosePanelImmediately();
    }

    public void BindData(ChapterModel inChapter, int inSeconds)
    {
        var exercises = inChapter.PlayableExercises;
        var done = exercises.Count(static e => e.IsDone);
        var progress = exercises.Count == 0 ? 0 : (float)done / exercises.Count;
        Title.Value = inChapter.title;
        ShowLabel(inSeconds >= inChapter.chapterTime);
        starsCounter.Value = Say($"{exercises.Sum(static e => e.score?.stars ?? 0)}/{inChapter.totalStars}");
        stars.Active = inChapter.totalStars > 0;
        progressPercentage.Value = $"{Percent.Of(progress)}%";
        doneExercisesField.Value = Say($"{done}/{exercises.Count}");
        nbMistakesField.Value = Say($"{exercises.Sum(static e => e.score?.totalMistakes ?? 0)}");
        timeField.Value = ResultsFields.Clock(TimeSpan.FromSeconds(inSeconds));
        progressBarAnimator.SetProgress(progress);
        tumbo.LookLikePet();
        tumbo.Wear(ClothesSlot.Hat, "graduation-cap");
        tumbo.Play(TumboState.Happy);
        ShowWaiting(false);
        OpenPanel();
    }

    static string Say(FormattableString inText) => inText.ToString(CultureInfo.InvariantCulture);

    public override void OpenPanel(Action? callback = null)
    {
        if (IsOpen) return;
        base.OpenPanel(callback);
        LetPress(false);
        Card.Rect.AnchoredPosition = below;
        Card.Rect.MoveTo(resting, dropRiseDuration).Ease(EaseType.BackEaseOut).OnComplete(() => LetPress(true));
    }

    void ShowWaiting(bool inIsWaiting)
    {
        isWaiting = inIsWaiting;
        waiting.Object.Active = inIsWaiting;
        resetExerciseButton.Dress().Content.Active = resetExerciseButton.Interactable = !inIsWaiting;
    }

    void Leave()
    {
        ShowWaiting(false);
        Need<InGameControlPanel>().ReturnToSubjects(true);
    }

    /// <summary>If the pupil has stars in the exam, the program asks first, because they must then be earned again.</summary>
    public void ResetExercise()
    {
        if (Models.selectedChapter!.exercises.Exists(static exercise => exercise.score?.stars > 0)) PlayMessages.Ask("ExamResetQuestion", "ExamReset", "ExamKeep", TakeAgain);
        else TakeAgain();
    }

    /// <summary>Begins the exam again as soon as the back-end has reset it.</summary>
    void TakeAgain()
    {
        if (isWaiting || !IsOpen) return;
        ShowWaiting(true);
        // The back-end must have the results before it resets the exam. Otherwise the pupil would lose what they have earned.
        if (HasResults) Need<UserProgressTracker>().UpdateAchievements(_ =>
        {
            if (!IsAwaited) return;
            if (HasResults) Fail();
            else AskForReset();
        });
        else AskForReset();
    }

    bool HasResults => PendingScores.Has(Models.PupilId);

    void AskForReset()
    {
        HasAskedForNext = true;
        var request = DataBaseManager.CreatePostRequest(ApiList.ResetChapter(Models.currentStudent!.id, Models.selectedChapter!.id));
        // If another device has already begun the next exam, the back-end returns that one.
        request.form.Add("round", Models.selectedChapter.exercises.Max(static exercise => exercise.score?.round ?? 0));
        request.isWanted = () => IsAwaited;
        // If the response was lost, the back-end may have reset the exam already. Sending the request again then returns the same new exam.
        request.isHarmlessTwice = true;
        DataBaseManager.SendRequest(request, reply => Begin(Json.Read<ChapterModel>(reply)), error =>
        {
            Host.Log.Error("Request failed: " + error);
            // When the back-end is busy, the pupil has already been told so.
            Fail(inIsTold: DataBaseManager.GetStatusCode(error) == DataBaseManager.BusyStatus);
        }, skipLock: true);
    }

    void Fail(bool inIsTold = false)
    {
        ShowWaiting(false);
        if (!inIsTold) PlayMessages.Show("TapOnceMore", PopUpIconType.Error);
    }

    void Begin(ChapterModel inChapter)
    {
        Need<PlayableExerciseSystem>().ResetExamScore(Models.selectedChapter!);
        LoadGameMode.AssignExercises(inChapter);
        Need<SelectExerciseSystem>().ResetExam();
        Go();
    }

    /// <summary>Closes the result, because another device has begun the exam again.</summary>
    /// <returns>False when the panel stays open, because the pupil is waiting here for the next exam.</returns>
    public bool MakeWay()
    {
        if (!isWaiting) Go();
        return !isWaiting;
    }

    void Go()
    {
        HasAskedForNext = false;
        Card.Rect.MoveTo(below, dropRiseDuration).Ease(EaseType.BackEaseIn);
        ClosePanel();
    }
}

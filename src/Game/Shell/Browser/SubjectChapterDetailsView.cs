using System.Numerics;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil.Counters;
using Norvel.Shell.Loading;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>The card that drops in when a subject or chapter is tapped. Its button opens the subject or starts the chapter.</summary>
public sealed partial class SubjectChapterDetailsView : CardScreen
{
    /// <summary>The position of the card before it drops in, above the upper edge of the screen.</summary>
    static readonly Vector2 offScreenPosition = new(0, 1400);

    Action? confirm;

    public float backgroundFadeDuration = 0.15f, dropRiseDuration = 0.35f;
    public EaseType dropEase = EaseType.BackEaseOut, riseEase = EaseType.BackEaseIn;

    static MainAppTransitionSystem Curtain => Need<MainAppTransitionSystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        confirmButton.Initialize();
        confirmButton.OnClick += () => confirm?.Invoke();
    }

    public void BindData(SubjectButton inSubject)
    {
        var subject = inSubject.Data;
        var look = BrowserGround.LookOf(subject);
        Dress(subject.iconId, look, subject is { isSpecial: true, isComingSoon: false });
        // The card names the subject's language if it differs from that of the program. For a language subject that is obvious.
        var isTranslated = !subject.isLanguage && subject.Language != UiTexts.Language;
        Describe(subject.title, isTranslated ? $"{subject.description}\n{LanguageOf(subject)}".TrimStart() : subject.description, BrowserGround.LanguageOf(subject));
        ShowProgress(subject.collectedStars, subject.totalStars, subject.progress * 0.01f);
        confirmButton.SetButtonState(subject.isComingSoon ? ButtonState.ComingSoon : ButtonState.Unlocked, BrowserGround.LanguageOf(subject), !subject.isComingSoon);
        confirm = subject.isComingSoon ? null : () => EnterSubject(subject);
    }

    /// <summary>
    /// Returns the line that names the subject's language. It is written in the program's language,
    /// and invisible characters make its direction independent of the text above.
    /// </summary>
    static string LanguageOf(SubjectModel inSubject) =>
        $"{(UiTexts.IsRightToLeft ? ArabicText.ApartFromRight : ArabicText.ApartFromLeft)}{UiTexts.Get("SubjectIn" + inSubject.Language)}{ArabicText.EndApart}";

    public void BindData(ChapterModel inChapter)
    {
        Dress(BrowserGround.IconOf(inChapter), BrowserGround.LookOf(Models.selectedSubject!), false);
        Describe(inChapter.title, inChapter.description, inChapter.Language);
        ShowProgress(inChapter.collectedStars, inChapter.totalStars, inChapter.progress * 0.01f);
        var state = inChapter.isComingSoon ? ButtonState.ComingSoon : inChapter.isUnlocked ? ButtonState.Unlocked : ButtonState.Locked;
        confirmButton.SetButtonState(state, Models.selectedSubject!, state == ButtonState.Unlocked, inChapter);
        confirm = state == ButtonState.Unlocked ? () => StartChapter(inChapter) : null;
    }

    void EnterSubject(SubjectModel inSubject)
    {
        ClosePanel();
        shineEffect.StopAnimation();
        Need<AsyncBackgroundLoader>().ResumeLoading();
        Models.selectedSubject = inSubject;
        if (inSubject is { isLoaded: true, isAtlasesLoaded: true }) OpenChapters(static () => Need<ChaptersPanel>().Refresh());
        else LoadSubject();
    }

    /// <summary>Loads the chapters of the selected subject while the curtain is closed, then opens them.</summary>
    public void LoadSubject()
    {
        Curtain.PlayLoadTransition();
        CallBackgroundLoader();
    }

    void CallBackgroundLoader()
    {
        var (subject, start) = (Models.selectedSubject!, Host.Clock.Seconds);
        Need<AsyncBackgroundLoader>().LoadBeforeOthers(LoadSubjectChapters.GetCommands(), AddressableScenesList.SubjectChapterSelection, () =>
        {
            Application.GetSystem<BenchmarkSystem>()?.AddSubjectTime(subject.title, (float)(Host.Clock.Seconds - start));
            OpenSelectChapterScene();
        }, null);
    }

    // The curtain opens only after the chapters have replaced the subjects.
    static void OpenSelectChapterScene() => Curtain.transitionPanel.UnderCover(static () => OpenChapters(Curtain.PlayResetTransition));

    static void OpenChapters(Action? inThen = null) =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.ChaptersMenuSelection, () => Need<ChaptersPanel>().OpenPanel(inThen));

    void StartChapter(ChapterModel inChapter)
    {
        Models.selectedChapter = inChapter;
        ClosePanelTransition();
        Need<UserProgressTracker>().UpdateAchievements();
        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
    }

    public void OpenPanelTransition()
    {
        if (IsOpen) return;
        Ground.Color = Look.Scrim.WithAlpha(0);
        Card.Rect.AnchoredPosition = offScreenPosition;
        OpenPanelImmediately();
        shineEffect.PlayAnimation();
        confirmButton.button.Focus();
        this.LetScriptGoOn(confirmButton);
        Ground.FadeTo(Look.Scrim.Alpha / 255f, backgroundFadeDuration).Ease(EaseType.Linear).OnComplete(() =>
            Card.Rect.MoveTo(Vector2.Zero, dropRiseDuration).Ease(dropEase));
    }

    public void ClosePanelTransition()
    {
        LetPress(false);
        // The card may still be dropping in.
        Host.Tweens.Kill(Ground);
        Host.Tweens.Kill(Card.Rect);
        shineEffect.StopAnimation();
        // While the card rises, its button has no effect any more.
        confirm = null;
        Card.Rect.MoveTo(offScreenPosition, dropRiseDuration).Ease(riseEase).OnComplete(() =>
            Ground.FadeTo(0, backgroundFadeDuration).Ease(EaseType.Linear).OnComplete(ClosePanelImmediately));
    }
}

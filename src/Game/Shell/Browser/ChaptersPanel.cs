using Norvel.App;
using Norvel.Pupil.Unsent;
using Norvel.Server;
using Norvel.Shell.Loading;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>The chapters of the chosen subject, group by group.</summary>
public sealed partial class ChaptersPanel : AppPanel
{
    readonly List<ChapterGroupButton> groupButtons = [];
    readonly List<ChapterButton> chapterButtons = [];
    ChapterGroupButton? selectedGroupButton;
    SubjectLook look = Look.Subjects[0];
    bool isReturning = true;

    static PoolSystem Pool => Need<PoolSystem>();
    static SubjectModel Subject => Models.selectedSubject!;
    static Reading Reading => new(BrowserGround.LanguageOf(Subject));

    /// <summary>Raised when the tiles of a group were created.</summary>
    public event Action? OnGenerateComplete;

    public override void OpenPanel(Action? callback = null)
    {
        GetPanel<SubjectsPanel>()?.ClosePanel();
        Show();
        base.OpenPanel(() =>
        {
            // The callback opens the curtain. A scripted run must not leave this screen before that, or the curtain would stay closed.
            callback?.Invoke();
            this.LetScriptGoOn([.. chapterButtons.Take(1)]);
        });
    }

    public override void OpenPanelImmediately()
    {
        GetPanel<SubjectsPanel>()?.ClosePanelImmediately();
        Show();
        base.OpenPanelImmediately();
    }

    void Show()
    {
        look = BrowserGround.LookOf(Subject);
        ((SubjectChapterEP)Application.entryPoint).ground.Show(look);
        if (isReturning && SubjectChapterEP.IsBackFromPlay) TakeResults();
        header.Show(Subject.title, BrowserGround.PictureOf(Subject.iconId, look));
        GenerateChapterGroups();
    }

    /// <summary>Adds the pupil's new stars and progress to the chapter that was just played, because the list of chapters was loaded before that.</summary>
    static void TakeResults()
    {
        if (Models.selectedChapter is not { Exercises.Count: > 0 } played) return;
        if (Subject.ChapterTypes.SelectMany(static group => group.chapters).FirstOrDefault(chapter => chapter.id == played.id) is not { } listed || listed == played) return;
        var scores = played.Exercises.ConvertAll(static exercise => exercise.score);
        listed.collectedStars = Math.Max(listed.collectedStars, scores.Sum(static score => score?.stars ?? 0));
        listed.progress = Math.Max(listed.progress, 100f * scores.Count(static score => score?.isDone == true) / scores.Count);
    }

    public void GenerateChapterGroups()
    {
        ClearGroups();
        Subject.ChapterTypes = Subject.ChapterTypes.FindAll(static group => group.chapters.Count > 0);
        foreach (var group in Subject.ChapterTypes)
        {
            var tab = Pool.Spawn<ChapterGroupButton>(nameof(ChapterGroupButton), groupsHolder.Object);
            tab.RemoveEvents();
            tab.OnSelectChapterGroup += SelectChapterGroup;
            tab.BindData(group);
            groupButtons.Add(tab);
        }
        note?.Object.Destroy();
        note = null;
        if (groupButtons.Count == 0)
        {
            ClearChapters();
            field.Arrange();
            ShowNote(Subject.isLoaded);
            return;
        }
        ArrangeGroups();
        SelectChapterGroup(FirstTab());
        groupsEntrance.Play(groupButtons.ConvertAll(static tab => tab.RectTransform), IsUncovered);
    }

    /// <summary>Loads the chapters again while the pupil sees them, and replaces them if they differ. After a failure they stay as they are.</summary>
    public void Refresh()
    {
        var (subject, unknown) = (Subject, PendingScores.Current.TrackUnknown(Models.PupilId));
        bool IsShown() => this.IsAlive() && IsOpen && Subject == subject;
        var request = DataBaseManager.CreateGetRequest(ApiList.GetSubjectGroupedChapters(Models.currentStudent!.id, subject.id));
        (request.sort, request.isNowOrNever, request.isWanted) = (RequestSort.Silent, true, IsShown);
        DataBaseManager.SendRequestGeneric<List<ChapterTypeModel>>(request, reply =>
        {
            if (reply.data is not { } groups) return;
            var shown = subject.ChapterTypes.SelectMany(static group => group.chapters).ToList();
            // If the response may lack results, the records with the stars that the pupil sees stay.
            if (unknown().Count > 0) groups.ForEach(group => group.chapters = group.chapters.ConvertAll(chapter => shown.Find(known => known.id == chapter.id) ?? chapter));
            if (Visible(groups).SequenceEqual(Visible(subject.ChapterTypes))) return;
            subject.ChapterTypes = groups;
            LoadSubjectChapters.GenerateLoadGroupIconsCommand(() =>
            {
                if (!IsShown()) return;
                var (selected, position) = (selectedGroupButton?.Data.id, field.Position);
                GenerateChapterGroups();
                if (groupButtons.Find(tab => tab.Data.id == selected) is not { } same) return;
                SelectChapterGroup(same);
                // The pupil may be about to press a tile, so none of them moves.
                groupsEntrance.Finish();
                field.Entrance.Finish();
                field.Position = position;
            });
        }, null);
    }

    /// <summary>Returns what the pupil sees of the chapters.</summary>
    static IEnumerable<object> Visible(List<ChapterTypeModel> inGroups) => inGroups.SelectMany(static group => group.chapters, static (group, chapter) => (object)
        (group.name, chapter.id, chapter.title, chapter.description, chapter.iconId, chapter.isUnlocked, chapter.isComingSoon, chapter.totalStars, chapter.collectedStars, (int)chapter.progress));

    /// <summary>
    /// Returns the tab to open: the first time after play, the one of the chapter that was played; otherwise the first one with a chapter left to play.
    /// </summary>
    ChapterGroupButton FirstTab()
    {
        var first = groupButtons.Find(static tab => tab.Data.isSelected) ?? groupButtons.Find(HasUnfinished) ?? groupButtons[0];
        if (!isReturning || !SubjectChapterEP.IsBackFromPlay) return first;
        isReturning = false;
        return groupButtons.Find(static tab => tab.Data.id == Models.selectedChapterGroup?.id) ?? first;
    }

    static bool HasUnfinished(ChapterGroupButton inTab) => inTab.Data.chapters.Exists(IsUnfinished);

    static bool IsUnfinished(ChapterModel inChapter) => inChapter is { IsOpen: true, progress: < 100, totalExercises: > 0 };

    // Tiles pop in while the curtain opens.
    static bool IsUncovered() => Need<MainAppTransitionSystem>().transitionPanel.isLoadingCompleted;

    public void SelectChapterGroup(ChapterGroupButton inNewGroupButton)
    {
        selectedGroupButton = inNewGroupButton;
        selectedGroupButton.Select(look.Face);
        Models.selectedChapterGroup = inNewGroupButton.Data;
        GenerateChapters();
    }

    public void GenerateChapters()
    {
        ClearChapters();
        if (selectedGroupButton?.Data.chapters is not { Count: > 0 } chapters) return;
        var next = chapters.FindIndex(IsUnfinished);
        foreach (var (place, chapter) in chapters.Index())
        {
            var tile = Pool.Spawn<ChapterButton>(nameof(ChapterButton), field.Holder);
            tile.RemoveEvents();
            tile.OnSelectChapterButton += SelectChapterButton;
            tile.BindData(chapter, look);
            tile.MarkAsNext(place == next);
            chapterButtons.Add(tile);
        }
        // When all chapters of this group are finished, the pupil goes on behind another tab.
        var onward = next < 0 ? groupButtons.Find(HasUnfinished) : null;
        foreach (var tab in groupButtons.Where(tab => tab != selectedGroupButton)) tab.Unselect(inIsNext: tab == onward);
        field.Arrange(Reading);
        OnGenerateComplete?.Invoke();
        var played = chapters.FindIndex(static chapter => chapter.id == Models.selectedChapter?.id);
        // If the next chapter follows the one that was played, scrolling to the next one shows both.
        var sought = played < 0 || next == played + 1 ? next : played;
        field.Enter(chapterButtons.ConvertAll(static tile => tile.RectTransform), chapterButtons.ElementAtOrDefault(sought)?.RectTransform, IsUncovered);
    }

    static void SelectChapterButton(ChapterButton inChapter)
    {
        AnalyticsSystem.LogEvent(AnalyticEventNames.OpenChapter, EventParameter.StringParameter("ChapterName", inChapter.Data.title));
        AddressableScenesSystem.OpenScene(AddressableScenesList.SubjectChapterDetails,
            () => Need<SubjectChapterDetailsSystem>().SetDetails(inChapter.Data));
    }

    public void BackToSubjects() => Need<MainAppTransitionSystem>().LeadTo(AddressableScenesList.SubjectMenuSelection, OpenSubjects);

    void OpenSubjects(Action? inThen)
    {
        ClosePanel();
        AddressableScenesSystem.OpenScene(AddressableScenesList.SubjectMenuSelection, () => Need<SubjectsPanel>().OpenPanel(inThen));
    }

    static void TryAgain() => GetPanel<SubjectChapterDetailsView>()?.LoadSubject();

    // The pool first reuses the object that it got last. In this order, each chapter gets its tile back after a refresh, also one that the pupil is pressing.
    void ClearGroups()
    {
        foreach (var tab in Enumerable.Reverse(groupButtons)) Pool.Despawn(tab.Object);
        groupButtons.Clear();
        selectedGroupButton = null;
    }

    void ClearChapters()
    {
        foreach (var tile in Enumerable.Reverse(chapterButtons)) Pool.Despawn(tile.Object);
        chapterButtons.Clear();
    }

    public override void ReleaseReferences()
    {
        OnGenerateComplete = null;
        base.ReleaseReferences();
    }
}

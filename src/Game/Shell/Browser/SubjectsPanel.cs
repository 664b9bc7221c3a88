/*
 * Fills a field of tiles with the subjects of the selected level, or shows one of two notes if
 * there are none. OpenPanel draws what is already in the model and then lets Refresh ask the
 * server, so the pupil doesn't wait for the reply. Refresh updates tiles whose state has changed,
 * and rebuilds them all through GenerateSubjects only if subjects were added. The tiles belong to
 * a pool; the list of buttons holds those in use until ClearSubjects gives them back.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Server;
using Norvel.Shell.Loading;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>Shows the subjects of the pupil's school year.</summary>
public sealed class SubjectsPanel : AppPanel
{
    readonly List<SubjectButton> buttons = [];
    BrowserHeader header = null!;
    TileField field = null!;
    EmptyNote failure = null!, nothing = null!;

    static PoolSystem Pool => Need<PoolSystem>();

    public static SubjectsPanel Build(Builder inScene)
    {
        var panel = inScene.Add<SubjectsPanel>("Subjects").Fill();
        panel.field = TileField.Build(panel.Inside(), "Subjects", 214, inIsCentred: true);
        // Shown if the subjects couldn't be loaded. The button loads the pupil's data again.
        panel.failure = EmptyNote.BuildFailure(panel.Inside()).At(Anchor.Center, 0, -110);
        panel.failure.Button.OnClick += static () => Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        panel.nothing = EmptyNote.Build(panel.Inside(), "Nothing yet", TumboState.Asleep,
            UiTexts.Get("SubjectsEmptyTitle"), UiTexts.Get("ChaptersEmptyText"), UiTexts.Get("SubjectsEmptyButton")).At(Anchor.Center, 0, -110);
        panel.nothing.Button.OnClick += ReturnHome;
        panel.header = BrowserHeader.Build(panel.Inside());
        panel.header.Back.OnClick += ReturnHome;
        return panel;
    }

    public override void OpenPanel(Action? callback = null)
    {
        ((SubjectChapterEP)Application.entryPoint).ground.Show(null);
        header.Show(UiTexts.Get("SubjectsTitle"));
        GenerateSubjects();
        base.OpenPanel(callback);
        this.LetScriptGoOn(buttons);
        // Comes after base.OpenPanel, because the request is wanted only while IsOpen is true.
        Refresh();
    }

    /// <summary>Asks again which subjects have lessons: a teacher may have written the first one since the hub was loaded.</summary>
    void Refresh()
    {
        var models = Application.GetPlayerModel()!;
        if (models.selectedLevel is not { hasSubjects: true } level) return;
        // The reply may arrive after the panel was closed or another level was selected. It must
        // not change the tiles then.
        bool IsShown() => this.IsAlive() && IsOpen && models.selectedLevel == level;
        var request = DataBaseManager.CreateGetRequest(ApiList.UserSubjects(models.currentStudent!.id));
        (request.sort, request.isNowOrNever, request.isWanted) = (RequestSort.Silent, true, IsShown);
        DataBaseManager.SendRequestGeneric<List<SubjectModel>>(request, reply =>
        {
            foreach (var tile in buttons)
            {
                // Skips tiles that the reply doesn't mention, so a missing subject stays visible,
                // and those whose state is the same.
                if (reply.data?.Find(subject => subject.id == tile.Data.id) is not { } now || now.isComingSoon == tile.Data.isComingSoon) continue;
                (tile.Data.isComingSoon, tile.Data.totalStars) = (now.isComingSoon, now.totalStars);
                // The tile's own model has been changed, so the details card, which reads Data,
                // will show the new state as well.
                tile.BindData(tile.Data);
            }
            // Compares by id. A reply without data counts as an empty list and adds nothing.
            var added = (reply.data ?? []).ExceptBy(level.subjects.Select(static subject => subject.id), static subject => subject.id).ToList();
            if (added.Count == 0) return;
            LoadSubjectChapters.LoadIcons(added.Select(static subject => subject.iconId), "Subject", () =>
            {
                // Loading the icons takes time as well, so the check is repeated before the level
                // and the tiles change.
                if (!IsShown()) return;
                // UnionBy keeps the existing model if an id occurs twice, so a subject added
                // meanwhile doesn't appear a second time.
                level.subjects = [.. level.subjects.UnionBy(added, static subject => subject.id).OrderBy(static subject => subject.index)];
                GenerateSubjects();
            });
        }, null);
    }

    /// <summary>
    /// The tiles go back to the pool only when the base class reports that it has closed, and
    /// before the caller's callback runs.
    /// </summary>
    public override void ClosePanel(Action? callback = null) => base.ClosePanel(() =>
    {
        ClearSubjects();
        callback?.Invoke();
    });

    public void GenerateSubjects()
    {
        ClearSubjects();
        var level = Application.GetPlayerModel()!.selectedLevel;
        var subjects = level?.Subjects ?? [];
        nothing.Object.Active = subjects.Count == 0 && level is { hasSubjects: true };
        // An empty list has two meanings. If the level should have subjects, there are none yet;
        // without a level, or with hasSubjects false, it counts as a failure.
        failure.Object.Active = subjects.Count == 0 && !nothing.Object.Active;
        nothing.Tumbo.LookLikePet();
        failure.Tumbo.LookLikePet();
        if (subjects.Count == 0) return;
        var order = new RectTransform[subjects.Count];
        for (var i = 0; i < subjects.Count; i++)
        {
            var tile = Pool.Spawn<SubjectButton>(nameof(SubjectButton), field.Holder);
            // A tile from the pool may still carry a handler from its last use, and one tap would
            // then open the subject twice.
            tile.RemoveEvents();
            tile.OnSelect += OnSelectSubject;
            tile.BindData(subjects[i]);
            buttons.Add(tile);
            order[i] = tile.RectTransform;
            if (subjects[i] is not { isSpecial: true, isComingSoon: false })
            {
                tile.SetAsDefault();
                continue;
            }
            tile.SetAsSpecial();
            // Puts a special subject first, both in the holder and in the order of entrance: A,
            // special B, C becomes B, A, C. If there are several, the last of them ends up first.
            tile.Object.SiblingIndex = 0;
            (order[0], order[i]) = (order[i], order[0]);
        }
        order[^1].Object.SiblingIndex = int.MaxValue;
        // Arrange counts the holder's children to form the rows, so it has to wait until all tiles
        // are spawned.
        field.Arrange(Reading.Program);
        field.Entrance.Play(order);
    }

    void ClearSubjects()
    {
        foreach (var tile in buttons) Pool.Despawn(tile.Object);
        buttons.Clear();
    }

    public static void ReturnHome() => Application.LoadPlayerScene(PlayerSceneName.MainApp);

    static void OnSelectSubject(SubjectButton inSubjectButton)
    {
        AnalyticsSystem.LogEvent(AnalyticEventNames.OpenSubject, EventParameter.StringParameter("SubjectName", inSubjectButton.Data.title));
        // The details system is looked up in the callback, once the scene that should contain it
        // has been opened.
        AddressableScenesSystem.OpenScene(AddressableScenesList.SubjectChapterDetails,
            () => Need<SubjectChapterDetailsSystem>().SetDetails(inSubjectButton));
    }
}

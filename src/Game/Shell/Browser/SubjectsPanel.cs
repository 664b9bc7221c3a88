using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>The subjects of the pupil's year.</summary>
public sealed class SubjectsPanel : AppPanel
{
    readonly List<SubjectButton> buttons = [];
    BrowserHeader header = null!;
    TileField field = null!;

    static PoolSystem Pool => App.Application.GetSystem<PoolSystem>()!;

    public static SubjectsPanel Build(Builder inScene)
    {
        var panel = inScene.Add<SubjectsPanel>("Subjects").Fill();
        panel.field = TileField.Build(panel.Inside(), "Subjects", 214, inIsCentred: true);
        panel.header = BrowserHeader.Build(panel.Inside());
        panel.header.Back.OnClick += ReturnHome;
        return panel;
    }

    public override void OpenPanel(Action? callback = null)
    {
        ((SubjectChapterEP)Application.entryPoint).ground.Show(null);
        header.Show(UiTexts.Get("SubjectsTitle"));
        CanvasGroup.LetPress(true);
        GenerateSubjects();
        base.OpenPanel(callback);
    }

    public override void ClosePanel(Action? callback = null)
    {
        CanvasGroup.LetPress(false);
        base.ClosePanel(() =>
        {
            ClearSubjects();
            callback?.Invoke();
        });
    }

    public void GenerateSubjects()
    {
        ClearSubjects();
        if (App.Application.GetPlayerModel()!.selectedLevel?.Subjects is not { Count: > 0 } subjects) return;
        var order = new RectTransform[subjects.Count];
        for (var i = 0; i < subjects.Count; i++)
        {
            var tile = Pool.Spawn<SubjectButton>(nameof(SubjectButton), field.Holder);
            tile.RemoveEvents();
            tile.OnSelect += OnSelectSubject;
            tile.BindData(subjects[i]);
            buttons.Add(tile);
            order[i] = tile.RectTransform;
            if (!subjects[i].isSpecial)
            {
                tile.SetAsDefault();
                continue;
            }
            tile.SetAsSpecial();
            tile.Object.SiblingIndex = 0;
            (order[0], order[i]) = (order[i], order[0]);
        }
        order[^1].Object.SiblingIndex = int.MaxValue;
        field.Arrange(Sides.AreSwapped ? LayoutType.RTL : LayoutType.LTR);
        field.Entrance.Play(order);
    }

    void ClearSubjects()
    {
        foreach (var tile in buttons) Pool.Despawn(tile.Object);
        buttons.Clear();
    }

    static void ReturnHome() => App.Application.LoadPlayerScene(PlayerSceneName.MainApp);

    static void OnSelectSubject(SubjectButton inSubjectButton)
    {
        AnalyticsSystem.LogEvent(AnalyticEventNames.OpenSubject, EventParameter.StringParameter("SubjectName", inSubjectButton.Data.title));
        AddressableScenesSystem.OpenScene(AddressableScenesList.SubjectChapterDetails,
            () => App.Application.GetSystem<SubjectChapterDetailsSystem>()?.SetDetails(inSubjectButton));
    }
}

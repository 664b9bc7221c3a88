using Norvel.App;
using Norvel.Play.Hud;
using Norvel.Play.OwnJudgement;
using Norvel.Ui;

namespace Norvel.Play.Zoom;

/// <summary>Has the question looked at from nearby, with nothing around it. It can be answered there, and its time goes on.</summary>
public sealed class ZoomSystem : AppSystem, IAssignable
{
    // What was there before comes back afterwards, and nothing else.
    List<AppPanel> hidden = [];

    public event Action? OnEnterZoom, OnExitZoom;

    static ZoomPanel? OpenPanel => Application.Panels.OfType<ZoomPanel>().FirstOrDefault(static panel => panel.IsOpen);

    public void Assign()
    {
        Need<GameplaySystem>().OnQuestionChange += (_, _) => ExitZoomMode();
        Need<InGameHUDSystem>().OnTimeElapsed += static seconds => OpenPanel?.ShowTime(seconds);
    }

    public void EnterZoomMode()
    {
        // A question that still comes may begin with the hand that shows it, which has no place here.
        if (!IQuestionHost.Current.Stage.IsSettled) return;
        AddressableScenesSystem.OpenScene(AddressableScenesList.Zoom, () =>
        {
            if (Need<ZoomPanel>() is not { IsOpen: false } panel) return;
            panel.EnterZoomMode();
            hidden = [.. new AppPanel[] { Need<InGameHUDPanel>(), Need<QuestionBubblesPanel>(), Need<PlayableExercisePanel>() }
                .Concat(Application.Panels.OfType<ManualAnswerPanel>()).Where(static around => around.IsOpen)];
            foreach (var around in hidden) around.ClosePanelImmediately();
            OnEnterZoom?.Invoke();
        });
    }

    public void ExitZoomMode()
    {
        if (OpenPanel is not { } panel) return;
        panel.ResetTemplate();
        panel.ClosePanel();
        foreach (var around in hidden)
        {
            around.OpenPanelImmediately();
            around.CanvasGroup.LetPressSoon();
        }
        hidden = [];
        OnExitZoom?.Invoke();
    }

    public override void ReleaseReferences()
    {
        OnEnterZoom = OnExitZoom = null;
        hidden = [];
    }
}

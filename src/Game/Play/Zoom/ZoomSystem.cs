using Norvel.App;
using Norvel.Play.Hud;
using Norvel.Play.OwnJudgement;
using Norvel.Ui;

namespace Norvel.Play.Zoom;

/// <summary>Shows the question enlarged, without the controls around it. The pupil can answer it there, and its time goes on.</summary>
public sealed class ZoomSystem : AppSystem, IAssignable
{
    // The panels that were open before the zoom. Only these are opened again afterwards.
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
        // A question that is still loading may begin with a tutorial, which can't be shown here.
        if (!IQuestionHost.Current.Stage.IsShown) return;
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

using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Play.OwnJudgement;

public enum ManualView { None = 0, UserAnswer = 1, CorrectAnswer = 2, EvaluateAnswer = 3 }

/// <summary>One of the pages between which the pupil can switch while judging an answer.</summary>
public abstract class ManualPanelBase : SceneBehaviour
{
    CanvasGroup group = null!;
    bool isVisited;

    public float fadeInDuration = 0.5f;

    protected ManualAnswerPanel Parent { get; private set; } = null!;
    public abstract ManualView PanelTarget { get; }

    /// <summary>True when the pupil has finished this page: has seen its answer, or chosen a face.</summary>
    public bool IsVisited
    {
        get => isVisited;
        set
        {
            isVisited = value;
            Parent.UpdateSubmitButton();
        }
    }

    public void PrimalInitialize(ManualAnswerPanel inParent)
    {
        Parent = inParent;
        group = Get<CanvasGroup>()!;
        ClosePanelImmediately();
    }

    public virtual void OpenPanel()
    {
        AudioSystem.StopAudio();
        Host.Tweens.Kill(group);
        Object.Active = true;
        group.Interactable = group.BlocksPointer = true;
        group.FadeTo(1, fadeInDuration);
    }

    public void ClosePanel()
    {
        Host.Tweens.Kill(group);
        group.Interactable = group.BlocksPointer = false;
        group.FadeTo(0, fadeInDuration).OnComplete(() => Object.Active = false);
    }

    public void ClosePanelImmediately()
    {
        Host.Tweens.Kill(group);
        group.Alpha = 0;
        Object.Active = false;
    }

    public override void ReleaseReferences() { }
}

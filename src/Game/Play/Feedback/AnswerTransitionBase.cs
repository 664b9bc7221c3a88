using Norvel.App;

namespace Norvel.Play.Feedback;

/// <summary>The base class of the screens that follow an answer.</summary>
public abstract class AnswerTransitionBase : SceneBehaviour
{
    protected AnswersTransitionPanel Panel => Object.GetUpwards<AnswersTransitionPanel>()!;

    public virtual void Hide()
    {
        StopAllRoutines();
        Object.Active = false;
    }

    public virtual void Show() => Object.Active = true;

    public override void ReleaseReferences() { }
}

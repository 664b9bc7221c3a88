using Norvel.App;
using Norvel.Pet;

namespace Norvel.Shell.Hub;

public enum SystemTaskQueue { TumboSelect, ChatSupportNotification, Tutorial, Notifications }

/// <summary>What wants the pupil's attention when the hub opens, strictly one after the other.</summary>
public sealed class MainAppPrioritiesSystem : AppSystem, IAssignable
{
    SystemTaskQueue _currentTask;

    public void Assign()
    {
        _currentTask = SystemTaskQueue.TumboSelect;
        CallTask();
    }

    void CallTask()
    {
        switch (_currentTask)
        {
            case SystemTaskQueue.TumboSelect:
                Log("-*- Entering Tumbo Load Task");
                WakePet();
                break;
            // Chat, tutorial and notifications have nothing to say yet.
            case <= SystemTaskQueue.Notifications:
                NextTask();
                break;
            default:
                Log("<color=#34eb92> //T. All Tasks Are Done </color>");
                break;
        }
    }

    void NextTask()
    {
        _currentTask++;
        CallTask();
    }

    /// <summary>The pet may have come along from another screen, or still be that of a brother or sister.</summary>
    void WakePet()
    {
        var chosen = Tumbo.Model?.id ?? 0;
        if (GetSystem<TumboManager>() is not { } pets || pets.Pet?.Variant == chosen)
        {
            NextTask();
            return;
        }
        pets.StopSystem(false);
        if (chosen > 0) pets.GetTumbo(chosen, NextTask);
        else NextTask();
    }

    public override void ReleaseReferences() { }
}

/*
 * Runs a fixed chain of tasks. Assign starts at the first one, and CallTask hands NextTask to the
 * system in charge, which calls it back to start the following task. A system that doesn't call
 * back holds up all later ones.
 */
using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Pet.Choice;
using Norvel.Shell.Tour;

namespace Norvel.Shell.Hub;

/// <summary>
/// The order here is the running order, because NextTask only counts up. A new member also needs
/// its own case, or the chain ends there.
/// </summary>
public enum SystemTaskQueue { TumboSelect, ChatSupportNotification, Tutorial, Notifications }

/// <summary>Shows what needs the pupil's attention when the hub opens, strictly one after the other.</summary>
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
                Need<TumboSelectorSystem>().Execute(NextTask);
                break;
            case SystemTaskQueue.ChatSupportNotification:
                Need<ChatSupportSystem>().Execute(NextTask);
                break;
            case SystemTaskQueue.Tutorial:
                Need<TutorialSystem>().Execute(TutorialName.MainAppTutorial, NextTask);
                break;
            case SystemTaskQueue.Notifications:
                Need<InAppNotificationSystem>().Execute(NextTask);
                break;
            default:
                Log("<color=#34eb92> //T. All Tasks Are Done </color>");
                break;
        }
    }

    void NextTask()
    {
        // After Notifications the value matches no member, so CallTask reaches its default branch
        // and the chain ends.
        _currentTask++;
        CallTask();
    }

    public override void ReleaseReferences() { }
}

using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Tests;

public class CommandTests
{
    [Fact]
    public void TheCommandsOfOneTargetRunFirstAndTheOthersWait()
    {
        using var app = new TestApp(static systems => systems.AddChild("commands").Add<CommandSystem>());
        var commands = Application.GetSystem<CommandSystem>()!;
        var steps = new List<string>();
        void Add(string inStep, AddressableScenesList inTarget) => commands.AddCommand(new ActionCommand(() => steps.Add(inStep), inTarget));
        void Reorder(AddressableScenesList inTarget)
        {
            commands.OnCompleteForced += () => steps.Add("forced");
            commands.ReorderCommands(inTarget);
            app.Pass(1);
        }

        Add("shop", AddressableScenesList.Tumbo);
        Add("hub 1", AddressableScenesList.MainApp);
        Add("profile", AddressableScenesList.PlayerProfile);
        Add("hub 2", AddressableScenesList.MainApp);
        commands.StartInvoker("all", false);
        commands.OnComplete += () => steps.Add("end");
        Reorder(AddressableScenesList.MainApp);
        Assert.Equal(["hub 1", "hub 2", "forced"], steps);
        commands.CompleteBackGroundTasks();
        app.Pass(1);
        Assert.Equal(["shop", "profile", "end"], steps[3..]);

        // A target without commands is done at once. After a reset, the queue works as usual.
        steps.Clear();
        Add("shop", AddressableScenesList.Tumbo);
        Reorder(AddressableScenesList.MainApp);
        Assert.Equal(["forced"], steps);
        commands.ReorderCommands(AddressableScenesList.MainApp);
        commands.ResetInvoker();
        Add("hub", AddressableScenesList.MainApp);
        commands.StartInvoker("next", false);
        commands.OnComplete += () => steps.Add("end");
        app.Pass(1);
        Assert.Equal(["hub", "end"], steps[1..]);

        // If no other commands wait, the run ends by itself.
        steps.Clear();
        Add("hub", AddressableScenesList.MainApp);
        commands.OnComplete += () => steps.Add("end");
        Reorder(AddressableScenesList.MainApp);
        Assert.Equal(["hub", "forced", "end"], steps);
    }
}

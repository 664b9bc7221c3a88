namespace Norvel.App;

/// <summary>Carries out the steps of a scripted run, and presses the buttons that a user would press.</summary>
public interface IScriptRunner
{
    bool IsRunning { get; }
    /// <summary>True for measured runs. A run that leads to a certain place shows the tutorials, too.</summary>
    bool SkipsTutorials { get; }
    /// <summary>Does the next step on a screen that has opened.</summary>
    /// <param name="inButtons">The buttons of this screen that the step may press.</param>
    void GoOn(Component inScreen, IReadOnlyList<Component> inButtons);

    /// <summary>Null when there is no scripted run.</summary>
    static IScriptRunner? Current => Application.FindSystem<IScriptRunner>() is { IsRunning: true } runner ? runner : null;
}

public static class ScriptedSteps
{
    /// <summary>Continues a scripted run. Every screen that such a run passes calls this once it is open. Without a run nothing happens.</summary>
    public static void LetScriptGoOn(this Component inScreen, params IReadOnlyList<Component> inButtons) => IScriptRunner.Current?.GoOn(inScreen, inButtons);
}

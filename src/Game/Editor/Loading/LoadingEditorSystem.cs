using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Editor.Loading;

/// <summary>Fetches the list of school levels before the content tree opens.</summary>
public sealed class LoadingEditorSystem : AppSystem
{
    LoadingView? view;
    CommandSystem? commands;

    public event Action? OnComplete;

    static EditorModels Models => Application.GetEditorModel()!;
    LoadingView LoadingView => view = view.OrNull() ?? Need<LoadingView>();
    CommandSystem Commands => commands = commands.OrNull() ?? Need<CommandSystem>();

    public void StartLoading() => CreateModelsCommands();

    public void CreateModelsCommands()
    {
        Commands.ResetInvoker();
        // The queue forgets its listeners whenever it is reset.
        Commands.InProgress += (progress, name) =>
        {
            LoadingView.UpdateProgression(progress);
            LoadingView.SetLoadingTitle(name);
        };
        var levels = new LoadingCommand<LevelModel>(ApiList.Level(), OnCompleteLoadingLevels).Optional();
        levels.OnError += OnFailedToLoadLevels;
        Commands.AddCommand(levels);
        Commands.StartInvoker("Load Models", false);
        Commands.OnComplete += OnComplete;
    }

    void OnCompleteLoadingLevels(List<LevelModel>? inLevels)
    {
        Models.levels = inLevels ?? [];
        Models.generatedLevel.Clear();
        Models.hasLevels = true;
    }

    /// <summary>The tree opens all the same and offers to try again.</summary>
    void OnFailedToLoadLevels(string inError) => Host.Log.Error("//. Failed to load levels => " + inError);

    public override void ReleaseReferences()
    {
        view = null;
        commands = null;
        OnComplete = null;
    }
}

using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Editor.Loading;

/// <summary>Loads the list of school levels before the content tree opens.</summary>
public sealed class LoadingEditorSystem : AppSystem
{
    LoadingView? view;
    CommandSystem? commands;

    public event Action? OnComplete;

    new static EditorModels Models => Application.GetEditorModel()!;
    LoadingView LoadingView => view = view.OrNull() ?? Need<LoadingView>();
    CommandSystem Commands => commands = commands.OrNull() ?? Need<CommandSystem>();

    public void StartLoading() => CreateModelsCommands();

    public void CreateModelsCommands()
    {
        Commands.ResetInvoker();
        // Each reset removes the listeners, so they are added again.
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

    /// <summary>Only logs the error, because the content tree then opens with a message and a retry button.</summary>
    void OnFailedToLoadLevels(string inError) => Host.Log.Error("//. Failed to load levels => " + inError);

    public override void ReleaseReferences()
    {
        view = null;
        commands = null;
        OnComplete = null;
    }
}

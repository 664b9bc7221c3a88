using Norvel.App;

namespace Norvel.Shell.Browser;

/// <summary>Starts the chapter browser: with the subjects or, after play, with the chapters that the pupil came from.</summary>
public sealed class SubjectChapterEP : AppEntry
{
    public BrowserGround ground = null!;

    public static bool IsBackFromPlay => Application.PreviousScene == PlayerSceneName.GameLoading && Application.GetPlayerModel()?.selectedSubject != null;

    public override void Execute()
    {
        base.Execute();
        if (IsBackFromPlay) AddressableScenesSystem.OpenScene(AddressableScenesList.ChaptersMenuSelection, static () => Need<ChaptersPanel>().OpenPanel());
        else AddressableScenesSystem.OpenScene(AddressableScenesList.SubjectMenuSelection, static () => Need<SubjectsPanel>().OpenPanel());
    }
}

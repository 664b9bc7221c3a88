namespace Norvel.App;

/// <summary>The part of the program that runs, the authoring tool or the game. Only its own records can be reached.</summary>
public enum AppSection { Editor = 0, Player = 1 }

/// <summary>How the systems of a scene are called in each frame.</summary>
public enum GameLoop { None = 0, Update = 1, Routine = 2 }

/// <summary>The scenes for pupils and parents. The numbers must not change, because messages name the scene to open by them.</summary>
public enum PlayerSceneName
{
    None = -1,
    Intro = 0,
    Authentication = 1,
    ParentHome = 2,
    NavigationScene = 3,
    MainLoading = 4,
    MainApp = 5,
    GameLoading = 6,
    InGame = 7,
    SubjectChapterSelection = 9,
    PlayerProfile = 10,
    Tumbo = 11,
    Achievements = 12,
    ParentHomeLoading = 13,
    SelectLevel = 14,
    Workbench = 15
}

public enum EditorSceneName
{
    None = -1,
    EditorAuthentication = 0,
    Loading = 1,
    MainEditor = 2,
    MainEditorLoading = 3,
    InEditor = 4
}

public static class SceneNameVerbs
{
    /// <summary>True for scenes that only parents use. A current pupil may still be set there, but isn't playing.</summary>
    public static bool IsOfParents(this PlayerSceneName inScene) => inScene is PlayerSceneName.Authentication or PlayerSceneName.ParentHome;
}

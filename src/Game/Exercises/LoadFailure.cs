using Norvel.App;

namespace Norvel.Exercises;

/// <summary>Tells the user that an exercise could not be created, if the code that needs it doesn't handle the error itself.</summary>
static class LoadFailure
{
    public static void Show(string inWhat, string inError)
    {
        var text = EditorPopUpText.LoadAssetFailed(inWhat, inError);
        if (Application.Section == AppSection.Editor) Application.GetSystem<EditorPopupsSystem>()?.QuickError(text);
        else Application.GetSystem<PlayerPopUpsSystem>()?.QuickError(text);
    }
}

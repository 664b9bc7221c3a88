/*
 * Switches MLSystem to the language of the selected chapter, if there is one, before base.Execute
 * runs; _isExecuted makes repeated calls do nothing.
 */
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Shell.EntryPoints;

/// <summary>Play, in the language of the chapter.</summary>
public sealed class InGameEP : AppEntry
{
    bool _isExecuted;

    public override void Execute()
    {
        if (_isExecuted) return;
        _isExecuted = true;
        if (Application.GetPlayerModel()?.selectedChapter is { } chapter) GetSystem<MLSystem>()?.ChangeLanguage(chapter.language);
        base.Execute();
        Host.Log.Info("$$$$ Execute");
    }
}

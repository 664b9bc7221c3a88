using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>
/// The language of everything around a question. It follows the chapter, not the program's
/// own language. It is set before the scene for play is built, and stays the same there.
/// </summary>
public static class PlayLanguage
{
    public static ContentLanguage Current => (ContentLanguage)(PermanentController.GetSystem<MLSystem>()?.CurrentLanguage?.language ?? 0);

    public static string Text(string inTextId) => UiTexts.InAllLanguages(inTextId).LabelFor(Current);

    /// <summary>The colours of the subject that is played.</summary>
    public static SubjectLook Subject
    {
        get
        {
            var subject = PermanentController.GetModels() switch { PlayerModels store => store.selectedSubject, EditorModels store => store.selectedSubject, _ => null };
            return Look.Subject(subject?.id ?? 0, subject?.icon?.name);
        }
    }
}

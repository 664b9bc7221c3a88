using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>
/// Everything around a question speaks and reads like the chapter, whatever the program speaks. The chapter's language is
/// chosen before the scene of play is built and stays for all of it.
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

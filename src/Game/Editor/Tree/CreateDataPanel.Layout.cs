/*
 * Builds the creation form and fits its title, explanation and height to CreationType, which Open
 * sets before it calls Arrange.
 */
namespace Norvel.Editor.Tree;

partial class CreateDataPanel
{
    public static CreateDataPanel Build(Builder inScene)
    {
        var panel = Build<CreateDataPanel>(inScene, "Create", 470, "Create it", "Create", "plus");
        panel.AddChapterTypes(MoreTop);
        return panel;
    }

    void Arrange()
    {
        var (level, subject) = (Models.selectedLevel?.name, Models.selectedSubject?.title);
        Title.Value = CreationType switch { CreationSectionType.Level => "New level", CreationSectionType.Subject => "New subject", _ => "New chapter" };
        Explain(CreationType == CreationSectionType.Level ? "" : "in " + level, CreationType == CreationSectionType.Chapter ? subject : "");
        // A level shows neither languages nor chapter types, so its card can be lower.
        Card.Size(Width, CreationType == CreationSectionType.Level ? 364 : 470);
    }
}

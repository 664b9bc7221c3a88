namespace Norvel.Exercises;

/// <summary>The frame that the layouts of all exercises share.</summary>
public static class TemplateLayout
{
    /// <summary>
    /// Creates the root of an exercise, which fills the question card. The header belongs to the card, not to the exercise. Pieces go into <see
    /// cref="TemplateBase.Area"/>.
    /// </summary>
    public static T Template<T>(this Builder inParent) where T : TemplateBase, new()
    {
        var card = inParent.Group(typeof(T).Name).Fill();
        var template = card.Object.Add<T>();
        template.Area = card.Inside().Group("Area").Fill(48, 172, 48, 48);
        return template;
    }
}

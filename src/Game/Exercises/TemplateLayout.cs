namespace Norvel.Exercises;

/// <summary>The frame of every template's layout.</summary>
public static class TemplateLayout
{
    /// <summary>The root of a template. It fills the question card, whose header belongs to the play screen; the pieces go into <see cref="TemplateBase.Area"/>.</summary>
    public static T Template<T>(this Builder inParent) where T : TemplateBase, new()
    {
        var card = inParent.Group(typeof(T).Name).Fill();
        var template = card.Object.Add<T>();
        template.Area = card.Inside().Group("Area").Fill(48, 172, 48, 48);
        return template;
    }
}

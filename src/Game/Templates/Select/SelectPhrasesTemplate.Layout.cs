/*
 * Creates the template with an empty grid over its whole area, which the other Build later fills
 * with phrases.
 */
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Templates;

partial class SelectPhrasesTemplate
{
    public static SelectPhrasesTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectPhrasesTemplate>();
        template.phrasesHolder = template.Area.Inside().Add<CustomGridLayout>("Phrases").Fill();
        return template;
    }
}

/*
 * Builds the template's objects: a centred grid that fills the card area and holds the phrases,
 * and a settings panel with three sliders whose changes are passed to the template's update
 * methods.
 */
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

partial class SelectPhrasesTemplate
{
    public static SelectPhrasesTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectPhrasesTemplate>();
        template.phrasesHolder = template.Area.Inside().Add<CustomGridLayout>("Phrases").Fill();
        template.phrasesHolder.alignment = Alignment.MiddleCenter;
        var settings = template.templatesSettings = SelectableTemplatesSettings.Build(template.Inside());
        // The three slider names and ranges repeat those in the constructor's layout settings, so
        // change both together.
        settings.blockHeightSlider = settings.AddSlider("SettingHeight", 0, 300);
        settings.fontSizeSlider = settings.AddSlider("SettingFontSize", 0, 100);
        settings.blockFontSecondSizeSlider = settings.AddSlider("SettingSecondFontSize", 0, 100);
        settings.OnChangeBlockHeight += template.UpdateBlocksHeight;
        settings.OnChangeFontSize += template.UpdateBlocksFontSize;
        settings.OnChangeFontSecondSize += template.UpdateBlocksSecondFontSize;
        return template;
    }
}

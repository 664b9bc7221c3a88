/*
 * Holds the sizes an author can set for a reading page and builds the sliders that change them.
 * Each slider reaches its field by reference and is given the same callback to arrange the page
 * again.
 */
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>How an author arranged a page to read.</summary>
public struct SettingsData
{
    public int titleFontSize, mainImageHeight, paragraphFontSize, otherParagraphFontSize, otherImageHeight;

    /// <summary>
    /// ReadTextTemplate lets a page grow only while its values equal these, so moving one slider
    /// from 44 to 45 ends the growth.
    /// </summary>
    public static SettingsData Default => new()
    {
        titleFontSize = 50, mainImageHeight = 200, paragraphFontSize = 44, otherParagraphFontSize = 44, otherImageHeight = 200
    };

    /// <param name="inHasPicture">Whether authors can change the height of the main picture.</param>
    public static LayoutSettings<SettingsData> Sliders(Action inArrange, bool inHasPicture)
    {
        var settings = new LayoutSettings<SettingsData>(Default, inShortest: 4).Slider("SettingTitleSize", 26, 90, static (ref v) => ref v.titleFontSize, inArrange);
        // The result can be dropped because the slider is added to settings itself.
        if (inHasPicture) settings.Slider("SettingPictureHeight", 0, 500, static (ref v) => ref v.mainImageHeight, inArrange);
        return settings
            .Slider("SettingFontSize", 26, 110, static (ref v) => ref v.paragraphFontSize, inArrange)
            .Slider("SettingSectionFontSize", 26, 110, static (ref v) => ref v.otherParagraphFontSize, inArrange)
            .Slider("SettingSectionPicture", 0, 500, static (ref v) => ref v.otherImageHeight, inArrange);
    }
}

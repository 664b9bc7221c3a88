using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>The layout values that authors can change for a question with areas on a picture.</summary>
static class PictureLayout
{
    public static LayoutSettings<SelectableSettingsData> Settings(Action inArrange) => new LayoutSettings<SelectableSettingsData>(new() { imageHeight = 500 })
        .Slider("SettingPictureHeight", 100, 800, static (ref v) => ref v.imageHeight, inArrange)
        .Slider("SettingPictureUp", -300, 300, static (ref v) => ref v.verticalPadding, inArrange);
}

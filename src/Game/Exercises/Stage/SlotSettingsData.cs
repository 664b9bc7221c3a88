using Norvel.Exercises.Settings;

namespace Norvel.Exercises.Stage;

/// <summary>How large a piece on a picture is, and how far it is turned. It travels with the piece's field.</summary>
public struct SlotSettingsData
{
    public float width, height;
    /// <summary>In degrees, to the left.</summary>
    public float rotation;
    public float posX, posY, scale;

    public static SlotSettingsData Default => new() { width = 200, height = 200, scale = 500 };

    /// <summary>What authors may change about a place on a picture.</summary>
    public static LayoutSettings<SlotSettingsData> Zone(Action inApply) => new LayoutSettings<SlotSettingsData>(Default)
        .Slider("SettingWidth", 20, 800, static (ref v) => ref v.width, inApply)
        .Slider("SettingHeight", 20, 600, static (ref v) => ref v.height, inApply)
        .Slider("SettingTurned", -180, 180, static (ref v) => ref v.rotation, inApply, "°");
}

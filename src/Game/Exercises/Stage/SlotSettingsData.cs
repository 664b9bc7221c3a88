using Norvel.Exercises.Settings;

namespace Norvel.Exercises.Stage;

/// <summary>The size and rotation of a piece on a picture. They are stored in the piece's field.</summary>
public struct SlotSettingsData
{
    public float width, height;
    /// <summary>In degrees, counterclockwise.</summary>
    public float rotation;
    /// <summary>For one of several pictures, its position and height. For a slot, posX and posY move the box that shows its pictures.</summary>
    public float posX, posY, scale;

    public static SlotSettingsData Default => new() { width = 200, height = 200, scale = 500 };

    /// <summary>Creates the settings that authors can change for an area on a picture.</summary>
    public static LayoutSettings<SlotSettingsData> Zone(Action inApply) => new LayoutSettings<SlotSettingsData>(Default)
        .Slider("SettingWidth", 20, 800, static (ref v) => ref v.width, inApply)
        .Slider("SettingHeight", 20, 600, static (ref v) => ref v.height, inApply)
        .Slider("SettingTurned", -180, 180, static (ref v) => ref v.rotation, inApply, "°");
}

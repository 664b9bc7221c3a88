namespace Norvel.Exercises.Settings;

/// <summary>How an author arranged a picture with labels. A size of 0 stands for the usual one.</summary>
public struct CompleteTemplateSettingsData
{
    /// <summary>The height of the picture as a multiple of 500 units.</summary>
    public float height;
    public float fontSize, Yposition, width, blockHeight, Xposition;

    public static CompleteTemplateSettingsData Default => new() { height = 1, fontSize = 45, Yposition = 155, Xposition = 7.6f };
}

namespace Norvel.Exercises.Settings;

/// <summary>How an author laid out a picture with labels. Sizes of 0 are the usual ones.</summary>
public struct CompleteTemplateSettingsData
{
    /// <summary>The picture's own size: 1 for 500.</summary>
    public float height;
    public float fontSize, Yposition, width, blockHeight, Xposition;

    public static CompleteTemplateSettingsData Default => new() { height = 1, fontSize = 45, Yposition = 155, Xposition = 7.6f };
}

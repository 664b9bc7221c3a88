namespace Norvel.Exercises.Settings;

/// <summary>How an author arranged two columns of phrases that pupils join.</summary>
public struct ConnectPhrasesSettingsData
{
    public int height;
    public float fontSize, padding, imageSize, imagePadding, secondFontSize, textSpacing;

    public static ConnectPhrasesSettingsData Default => new() { height = 125, fontSize = 50, imageSize = 200, secondFontSize = 50, textSpacing = 0.7f };
}

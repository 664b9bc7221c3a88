namespace Norvel.Exercises.Settings;

/// <summary>
/// How an author arranged a question: sizes, fonts and distances. Each exercise kind uses some of the values. Stored settings replace all defaults:
/// values that they lack are 0.
/// </summary>
public struct SelectableSettingsData
{
    public float height, imageTextFontSize, fontSize, imageHeight, padding, spacing, verticalSpacing, verticalPadding, blockSize, width, fontSecondSize, imageBPos, imageAPos;
    public int itemIndex;
    public bool isActive;

    public static SelectableSettingsData Default => new()
    {
        height = 100, fontSize = 50, spacing = 10, verticalSpacing = 10, fontSecondSize = 50, isActive = true
    };
}

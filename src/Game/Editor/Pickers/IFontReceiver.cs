namespace Norvel.Editor.Pickers;

/// <summary>Gets a font from the picker.</summary>
public interface IFontReceiver
{
    /// <summary>The name of the font that it has now; empty for none.</summary>
    string GetCurrentFont { get; }
    /// <param name="inFont">Empty when there should be none.</param>
    void SubmitFont(string inFont);
}

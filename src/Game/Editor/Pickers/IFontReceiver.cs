namespace Norvel.Editor.Pickers;

/// <summary>A control that gets a font from the picker.</summary>
public interface IFontReceiver
{
    /// <summary>The name of the present font; empty for none.</summary>
    string GetCurrentFont { get; }
    /// <param name="inFont">The name of the chosen font; empty for none.</param>
    void SubmitFont(string inFont);
}

using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>A button that chooses the font of a text, and shows whether the text has a font of its own.</summary>
public sealed class FontButton : Component, IFontReceiver
{
    static readonly ButtonLook without = StaffLook.White with { Text = Look.InkSoft };

    Action<string> show = null!;

    /// <summary>Raised with the name of the chosen font, which is empty for none.</summary>
    public event Action<string>? OnChosen;

    public string GetCurrentFont { get; private set; } = "";

    /// <summary>Builds a square button for a row of controls.</summary>
    public static FontButton Build(Builder inInside, string inName, string inFont)
    {
        var button = inInside.StaffTool(inName, "font");
        return On(button, font => button.Dress().Colours = font.Length > 0 ? StaffLook.Outline : without, inFont);
    }

    /// <summary>Builds a button that shows the name of the font.</summary>
    public static FontButton BuildNamed(Builder inInside, string inName, string inFont, Action inWidened)
    {
        var button = inInside.StaffPush(inName, "", inGlyph: "font");
        var dress = button.Dress();
        return On(button, font =>
        {
            dress.Colours = font.Length > 0 ? StaffLook.Outline : StaffLook.White;
            dress.Label!.Value = font.Length > 0 ? SceneBehaviour.Need<FontSystem>().GetFontByName(font) : "Standard";
            button.Width(dress.Label.PreferredWidth + 94);
            dress.ShowGlyph("font", inSize: 34, inReading: new(FromRight: false));
            inWidened();
        }, inFont);
    }

    internal static FontButton On(Button inButton, Action<string> inShow, string inFont = "")
    {
        var font = inButton.Object.Add(new FontButton { show = inShow });
        inButton.OnClick += () => SceneBehaviour.Need<FontSelectorPanel>().OpenDialog(font);
        font.Show(inFont);
        return font;
    }

    public void Show(string inFont)
    {
        GetCurrentFont = inFont;
        show(inFont);
    }

    public void SubmitFont(string inFont)
    {
        Show(inFont);
        OnChosen?.Invoke(inFont);
    }
}

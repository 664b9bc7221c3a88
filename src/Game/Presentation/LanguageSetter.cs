using Norvel.App;

namespace Norvel.Presentation;

/// <summary>Binds a text of a screen to an entry of the text table.</summary>
public sealed class LanguageSetter : SceneBehaviour
{
    TextAnchor? designed;

    public string textId = "";
    /// <summary>The text that was drawn into the screen.</summary>
    public string mainText = "";
    public int textSize;
    public MultiStyleText? multiStyleText;
    /// <summary>For words that stay Arabic whatever the program speaks.</summary>
    public bool useOnlyRtl;
    /// <summary>With <see cref="useOnlyRtl"/>: at the side where reading begins.</summary>
    public bool useAlignement;

    public string TextId => textId;
    public string MainText => mainText;
    public int TextSize => textSize;

    public void SetMainText(string inText, bool inIsRightToLeft)
    {
        DebugLines.Write($"LIFE_TIME_TESTER {Name} SetMainText");
        multiStyleText ??= Get<MultiStyleText>() ?? Object.Add<MultiStyleText>();
        var layout = inIsRightToLeft || useOnlyRtl ? LayoutType.RTL : LayoutType.LTR;
        multiStyleText.SetText(inText, MultiStyleText.KindFor(layout), layout);
        var anchor = designed ??= multiStyleText.Renderer.Anchor;
        if (useOnlyRtl && useAlignement) anchor = inIsRightToLeft ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
        // Screens are drawn for reading from the left.
        else if (layout == LayoutType.RTL) anchor += 2 - 2 * ((int)anchor % 3);
        multiStyleText.SetAlignment(anchor);
    }

    public override void ReleaseReferences() => multiStyleText = null;
}

public static class LanguageSetterExtensions
{
    /// <summary>For layouts: the text shows this entry of the text table, in the language that the program speaks.</summary>
    public static Text Says(this Text inText, AppPanel inPanel, string inTextId)
    {
        inPanel.changeableTexts.Add(inText.Object.Add(new LanguageSetter { textId = inTextId, mainText = inText.Value }));
        return inText;
    }
}

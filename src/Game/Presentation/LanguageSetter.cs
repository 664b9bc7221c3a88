using Norvel.App;

namespace Norvel.Presentation;

/// <summary>Links a text on a screen to an entry of the text table.</summary>
public sealed class LanguageSetter : SceneBehaviour
{
    TextAnchor? designed;

    public string textId = "";
    /// <summary>The text from the screen's layout.</summary>
    public string mainText = "";
    public int textSize;
    public MultiStyleText? multiStyleText;
    /// <summary>For words that stay in Arabic, whatever the program's language is.</summary>
    public bool useOnlyRtl;
    /// <summary>With <see cref="useOnlyRtl"/>: aligns the text to the side where reading begins in the program's language.</summary>
    public bool useAlignement;

    public string TextId => textId;
    public string MainText => mainText;
    public int TextSize => textSize;

    public void SetMainText(string inText, bool inIsRightToLeft)
    {
        DataLog.Debug($"LIFE_TIME_TESTER {Name} SetMainText");
        multiStyleText ??= Get<MultiStyleText>() ?? Object.Add<MultiStyleText>();
        var layout = inIsRightToLeft || useOnlyRtl ? LayoutType.RTL : LayoutType.LTR;
        multiStyleText.SetText(inText, MultiStyleText.KindFor(layout), layout);
        var anchor = designed ??= multiStyleText.Renderer.Anchor;
        if (useOnlyRtl && useAlignement) anchor = inIsRightToLeft ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
        // Layouts are written for reading from the left, so the alignment is mirrored here.
        else if (layout == LayoutType.RTL) anchor += 2 - 2 * ((int)anchor % 3);
        multiStyleText.SetAlignment(anchor);
    }

    public override void ReleaseReferences() => multiStyleText = null;
}

/*
 * Builds the pop-up for a language download and lays it out for the reading direction. Build
 * creates the parts once, most of them without a position, and leaves the card below the screen.
 * Arrange then sets the texts and places the parts, mirrored for languages read from the right, so
 * it must run before the card is seen.
 */
using Norvel.Engine;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.PopUps;

public sealed partial class DownloadLanguagesPopUp
{
    const float Edge = 48;

    Box plate = null!;
    Text title = null!, message = null!, percent = null!;

    /// <summary>Below the lower edge of every screen.</summary>
    float ClosedHeight => -Host.Display.ScreenSize.Y / 2 - 260;

    public static DownloadLanguagesPopUp Build(Builder inScene)
    {
        var scrim = inScene.Box("DownloadLanguage", Look.Scrim).Fill();
        var panel = scrim.Object.Add<DownloadLanguagesPopUp>();
        panel.blurImage = scrim;
        panel.Canvas.Order = 16;
        panel.closeDownloadPopUp = scrim.Inside().Button("Beside", SKColors.Transparent).Fill();
        var card = scrim.Inside().Card("Card", 48).At(Anchor.Center).Size(900, 400);
        card.Shadow = Look.Lifted;
        card.Object.Add<CanvasGroup>().LetPress(false);
        panel.rectTransform = card.Rect;
        // Measured from the centre, where the card is anchored. On a screen 1080 high this gives
        // -540 - 260 = -800, so the top of the 400 high card is at -600, 60 below the edge.
        card.Rect.AnchoredPosition = new(0, panel.ClosedHeight);
        var inside = card.Inside();
        panel.plate = inside.Box("Plate", new SKColor(0xFFE3ECFC), 36).Untouchable();
        panel.plate.Inside().Image("Globe", inScene.Host.Pictures.Get("globe-with-meridians")).Size(90, 90).Untouchable();
        panel.title = inside.Text("Title", "", 52, 800, Look.Ink);
        panel.message = inside.Text("Message", "", 34, 500, Look.InkSoft);
        panel.title.Overflow = panel.message.Overflow = TextOverflow.Shrink;
        panel.closeButton = inside.Tool("Close", "close").LeadsOut();
        panel.closeButton.Get<Box>()!.Border = 4;
        panel.closeButton.Get<Box>()!.BorderColor = Look.Line;
        panel.progressFill = inside.Progress("Progress");
        panel.percent = inside.Text("Percent", "", 42, 800, Look.Ink);
        return panel;
    }

    void SetProgress(float inPart)
    {
        progressFill.Value = inPart;
        // Rounds to whole percent: 0.456 becomes "46%".
        percent.Value = (int)MathF.Round(inPart * 100) + "%";
    }

    void Arrange(string inLanguageName)
    {
        var isFromRight = UiTexts.IsRightToLeft;
        // Offsets from the start edge are multiplied by sign and those from the end edge by -sign,
        // so positive numbers below lead inwards in both directions.
        var (start, end, sign) = isFromRight ? (Anchor.UpperRight, Anchor.UpperLeft, -1) : (Anchor.UpperLeft, Anchor.UpperRight, 1);
        // An empty name falls back to the general word for the language setting.
        title.Value = inLanguageName.Length > 0 ? inLanguageName : UiTexts.Get("SettingsLanguage");
        message.Value = UiTexts.Get("LanguageDownloadText");
        title.Anchor = message.Anchor = isFromRight ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
        plate.At(start, sign * Edge, -44).Size(144, 144);
        title.At(start, sign * 226, -52).Size(500, 72);
        // Ends at 226 + 626 = 852, which leaves Edge free on the 900 wide card.
        message.At(start, sign * 226, -120).Size(626, 56);
        closeButton.At(end, -sign * 40, -36).Size(88, 88);
        // Ends at 48 + 670 = 718. The percentage begins at 900 - 48 - 120 = 732, so the two don't
        // touch.
        progressFill.At(start, sign * Edge, -276).Size(670, 40);
        progressFill.FromRight = isFromRight;
        percent.At(end, -sign * Edge, -266).Size(120, 60);
    }
}

/*
 * Builds the card that shows the progress of a language download, and lays it out. Build creates
 * the parts with empty texts and puts the card at its closed position, out of sight. Arrange fills
 * in title and message and places everything in the reading direction of the program, while
 * SetProgress updates the bar and the percentage together.
 */
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.PopUps;

public sealed partial class DownloadLanguagesPopUp
{
    const float Edge = 48;

    Box plate = null!;
    Text message = null!, percent = null!;

    /// <summary>The position of the closed card, below the lower edge of any screen.</summary>
    float ClosedHeight => -Host.Display.ScreenSize.Y / 2 - 260;

    public static DownloadLanguagesPopUp Build(Builder inScene)
    {
        var panel = inScene.CardScreen<DownloadLanguagesPopUp>("DownloadLanguage", 16, 900, 400);
        panel.Card.Rect.AnchoredPosition = new(0, panel.ClosedHeight);
        var inside = panel.Card.Inside();
        panel.plate = inside.Box("Plate", new SKColor(0xFFE3ECFC), 36).Untouchable();
        panel.plate.Inside().Image("Globe", inScene.Host.Pictures.Get("globe-with-meridians")).Size(90, 90).Untouchable();
        panel.message = inside.Text("Message", "", 34, 500, Look.InkSoft);
        // The message gets a fixed box of 626 by 56 in Arrange, so a long translation must shrink
        // to fit.
        panel.message.Overflow = TextOverflow.Shrink;
        panel.progressFill = inside.Progress("Progress");
        panel.percent = inside.Text("Percent", "", 42, 800, Look.Ink);
        panel.CloseWith(panel.Cancel, inAlsoBeside: true);
        return panel;
    }

    void SetProgress(float inPart)
    {
        progressFill.Value = inPart;
        percent.Value = $"{Percent.Of(inPart)}%";
    }

    void Arrange(string inLanguageName)
    {
        var reading = Reading.Program;
        // Without a language name, the title falls back to a general text.
        Head(inLanguageName.Length > 0 ? inLanguageName : UiTexts.Get("SettingsLanguage"), 226);
        message.Value = UiTexts.Get("LanguageDownloadText");
        message.Anchor = reading.Start;
        plate.At(reading, Anchor.UpperLeft, Edge, -44).Size(144, 144);
        message.At(reading, Anchor.UpperLeft, 226, -120).Size(626, 56);
        // The bar ends at 48 + 670 = 718 and the percentage begins at 900 - 48 - 120 = 732, so
        // widening either makes them touch.
        progressFill.At(reading, Anchor.UpperLeft, Edge, -276).Size(670, 40);
        progressFill.FromRight = reading.FromRight;
        percent.At(reading, Anchor.UpperRight, -Edge, -266).Size(120, 60);
    }
}

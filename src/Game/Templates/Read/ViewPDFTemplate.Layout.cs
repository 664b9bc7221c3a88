/*
 * Builds and arranges a document with zoom buttons and, if there is a file to download, a panel
 * beside it. Build creates the objects once and leaves the label and the panel text empty. Arrange
 * fills them in from PlayLanguage, and isCorrection decides between the wording and picture for a
 * correction and those for printing.
 */
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Templates;

partial class ViewPDFTemplate
{
    const float Edge = 48, Between = 32, PanelWidth = 360, PageWidth = 816, ToolTop = 36;

    public static ViewPDFTemplate Build(Builder inParent)
    {
        var template = inParent.Template<ViewPDFTemplate>();
        var area = template.Area.Inside();
        template.pdfViewer = DocumentFrame.Build(area, template.Inside(), PageWidth);
        template.panel = area.Box("Download", Look.Paper, 28);
        var inside = template.panel.Inside();
        template.panelImage = inside.Image("Picture").Size(128, 128).At(Anchor.Center, 0, 122).Untouchable();
        template.panelText = inside.Text("Text", "", 36, 600, Look.Ink).Size(PanelWidth - 48, 110).At(Anchor.Center, 0, -8);
        template.downloadBtn = inside.Push("DownloadFile", "", Look.White, Look.Large with { TextSize = 34 }).Size(PanelWidth - 56, 112).At(Anchor.Center, 0, -140).Framed();
        template.downloadBtn.OnClick += template.DownloadFile;
        return template;
    }

    void Arrange()
    {
        var reading = Reading.Chapter;
        // Keeps room in the card's header for the two zoom buttons, which are placed at its end
        // below.
        Object.GetUpwards<QuestionCard>()?.LeaveRoom(2 * (PageHead.Tool + PageHead.Gap), isCorrection ? PlayLanguage.Text("PaperCorrection") : "");
        pdfViewer.zoomInBtn.At(reading, Anchor.UpperRight, -Edge, -ToolTop);
        pdfViewer.zoomOutBtn.At(reading, Anchor.UpperRight, -Edge - PageHead.Tool - PageHead.Gap, -ToolTop);
        // Must be set before the document is placed, because the next line reads it: with the
        // panel the document gives up 360 + 32 = 392, otherwise nothing.
        panel.Object.Active = DownloadLink.Length > 0;
        pdfViewer.Fill(reading, 0, 0, panel.Object.Active ? PanelWidth + Between : 0, 0);
        panel.Edge(reading.Of(Anchor.Right), PanelWidth);
        panel.Color = PlayLanguage.Subject.Pale;
        panelImage.Picture = Host.Pictures.Get(isCorrection ? "check-mark-button" : "page-facing-up");
        panelText.Value = PlayLanguage.Text(isCorrection ? "PaperCompare" : "PaperPrint");
        panelText.PreferLines();
        downloadBtn.Dress().Label!.Value = PlayLanguage.Text("PaperDownload");
        downloadBtn.Dress().ShowGlyph("download", inReading: reading);
    }
}

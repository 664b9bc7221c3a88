/*
 * Fills an output folder with documents: Write goes through the source folder, has WritePdf lay
 * out each text and copies the rest. WritePdf sets the lines one below the other, with the row
 * breaks from Wrap and the fonts from Typeface. Names gives the resulting file names without
 * writing anything, so its rule for names has to match that of Write.
 */
using Norvel.Content.Sources;
using SkiaSharp;

namespace Norvel.Content.Building;

/// <summary>
/// Makes a PDF of every text in content/documents and copies the other files there as they are.
/// "# " begins a heading, a line of "---" a new page.
/// </summary>
sealed class DocumentWriter(string inContentFolder, string inOutFolder)
{
    const float PageWidth = 595, PageHeight = 842, Margin = 56;

    /// <summary>What the folder holds once it is written.</summary>
    public static IEnumerable<string> Names(string inContentFolder) => SourceFiles.List(inContentFolder, "documents", "*").Select(file => Path.GetFileName(IsText(file) ? Path.ChangeExtension(file, ".pdf") : file));

    /// <summary>
    /// The case counts: a file ending in ".TXT" is copied, not turned into a PDF.
    /// </summary>
    static bool IsText(string inPath) => Path.GetExtension(inPath) == ".txt";

    public void Write()
    {
        Directory.CreateDirectory(inOutFolder);
        foreach (var path in SourceFiles.List(inContentFolder, "documents", "*").Select(file => Path.Combine(inContentFolder, file)))
        {
            if (IsText(path))
                WritePdf(File.ReadAllLines(path), Path.Combine(inOutFolder, Path.GetFileNameWithoutExtension(path) + ".pdf"));
            else
                File.Copy(path, Path.Combine(inOutFolder, Path.GetFileName(path)), true);
        }
    }

    void WritePdf(string[] inLines, string inPath)
    {
        // With a fixed date the metadata doesn't change from run to run.
        var date = new DateTime(2000, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        using var stream = File.Create(inPath);
        using var document = SKDocument.CreatePdf(stream, new SKDocumentPdfMetadata { Title = inLines.FirstOrDefault("").TrimStart('#', ' '), Creation = date, Modified = date });
        using var heavy = Typeface("800ExtraBold");
        using var plain = Typeface("500Medium");
        using var paint = new SKPaint { Color = new SKColor(0x27, 0x30, 0x4F), IsAntialias = true };
        SKCanvas? page = null;
        var y = 0f;
        foreach (var line in inLines)
        {
            // y is the baseline of the next row. Plain rows are 25.5 apart, so a page takes 28
            // unwrapped lines, from 76 to 764.5; the next would stand at 790, below the limit of
            // 786.
            if (page is null || line == "---" || y > PageHeight - Margin)
            {
                if (page is not null)
                    document.EndPage();
                page = document.BeginPage(PageWidth, PageHeight);
                y = Margin + 20;
                if (line == "---")
                    continue;
            }

            var heading = line.StartsWith("# ");
            using var font = new SKFont(heading ? heavy : plain, heading ? 28 : 17);
            foreach (var row in Wrap(heading ? line[2..] : line, font))
            {
                page.DrawText(row, Margin, y, SKTextAlign.Left, font, paint);
                y += font.Size * 1.5f;
            }
        }

        document.EndPage();
        document.Close();
    }

    /// <summary>
    /// Fills each row with as many words as fit into 595 - 2 * 56 = 483. A single wider word gets a
    /// row of its own and isn't broken. An empty text still gives one empty row, so that a blank
    /// line takes up space.
    /// </summary>
    static IEnumerable<string> Wrap(string inText, SKFont inFont)
    {
        var row = "";
        foreach (var word in inText.Split(' '))
        {
            var longer = row == "" ? word : row + " " + word;
            if (row != "" && inFont.MeasureText(longer) > PageWidth - 2 * Margin)
            {
                yield return row;
                longer = word;
            }

            row = longer;
        }

        yield return row;
    }

    /// <summary>
    /// A missing folder or font file doesn't stop the build: the default typeface takes its place.
    /// </summary>
    SKTypeface Typeface(string inWeight)
    {
        var folder = Path.Combine(inContentFolder, "node_modules", "@expo-google-fonts", "baloo-bhaijaan-2");
        var file = Directory.Exists(folder) ? Directory.GetFiles(folder, $"*_{inWeight}.ttf", SearchOption.AllDirectories).FirstOrDefault() : null;
        return (file is null ? null : SKTypeface.FromFile(file)) ?? SKTypeface.CreateDefault();
    }
}

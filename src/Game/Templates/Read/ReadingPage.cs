using Norvel.App;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Templates;

/// <summary>A picture, a text and sections below each other. They scroll if they don't fit.</summary>
public sealed class ReadingPage : SceneBehaviour
{
    public const float SmallestText = 26;

    const float LargestText = 124, ZoomStep = 20;
    const int LargestGrowth = 150, GrowthStep = 10;
    const float Apart = 24, BarRoom = 30, Voice = 64, VoiceRoom = 84;
    // With letters above this size, each section takes the whole width.
    const float LargestBeside = 60;

    static readonly SKColor Ground = new(0xFFF4F6FB);

    readonly List<TextImageBlock> sections = [];
    Box band = null!;
    int icon;
    float textSize;
    // The size of the page in percent: above 100 if it has grown to fill its space.
    int growth;

    public ScrollView scrollView = null!;
    public PictureFrame mainImage = null!;
    public MultiStyleText paragraph = null!;
    public Button paragraphAudioBtn = null!;

    /// <summary>Whether there is a main text to read or to hear.</summary>
    public bool HasText => paragraph.Object.Active || paragraphAudioBtn.Object.Active;
    /// <summary>The letter size that the pupil has set with the zoom buttons; 0 before the first press.</summary>
    public float Zoomed { get; private set; }

    public static ReadingPage Build(Builder inInside, string inName)
    {
        var view = inInside.Scroll(inName);
        view.VerticalBar!.AddKeys();
        var page = view.Object.Add(new ReadingPage { scrollView = view });
        var inside = view.Content.Object.Inside();
        page.band = inside.Box("Picture", Ground, 28).Untouchable();
        page.mainImage = PictureFrame.Build(page.band.Inside());
        page.paragraph = inside.Text("Paragraph", "", 44, 500, Look.Ink).Object.Add<MultiStyleText>();
        page.paragraphAudioBtn = inside.Voice("ParagraphVoice", Voice).Hidden();
        return page;
    }

    /// <summary>Prepares the page for another question. Only the parts that the question contains are visible.</summary>
    public void Bind(int inIcon, string? inText, LayoutType inLayout)
    {
        icon = inIcon;
        (Zoomed, growth) = (0, 100);
        sections.Clear();
        paragraph.Object.Active = !string.IsNullOrWhiteSpace(inText);
        paragraph.SetText(inText, MultiStyleText.KindFor(inLayout, this.IsMath()), inLayout);
    }

    public void Add(TextImageBlock inSection) => sections.Add(inSection);

    /// <summary>Makes the letters one step larger (1) or smaller (-1) than they are now.</summary>
    public void Zoom(int inWay) => Zoomed = Math.Clamp(textSize + inWay * ZoomStep, SmallestText, LargestText);

    /// <param name="inPicture">The height of the main picture.</param>
    /// <param name="inColumns">How many sections may stand side by side.</param>
    /// <param name="inGrows">Whether the letters and the pictures of a short page become larger, to fill the space.</param>
    public void Arrange(Reading inReading, float inPicture, float inTextSize, float inSectionPicture, float inSectionTextSize, int inColumns = 1, bool inGrows = false)
    {
        // When the pupil changes the letter size, the pictures don't grow any more.
        if (Zoomed <= 0) growth = inGrows ? LargestGrowth : 100;
        while (growth > 100 && !Fits(growth / 100f)) growth -= GrowthStep;
        // A page that is only a little too long fits with smaller letters.
        if (growth == 100 && !(Fits(1) || Fits(0.95f) || Fits(0.9f))) Place(1, BarRoom);
        scrollView.StayInside();

        bool Fits(float inPart) => Place(inPart, 0) <= scrollView.Rect.Height;

        float Place(float inPart, float inBarRoom)
        {
            scrollView.Turn(inReading, inBarRoom);
            return scrollView.Content.Height = Stack(inReading, inPicture, inPart * inTextSize, MathF.Max(1, inPart) * inSectionPicture, inPart * inSectionTextSize, inColumns);
        }
    }

    /// <returns>The height of the whole content.</returns>
    float Stack(Reading inReading, float inPicture, float inTextSize, float inSectionPicture, float inSectionTextSize, int inColumns)
    {
        var (width, top) = (scrollView.Content.Width, 0f);
        band.Object.Active = inPicture > 0 && mainImage.Show(icon, new(width, inPicture));
        if (band.Object.Active)
        {
            band.Size(mainImage.Rect.Width, mainImage.Rect.Height).At(Anchor.Top);
            top += mainImage.Rect.Height + Apart;
        }
        var size = Zoomed > 0 ? Zoomed : MathF.Max(SmallestText, inSectionTextSize);
        textSize = Zoomed > 0 || !HasText ? size : MathF.Max(SmallestText, inTextSize);
        if (HasText) top += PlaceText(inReading, top, textSize) + Apart;
        if (size > LargestBeside) inColumns = 1;
        foreach (var row in sections.Chunk(inColumns)) top += PlaceRow(inReading, row, top, (width - (inColumns - 1) * Apart) / inColumns, inSectionPicture, size) + Apart;
        return MathF.Max(0, top - Apart);
    }

    float PlaceText(Reading inReading, float inTop, float inSize)
    {
        paragraph.SetFontSize(inSize);
        paragraph.SetAlignment(inReading.Of(TextAnchor.UpperLeft));
        paragraph.Edge(inReading, Anchor.Top, 100, paragraphAudioBtn.Object.Active ? VoiceRoom : 0, 0, inTop);
        paragraph.UpdateHeight();
        var height = paragraph.Object.Active ? paragraph.Rect.Height : paragraphAudioBtn.Rect.Height;
        // The voice button stands beside the first line. If the button is higher, the line needs room above it.
        var line = height / Math.Max(1, paragraph.Renderer.Layout.LineCount);
        var voice = paragraphAudioBtn.Object.Active ? Voice : 0;
        var above = MathF.Max(0, (voice - line) / 2);
        paragraph.Edge(inReading, Anchor.Top, height, voice > 0 ? VoiceRoom : 0, 0, inTop + above);
        paragraphAudioBtn.At(inReading, Anchor.UpperLeft, (Voice - paragraphAudioBtn.Rect.Width) / 2, (paragraphAudioBtn.Rect.Height - line) / 2 - inTop - above);
        return MathF.Max(above + height, voice);
    }

    static float PlaceRow(Reading inReading, TextImageBlock[] inRow, float inTop, float inWidth, float inPicture, float inTextSize)
    {
        var height = 0f;
        foreach (var section in inRow) height = MathF.Max(height, section.Fit(inWidth, inPicture, inTextSize));
        for (var i = 0; i < inRow.Length; i++)
        {
            inRow[i].Rect.Height = height;
            inRow[i].At(inReading, Anchor.UpperLeft, i * (inWidth + Apart), -inTop);
        }
        return height;
    }

    public override void ReleaseReferences() => sections.Clear();
}

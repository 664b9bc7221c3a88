using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

// Where things stand, and what authors may change about it.
partial class CompleteParagraphBySentences
{
    const float Gap = 16, PictureWidth = 340, PictureHeight = 290, SmallestFont = 26, LargestFont = 70;

    float fontSize;

    public static CompleteParagraphBySentences Build(Builder inParent)
    {
        var template = inParent.Template<CompleteParagraphBySentences>();
        var area = template.Area.Inside();
        template.paragraph = PieceFlow.Build(area, "Paragraph");
        template.text = new GapText(template, template.paragraph);
        template.targetImage = PictureFrame.Build(area);
        template.targetImage.Size(PictureWidth, PictureHeight);
        // Above the paragraph, so that words come out of it in front of the text.
        template.options = PieceTray.Build(area);
        template.audioBtn = area.Voice("Question voice");
        template.audioAnimations = template.audioBtn.Get<AudioAnimation>();
        return template;
    }

    public override void GenerateCompleted()
    {
        UpdatePadding();
        SetFontSize();
        options.Shuffle();
        Arrange();
    }

    /// <summary>Picture at the end, text at the start, the tray below them.</summary>
    void Arrange()
    {
        var reading = Reading.Chapter;
        options.Turn(reading);
        options.Fit();
        targetImage.At(reading, Anchor.UpperRight);
        PlaceVoice(reading);
        var (start, end) = (audioBtn.Object.Active ? 96 : 0, targetImage.Object.Active ? PictureWidth + 3 * Gap : 0);
        paragraph.Fill(reading, start, 0, end, options.Object.Active ? options.Rect.Height + Gap : 0);
        paragraph.Turn(reading);
        // Gaps grow with their words: the text must fit then, too.
        for (var i = 0; i < slots.Count; i++) slots[i].Resize(System.Numerics.Vector2.Max(slots[i].defaultSlotSize, pieces[i].Rect.Size));
        UpdateSpacing();
        foreach (var slot in slots) slot.UpdateSize();
        paragraph.UpdateLayout();
    }

    // Words speak for themselves: the button is for a clip that is none of theirs.
    void PlaceVoice(Reading inReading)
    {
        audioId = WordGaps.GetAudioID(Question.GetFieldByType(QuizFieldsType.WordsGenerator)?.audioData);
        audioBtn.Object.Active = audioId > 0 && !pieces.Exists(word => word.audioId == audioId);
        audioBtn.ClearClicks();
        audioBtn.OnClick += () => PlayAudio(audioId);
        audioBtn.TurnVoice(inReading);
        audioBtn.At(inReading, Anchor.UpperLeft, -12);
    }

    // Words are set a little smaller than the record says.
    void SetFontSize()
    {
        var wanted = layout.Values.fontSize - 3;
        fontSize = wanted > LargestFont ? 65 : MathF.Max(wanted, SmallestFont);
        foreach (var word in pieces) word.UpdateFontSize(fontSize);
        text.SetFontSize(fontSize);
    }

    void UpdateFonts()
    {
        SetFontSize();
        Arrange();
    }

    void UpdateSpacing()
    {
        paragraph.Spread(layout.Values.spacing, layout.Values.verticalSpacing);
        paragraph.Fit(SmallestFont / fontSize);
    }

    void UpdatePadding()
    {
        paragraph.pieces.padding = new(0, layout.Values.isActive ? layout.Values.verticalPadding : 0);
        paragraph.UpdateLayout();
    }
}

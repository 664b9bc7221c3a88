/*
 * Builds the exercise's objects and its settings sliders, and lays everything out once the pieces
 * exist. GenerateCompleted reads the settings, applies padding and font size, shuffles the tray
 * and then calls Arrange, which keeps margins free for the voice button, the picture and the tray
 * before it fits the text. Later changes arrive through the handlers that Build attaches. A new
 * font size repeats the whole arrangement, while spacing and padding only touch the paragraph.
 */
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Settings;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

// Where things stand, and what authors may change about it.
partial class CompleteParagraphBySentences
{
    const float Gap = 16, PictureWidth = 340, PictureHeight = 290, SmallestFont = 26, LargestFont = 70;

    /// <summary>
    /// The size in use after the limits in SetFontSize, not the stored one. UpdateBlocksSpacing
    /// divides by it, so SetFontSize has to run before the first Arrange.
    /// </summary>
    float fontSize;

    public static CompleteParagraphBySentences Build(Builder inParent)
    {
        var template = inParent.Template<CompleteParagraphBySentences>();
        var area = template.Area.Inside();
        template.paragraph = PieceFlow.Build(area, "Paragraph");
        template.targetImage = PictureFrame.Build(area);
        template.targetImage.Size(PictureWidth, PictureHeight);
        // Above the paragraph, so that words come out of it in front of the text.
        template.options = PieceTray.Build(area);
        template.audioBtn = area.Voice("Question voice");
        template.audioAnimations = template.audioBtn.Get<AudioAnimation>();
        var settings = template.templatesSettings = SelectableTemplatesSettings.Build(template.Inside());
        settings.fontSizeSlider = settings.AddSlider("SettingFontSize", 0, 100);
        settings.spacingSlider = settings.AddSlider("SettingSpacing", 0, 100);
        settings.verticalSlider = settings.AddSlider("SettingVerticalSpacing", 0, 100);
        settings.isActiveToggle = settings.AddToggle("SettingMoved");
        settings.verticalPaddingSlider = settings.AddSlider("SettingVerticalPadding", -200, 300);
        // Only this handler uses the value it is given. The others ignore theirs and read
        // settingsData again.
        settings.OnChangeFontSize += template.UpdateBlocksFontSize;
        settings.OnChangeSpacing += _ => template.UpdateBlocksSpacing();
        settings.OnChangeVerticalSpacing += _ => template.UpdateBlocksSpacing();
        settings.OnChangeVerticalPadding += _ => template.UpdateBlocksVerticalPadding();
        settings.OnChangeIsActive += _ => template.UpdateBlocksVerticalPadding();
        return template;
    }

    public override void GenerateCompleted()
    {
        // Assigned before the calls below, because the padding and spacing methods take their
        // values from templatesSettings, not from a parameter.
        var settings = templatesSettings.settingsData = ReadSettings(NewDefault);
        UpdateBlocksVerticalPadding();
        SetFontSize(settings.fontSize);
        options.Shuffle();
        Arrange();
        templatesSettings.Object.Active = IsEditor;
        if (IsEditor) templatesSettings.Initialise(Question, settings);
    }

    /// <summary>Picture at the end, text at the start, the tray below them.</summary>
    void Arrange()
    {
        var isRightToLeft = Direction == LayoutType.RTL;
        options.Turn(isRightToLeft);
        // The tray is fitted before its height is read for the paragraph's lower margin.
        options.Fit();
        targetImage.At(isRightToLeft ? Anchor.UpperLeft : Anchor.UpperRight);
        // Decides whether the voice button is active, and the start margin below depends on that.
        PlaceVoice(isRightToLeft);
        // With both shown, the text keeps 96 free at its start and 340 + 3 * 16 = 388 at its end.
        // What is hidden takes no room. Right-to-left text swaps the two sides.
        var (start, end) = (audioBtn.Object.Active ? 96 : 0, targetImage.Object.Active ? PictureWidth + 3 * Gap : 0);
        paragraph.Fill(isRightToLeft ? end : start, 0, isRightToLeft ? start : end, options.Object.Active ? options.Rect.Height + Gap : 0);
        paragraph.Turn(isRightToLeft);
        // Gaps grow with their words: the text must fit then, too.
        for (var i = 0; i < slots.Count; i++) slots[i].Resize(System.Numerics.Vector2.Max(slots[i].defaultSlotSize, fieldWords[i].Rect.Size));
        // Comes after the gaps have their new sizes, so that the text is spread and fitted with
        // those.
        UpdateBlocksSpacing();
        foreach (var slot in slots) slot.UpdateSize();
        paragraph.UpdateLayout();
    }

    // Words speak for themselves: the button is for a clip that is none of theirs.
    void PlaceVoice(bool inRightToLeft)
    {
        audioId = WordGaps.GetAudioID(Question.GetFieldByType(QuizFieldsType.WordsGenerator)?.audioData);
        audioBtn.Object.Active = audioId > 0 && !Words.Any(word => word.audioId == audioId);
        // Arrange comes here again at each change of font size. Without this, handlers would pile
        // up and one click would start the clip several times.
        audioBtn.ClearClicks();
        audioBtn.OnClick += () => PlayAudio(audioId);
        audioBtn.TurnVoice(inRightToLeft);
        audioBtn.At(inRightToLeft ? Anchor.UpperRight : Anchor.UpperLeft, inRightToLeft ? 12 : -12);
    }

    // Words are set a little smaller than the record says.
    void SetFontSize(float inSize)
    {
        // A stored 51 gives 48, and a stored 20 is raised to 26. Stored values above 73 give 65.
        fontSize = inSize - 3 > LargestFont ? 65 : MathF.Max(inSize - 3, SmallestFont);
        foreach (var word in Words) word.UpdateFontSize(fontSize);
        foreach (var word in staticWords) word.UpdateFontSize(fontSize);
    }

    /// <summary>
    /// A new font size changes the words, and Arrange sizes the gaps by their words, so a new font
    /// alone isn't enough.
    /// </summary>
    void UpdateBlocksFontSize(float newSize)
    {
        SetFontSize(newSize);
        Arrange();
    }

    void UpdateBlocksSpacing()
    {
        paragraph.Spread(templatesSettings.settingsData.spacing, templatesSettings.settingsData.verticalSpacing);
        // The factor that would bring the current font down to SmallestFont: about 0.54 for a font
        // of 48, and 1 for a font that is already 26.
        paragraph.Fit(SmallestFont / fontSize);
    }

    void UpdateBlocksVerticalPadding()
    {
        var settings = templatesSettings.settingsData;
        // The stored padding counts only while the toggle is on. Switching it off gives 0 but
        // keeps the slider's value.
        paragraph.pieces.padding = new(0, settings.isActive ? settings.verticalPadding : 0);
        paragraph.UpdateLayout();
    }
}

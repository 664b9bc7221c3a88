/*
 * Lets pupils put a sentence together on lined paper, with a picture beside it if the question has
 * one. GenerateCompleted shuffles the tray and calls Arrange, which the three layout settings also
 * call, so a changed setting moves things without a new shuffle. The words themselves and their
 * font size are handled by the base class.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils build a sentence from its words, mostly about a picture.</summary>
public sealed class InstallPhraseTemplate : PhraseTemplate
{
    const float Gap = 32, WidestPicture = 372;

    readonly LayoutSettings<SelectableSettingsData> layout;

    public PictureFrame targetImage = null!;

    public InstallPhraseTemplate() => layout = new LayoutSettings<SelectableSettingsData>(SelectableSettingsData.Default)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingSpacing", 0, 100, static (ref v) => ref v.spacing, Arrange)
        .Slider("SettingVerticalSpacing", 0, 100, static (ref v) => ref v.verticalSpacing, Arrange);

    public override LayoutSettings Layout => layout;

    public static InstallPhraseTemplate Build(Builder inParent)
    {
        var template = inParent.Template<InstallPhraseTemplate>();
        var area = template.Area.Inside();
        template.targetImage = PictureFrame.Build(area);
        template.phraseLayout = PhraseRow.Build(area);
        template.phraseLayout.Paper = new(0xFFFAF6EC);
        template.phraseLayout.Lines = Look.Line;
        template.phraseLayout.OnAttach += template.CloseTank;
        template.tankLayout = PieceTray.Build(area);
        return template;
    }

    public override void GenerateCompleted()
    {
        tankLayout.Shuffle();
        Arrange();
    }

    /// <summary>Places the picture at the end of the lines, the sentence beside it and the tray below.</summary>
    void Arrange()
    {
        var (reading, values) = (Reading.Chapter, layout.Values);
        SetFontSize(values.fontSize - 3);
        tankLayout.Turn(reading);
        // The tray is fitted first, because its height decides how much room the picture and the
        // sentence get.
        tankLayout.Fit();
        var below = tankLayout.Rect.Height + Gap;
        // Without a picture field the icon is 0. The picture may be 372 wide at most and no higher
        // than the room above the tray.
        var hasPicture = targetImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0, new Vector2(WidestPicture, Area.Rect.Height - below));
        targetImage.At(reading, Anchor.UpperRight);
        // A picture 372 wide keeps 372 + 32 = 404 free at the end of the lines. Without one, the
        // sentence uses the full width.
        phraseLayout.Fill(reading, 0, 0, hasPicture ? targetImage.Rect.Width + Gap : 0, below);
        // Comes last, since the words are fitted into the area that the row has just been given.
        FitPhrase(values.spacing, values.verticalSpacing);
    }
}

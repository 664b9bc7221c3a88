/*
 * Puts the text of each usable field into a column and its picture into a tray beside it. Both
 * pieces are initialised from the same field, and Belongs later compares the ids of their fields
 * to judge a placement. Arrange derives the text height, the picture size and the tray's rows from
 * one scale, so they change together. It runs once after building and again whenever a slider
 * moves.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils drag pictures from a tray to the texts to which they belong.</summary>
public sealed class ConnectImageToTextTemplate : PlaceTemplate<ImageConnectBlock, ConnectBlock>
{
    /// <summary>How an author arranged the question.</summary>
    public struct Settings
    {
        /// <summary>In percent.</summary>
        public float blockScale;
        public float fontSize, holderSpacing, verticalSpacing;

        public static Settings Default => new() { blockScale = 85, fontSize = 50, holderSpacing = 50, verticalSpacing = 10 };
    }

    const float TextWidth = 817, TrayWidth = 604;
    // Sizes at a scale of 1.
    const float TextHeight = 170, PictureSide = 247;
    const float Closest = 12, LeastText = 54, BetweenTexts = 14, BetweenPictures = 20;

    readonly LayoutSettings<Settings> layout;

    public CustomGridLayout textBlocksContainer = null!;

    public ConnectImageToTextTemplate() => layout = new LayoutSettings<Settings>(Settings.Default)
        .Slider("SettingPieceSize", 50, 150, static (ref v) => ref v.blockScale, Arrange, " %")
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange)
        .Slider("SettingBetweenPieces", 0, 200, static (ref v) => ref v.holderSpacing, Arrange)
        .Slider("SettingVerticalSpacing", 0, 200, static (ref v) => ref v.verticalSpacing, Arrange);

    public override LayoutSettings Layout => layout;

    public static ConnectImageToTextTemplate Build(Builder inParent)
    {
        var template = inParent.Template<ConnectImageToTextTemplate>();
        var area = template.Area.Inside();
        template.textBlocksContainer = area.Add<CustomGridLayout>("Texts");
        template.options = PieceTray.Build(area);
        template.options.isBeside = true;
        return template;
    }

    /// <summary>
    /// A pair needs both a text and a picture id above 0. Missing counts with the same filter that
    /// Build uses, so an accepted question yields at least two pairs.
    /// </summary>
    static IEnumerable<QuizFieldModel> PairsOf(QuestionModel inQuestion) => inQuestion.Fields.Where(static field => field.SaysA && ImageConnectBlock.PictureOf(field) > 0);

    public static string? Missing(QuestionModel inQuestion) => PairsOf(inQuestion).Count() < 2 ? "Make at least two pairs, each of a picture and a text." : null;

    protected override void Build()
    {
        foreach (var field in PairsOf(Question))
        {
            var text = Take<ConnectBlock>(BlockName.ConnectBlock, textBlocksContainer);
            text.Initialize(field, Direction, slots);
            AddVoice(field.textAVocal, text.audioAnimations);
            Add(text);
            var picture = Take<ImageConnectBlock>(BlockName.ImageConnectBlock, options.Options);
            picture.Initialize(field);
            Add(picture);
        }
    }

    public override void GenerateCompleted()
    {
        Arrange();
        options.Shuffle();
    }

    void Arrange()
    {
        var (reading, room, values) = (Reading.Chapter, Area.Rect.Size, layout.Values);
        // From percent to a factor: 85 gives 0.85. Stored values outside the slider's range are
        // limited too.
        var scale = Math.Clamp(values.blockScale, 50, 150) / 100;
        var side = PictureSide * scale;
        // Shares the height among n texts with n - 1 distances of 12 between them. In a room 800
        // high, 8 texts get 812 / 8 - 12 = 89.5 each; 5 texts would get 150.4, but a scale of 0.85
        // stops them at 144.5. The scale is at least 0.5, so the upper limit is at least 85 and
        // stays above LeastText, as Clamp requires.
        var height = Math.Clamp((room.Y + Closest) / slots.Count - Closest, LeastText, TextHeight * scale);
        foreach (var text in slots)
        {
            // The slider runs from 0 to 100, but texts stay between 26 and 70.
            text.targetText.SetFontSize(Math.Clamp(values.fontSize, 26, 70));
            text.Resize(height, side);
        }
        textBlocksContainer.Size(TextWidth, room.Y).At(reading, Anchor.Left);
        // The stored distance is added to a fixed one: the default 10 gives 24.
        textBlocksContainer.Fit(new Vector2(TextWidth, room.Y), inWidest: TextWidth, inApart: new Vector2(0, values.verticalSpacing + BetweenTexts));
        foreach (var picture in pieces) picture.Resize(new Vector2(side));
        // The texts stand at the left and the tray at the right of the reading direction, so both
        // change sides together.
        options.Edge(reading.Of(Anchor.Right), TrayWidth);
        options.Turn(reading);
        // Rows are as high as the scaled pictures. This and the spacing are set before Fit, which
        // lays the tray out.
        options.RowHeight = side;
        options.Spread(values.holderSpacing, values.verticalSpacing + BetweenPictures);
        options.Fit();
    }

    /// <summary>
    /// Both models come from Initialize in Build, so they are set before a pupil can drop anything.
    /// The id is that of the shared field, so a picture fits only the text of its own pair.
    /// </summary>
    protected override bool Belongs(ImageConnectBlock inPiece, ConnectBlock inSlot) => inPiece.Model!.id == inSlot.Model!.id;
}

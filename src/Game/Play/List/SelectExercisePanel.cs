using System.Globalization;
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Play.List;

/// <summary>All exercises of the chapter, beside what was reached in it.</summary>
public sealed partial class SelectExercisePanel : AppPanel, IReadsWithChapter
{
    const float Gap = 24, TileWidth = 222, TileHeight = 216, AloneScale = 2;
    /// <summary>What is seen of the list without scrolling.</summary>
    const float ListHeight = 728;
    const float CardWidth = 1304, CardMargin = 48, Edge = 49;

    Box card = null!;
    int tiles;

    public CustomGridLayout exerciseList = null!;
    public ScrollView scroll = null!;
    public Progress chapterProgress = null!;
    public ResultsViewer resultsViewer = null!;
    public Text chapterTitle = null!, subjectTitle = null!, progressPercentage = null!, emptyChapterText = null!;
    public TumboFigure tumbo = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        var models = Application.GetPlayerModel()!;
        resultsViewer.selectedChapter = models.selectedChapter;
        tumbo.LookLikePet();
        if (models.selectedChapter?.ChapterCategory == ChapterCategories.Exam) tumbo.Wear(ClothesSlot.Hat, "graduation-cap");
        // The subject is named in the language of the program, which may be another than the chapter's.
        subjectTitle.Value = string.Join(ArabicText.HasArabic(models.selectedSubject?.title) ? "، " : ", ",
            new[] { models.selectedSubject?.title, LowerFirst(models.selectedChapterGroup?.name) }.Where(static part => !string.IsNullOrEmpty(part)));
    }

    // The group follows the subject in one line.
    static string? LowerFirst(string? inText) => string.IsNullOrEmpty(inText) ? inText : char.ToLower(inText[0], CultureInfo.InvariantCulture) + inText[1..];

    public void AddChild(ExerciseButton inTile)
    {
        inTile.Object.SetParent(exerciseList.Object);
        inTile.Rect.Scale = System.Numerics.Vector2.One;
    }

    public void UpdateVisuals(float inProgress, string inTitle, bool isEmpty)
    {
        chapterTitle.Value = inTitle;
        UpdateProgress(inProgress, isEmpty);
    }

    public void UpdateProgress(float inProgress, bool isEmpty)
    {
        progressPercentage.Value = $"{Percent.Of(inProgress)}%";
        emptyChapterText.Object.Active = isEmpty;
        Host.Tweens.Kill(chapterProgress);
        if (isEmpty || !IsOpen) chapterProgress.Value = inProgress;
        else Host.Tweens.To(chapterProgress, () => chapterProgress.Value, value => chapterProgress.Value = value, inProgress, 0.6f);
    }

    float ListWidth => card.Rect.Width - 2 * Edge;

    public void UpdateGeneralLayout(int inTiles)
    {
        tiles = inTiles;
        if (inTiles == 1)
        {
            // Such as a story: it lies there like a book on a table.
            scroll.Content.Object.Get<CanvasGroup>()!.Height(ListHeight);
            exerciseList.Rect.Scale = new(AloneScale);
            exerciseList.Size(TileWidth, TileHeight).At(Anchor.Center);
            exerciseList.UpdateLayout();
            return;
        }
        var columns = (int)((ListWidth + Gap) / (TileWidth + Gap));
        // Few exercises fill the card with larger tiles.
        while (columns > 3 && ScaleFor(columns - 1, inTiles) > MathF.Max(1.2f, ScaleFor(columns, inTiles))) columns--;
        var scale = MathF.Max(1, ScaleFor(columns, inTiles));
        // Room for the frame of the exercise being played.
        var height = Rows(columns, inTiles) * (TileHeight + Gap);
        scroll.Content.Object.Get<CanvasGroup>()!.Height(height * scale);
        exerciseList.Rect.Scale = new(scale);
        exerciseList.Size(Width(columns), height - Gap).Pivot(0.5f, 1).At(Reading.Chapter, Anchor.Top, (Width(columns) * scale - ListWidth) / 2, -Gap / 2 * scale);
        exerciseList.UpdateLayout();
        scroll.VerticalPosition = 1;
    }

    static int Rows(int inColumns, int inTiles) => (inTiles + inColumns - 1) / inColumns;
    static float Width(int inColumns) => inColumns * (TileWidth + Gap) - Gap;
    float ScaleFor(int inColumns, int inTiles) => MathF.Min(ListWidth / Width(inColumns), ListHeight / (Rows(inColumns, inTiles) * (TileHeight + Gap)));

    public void SetVisual() => resultsViewer.UpdateChapterResult();

    /// <summary>In a chapter that is one story or one exam, the list has the screen for itself.</summary>
    public void DisableResult()
    {
        resultsViewer.Object.Active = tumbo.Object.Active = false;
        var wider = 1920 - 2 * CardMargin - CardWidth;
        card.Width(CardWidth + wider);
        chapterProgress.Width(chapterProgress.Rect.Width + wider);
        UpdateGeneralLayout(tiles);
    }
}

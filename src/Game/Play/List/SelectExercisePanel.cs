using System.Globalization;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play.List;

/// <summary>Shows all exercises of the chapter, and beside them what the pupil has reached.</summary>
public sealed partial class SelectExercisePanel : AppPanel, IReadsWithChapter
{
    const float Gap = 24, TileWidth = 222, TileHeight = 216, SmallestScale = 0.75f, LargestScale = 2;
    const float ListTop = 108, ListBottom = 24, MoreHeight = 168;
    const float CardWidth = 1304, CardMargin = 48, Edge = 49;

    Box card = null!;
    /// <summary>The way on from a finished chapter. It takes its height from the list.</summary>
    Button moreChapters = null!;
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
        // The subject's title is in the program's language, which may differ from the chapter's. So the title itself decides which comma is used.
        subjectTitle.Value = string.Join(ArabicText.HasArabic(models.selectedSubject?.title) ? "، " : ", ",
            new[] { models.selectedSubject?.title, LowerFirst(models.selectedChapterGroup?.name) }.Where(static part => !string.IsNullOrEmpty(part)));
    }

    // The name of the group follows the subject's title in the same line, so it begins with a small letter.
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
        ShowWayOn(isEmpty || inProgress >= 1);
        emptyChapterText.Object.Active = isEmpty;
        Host.Tweens.Kill(chapterProgress);
        if (isEmpty || !IsOpen) chapterProgress.Value = inProgress;
        else chapterProgress.GoTo(inProgress, 0.6f);
    }

    void ShowWayOn(bool inIsOver)
    {
        if (moreChapters.Object.Active == inIsOver) return;
        moreChapters.Object.Active = inIsOver;
        scroll.Rect.SetBottom(inIsOver ? ListBottom + MoreHeight : ListBottom);
        UpdateGeneralLayout(tiles);
    }

    /// <summary>The height of the list that is visible without scrolling.</summary>
    float ListHeight => card.Rect.Height - ListTop - ListBottom - (moreChapters.Object.Active ? MoreHeight : 0);
    float ListWidth => card.Rect.Width - 2 * Edge;

    public void UpdateGeneralLayout(int inTiles)
    {
        tiles = inTiles;
        var columns = Math.Clamp(inTiles, 1, (int)((ListWidth + Gap) / (TileWidth + Gap)));
        // If there are few exercises, fewer columns allow larger tiles, which fill the card better, or rows of equal length.
        while (columns > 1 && ScaleFor(columns - 1, inTiles) >= MathF.Max(1.15f, ScaleFor(columns, inTiles))) columns--;
        // Tiles that would have to shrink further keep their size, and the list scrolls.
        var scale = ScaleFor(columns, inTiles) is >= SmallestScale and var fitting ? MathF.Min(fitting, LargestScale) : 1;
        // The height includes one more gap, as room for the frame around the current exercise.
        var height = Rows(columns, inTiles) * (TileHeight + Gap);
        scroll.Content.Object.Get<CanvasGroup>()!.Height(MathF.Max(ListHeight, height * scale));
        exerciseList.Rect.Scale = new(scale);
        exerciseList.Size(Width(columns), height - Gap).At(Anchor.Center);
        exerciseList.UpdateLayout();
        scroll.VerticalPosition = 1;
    }

    static int Rows(int inColumns, int inTiles) => (inTiles + inColumns - 1) / inColumns;
    static float Width(int inColumns) => inColumns * (TileWidth + Gap) - Gap;
    float ScaleFor(int inColumns, int inTiles) => MathF.Min(ListWidth / Width(inColumns), ListHeight / (Rows(inColumns, inTiles) * (TileHeight + Gap)));

    public void SetVisual() => resultsViewer.UpdateChapterResult();

    /// <summary>Hides the results and widens the list. Used for a chapter that is a story or an exam paper.</summary>
    public void DisableResult()
    {
        resultsViewer.Object.Active = tumbo.Object.Active = false;
        var wider = 1920 - 2 * CardMargin - CardWidth;
        card.Width(CardWidth + wider);
        chapterProgress.Width(chapterProgress.Rect.Width + wider);
        UpdateGeneralLayout(tiles);
    }
}

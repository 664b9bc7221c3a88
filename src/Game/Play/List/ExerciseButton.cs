/*
 * Draws one exercise as a tile that can later serve another. Build makes the parts once; BindData
 * stores the exercise and calls UpdateVisuals, which shows or hides the parts by the exercise's
 * type and state. SelectExerciseSystem calls UpdateVisuals again when it refreshes the list. A
 * press passes the tile itself to OnSelectExercise, and Release cuts its ties to the exercise and
 * the listeners.
 */
using System.Globalization;
using Norvel.App;
using Norvel.Exercises;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.List;

/// <summary>The tile of an exercise in the chapter's list. It shows the number and the stars, or a picture of its type.</summary>
public sealed class ExerciseButton : SceneBehaviour
{
    const float FaceHeight = 208, PlateSize = 132;

    /// <summary>
    /// Also used by ExerciseBanner. Index is left out because such exercises show a number, so look
    /// up a type only after ruling out Index. A further type needs an entry here, or the lookup
    /// throws.
    /// </summary>
    internal static readonly Dictionary<ExerciseButtonType, string> pictures = new()
    {
        [ExerciseButtonType.Image] = "framed-picture",
        [ExerciseButtonType.Text] = "open-book",
        [ExerciseButtonType.Story] = "scroll",
        [ExerciseButtonType.Exam] = "memo",
    };

    public event Action<ExerciseButton>? OnSelectExercise;

    public Button mainButton = null!;
    public Text displayedIndex = null!, displayedStoryText = null!;
    public Image displayIcon = null!;
    public Box plate = null!, selectionOutline = null!;
    public StarRow stars = null!;

    public ExerciseModel? Model { get; private set; }

    public static ExerciseButton Build(Builder inInside)
    {
        // 222 by 216 must match TileWidth and TileHeight in SelectExercisePanel, which works out
        // columns and scale from them.
        var button = inInside.Push(nameof(ExerciseButton), "", Look.White, new ButtonSize(FaceHeight + 8, 40, 9, 76)).Size(222, FaceHeight + 8);
        var tile = button.Object.Add(new ExerciseButton { mainButton = button });
        button.OnClick += tile.OnClickExerciseButton;
        var content = button.Dress().Content.Inside();
        tile.displayedIndex = button.Dress().Label!;
        tile.stars = StarRow.Build(content, 46, 54, Look.UnlitStar).At(Anchor.Bottom, 0, 36);
        tile.plate = content.Box("Plate", Look.Paper, PlateSize / 2).Size(PlateSize, PlateSize).Untouchable();
        tile.displayedStoryText = content.Text("Story", "", 30, 700, Look.Ink).Edge(Anchor.Bottom, 76, 14, 14, 10);
        tile.displayedStoryText.Overflow = TextOverflow.Shrink;
        tile.displayIcon = tile.plate.Inside().Image("Picture").Size(80, 80).Untouchable();
        // Reaches 9 beyond the tile on each side, so that the border of 9 lies around the face and
        // not on it.
        tile.selectionOutline = button.Inside().Box("Now", SKColors.Transparent, 49).Fill(-9, -9, -9, -9).Untouchable().Hidden();
        tile.selectionOutline.Border = 9;
        tile.selectionOutline.BorderColor = Look.Sun;
        return tile;
    }

    public void OnClickExerciseButton() => OnSelectExercise?.Invoke(this);

    /// <param name="inPlace">The position in the list, starting at 1.</param>
    public void BindData(ExerciseModel inExercise, int inPlace)
    {
        Model = inExercise;
        mainButton.Object.Name = $"Exercise{inPlace}";
        UpdateVisuals();
    }

    /// <summary>
    /// Sets the visible parts for both cases, shown and hidden, so that a tile from the pool shows
    /// nothing of its earlier exercise. Without a model it changes nothing.
    /// </summary>
    public void UpdateVisuals()
    {
        if (Model is not { } exercise) return;
        var subject = PlayLanguage.Subject;
        var isDone = exercise.IsDone;
        mainButton.Dress().Colours = isDone ? new ButtonLook(subject.Face, subject.Lip, Look.Paper) : Look.White;
        var face = mainButton.Get<Box>()!;
        face.Border = isDone ? 0 : 4;
        face.BorderColor = Look.Line;
        var isNumbered = exercise.buttonType == ExerciseButtonType.Index;
        var hasStars = isNumbered && !TemplatesSystem.IsOnlyRead(exercise);
        displayedIndex.Object.Active = isNumbered;
        // Leaves the lowest 60 to the stars; without them the number has the whole face.
        displayedIndex.Fill(0, 0, 0, hasStars ? 60 : 0);
        stars.Object.Active = hasStars;
        plate.Object.Active = !isNumbered;
        // Only a story shows its title, because pupils know it by that.
        var isStory = exercise.buttonType == ExerciseButtonType.Story;
        displayedStoryText.Object.Active = isStory;
        // A story must have at least one question, because its title is the text of the first.
        if (isStory) displayedStoryText.Value = exercise.questions[0].mainQuestion;
        displayedStoryText.Color = isDone ? Look.Paper : Look.Ink;
        // A story's title takes a strip of 76 at the bottom. So the plate shrinks from 132 to
        // 105.6 and moves up by half the strip, 38.
        plate.Rect.Scale = new(isStory ? 0.8f : 1);
        plate.At(Anchor.Center, 0, isStory ? 38 : 0);
        if (isNumbered)
        {
            displayedIndex.Value = exercise.displayIndex.ToString(CultureInfo.InvariantCulture);
            stars.Unlit = isDone ? Look.Mix(subject.Face, SKColors.White, 0.35f) : Look.UnlitStar;
            // A score can exist before the exercise is done, since BuildTiles creates one. Its
            // stars stay unlit until then.
            stars.LightStars(isDone ? exercise.score?.stars ?? 0 : 0);
            return;
        }
        plate.Color = isDone ? Look.Mix(subject.Pale, SKColors.White, 0.4f) : subject.Pale;
        displayIcon.Picture = Host.Pictures.Get(pictures[exercise.buttonType]);
    }

    /// <summary>Shows or hides the frame that marks the current exercise, which the Enter key opens.</summary>
    public void SetOutline(bool inState) => selectionOutline.Object.Active = mainButton.TakesEnter = inState;

    /// <summary>Must be called before the tile returns to the pool.</summary>
    public void Release()
    {
        // BuildTiles adds a listener at each spawn. If the old one stayed, one press would select
        // twice.
        OnSelectExercise = null;
        Model = null;
    }

    public override void ReleaseReferences() => Release();
}

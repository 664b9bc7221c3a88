using System.Numerics;
using Norvel.App;
using Norvel.Exercises.Settings;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Exercises.Stage;

/// <summary>
/// Shows one or more pictures with the objects on them, scaled down together until they fit. Positions and sizes are given in stored units,
/// in which a picture has the height that its author chose. The origin is in the middle, and y points up. Frames, texts and marks are not scaled.
/// </summary>
public sealed class PictureStage : SceneBehaviour, IPointerClick
{
    /// <summary>The height of a picture whose author chose none.</summary>
    const float UsualHeight = 500;
    const float Corner = 28, Smallest = 0.2f, GlideSeconds = 0.3f, NewApart = 20;
    const int InRow = 3;

    // All objects are placed relative to the middle of the ground, which is the origin of the stored positions.
    CanvasGroup ground = null!, things = null!, names = null!;
    Image picture = null!;
    LayoutSettings? settings;
    Vector2 pictureSize, pictureCenter;

    /// <summary>Raised by a press on the picture where no object lies, with the position in stored units.</summary>
    public event Action<Vector2>? OnMissed;

    /// <summary>Raised when everything has its position and size on the card.</summary>
    public event Action? OnFitted;

    /// <summary>The factor from stored units to those of the card; at most 1.</summary>
    public float Scale { get; private set; } = 1;
    /// <summary>The size of the area that the picture and its objects take, in the middle of the stage.</summary>
    public Vector2 Used { get; private set; }
    /// <summary>
    /// The container for new pieces. <see cref="Put(Component, QuizFieldModel, Vector2, LayoutSettings?, Vector2)"/> then gives them their
    /// positions.
    /// </summary>
    public Component Things => things;
    internal CanvasGroup Names => names;
    /// <summary>The y position of the stage's lower edge, measured from the middle of the ground.</summary>
    internal float Floor => Rect.Min.Y - ground.Rect.AnchoredPosition.Y;

    /// <summary>Returns the screen position for a stored position.</summary>
    public Vector2 ToScreen(Vector2 inPlace) => things.Rect.ToWorld(inPlace * Scale);

    static bool IsForAuthors => Application.Section == AppSection.Editor;

    /// <param name="inSettings">The settings of the question. Together with them, authors see those of the piece that they choose on the
    /// stage.</param>
    public static PictureStage Build(Builder inInside, LayoutSettings? inSettings)
    {
        var stage = inInside.Group("Stage").Fill().Object.Add<PictureStage>();
        stage.ground = Middle(stage, "Ground");
        stage.picture = stage.ground.Inside().Image("Picture");
        stage.picture.Corner = Corner;
        stage.things = Middle(stage.ground, "Things");
        stage.names = Middle(stage.ground, "Names");
        stage.settings = inSettings;
        if (inSettings != null) inSettings.OnPieceChanged += stage.ShowChosen;
        return stage;
    }

    static CanvasGroup Middle(Component inParent, string inName) => inParent.Inside().Group(inName).Size(0, 0);

    /// <returns>Whether the picture exists.</returns>
    public bool Show(int inIconId)
    {
        picture.Picture = inIconId > 0 ? Application.GetChapterIcon(inIconId) : null;
        picture.Object.Active = picture.Picture.IsAlive();
        return picture.Object.Active;
    }

    /// <param name="inHeight">The height of the picture, or 0 if the record contains none. The width follows from the picture's proportions.</param>
    /// <param name="inCenter">The position of the picture. The objects on it don't move with it.</param>
    public void SizePicture(float inHeight, Vector2 inCenter = default)
    {
        pictureCenter = inCenter;
        var height = inHeight > 0 ? inHeight : UsualHeight;
        pictureSize = picture.Picture is { } shown ? new Vector2(shown.Width * height / shown.Height, height) : Vector2.Zero;
    }

    /// <summary>Puts a piece at the position that its field stores. When authors drag it elsewhere, the new position is stored at once.</summary>
    /// <param name="inSettings">The settings of the piece. Authors open them by its name.</param>
    /// <param name="inDefault">The position for fields that were never placed, which store (0, 0).</param>
    public StagePlace Put(Component inThing, QuizFieldModel inField, Vector2 inSize, LayoutSettings? inSettings = null, Vector2 inDefault = default) =>
        Put(inThing, inField.Position == Vector2.Zero ? inDefault : inField.Position, inSize, inField.textA, inSettings, place =>
        {
            inField.Place(place);
            Records.Save(inField);
        });

    /// <param name="inName">The name that authors see. Pupils don't see it.</param>
    /// <param name="inMoved">Called with the position to store, when an author has dragged the object, or opens its settings before it was ever placed.</param>
    public StagePlace Put(Component inThing, Vector2 inCenter, Vector2 inSize, string inName, LayoutSettings? inSettings, Action<Vector2> inMoved)
    {
        var place = inThing.Get<StagePlace>() ?? inThing.Object.Add<StagePlace>();
        place.Begin(this, inCenter, inSize);
        place.IsNew = inCenter == Vector2.Zero && inThing is BlockBase { Model: { additionalData: "" or null } };
        if (IsForAuthors) place.OpenToAuthors(inName, inSettings, inMoved);
        return place;
    }

    IEnumerable<StagePlace> Places => things.Object.Children.Where(static thing => thing.Active).Select(static thing => thing.Get<StagePlace>()).OfType<StagePlace>();

    /// <summary>Arranges a picture and the areas on it, with the height and position that the author chose.</summary>
    public void Arrange(SelectableSettingsData inLayout)
    {
        // Smaller areas are drawn above larger ones, so that each can be tapped and its mark is visible.
        foreach (var place in Places.OrderByDescending(static place => place.Size.X * place.Size.Y).ToList()) place.Object.SiblingIndex = things.Object.Children.Count - 1;
        SizePicture(inLayout.imageHeight, new(0, inLayout.verticalPadding));
        Fit();
    }

    /// <summary>Places and scales everything so that it fits. Call this when all objects exist, and whenever a size has changed.</summary>
    public void Fit()
    {
        var room = Rect.Size;
        Scale = 1;
        SpreadNew();
        var (min, max) = Extent();
        // Some objects have a smallest size, so everything else must shrink further.
        for (var i = 0; i < 12 && Scale > Smallest; i++)
        {
            var part = MathF.Min(room.X / MathF.Max(1, max.X - min.X), room.Y / MathF.Max(1, max.Y - min.Y));
            if (part >= 0.999f) break;
            Scale = MathF.Max(Smallest, Scale * part);
            (min, max) = Extent();
        }
        Host.Tweens.Kill(ground.Rect);
        ground.Rect.Scale = Vector2.One;
        ground.Rect.AnchoredPosition = -(min + max) / 2;
        Used = max - min;
        picture.Size(pictureSize.X * Scale, pictureSize.Y * Scale);
        picture.Rect.AnchoredPosition = pictureCenter * Scale;
        foreach (var place in Places) place.Arrange();
        OnFitted?.Invoke();
    }

    /// <summary>
    /// Arranges objects in rows of three if no author has moved, resized or rotated them. Each object has its own position in the rows, so placing one moves
    /// no other. Objects that belong to a picture are arranged under its lower edge. A single object stays in the middle.
    /// </summary>
    void SpreadNew()
    {
        var places = Places.Where(static place => place.Size != Vector2.Zero).OrderBy(static place => place.Field?.index).ToList();
        if (places.Count == 1) return;
        // Pictures come first, because other objects are placed relative to them.
        foreach (var group in places.GroupBy(place => places.Find(other => place.Field is { isChild: true } field && other.Field?.id == field.parentId))
            .OrderBy(static group => group.Key != null).ToList())
        {
            var rows = (group.Count() - 1) / InRow;
            foreach (var (number, place) in group.Index().Where(static entry => entry.Item.IsNew))
            {
                var step = place.Size + new Vector2(NewApart);
                place.Center = group.Key is { } owner ? owner.Center - new Vector2(0, (owner.Size.Y - place.Size.Y) / 2 + (number + 1) * step.Y)
                    : step * new Vector2((number % InRow - 1) * Reading.Chapter.Way, rows / 2f - number / InRow);
            }
        }
    }

    (Vector2 min, Vector2 max) Extent()
    {
        var isEmpty = !picture.Object.Active;
        var (min, max) = ((pictureCenter - pictureSize / 2) * Scale, (pictureCenter + pictureSize / 2) * Scale);
        foreach (var place in Places)
        {
            var (center, half) = (place.Center * Scale, place.Reach / 2);
            (min, max) = isEmpty ? (center - half, center + half) : (Vector2.Min(min, center - half), Vector2.Max(max, center + half));
            isEmpty = false;
        }
        return (min, max);
    }

    /// <summary>Fits the stage again after an author has dropped an object, with a smooth transition.</summary>
    internal void FitGently()
    {
        var (scale, place) = (Scale, ground.Rect.AnchoredPosition);
        Fit();
        var goal = ground.Rect.AnchoredPosition;
        if (scale == Scale && place == goal) return;
        ground.Rect.AnchoredPosition = place;
        ground.Rect.Scale = new Vector2(scale / Scale);
        ground.Rect.MoveTo(goal, GlideSeconds).Ease(EaseType.QuadEaseInOut);
        ground.Rect.ScaleTo(1, GlideSeconds).Ease(EaseType.QuadEaseInOut);
    }

    /// <summary>Shows the settings of a piece beside the question, or hides them if they are already shown.</summary>
    internal void Choose(LayoutSettings? inPiece) => settings?.Choose(settings.Piece == inPiece ? null : inPiece);
    internal bool IsChosen(LayoutSettings? inPiece) => inPiece != null && settings?.Piece == inPiece;

    void ShowChosen()
    {
        foreach (var place in Places) place.ShowChosen();
    }

    public void OnPointerClick(PointerEvent inEvent)
    {
        if (inEvent.Button == PointerButton.Primary) OnMissed?.Invoke(things.Rect.ToLocal(inEvent.Position) / Scale);
    }

    public override void ReleaseReferences()
    {
        if (settings != null) settings.OnPieceChanged -= ShowChosen;
        OnMissed = null;
        OnFitted = null;
    }
}

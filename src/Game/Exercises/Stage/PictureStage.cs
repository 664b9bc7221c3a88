using System.Numerics;
using Norvel.App;
using Norvel.Exercises.Settings;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Exercises.Stage;

/// <summary>
/// A picture and all that lies on it, or several pictures, shrunk together until they fit. Places and sizes are given as they are stored:
/// from the middle, y up, for a picture of the height that its author saw. Frames, texts and marks keep their size.
/// </summary>
public sealed class PictureStage : SceneBehaviour, IPointerClick
{
    /// <summary>Of a picture for which its author chose none.</summary>
    const float UsualHeight = 500;
    const float Corner = 28, Smallest = 0.2f, GlideSeconds = 0.3f, NewApart = 20;
    const int InRow = 3;

    // Everything below counts from its middle, which is the middle of the stored places.
    CanvasGroup ground = null!, things = null!, names = null!;
    Image picture = null!;
    LayoutSettings? settings;
    Vector2 pictureSize, pictureCenter;

    /// <summary>A press on the picture beside all that lies on it, with its stored place.</summary>
    public event Action<Vector2>? OnMissed;

    /// <summary>All has its place and size on the card.</summary>
    public event Action? OnFitted;

    /// <summary>From stored units to those of the card; never above 1.</summary>
    public float Scale { get; private set; } = 1;
    /// <summary>The room that picture and things take, in its middle.</summary>
    public Vector2 Used { get; private set; }
    /// <summary>New pieces go into this, and then to their places: <see cref="Put(Component, QuizFieldModel, Vector2, LayoutSettings?, Vector2)"/>.</summary>
    public Component Things => things;
    internal CanvasGroup Names => names;
    /// <summary>The lower end of the room, for what lies on the ground.</summary>
    internal float Floor => Rect.Min.Y - ground.Rect.AnchoredPosition.Y;

    /// <summary>Where a stored place is seen.</summary>
    public Vector2 ToScreen(Vector2 inPlace) => things.Rect.ToWorld(inPlace * Scale);

    static bool IsForAuthors => Application.Section == AppSection.Editor;

    /// <param name="inSettings">Those of the question. Beside them authors find those of the piece that they choose here.</param>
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

    /// <returns>Whether there is such a picture.</returns>
    public bool Show(int inIconId)
    {
        picture.Picture = inIconId > 0 ? Application.GetChapterIcon(inIconId) : null;
        picture.Object.Active = picture.Picture.IsAlive();
        return picture.Object.Active;
    }

    /// <param name="inHeight">It is as wide as its shape asks. Records that don't say how high it is say 0.</param>
    /// <param name="inCenter">Moves the picture, not what lies on it.</param>
    public void SizePicture(float inHeight, Vector2 inCenter = default)
    {
        pictureCenter = inCenter;
        var height = inHeight > 0 ? inHeight : UsualHeight;
        pictureSize = picture.Picture is { } shown ? new Vector2(shown.Width * height / shown.Height, height) : Vector2.Zero;
    }

    /// <summary>Puts a piece where its field says. Authors may drag it elsewhere, which is stored at once.</summary>
    /// <param name="inSettings">Of the piece itself; authors find them under its name.</param>
    /// <param name="inDefault">For fields that were never placed: they say 0, 0.</param>
    public StagePlace Put(Component inThing, QuizFieldModel inField, Vector2 inSize, LayoutSettings? inSettings = null, Vector2 inDefault = default) =>
        Put(inThing, inField.Position == Vector2.Zero ? inDefault : inField.Position, inSize, inField.textA, inSettings, place =>
        {
            inField.Place(place);
            Records.Save(inField);
        });

    /// <param name="inName">Only authors read it.</param>
    /// <param name="inMoved">Hears in whole units where an author has dragged it.</param>
    public StagePlace Put(Component inThing, Vector2 inCenter, Vector2 inSize, string inName, LayoutSettings? inSettings, Action<Vector2> inMoved)
    {
        var place = inThing.Get<StagePlace>() ?? inThing.Object.Add<StagePlace>();
        place.Begin(this, inCenter, inSize);
        place.IsNew = inCenter == Vector2.Zero && inThing is BlockBase { Model: { additionalData: "" or null } };
        if (IsForAuthors) place.OpenToAuthors(inName, inSettings, inMoved);
        return place;
    }

    IEnumerable<StagePlace> Places => things.Object.Children.Where(static thing => thing.Active).Select(static thing => thing.Get<StagePlace>()).OfType<StagePlace>();

    /// <summary>Smaller things lie on larger ones: each can be tapped, and its mark is seen.</summary>
    public void SortBySize()
    {
        foreach (var place in Places.OrderByDescending(static place => place.Size.X * place.Size.Y).ToList()) place.Object.SiblingIndex = things.Object.Children.Count - 1;
    }

    /// <summary>Gives everything its place in the room there is. Call it when all is there, and when a size has changed.</summary>
    public void Fit()
    {
        var room = Rect.Size;
        Scale = 1;
        SpreadNew();
        var (min, max) = Extent();
        // Some things don't shrink below a certain size: the rest gives way for them.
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

    /// <summary>Things that nobody has placed or shaped lie three in a row, by their order among all: placing one moves no other. What belongs to a picture lies below it. A single one stays in the middle.</summary>
    void SpreadNew()
    {
        var places = Places.Where(static place => place.Size != Vector2.Zero).OrderBy(static place => place.Field?.index).ToList();
        if (places.Count == 1) return;
        // Pictures come first.
        foreach (var group in places.GroupBy(place => places.Find(other => place.Field is { isChild: true } field && other.Field?.id == field.parentId)).OrderBy(static group => group.Key != null).ToList())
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

    /// <summary>An author has dropped something: the rest makes room for it without a jump.</summary>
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

    /// <summary>Its settings are shown beside the question; chosen again, they go.</summary>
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

using System.Numerics;
using Norvel.Exercises.Settings;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>Two who talk, and between them the bubble of the first, who stands where reading begins.</summary>
public sealed class Dialogue : Component
{
    /// <summary>How many times wider the bubble, and the way from the middle to the two, are drawn than stored.</summary>
    const float Wider = 1.45f, Outward = 1.12f;
    const float PictureShape = 0.876f, Between = 47, Corner = 28, TipSide = 44;

    Speaker first = null!, second = null!;
    float from, to;
    Box dialog = null!, dialogArrow = null!;

    /// <summary>Holds what is said.</summary>
    public CanvasGroup imageHolder = null!;

    public static Dialogue Build(Builder inInside)
    {
        var talk = inInside.Group("Talk").Object.Add<Dialogue>();
        var inside = talk.Inside();
        talk.first = Speaker.Build(inside, "Speaker", new SKColor(0xFFCCEBF7));
        talk.second = Speaker.Build(inside, "Listener", new SKColor(0xFFFFE7C2));
        talk.imageHolder = inside.Group("Bubble");
        talk.dialogArrow = talk.imageHolder.Inside().Box("Tip", default, 6).Size(TipSide, TipSide).Turned(45).Untouchable();
        talk.dialog = talk.imageHolder.Inside().Box("Ground", default, Corner).Fill().Untouchable();
        return talk;
    }

    public void Show(QuizFieldModel? inPictures)
    {
        first.Show(inPictures?.iconA ?? 0);
        second.Show(inPictures?.iconB ?? 0);
    }

    /// <summary>The bubble takes what the two leave, up to its own width.</summary>
    /// <param name="inAside">How far authors moved it towards the end, as long as it lies over nobody.</param>
    public void Arrange(in SelectableSettingsData inValues, float inPictureHeight, float inAside = 0)
    {
        var (reading, room) = (Reading.Chapter, Rect.Size);
        var height = MathF.Min(inPictureHeight, room.Y);
        var picture = new Vector2(height * PictureShape, height);
        var most = MathF.Max(0, room.X - picture.X) / 2;
        var (start, end) = (Place(first, inValues.imageAPos), Place(second, inValues.imageBPos));
        (from, to) = (first.Object.Active ? start + picture.X / 2 + Between : -room.X / 2, second.Object.Active ? end - picture.X / 2 - Between : room.X / 2);
        if (to <= from) (from, to) = (-room.X / 2, room.X / 2);
        var width = MathF.Min(Wider * inValues.width, to - from);
        var free = (to - from - width) / 2;
        imageHolder.Size(width, imageHolder.Rect.Height).At(reading, Anchor.Center, (from + to) / 2 + Math.Clamp(inAside, -free, free));
        dialog.Color = dialogArrow.Color = PlayLanguage.Subject.Pale;
        dialogArrow.At(reading, Anchor.Left, -TipSide * 0.3f);
        IsBubbleSeen = true;

        float Place(Speaker inSpeaker, float inStored)
        {
            var place = Math.Clamp(Outward * inStored, -most, most);
            inSpeaker.Resize(picture);
            inSpeaker.At(reading, Anchor.Center, place);
            return place;
        }
    }

    /// <summary>Much is said: the bubble takes all that the two leave.</summary>
    public void Widen()
    {
        imageHolder.Size(to - from, Rect.Height).At(Reading.Chapter, Anchor.Center, (from + to) / 2);
    }

    /// <summary>Gives the bubble the height that its words need, as far as there is room.</summary>
    public void SetHeight(float inHeight, float inUp)
    {
        imageHolder.Rect.Height = MathF.Min(inHeight, Rect.Height);
        var free = MathF.Max(0, Rect.Height - imageHolder.Rect.Height) / 2;
        imageHolder.Rect.AnchoredPosition = imageHolder.Rect.AnchoredPosition with { Y = Math.Clamp(inUp, -free, free) };
    }

    /// <summary>Without a bubble the words stay.</summary>
    public bool IsBubbleSeen
    {
        set
        {
            dialog.Object.Active = value;
            // It points at somebody.
            dialogArrow.Object.Active = value && first.Object.Active;
        }
    }
}

using System.Numerics;
using Norvel.Exercises.Settings;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>Two characters who talk, with the speech bubble of the first one between them. The first character stands where reading begins.</summary>
public sealed class Dialogue : Component
{
    /// <summary>Factors from stored to drawn values: for the width of the bubble, and for the distance of the characters from the middle.</summary>
    const float Wider = 1.45f, Outward = 1.12f;
    const float PictureShape = 0.876f, Between = 47, Corner = 28, TipSide = 44;

    Speaker first = null!, second = null!;
    float from, to;
    Box dialog = null!, dialogArrow = null!;

    /// <summary>The speech bubble with its text.</summary>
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

    /// <summary>Places both characters and the bubble. The bubble fills the space between them, up to its stored width.</summary>
    /// <param name="inAside">How far authors moved the bubble in reading direction. It is limited so that the bubble covers neither
    /// character.</param>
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

    /// <summary>Gives the bubble all space between the characters, for long texts.</summary>
    public void Widen()
    {
        imageHolder.Size(to - from, Rect.Height).At(Reading.Chapter, Anchor.Center, (from + to) / 2);
    }

    /// <summary>Sets the height of the bubble and moves it up, both within the available space.</summary>
    public void SetHeight(float inHeight, float inUp)
    {
        imageHolder.Rect.Height = MathF.Min(inHeight, Rect.Height);
        var free = MathF.Max(0, Rect.Height - imageHolder.Rect.Height) / 2;
        imageHolder.Rect.AnchoredPosition = imageHolder.Rect.AnchoredPosition with { Y = Math.Clamp(inUp, -free, free) };
    }

    /// <summary>Shows or hides the bubble. Its text stays visible.</summary>
    public bool IsBubbleSeen
    {
        set
        {
            dialog.Object.Active = value;
            // The tip points at the first character.
            dialogArrow.Object.Active = value && first.Object.Active;
        }
    }
}

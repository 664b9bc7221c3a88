using System.Numerics;
using Norvel.App;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>
/// The picture of a question. Square pictures, which show a single object, stand on a pale ground. Others fill the frame. A tap enlarges the picture.
/// </summary>
public sealed class PictureFrame : Component
{
    const float Corner = 28, ThingPart = 0.74f;

    static readonly SKColor Plate = new(0xFFF4F6FB);

    Image image = null!;
    Box plate = null!;
    ImageZoomElement zoom = null!;

    public static PictureFrame Build(Builder inInside, ZoomSign inSign = ZoomSign.UntilFoundOut)
    {
        var plate = inInside.Box("Picture", Plate, Corner).Untouchable();
        var image = plate.Inside().Image("Image").Untouchable();
        var zoom = ImageZoomElement.Build(image, inSign);
        return plate.Object.Add(new PictureFrame { plate = plate, image = image, zoom = zoom });
    }

    /// <summary>Shows the picture as large as the space allows, in its own proportions.</summary>
    public bool Show(int inIconId, Vector2 inRoom)
    {
        if (inIconId > 0 && Application.GetChapterIcon(inIconId) is { } picture && picture.IsAlive())
        {
            var shape = new Vector2(picture.Width, picture.Height);
            Rect.Size = shape * MathF.Min(inRoom.X / shape.X, inRoom.Y / shape.Y);
        }
        return Show(inIconId);
    }

    /// <returns>Whether the picture exists. If it doesn't, the frame is hidden.</returns>
    public bool Show(int inIconId)
    {
        var picture = inIconId > 0 ? Application.GetChapterIcon(inIconId) : null;
        Object.Active = picture.IsAlive();
        if (!picture.IsAlive()) return false;
        var isThing = MathF.Abs(picture.Width - picture.Height) < 0.01f * picture.Width;
        image.Picture = picture;
        image.Corner = isThing ? 0 : Corner;
        plate.Color = isThing ? Plate : SKColors.Transparent;
        var size = Rect.Size * (isThing ? ThingPart : 1);
        image.Size(size.X, size.Y).At(Anchor.Center);
        zoom.Fit(size, Rect.Size);
        return true;
    }
}

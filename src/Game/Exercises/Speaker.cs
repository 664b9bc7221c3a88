using System.Numerics;
using Norvel.App;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>A character in a dialogue. Square pictures show a head or an object, which stands behind a hill. Other pictures fill the frame.</summary>
public sealed class Speaker : Component
{
    const float Corner = 28;

    static readonly SKColor hillColor = new(0xFFA9DDB8);

    Box light = null!, hill = null!;
    Image picture = null!;

    public static Speaker Build(Builder inInside, string inName, SKColor inSky)
    {
        var sky = inInside.Box(inName, inSky, Corner).Untouchable();
        sky.Object.Add(new ClipArea { Corner = Corner });
        var speaker = sky.Object.Add<Speaker>();
        speaker.light = sky.Inside().Box("Light", SKColors.White.WithAlpha(115)).Untouchable();
        speaker.picture = sky.Inside().Image("Picture").Untouchable();
        speaker.hill = sky.Inside().Box("Hill", hillColor).Untouchable();
        return speaker;
    }

    /// <returns>Whether the picture exists. Without one, the character is hidden.</returns>
    public bool Show(int inIconId) => Show(inIconId > 0 ? Application.GetChapterIcon(inIconId) : null);

    public bool Show(Picture? inPicture)
    {
        picture.Picture = inPicture;
        return Object.Active = picture.Picture.IsAlive();
    }

    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        var shown = picture.Picture;
        var isScene = shown.IsAlive() && MathF.Abs(shown.Width - shown.Height) > 0.01f * shown.Width;
        light.Object.Active = hill.Object.Active = !isScene;
        if (isScene)
        {
            // The scene is as high as the frame. If it is too wide, both sides are cut off.
            picture.Size(inSize.Y * shown!.Width / shown.Height, inSize.Y).At(Anchor.Center);
            return;
        }
        var (width, height) = (inSize.X, inSize.Y);
        light.Corner = 0.37f * width;
        light.Size(0.74f * width, 0.74f * width).At(Anchor.Center, 0, 0.05f * height);
        picture.Size(0.62f * width, 0.62f * width).At(Anchor.Bottom, 0, 0.13f * height);
        // The hill is the top of a large circle.
        hill.Corner = 2 * width;
        hill.Size(4 * width, 4 * width).At(Anchor.Bottom, 0, 0.18f * height - 4 * width);
    }
}

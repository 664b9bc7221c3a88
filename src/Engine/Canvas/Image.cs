/*
 * Draws a picture with optional ground, tint, rounded corners, partial fill and frame. Changing a
 * property requests a redraw; the display then calls Draw with the current size and opacity. Draw
 * works from back to front: it clips to the filled part, then draws ground, picture and frame. The
 * ground, the picture's clip and the frame share one rounded shape, so their order matters. The
 * sector path and the tint filter are kept between frames and rebuilt when the values they were
 * made from differ.
 */
using SkiaSharp;

namespace Norvel.Engine;

public enum FillKind { Whole, Horizontal, Vertical, Radial }

/// <summary>The side at which a partly filled picture begins.</summary>
public enum FillOrigin { Bottom, Right, Top, Left }

/// <summary>Draws a picture in its rectangle. The colour tints the picture; white leaves it unchanged.</summary>
public sealed class Image : Graphic
{
    readonly SKPaint paint = new();
    readonly SKRoundRect shape = new();
    /// <summary>
    /// Radii clockwise from the upper left, the order in which SetRectRadii reads them.
    /// </summary>
    readonly SKPoint[] corners = new SKPoint[4];
    SKPath? sector;
    (SKSize size, FillOrigin origin, float amount) sectorOf;
    Picture? picture;
    /// <summary>
    /// The tint that the paint's filter was made for is kept in filtered. It starts as white, which
    /// matches a new paint without a filter.
    /// </summary>
    SKColor ground, borderColor, filtered = SKColors.White;
    FillKind fill;
    FillOrigin origin = FillOrigin.Left;
    float amount = 1, border;
    bool keepsAspect, mirrored, isRound;

    public Picture? Picture
    {
        get => picture;
        set
        {
            // Prepare gets the size that follows from the rectangle, scale and KeepsAspect at this
            // moment.
            if (picture != value) value?.Prepare(SizeOf(value));
            Set(ref picture, value);
        }
    }
    /// <summary>The colour behind the picture, drawn also when no picture is set.</summary>
    public SKColor Ground { get => ground; set => Set(ref ground, value); }
    public bool KeepsAspect { get => keepsAspect; set => Set(ref keepsAspect, value); }
    public bool Mirrored { get => mirrored; set => Set(ref mirrored, value); }

    public FillKind Fill { get => fill; set => Set(ref fill, value); }
    public FillOrigin Origin { get => origin; set => Set(ref origin, value); }
    /// <summary>The part of the picture that is shown, from 0 to 1. It has no effect while <see cref="Fill"/> is Whole.</summary>
    public float Amount { get => amount; set => Set(ref amount, float.IsNaN(value) ? 0 : Math.Clamp(value, 0, 1)); }

    public SKColor BorderColor { get => borderColor; set => Set(ref borderColor, value); }
    /// <summary>Width of the frame, which is drawn inside the rectangle.</summary>
    public float Border { get => border; set => Set(ref border, value); }
    public float Corner { set => SetCorners(value, value, value, value); }

    public void SetCorners(float inUpperLeft, float inUpperRight, float inLowerRight, float inLowerLeft)
    {
        corners[0] = new(inUpperLeft, inUpperLeft);
        corners[1] = new(inUpperRight, inUpperRight);
        corners[2] = new(inLowerRight, inLowerRight);
        corners[3] = new(inLowerLeft, inLowerLeft);
        isRound = inUpperLeft > 0 || inUpperRight > 0 || inLowerRight > 0 || inLowerLeft > 0;
        Redraw();
    }

    /// <summary>The size in pixels at which the picture will be drawn if the rectangle keeps its size.</summary>
    SKSize SizeOf(Picture inPicture)
    {
        var own = new SKSize(inPicture.Width, inPicture.Height);
        if (Object is null) return own;
        // Canvas units become window pixels: 300 units at world scale 1 in a window of 1280 x 720
        // give 300 * 1280 / 1920 = 200 pixels.
        var size = Rect.Size * Rect.WorldScale * Host.Display.PixelsPerUnit;
        var frame = SKRect.Create(size.X, size.Y);
        return keepsAspect ? frame.AspectFit(own).Size : frame.Size;
    }

    protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (inSize.Width <= 0 || inSize.Height <= 0 || fill != FillKind.Whole && amount <= 0) return;
        var frame = new SKRect(0, 0, inSize.Width, inSize.Height);
        // Corners, frame and fill apply to the ground behind the picture. Without a ground they apply to the visible picture itself.
        if (keepsAspect && ground.Alpha == 0 && picture.IsAlive()) frame = frame.AspectFit(new SKSize(picture.Width, picture.Height));
        var paints = Host.Display.Paints;
        var count = inCanvas.Save();
        // This clip lasts until the canvas is restored at the end, so it cuts ground, picture and
        // frame alike.
        if (fill != FillKind.Whole && amount < 1) ClipFilled(inCanvas, frame);
        // Set anew in each drawing, because drawing the frame deflates the shape.
        if (isRound) shape.SetRectRadii(frame, corners);
        if (ground.Alpha > 0)
        {
            if (isRound) inCanvas.DrawRoundRect(shape, paints.Fill(ground, inAlpha));
            else inCanvas.DrawRect(frame, paints.Fill(ground, inAlpha));
        }
        // Drawing doesn't wait while a sheet is being decoded: the picture appears a few frames later.
        if (picture is { IsArriving: true } && Host.Options.HurriesFrames) Redraw();
        else if (picture.IsAlive()) DrawPicture(inCanvas, picture, frame, inAlpha);
        if (border > 0 && borderColor.Alpha > 0)
        {
            // A stroke is centred on its line, so the line moves inwards by half the width. With a
            // border of 4 on a width of 100 it runs at 2 and 98, and the stroke reaches 0 and 100.
            frame.Inflate(-border / 2, -border / 2);
            if (isRound)
            {
                // Deflating also shrinks the radii, so the stroke's outer edge keeps the corners
                // that were set. It must come after the picture, which is clipped to the full
                // shape.
                shape.Deflate(border / 2, border / 2);
                inCanvas.DrawRoundRect(shape, paints.Stroke(borderColor, inAlpha, border));
            }
            else inCanvas.DrawRect(frame, paints.Stroke(borderColor, inAlpha, border));
        }
        inCanvas.RestoreToCount(count);
    }

    void DrawPicture(SKCanvas inCanvas, Picture inPicture, SKRect inFrame, float inAlpha)
    {
        inCanvas.Save();
        if (isRound) inCanvas.ClipRoundRect(shape, SKClipOperation.Intersect, true);
        // Mirrors around the middle of the frame: in a frame from 0 to 100, x = 10 lands on 90.
        // The clip is set before, so the corners themselves aren't swapped.
        if (mirrored) inCanvas.Scale(-1, 1, inFrame.MidX, 0);
        inPicture.Draw(inCanvas, keepsAspect ? inFrame.AspectFit(new SKSize(inPicture.Width, inPicture.Height)) : inFrame, Ink(inAlpha));
        inCanvas.Restore();
    }

    /// <summary>
    /// Returns null for an opaque, untinted picture, otherwise the one shared paint, which the next
    /// call changes.
    /// </summary>
    SKPaint? Ink(float inAlpha)
    {
        // The tint leaves out the opacity, so fading a picture doesn't build a new filter in every
        // frame.
        var tint = Color.WithAlpha(255);
        if (tint != filtered)
        {
            filtered = tint;
            paint.ColorFilter?.Dispose();
            paint.ColorFilter = tint == SKColors.White ? null : SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
        }
        var alpha = (byte)(Color.Alpha * Math.Clamp(inAlpha, 0, 1) + 0.5f);
        if (alpha == 255 && tint == SKColors.White) return null;
        paint.Color = SKColors.White.WithAlpha(alpha);
        return paint;
    }

    /// <summary>
    /// The frame is a copy, so cutting it down here doesn't affect the caller's.
    /// </summary>
    void ClipFilled(SKCanvas inCanvas, SKRect inFrame)
    {
        if (fill == FillKind.Radial)
        {
            var wanted = (inFrame.Size, origin, amount);
            if (sector == null || wanted != sectorOf)
            {
                sector?.Dispose();
                sector = Sector(inFrame);
                sectorOf = wanted;
            }
            inCanvas.ClipPath(sector, SKClipOperation.Intersect, true);
            return;
        }
        // An origin that doesn't fit the direction falls back to left or bottom. With a width of
        // 200, amount 0.25 and origin Right, the clip runs from 150 to 200.
        if (fill == FillKind.Horizontal)
        {
            if (origin == FillOrigin.Right) inFrame.Left = inFrame.Right - inFrame.Width * amount;
            else inFrame.Right = inFrame.Left + inFrame.Width * amount;
        }
        else if (origin == FillOrigin.Top) inFrame.Bottom = inFrame.Top + inFrame.Height * amount;
        else inFrame.Top = inFrame.Bottom - inFrame.Height * amount;
        inCanvas.ClipRect(inFrame, SKClipOperation.Intersect, true);
    }

    SKPath Sector(SKRect inFrame)
    {
        // The radius is the whole diagonal, so the arc lies outside the frame and just the two
        // straight edges cut it. A frame of 300 x 400 gives 500, while its corners are 250 from
        // the centre.
        var reach = MathF.Sqrt(inFrame.Width * inFrame.Width + inFrame.Height * inFrame.Height);
        // Angles start at the right and run clockwise, as y points down. Origin Top with amount
        // 0.25 sweeps from 270 to 360 degrees, the upper right quarter.
        var start = origin switch { FillOrigin.Right => 0, FillOrigin.Bottom => 90, FillOrigin.Left => 180, _ => 270 };
        using var path = new SKPathBuilder();
        path.MoveTo(inFrame.MidX, inFrame.MidY);
        path.ArcTo(new SKRect(inFrame.MidX - reach, inFrame.MidY - reach, inFrame.MidX + reach, inFrame.MidY + reach), start, 360 * amount, false);
        path.Close();
        return path.Detach();
    }

    /// <summary>
    /// Releases the drawing objects made here. The picture is not disposed with them.
    /// </summary>
    protected internal override void OnDestroyed()
    {
        paint.ColorFilter?.Dispose();
        paint.Dispose();
        sector?.Dispose();
        shape.Dispose();
    }
}

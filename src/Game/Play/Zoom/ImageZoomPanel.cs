using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Play.Zoom;

/// <summary>Shows a picture as large as the screen allows. A tap anywhere closes it.</summary>
public sealed class ImageZoomPanel : AppPanel, IReadsWithChapter
{
    const int Order = 14;
    const float Corner = 28, Highest = 960, Margin = 330;

    CanvasGroup front = null!;

    public Button closeButton = null!, closeButtonArea = null!;
    public Image zoomView = null!;

    public static ImageZoomPanel Build(Builder inScene)
    {
        var ground = inScene.Box("ImageZoom", Look.Scrim).Fill();
        var panel = ground.Object.Add<ImageZoomPanel>();
        panel.Canvas.Order = Order;
        panel.front = ground.Inside().Group("Front").Fill();
        var inside = panel.front.Inside();
        panel.closeButtonArea = inside.Button("ZoomedGround").Fill();
        panel.closeButtonArea.TakesFocus = false;
        panel.zoomView = inside.Image("ZoomedPicture").Untouchable();
        panel.closeButton = inside.Tool("ZoomedClose", "close").LeadsOut();
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeButton.OnClick += () => ClosePanel();
        closeButtonArea.OnClick += () => ClosePanel();
    }

    public void ZoomOnPicture(Picture inImage)
    {
        var room = Host.Display.ScreenOf(Object).Size - new Vector2(Margin, 0);
        var shape = new Vector2(inImage.Width, inImage.Height);
        shape *= MathF.Min(room.X / shape.X, Highest / shape.Y);
        zoomView.Picture = inImage;
        // Square pictures show a single object without a background, so they have no corners to round.
        zoomView.Corner = inImage.Width == inImage.Height ? 0 : Corner;
        zoomView.Size(shape.X, shape.Y).At(Anchor.Center);
        closeButton.At(Reading.Chapter, Anchor.UpperRight, -40, -32);
        OpenPanel();
        front.LetPressSoon();
    }

    public override void ClosePanel(Action? callback = null)
    {
        front.LetPress(false);
        base.ClosePanel(callback);
    }

    /// <summary>Closes the picture if it is open. Called when its question closes or the time is up.</summary>
    public static void Close()
    {
        if (Application.Panels.OfType<ImageZoomPanel>().FirstOrDefault() is { IsOpen: true } panel) panel.ClosePanel();
    }
}

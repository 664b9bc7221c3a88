using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>When a picture that can be enlarged shows a magnifier.</summary>
public enum ZoomSign
{
    UntilFoundOut,
    Always,
    /// <summary>For pictures that must not be covered, because every corner is needed for the answer.</summary>
    Never,
}

/// <summary>Enlarges a picture when the pupil taps it. A small magnifier invites the pupil to do so until a picture has been enlarged once.</summary>
public sealed class ImageZoomElement : SceneBehaviour
{
    const float Side = 64, Aside = 20;
    /// <summary>The magnifier covers at most this part of the height and width of a picture.</summary>
    const float MostCovered = 0.4f;

    sealed class Invitation
    {
        public bool IsOn = true;
        public Action? OnChanged;
    }

    ZoomSign lasts;
    bool hasRoom = true;

    public Image imageSource = null!;
    public Button zoomButton = null!;
    /// <summary>The magnifier, which pulses.</summary>
    public RectTransform rectTransform = null!;
    /// <summary>Duration of half a pulse, in seconds.</summary>
    public float duration = 0.5f;
    public Vector2 tweenValue = new(1.2f);

    /// <summary>True until a picture is enlarged for the first time since the program started.</summary>
    public static bool Animate
    {
        get => GameHost.Current.Service<Invitation>().IsOn;
        set
        {
            var invitation = GameHost.Current.Service<Invitation>();
            if (invitation.IsOn == value) return;
            invitation.IsOn = value;
            invitation.OnChanged?.Invoke();
        }
    }

    public static ImageZoomElement Build(Image inPicture, ZoomSign inSign = ZoomSign.UntilFoundOut)
    {
        var button = inPicture.Inside().Button("ZoomPicture", default, 28).Fill();
        // The Tab key reaches this button after the answers and the button that checks them.
        button.Object.Add(new TabGroup { Order = 2 });
        var sign = button.Inside().Box("Sign", Look.Paper, 20).Size(Side, Side).At(Anchor.LowerLeft, Aside, Aside).Untouchable();
        (sign.Lip, sign.LipColor) = (6, Look.PaperLip);
        sign.Inside().Image("Glyph", inPicture.Host.Pictures.Glyph("zoom", Look.Ink)).Size(36, 36).At(Anchor.Center, 0, 3).Untouchable();
        var element = button.Object.Add(new ImageZoomElement { imageSource = inPicture, zoomButton = button, rectTransform = sign.Rect, lasts = inSign });
        button.OnClick += element.ClickZoom;
        button.Object.Add(new StillTells { Press = element.ClickZoom });
        return element;
    }

    protected override void OnEnabled()
    {
        Host.Service<Invitation>().OnChanged += SetAnimation;
        SetAnimation();
    }

    protected override void OnDisabled()
    {
        Host.Service<Invitation>().OnChanged -= SetAnimation;
        Host.Tweens.Kill(rectTransform);
    }

    /// <summary>Adapts the button to the size of the picture. A small picture shows no magnifier, but a tap still enlarges it.</summary>
    /// <param name="inGround">The size of the ground behind the picture. The magnifier lies in its corner, where it covers least of the
    /// picture.</param>
    public void Fit(Vector2 inPicture, Vector2 inGround)
    {
        var around = (inPicture - inGround) / 2;
        zoomButton.Fill(around.X, around.Y, around.X, around.Y);
        hasRoom = Side <= MostCovered * MathF.Min(inPicture.X, inPicture.Y);
        if (IsActiveAndEnabled) SetAnimation();
    }

    void SetAnimation()
    {
        Host.Tweens.Kill(rectTransform);
        rectTransform.Scale = Vector2.One;
        rectTransform.Object.Active = hasRoom && lasts != ZoomSign.Never && (Animate || lasts == ZoomSign.Always);
        if (Animate) rectTransform.ScaleTo(tweenValue, duration).Ease(EaseType.SineEaseOut).Loop(-1, true);
    }

    public void ClickZoom()
    {
        if (imageSource.Picture is not { } picture || !picture.IsAlive())
        {
            Host.Log.Warning("Sprite Is Null");
            return;
        }
        IPlay.Current?.Zoom(picture);
        Animate = false;
    }

    public override void ReleaseReferences() { }
}

using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>How long the magnifier lies on a picture that a tap enlarges.</summary>
public enum ZoomSign
{
    UntilFoundOut,
    Always,
    /// <summary>For pictures of which every corner is needed for the answer.</summary>
    Never,
}

/// <summary>Makes a picture one that can be seen from nearby: a tap on it does so. Until the pupil has found that out, a small magnifier on it calls for a tap.</summary>
public sealed class ImageZoomElement : SceneBehaviour
{
    const float Side = 64, Aside = 20;
    /// <summary>The sign covers at most such a part of each side of the picture.</summary>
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
    /// <summary>The sign that pulses.</summary>
    public RectTransform rectTransform = null!;
    /// <summary>Seconds.</summary>
    public float duration = 0.5f;
    public Vector2 tweenValue = new(1.2f);

    /// <summary>Whether nobody has zoomed a picture yet since the program began.</summary>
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
        // The Tab key comes here after the question and the large button.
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

    /// <summary>On a small picture no sign is shown. A tap enlarges it all the same.</summary>
    /// <param name="inGround">The sign lies in the corner of what is behind the picture, where it covers least of it.</param>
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

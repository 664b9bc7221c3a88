namespace Norvel.Engine;

/// <summary>
/// Gives its object the size that its text, row or column needs: when it is enabled, on
/// <see cref="Fit"/>, and before a frame is drawn in which the needed size has changed.
/// </summary>
public sealed class SizeFitter : Component
{
    bool fitsWidth = true, fitsHeight = true;

    public bool FitsWidth { get => fitsWidth; set { fitsWidth = value; FitIfActive(); } }
    public bool FitsHeight { get => fitsHeight; set { fitsHeight = value; FitIfActive(); } }

    void FitIfActive()
    {
        if (Object is { ActiveInTree: true } && Enabled) Fit();
    }

    public void Fit()
    {
        var group = Get<LineGroup>();
        if (group is { Enabled: false }) group = null;
        group?.FitChildren();
        if ((group ?? Get<IPreferredSize>()) is { } wish)
        {
            // The width comes first, because the height of a text depends on it.
            if (fitsWidth) SetLength(0, wish.PreferredWidth);
            if (fitsHeight) SetLength(1, wish.PreferredHeight);
        }
        group?.PlaceIfChanged();
    }

    void SetLength(int inAxis, float inLength)
    {
        var size = Rect.Size;
        if (MathF.Abs(size[inAxis] - inLength) < 0.01f) return;
        size[inAxis] = inLength;
        Rect.Size = size;
    }

    protected internal override void OnEnabled() => Fit();
    protected internal override void OnLateUpdate() => Fit();
}

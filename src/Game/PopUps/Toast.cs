namespace Norvel.PopUps;

/// <summary>A short message that closes by itself.</summary>
public sealed partial class Toast : PopupBase
{
    Tween? waiting;

    /// <summary>Seconds.</summary>
    public float showDuration = 2.5f;
    public Text messageTxt = null!;
    public Image picture = null!;

    public void Open(string inText, Picture? inPicture)
    {
        messageTxt.Value = inText;
        picture.Picture = inPicture;
        Arrange();
        Open(() => waiting = Host.Tweens.After(this, showDuration, () => Close()));
    }

    public override void Close(Action? callback = null)
    {
        waiting?.Kill();
        waiting = null;
        base.Close(callback);
    }

    public void ForceClose(Action? onClose) => Close(onClose);
}

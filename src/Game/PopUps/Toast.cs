using Norvel.App;

namespace Norvel.PopUps;

/// <summary>A short message that closes by itself.</summary>
public sealed partial class Toast : PopupBase
{
    Tween? waiting;

    /// <summary>The shortest time in seconds. Families get a second for each word, because children read slowly.</summary>
    public float showDuration = 2.5f;
    public Text messageTxt = null!;
    public Image picture = null!;

    public void Open(string inText, Picture? inPicture)
    {
        messageTxt.Value = inText;
        picture.Picture = inPicture;
        Arrange();
        var seconds = Application.Section == AppSection.Editor ? showDuration : MathF.Max(showDuration, inText.Count(char.IsWhiteSpace) + 1);
        Open(() => waiting = Host.Tweens.After(this, seconds, () => Close()));
    }

    public override void Close(Action? callback = null)
    {
        waiting?.Kill();
        waiting = null;
        base.Close(callback);
    }

    public void ForceClose(Action? onClose) => Close(onClose);
}

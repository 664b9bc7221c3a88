namespace Norvel.PopUps;

/// <summary>A card with a picture, a title, a text and one button.</summary>
public sealed partial class DetailsPopup : CardPopup
{
    public Image img = null!;
    public Button btn = null!;

    public override void Initialize(Action? inCloseAction)
    {
        base.Initialize(inCloseAction);
        LetClose(btn);
    }

    public void Open(string inText, string? inSecondText, PopUpIconType inIcon, Picture? inImg, Action? callback)
    {
        // With a picture, the icon isn't needed.
        ShowText(inText, inSecondText, inImg.IsAlive() ? PopUpIconType.None : inIcon);
        img.Picture = inImg;
        action = callback;
        Open();
        Arrange(btn);
        Await(btn);
    }
}

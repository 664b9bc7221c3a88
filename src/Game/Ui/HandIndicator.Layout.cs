namespace Norvel.Ui;

partial class HandIndicator
{
    public static HandIndicator Build(Builder inInside)
    {
        var indicator = inInside.Add<HandIndicator>("Hand").Size(0, 0);
        var picture = indicator.Inside().Image("Picture", inInside.Host.Pictures.Get("hand")).Size(123, 141).Untouchable();
        // The tip of the finger, as fractions of the drawing's size.
        picture.Rect.Pivot = new(49f / 112, 1 - 22f / 128);
        indicator.hand = picture.Rect;
        return indicator;
    }
}

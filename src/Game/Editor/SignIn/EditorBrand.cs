using System.Globalization;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using Norvel.Ui.Staff;

namespace Norvel.Editor.SignIn;

/// <summary>The name of the program above a row of lamps, of which one is lit, and the year.</summary>
public sealed class EditorBrand : Component
{
    const int Lamps = 5;
    const float Side = 54, Apart = 96;

    /// <summary>The border width of an unlit lamp, which looks like a ring. A lit lamp is filled.</summary>
    public float initialImageBorder = 8.73f;

    /// <summary>The lamps, in the order in which they light up.</summary>
    public List<Box> loadingImages = [];
    public Text currentYearText = null!;

    internal static EditorBrand Build(Builder inInside)
    {
        var brand = inInside.Add<EditorBrand>("Brand").Fill();
        var inside = brand.Inside();
        inside.Wordmark(152).At(Anchor.Center, 0, 126);
        inside.Text("Editor", "Editor", 44, 700, Look.InkSoft).At(Anchor.Center, 0, 8).Size(400, 64);
        for (var i = 0; i < Lamps; i++)
        {
            var lamp = inside.Box("Lamp", default, Side / 2).At(Anchor.Center, (i - (Lamps - 1) / 2f) * Apart, -128).Size(Side, Side).Untouchable();
            lamp.Inside().Box("Halo", new SkiaSharp.SKColor(0x60FFC247), Side).Fill(-10, -10, -10, -10).Untouchable();
            lamp.Inside().Box("Cap", Look.Ink, 5).At(Anchor.Top, 0, 12).Size(24, 14).Untouchable();
            brand.loadingImages.Add(lamp);
            brand.Light(i, false);
        }
        brand.currentYearText = inside.Text("Year", inInside.Host.Clock.Now.Year.ToString(CultureInfo.InvariantCulture), StaffLook.TextSize, 500, Look.InkSoft).At(Anchor.Bottom, 0, 40).Size(200, 44);
        return brand;
    }

    public void Light(int inLamp, bool inIsLit)
    {
        var lamp = loadingImages[inLamp];
        lamp.Border = inIsLit ? Side / 2 : initialImageBorder;
        lamp.BorderColor = inIsLit ? Look.Sun : StaffLook.Frame;
        lamp.Object.Find("Halo")!.Active = inIsLit;
        lamp.Object.Find("Cap")!.Get<Box>()!.Color = inIsLit ? Look.Ink : StaffLook.Frame;
    }
}

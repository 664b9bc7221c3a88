using Norvel.Engine;
using Norvel.Pet.Figure;
using SkiaSharp;

namespace Norvel.Tests.Figure;

public class TumboTests
{
    [Fact]
    public void Gallery()
    {
        using var host = new GameHost();
        host.Resize(1920, 1080);
        host.Build(null, static scene =>
        {
            var page = scene.Box("page", new SKColor(0xFFFFEECA)).Fill();
            var inside = page.Inside();
            for (var i = 0; i < 6; i++) inside.Tumbo("v" + i, i + 1).At(Anchor.UpperLeft, 75 + 306 * i, 120).Size(234, 246);
            // Cells 262 apart, as on the sheet.
            for (var i = 0; i < 7; i++)
            {
                var tumbo = inside.Tumbo("s" + i).At(Anchor.UpperLeft, 74.5f + 262 * i, -490).Size(196, 205.8f);
                tumbo.Play((TumboState)i, host_doughnut(scene.Host));
                tumbo.IsStill = true;
            }
            return page;
        });
        host.Step(1 / 60f);
        using var picture = Sheet.Paint(host, "tumbo");
    }

    static Picture host_doughnut(GameHost inHost) => inHost.Pictures.Get("doughnut");
}

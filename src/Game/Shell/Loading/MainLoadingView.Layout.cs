using Norvel.App;
using Norvel.Engine;
using Norvel.Pet.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Shell.Loading;

partial class MainLoadingView
{
    const float NameSize = 240, NameHeight = 270;

    public static MainLoadingView Build(Builder inScene)
    {
        var panel = inScene.Add<MainLoadingView>("Loading").Fill();
        panel.Canvas.Order = 16;
        var inside = panel.Inside();
        inside.Scenery(SceneryKind.Parent);
        panel.letters = Wordmark(inside.Group("Name").At(Anchor.Top, 0, -130).Size(820, NameHeight));
        panel.progressFill = inside.Progress("Progress").At(Anchor.Top, 0, -502).Size(720, 38);
        inside.Text("Caption", UiTexts.Get("LoadingReady"), 36, 600, Look.InkSoft).At(Anchor.Top, 0, -556).Size(900, 60);
        inside.Tumbo("Tumbo").At(Anchor.Bottom, 0, 84).Size(288, 302).Play(TumboState.Asleep);
        // Only on the way to a pupil is there a screen to go back to.
        if (Application.PreviousScene is PlayerSceneName.ParentHome or PlayerSceneName.MainApp)
            panel.cancelButton = inside.Tool("Cancel", "close").At(Anchor.UpperLeft, 48, -36);
        return panel;
    }

    static RectTransform[] Wordmark(CanvasGroup inPlace)
    {
        var inside = inPlace.Inside();
        var parts = new List<(Component part, float width)>();
        foreach (var letter in "Lumora")
        {
            if (letter == 'o')
            {
                const float glass = 0.52f * NameSize;
                var lamp = inside.Add<Lamp>("lamp").At(Anchor.Left).Size(glass, glass);
                lamp.Color = Look.Sun;
                parts.Add((lamp, glass + 0.06f * NameSize));
                continue;
            }
            var text = inside.Text(letter.ToString(), letter.ToString(), NameSize, 800, Look.Ink);
            parts.Add((text.At(Anchor.Left).Size(text.PreferredWidth, NameHeight), text.PreferredWidth));
        }
        var x = (inPlace.Rect.Width - parts.Sum(static p => p.width)) / 2;
        foreach (var (part, width) in parts)
        {
            part.At(Anchor.Left, x + (width - part.Rect.Width) / 2, part is Lamp ? -0.1f * NameSize : 0);
            x += width;
        }
        return [.. parts.Select(static p => p.part.Rect)];
    }
}

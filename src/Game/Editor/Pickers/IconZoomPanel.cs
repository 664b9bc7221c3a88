/*
 * Shows one picture on a card above the picker. Show sets the picture before it opens the panel,
 * and a button across the whole ground closes it.
 */
using Norvel.Ui;

namespace Norvel.Editor.Pickers;

/// <summary>Shows one picture enlarged. A tap anywhere closes it.</summary>
public sealed class IconZoomPanel : CardScreen
{
    const float Side = 720, Margin = 100;

    Image zoomPreview = null!;

    public static IconZoomPanel Build(Builder inScene)
    {
        var view = inScene.CardScreen<IconZoomPanel>("IconZoom", 11, Side, Side);
        view.Card.Corner = 24;
        // The margins leave 520 by 520 for the picture: 720 less 100 on either side.
        view.zoomPreview = view.Card.Inside().Image("Picture").Fill(Margin, Margin, Margin, Margin);
        var all = view.Ground.Inside().Button("Hide picture").Fill().LeadsOut();
        all.OnClick += () => view.ClosePanel();
        return view;
    }

    public void Show(Picture inPicture)
    {
        zoomPreview.Picture = inPicture;
        OpenFrom(Need<SelectIconDialogView>());
    }
}

using System.Numerics;
using Norvel.Exercises;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Play.Situation;

partial class SituationSimpleViewer
{
    /// <summary>The size of the card that this view fills.</summary>
    public const float Width = 1500, Height = 840;

    const float Edge = 48, TextEdge = 56, Top = 176, Between = 56, PictureWidth = 500, PictureHeight = 472, TitleSize = 56, OnlyVoiceSide = 160;

    /// <param name="inClose">Called by the close button, which the Escape and Enter keys press as well.</param>
    public static SituationSimpleViewer Build(Builder inCard, Action inClose)
    {
        var viewer = inCard.Add<SituationSimpleViewer>("Situation").Fill();
        var inside = viewer.Inside();
        viewer.description = LongText.Build(inside, "Description", StartSize, 600, Look.Ink);
        viewer.mainIcon = PictureFrame.Build(inside, ZoomSign.Always);
        viewer.onlyVoice = inside.Voice("OnlyVoice", OnlyVoiceSide).At(Anchor.Center, 0, -40).Hidden();
        viewer.myTurnButton = inside.Push("MyTurn", "", Look.Primary);
        viewer.head = PageHead.Build(inside);
        var tools = viewer.head.Inside();
        viewer.closeButton = viewer.head.Add(tools.Tool("CloseSituation", "close").LeadsOut().Framed());
        viewer.closeButton.TakesEnter = true;
        // A gap separates the close button from the others.
        viewer.head.Add(tools.Group("Gap").Size(24, 0));
        viewer.zoomInButton = viewer.head.Add(tools.Tool("LargerText", "zoom").Framed());
        viewer.zoomOutButton = viewer.head.Add(tools.Tool("SmallerText", "zoomout").Framed());
        viewer.Wire(viewer.closeButton, inClose);
        viewer.Wire(viewer.myTurnButton, inClose);
        viewer.Wire(viewer.zoomInButton, viewer.OnZoomIn);
        viewer.Wire(viewer.zoomOutButton, viewer.OnZoomOut);
        viewer.Wire(viewer.head.titleAudioBtn, viewer.PlayAudio);
        viewer.Wire(viewer.onlyVoice, viewer.PlayAudio);
        return viewer;
    }

    void Arrange()
    {
        var (reading, shown) = (Reading.Chapter, situation!);
        var hasVoice = shown.vocalNameId > 0;
        onlyVoice.Object.Active = hasVoice && IsOnlyVoice;
        head.titleAudioBtn.Object.Active = hasVoice && !IsOnlyVoice;
        head.titleAudioBtn.TurnVoice(reading);
        onlyVoice.TurnVoice(reading);
        description.Object.Active = zoomInButton.Object.Active = zoomOutButton.Object.Active = shown.hasText;
        head.Edge(reading, Anchor.Top, 160, TextEdge, Edge, 4);
        head.Arrange(reading, TitleSize);
        // The button for larger text is on the right in every language.
        if (reading.FromRight) (zoomInButton.Rect.AnchoredPosition, zoomOutButton.Rect.AnchoredPosition) = (zoomOutButton.Rect.AnchoredPosition, zoomInButton.Rect.AnchoredPosition);

        // An author may reserve room for a text beside the picture, even if there is none.
        var isAside = shown.hasText || shown.isText;
        var hasPicture = shown.hasIcon && mainIcon.Show(shown.iconId, new Vector2(isAside ? PictureWidth : Width - 2 * Edge, PictureHeight));
        mainIcon.Object.Active = hasPicture;
        if (isAside) mainIcon.At(reading, Anchor.UpperRight, -Edge, -Top);
        else mainIcon.At(Anchor.Top, 0, -Top);
        myTurnButton.Dress().Label!.Value = PlayLanguage.Text("PlayMyTurn");
        myTurnButton.Width(mainIcon.Rect.Width);
        if (isAside) myTurnButton.At(reading, Anchor.LowerRight, -Edge, Edge);
        else myTurnButton.At(Anchor.Bottom, 0, Edge);
        ShowMyTurn();
        if (!shown.hasText) return;
        description.Fill(reading, TextEdge, Top, hasPicture ? Edge + mainIcon.Rect.Width + Between : TextEdge, Edge);
        // Arabic text has room for its vowel marks already, so it needs less line spacing.
        description.LineSpacing = reading.FromRight ? 1.13f : 1.34f;
        description.Show(shown.text, shown.IsMath);
        FitText();
        UpdateButtons();
    }
}

using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Shell.Hub;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Browser;

partial class SubjectChapterDetailsView
{
    const float ScrimOpacity = 0.55f, Inset = 56;

    Graphic background = null!;
    Button backgroundCloseButton = null!, closeButton = null!;
    MultiStateButton confirmButton = null!;
    RectTransform detailsHolder = null!;
    Box innerBg = null!, borderBg = null!;
    ItemShineEffect shineEffect = null!;
    Image icon = null!;
    MultiStyleText altTitle = null!, title = null!, description = null!;
    SceneObject descriptionHolder = null!, starsHolder = null!;
    Text starsCounter = null!, progressPercentage = null!;
    ProgressAnimator progressBarAnimator = null!;

    public static SubjectChapterDetailsView Build(Builder inScene)
    {
        var panel = inScene.Add<SubjectChapterDetailsView>("Details").Fill();
        panel.Canvas.Order = 10;
        panel.backgroundCloseButton = panel.Inside().Button("Outside", Look.Scrim.WithAlpha(255)).Fill();
        panel.background = panel.backgroundCloseButton.Get<Box>()!;
        // It rests above the highest screen.
        var card = panel.Inside().Card("Card", 48).Size(680, 944).At(Anchor.Center, 0, 1400);
        card.Shadow = Look.Lifted;
        panel.detailsHolder = card.Rect;
        panel.BuildCard(card.Inside());
        return panel;
    }

    void BuildCard(Builder inCard)
    {
        borderBg = inCard.Box("Special", SKColors.Transparent, 58).Fill(-10, -10, -10, -10).Untouchable();
        borderBg.Border = 10;
        borderBg.BorderColor = Look.Sun;
        innerBg = inCard.Box("Plate", Look.Sand, 34).Edge(Anchor.Top, 352, 20, 20, 20);
        innerBg.Object.Add<ClipArea>().Corner = 34;
        shineEffect = ItemShineEffect.Build(innerBg.Inside(), "Rays", 740);
        innerBg.Inside().Box("Halo", SKColors.White.WithAlpha(210), 138).Size(276, 276).Untouchable();
        icon = innerBg.Inside().Image("Icon").Size(186, 186).Untouchable();
        closeButton = inCard.Tool("Close", "close").LeadsOut().Put(Anchor.UpperRight, -36, -36);

        altTitle = Words(inCard, "Title alone", 76, 800, Look.Ink, 390, 240);
        var holder = inCard.Group("Description").Fill();
        descriptionHolder = holder.Object;
        title = Words(holder.Inside(), "Title", 60, 800, Look.Ink, 384, 88);
        description = Words(holder.Inside(), "Text", 38, 500, Look.InkSoft, 476, 160, TextAnchor.UpperCenter);

        var stars = inCard.Group("Stars").Size(300, 60).Put(Anchor.UpperLeft, Inset, -643);
        starsHolder = stars.Object;
        stars.Inside().Image("Star", Host.Pictures.Get("star")).Size(56, 56).Put(Anchor.Left).Untouchable();
        starsCounter = stars.Inside().Text("Number", "", 42, 800, Look.Ink, Sides.Start).Size(230, 60).Put(Anchor.Left, 74);
        progressPercentage = inCard.Text("Percent", "", 42, 800, Look.Ink, Sides.AreSwapped ? TextAnchor.MiddleLeft : TextAnchor.MiddleRight).Size(160, 60).Put(Anchor.UpperRight, -Inset, -643);
        var bar = inCard.Progress("Progress").Size(568, 36).At(Anchor.Top, 0, -720);
        bar.Get<Box>()!.Corner = bar.Fill.Corner = 18;
        progressBarAnimator = bar.Animated();
        progressBarAnimator.ChangeDirection(!Sides.AreSwapped);
        confirmButton = MultiStateButton.Build(inCard, "Go").Size(584, 112).At(Anchor.Bottom, 0, 40);
    }

    static MultiStyleText Words(Builder inInside, string inName, float inSize, int inWeight, SKColor inColour, float inTop, float inHeight, TextAnchor inAnchor = TextAnchor.MiddleCenter)
    {
        var text = inInside.Text(inName, "", inSize, inWeight, inColour, inAnchor).Size(568, inHeight).At(Anchor.Top, 0, -inTop);
        text.Overflow = TextOverflow.Shrink;
        return text.Object.Add<MultiStyleText>();
    }

    void Dress(int inIcon, SKColor inPlate, bool inIsSpecial)
    {
        icon.Picture = App.Application.GetLevelIcon(inIcon);
        innerBg.Color = inPlate;
        borderBg.Object.Active = inIsSpecial;
        shineEffect.shineEffect.Color = inIsSpecial ? new SKColor(0xFFFFE7AE) : SKColors.White.WithAlpha(105);
    }

    /// <summary>Words keep the direction of their own language, whatever the program speaks.</summary>
    void Describe(string inTitle, string inText)
    {
        // A subject may be named in another language than the one it is taught in.
        var layout = ArabicText.HasArabic(inTitle) ? LayoutType.RTL : LayoutType.LTR;
        var kind = MultiStyleText.KindFor(layout);
        altTitle.SetText(inTitle, kind, layout);
        title.SetText(inTitle, kind, layout);
        description.SetText(inText, kind, layout);
        description.Renderer.PreferLines();
        altTitle.Object.Active = string.IsNullOrEmpty(inText);
        descriptionHolder.Active = !altTitle.Object.Active;
    }

    void ShowProgress(int inStars, int inAllStars, float inPercent)
    {
        starsHolder.Active = inAllStars > 0;
        starsCounter.Value = $"{inStars}/{inAllStars}";
        progressPercentage.Value = $"{(int)inPercent}%";
        progressBarAnimator.SetProgress(inPercent * 0.01f);
    }
}

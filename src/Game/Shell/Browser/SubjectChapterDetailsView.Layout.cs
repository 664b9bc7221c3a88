/*
 * Builds the parts of the details card and holds the helpers that fill them. Build runs once and
 * sets the fields; both BindData methods then call Dress, Describe and ShowProgress with the
 * values of a subject or a chapter. Those three need the parts from BuildCard, so nothing can be
 * bound before Build has finished.
 */
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Browser;

partial class SubjectChapterDetailsView
{
    /// <summary>
    /// The distance from the card's sides to its content. The texts in Words are 568 wide for the
    /// same reason: 680 - 2 * 56.
    /// </summary>
    const float Inset = 56;

    MultiStateButton confirmButton = null!;
    Box innerBg = null!, borderBg = null!;
    ItemShineEffect shineEffect = null!;
    Image icon = null!;
    MultiStyleText altTitle = null!, title = null!, description = null!;
    SceneObject descriptionHolder = null!, starsHolder = null!;
    Text starsCounter = null!, progressPercentage = null!;
    ProgressAnimator progressBarAnimator = null!;

    public static SubjectChapterDetailsView Build(Builder inScene)
    {
        var panel = inScene.CardScreen<SubjectChapterDetailsView>("Details", 10, 680, 944);
        panel.BuildCard(panel.Card.Inside());
        return panel;
    }

    void BuildCard(Builder inCard)
    {
        var reading = Reading.Program;
        // Reaches 10 beyond the card on each side, as far as the border is wide. Dress shows it
        // only for special subjects.
        borderBg = inCard.Box("Special", SKColors.Transparent, 58).Fill(-10, -10, -10, -10).Untouchable();
        borderBg.Border = 10;
        borderBg.BorderColor = Look.Sun;
        innerBg = inCard.Box("Plate", Look.Sand, 34).Edge(Anchor.Top, 352, 20, 20, 20);
        innerBg.Object.Add<ClipArea>().Corner = 34;
        shineEffect = ItemShineEffect.Build(innerBg.Inside(), "Rays", 740);
        innerBg.Inside().Box("Halo", SKColors.White.WithAlpha(210), 138).Size(276, 276).Untouchable();
        icon = innerBg.Inside().Image("Icon").Size(186, 186).Untouchable();
        // Closing goes through the transition, which also clears the confirm action and stops the
        // shine, rather than hiding the card at once.
        CloseWith(ClosePanelTransition, inAlsoBeside: true).Framed(false);

        // There are two layouts for the same title: this large one alone, from 390 to 630, or the
        // smaller one with a description, from 384 to 636. Both end above the stars, which begin
        // at 643. Describe chooses between them.
        altTitle = Words(inCard, "Title alone", 76, 800, Look.Ink, 390, 240);
        var holder = inCard.Group("Description").Fill();
        descriptionHolder = holder.Object;
        title = Words(holder.Inside(), "Title", 60, 800, Look.Ink, 384, 88);
        description = Words(holder.Inside(), "Text", 38, 500, Look.InkSoft, 476, 160, TextAnchor.UpperCenter);

        var stars = inCard.Group("Stars").Size(300, 60).At(reading, Anchor.UpperLeft, Inset, -643);
        starsHolder = stars.Object;
        stars.Inside().Image("Star", Host.Pictures.Get("star")).Size(56, 56).At(reading, Anchor.Left).Untouchable();
        starsCounter = stars.Inside().Text("Number", "", 42, 800, Look.Ink, reading.Start).Size(230, 60).At(reading, Anchor.Left, 74);
        // The bar and the percentage show how many exercises are done, not how many stars are earned.
        inCard.Image("Done", Host.Pictures.Glyph("check", Look.Leaf)).Size(52, 52).At(reading, Anchor.UpperLeft, Inset + 2, -712).Untouchable();
        // The bar runs from 130 to 498, and the percentage takes 504 to 624, so a longer bar would
        // run into the number.
        var bar = inCard.Progress("Progress", Look.Leaf).Size(368, 36).At(reading, Anchor.UpperLeft, Inset + 74, -720);
        progressPercentage = inCard.Text("Percent", "", 42, 800, Look.Ink, reading.End).Size(120, 60).At(reading, Anchor.UpperRight, -Inset, -708);
        progressBarAnimator = bar.Animated();
        // The bar must fill in the reading direction, so it is turned round for a program read
        // from the right.
        progressBarAnimator.ChangeDirection(!reading.FromRight);
        confirmButton = MultiStateButton.Build(inCard, "Go").Size(584, 112).At(Anchor.Bottom, 0, 40);
        confirmButton.Get<Button>()!.TakesEnter = true;
    }

    /// <summary>
    /// Takes inTop as a distance downwards from the card's upper edge and negates it, because
    /// positions count upwards. Long texts shrink to fit the given height.
    /// </summary>
    static MultiStyleText Words(Builder inInside, string inName, float inSize, int inWeight, SKColor inColour, float inTop, float inHeight, TextAnchor inAnchor = TextAnchor.MiddleCenter)
    {
        var text = inInside.Text(inName, "", inSize, inWeight, inColour, inAnchor).Size(568, inHeight).At(Anchor.Top, 0, -inTop);
        text.Overflow = TextOverflow.Shrink;
        return text.Object.Add<MultiStyleText>();
    }

    void Dress(int inIcon, SubjectLook inLook, bool inIsSpecial)
    {
        icon.Picture = BrowserGround.PictureOf(inIcon, inLook);
        innerBg.Color = inLook.Pale;
        borderBg.Object.Active = inIsSpecial;
        shineEffect.shineEffect.Color = inIsSpecial ? new SKColor(0xFFFFE7AE) : SKColors.White.WithAlpha(105);
    }

    /// <param name="inLanguage">The language of the texts, which may differ from that of the program.</param>
    void Describe(string inTitle, string inText, ContentLanguage inLanguage)
    {
        // The layout follows the content's language, not Reading.Program, so that an Arabic title
        // reads correctly in a program written from the left.
        var layout = inLanguage.GetLayout();
        var kind = MultiStyleText.KindFor(layout);
        altTitle.SetText(inTitle, kind, layout);
        title.SetText(inTitle, kind, layout);
        description.SetText(inText, kind, layout);
        description.Renderer.PreferLines();
        // Both titles have received the text, and exactly one is shown. The next line reads this
        // state back, so the order matters.
        altTitle.Object.Active = string.IsNullOrEmpty(inText);
        descriptionHolder.Active = !altTitle.Object.Active;
    }

    /// <summary>
    /// Expects inPart as a fraction: the callers multiply by 0.01, so a progress of 45 arrives as
    /// 0.45.
    /// </summary>
    void ShowProgress(int inStars, int inAllStars, float inPart)
    {
        // Without any stars to earn, the row is hidden instead of showing 0/0.
        starsHolder.Active = inAllStars > 0;
        starsCounter.Value = $"{inStars}/{inAllStars}";
        progressPercentage.Value = $"{Percent.Of(inPart)}%";
        progressBarAnimator.SetProgress(inPart);
    }
}

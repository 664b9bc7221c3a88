/*
 * Shows one school year as a card that can be pressed, and reports the press with the card itself,
 * so that a listener can read Data. LevelCards takes cards from a pool, then calls Initialize,
 * adds its listener and calls BindData, in this order. The code therefore has to bear repeated
 * set-up of the same card.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.SignUp;

/// <summary>The card of a school year that can be chosen.</summary>
public sealed class LevelCardButton : SceneBehaviour
{
    public const float Width = 276, Height = 456;

    bool isInitialized;
    Box frame = null!;

    public event Action<LevelCardButton>? OnSelectLevel;

    public Button mainButton = null!;
    public Text label = null!;
    public Box background = null!;
    public Image picture = null!;

    public LevelModel? Data { get; private set; }

    public static LevelCardButton Build(Builder inInside)
    {
        var button = inInside.Push("Level", "", Look.White, new(Height, 40, 10, 44)).Width(Width);
        var card = button.Object.Add(new LevelCardButton { mainButton = button, label = button.Dress().Label! });
        card.label.Edge(Anchor.Bottom, 90, 16, 16, 24);
        var content = button.Dress().Content.Inside();
        card.frame = button.Inside().Box("Chosen", SkiaSharp.SKColors.Transparent, 49).Fill(-9, -9, -9, -9).Untouchable().Hidden();
        card.frame.Border = 9;
        card.frame.BorderColor = Look.Sun;
        card.background = content.Box("Plate", Look.Sand, 26).Fill(16, 16, 16, 134).Untouchable();
        // Has no size yet: LevelCards.Arrange sets it from the width that the card gets in its
        // row.
        card.picture = card.background.Inside().Image("Picture").Untouchable();
        return card;
    }

    public void Initialize()
    {
        // Without this check, a second call would add SelectLevel again, and one click would raise
        // OnSelectLevel twice.
        if (isInitialized) return;
        isInitialized = true;
        mainButton.OnClick += SelectLevel;
    }

    public void BindData(LevelModel inLevel, string inPicture, SubjectLook inLook)
    {
        Data = inLevel;
        // Removes the frame that a reused card may still have from an earlier choice.
        IsChosen = false;
        label.Value = inLevel.name;
        mainButton.Dress().Colours = Look.White with { Text = inLook.Lip };
        background.Color = inLook.Pale;
        picture.Picture = Host.Pictures.Get(inPicture);
    }

    /// <summary>Puts a frame around the chosen card.</summary>
    public bool IsChosen { set => frame.Object.Active = value; }

    public void SelectLevel() => OnSelectLevel?.Invoke(this);

    /// <summary>
    /// Drops the listeners, since LevelCards.Make adds one whenever it takes a card. The click
    /// handler from Initialize stays, which matches isInitialized remaining true.
    /// </summary>
    public override void ReleaseReferences() => OnSelectLevel = null;
}

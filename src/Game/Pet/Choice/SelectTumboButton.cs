/*
 * Builds one card of the pet row and changes its looks in two ways. SelectTumboDialog calls
 * Arrange whenever the row scrolls, so position, size and scenery follow the distance from the
 * middle gradually. Select and Unselect switch colours, shine and movement at once, even before
 * the card has reached the middle.
 */
using System.Numerics;
using Norvel.Figure;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Pet.Choice;

/// <summary>One of the pets in the row. In the middle of the row it is large and moves.</summary>
public sealed class SelectTumboButton : Component
{
    /// <summary>
    /// The dialog derives its spacing from these widths: 459 / 2 + 44 + 300 / 2 = 423.5 from the
    /// middle card to its neighbour.
    /// </summary>
    public const float SmallWidth = 300, LargeWidth = 459;
    const float SmallHeight = 352, LargeHeight = 580, SmallFigure = 0.58f, Lip = 8;

    Box face = null!, plate = null!;
    CanvasGroup ground = null!;
    ClipArea window = null!;
    ItemShineEffect shineEffect = null!;

    public int TumboId { get; private set; }
    public Button Button { get; private set; } = null!;
    public TumboFigure Figure { get; private set; } = null!;

    internal static SelectTumboButton Build(Builder inInside, int inPet)
    {
        var button = inInside.Button("Pet " + inPet, Look.Paper, 40).At(Anchor.Center).Size(SmallWidth, SmallHeight);
        var pet = button.Object.Add(new SelectTumboButton { Button = button, TumboId = inPet, face = button.Get<Box>()! });
        pet.face.LipColor = Look.PaperLip;
        var colours = TumboColours.Get(inPet);
        pet.plate = button.Inside().Box("Plate", colours.Inner, 28).Untouchable();
        // Cuts off the scenery at the plate's edge: the hill is 900 wide, the plate at most 459 -
        // 2 * 10 = 439.
        pet.window = pet.plate.Object.Add<ClipArea>();
        pet.ground = pet.plate.Inside().Group("Ground").Fill();
        var inside = pet.ground.Inside();
        pet.shineEffect = ItemShineEffect.Build(inside, "Shine", 760);
        inside.Box("Sun", SKColors.White.WithAlpha(150), 190).Size(380, 380).Untouchable();
        inside.Box("Hill", Look.Mix(colours.Inner, colours.Light, 0.6f), 300).At(Anchor.Bottom, 0, -460).Size(900, 600).Untouchable();
        pet.Figure = button.Inside().Tumbo("Tumbo", inPet).At(Anchor.Center).Size(352, 370);
        pet.Figure.TakesTaps = false;
        // The dialog unselects only the card that was chosen before, so the others get their
        // resting look here.
        pet.Unselect();
        return pet;
    }

    /// <param name="inNearness">1 in the middle of the row, 0 from the next pet on.</param>
    internal void Arrange(float inX, float inNearness)
    {
        Rect.AnchoredPosition = new Vector2(inX, 0);
        this.Size(float.Lerp(SmallWidth, LargeWidth, inNearness), float.Lerp(SmallHeight, LargeHeight, inNearness));
        // Must be set before the plate is filled, which reads it: at nearness 0.5 the inset is 13
        // and the lip 4, so the last inset is 17.
        face.Lip = Lip * (1 - inNearness);
        var inset = float.Lerp(16, 10, inNearness);
        plate.Fill(inset, inset, inset, inset + face.Lip);
        Figure.Rect.Scale = new Vector2(float.Lerp(SmallFigure, 1, inNearness));
        ground.Alpha = inNearness;
    }

    public void Select()
    {
        face.Color = Look.Sun;
        face.Shadow = Look.Lifted;
        window.Corner = plate.Corner = 32;
        shineEffect.PlayAnimation();
        Figure.IsStill = false;
        Figure.Play(TumboState.Happy);
    }

    public void Unselect()
    {
        face.Color = Look.Paper;
        face.Shadow = default;
        window.Corner = plate.Corner = 28;
        shineEffect.StopAnimation();
        Figure.Play(TumboState.Idle);
        Figure.IsStill = true;
    }
}

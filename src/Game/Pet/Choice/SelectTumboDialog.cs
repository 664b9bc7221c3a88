using System.Numerics;
using Norvel.Ui;

namespace Norvel.Pet.Choice;

/// <summary>The six pets in a row, which the pupil drags or moves with the arrows. The pet in the middle is large and counts as chosen.</summary>
public sealed class SelectTumboDialog : Component
{
    const float Pitch = SelectTumboButton.LargeWidth / 2 + Gap + SelectTumboButton.SmallWidth / 2, FarPitch = SelectTumboButton.SmallWidth + Gap;
    const float Gap = 44, MoveSeconds = 0.3f, Slow = 300;
    /// <summary>The ids of the pets from left to right, in every language.</summary>
    static readonly int[] order = [5, 1, 6, 2, 3, 4];

    readonly List<SelectTumboButton> selectTumboButtons = [];
    ScrollView scrollRect = null!;
    CanvasGroup touch = null!;
    Tween? moving;
    int selected = -1;

    public Button MoveLeftButton { get; private set; } = null!;
    public Button MoveRightButton { get; private set; } = null!;
    /// <summary>The row of pets, which scrolls. The arrow buttons are not part of it.</summary>
    public ScrollView Row => scrollRect;
    public SelectTumboButton Selected => selectTumboButtons[selected];

    internal static SelectTumboDialog Build(Builder inInside)
    {
        var dialog = inInside.Add<SelectTumboDialog>("Pets").Size(0, 0);
        dialog.scrollRect = inInside.ScrollAcross("Row").Edge(Anchor.Center, 664, inDistance: 52);
        var content = dialog.scrollRect.Content;
        (content.AnchorMin, content.AnchorMax) = (Vector2.Zero, Vector2.One);
        content.SizeDelta = new Vector2(Pitch * (order.Length - 1), 0);
        dialog.scrollRect.HorizontalBar!.Object.Destroy();
        dialog.scrollRect.HorizontalBar = null;
        dialog.touch = dialog.scrollRect.Object.Add<CanvasGroup>();
        foreach (var pet in order)
        {
            var button = SelectTumboButton.Build(dialog.scrollRect.Inside(), pet);
            button.Button.OnClick += () => dialog.MoveTo(dialog.selectTumboButtons.IndexOf(button));
            dialog.selectTumboButtons.Add(button);
        }
        dialog.MoveLeftButton = inInside.Tool("Left", "back", inSide: 128).At(Anchor.Bottom, -380, 116);
        dialog.MoveRightButton = inInside.Tool("Right", "next", inSide: 128).At(Anchor.Bottom, 380, 116);
        dialog.MoveLeftButton.OnClick += () => dialog.Step(-1);
        dialog.MoveRightButton.OnClick += () => dialog.Step(1);
        dialog.scrollRect.OnDragStarted += () => dialog.moving?.Kill();
        dialog.scrollRect.OnScrolled += _ => dialog.OnScroll();
        return dialog;
    }

    float Place { get => scrollRect.HorizontalPosition * (order.Length - 1); set => scrollRect.HorizontalPosition = value / (order.Length - 1); }

    bool IsMoving => moving is { IsRunning: true };

    /// <summary>Shows a pet in the middle of the row, without an animation.</summary>
    /// <param name="inPet">The id of the pet; 0 if the pupil has none yet.</param>
    public void Show(int inPet)
    {
        moving?.Kill();
        Place = Array.IndexOf(order, inPet) is >= 0 and var place ? place : 2;
        OnScroll();
    }

    public void LetTouch(bool inMay) => touch.BlocksPointer = inMay;

    /// <summary>Moves the row by one pet: 1 to the next one on the right, -1 to the left.</summary>
    public void Step(int inWay) => MoveTo((int)MathF.Round(Place) + inWay);

    void MoveTo(int inIndex)
    {
        var index = Math.Clamp(inIndex, 0, order.Length - 1);
        Select(index);
        moving?.Kill();
        scrollRect.Velocity = Vector2.Zero;
        moving = Host.Tweens.To(this, () => Place, value => Place = value, index, MoveSeconds).Ease(EaseType.QuadEaseInOut);
    }

    void Select(int inIndex)
    {
        MoveLeftButton.Interactable = inIndex > 0;
        MoveRightButton.Interactable = inIndex < order.Length - 1;
        if (selected == inIndex) return;
        if (selected >= 0) Selected.Unselect();
        selected = inIndex;
        Selected.Select();
    }

    void OnScroll()
    {
        var place = Place;
        for (var i = 0; i < selectTumboButtons.Count; i++)
        {
            var way = i - place;
            var far = Math.Max(0, MathF.Abs(way) - 1);
            selectTumboButtons[i].Arrange(Pitch * Math.Clamp(way, -1, 1) + MathF.Sign(way) * FarPitch * far, Math.Max(0, 1 - MathF.Abs(way)));
        }
        // While the pupil drags the row, the pet that is nearest to the middle is chosen.
        if (!IsMoving) Select(Math.Clamp((int)MathF.Round(place), 0, order.Length - 1));
    }

    /// <summary>Once the row has slowed down, moves the chosen pet exactly to the middle.</summary>
    protected override void OnUpdate()
    {
        if (IsMoving || scrollRect.IsDragged || MathF.Abs(scrollRect.Velocity.X) > Slow || MathF.Abs(Place - selected) < 0.002f) return;
        MoveTo(selected);
    }
}

using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// A letter wheel like that of a combination lock: the letters stand below each other, and one of them is in the slot. Finger and arrow keys turn the
/// wheel, and a tapped letter moves into the slot.
/// </summary>
public sealed class DraggableHolder : Control, IDragged, IPointerClick
{
    const float TurnSeconds = 0.2f;
    /// <summary>Up to this distance from the middle, a letter counts as in the slot. 1 is the distance between two letters.</summary>
    const float Reach = 0.35f;

    readonly List<DragLetter> letters = [];
    float place, grip, step;
    Tween? turning;

    /// <summary>The container for new letters.</summary>
    public CanvasGroup Column { get; private set; } = null!;
    public IReadOnlyList<DragLetter> Letters => letters;
    public bool IsHeld { get; private set; }
    /// <summary>The letter in the slot; null while the pupil holds the wheel between two letters.</summary>
    public DragLetter? Letter { get; private set; }
    /// <summary>The letter in the slot or, while there is none, the one that was there before.</summary>
    public DragLetter? LastLetter { get; private set; }

    public event Action? OnTurned;

    /// <summary>How far the wheel is turned from its first letter, counted in letters.</summary>
    float Place
    {
        get => place;
        set
        {
            place = value;
            Column.Rect.AnchoredPosition = new Vector2(0, place * step);
        }
    }

    internal static DraggableHolder AddTo(Box inWheel)
    {
        // An equal margin above and below keeps the letters centred and clear of the thick lower edge.
        var edge = inWheel.Lip;
        var window = inWheel.Inside().Group("Window").Fill(inWheel.Border, edge, inWheel.Border, edge);
        window.Object.Add<ClipArea>().Corner = inWheel.Corner;
        return inWheel.Object.Add(new DraggableHolder { Column = window.Inside().Group("Letters") });
    }

    public void Add(DragLetter inLetter) => letters.Add(inLetter);

    public void Arrange(Vector2 inLetter, float inFontSize)
    {
        step = inLetter.Y;
        for (var i = 0; i < letters.Count; i++)
        {
            letters[i].blockText.Size = inFontSize;
            letters[i].Size(inLetter.X, step).At(Anchor.Center, 0, -i * step);
        }
        Place = place;
    }

    /// <summary>Shuffles the letters and begins at the middle one. If two are in the middle, one of them is chosen at random.</summary>
    public void Shuffle()
    {
        Stop();
        Host.Random.Shuffle(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(letters));
        Arrange(letters[0].Rect.Size, letters[0].blockText.Size);
        var middle = (letters.Count - Host.Random.Next(2)) / 2;
        Place = middle;
        Put(letters[middle]);
    }

    /// <summary>Turns the wheel until the letter is in the slot.</summary>
    public void Turn(DragLetter inLetter)
    {
        Stop();
        turning = Host.Tweens.To(this, () => Place, value => Place = value, letters.IndexOf(inLetter), TurnSeconds).Ease(EaseType.QuadEaseOut);
        Put(inLetter);
    }

    public void TurnTo(string inValue)
    {
        if (letters.Find(letter => letter.Value == inValue) is { } letter) Turn(letter);
    }

    void Put(DragLetter? inLetter)
    {
        Letter = inLetter;
        LastLetter = inLetter ?? LastLetter;
        OnTurned?.Invoke();
    }

    void Stop()
    {
        turning?.Kill();
        IsHeld = false;
    }

    DragLetter Nearest => letters[(int)MathF.Round(place)];

    public void OnDragBegin(PointerEvent inEvent)
    {
        if (!IsInteractable || letters.Count == 0) return;
        Stop();
        IsHeld = true;
        grip = place * step - Rect.ToLocal(inEvent.PressPosition).Y;
        OnTurned?.Invoke();
    }

    public void OnDrag(PointerEvent inEvent)
    {
        if (!IsHeld) return;
        Place = Math.Clamp((Rect.ToLocal(inEvent.Position).Y + grip) / step, 0, letters.Count - 1);
        var letter = MathF.Abs(place - MathF.Round(place)) < Reach ? Nearest : null;
        if (letter != Letter) Put(letter);
    }

    public void OnDragEnd(PointerEvent inEvent)
    {
        if (IsHeld) Turn(Nearest);
    }

    public void OnPointerClick(PointerEvent inEvent)
    {
        // The end of a drag must not count as a tap.
        if (!IsInteractable || inEvent.IsDragging) return;
        var tapped = (int)MathF.Round(place - (Rect.ToLocal(inEvent.Position).Y - Rect.Center.Y) / step);
        if (tapped >= 0 && tapped < letters.Count) Turn(letters[tapped]);
    }

    public override bool OnKey(InputEvent inEvent)
    {
        if (inEvent.Key is not (Key.Up or Key.Down) || letters.Count == 0) return false;
        var next = letters.IndexOf(Letter!) + (inEvent.Key == Key.Down ? 1 : -1);
        if (!IsHeld && next >= 0 && next < letters.Count) Turn(letters[next]);
        return true;
    }

    public void Clear()
    {
        Stop();
        letters.Clear();
        (Letter, LastLetter, OnTurned) = (null, null, null);
    }
}

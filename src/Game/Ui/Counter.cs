using System.Globalization;

namespace Norvel.Ui;

/// <summary>Shows a number beside a picture. Its width follows the number.</summary>
public sealed class Counter : Component
{
    static readonly NumberFormatInfo grouped = new() { NumberGroupSeparator = "\u00A0" };

    int amount = int.MinValue;

    public Image Picture { get; internal set; } = null!;
    public Text Number { get; internal set; } = null!;

    /// <summary>Returns a number as pupils see it everywhere, with spaces between the thousands.</summary>
    public static string Format(int inAmount) => inAmount.ToString("#,0", grouped);

    public int Amount
    {
        get => amount;
        set
        {
            if (amount == value) return;
            amount = value;
            Number.Value = Format(value);
            Rect.Width = 70 + Number.PreferredWidth + 26;
        }
    }
}

/// <summary>A red number on a corner. It is hidden at 0.</summary>
public sealed class Badge : Component
{
    int count = -1;

    public Text Number { get; internal set; } = null!;

    public int Count
    {
        get => count;
        set
        {
            if (count == value) return;
            count = value;
            Number.Value = value > 9 ? "9+" : value.ToString(CultureInfo.InvariantCulture);
            Rect.Width = value > 9 ? 52 : 40;
            Object.Active = value > 0;
        }
    }

    /// <summary>Shows an exclamation mark in place of the number if something is missing. Otherwise hides the badge.</summary>
    public void Warn(bool inIsMissing)
    {
        Count = inIsMissing ? 1 : 0;
        Number.Value = "!";
    }
}

public sealed class Progress : Component
{
    float value;
    bool fromRight;

    public Box Fill { get; internal set; } = null!;

    /// <summary>The progress, from 0 to 1. Any value above 0 shows at least a round dot.</summary>
    public float Value
    {
        get => value;
        set { this.value = Math.Clamp(value, 0, 1); Show(); }
    }

    /// <summary>True when the bar fills from the right, as in Arabic.</summary>
    public bool FromRight
    {
        get => fromRight;
        set { fromRight = value; Show(); }
    }

    /// <summary>Lets the bar grow or shrink to a value, in place of an earlier one.</summary>
    public void GoTo(float inValue, float inSeconds)
    {
        Host.Tweens.Kill(this);
        Host.Tweens.To(this, () => Value, part => Value = part, inValue, inSeconds);
    }

    void Show()
    {
        var size = Rect.Size;
        // The ends stay round, whatever height the layout has given the bar.
        if (Get<Box>() is { } track) track.Corner = Fill.Corner = size.Y / 2;
        Fill.Object.Active = value > 0;
        Fill.At(new Reading(fromRight), Anchor.Left).Size(Math.Max(size.Y, size.X * value), size.Y);
    }

    protected override void OnCreated() => Show();
}

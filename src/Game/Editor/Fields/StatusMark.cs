/*
 * Build lays a number on a coloured ground and puts two badges on the same corner, a check and an
 * exclamation mark. SetIsValid then switches between them. Build itself doesn't choose one, so a
 * new mark needs a call of SetIsValid before its badges tell anything.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Fields;

/// <summary>The number of a field, with a mark on its corner that shows whether the field is complete.</summary>
public sealed class StatusMark : Component
{
    public const float Side = 44;
    const float Badge = 26;

    Text number = null!;
    Component valid = null!, warning = null!;

    public bool IsValid { get; private set; }
    /// <summary>
    /// Kept only in the label, which is empty after Build.
    /// </summary>
    public string Number { get => number.Value; set => number.Value = value; }

    public static StatusMark Build(Builder inInside, SKColor inGround)
    {
        var ground = inInside.Box("Number", inGround, 12).Size(Side, Side).Untouchable();
        var inside = ground.Inside();
        // Both badges get the same offset of 26 / 2 = 13 from the corner, so they cover each other
        // if both are active.
        var valid = BuildBadge(inside, "Valid", Look.Leaf).At(Anchor.UpperRight, Badge / 2, Badge / 2);
        valid.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("check", Look.Paper)).Size(18, 18).Untouchable();
        return ground.Object.Add(new StatusMark
        {
            number = inside.Text("Label", "", StaffLook.CaptionSize, 800, Look.Ink).Fill(),
            valid = valid,
            warning = BuildWarning(inside).At(Anchor.UpperRight, Badge / 2, Badge / 2),
        });
    }

    /// <summary>Builds the badge that marks something as incomplete.</summary>
    internal static Box BuildWarning(Builder inInside)
    {
        var badge = BuildBadge(inInside, "Warning", Look.Coral);
        badge.Inside().Text("Label", "!", StaffLook.CaptionSize, 800, Look.Paper).Fill();
        return badge;
    }

    static Box BuildBadge(Builder inInside, string inName, SKColor inColor) => inInside.Box(inName, inColor, 8).Size(Badge, Badge).Untouchable();

    public void SetIsValid(bool inStatus)
    {
        IsValid = inStatus;
        // The two badges get opposite states, so one is visible at a time.
        valid.Object.Active = inStatus;
        warning.Object.Active = !inStatus;
    }
}

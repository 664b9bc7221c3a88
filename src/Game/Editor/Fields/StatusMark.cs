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
    Box badge = null!;
    Component valid = null!, warning = null!;

    public bool IsValid { get; private set; }
    public string Number { get => number.Value; set => number.Value = value; }

    public static StatusMark Build(Builder inInside, SKColor inGround)
    {
        var ground = inInside.Box("Number", inGround, 12).Size(Side, Side).Untouchable();
        var inside = ground.Inside();
        var badge = inside.Box("Mark", Look.Leaf, 8).At(Anchor.UpperRight, Badge / 2, Badge / 2).Size(Badge, Badge).Untouchable();
        return ground.Object.Add(new StatusMark
        {
            number = inside.Text("Label", "", StaffLook.CaptionSize, 800, Look.Ink).Fill(),
            badge = badge,
            valid = badge.Inside().Image("Valid", inInside.Host.Pictures.Glyph("check", Look.Paper)).Size(18, 18).Untouchable(),
            warning = badge.Inside().Text("Warning", "!", StaffLook.CaptionSize, 800, Look.Paper).Fill(),
        });
    }

    public void SetIsValid(bool inStatus)
    {
        IsValid = inStatus;
        badge.Color = inStatus ? Look.Leaf : Look.Coral;
        valid.Object.Active = inStatus;
        warning.Object.Active = !inStatus;
    }
}

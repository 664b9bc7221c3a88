using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>
/// A row of controls, from left to right in every language. Stretching controls share the
/// width that the others leave; without any, the last control stands at the right end.
/// </summary>
public sealed class FieldRow : Component
{
    public const float Gap = 14;

    readonly List<(Component thing, bool stretches)> things = [];
    float arrangedFor;

    public static FieldRow Build(Builder inInside, string inName, float inStart = 0, float inEnd = 0) =>
        inInside.Add<FieldRow>(inName).Edge(Anchor.Top, StaffLook.Control, inStart, inEnd);

    public T Put<T>(T inThing, bool inStretches = false) where T : Component
    {
        things.Add((inThing, inStretches));
        return inThing;
    }

    public void Arrange()
    {
        arrangedFor = Rect.Width;
        var shown = things.FindAll(static t => t.thing.Object.Active);
        var stretching = shown.Count(static t => t.stretches);
        var free = arrangedFor - Gap * (shown.Count - 1) - shown.Sum(static t => t.stretches ? 0 : t.thing.Rect.Width);
        var (at, height) = (0f, StaffLook.Control);
        for (var i = 0; i < shown.Count; i++)
        {
            var (thing, stretches) = shown[i];
            if (stretches) thing.Width(free / stretching);
            (thing as EditedText)?.Fit();
            if (stretching == 0 && i > 0 && i == shown.Count - 1) at = arrangedFor - thing.Rect.Width;
            // Low controls are centred on the first line of text, high ones begin at the top.
            thing.At(Anchor.UpperLeft, at, -MathF.Max(0, (StaffLook.Control - thing.Rect.Height) / 2));
            at += thing.Rect.Width + Gap;
            height = MathF.Max(height, thing.Rect.Height);
        }
        Rect.Height = height;
    }

    protected override void OnLateUpdate()
    {
        if (MathF.Abs(Rect.Width - arrangedFor) > 0.5f) Arrange();
    }
}

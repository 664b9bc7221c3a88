namespace Norvel.Ui.Staff;

/// <summary>
/// Names from the whole to the part, such as level, subject and chapter. They are always arranged from the left, whatever their languages are.
/// </summary>
public sealed class StaffPath : Component
{
    const float Height = 48;

    float textSize;
    Anchor side;
    bool leadsOn;

    /// <param name="inSide">The alignment: Left or Center.</param>
    /// <param name="inLeadsOn">Whether there are arrows between the names, and the fourth one is highlighted as the destination.</param>
    internal static StaffPath Build(Builder inInside, string inName, float inTextSize, Anchor inSide, bool inLeadsOn)
    {
        var path = inInside.Add<StaffPath>(inName);
        (path.textSize, path.side, path.leadsOn) = (inTextSize, inSide, inLeadsOn);
        return path;
    }

    /// <summary>Shows the names up to the first one that is missing.</summary>
    public void Show(params string?[] inNames)
    {
        foreach (var old in Object.Children.ToArray()) old.Destroy();
        var line = this.Inside().Group("Line").At(side);
        if (side == Anchor.Left) line.Pivot(0, 0.5f);
        var at = 0f;
        for (var i = 0; i < inNames.Length && !string.IsNullOrEmpty(inNames[i]); i++)
        {
            if (i > 0) at += Separate(line.Inside(), at);
            at += Write(line.Inside(), inNames[i]!, at, leadsOn && i == 3);
        }
        line.Size(at, Height).Scaled(MathF.Min(1, Rect.Width / MathF.Max(1, at)));
    }

    float Separate(Builder inLine, float inAt)
    {
        const float Arrow = 24, Around = 14;
        if (!leadsOn) return Write(inLine, "/", inAt + textSize * 0.25f, false) + textSize * 0.5f;
        inLine.Image("Arrow", Host.Pictures.Glyph("next", StaffLook.Off)).At(Anchor.Left, inAt + Around).Size(Arrow, Arrow).Untouchable();
        return Arrow + 2 * Around;
    }

    float Write(Builder inLine, string inText, float inAt, bool inIsGoal)
    {
        var name = inLine.Text("Name", inText, textSize, inIsGoal ? 700 : 500, inIsGoal ? Look.Ink : Look.InkSoft, TextAnchor.MiddleLeft);
        var width = name.PreferredWidth + 1;
        name.At(Anchor.Left, inAt).Size(width, Height);
        return width;
    }
}

public static class StaffPathVerb
{
    public static StaffPath StaffPath(this Builder inInside, string inName, float inTextSize = StaffLook.TextSize, Anchor inSide = Anchor.Left, bool inLeadsOn = false) =>
        Staff.StaffPath.Build(inInside, inName, inTextSize, inSide, inLeadsOn);
}

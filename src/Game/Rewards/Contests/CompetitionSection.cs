using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Rewards.Contests;

public enum CompetitionSectionType
{
    CompetitionHistory = 0,
    CurrentCompetition = 1,
    NextCompetition = 2,
    /// <summary>Not used: a tab without a contest shows a note.</summary>
    EmptySection = 3
}

/// <summary>The content of one tab on the contests' screen.</summary>
public abstract class CompetitionSectionBase : Component
{
    /// <summary>The distances of the content from the sides, the top and the bottom of the screen.</summary>
    protected const float Edge = 48, Top = 185, Foot = 44;

    protected static PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>True when there is nothing to show in this tab.</summary>
    public abstract bool IsEmpty { get; }

    /// <summary>Updates the content to the current records.</summary>
    public abstract void UpdateSection();
}

static class ContestVerbs
{
    /// <summary>Adds a number with its label above it.</summary>
    public static Text Fact(this Builder inInside, string inName, string inLabel, SKColor inGround, SKColor inSoft, SKColor inInk)
    {
        var (plate, reading) = (inInside.Box(inName, inGround, 24).Untouchable(), Reading.Program);
        var label = plate.Inside().Text("Label", inLabel, 26, 600, inSoft, reading.Start).Edge(Anchor.Top, 36, 26, 12, 14);
        var value = plate.Inside().Text("Value", "", 42, 800, inInk, reading.Start).Edge(Anchor.Bottom, 56, 26, 12, 8);
        label.Overflow = value.Overflow = TextOverflow.Shrink;
        return value;
    }
}

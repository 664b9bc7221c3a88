/*
 * Rebuilds a row of clickable arrows from a list of types at every Show, and leaves the selection
 * in the arrows themselves, where the owner reads it.
 */
using Norvel.Exercises.Pieces;

namespace Norvel.Editor.Fields;

/// <summary>Shows the arrows of a path, one after the other.</summary>
sealed class ArrowsHolder() : PieceHolder(SelectableArrow.Side, 18, 20)
{
    readonly List<SelectableArrow> arrows = [];

    /// <summary>Raised when an arrow was selected or deselected.</summary>
    public event Action? OnSelection;

    public IEnumerable<SelectableArrow> Arrows => arrows;

    public static ArrowsHolder Build(Builder inInside, float inEdge) => Build(new ArrowsHolder(), inInside, "Steps", inEdge);

    public void Show(IReadOnlyList<ArrowType> inWay)
    {
        arrows.Clear();
        var inside = Begin();
        foreach (var type in inWay)
        {
            var arrow = SelectableArrow.Build(inside, type);
            // The state flips before the event is raised, so a listener that looks through Arrows
            // already finds the new selection.
            arrow.OnClickBodyArrow += () =>
            {
                arrow.IsSelected = !arrow.IsSelected;
                OnSelection?.Invoke();
            };
            arrows.Add(arrow);
        }
        if (inWay.Count == 0) AddNote("The path begins with the first arrow.");
        Finish();
    }
}

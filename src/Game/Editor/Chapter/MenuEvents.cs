namespace Norvel.Editor.Chapter;

/// <summary>The events of the exercise list, for all code that shows something of the chosen question.</summary>
public enum MenuEvents
{
    /// <summary>Raised with the question and the id of its exercise kind.</summary>
    OnSelectQuestion = 0,
    OnUnselectQuestion = 1,
}

namespace Norvel.Editor.Chapter;

/// <summary>What the list of exercises tells those who show a question.</summary>
public enum MenuEvents
{
    /// <summary>With the question and the id of its template.</summary>
    OnSelectQuestion = 0,
    OnUnselectQuestion = 1,
}

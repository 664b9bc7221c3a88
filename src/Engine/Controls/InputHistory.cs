using System.Globalization;

namespace Norvel.Engine;

/// <summary>Undoes and redoes typing, a word at a time.</summary>
sealed class InputHistory
{
    const int Longest = 100;

    readonly List<(string text, int caret)> past = [], future = [];
    int typedUpTo = -1;

    /// <summary>Call this before each change. Letters that are typed one after the other are undone together, but not a pasted text with them.</summary>
    public void Record(string inText, int inFrom, int inTo, string inTyped)
    {
        var isLetter = new StringInfo(inTyped).LengthInTextElements == 1;
        var goesOn = isLetter && inFrom == inTo && inFrom == typedUpTo && inTyped != " ";
        typedUpTo = isLetter ? inFrom + inTyped.Length : -1;
        future.Clear();
        if (goesOn) return;
        past.Add((inText, inTo));
        if (past.Count > Longest) past.RemoveAt(0);
    }

    public void Clear()
    {
        past.Clear();
        future.Clear();
        typedUpTo = -1;
    }

    public (string text, int caret)? Undo(string inText, int inCaret) => Step(past, future, inText, inCaret);
    public (string text, int caret)? Redo(string inText, int inCaret) => Step(future, past, inText, inCaret);

    (string text, int caret)? Step(List<(string text, int caret)> inFrom, List<(string text, int caret)> inTo, string inText, int inCaret)
    {
        typedUpTo = -1;
        if (inFrom.Count == 0) return null;
        inTo.Add((inText, inCaret));
        var step = inFrom[^1];
        inFrom.RemoveAt(inFrom.Count - 1);
        return step;
    }
}

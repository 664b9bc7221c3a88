namespace Norvel.Data;

public enum WordType { Static = 0, Line = 1, Field = 2, Decoy = 3, Word = 4 }

/// <summary>A piece of a paragraph while staff divide it into fixed words, answers and wrong words.</summary>
public sealed class WordModel
{
    string textValue = "";
    int order;
    WordType type;

    /// <summary>Raised whenever a value is set, even if it stays the same.</summary>
    public event Action? OnChanged;

    public string TextValue { get => textValue; set { textValue = value; OnChanged?.Invoke(); } }
    public int Order { get => order; set { order = value; OnChanged?.Invoke(); } }
    public WordType Type { get => type; set { type = value; OnChanged?.Invoke(); } }

    /// <summary>The id of the word's voice clip; 0 for none. Setting it doesn't raise <see cref="OnChanged"/>.</summary>
    public int AudioId { get; set; }
}

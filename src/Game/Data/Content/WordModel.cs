namespace Norvel.Data;

public enum WordType { Static = 0, Line = 1, Field = 2, Decoy = 3, Word = 4 }

/// <summary>A piece of a paragraph while staff cuts it into fixed words, answers and decoys.</summary>
public sealed class WordModel
{
    string textValue = "";
    int order;
    WordType type;

    /// <summary>Raised by every write, also by one that changes nothing.</summary>
    public event Action? OnChanged;

    public string TextValue { get => textValue; set { textValue = value; OnChanged?.Invoke(); } }
    public int Order { get => order; set { order = value; OnChanged?.Invoke(); } }
    public WordType Type { get => type; set { type = value; OnChanged?.Invoke(); } }

    /// <summary>The word's clip; 0 for none. Changes of it are not announced.</summary>
    public int AudioId { get; set; }
}

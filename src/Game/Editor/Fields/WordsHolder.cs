using Norvel.Ui;

namespace Norvel.Editor.Fields;

/// <summary>The pieces of a text.</summary>
sealed class WordsHolder() : PieceHolder(WordElement.Height, 14, 28)
{
    public event Action<WordModel>? OnClickWord, OnDelete;
    public event Action? OnChangeAudio;

    public static WordsHolder Build(Builder inInside, float inEdge) => Build(new WordsHolder(), inInside, "Words", inEdge);

    /// <param name="inVoices">The pieces that show a voice button.</param>
    /// <param name="inHint">The text shown while there is no piece.</param>
    public void Show(IReadOnlyList<WordModel> inWords, WordModel? inSelected, IEnumerable<WordModel> inVoices, string inHint)
    {
        var inside = Begin();
        foreach (var word in inWords)
        {
            var chip = WordElement.Build(inside, word, word == inSelected, inVoices.Contains(word), Reading.Chapter, LineWidth);
            chip.OnClick += () => OnClickWord?.Invoke(word);
            chip.OnDelete += () => OnDelete?.Invoke(word);
            chip.OnChangeAudio += () => OnChangeAudio?.Invoke();
        }
        if (inWords.Count == 0) AddNote(inHint);
        Finish();
    }
}

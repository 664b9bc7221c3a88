namespace Norvel.Content.Voices;

/// <param name="Number">0 for a text that isn't in the list yet.</param>
/// <param name="File">The file that needs the clip.</param>
/// <param name="Seconds">The exact length of the clip; 0 for as long as the words take.</param>
sealed record WantedClip(int Number, string File, string Place, int Language, string Text, int Seconds);

/// <summary>
/// The recorded clips, found by the text that they speak. clips/clips.txt lists their id, language and text. New ones are added at its end,
/// so ids never change.
/// </summary>
sealed class VoiceBook
{
    public const string ListFile = "clips/clips.txt";
    static readonly Dictionary<int, string> Languages = new() { [1] = "Arabic", [10] = "English", [14] = "French" };

    readonly Dictionary<(int Language, string Text), int> numbers = [];
    readonly List<WantedClip> missing = [];

    public VoiceBook(string inContentFolder, Faults inFaults)
    {
        var path = Path.Combine(inContentFolder, ListFile);
        var given = new HashSet<int>();
        foreach (var line in File.Exists(path) ? File.ReadAllLines(path) : [])
        {
            if (line == "" || line[0] == '#')
                continue;
            if (line.Split('\t') is not [var number, var language, var text] || !int.TryParse(number, out var id) || !int.TryParse(language, out var languageId))
            {
                inFaults.Add(ListFile, $"this line is not number, language, text: \"{line}\"");
                continue;
            }

            if (!given.Add(id))
                inFaults.Add(ListFile, $"the number {id} is given twice");
            if (!numbers.TryAdd((languageId, text), id))
                inFaults.Add(ListFile, $"\"{text}\" is listed twice");
            if (!File.Exists(FileOf(inContentFolder, id)))
                missing.Add(new WantedClip(id, ListFile, $"clip {id}", languageId, text, 0));
            var category = new ClipCategory { id = languageId, name = Languages.GetValueOrDefault(languageId, "") };
            Clips.Add(new Clip { id = id, text = text, index = Clips.Count, name = text.Length > 40 ? text[..40] : text, reference = "clip_" + id, category = category });
        }
    }

    public List<Clip> Clips { get; } = [];

    public static IEnumerable<ClipCategory> Categories => Languages.Select(language => new ClipCategory { id = language.Key, name = language.Value });

    /// <summary>Texts that pupils should hear but that aren't recorded yet, and listed clips whose file is missing.</summary>
    public IReadOnlyList<WantedClip> Missing => missing;

    public static string FileOf(string inContentFolder, int inNumber) => Path.Combine(inContentFolder, "clips", inNumber + ".ogg");

    /// <param name="inFile">The file that needs the clip.</param>
    /// <param name="inPlace">The position in that file.</param>
    /// <param name="inSeconds">Exact length of a new clip in seconds; 0 for as long as the words take.</param>
    public int GetId(int inLanguage, string inText, string inFile, string inPlace, int inSeconds = 0)
    {
        // Line breaks and non-breaking spaces make no difference to the spoken text.
        var text = inText.Replace('\n', ' ').Replace('\u00a0', ' ').Trim();
        var id = numbers.GetValueOrDefault((inLanguage, text));
        if (id == 0 && !text.Any(char.IsLetter))
            return 0;
        var at = missing.FindIndex(wish => wish.Language == inLanguage && wish.Text == text);
        if (at < 0 && id == 0)
            missing.Add(new WantedClip(0, inFile, inPlace, inLanguage, text, inSeconds));
        else if (at >= 0 && inSeconds > 0)
            missing[at] = missing[at] with { Seconds = inSeconds };
        return id;
    }
}

namespace Norvel.Editor.Fields;

/// <summary>What authors read above a field and beside its switch: no field says by itself what it is for.</summary>
/// <param name="On">Beside the switch: what it means when it is on. None where the switch marks a right answer, and empty where it means nothing and is hidden.</param>
/// <param name="Hint">Stands in its text while that is empty.</param>
/// <param name="IsSilent">No pupil would ever hear a voice there.</param>
/// <param name="HasOneVoice">A single voice reads the whole text: its pieces have none of their own.</param>
/// <param name="HasFont">Pupils see its text in the font that authors choose.</param>
/// <param name="IsSought">Pupils have to find its text: before that they neither read nor hear it. The recording of lessons goes by this.</param>
/// <param name="IsWritten">The game can't use it without a text, whoever speaks there.</param>
/// <param name="IsTask">It says what is to be done, and is marked as long as it is empty.</param>
/// <param name="IsTypedWhenOff">Pupils write its text themselves while the switch is off: no voice tells it then.</param>
public sealed record FieldHeading(string Title, string? On = null, string Hint = "Text", bool IsSilent = false, bool HasOneVoice = false, bool HasFont = false, bool IsSought = false, bool IsWritten = false, bool IsTask = false, bool IsTypedWhenOff = false)
{
    const string Typed = "Pupils write this";

    static readonly FieldHeading
        answers = new("Answers"), statement = new("Statement", IsTask: true), pairs = new("Pairs"), picture = new("Picture"), text = new("Text"), title = new("Title"), sections = new("Sections"),
        gaps = new("Text with gaps"), decoys = new("Wrong words"), sentence = new("Sentence, word by word"), speakers = new("Who speaks"),
        result = new("Result", IsSilent: true, IsSought: true), unit = new("Unit", Typed, IsSilent: true), models = new("Model answers"),
        word = new("Word", IsSilent: true, IsSought: true), letters = new("Wrong letters", IsSilent: true),
        places = new("Places", "Given", IsWritten: true, IsTypedWhenOff: true), zones = new("Zones"), typing = new("Typing", "Numbers only");

    static readonly Dictionary<TemplateName, FieldHeading[]> fields = new()
    {
        [TemplateName.SortingPhrases] = [new("Phrases, in the right order")],
        [TemplateName.SelectPhrases] = [answers with { HasFont = true }],
        [TemplateName.TrueOrFalse] = [statement, answers],
        [TemplateName.SelectPictures] = [answers],
        [TemplateName.SortingPictures] = [new("Places", "Number the places"), new("In the right order")],
        [TemplateName.ConnectImageToImage] = [pairs],
        [TemplateName.ConnectTextToText] = [pairs],
        [TemplateName.ConnectImageToText] = [pairs],
        [TemplateName.CompleteParagraphByWriting] = [gaps with { HasOneVoice = true }, picture],
        [TemplateName.CompleteParagraphBySentence] = [gaps, decoys, picture],
        [TemplateName.CorrectMistake] = [new("Parts of the sentence", "The mistake", IsWritten: true)],
        [TemplateName.WriteOnPicture] = [picture, typing, places],
        [TemplateName.SelectNumber] = [answers],
        [TemplateName.SelectSentence] = [picture, answers with { HasFont = true }],
        [TemplateName.InstallPhrase] = [sentence, decoys, picture],
        [TemplateName.NumericalExpression] = [new("Calculations", Hint: "Text above the calculation")],
        [TemplateName.MathApproach] = [new("Calculation, shown as correction", IsSought: true), new("Text before the result"), result, unit, models],
        [TemplateName.SortingNumbers] = [new("Places", "Number the places"), new("In the right order")],
        [TemplateName.WriteWord] = [word, letters],
        [TemplateName.DirectionArrows] = [picture, new("What to do", IsTask: true), new("Path")],
        [TemplateName.TableC1] = [new("Heading on the right", IsTask: true), new("Heading on the left", IsTask: true), new("Pictures (1 right, 2 left)", "")],
        [TemplateName.DragLetterFormWord] = [word, letters],
        [TemplateName.WriteExplanation] = [picture, new("Question", IsTask: true), models],
        [TemplateName.WriteNumber] = [new("Number", IsSought: true)],
        [TemplateName.CreateSummary] = [title, new("Direction", "From right to left"), sections],
        [TemplateName.SelectWord] = [text with { IsSilent = true }],
        [TemplateName.MatchCards] = [new("Seconds the cards stay open", IsSilent: true), pairs],
        [TemplateName.CrossWords] = [new("Board"), new("Clues across"), new("Clues down")],
        [TemplateName.DisassembleSentence] = [text with { HasOneVoice = true }],
        [TemplateName.FillInTables] = [new("Order", "Words must stand in the order given here"), new("Columns")],
        [TemplateName.CompleteFields] = [new("Picture", "Without lines"), new("Labels")],
        [TemplateName.ViewImage] = [picture, text],
        [TemplateName.ForTesting] = [text],
        [TemplateName.ReadText] = [title, picture, text, sections],
        [TemplateName.ViewPDF] = [new("Web address of the exam (https://…)", IsSilent: true), new("Web address of the correction (https://…)", IsSilent: true)],
        [TemplateName.Story] = [title, picture, text, sections],
        [TemplateName.TrueFalseImage] = [statement, answers],
        [TemplateName.SelectAudioTemplate] = [picture, answers],
        [TemplateName.SelectZoneTemplate] = [new("Picture", ""), zones],
        [TemplateName.SelectImageDialogTemplate] = [new("What is said", "In a bubble", HasFont: true, IsTask: true), answers],
        [TemplateName.ConnectFontPhrasesTemplate] = [picture, new("Second font", "Voices in its column"), new("Words", IsWritten: true)],
        [TemplateName.CompleteDialogPhraseTemplate] = [gaps, decoys, speakers],
        [TemplateName.InstallPhraseDialogTemplate] = [sentence, decoys, speakers],
        [TemplateName.SelectOnImageTemplate] = [picture, zones],
        [TemplateName.DragMultipleImageTemplate] = [picture, new("Places")],
        [TemplateName.WriteOnPictures] = [typing, new("Pictures")],
    };

    static readonly Dictionary<TemplateName, FieldHeading[]> inside = new()
    {
        [TemplateName.CorrectMistake] = [new("Corrections", IsWritten: true)],
        [TemplateName.NumericalExpression] = [.. new[] { "First number", "Sign", "Second number", "Result", "Unit" }.Select(static name => new FieldHeading(name, Typed, IsSilent: true))],
        [TemplateName.FillInTables] = [new("Words", "In its place")],
        [TemplateName.DragMultipleImageTemplate] = [new("Pictures", "Belongs here")],
        [TemplateName.WriteOnPictures] = [places],
    };

    public bool IsAnswer => On == null;
    /// <summary>Whether pupils can hear its voice.</summary>
    public bool IsHeard(bool inIsOn) => !IsSilent && (inIsOn || !IsTypedWhenOff);
    /// <summary>Whether a voice is enough, without a text.</summary>
    public bool MayBeSpoken => !IsSilent && !IsSought && !IsWritten;
    public bool HidesSwitch => On == "";
    public string WordFor(bool inIsOn) => On ?? (inIsOn ? "Right" : "Wrong");

    /// <summary>The pieces of a text that show their voice: words that speak for themselves, the one that reads the whole text, and any that was given a voice before, so that it can be removed.</summary>
    public IEnumerable<WordModel> VoicesIn(IReadOnlyCollection<WordModel> inText)
    {
        var reader = WordGaps.ReaderOf(inText, !HasOneVoice);
        return inText.Where(piece => piece.AudioId > 0 || !IsSilent && (piece == reader || !HasOneVoice && piece.Type is not (WordType.Static or WordType.Line)));
    }

    /// <summary>The heading for the field at this place. The last one of a kind serves all further places.</summary>
    public static FieldHeading Of(TemplateName inTemplate, int inPlace, bool inIsInside)
    {
        var found = (inIsInside ? inside : fields).GetValueOrDefault(inTemplate) ?? [new("Fields")];
        return found[Math.Min(inPlace, found.Length - 1)];
    }
}

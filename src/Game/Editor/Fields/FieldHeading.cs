using Norvel.Exercises;

namespace Norvel.Editor.Fields;

/// <summary>The heading of a field, and what its switch, its text and its voice mean in its exercise kind.</summary>
/// <param name="On">
/// The text beside the switch, which says what the switch means when it is on.
/// Null if the switch marks a right answer; empty if the switch has no meaning and is hidden.
/// </param>
/// <param name="Hint">Shown in the input field while it is empty.</param>
/// <param name="IsSilent">True if pupils would never hear a voice there.</param>
/// <param name="HasOneVoice">True if a single voice clip reads the whole text, so that its pieces have none of their own.</param>
/// <param name="HasFont">True if the author can choose the font in which pupils see the text.</param>
/// <param name="IsSought">
/// True if pupils have to find the text, and can neither read nor hear it before. The sample course then has no voice clip for it.
/// </param>
/// <param name="IsWritten">True if the game needs a text there, even if the field has a voice.</param>
/// <param name="IsTask">True if the field tells pupils what to do. It is marked as long as it is empty.</param>
/// <param name="IsTypedWhenOff">True if pupils type the text themselves while the switch is off. No voice may reveal it then.</param>
/// <param name="Fits">Returns whether pupils can use this text. Null if any text will do.</param>
public sealed record FieldHeading(string Title, string? On = null, string Hint = "Text", bool IsSilent = false, bool HasOneVoice = false,
    bool HasFont = false, bool IsSought = false, bool IsWritten = false, bool IsTask = false, bool IsTypedWhenOff = false,
    Predicate<string>? Fits = null)
{
    const string Typed = "Pupils write this";

    static readonly FieldHeading
        answers = new("Answers"), ordered = new("Answers, shown in this order"), statement = new("Statement", IsTask: true), pairs = new("Pairs"), picture = new("Picture"), text = new("Text"), title = new("Title"), sections = new("Sections"),
        gaps = new("Text with gaps"), decoys = new("Wrong words"), sentence = new("Sentence, word by word"), speakers = new("Who speaks"),
        result = new("Result", IsSilent: true, IsSought: true), unit = new("Unit", Typed, IsSilent: true), models = new("Model answers"),
        word = new("Word", IsSilent: true, IsSought: true), letters = new("Wrong letters", Hint: "Without commas, such as aep", IsSilent: true),
        places = new("Places", "Given", IsWritten: true, IsTypedWhenOff: true), zones = new("Zones"), typing = new("Typing", "Numbers only"),
        exam = new("Web address of the exam (https://…)", IsSilent: true, Fits: ExternalAddress.IsWeb),
        clues = new("Clues across", Fits: static text => CrosswordClues.Read(text).All(static entry => entry.clue.Length > 0));

    static readonly Dictionary<TemplateName, FieldHeading[]> fields = new()
    {
        [TemplateName.SortingPhrases] = [new("Phrases, in the right order")],
        [TemplateName.SelectPhrases] = [ordered with { HasFont = true }],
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
        [TemplateName.SelectSentence] = [picture, ordered with { HasFont = true }],
        [TemplateName.InstallPhrase] = [sentence, decoys, picture],
        [TemplateName.NumericalExpression] = [new("Calculations", Hint: "Text above the calculation")],
        [TemplateName.MathApproach] = [new("Calculation, shown as correction", IsSought: true), new("Text before the result"), result, unit, models],
        [TemplateName.SortingNumbers] = [new("Places", "Number the places"), new("In the right order")],
        [TemplateName.WriteWord] = [word, letters],
        [TemplateName.DirectionArrows] = [picture, new("What to do", IsTask: true), new("Path")],
        [TemplateName.TableC1] = [new("Heading on the right", IsTask: true), new("Heading on the left", IsTask: true), new("Pictures (1 right, 2 left)", "")],
        [TemplateName.DragLetterFormWord] = [word, letters],
        [TemplateName.WriteExplanation] = [picture, new("Question", IsTask: true), models],
        [TemplateName.WriteNumber] = [new("Number", IsSought: true, Fits: TypedText.FitsKeys)],
        [TemplateName.CreateSummary] = [title, new("Direction", "From right to left"), sections],
        [TemplateName.SelectWord] = [text with { IsSilent = true }],
        [TemplateName.MatchCards] = [new("Seconds the cards stay open", IsSilent: true), pairs],
        [TemplateName.CrossWords] = [new("Board"), clues, clues with { Title = "Clues down" }],
        [TemplateName.DisassembleSentence] = [text with { HasOneVoice = true }],
        [TemplateName.FillInTables] = [new("Order", "Words must stand in the order given here"), new("Columns")],
        [TemplateName.CompleteFields] = [new("Picture", "Without lines"), new("Labels")],
        [TemplateName.ViewImage] = [picture, text],
        [TemplateName.ForTesting] = [text],
        [TemplateName.ReadText] = [title, picture, text, sections],
        [TemplateName.ViewPDF] = [exam, exam with { Title = "Web address of the correction (https://…)" }],
        [TemplateName.Story] = [title, picture, text, sections],
        [TemplateName.TrueFalseImage] = [statement, answers],
        [TemplateName.SelectAudioTemplate] = [picture, ordered],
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
    /// <summary>Whether pupils can hear the field's voice.</summary>
    public bool IsHeard(bool inIsOn) => !IsSilent && (inIsOn || !IsTypedWhenOff);
    /// <summary>Whether the field can have a voice instead of a text.</summary>
    public bool MayBeSpoken => !IsSilent && !IsSought && !IsWritten;
    public bool HidesSwitch => On == "";
    public string WordFor(bool inIsOn) => On ?? (inIsOn ? "Right" : "Wrong");

    /// <summary>
    /// Returns the pieces of a text that show a voice button: those that can have a voice of their own, the piece
    /// whose voice reads the whole text, and all that already have a voice clip, so that it can be removed.
    /// </summary>
    public IEnumerable<WordModel> VoicesIn(IReadOnlyCollection<WordModel> inText)
    {
        var reader = WordGaps.ReaderOf(inText, !HasOneVoice);
        return inText.Where(piece => piece.AudioId > 0 || !IsSilent && (piece == reader || !HasOneVoice && piece.Type is not (WordType.Static or WordType.Line)));
    }

    /// <summary>Returns the heading for the field at this position. The last heading of an exercise kind serves all further positions.</summary>
    public static FieldHeading Of(TemplateName inTemplate, int inPlace, bool inIsInside)
    {
        var found = (inIsInside ? inside : fields).GetValueOrDefault(inTemplate) ?? [new("Fields")];
        return found[Math.Min(inPlace, found.Length - 1)];
    }
}

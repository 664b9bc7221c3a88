/*
 * Connects the names of exercise kinds and answer pieces with the functions that build them, and
 * answers questions about exercises that are still being written. Register hands the builders of
 * both tables to the asset catalogue; BlocksSystem later asks KeyOf for the same key when it has
 * no idle piece to reuse. The author checks read only the table of exercise kinds. WhyUnknown
 * accepts any reference, but IsPlaced, and WhatIsMissing for a question with fields, index the
 * table directly and throw a KeyNotFoundException for an unknown one, so a doubtful reference has
 * to pass WhyUnknown first.
 */
using Norvel.Exercises.Pieces;
using Norvel.Templates;

namespace Norvel.Exercises;

/// <summary>The exercise kinds and the kinds of pieces, by name. Each new kind needs one line here.</summary>
static class ExerciseAssets
{
    /// <param name="Missing">Returns what the author still has to do before the question can be played, judged by the stored data; null if nothing is
    /// missing.</param>
    /// <param name="IsPlaced">For exercises with places on a picture: whether the author has marked these places.</param>
    sealed record Kind(Func<Builder, TemplateBase> Build, Func<QuestionModel, string?> Missing, Func<QuestionModel, bool>? IsPlaced = null);

    /// <summary>The exercise kinds by their references in "templates.json".</summary>
    static readonly Dictionary<string, Kind> Templates = new()
    {
        [nameof(SelectPhrasesTemplate)] = new(SelectPhrasesTemplate.Build, SelectPhrasesTemplate.Missing),
        [nameof(SelectNumberTemplate)] = new(SelectNumberTemplate.Build, SelectNumberTemplate.Missing),
        [nameof(SelectImageTemplate)] = new(SelectImageTemplate.Build, SelectImageTemplate.Missing),
        [nameof(SelectSentenceTemplate)] = new(SelectSentenceTemplate.Build, SelectSentenceTemplate.Missing),
        [nameof(SelectAudioTemplate)] = new(SelectAudioTemplate.Build, SelectAudioTemplate.Missing),
        [nameof(SelectZoneTemplate)] = new(SelectZoneTemplate.Build, SelectZoneTemplate.Missing, SelectZoneTemplate.IsPlaced),
        [nameof(SelectOnImageTemplate)] = new(SelectOnImageTemplate.Build, SelectOnImageTemplate.Missing, SelectOnImageTemplate.IsPlaced),
        [nameof(SelectImageDialogTemplate)] = new(SelectImageDialogTemplate.Build, SelectImageDialogTemplate.Missing),
        [nameof(SelectWordsTemplate)] = new(SelectWordsTemplate.Build, SelectWordsTemplate.Missing),
        [nameof(TrueOrFalseTemplate)] = new(TrueOrFalseTemplate.Build, TrueOrFalseTemplate.Missing),
        [nameof(TrueOrFalseImageTemplate)] = new(TrueOrFalseImageTemplate.Build, TrueOrFalseImageTemplate.Missing),
        [nameof(DisassembleSentenceTemplate)] = new(DisassembleSentenceTemplate.Build, DisassembleSentenceTemplate.Missing),
        [nameof(InstallPhraseTemplate)] = new(InstallPhraseTemplate.Build, InstallPhraseTemplate.Missing),
        [nameof(InstallPhraseDialogTemplate)] = new(InstallPhraseDialogTemplate.Build, InstallPhraseDialogTemplate.Missing),
        [nameof(CompleteDialogPhraseTemplate)] = new(CompleteDialogPhraseTemplate.Build, CompleteDialogPhraseTemplate.Missing),
        [nameof(CorrectMistakeTemplate)] = new(CorrectMistakeTemplate.Build, CorrectMistakeTemplate.Missing),
        [nameof(MatchCardsTemplate)] = new(MatchCardsTemplate.Build, MatchCardsTemplate.Missing),
        [nameof(DirectionArrowsTemplate)] = new(DirectionArrowsTemplate.Build, DirectionArrowsTemplate.Missing),
        [nameof(SortingPhrasesTemplate)] = new(SortingPhrasesTemplate.Build, SortingPhrasesTemplate.Missing),
        [nameof(SortingImagesTemplate)] = new(SortingImagesTemplate.Build, SortingImagesTemplate.Missing),
        [nameof(SortingNumbersTemplate)] = new(SortingNumbersTemplate.Build, SortingNumbersTemplate.Missing),
        [nameof(SelectByColumnOneTemplate)] = new(SelectByColumnOneTemplate.Build, SelectByColumnOneTemplate.Missing),
        [nameof(ConnectPhrasesTemplate)] = new(ConnectPhrasesTemplate.Build, ConnectPhrasesTemplate.Missing),
        [nameof(ConnectFontPhrasesTemplate)] = new(ConnectFontPhrasesTemplate.Build, ConnectFontPhrasesTemplate.Missing),
        [nameof(ConnectImageToTextTemplate)] = new(ConnectImageToTextTemplate.Build, ConnectImageToTextTemplate.Missing),
        [nameof(ConnectImagesTemplate)] = new(ConnectImagesTemplate.Build, ConnectImagesTemplate.Missing),
        [nameof(CompleteParagraphBySentences)] = new(CompleteParagraphBySentences.Build, CompleteParagraphBySentences.Missing),
        [nameof(CompleteParagraphByWriting)] = new(CompleteParagraphByWriting.Build, CompleteParagraphByWriting.Missing),
        [nameof(WriteOnPictureTemplate)] = new(WriteOnPictureTemplate.Build, WriteOnPictureTemplate.Missing, WriteOnPictureTemplate.IsPlaced),
        [nameof(WriteOnPicturesTemplate)] = new(WriteOnPicturesTemplate.Build, WriteOnPicturesTemplate.Missing),
        [nameof(CrossWordTemplate)] = new(CrossWordTemplate.Build, CrossWordTemplate.Missing),
        [nameof(WriteWordTemplate)] = new(WriteWordTemplate.Build, WriteWordTemplate.Missing),
        [nameof(DragLetterFormWordTemplate)] = new(DragLetterFormWordTemplate.Build, DragLetterFormWordTemplate.Missing),
        [nameof(NumericalExpressionsTemplate)] = new(NumericalExpressionsTemplate.Build, NumericalExpressionsTemplate.Missing),
        [nameof(MathApproachTemplate)] = new(MathApproachTemplate.Build, MathApproachTemplate.Missing),
        [nameof(WriteExplanationTemplate)] = new(WriteExplanationTemplate.Build, static _ => null),
        [nameof(WriteNumberTemplate)] = new(WriteNumberTemplate.Build, WriteNumberTemplate.Missing),
        [nameof(CompleteFieldsTemplate)] = new(CompleteFieldsTemplate.Build, CompleteFieldsTemplate.Missing, CompleteFieldsTemplate.IsPlaced),
        [nameof(DragMultipleImageTemplate)] = new(DragMultipleImageTemplate.Build, DragMultipleImageTemplate.Missing, DragMultipleImageTemplate.IsPlaced),
        [nameof(FillInTablesTemplate)] = new(FillInTablesTemplate.Build, FillInTablesTemplate.Missing),
        [nameof(CreateSummaryTemplate)] = new(CreateSummaryTemplate.Build, CreateSummaryTemplate.Missing),
        [nameof(ViewImageTemplate)] = new(ViewImageTemplate.Build, ViewImageTemplate.Missing),
        [nameof(ForTestingTemplate)] = new(ForTestingTemplate.Build, ForTestingTemplate.Missing),
        [nameof(ReadTextTemplate)] = new(ReadTextTemplate.Build, ReadTextTemplate.Missing),
        [nameof(ViewPDFTemplate)] = new(ViewPDFTemplate.Build, ViewPDFTemplate.Missing),
        [nameof(StoryTemplate)] = new(StoryTemplate.Build, StoryTemplate.Missing),
    };

    /// <summary>
    /// The keys are the texts of BlockName members: nameof gives the same text here as ToString
    /// gives in KeyOf. The class that is built may have another name, as CurvedLine builds a
    /// CurvedLineRenderer, but it must fit the type that callers pass to BlocksSystem.GetBlock,
    /// which otherwise throws. Two names may share a builder, as SelectablePhrase and
    /// DynamicSelectablePhrase do; they still have separate catalogue keys and separate queues of
    /// idle pieces. A second line with the same key would silently replace the first, because this
    /// form of initializer assigns instead of adding.
    /// </summary>
    static readonly Dictionary<string, Func<Builder, BlockBase>> Pieces = new()
    {
        [nameof(BlockName.SelectablePhrase)] = SelectablePhraseBlock.Build,
        [nameof(BlockName.DynamicSelectablePhrase)] = SelectablePhraseBlock.Build,
        [nameof(BlockName.SelectableImage)] = SelectableImageBlock.Build,
        [nameof(BlockName.SelectableNumber)] = SelectableNumberBlock.Build,
        [nameof(BlockName.SelectableWord)] = SelectableWordBlock.Build,
        [nameof(BlockName.SelectableAudioBlock)] = SelectableAudioBlock.Build,
        [nameof(BlockName.SelectableDragZone)] = SelectableDragZone.Build,
        [nameof(BlockName.DialogBlock)] = DialogBlock.Build,
        [nameof(BlockName.StaticSentenceBlock)] = StaticSentenceBlock.Build,
        [nameof(BlockName.SlotSeparatorBlock)] = SlotSeparatorBlock.Build,
        [nameof(BlockName.DraggableSeparatorBlock)] = DraggableSeparatorBlock.Build,
        [nameof(BlockName.WordBlock)] = WordBlock.Build,
        [nameof(BlockName.CardBlock)] = SelectableCardBlock.Build,
        [nameof(BlockName.ArrowBlock)] = ArrowBlock.Build,
        [nameof(BlockName.ConnectPhrase)] = ConnectPhraseBlock.Build,
        [nameof(BlockName.SquareSlot)] = Slot.Build,
        [nameof(BlockName.DragImage)] = DragImageBlock.Build,
        [nameof(BlockName.DragNumber)] = DragNumberBlock.Build,
        [nameof(BlockName.ColSelect1ImageBlock)] = ColSelect1ImageBlock.Build,
        [nameof(BlockName.PhraseBlock)] = PhraseBlock.Build,
        [nameof(BlockName.ConnectBlock)] = ConnectBlock.Build,
        [nameof(BlockName.ImageConnectBlock)] = ImageConnectBlock.Build,
        [nameof(BlockName.ConnectImage)] = ConnectImageBlock.Build,
        [nameof(BlockName.CurvedLine)] = CurvedLineRenderer.Build,
        [nameof(BlockName.ParagraphStaticWord)] = StaticParagraphBlock.Build,
        [nameof(BlockName.ParagraphStaticSlot)] = SlotParagraphBlock.Build,
        [nameof(BlockName.ParagraphDraggableBlock)] = DraggableParagraphBlock.Build,
        [nameof(BlockName.DraggableOption)] = DraggableOption.Build,
        [nameof(BlockName.SlotDropBlock)] = SlotDropBlock.Build,
        [nameof(BlockName.DragAnswerBlocksHolder)] = DragAnswerBlocksHolder.Build,
        [nameof(BlockName.ColumnBlock)] = ColumnBlock.Build,
        [nameof(BlockName.CaseBlock)] = CaseBlock.Build,
        [nameof(BlockName.DragOption)] = DragOption.Build,
        [nameof(BlockName.ParagraphInputField)] = InputParagraphElement.Build,
        [nameof(BlockName.InputFieldBlock)] = InputFieldBlock.Build,
        [nameof(BlockName.DraggableImageBlock)] = DraggableImageBlock.Build,
        [nameof(BlockName.LetterBlock)] = LetterBlock.Build,
        [nameof(BlockName.LetterSlot)] = LetterSlot.Build,
        [nameof(BlockName.DragLetter)] = DragLetter.Build,
        [nameof(BlockName.ExpressionBlock)] = ExpressionBlock.Build,
        [nameof(BlockName.LinkedZoneHolder)] = LinkedZoneHolder.Build,
        [nameof(BlockName.TextImage)] = TextImageBlock.Build,
        [nameof(BlockName.EmptyLine)] = EmptyLine.Build,
        [nameof(BlockName.CharacterInputBlock)] = CharacterInputBlock.Build,
        [nameof(BlockName.EmptyCharacterBlock)] = EmptyCharacterBlock.Build,
    };

    /// <summary>
    /// This is a live view of the table's keys, not a copy. Dictionary promises no order, so
    /// callers that need one have to sort.
    /// </summary>
    public static IEnumerable<string> References => Templates.Keys;

    /// <summary>
    /// Returns an error message if no exercise kind in this class has the reference. The message also names the kinds that "templates.json" lacks,
    /// because the reference may be a misspelling of one of them.
    /// </summary>
    /// <param name="inKnown">All references that "templates.json" names.</param>
    /// <returns>Null if the exercise kind exists.</returns>
    public static string? WhyUnknown(string inReference, IEnumerable<string> inKnown)
    {
        // A kind that exists here passes even if inKnown lacks it. The comparison is exact,
        // including upper and lower case: "selectwordstemplate" would not be found.
        if (Templates.ContainsKey(inReference)) return null;
        // Except keeps the references of this class that inKnown does not contain. If the json
        // file says "SelectWordTemplate" and names all other kinds correctly, the only stranger is
        // SelectWordsTemplate, which points straight at the misspelling. If inKnown is empty, all
        // kinds are listed.
        var strangers = string.Join(", ", References.Except(inKnown));
        // The parentheses around the condition are needed because + binds more tightly than the
        // conditional operator. Without strangers the message ends after the class name, so a
        // reference that is simply new gets no misleading hint.
        return $"{inReference} has no line in {nameof(ExerciseAssets)}" + (strangers.Length > 0 ? $"; no kind in templates.json has the reference {strangers}" : "");
    }

    /// <returns>A sentence for the question's author; null when the question can be played.</returns>
    public static string? WhatIsMissing(string inReference, QuestionModel inQuestion) =>
        // The game leaves out questions without fields, even if their exercise kind requires nothing.
        inQuestion.Fields.Count == 0 ? "It has no fields yet." : Templates[inReference].Missing(inQuestion);

    /// <summary>
    /// A kind without places on a picture has no IsPlaced function, so the call yields null, and
    /// null != false is true: there is nothing to mark, and the question counts as placed. For
    /// SelectWordsTemplate the result is therefore true for each question, while for
    /// SelectZoneTemplate it is the answer of its own function. Comparing with == true instead
    /// would report all kinds without that function as not placed. Unlike WhatIsMissing, this does
    /// not look at the number of fields first, so the kind's function also receives questions that
    /// have none.
    /// </summary>
    public static bool IsPlaced(string inReference, QuestionModel inQuestion) => Templates[inReference].IsPlaced?.Invoke(inQuestion) != false;

    /// <summary>
    /// Checks the table before making the key, so that a name without a builder fails here with a
    /// message that says where the line belongs, and not later in the catalogue. A number outside
    /// the enum fails in the same way: its ToString gives only digits, such as "99", which is no
    /// key of the table. The inner call passes a string and so reaches the private overload, not
    /// this method again.
    /// </summary>
    public static string KeyOf(BlockName inName) =>
        Pieces.ContainsKey(inName.ToString()) ? KeyOf(inName.ToString()) : throw new InvalidOperationException($"The piece {inName} has no line in {nameof(ExerciseAssets)}");
    /// <summary>
    /// Pieces and exercise kinds share one catalogue, and the prefix keeps their keys apart:
    /// WordBlock becomes "Piece WordBlock", while exercise kinds use their bare class names, which
    /// can't contain a space. Registration and lookup both take the key from here, so the prefix
    /// can change without the two drifting apart.
    /// </summary>
    static string KeyOf(string inName) => "Piece " + inName;

    /// <summary>
    /// Pieces are created by their catalogue keys, so this has to run before BlocksSystem first
    /// needs a new piece. It passes on the builders themselves, not finished objects.
    /// </summary>
    public static void Register(AssetCatalogue inAssets)
    {
        // The key is the reference exactly as the table holds it, without a prefix. Only the
        // builder goes to the catalogue; the Missing and IsPlaced functions stay in this class and
        // are reached through WhatIsMissing and IsPlaced.
        foreach (var (reference, kind) in Templates) inAssets.AddPrefab(reference, kind.Build);
        // The name is already a string, so this calls the private overload without the check for a
        // missing line, which names taken from the table itself don't need. A shared builder is
        // registered once for each of its names, as under "Piece SelectablePhrase" and "Piece
        // DynamicSelectablePhrase".
        foreach (var (name, layout) in Pieces) inAssets.AddPrefab(KeyOf(name), layout);
    }
}

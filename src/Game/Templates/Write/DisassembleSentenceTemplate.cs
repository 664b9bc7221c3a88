using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A text without spaces, which pupils divide into its words.</summary>
public sealed class DisassembleSentenceTemplate : PlaceTemplate<DraggableSeparatorBlock, SlotSeparatorBlock>
{
    const float Gap = 32, RowsApart = 16, SmallestScale = 0.32f, ScaleStep = 0.02f, VoiceRoom = 96;
    /// <summary>If fewer separators than this are left after one was placed, the tray gets a new one. So pupils never run out of them.</summary>
    const int LeastInTray = 3;

    int lines;

    public PieceFlow paragraph = null!;
    public Button audioBtn = null!;

    public static DisassembleSentenceTemplate Build(Builder inParent)
    {
        var template = inParent.Template<DisassembleSentenceTemplate>();
        var area = template.Area.Inside();
        template.paragraph = PieceFlow.Build(area, "Text");
        template.paragraph.isCentred = true;
        template.paragraph.rowHeight = StaticSentenceBlock.Height;
        template.paragraph.pieces.spacing = new Vector2(0, RowsApart);
        template.options = PieceTray.Build(area);
        template.options.RowHeight = StaticSentenceBlock.Height;
        template.audioBtn = area.Voice("Question voice");
        return template;
    }

    static List<TextRun> RunsOf(QuestionModel inQuestion) =>
        [.. WordGaps.Read(inQuestion.Fields.FirstOrDefault()?.textA, null).Where(static run => run.Kind == RunKind.NewLine || !string.IsNullOrWhiteSpace(run.Text))];

    static bool EndsLine(List<TextRun> inRuns, int inPlace) => inPlace + 1 == inRuns.Count || inRuns[inPlace + 1].Kind == RunKind.NewLine;

    public static string? Missing(QuestionModel inQuestion) =>
        RunsOf(inQuestion) is var runs && runs.Where((run, place) => run.Kind == RunKind.Answer && !EndsLine(runs, place)).Any() ? null
        : "There are no two words to part yet: write them as “Word ends”.";

    protected override void Build()
    {
        lines = 0;
        paragraph.BeginText();
        var field = Question.Fields[0];
        var runs = RunsOf(Question);
        var shown = TextVerbs.Pieces(runs.Select(static run => run.Text));
        for (var i = 0; i < runs.Count; i++)
        {
            if (runs[i].Kind == RunKind.NewLine) EndLine();
            else AddWord(shown(runs[i].Text), runs[i].Kind == RunKind.Answer);
        }
        foreach (var _ in slots.Where(static slot => slot.IsRequired)) AddSeparator();
        BindVoice(audioBtn, WordGaps.GetAudioID(field.audioData));
    }

    EmptyLine EndLine()
    {
        var line = Take<EmptyLine>(BlockName.EmptyLine, paragraph.pieces);
        line.Initialize(EmptyLine.NewLineTag, $"{EmptyLine.NewLineTag} {lines++}", Vector2.One);
        return line;
    }

    void AddWord(string inText, bool isEnd)
    {
        var word = Take<StaticSentenceBlock>(BlockName.StaticSentenceBlock, paragraph.pieces);
        word.Initialize(inText, Direction);
        // A row may break only after the slot at the end of a word. All other pieces are joined to the one before them.
        if (slots.LastOrDefault() is { IsSeparator: false, EndsRow: false }) paragraph.pieces.joined.Add(word.Object);
        var slot = Take<SlotSeparatorBlock>(BlockName.SlotSeparatorBlock, paragraph.pieces);
        slot.Initialize(isEnd);
        paragraph.pieces.joined.Add(slot.Object);
        slot.OnResized += ArrangePlaces;
        Add(slot);
        slot.OnAttach += Refill;
    }

    void AddSeparator()
    {
        var separator = Take<DraggableSeparatorBlock>(BlockName.DraggableSeparatorBlock, options.Options);
        separator.Initialize(paragraph, () => NextPlace(separator));
        Add(separator);
    }

    // The keyboard moves a separator through all free slots, and then back into the tray.
    Vector2 NextPlace(DraggableSeparatorBlock inSeparator) =>
        (slots.Skip(slots.FindIndex(slot => slot.Block == inSeparator) + 1).FirstOrDefault(static slot => !slot.IsConnected)?.Rect ?? options.Rect).Position;

    public override void GenerateCompleted()
    {
        var reading = Reading.Chapter;
        options.Turn(reading);
        options.Shuffle();
        audioBtn.At(reading, Anchor.UpperLeft, -12);
        var side = audioBtn.Object.Active ? VoiceRoom : 0;
        paragraph.Fill(side, 0, side, options.Rect.Height + Gap);
        paragraph.Turn(TextVerbs.ReadingOf(RunsOf(Question)));
        BreakRows();
        ArrangePlaces();
    }

    /// <summary>Ends each row where it would end with a separator in every slot, so that no word moves to another row during the exercise.</summary>
    void BreakRows()
    {
        foreach (var slot in slots) slot.Spread();
        paragraph.Fit(SmallestScale);
        var pieces = paragraph.pieces.Object.Children;
        // If each long word had its own row, there would be nothing to separate. So the text shrinks until two words share a row.
        while (paragraph.Scale > SmallestScale && !slots.Exists(slot => slot.IsRequired && pieces[slot.Object.SiblingIndex + 1].Rect.AnchoredPosition.Y > slot.Rect.AnchoredPosition.Y - 1))
        {
            paragraph.Scale -= ScaleStep;
            paragraph.UpdateLayout();
        }
        foreach (var (before, next) in pieces.Zip(pieces.Skip(1)).ToList())
            if (next.Tag != EmptyLine.NewLineTag && before.Tag != EmptyLine.NewLineTag && next.Rect.AnchoredPosition.Y < before.Rect.AnchoredPosition.Y - 1)
                EndLine().ChangeIndex(next.SiblingIndex);
        foreach (var slot in slots) slot.ResetState();
    }

    protected override void ArrangePlaces()
    {
        // While the question is being built, the pieces don't glide: pupils would see for a moment how the words are divided.
        if (!IsReady) paragraph.UpdateLayout();
        else if (!options.IsChanging) paragraph.pieces.Glide(paragraph.UpdateLayout);
    }

    void Refill()
    {
        if (options.IsChanging || options.Options.Object.Children.Count >= LeastInTray) return;
        AddSeparator();
        options.CloseUp();
    }

    /// <summary>Also removes the separators that were added later, so that the tray isn't higher in the next attempt.</summary>
    protected override void TakeBack()
    {
        base.TakeBack();
        foreach (var spare in pieces.Skip(slots.Count(static slot => slot.IsRequired)).ToList())
        {
            pieces.Remove(spare);
            GiveBack(spare);
        }
    }

    protected override bool Belongs(DraggableSeparatorBlock inPiece, SlotSeparatorBlock inSlot) => inSlot.IsRequired;
    public override bool IsFinished() => slots.Exists(static slot => slot.IsConnected);

    public override void ShowCorrectAnswer()
    {
        base.ShowCorrectAnswer();
        foreach (var separator in pieces.Where(static separator => !separator.IsPlaced)) separator.Rest();
    }
}

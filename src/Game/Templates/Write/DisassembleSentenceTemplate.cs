using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A text written without blanks, to be cut into its words.</summary>
public sealed class DisassembleSentenceTemplate : PlaceTemplate<DraggableSeparatorBlock, SlotSeparatorBlock>
{
    const float Gap = 32, RowsApart = 16, SmallestScale = 0.32f, ScaleStep = 0.02f, VoiceRoom = 96;
    /// <summary>There are always some left, else the last one would be the answer.</summary>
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
        // A row ends behind a word: never within one, nor before the gap that follows it.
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

    // Through all free gaps, and back into the tray.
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
        paragraph.Turn(TextVerbs.ReadingOf(RunsOf(Question).Select(static run => run.Text)));
        BreakRows();
        ArrangePlaces();
    }

    /// <summary>Rows end where they would with all words parted, so that no word changes its row while one plays.</summary>
    void BreakRows()
    {
        foreach (var slot in slots) slot.Spread();
        paragraph.Fit(SmallestScale);
        var pieces = paragraph.pieces.Object.Children;
        // Long words with a row for each would leave nothing to part.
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
        // Nobody may see the words apart before it begins.
        if (!IsReady) paragraph.UpdateLayout();
        else if (!options.IsChanging) paragraph.pieces.Glide(paragraph.UpdateLayout);
    }

    void Refill()
    {
        if (options.IsChanging || options.Options.Object.Children.Count >= LeastInTray) return;
        AddSeparator();
        options.CloseUp();
    }

    /// <summary>However many were asked for, the tray is no higher on another try.</summary>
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

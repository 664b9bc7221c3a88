/*
 * Builds a crossword from the question's first field and decides where the typing goes next.
 * BuildBoard turns the text into letter cells and blocked squares, and BuildCell ties the events
 * of each cell to the methods that move through the board. Those methods share isDown, the current
 * direction, and use cells and places, which lead from square to cell and back. FillIn stops the
 * step from letter to letter while the base class shows the answers or restarts.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A crossword, which pupils type letter by letter.</summary>
public sealed partial class CrossWordTemplate : TypingTemplate
{
    /// <summary>
    /// Blocked squares have no entry, so a failed lookup means a blocked square or a place outside
    /// the board.
    /// </summary>
    readonly Dictionary<(int column, int row), CharacterInputBlock> cells = [];
    readonly Dictionary<CharacterInputBlock, (int column, int row)> places = [];
    readonly List<EmptyCharacterBlock> blocked = [];
    bool isDown, isFillingIn;
    int columns, rows;

    public CustomGridLayout gridLayout = null!;
    public Text horizontalWords = null!, verticalWords = null!;
    public Button horizontalVoice = null!, verticalVoice = null!;

    /// <summary>
    /// Returns null if the question can be used, else a message about the first thing that is
    /// missing. Clue numbers alone don't count as clues, but a recording does.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        !LetterBoard.Read(inQuestion.Fields.FirstOrDefault()?.textA).Cells.Any(static cell => TypedText.CanBeTyped(cell.Letter)) ? "Write the letters of the crossword."
        : inQuestion.GetFieldsByType(QuizFieldsType.Paragraph).Exists(static clues => clues.HasAudioA || clues.HasTextA && CrosswordClues.Number().Replace(clues.textA, "").Length > 0)
        ? null : "Write the clues: without them pupils can only guess.";

    protected override void Build()
    {
        cells.Clear();
        places.Clear();
        blocked.Clear();
        (columns, rows, isDown) = (0, 0, false);
        BuildBoard(Question.Fields.FirstOrDefault()?.textA);
        var clues = Question.GetFieldsByType(QuizFieldsType.Paragraph);
        ShowClues(horizontalWords, horizontalVoice, "PlayAcross", clues.ElementAtOrDefault(0));
        ShowClues(verticalWords, verticalVoice, "PlayDown", clues.ElementAtOrDefault(1));
    }

    /// <summary>
    /// The size grows only when a square is read, so a line break at the end adds no row. Rows of 3
    /// and 5 squares give 5 columns and 2 rows.
    /// </summary>
    void BuildBoard(string? inBoard)
    {
        var (column, line) = (0, 0);
        foreach (var run in WordGaps.Read(inBoard, null))
        {
            if (run.Kind == RunKind.NewLine)
            {
                Take<EmptyLine>(BlockName.EmptyLine, gridLayout).Initialize(EmptyLine.NewLineTag, $"{EmptyLine.NewLineTag} {line}", Vector2.One);
                (column, line) = (0, line + 1);
                continue;
            }
            // The first character is the letter. The rest is the number of the word that begins here.
            var text = run.Text.Trim();
            // "C12" becomes the letter C with the number 12, and a lone "C" gets an empty number.
            if (run.Kind == RunKind.Answer || text.Length == 0) blocked.Add(Take<EmptyCharacterBlock>(BlockName.EmptyCharacterBlock, gridLayout));
            else BuildCell((column, line), text[..1], text[1..]);
            (columns, rows) = (Math.Max(columns, ++column), line + 1);
        }
    }

    void BuildCell((int, int) inPlace, string inLetter, string inNumber)
    {
        var cell = Take<CharacterInputBlock>(BlockName.CharacterInputBlock, gridLayout);
        cell.Initialize(inLetter, inNumber);
        cell.OnEntered += BeginWord;
        cell.OnPressedAgain += Turn;
        cell.OnTyped += _ => GoOn(cell, 1);
        cell.OnWalk += Walk;
        cell.OnNothingToErase += _ => GoOn(cell, -1);
        cells[inPlace] = cell;
        places[cell] = inPlace;
        answers.Add(cell.Answer);
    }

    /// <summary>
    /// Returns null at a gap or beyond the edge. From (2, 1), a way of 1 leads to (2, 2) down and
    /// to (3, 1) across.
    /// </summary>
    CharacterInputBlock? Neighbour(CharacterInputBlock inCell, int inWay, bool inIsDown)
    {
        var (column, row) = places[inCell];
        return cells.GetValueOrDefault(inIsDown ? (column, row + inWay) : (column + inWay, row));
    }

    bool HasWord(CharacterInputBlock inCell, bool inIsDown) => Neighbour(inCell, 1, inIsDown) != null || Neighbour(inCell, -1, inIsDown) != null;

    /// <summary>Decides whether the typing continues across or down. A letter that belongs to only one word leaves no choice.</summary>
    void BeginWord(CharacterInputBlock inCell)
    {
        // While typing across, a letter at (3, 2) with others at (2, 2) and (3, 3) but none at (3,
        // 1) turns the typing down. If both words begin here, or both come from an earlier letter,
        // the direction stays.
        if (!HasWord(inCell, isDown) && HasWord(inCell, !isDown)) isDown = !isDown;
        // If only one of the two words begins here, the typing follows that word.
        else if (Neighbour(inCell, -1, isDown) != null && Neighbour(inCell, -1, !isDown) == null && HasWord(inCell, !isDown)) isDown = !isDown;
        ShowWord(inCell);
    }

    /// <summary>Changes the typing direction between across and down.</summary>
    void Turn(CharacterInputBlock inCell)
    {
        if (HasWord(inCell, !isDown)) isDown = !isDown;
        ShowWord(inCell);
    }

    void GoOn(CharacterInputBlock inCell, int inWay)
    {
        if (isFillingIn || Neighbour(inCell, inWay, isDown) is not { } next) return;
        next.Enter();
        ShowWord(next);
    }

    /// <summary>Goes to the next letter in a direction, and skips blocked squares.</summary>
    void Walk(CharacterInputBlock inCell, int inAcross, int inDown)
    {
        // The condition tests the square being left, so the walk crosses blocked squares and ends
        // without a move once it is outside the board.
        for (var (column, row) = places[inCell]; column >= 0 && row >= 0 && column < columns && row < rows;)
        {
            (column, row) = (column + inAcross * new Reading(gridLayout.layout).Way, row + inDown);
            if (!cells.TryGetValue((column, row), out var next)) continue;
            // The direction follows the walk if a word runs that way through the new letter, else
            // it takes the other one.
            isDown = HasWord(next, inDown != 0) ? inDown != 0 : inDown == 0;
            next.Enter();
            ShowWord(next);
            return;
        }
    }

    /// <summary>Highlights the squares into which the pupil types next.</summary>
    void ShowWord(CharacterInputBlock? inCell)
    {
        // Only the letters after the given one are marked, up to the next gap. With null the old
        // marks are just cleared.
        foreach (var cell in cells.Values) cell.Answer.IsNext = false;
        for (var next = inCell == null ? null : Neighbour(inCell, 1, isDown); next != null; next = Neighbour(next, 1, isDown)) next.Answer.IsNext = true;
    }

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        ShowWord(null);
        base.HighlightAnswers(recheckIsCorrect);
    }

    public override void ShowCorrectAnswer() => FillIn(base.ShowCorrectAnswer);
    public override void RestartTemplate() => FillIn(base.RestartTemplate);

    void FillIn(Action inChange)
    {
        // The flag must be set before the change, because GoOn checks it at each step. Afterwards
        // the typing starts across again, with no square marked.
        isFillingIn = true;
        inChange();
        (isFillingIn, isDown) = (false, false);
        ShowWord(null);
    }

    protected override List<HandPosition> ShowHow() => [];
}

using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Editor.Fields;

/// <summary>
/// Shows the squares of a letter board, in the reading direction of the chapter. Each typed letter moves the
/// focus to the next square: across or down, depending on the last arrow key. A space skips a square.
/// </summary>
sealed class BoardHolder : Component
{
    const float Side = 90, GapPart = 0.13f;

    readonly List<CharacterElement> cells = [];
    LetterBoard board = null!;
    CanvasGroup ground = null!;
    float arrangedFor;
    bool isDown;

    /// <summary>Raised when a letter or the number of a word has changed.</summary>
    public event Action? OnChanged;
    public event Action<char>? OnRefused;

    /// <summary>True while the author marks where words begin, instead of typing letters.</summary>
    public bool IsChoosing { get; set { field = value; ShowCells(); } }

    public static BoardHolder Build(Builder inInside, float inEdge)
    {
        var area = inInside.Group("Board").Edge(Anchor.Top, 0, inEdge, inEdge);
        return area.Object.Add(new BoardHolder { ground = area.Inside().Group("Cells").At(Anchor.Top) });
    }

    public void Show(LetterBoard inBoard)
    {
        (board, isDown) = (inBoard, false);
        ground.Object.DestroyChildren();
        cells.Clear();
        foreach (var (place, cell) in inBoard.Cells.Index())
        {
            var element = CharacterElement.Build(ground.Inside(), cell);
            element.OnTyped += letter =>
            {
                board.Type(cell, letter);
                ShowCells();
                if (letter.Length > 0) GoOn(place, 1);
                OnChanged?.Invoke();
            };
            element.OnClick += () =>
            {
                board.Turn(cell);
                ShowCells();
                OnChanged?.Invoke();
            };
            element.OnSkip += () => GoOn(place, 1);
            element.OnNothingToErase += () => GoOn(place, -1);
            element.OnKey += key => Walk(place, key);
            element.OnRefused += sign => OnRefused?.Invoke(sign);
            cells.Add(element);
        }
        IsChoosing = false;
        Arrange();
    }

    public void FocusFirst() => cells[0].Focus();

    void ShowCells() => cells.ForEach(cell => cell.Show(IsChoosing));

    /// <summary>Moves the focus to the next or the previous square. At the end of a row or column, it continues in the next one.</summary>
    void GoOn(int inPlace, int inWay)
    {
        var (rows, columns) = (board.Rows, board.Columns);
        var next = (isDown ? inPlace % columns * rows + inPlace / columns : inPlace) + inWay;
        if (next >= 0 && next < cells.Count) cells[isDown ? next % rows * columns + next / rows : next].Focus();
    }

    bool Walk(int inPlace, Key inKey)
    {
        var (across, down) = CharacterInputBlock.StepOf(inKey);
        if ((across, down) == default) return false;
        isDown = down != 0;
        var (row, column) = (inPlace / board.Columns + down, inPlace % board.Columns + across * Reading.Chapter.Way);
        if (row >= 0 && row < board.Rows && column >= 0 && column < board.Columns) cells[row * board.Columns + column].Focus();
        return true;
    }

    public void Arrange()
    {
        arrangedFor = Rect.Width;
        static float Long(int inCells) => MathF.Max(0, inCells + (inCells - 1) * GapPart);
        var side = MathF.Min(Side, arrangedFor / MathF.Max(1, Long(board.Columns)));
        var reading = Reading.Chapter;
        ground.Size(side * Long(board.Columns), side * Long(board.Rows));
        Rect.Height = ground.Rect.Height;
        foreach (var (place, cell) in cells.Index())
        {
            cell.Resize(side, reading);
            cell.At(reading, Anchor.UpperLeft, place % board.Columns * side * (1 + GapPart), -(place / board.Columns) * side * (1 + GapPart));
        }
    }

    protected override void OnLateUpdate()
    {
        if (MathF.Abs(Rect.Width - arrangedFor) > 0.5f) Arrange();
    }
}

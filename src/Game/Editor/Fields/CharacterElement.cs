using Norvel.Exercises;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Fields;

/// <summary>One square of a letter board: an input field for a letter, or a button that marks the beginning of a word.</summary>
sealed class CharacterElement : Component
{
    static readonly SKColor blocked = new(0xFFE1E6ED);

    InputDress entry = null!;
    Button innerButton = null!;
    Text innerText = null!, wordNumber = null!;

    public LetterBoard.Cell Cell { get; private init; } = null!;

    /// <summary>Raised with the new letter, which may be empty.</summary>
    public event Action<string>? OnTyped;
    public event Action? OnClick, OnSkip, OnNothingToErase;
    public event Func<Key, bool>? OnKey;
    /// <summary>
    /// Raised for a character that can't be used, because pupils couldn't type it or because the stored text needs it as a separator.
    /// </summary>
    public event Action<char>? OnRefused;

    public static CharacterElement Build(Builder inInside, LetterBoard.Cell inCell)
    {
        var root = inInside.Group("CharacterElement");
        var entry = root.Inside().StaffEntry("Letter").Fill();
        var button = root.Inside().Button("Word start", Look.Paper, StaffLook.Corner).Fill();
        var element = root.Object.Add(new CharacterElement
        {
            Cell = inCell,
            entry = entry,
            innerButton = button,
            innerText = button.Inside().Text("Letter", "", 46, 800, Look.Ink).Fill(),
            wordNumber = root.Inside().Text("Number", "", StaffLook.CaptionSize, 800, Look.LagoonLip),
        });
        element.Wire(entry.Field);
        button.OnToggle += () => element.OnClick?.Invoke();
        return element;
    }

    void Wire(InputField inField)
    {
        inField.EndsOnEscape = true;
        inField.Text.Style = innerText.Style;
        inField.Text.Anchor = TextAnchor.MiddleCenter;
        inField.Text.Object.Parent!.Get<CanvasGroup>()!.Fill(2, 2, 2, 2);
        inField.SetSilently(Cell.Letter);
        inField.Filter = (_, _, letter) =>
        {
            if (TypedText.FitsSquare(letter)) return char.ToUpperInvariant(letter);
            if (letter == ' ') OnSkip?.Invoke();
            else OnRefused?.Invoke(letter);
            return '\0';
        };
        inField.Takes = key => OnKey?.Invoke(key) == true;
        inField.OnNothingToErase += () => OnNothingToErase?.Invoke();
        inField.OnChanged += text =>
        {
            // A square holds only one letter: a second one replaces the first.
            if (text.Length > 1) inField.SetSilently(text.Substring(Math.Max(0, inField.Caret - 1), 1));
            OnTyped?.Invoke(inField.Value);
        };
    }

    public void Focus()
    {
        entry.Field.Focus();
        Object.GetUpwards<ScrollView>()?.Reveal(Rect);
    }

    public void Resize(float inSide, Reading inReading)
    {
        this.Size(inSide, inSide);
        entry.Field.Text.Size = innerText.Size = inSide * 0.5f;
        wordNumber.Anchor = inReading.Of(TextAnchor.UpperLeft);
        wordNumber.Fill(inReading, inSide * 0.12f, 2, 4, 0);
    }

    public void Show(bool inIsChoosing)
    {
        var (letter, number) = (Cell.Letter, Cell.Number);
        entry.Object.Active = !inIsChoosing;
        innerButton.Object.Active = inIsChoosing;
        innerButton.Interactable = letter.Length > 0;
        innerText.Value = letter;
        wordNumber.Value = number > 0 ? $"{number}" : "";
        var face = innerButton.Get<Box>()!;
        face.Color = letter.Length == 0 ? blocked : number > 0 ? Look.LagoonPale : Look.Paper;
        (face.Border, face.BorderColor) = letter.Length == 0 ? (0, default) : number > 0 ? (3, Look.Lagoon) : (2, StaffLook.Frame);
    }
}

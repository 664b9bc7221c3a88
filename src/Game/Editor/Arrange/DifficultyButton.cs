/*
 * Turns the difficulty text of a question into the state of one button, and a press back into such
 * text. A press does not light the button: it only raises OnClick, and the listener must call
 * Initialise or Select to change what is shown.
 */
using Norvel.App;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Arrange;

public enum DifficultyLevel { Easy = 1, Medium = 2, Hard = 3 }

/// <summary>A button that gives the open question one of the levels of difficulty.</summary>
public sealed class DifficultyButton : SceneBehaviour
{
    bool isSelected;

    public Button btn = null!;
    public DifficultyLevel difficulty;

    /// <summary>Raised with the text that questions store for this difficulty.</summary>
    public event Action<DifficultyButton, string>? OnClick;

    internal static DifficultyButton Build(Builder inInside, DifficultyLevel inLevel)
    {
        var face = inInside.StaffPush(inLevel.ToString(), inLevel.ToString());
        var button = face.Object.Add(new DifficultyButton { btn = face, difficulty = inLevel });
        face.OnClick += () =>
        {
            // The lit button stays silent, so choosing the same level twice triggers no second
            // save.
            if (!button.isSelected) button.OnClick?.Invoke(button, ReverseHelper(inLevel));
        };
        return button;
    }

    public void Initialise(string inDifficulty) => Show(Helper(inDifficulty) == difficulty);
    public void Select() => Show(true);

    void Show(bool inIsSelected)
    {
        isSelected = inIsSelected;
        btn.ShowChosen(inIsSelected, StaffLook.White);
    }

    /// <summary>
    /// Every other text, also an empty one or "Easy" with a capital, counts as Medium.
    /// </summary>
    public static DifficultyLevel Helper(string inText) => inText switch { "easy" => DifficultyLevel.Easy, "hard" => DifficultyLevel.Hard, _ => DifficultyLevel.Medium };
    public static string ReverseHelper(DifficultyLevel inLevel) => inLevel switch { DifficultyLevel.Easy => "easy", DifficultyLevel.Hard => "hard", _ => "medium" };

    public override void ReleaseReferences() => OnClick = null;
}

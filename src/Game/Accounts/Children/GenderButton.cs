using Norvel.App;
using Norvel.Pupil;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>The button for one of the two genders, of a child or a parent.</summary>
public sealed class GenderButton : SceneBehaviour
{
    PieceDress dress = null!;

    public event Action<GenderButton>? OnSelectGender;

    public Gender value;
    public Button mainButton = null!;
    public Text text = null!;

    public Gender Value => value;

    /// <param name="inPicture">The name of the button's picture; empty for the usual face of a pupil.</param>
    public static GenderButton Build(Builder inInside, string inName, Gender inValue, string inTextId, string inPicture = "")
    {
        var (dress, reading) = (inInside.Answer(inName, UiTexts.Get(inTextId), 34).Size(299, 88), Reading.Program);
        dress.Margin = 92;
        dress.Lip = 6;
        dress.MarkSize = 44;
        var button = dress.Object.Add(new GenderButton { value = inValue, dress = dress, text = dress.Label!, mainButton = dress.Object.Add<Button>() });
        button.text.Anchor = reading.Start;
        var picture = dress.Inside().Image("Head").Size(56, 56).At(reading, Anchor.Left, 16, 4).Untouchable();
        if (inPicture.Length == 0) picture.ShowPortrait((int)inValue);
        else picture.Picture = inInside.Host.Pictures.Get(inPicture);
        return button;
    }

    public void Initialize()
    {
        mainButton.OnClick += () => OnSelectGender?.Invoke(this);
        Show(dress.State);
    }

    public void Select()
    {
        mainButton.Interactable = false;
        Show(PieceState.Chosen);
    }

    public void Unselect()
    {
        mainButton.Interactable = true;
        Show(PieceState.ToUse);
    }

    void Show(PieceState inState)
    {
        dress.State = inState;
        // The picture stands before the word, the tick after it.
        text.Fill(Reading.Program, 80, 0, inState == PieceState.Chosen ? 76 : 16, 8);
    }

    public override void ReleaseReferences() => OnSelectGender = null;
}

using Norvel.App;
using Norvel.Pupil;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>The button for one of the two genders, of a child or a parent.</summary>
public sealed class GenderButton : SceneBehaviour
{
    PieceDress dress = null!;
    Image picture = null!;

    public event Action<GenderButton>? OnSelectGender;

    public Gender value;
    public Button mainButton = null!;
    public Text text = null!;

    public Gender Value => value;
    /// <summary>The id of the button's text. Unless the form sets another one, the text is "girl" or "boy".</summary>
    public string TextId { get; set; } = "";
    /// <summary>The button's picture; null for the usual face of a pupil.</summary>
    public string? PictureName { get; set; }

    public static GenderButton Build(Builder inInside, string inName, Gender inValue)
    {
        var dress = inInside.Answer(inName, "", 34).Size(299, 88);
        dress.Margin = 92;
        dress.Lip = 6;
        dress.MarkSize = 44;
        var button = dress.Object.Add(new GenderButton { value = inValue, dress = dress, text = dress.Label!, mainButton = dress.Object.Add<Button>() });
        button.picture = dress.Inside().Image("Head").Size(56, 56).Untouchable();
        button.TextId = inValue == Gender.Female ? "PupilGirl" : "PupilBoy";
        return button;
    }

    public void Initialize()
    {
        mainButton.OnClick += () => OnSelectGender?.Invoke(this);
        if (PictureName == null) picture.ShowPortrait((int)value);
        else picture.Picture = Host.Pictures.Get(PictureName);
        text.Value = UiTexts.Get(TextId);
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
        var reading = Reading.Program;
        text.Anchor = reading.Start;
        dress.State = inState;
        // The picture stands before the word, the tick after it.
        text.Fill(reading, 80, 0, inState == PieceState.Chosen ? 76 : 16, 8);
        picture.At(reading, Anchor.Left, 16, 4);
    }

    public override void ReleaseReferences() => OnSelectGender = null;
}

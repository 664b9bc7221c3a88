/*
 * Shows one child of the family as a button and reports a tap with itself as the argument, so that
 * the subscriber can read UserModel. Build creates the empty parts; Initialize has to follow,
 * because the name, year, portrait and pet come from the model. It can run again to show another
 * child.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Pupil;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>The button that lets another child of the family play. It shows the child and its pet.</summary>
public sealed class ChildButton : SceneBehaviour
{
    Button button = null!;
    Text text = null!, year = null!;
    Image profileImage = null!;
    Box plate = null!;
    TumboFigure pet = null!;

    public event Action<ChildButton>? OnSelectChildButton;

    public UserModel? UserModel { get; set; }

    internal static ChildButton Build(Builder inInside)
    {
        var button = inInside.Button("Child", Look.Paper, 32).Framed().Size(512, 120);
        var (inside, reading) = (LookVerbs.Dress(button, Look.White, 8).Content.Inside(), Reading.Program);
        var child = button.Object.Add(new ChildButton
        {
            button = button,
            plate = inside.Box("Plate", Look.SunPale, 24).Size(84, 84).At(reading, Anchor.Left, 18).Untouchable(),
            text = inside.Text("Name", "", 36, 800, Look.Ink, reading.Start).Size(280, 52).At(reading, Anchor.Left, 122, 20),
            year = inside.Text("Year", "", 28, 600, Look.InkSoft, reading.Start).Size(280, 40).At(reading, Anchor.Left, 122, -22),
            pet = inside.Tumbo("Pet").Size(72, 76).At(reading, Anchor.Right, -28)
        });
        child.profileImage = child.plate.Inside().Image("Avatar").Size(68, 68).Untouchable();
        child.text.Overflow = child.year.Overflow = TextOverflow.Shrink;
        child.pet.TakesTaps = false;
        child.pet.IsStill = true;
        // The event is read at the time of the tap, so subscribers added after Build are reached,
        // too.
        button.OnClick += () => child.OnSelectChildButton?.Invoke(child);
        return child;
    }

    public void Initialize(UserModel inUserModel)
    {
        UserModel = inUserModel;
        text.ShowName(inUserModel);
        // Takes the name from the text, so ShowName has to come first.
        button.Object.Name = text.Value;
        year.Value = inUserModel.Year();
        ShowPortrait();
        // The remainder lets the colours repeat when there are more avatars than colours. It needs
        // an avatarId that isn't negative.
        plate.Color = Look.Subjects[inUserModel.avatarId % Look.Subjects.Count].Pale;
        pet.Object.Active = inUserModel.tumboId > 0;
        // With a tumboId of 0 the pet is hidden and its variant stays as it was.
        if (inUserModel.tumboId > 0) pet.Variant = inUserModel.tumboId;
    }

    /// <summary>
    /// Needs UserModel, so it works only after Initialize. On its own it updates the picture but
    /// not the colour of the plate.
    /// </summary>
    public void ShowPortrait() => profileImage.ShowPortrait(UserModel!.avatarId);

    public override void ReleaseReferences() => OnSelectChildButton = null;
}

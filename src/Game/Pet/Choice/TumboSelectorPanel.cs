using Norvel.App;
using Norvel.Figure;
using Norvel.Pupil;
using Norvel.Server;

namespace Norvel.Pet.Choice;

/// <summary>Asks the pupil: "Who will be your friend?" The choice counts once the back-end has stored it.</summary>
public sealed partial class TumboSelectorPanel : AppPanel
{
    public struct TumboResponse
    {
        public string message;
        public TumboModel? tumbo;
    }

    UserModel? pupil;
    SelectTumboDialog dialog = null!;
    Button returnButton = null!, submitButton = null!;
    ChoiceTutorial tutorial = null!;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        submitButton.OnClick += SubmitSelectedTumbo;
        returnButton.OnClick += ReturnToStudentsList;
        ClosePanelImmediately();
    }

    UserModel Pupil => pupil ?? Application.GetPlayerModel()!.currentStudent!;

    public void Open(UserModel inPupil)
    {
        pupil = inPupil;
        OpenPanel();
    }

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        // A family that has just signed up has no other screen to return to.
        returnButton.Object.Active = Application.CurrentScene != PlayerSceneName.Authentication;
        dialog.Show(Pupil.tumboId);
        tutorial.Check(PlayerPrefKeys.For(Pupil.id).tumboSelectorTutorialKey);
    }

    void ReturnToStudentsList()
    {
        tutorial.StopUnseen();
        // The hub can't be used without a pet, so the pupil returns to the parent's home.
        if (Application.GetPlayerModel() is { tumbo: null or { id: 0 }, currentStudent: { } current } && current == Pupil && Application.CurrentScene == PlayerSceneName.MainApp)
            Application.LoadPlayerScene(PlayerSceneName.ParentHome);
        else ClosePanel();
    }

    void SubmitSelectedTumbo()
    {
        tutorial.StopTutorial();
        var (pupil, chosen) = (Pupil, dialog.Selected);
        chosen.Figure.Play(TumboState.RightAnswer);
        DataBaseManager.SendRequest(DataBaseManager.CreatePostRequest(ApiList.SelectTumbo(pupil.id, chosen.TumboId)), reply =>
        {
            var pet = Json.Read<TumboResponse>(reply).tumbo ?? new TumboModel { userId = pupil.id };
            pet.id = chosen.TumboId;
            Need<TumboSelectorSystem>().Take(pupil, pet);
        }, error =>
        {
            Host.Log.Error("Failed to Register: " + error);
            GoneVerbs.ShowRefusal(error);
        });
    }
}

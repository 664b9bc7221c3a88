/*
 * Offers the school years as cards and sends the chosen one to the back-end. Build lays out the
 * panel, Initialize then binds the buttons it made, and Generate fills the holder with cards that
 * report to OnSelectLevel. That method keeps the choice in selectedLevel and unlocks the submit
 * button, whose click runs SubmitLevel. A valid reply updates the shared models before the scene
 * changes, while a refusal leaves the choice in place.
 */
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Pupil;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts.Children;

/// <summary>Asks a child whose school year no longer exists to choose another one, then opens the hub.</summary>
public sealed class SelectLevelView : AppPanel
{
    const float Edge = 66;

    public CustomGridLayout levelsHolder = null!;
    public Button submitBtn = null!, returnButton = null!;
    public LevelCardButton? selectedLevel;

    public static SelectLevelView Build(Builder inScene)
    {
        var view = inScene.Add<SelectLevelView>("Year").Fill();
        view.Inside().Scenery(SceneryKind.Parent);
        var (inside, reading) = (view.Inside(), Reading.Program);
        view.returnButton = inside.Tool("Back", "close").LeadsOut().At(reading, Anchor.UpperRight, -48, -40);
        var middle = inside.Group("Middle").Edge(Anchor.Center, 1080, Edge, Edge).Inside();
        // The rows are placed by their distance from the top: the title ends at 174 + 90 = 264,
        // the text runs from 270 to 330 and the cards start at 366. A higher row means moving
        // those below it.
        var title = middle.Text("Title", UiTexts.Get("YearTitle"), 68, 800, Look.Ink, reading.Start).Edge(Anchor.Top, 90, inDistance: 174);
        var words = middle.Text("Text", UiTexts.Get("YearText"), 36, 500, Look.InkSoft, reading.Start).Edge(Anchor.Top, 60, inDistance: 270);
        title.Overflow = words.Overflow = TextOverflow.Shrink;
        view.levelsHolder = middle.Group("Levels").Edge(Anchor.Top, LevelCardButton.Height + 20, inDistance: 366).Object.Add<CustomGridLayout>();
        view.submitBtn = middle.Push("Go on", UiTexts.Get("FeedbackContinue"), Look.Primary, Look.Huge).At(Anchor.Bottom, 0, 70).Width(560);
        view.submitBtn.TakesEnter = true;
        return view;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        submitBtn.OnClick += SubmitLevel;
        // Locked until a card is chosen, because SubmitLevel does nothing without one.
        submitBtn.Interactable = false;
        returnButton.OnClick += static () => Application.LoadPlayerScene(PlayerSceneName.ParentHomeLoading);
    }

    public void Generate()
    {
        foreach (var card in LevelCards.Make(nameof(LevelCardButton), OnSelectLevel)) LevelCards.Add(levelsHolder, card);
        LevelCards.Arrange(levelsHolder);
    }

    public void OnSelectLevel(LevelCardButton inLevel)
    {
        // The old card is cleared before the new one is marked, so choosing the same card twice
        // leaves it chosen.
        if (selectedLevel != null) selectedLevel.IsChosen = false;
        selectedLevel = inLevel;
        inLevel.IsChosen = true;
        submitBtn.Interactable = true;
    }

    /// <summary>Opens the hub only after the back-end has stored the school year: until then the hub would lead back to this panel.</summary>
    public void SubmitLevel()
    {
        if (selectedLevel?.Data is not { } level || Models.currentStudent is not { } pupil) return;
        var request = DataBaseManager.CreatePostRequest(ApiList.Students(pupil.id));
        request.form.Add("levelId", level.id);
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply =>
        {
            // A reply without a child, or with id 0, counts as a refusal, and no model is changed.
            if (reply.data is not { id: > 0 } stored)
            {
                GoneVerbs.ShowRefusal("");
                return;
            }
            Models.UpdateUser(stored);
            // The year comes from the reply, not from the chosen card, and goes into the pupil
            // captured before the request.
            pupil.levelId = stored.levelId;
            pupil.level = stored.level;
            // The stored year counts: another device may have chosen one first.
            Models.selectedLevel = Models.levels.Find(known => known.id == stored.levelId);
            Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        }, static (error, _) => GoneVerbs.ShowRefusal(error));
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        selectedLevel = null;
    }
}

using Norvel.Pupil.Pet;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Pet.Home;

// The lesson of the first visit: a hand feeds a sad Tumbo until he is happy, and tickles him. All of this changes only copies of the records.
partial class TumboMainPanel
{
    const int ShownTreats = 50, ShownCakes = 23, ShownHappiness = 18, Feedings = 3, Tickles = 2, Taps = 3;

    /// <summary>
    /// Seconds after the lesson in which the back button ignores presses. The lesson also ends by itself, and the back button then appears
    /// where "Got it" has been.
    /// </summary>
    const float Reaching = 1;

    Lesson lesson = null!;
    SpeechBubble speech = null!;
    AchievementsModel? shown;
    int feedings, tickles, taps;

    /// <summary>What the pupil owns, or the copy of it that a lesson uses.</summary>
    public AchievementsModel? Counts => shown ?? Models.achievements;

    /// <summary>Starts a lesson with copies of the records. Until <see cref="EndShow"/>, nothing that happens here is stored or sent.</summary>
    public void BeginShow(Action<AchievementsModel, TumboModel> inChange)
    {
        var (owned, pet) = (Models.achievements ?? new(), Models.tumbo!);
        shown = new AchievementsModel { donuts = owned.donuts, cakes = owned.cakes, coins = owned.coins, stars = owned.stars };
        var copy = Json.Read<TumboModel>(pet.ToJson());
        inChange(shown, copy);
        tumboManager!.BeginShow(copy);
        GetPanel<RightSideButtonPanel>()?.ClosePanelImmediately();
        TopView.KeepFromSide(RightSideButtonPanel.Edge);
        returnButton.Object.Active = changeTumboButton.Object.Active = false;
        UpdateVisuals();
    }

    public void EndShow()
    {
        shown = null;
        tumboManager!.EndShow();
        tumbo!.ItemsManager.Refresh();
        GetPanel<RightSideButtonPanel>()?.OpenPanelImmediately();
        TopView.KeepFromSide(RightSideButtonPanel.WidthOfAll);
        returnButton.Object.Active = changeTumboButton.Object.Active = true;
        UpdateVisuals();
    }

    void StartTutorial()
    {
        feedings = tickles = taps = 0;
        BeginShow(static (owned, pet) =>
        {
            (owned.donuts, owned.cakes) = (Math.Max(owned.donuts, ShownTreats), Math.Max(owned.cakes, ShownCakes));
            (pet.energy, pet.happiness) = (Math.Max(pet.energy, ShownTreats), Math.Min(ShownHappiness, pet.sadnessLevel));
        });
        tumbo!.SetTumboState();
        feedEnergyBtn.Object.Active = shopBtn.Object.Active = false;
        lesson.Begin(tumboHolder);
        speech.At(Anchor.Top, 0, -252);
        PlaceSpeech();
        Host.Display.OnResized += PlaceSpeech;
        speech.Show(Models.remoteConfig?.feedTumboMessage ?? "");
        lesson.Show(new LessonStep(feedHappinessBtn, 0.5f, 1, null, FeedHappinessCakesTutorial, FromAbove: true));
    }

    /// <summary>Places the speech bubble beside Tumbo, whose size depends on the screen, but never beyond the edge of the screen.</summary>
    void PlaceSpeech()
    {
        var aside = MathF.Min(228 + tumboHolder.Rect.Width / 2, (Host.Display.ScreenSize.X - speech.Rect.Width) / 2 - 40);
        speech.Rect.AnchoredPosition = speech.Rect.AnchoredPosition with { X = aside * Reading.Program.Way };
    }

    /// <summary>Gives Tumbo a cake during the lesson, when the hand or the pupil presses the button.</summary>
    void FeedHappinessCakesTutorial()
    {
        // Tumbo finishes one cake before the next, so that the pupil can watch and read.
        if (Tumbo.IsHappy || tumbo!.CurrentKey is TumboAnimationKey.Bite or TumboAnimationKey.Chew) return;
        // However little a cake does, the third one makes Tumbo happy.
        if (++feedings >= Feedings) Models.tumbo!.happiness = Math.Max(Models.tumbo.happiness, Models.tumbo.sadnessLevel);
        FeedHappinessCakes();
        if (!Tumbo.IsHappy) return;
        speech.Show(Models.remoteConfig?.interactTumboMessage ?? "");
        lesson.Show(new LessonStep(tumboHolder, 0.55f, 0.3f, null, () => tumbo!.Interact()));
    }

    void CountTickles()
    {
        if (!lesson.IsRunning || ++tickles != Tickles) return;
        shopBtn.Object.Active = true;
        speech.Show(UiTexts.Get("PetTutorialShop"));
        lesson.Show(new LessonStep(shopBtn, 0.5f, 0.1f, null, () =>
        {
            // The hand taps a few times before the lesson ends, so that the pupil can read the last sentence.
            if (++taps == Taps) EndTutorial();
        }));
    }

    void EndTutorial()
    {
        if (!lesson.IsRunning) return;
        Host.Display.OnResized -= PlaceSpeech;
        lesson.End();
        deafUntil = Host.Clock.Seconds + Reaching;
        feedEnergyBtn.Object.Active = shopBtn.Object.Active = true;
        EndShow();
        tumbo!.SetTumboState();
        Host.Settings.Set(Models.playerPrefKeys.tumboTutorialKey, "true");
    }
}

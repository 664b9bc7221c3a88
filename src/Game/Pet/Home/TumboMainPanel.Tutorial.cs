using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Pet.Home;

// The first visit: a hand feeds a sad Tumbo until he is glad, and tickles him. All of it happens to copies of the records.
partial class TumboMainPanel
{
    const int ShownTreats = 50, ShownCakes = 23, ShownHappiness = 18, Feedings = 3, Tickles = 2, Taps = 3;

    /// <summary>The lesson also ends by itself, and then the way out stands where "Got it" was: whoever reached for that stays here.</summary>
    const float Reaching = 1;

    Lesson lesson = null!;
    SpeechBubble speech = null!;
    AchievementsModel? shown;
    int feedings, tickles, taps;

    /// <summary>What the pupil has, or seems to have while something is shown.</summary>
    public AchievementsModel? Counts => shown ?? Models.achievements;

    /// <summary>Until it ends, nothing that happens here is kept or sent.</summary>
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
        speech.Say(Models.remoteConfig?.feedTumboMessage ?? "");
        lesson.Show(new LessonStep(feedHappinessBtn, 0.5f, 1, null, FeedHappinessCakesTutorial, FromAbove: true));
    }

    /// <summary>On wide and on tall screens he is larger. On tall ones there is less room beside him.</summary>
    void PlaceSpeech()
    {
        var aside = MathF.Min(228 + tumboHolder.Rect.Width / 2, (Host.Display.ScreenSize.X - speech.Rect.Width) / 2 - 40);
        speech.Rect.AnchoredPosition = speech.Rect.AnchoredPosition with { X = aside * Reading.Program.Way };
    }

    /// <summary>Feeds a cake during the lesson, given by the hand or by the pupil.</summary>
    void FeedHappinessCakesTutorial()
    {
        // One cake after the other: there is something to be seen and read.
        if (Tumbo.IsHappy || tumbo!.CurrentKey is TumboAnimationKey.Bite or TumboAnimationKey.Chew) return;
        // However little a cake does, the third one helps.
        if (++feedings >= Feedings) Models.tumbo!.happiness = Math.Max(Models.tumbo.happiness, Models.tumbo.sadnessLevel);
        FeedHappinessCakes();
        if (!Tumbo.IsHappy) return;
        speech.Say(Models.remoteConfig?.interactTumboMessage ?? "");
        lesson.Show(new LessonStep(tumboHolder, 0.55f, 0.3f, null, () => tumbo!.Interact()));
    }

    void CountTickles()
    {
        if (!lesson.IsRunning || ++tickles != Tickles) return;
        shopBtn.Object.Active = true;
        speech.Say(UiTexts.Get("PetTutorialShop"));
        lesson.Show(new LessonStep(shopBtn, 0.5f, 0.1f, null, () =>
        {
            // Until then the last sentence can be read.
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

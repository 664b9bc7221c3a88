using Norvel.Pupil.Counters;
using Norvel.Ui;

namespace Norvel.Pet.Shop;

// The lesson of the first visit: Tumbo tries on a hat without buying it, and takes it off again.
partial class TumboShop
{
    const int ShownCoins = 50;

    Lesson lesson = null!;
    SpeechBubble speech = null!;

    void PlayTutorial()
    {
        var hats = AllItems.FindAll(static card => card.ItemCategory == ItemCategory.Hats);
        // If the shop has no hats, there is no lesson.
        if (hats.Where(static card => card.Data != null).MinBy(static card => (card.Data!.isUnlocked, card.Data.price > ShownCoins)) is not { } card) return;
        home.BeginShow(static (owned, _) => owned.coins = Math.Max(owned.coins, ShownCoins));
        OpenSection(ItemCategory.Hats);
        lesson.Begin(Need<LobbyHUDPanel>().GetTarget(RewardTypes.Coins), hats[0], card, home.TumboHolder);
        speech.Show(UiTexts.Get("ShopTutorial"));
        lesson.Show(new LessonStep(card, 0.75f, 0.1f, null, () => TutorialAttachItem(card)), new LessonStep(hats[0], 0.75f, 0.1f, null, () => TutorialAttachItem(hats[0])));
    }

    void TutorialAttachItem(ShopItem inCard)
    {
        if (inCard.Data is { } item) PutOn(item);
        else tumbo.ItemsManager.UnEquipCategory(inCard.ItemCategory);
        ShowCards();
    }

    void EndTutorial()
    {
        if (!lesson.IsRunning) return;
        StopTutorial();
        Host.Settings.Set(Models.playerPrefKeys.tumboShopTutorialKey, "true");
    }

    /// <summary>Ends the lesson without storing that the pupil has seen it, so it is shown again the next time.</summary>
    void StopTutorial()
    {
        CancelCall(nameof(PlayTutorial));
        if (!lesson.IsRunning) return;
        lesson.End();
        home.EndShow();
        ShowCards();
    }
}

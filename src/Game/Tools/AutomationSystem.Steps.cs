/*
 * Carries out the steps of a scripted run by finding the button or panel for each step and
 * triggering it as a user would. Do maps a step to its action and returns false if a Tap method
 * finds no way on, after Stuck has logged the reason. An optional destination names the level,
 * subject, chapter, exercise and question to reach; where it gives none, the Tap methods make a
 * usual choice. GoBeyond opens screens for which there is no step.
 */
using System.Collections;
using Norvel.Accounts.Children;
using Norvel.Accounts.SignIn;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pet.Home;
using Norvel.Play;
using Norvel.Play.Hud;
using Norvel.Play.List;
using Norvel.Shell.Browser;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Tools;

// The steps of a scripted run, and which buttons each of them presses.
partial class AutomationSystem
{
    const int UsualSubject = 3;

    /// <summary>
    /// Null means no particular goal. In a destination, 0 likewise leaves that part open.
    /// </summary>
    Destination? destination;

    /// <returns>False when the run can't continue from here.</returns>
    bool Do(CustomNavigationStates inStep, NavigationButton[]? homeButtons, List<SubjectButton>? subjectButtons, ChapterButton? chapterButton, ExerciseButton? exerciseButton)
    {
        switch (inStep)
        {
            case CustomNavigationStates.InputPhoneNumber: AutomatePhoneNumberSubmit(); break;
            case CustomNavigationStates.EnterParentHome: AutomatePasswordSubmit(); break;
            case CustomNavigationStates.EnterMainAppSelectProfile: return TapStudentCard();
            case CustomNavigationStates.EnterSubjectSelection: return TapHomeButton(homeButtons, PlayerSceneName.SubjectChapterSelection);
            case CustomNavigationStates.EnterTumbo: return TapHomeButton(homeButtons, PlayerSceneName.Tumbo);
            case CustomNavigationStates.EnterAchievements: return TapHomeButton(homeButtons, PlayerSceneName.Achievements);
            case CustomNavigationStates.EnterChapterSelection: return TapSubject(subjectButtons ?? []);
            case CustomNavigationStates.EnterExerciseSelection: return TapChapter(chapterButton);
            case CustomNavigationStates.EnterExercise: return TapExercise(exerciseButton);
            case CustomNavigationStates.ReturnToExerciseSelection: Need<InGameHUDPanel>().OpenExercisesList(); break;
            case CustomNavigationStates.ReturnToChapterSelection: Need<InGameControlPanel>().ReturnToSubjects(true); break;
            case CustomNavigationStates.ReturnToSubjectSelection: Need<ChaptersPanel>().BackToSubjects(); break;
            case CustomNavigationStates.ReturnToMainAppFromSubjects: SubjectsPanel.ReturnHome(); break;
            case CustomNavigationStates.ReturnToMainAppFromTumbo: Need<TumboMainPanel>().ReturnToPreviousScene(); break;
            case CustomNavigationStates.ReturnToMainAppFromAchievements: Need<NavigationSidePanel>().GetButton(PlayerSceneName.MainApp)!.TestClickNavBtn(); break;
            case CustomNavigationStates.ReturnToParentHome: AutomateTapMyProfileBtn(); break;
            default: return Stuck($"there is no way yet to do {inStep}");
        }
        return true;
    }

    /// <summary>
    /// Returns false, so that a caller can log the reason and end its step in one statement.
    /// </summary>
    bool Stuck(string inReason)
    {
        Host.Log.Error($"The scripted run stops in {Application.CurrentScene}: {inReason}");
        return false;
    }

    /// <summary>Skips the steps for signing in when a family is already signed in: the program then opens with the list of its pupils.</summary>
    void SkipSignIn()
    {
        // The finished flag is tested first, so the list isn't read once the scenario is over. The
        // loop ends at the first step that isn't a sign-in step.
        while (!_customScenarioFinished && Application.CurrentScene == PlayerSceneName.ParentHome
            && benchmarkCustomNavigationStates[customScenarioListIndex] is CustomNavigationStates.InputPhoneNumber or CustomNavigationStates.EnterParentHome) Pass();
    }

    public void AutomatePhoneNumberSubmit()
    {
        if (GetPanel<PhoneSectionPanel>() is not { } panel) return;
        // The sample family's phone number belongs to the first country, wherever this computer is.
        panel.Countries.Begin(Application.GetPlayerModel()!.availableCountries);
        panel.phoneInputField.Text = phoneNumberForSignIn;
        panel.SubmitPhone();
    }

    public void AutomatePasswordSubmit()
    {
        if (GetPanel<PasswordSectionPanel>() is not { } panel) return;
        // Zip stops at the shorter side: with four boxes and six digits, only the first four
        // digits are entered.
        foreach (var (box, digit) in panel.passwordField.fields.Zip(passwordForSignIn)) box.Text = digit.ToString();
        panel.SubmitPassword();
    }

    public bool TapStudentCard()
    {
        if (GetPanel<StudentListPanel>() is not { } panel) return Stuck("nobody is signed in");
        var level = destination?.Level ?? 0;
        // Level 0 accepts the first card. With level 3, the first card whose levelId is 3 is
        // taken, and cards without data are passed over.
        if (panel.GeneratedCards.Find(card => level == 0 || card.Data?.levelId == level) is not { } chosen) return Stuck("the family has no child of the right year");
        chosen.OnClickCard();
        return true;
    }

    bool TapHomeButton(NavigationButton[]? inButtons, PlayerSceneName inScene)
    {
        // A missing array counts as an empty one, so it also ends in Stuck instead of an
        // exception.
        if (Array.Find(inButtons ?? [], button => button.scene == inScene) is not { } way) return Stuck($"no button leads to {inScene}");
        way.TestClickNavBtn();
        return true;
    }

    bool TapSubject(List<SubjectButton> inButtons)
    {
        var wanted = destination?.Subject ?? 0;
        // A wanted subject is never replaced by another. Without one, subject 3 is tried, then the
        // third button in the list; with fewer than three buttons the run is stuck.
        var button = inButtons.Find(b => b.Data.id == (wanted > 0 ? wanted : UsualSubject)) ?? (wanted > 0 ? null : inButtons.ElementAtOrDefault(2));
        if (button == null) return Stuck("the subject is not there");
        // A subject that is marked as "coming soon" opens, too, for developers who work on it.
        if (wanted > 0) button.Data.isComingSoon = false;
        button.TestClickSubjectBtn();
        return true;
    }

    bool TapChapter(ChapterButton? inFirst)
    {
        var button = inFirst;
        // Without a chapter in the destination, or without the panel, the button that was passed
        // in is used.
        if (destination is { Chapter: > 0 } way && GetPanel<ChaptersPanel>() is { } panel)
        {
            // The group that contains the chapter is selected before its tile is looked up in the
            // panel.
            if (panel.Object.GetAll<ChapterGroupButton>().FirstOrDefault(tab => tab.Data.chapters.Exists(c => c.id == way.Chapter)) is { } tab) panel.SelectChapterGroup(tab);
            button = panel.Object.GetAll<ChapterButton>().FirstOrDefault(tile => tile.Data.id == way.Chapter);
            // Both flags are changed before the tap, so that a chapter that is locked or "coming
            // soon" can be opened as well.
            if (button != null) (button.Data.isComingSoon, button.Data.isUnlocked) = (false, true);
        }
        if (button == null) return Stuck("the chapter is not there");
        button.TestClickChapterBtn();
        return true;
    }

    bool TapExercise(ExerciseButton? inFirst)
    {
        var button = inFirst;
        if (destination is { Exercise: > 0 } way)
        {
            // The search replaces the button that was passed in. If the exercise isn't found, the
            // run stops instead of opening another one.
            button = GetPanel<SelectExercisePanel>()?.Object.GetAll<ExerciseButton>(true).FirstOrDefault(tile => tile.Model?.id == way.Exercise);
            // The states of the questions have to be set before the exercise is opened below.
            if (way.Question > 0) button?.Model?.StartAt(way.Question);
        }
        if (button?.Model is not { } exercise) return Stuck("the exercise is not there");
        // Some chapters open their first exercise instead of the list.
        if (GetPanel<SelectExercisePanel>() is { IsOpen: true }) button.OnClickExerciseButton();
        else Need<GameplaySystem>().ExerciseSelected(exercise, 0);
        return true;
    }

    /// <summary>Opens the profile, and from there the list of the family's pupils.</summary>
    public void AutomateTapMyProfileBtn()
    {
        var panel = Need<MyProfilePanel>();
        panel.OpenProfileSettings();
        panel.GoToStudentList();
    }

    /// <summary>Opens a screen that has no step of its own, from the hub.</summary>
    IEnumerator GoBeyond(string inScene)
    {
        // While the hub is open, the data for the next screen may still be loading in the background.
        while (Application.CurrentScene != PlayerSceneName.MainApp || Need<AsyncBackgroundLoader>().IsBusy()) yield return null;
        // The name is looked up among the main scenes first, then among the additive ones, whose
        // first panel is opened once the callback runs. A name that is in neither list does
        // nothing.
        if (Enum.TryParse<PlayerSceneName>(inScene, out var scene)) Need<HomePanel>().LoadSubMainAppScene(scene);
        else if (Enum.TryParse<AddressableScenesList>(inScene, out var over))
            AddressableScenesSystem.OpenScene(over, () => Host.Scenes.Additive.FirstOrDefault(s => s.Name == inScene)?.Get<AdditiveSceneSetter>()?.panel.FirstOrDefault()?.OpenPanel());
    }
}

static class ExerciseStart
{
    /// <summary>Marks all questions before this one as solved, as if the pupil had come this far.</summary>
    public static void StartAt(this ExerciseModel inExercise, int inQuestionId)
    {
        // Stays true until the wanted question is reached and can't become true again. With
        // questions 11, 12 and 13 and the id 12, question 11 becomes Correct, 12 and 13
        // InProgress. An id that isn't in the exercise marks all of them Correct.
        var isBefore = true;
        foreach (var question in inExercise.questions)
        {
            isBefore &= question.id != inQuestionId;
            question.state = isBefore ? QuestionState.Correct : QuestionState.InProgress;
        }
    }
}

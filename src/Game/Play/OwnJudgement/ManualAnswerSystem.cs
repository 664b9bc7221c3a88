using Norvel.App;
using Norvel.Play.Hud;

namespace Norvel.Play.OwnJudgement;

/// <summary>Handles answers that the program can't judge. Pupils compare their answer with the author's and judge it themselves.</summary>
public sealed class ManualAnswerSystem : AppSystem, IAssignable
{
    /// <summary>The id of the tutorial about judging one's own answer, in the list of tutorials that a pupil has seen.</summary>
    public const int ManualAnswerId = 1002;

    static ManualAnswerPanel Panel => Need<ManualAnswerPanel>();

    public void Assign() => Need<GameplaySystem>().OnQuestionChange += (_, _) => Close();

    /// <summary>Asks the pupil to judge the answer that was just given. Afterwards <see cref="IQuestionHost.TakeOwnJudgement"/> is called.</summary>
    /// <returns>False when there is nothing to judge: the program has compared the answer itself, or the authors wrote none to compare with.</returns>
    public static bool Ask(QuestionStage inStage)
    {
        if (inStage.Template is not { TemplateVerificationType: TemplateVerificationType.Manual } template || template.GetCorrectAnswers() is not { Count: > 0 } examples) return false;
        // The pupil may still zoom into the answer, but can't change it any more.
        Need<PlayableExercisePanel>().card.Lock();
        AddressableScenesSystem.OpenScene(AddressableScenesList.ManualAnswer,
            () => Need<ManualAnswerSystem>().DisplayManualAnswersPanel(template.GetUserAnswer(), examples, template.GetCorrectAudios()));
        return true;
    }

    /// <param name="audioIds">The ids of the audio clips, one for each of the authors' answers; 0 for an answer without a clip.</param>
    public void DisplayManualAnswersPanel(string inUserData, List<string> inCorrectData, List<int> audioIds)
    {
        Panel.DisplayData(inUserData, inCorrectData, audioIds);
        if (!Need<TemplatesTutorialSystem>().CanPassTutorial(ManualAnswerId)) Panel.StartTutorial();
    }

    /// <summary>Closes the panel when the pupil leaves the question. No judgement is counted then.</summary>
    public static void Close()
    {
        // Most chapters never load this panel, so it may not exist.
        if (Application.Panels.OfType<ManualAnswerPanel>().FirstOrDefault() is { IsOpen: true } panel) panel.Cancel();
    }

    public override void ReleaseReferences() { }
}

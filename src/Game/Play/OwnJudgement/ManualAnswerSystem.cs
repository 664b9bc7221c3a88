using Norvel.App;
using Norvel.Play.Hud;

namespace Norvel.Play.OwnJudgement;

/// <summary>Answers that no program can judge: pupils see theirs beside what authors would have written, and say how near it came.</summary>
public sealed class ManualAnswerSystem : AppSystem, IAssignable
{
    /// <summary>Among the tutorials that a pupil has seen.</summary>
    public const int ManualAnswerId = 1002;

    static ManualAnswerPanel Panel => Need<ManualAnswerPanel>();

    public void Assign() => Need<GameplaySystem>().OnQuestionChange += (_, _) => Close();

    /// <summary>Has the pupil judge the right answer that was just given; <see cref="IQuestionHost.TakeOwnJudgement"/> follows.</summary>
    /// <returns>False when there is nothing to judge: the kind is compared, or its authors wrote no answer to compare with.</returns>
    public static bool Ask(QuestionStage inStage)
    {
        if (inStage.Template is not { TemplateVerificationType: TemplateVerificationType.Manual } template || template.GetCorrectAnswers() is not { Count: > 0 } examples) return false;
        // It may be looked at from nearby meanwhile, but stays the answer that is judged.
        Need<PlayableExercisePanel>().card.Lock();
        AddressableScenesSystem.OpenScene(AddressableScenesList.ManualAnswer, () => Need<ManualAnswerSystem>().DisplayManualAnswersPanel(template.GetUserAnswer(), examples, template.GetCorrectAudios()));
        return true;
    }

    /// <param name="audioIds">One for each of the answers before; 0 for none.</param>
    public void DisplayManualAnswersPanel(string inUserData, List<string> inCorrectData, List<int> audioIds)
    {
        Panel.DisplayData(inUserData, inCorrectData, audioIds);
        if (!Need<TemplatesTutorialSystem>().CanPassTutorial(ManualAnswerId)) Panel.StartTutorial();
    }

    /// <summary>Closes the pages when the question is left: then no judgement counts.</summary>
    public static void Close()
    {
        // In most chapters the panel is never loaded.
        if (Application.Panels.OfType<ManualAnswerPanel>().FirstOrDefault() is { IsOpen: true } panel) panel.Cancel();
    }

    public override void ReleaseReferences() { }
}

using Norvel.App;
using Norvel.Play.Hud;
using Norvel.Presentation;

namespace Norvel.Play.Situation;

/// <summary>Brings the situation of a question before the question is answered, and again whenever the pupil asks for it.</summary>
public sealed class InGameSituationSystem : AppSystem, IAssignable, ITick
{
    /// <summary>Among the tutorials that a pupil has seen.</summary>
    public const int SituationId = 1001;

    QuestionModel? waiting, read;
    SituationTour? tour;

    /// <summary>A new question's situation opens by itself.</summary>
    public bool autoOpen = true;

    /// <summary>The present question has a situation that opens by itself and was not closed yet.</summary>
    public bool ComesFirst { get; private set; }

    static InGameSituationPanel? Panel => Application.Panels.OfType<InGameSituationPanel>().FirstOrDefault();

    /// <summary>Whether the situation of a question that is about to be seen comes before it.</summary>
    public static bool Precedes(QuestionModel inQuestion) =>
        inQuestion.HasSituation && GetSystem<InGameSituationSystem>() is { autoOpen: true } system && system.read != inQuestion;

    public void Assign() => Need<GameplaySystem>().OnQuestionChange += QuestionChanged;

    void QuestionChanged(ExerciseModel inExercise, int inQuestionIndex)
    {
        CloseImmediately();
        read = null;
        if (!autoOpen || inExercise.questions[inQuestionIndex] is not { HasSituation: true } question) return;
        waiting = question;
        ComesFirst = true;
    }

    // The hand that shows a new kind of exercise comes first.
    public void Tick()
    {
        if (waiting is not { } question || !IQuestionHost.Current.Stage.IsSettled || Need<TemplatesTutorialSystem>().IsPlaying) return;
        waiting = null;
        if (IQuestionHost.Current.Stage.IsBroken) ComesFirst = false;
        else Open(question);
    }

    /// <summary>Shows the situation of the open question again, because the pupil asks for it.</summary>
    public void DisplayPanel()
    {
        if (tour != null) tour.OpenCard();
        else if (Need<GameplaySystem>().CurrentQuestion is { HasSituation: true } question) Open(question);
    }

    void Open(QuestionModel inQuestion) => AddressableScenesSystem.OpenScene(AddressableScenesList.Situation, () =>
    {
        // Another question came while the screen was loading.
        if (Need<GameplaySystem>().CurrentQuestion != inQuestion || Panel is not { IsCardOpen: false } panel || tour != null) return;
        AudioSystem.StopAudio();
        Host.Input.Focus(null);
        panel.OnClosed -= Closed;
        panel.OnClosed += Closed;
        panel.BindData(inQuestion.situation!);
        if (Need<TemplatesTutorialSystem>().CanPassTutorial(SituationId)) panel.OpenSituation();
        else tour = new SituationTour(panel, Need<InGameHUDPanel>().situationButton, () => tour = null);
    });

    void Closed()
    {
        if (!ComesFirst) return;
        ComesFirst = false;
        read = Need<GameplaySystem>().CurrentQuestion;
        // Now it is the question's turn to speak.
        IQuestionHost.Current.Stage.Template?.ReadAloud();
    }

    /// <summary>Takes the situation away when the question is left or its time is over.</summary>
    public static void Close() => GetSystem<InGameSituationSystem>()?.CloseImmediately();

    void CloseImmediately()
    {
        waiting = null;
        ComesFirst = false;
        tour?.Cancel();
        tour = null;
        Panel?.CloseSituationImmediately();
    }

    public override void ReleaseReferences()
    {
        waiting = read = null;
        tour = null;
    }
}

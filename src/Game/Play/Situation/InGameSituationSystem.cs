using Norvel.App;
using Norvel.Play.Hud;
using Norvel.Presentation;

namespace Norvel.Play.Situation;

/// <summary>Shows the situation of a question before the pupil answers it, and again whenever the pupil asks for it.</summary>
public sealed class InGameSituationSystem : AppSystem, IAssignable, ITick
{
    /// <summary>The id of the tutorial about situations, in the list of tutorials that a pupil has seen.</summary>
    public const int SituationId = 1001;

    // The situations that the pupil has closed since the chapter was opened. They don't open by themselves again.
    readonly List<SituationModel> known = [];
    QuestionModel? waiting;
    SituationTour? tour;

    /// <summary>Whether the situation of a new question opens by itself.</summary>
    public bool autoOpen = true;

    /// <summary>True until the pupil has closed the situation that opens by itself for the current question.</summary>
    public bool ComesFirst { get; private set; }

    static InGameSituationPanel? Panel => Application.Panels.OfType<InGameSituationPanel>().FirstOrDefault();

    /// <summary>Returns true when the pupil will see the situation of a new question before the question itself.</summary>
    public static bool Precedes(QuestionModel inQuestion) =>
        inQuestion.HasSituation && GetSystem<InGameSituationSystem>() is { autoOpen: true } system && !system.IsTold(inQuestion);

    public void Assign() => Need<GameplaySystem>().OnQuestionChange += QuestionChanged;

    void QuestionChanged(ExerciseModel inExercise, int inQuestionIndex)
    {
        CloseImmediately();
        if (!autoOpen || inExercise.questions[inQuestionIndex] is not { HasSituation: true } question || IsTold(question)) return;
        waiting = question;
        ComesFirst = true;
    }

    bool IsTold(QuestionModel inQuestion) => known.Exists(inQuestion.situation!.IsSameAs);

    // Opens the situation once the question is ready. If the exercise kind is new to the pupil, its tutorial comes first.
    public void Tick()
    {
        if (waiting is not { } question || !IQuestionHost.Current.Stage.IsShown || Need<TemplatesTutorialSystem>().IsPlaying) return;
        waiting = null;
        if (IQuestionHost.Current.Stage.IsBroken) ComesFirst = false;
        else Open(question);
    }

    /// <summary>Shows the situation of the current question again, because the pupil asks for it.</summary>
    public void DisplayPanel()
    {
        if (tour != null) tour.OpenCard();
        else if (Need<GameplaySystem>().CurrentQuestion is { HasSituation: true } question) Open(question);
    }

    void Open(QuestionModel inQuestion) => AddressableScenesSystem.OpenScene(AddressableScenesList.Situation, () =>
    {
        // Another question may have been opened while the screen was loading.
        if (Need<GameplaySystem>().CurrentQuestion != inQuestion || Panel is not { IsCardOpen: false } panel || tour != null) return;
        AudioSystem.StopAudio();
        Host.Keyboard.Focus(null);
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
        known.Add(Need<GameplaySystem>().CurrentQuestion!.situation!);
        // The question is read aloud only now, after its situation.
        IQuestionHost.Current.Stage.Template?.ReadAloud();
    }

    /// <summary>Closes the situation when the pupil leaves the question or its time has run out.</summary>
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
        waiting = null;
        tour = null;
    }
}

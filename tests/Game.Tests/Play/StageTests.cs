using Norvel.App;
using Norvel.Data;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Play.Feedback;
using Norvel.Play.Hud;
using Norvel.Ui;
using static Norvel.Tests.QuestionTests;

namespace Norvel.Tests;

/// <summary>Questions can also be played without a pupil: in the authoring tool, with another host.</summary>
public class StageTests
{
    /// <summary>Judges answers and stores nothing.</summary>
    sealed class Trial : AppSystem, IAssignable, IQuestionHost
    {
        public Trial() => Stage = new(() => Panel);

        public QuestionCard? Panel { get; set; }
        public QuestionStage Stage { get; }
        public int Broken { get; private set; }
        public bool IsOver { get; private set; }
        static GameplaySystem Gameplay => GetSystem<GameplaySystem>()!;

        public void Assign()
        {
            Gameplay.OnQuestionChange += (exercise, place) => Stage.Show(exercise.questions[place], AppSection.Editor);
            Stage.Broken += _ => Broken++;
        }

        public void VerifyAnswer(bool isTimer)
        {
            var isRight = Stage.Template!.GetResult();
            Gameplay.OnGetResult(!isRight && Gameplay.IsLastQuestion ? GameResultTransitionType.Correction : isRight && Gameplay.IsLastQuestion ? GameResultTransitionType.Exercise : GameResultTransitionType.Question, isRight);
        }

        public void RestartQuestion() => Stage.Restart();
        public void TakeOwnJudgement(int inMistakes) { }
        public void NextPhase() => Stage.NextPhase();
        public int Stars => 3;
        public void GoOn() => Gameplay.NextExercise();
        public QuestionState StateOf(QuestionModel inQuestion) => QuestionState.InProgress;
        public void OpenExerciseList() => IsOver = true;
        public override void ReleaseReferences() => Stage.DropReferences();
    }

    static ExerciseModel Exercise(int inId, int inIndex, params QuestionModel[] inQuestions)
    {
        var exercise = PlaySession.Exercise(inId, inQuestions);
        exercise.index = inIndex;
        return exercise;
    }

    [Fact]
    public void ATrialDoesNotChangeTheQuestion()
    {
        Trial trial = null!;
        using var app = new ExerciseApp(inEditor: true, inMore: plan =>
        {
            plan.System<GameplaySystem>();
            plan.System<ScoreSubmitSystem>();
            trial = plan.System<Trial>();
            plan.System<InGameHUDSystem>();
            plan.System<AnswersTransitionSystem>();
            plan.Panel(scene =>
            {
                var panel = PlayableExercisePanel.Build(scene);
                trial.Panel = panel.card;
                return panel;
            }, inOpens: true);
            plan.Panel(InGameHUDPanel.Build);
            plan.Panel(AnswersTransitionPanel.Build);
        });
        SelectablePhraseBlock Phrase(bool inRight) => trial.Stage.Template!.Object.GetAll<SelectablePhraseBlock>().First(phrase => phrase.IsToggle == inRight);
        void Answer(bool inRight)
        {
            app.Tap(Phrase(inRight));
            app.Tap("Validate");
            app.Pass(2);
        }
        var (second, empty, first) = (Exercise(1, 7, Phrases("A|right", "B"), Phrases("A", "B|right")), Exercise(2, 3), Exercise(3, 5, ExerciseApp.Question(4711, 10, "textCheckBox|A|right")));
        var chapter = new ChapterModel(9) { exercises = [second, empty, first] };
        var gameplay = Application.GetSystem<GameplaySystem>()!;
        gameplay.SetAvailableExercises(chapter);

        gameplay.ExerciseSelected(second, 0);
        app.Pass(1);
        Answer(false);
        app.Picture("author wrong");
        app.Tap("TryAgain");
        app.Pass(1);
        Assert.False(trial.Stage.Template!.IsFinished());
        Answer(true);
        app.Tap("Continue");
        app.Pass(1);
        Assert.Equal(second.questions[1], trial.Stage.Question);
        Answer(false);
        app.Tap("ShowAnswer");
        // The pieces change only when the pop-up has gone, so that the pupil sees it.
        for (; Application.GetPanel<AnswersTransitionPanel>()!.Canvas.Enabled; app.Pass(0.02f)) Assert.NotEqual(PieceState.Right, Phrase(true).Dress.State);
        app.Pass(1);
        app.Picture("author answer");
        Assert.Equal((true, PieceState.Right), (trial.Panel!.exerciseLock.Object.Active, Phrase(true).Dress.State));
        app.Tap("Validate");
        Assert.True(trial.IsOver);
        gameplay.ExerciseSelected(second, 1);
        app.Pass(1);
        Answer(true);
        app.Picture("author result");
        Assert.True(Application.GetPanel<AnswersTransitionPanel>()!.fullTransition.Object.ActiveInTree);
        app.Tap("Continue");

        gameplay.PreviousExercise();
        app.Pass(1);
        app.Picture("author broken");
        Assert.Equal((first.questions[0], true, 1), (trial.Stage.Question, trial.Stage.IsBroken, trial.Broken));
        Assert.Equal([(second, 7), (empty, 3), (first, 5)], chapter.exercises.Select(static e => (e, e.index)));
        Assert.Equal(["//0. Template Error: template reference must be not null !"], app.Problems);
    }
}

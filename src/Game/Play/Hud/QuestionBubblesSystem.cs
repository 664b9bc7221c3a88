using Norvel.App;

namespace Norvel.Play.Hud;

/// <summary>Shows a lantern for each question of the exercise.</summary>
public sealed class QuestionBubblesSystem : AppSystem, IAssignable
{
    /// <summary>The number of lanterns that fits between the buttons. If there are more questions, those around the current one are shown.</summary>
    const int Most = 9;

    readonly List<BubbleItem> questionBubbles = [];

    public string bubbleAsset = nameof(BubbleItem);

    public void Assign()
    {
        Need<GameplaySystem>().OnQuestionChange += QuestionChanged;
    }

    public void QuestionChanged(ExerciseModel inExercise, int inQuestionIndex)
    {
        TakeDown();
        var (panel, pool) = (Need<QuestionBubblesPanel>(), Need<PoolSystem>());
        var questions = inExercise.questions;
        var first = Math.Clamp(inQuestionIndex - Most / 2, 0, Math.Max(0, questions.Count - Most));
        for (var i = first; i < Math.Min(questions.Count, first + Most); i++)
        {
            var bubble = pool.Spawn<BubbleItem>(bubbleAsset);
            bubble.BindData(questions[i], i);
            bubble.OnTapped += GoTo;
            if (i == inQuestionIndex) bubble.Select();
            panel.AddChild(bubble);
            questionBubbles.Add(bubble);
        }
        panel.SetupLayout(questions.Count < 2);
    }

    /// <summary>Returns all lanterns to the pool.</summary>
    public void TakeDown()
    {
        foreach (var old in questionBubbles)
        {
            old.Release();
            Need<PoolSystem>().Despawn(old.Object);
        }
        questionBubbles.Clear();
        Need<QuestionBubblesPanel>().ClearList();
    }

    static void GoTo(BubbleItem inBubble)
    {
        var gameplay = Need<GameplaySystem>();
        if (gameplay.CurrentQuestion != inBubble.Question && gameplay.CanGoTo(inBubble.Place)) gameplay.GoTo(inBubble.Place);
    }

    public override void ReleaseReferences() => questionBubbles.Clear();
}

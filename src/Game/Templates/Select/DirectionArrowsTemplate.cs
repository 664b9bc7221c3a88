/*
 * Lets pupils build a row of arrows and compares it with the path in the question. Build reads
 * that path into way and takes all the arrow blocks in advance. A block is either in arrows, in
 * the order of the steps, or in spares; SpawnArrow and DeSpawnArrow move it between the two. The
 * arrow at index i belongs in places[i], which DeleteArrowBlock restores after it has made gaps.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils describe a path through a picture with a row of arrows. They can turn or delete the arrows that they select.</summary>
public sealed partial class DirectionArrowsTemplate : TemplateBase
{
    const int UsualMost = 8;

    readonly List<ArrowBlock> arrows = [], spares = [];
    ArrowType[] way = [];
    /// <summary>The largest number of arrows in the path.</summary>
    int maxArrow;

    protected override float FadeIn => 0.5f;
    IEnumerable<ArrowBlock> Selected => arrows.Where(static arrow => arrow.IsSelected);

    /// <summary>
    /// The third field holds the steps, separated by #. Empty parts are dropped, so a # at the end
    /// adds no step; a missing field gives no steps.
    /// </summary>
    static string[] StepsOf(QuestionModel inQuestion) => inQuestion.Fields.ElementAtOrDefault(2)?.textA.Split('#', StringSplitOptions.RemoveEmptyEntries) ?? [];

    public static string? Missing(QuestionModel inQuestion) =>
        StepsOf(inQuestion) is not { Length: > 0 } steps ? "Show the path with the arrows."
        : Array.Find(steps, static step => ArrowBlock.TypeOf(step) == null) is { } stranger ? $"No arrow stands for the step “{stranger}”: draw the path again." : null;

    protected override void Build()
    {
        arrows.Clear();
        spares.Clear();
        // A step without an arrow type would throw here, so the question must have passed Missing.
        way = [.. StepsOf(Question).Select(static step => ArrowBlock.TypeOf(step)!.Value)];
        // A path of 3 steps still offers 8 places, so the number of places doesn't tell its
        // length. A path of 10 steps gets 10.
        maxArrow = Math.Max(UsualMost, way.Length);
        for (var i = 0; i < maxArrow; i++)
        {
            var arrow = Take<ArrowBlock>(BlockName.ArrowBlock, arrowsContainer);
            arrow.OnTap += () => OnSelectDirectionArrow(arrow);
            spares.Add(arrow);
        }
        BindVoice(audioButton, Question.Fields[1].textAVocal);
    }

    static void OnSelectDirectionArrow(ArrowBlock inArrow)
    {
        if (inArrow.IsSelected) inArrow.Unselect();
        else inArrow.Select();
    }

    /// <summary>
    /// A direction turns all selected arrows if there are any. Otherwise it adds an arrow at the
    /// end, and does nothing when the path is full.
    /// </summary>
    void InspectorOptionClicked(ArrowButton inButton)
    {
        if (inButton.Type == ArrowType.Delete) DeleteArrowBlock();
        else if (Selected.Any())
            foreach (var arrow in Selected.ToList()) arrow.BindData(inButton.Type);
        else if (arrows.Count < maxArrow) SpawnArrow(inButton.Type).PlayAnimation();
    }

    /// <summary>
    /// Needs a spare block. Callers ensure this by checking maxArrow or by emptying the path first.
    /// </summary>
    ArrowBlock SpawnArrow(ArrowType inType)
    {
        var arrow = spares[^1];
        spares.RemoveAt(spares.Count - 1);
        arrow.BindData(inType);
        // The count before the arrow is added is the index of the first free place, so Add must
        // come later.
        arrow.Object.SetParent(places[arrows.Count].Object);
        arrow.Rect.AnchoredPosition = default;
        arrows.Add(arrow);
        return arrow;
    }

    void DeSpawnArrow(ArrowBlock inArrow)
    {
        arrows.Remove(inArrow);
        spares.Add(inArrow);
        inArrow.Unselect();
        inArrow.Object.SetParent(arrowsContainer.Object);
    }

    /// <summary>Deletes the selected arrows or, if none is selected, the last one. The remaining arrows close the gaps.</summary>
    void DeleteArrowBlock()
    {
        // The selection is copied because DeSpawnArrow changes both the list and the selection
        // while the loop runs.
        var leaving = Selected.Any() ? Selected.ToList() : arrows.TakeLast(1).ToList();
        foreach (var arrow in leaving) DeSpawnArrow(arrow);
        foreach (var (place, arrow) in arrows.Index())
        {
            // The arrow keeps its position on the screen under its new parent, so that it can
            // glide from there to the middle of the place.
            arrow.Object.SetParent(places[place].Object, inKeepPlace: true);
            arrow.GlideTo(default);
        }
    }

    public override bool GetResult() => arrows.Select(static arrow => arrow.Type).SequenceEqual(way);
    /// <summary>
    /// True for a correct beginning: if the path is right, up, up, then right, up only lacks a
    /// step, but right, down is wrong.
    /// </summary>
    public override bool OnlyLacksSomething => arrows.Count < way.Length && arrows.Select(static arrow => arrow.Type).SequenceEqual(way.Take(arrows.Count));
    public override bool IsFinished() => arrows.Count > 0;

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        // Steps are compared by position. After one forgotten step, later arrows are judged
        // against the wrong neighbour, and arrows beyond the end of the path are wrong.
        foreach (var (step, arrow) in arrows.Index())
            if (step < way.Length && arrow.Type == way[step]) arrow.SetCorrectColor();
            else arrow.SetWrongColor();
    }

    public override void ShowCorrectAnswer()
    {
        // Returning all arrows first leaves enough spares for the whole path, as maxArrow is at
        // least its length.
        RestartTemplate();
        foreach (var step in way) SpawnArrow(step).SetCorrectColor();
    }

    public override void RestartTemplate()
    {
        foreach (var arrow in arrows.ToList()) DeSpawnArrow(arrow);
    }

    /// <summary>Presses buttons that are wrong as the first step, so that the tutorial doesn't reveal the answer.</summary>
    protected override List<HandPosition> ShowHow() =>
        [.. inspectorOperations.Where(button => button.Type != way[0]).Take(2).Select(static button => new HandPosition(LowerEdge(button), button.Click))];
}

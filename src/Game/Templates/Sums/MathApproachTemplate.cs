/*
 * Combines a free approach with a row below it for the result and its unit. Only the result and a
 * typed unit go into answers, so the approach stays outside the program's judgement. The
 * question's fields are read by place: 0 is the model solution, 1 the text before the result, 2
 * the result and 3 the unit. After Build has filled the controls, GenerateCompleted arranges the
 * row, and typing in it arranges it again. ShowCorrectAnswer puts the model solution in place of
 * the approach, and Open reverses that.
 */
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A problem to solve. Pupils write down their approach and judge it themselves. The program judges the result.</summary>
public sealed class MathApproachTemplate : TypingTemplate
{
    const float RowHeight = 131, Between = 43, Edge = 36, Gap = 30, FieldHeight = 96, ResultWidth = 199, UnitWidth = 300, WidestField = 460, SecondsPerLetter = 0.2f;

    TypedAnswer approach = null!, result = null!, unit = null!;
    ModelAnswer solution = null!;
    Box row = null!;

    public Text resultTxt = null!, unitStatic = null!;
    /// <summary>Play the voices of the first field, whose text is shown only as the correction, and of the text before the result.</summary>
    public Button audioButton = null!, resultVoice = null!;

    public static MathApproachTemplate Build(Builder inParent)
    {
        var template = inParent.Template<MathApproachTemplate>();
        var area = template.Area.Inside();
        template.approach = TypedAnswer.BuildLong(area, "Approach").Fill(0, 0, 0, RowHeight + Between);
        template.solution = ModelAnswer.Build(area, "Solution", 76, 800).Fill(0, 0, 0, RowHeight + Between);
        template.row = area.Box("Result", Look.Sand, 28).Edge(Anchor.Bottom, RowHeight);
        var inside = template.row.Inside();
        template.audioButton = inside.Voice("Voice");
        template.resultVoice = inside.Voice("Voice of the text");
        template.resultTxt = inside.Text("Before", "", 46, 800, Look.Ink);
        template.unitStatic = inside.Text("Unit", "", 46, 800, Look.Ink);
        template.resultTxt.Overflow = template.unitStatic.Overflow = TextOverflow.Shrink;
        template.resultTxt.Mode = template.unitStatic.Mode = TextMode.Math;
        template.result = TypedAnswer.Build(inside, "TypedResult", 46, 20, "");
        template.unit = TypedAnswer.Build(inside, "TypedUnit", 46, 20, "");
        template.result.IsResult = true;
        template.result.OnTyped += template.ArrangeRow;
        template.unit.OnTyped += template.ArrangeRow;
        return template;
    }

    /// <summary>
    /// Returns null if the question has too few fields or a paragraph stands at this place, so
    /// callers treat both as a part that isn't there.
    /// </summary>
    static QuizFieldModel? PartOf(QuestionModel inQuestion, int inPlace) => inQuestion.Fields.ElementAtOrDefault(inPlace) is { QFType: not QuizFieldsType.Paragraph } field ? field : null;

    /// <summary>
    /// Build takes the result without a null check, so it needs a question for which this returns
    /// null.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        PartOf(inQuestion, 2) is not { } result || !TypedText.CanBeTyped(result.textA) ? "Write the result." : null;

    protected override void Build()
    {
        var measure = PartOf(Question, 3);
        // A unit is typed only if it is switched on and has text. Otherwise its text, if there is
        // any, is printed after the result.
        var isUnitTyped = measure is { toggleA: true, HasTextA: true };
        row.Color = PlayLanguage.Subject.Pale;
        BindVoice(audioButton, Question.Fields[0].textAVocal);
        BindVoice(resultVoice, PartOf(Question, 1)?.textAVocal ?? 0);
        resultTxt.Value = PartOf(Question, 1)?.textA ?? "";
        unitStatic.Value = isUnitTyped ? "" : measure?.textA ?? "";
        approach.Initialize("");
        approach.Field.Placeholder!.Value = PlayLanguage.Text("WriteHere");
        result.Initialize(PartOf(Question, 2)!.textA);
        unit.Initialize(isUnitTyped ? measure!.textA : "");
        unit.Object.Active = isUnitTyped;
        // The result must be added before the unit, because ShowHow skips the first answer to find
        // the unit.
        answers.Add(result);
        if (isUnitTyped) answers.Add(unit);
        Open();
    }

    public override void GenerateCompleted() => ArrangeRow();

    // Arranges the parts of the row in reading direction.
    void ArrangeRow()
    {
        // Uses the expected answers and not the typed ones, so the direction can't change while
        // the pupil types.
        var reading = TextVerbs.ReadingOf([resultTxt.Value, result.Expected, unitStatic.Value + unit.Expected]);
        result.Size(WidthOf(result, ResultWidth), FieldHeight);
        unit.Size(WidthOf(unit, UnitWidth), FieldHeight);
        var start = Edge;
        foreach (var voice in new[] { audioButton, resultVoice })
            if (voice.Object.Active) Place(voice, voice.Rect.Width, -12);
        // The width to keep free after the text. An empty result and an empty typed unit need 199
        // + 30 + 300 = 529. If the row is 1200 wide and no voice is active, the text gets at most
        // 1200 - 36 - 30 - 529 - 36 = 569.
        var after = result.Rect.Width + (unit.Object.Active ? Gap + unit.Rect.Width : unitStatic.Value.Length > 0 ? Gap + MathF.Min(unitStatic.PreferredWidth + 2, WidestField) : 0);
        if (resultTxt.Value.Length > 0) Place(resultTxt, MathF.Min(resultTxt.PreferredWidth + 2, row.Rect.Width - start - Gap - after - Edge));
        Place(result, result.Rect.Width);
        if (unit.Object.Active) Place(unit, unit.Rect.Width);
        else Place(unitStatic, MathF.Min(unitStatic.PreferredWidth + 2, WidestField));
        resultTxt.Anchor = unitStatic.Anchor = reading.Start;
        // The fields have their final widths only now, so their texts are fitted last.
        foreach (var answer in answers) answer.FitText();

        // Places a part at start and moves start behind it, so the order of the calls is the order
        // in the row. The shift counts twice to tighten both sides: with -12, a voice begins at 24
        // instead of 36, and the gap after it is 18 instead of 30.
        void Place(Component inThing, float inWidth, float inShift = 0)
        {
            inThing.Size(inWidth, inThing is Text ? RowHeight - 16 : inThing.Rect.Height).At(reading, Anchor.Left, start + inShift);
            start += inWidth + Gap + 2 * inShift;
        }
    }

    /// <summary>
    /// An empty field keeps its least width. A result whose text is 250 wide gets 258, and from 452
    /// on the field stays at 460.
    /// </summary>
    static float WidthOf(TypedAnswer inAnswer, float inLeast) => inAnswer.IsEmpty ? inLeast : Math.Clamp(inAnswer.PreferredWidth + 8, inLeast, WidestField);

    /// <summary>Returns the pupil's approach or, if there is none, the typed result.</summary>
    public override string GetUserAnswer() => approach.IsEmpty ? string.Join(' ', answers.Select(static answer => answer.Value.Trim())) : approach.Value;

    public override void ShowCorrectAnswer()
    {
        base.ShowCorrectAnswer();
        // The widths depend on the texts in the fields, so the row is arranged after the base
        // class has done its part.
        ArrangeRow();
        approach.Field.ReadOnly = true;
        // Without a model solution the pupil's approach stays visible, but can't be changed any
        // more.
        if (!Question.Fields[0].HasTextA) return;
        approach.Object.Active = false;
        solution.Object.Active = true;
        solution.Show(Question.Fields[0].textA, true, PlayLanguage.Text("WriteSolution"));
    }

    /// <summary>Clears the result, because only the result was wrong. The approach stays, so that the pupil can check it.</summary>
    public override void RestartTemplate()
    {
        base.RestartTemplate();
        ArrangeRow();
        Open();
    }

    protected override void ClearAnswer()
    {
        // RestartTemplate keeps the approach, so it is cleared separately.
        RestartTemplate();
        approach.Clear();
    }

    void Open()
    {
        // Makes the approach writable and hides the model solution. Build calls this too, so that
        // a question doesn't begin in the state that ShowCorrectAnswer leaves.
        approach.Field.ReadOnly = solution.Object.Active = false;
        approach.Object.Active = true;
    }

    /// <summary>Types a sample approach, then a result and, if pupils must type it, a unit.</summary>
    protected override List<HandPosition> ShowHow() =>
    [
        new(LowerEdge(approach), () => approach.TypeSample(PlayLanguage.Text("WriteSample"), SecondsPerLetter)),
        new(LowerEdge(result), () => result.TypeSample(TypedText.Sample([result.Expected], TypedText.Digits), WritingSpeed)),
        .. answers.Skip(1).Select(measure => new HandPosition(LowerEdge(measure), () => measure.TypeSample(TypedText.Sample([measure.Expected]), WritingSpeed)))
    ];
}

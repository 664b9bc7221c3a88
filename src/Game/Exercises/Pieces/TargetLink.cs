/*
 * Shows a dot on a picture and keeps its position as text in the field's groupId. LieOn reads that
 * text through PointOf to place the dot; the callback it gives the stage writes a new point back
 * and saves the field.
 */
using System.Globalization;
using System.Numerics;
using Norvel.Exercises.Stage;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>The point of a picture that a label names. Authors can drag it.</summary>
public sealed class TargetLink : BlockBase
{
    const float Side = 32;

    Box dot = null!;

    public static TargetLink Build(Builder inParent)
    {
        var dot = inParent.Box("Target", Look.Ink, Side / 2);
        dot.Border = 6;
        dot.BorderColor = Look.Paper;
        return dot.Object.Add(new TargetLink { dot = dot });
    }

    /// <param name="inDefault">The position for fields that store none.</param>
    public StagePlace LieOn(PictureStage inStage, QuizFieldModel inField, Vector2 inDefault)
    {
        Initialize(inField);
        var place = inStage.Put(this, PointOf(inField) ?? inDefault, Vector2.Zero, "", null, point =>
        {
            // The casts cut off decimals: 120.9 and -45.2 are stored as "120/-45".
            inField.groupId = $"{(int)point.X}/{(int)point.Y}";
            Records.Save(inField);
        });
        place.Least = new Vector2(Side);
        dot.Hittable = place.Enabled;
        return place;
    }

    /// <summary>
    /// Null unless there are exactly two numbers around one slash, so a null groupId, "120" or
    /// "1/2/3" makes LieOn use its default.
    /// </summary>
    public static Vector2? PointOf(QuizFieldModel inField) =>
        inField.groupId?.Split('/') is [var x, var y] && float.TryParse(x, CultureInfo.InvariantCulture, out var across) && float.TryParse(y, CultureInfo.InvariantCulture, out var up)
            ? new Vector2(MathF.Round(across), MathF.Round(up)) : null;

    public override void ResetBlock() { }
    public override bool IsCorrect() => false;
}

/*
 * Builds the badge once and fits it to an exercise whenever BindData is called. An exercise of the
 * Index type shows its number, and beside it the stars unless it only has to be read; another type
 * shows a picture from ExerciseButton.pictures. The badge's width follows from which of these are
 * visible.
 */
using System.Globalization;
using Norvel.Exercises;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.List;

/// <summary>The badge of the current exercise. It shows the number and the stars, or a picture.</summary>
public sealed class ExerciseBanner : Component
{
    const float Height = 88, OneDigit = 44, Stars = 168;

    public Box bannerImage = null!;
    public Text exerciseIndex = null!;
    public Image displayIcon = null!;
    public StarRow stars = null!;

    public static ExerciseBanner Build(Builder inInside)
    {
        var subject = PlayLanguage.Subject;
        var ground = inInside.Box("Exercise", subject.Face, 28).Size(OneDigit + Stars, Height).Untouchable();
        var banner = ground.Object.Add(new ExerciseBanner { bannerImage = ground });
        banner.exerciseIndex = ground.Inside().Text("Number", "", 42, 800, Look.Paper).Size(OneDigit, Height).At(Reading.Chapter, Anchor.Left, 16);
        banner.stars = StarRow.Build(ground.Inside(), 42, 45, Look.Mix(subject.Face, SKColors.White, 0.35f)).At(Reading.Chapter, Anchor.Right, -14);
        banner.displayIcon = ground.Inside().Image("Kind").Size(64, 64).Untouchable();
        return banner;
    }

    public void BindData(ExerciseModel inExercise, bool isEditor)
    {
        var isNumbered = inExercise.buttonType == ExerciseButtonType.Index;
        var hasStars = isNumbered && !TemplatesSystem.IsOnlyRead(inExercise);
        exerciseIndex.Object.Active = isNumbered;
        stars.Object.Active = hasStars;
        displayIcon.Object.Active = !isNumbered;
        // The dictionary has no entry for Index, so the lookup must stay behind this check, or it
        // would throw.
        if (!isNumbered) displayIcon.Picture = Host.Pictures.Get(ExerciseButton.pictures[inExercise.buttonType]);
        // When authors try out an exercise in which nothing is written yet, it has no number.
        exerciseIndex.Value = inExercise.displayIndex > 0 ? inExercise.displayIndex.ToString(CultureInfo.InvariantCulture) : "–";
        // Measured only after the new number is set. With a preferred width of 70 the text gets
        // 72, and the badge 240 with stars (72 + 168) or 104 without (72 + 32). With a picture it
        // is 88, which makes it square.
        var width = MathF.Max(OneDigit, exerciseIndex.PreferredWidth + 2);
        exerciseIndex.Width(width);
        bannerImage.Width(hasStars ? width + Stars : isNumbered ? width + 32 : Height);
        stars.LightStars(isEditor ? 0 : inExercise.score?.stars ?? 0);
    }
}

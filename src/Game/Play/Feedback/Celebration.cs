/*
 * Build creates the texts, Tumbo and the garland once, and Play fills and animates them anew for
 * each answer. Leave shrinks the whole component to nothing and can then call back, so Play has to
 * restore the scale before anything is visible again.
 */
using System.Numerics;
using Norvel.Figure;
using Norvel.Presentation.Extensions;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.Feedback;

/// <summary>Shows in large letters whether the answer was right. Below, Tumbo is happy among lamps, or thinks about the mistake.</summary>
public sealed class Celebration : Component
{
    static readonly string[] rightTexts = ["FeedbackRight", "FeedbackGreat", "FeedbackExactly", "FeedbackThinking", "FeedbackThatsIt", "FeedbackBrilliant"];
    static readonly string[] wrongTexts = ["FeedbackWrong", "FeedbackAlmost", "FeedbackNotYet"];

    Text title = null!, second = null!;
    TumboFigure tumbo = null!;
    Garland garland = null!;

    public static Celebration Build(Builder inInside)
    {
        var celebration = inInside.Add<Celebration>("Celebration").Fill();
        var inside = celebration.Inside();
        celebration.garland = inside.Garland().At(Anchor.Bottom, 0, 387);
        celebration.tumbo = inside.Tumbo("Tumbo").Size(436, 458).At(Anchor.Bottom, 0, 292);
        celebration.title = inside.Text("Title", "", 160, 800, Look.Paper).Size(1700, 200);
        celebration.title.Overflow = TextOverflow.Shrink;
        celebration.second = inside.Text("Second", "", 56, 700, Look.Ink).Size(1500, 90);
        celebration.second.Overflow = TextOverflow.Shrink;
        return celebration;
    }

    public void Play(bool inIsRight, bool inIsTimeOver = false)
    {
        // Time-up replaces the title only for a wrong answer; a right one still gets random praise
        // when the time is over.
        title.Value = PlayLanguage.Text(!inIsRight && inIsTimeOver ? "PlayTimeUp" : (inIsRight ? rightTexts : wrongTexts).PickRandom()!);
        title.Color = inIsRight ? Look.Paper : Look.Ink;
        second.Object.Active = !inIsRight;
        second.Value = inIsRight ? "" : PlayLanguage.Text(IQuestionHost.Current.Stage.OnlyLacksSomething ? "FeedbackIncomplete" : "FeedbackWrongText");
        // Vowel marks need additional room above and below the line.
        var marks = ArabicText.HasMarks(title.Value) ? 30 : 0;
        // Measured from the middle, the texts stay near Tumbo on a high screen.
        title.At(Anchor.Center, 0, 432 - marks);
        // The second line moves down twice as far as the title, because it needs room for the
        // title's marks and its own. With marks, the title goes from 432 to 402 and this line from
        // 321 to 261, so the gap grows from 111 to 141.
        second.At(Anchor.Center, 0, 321 - 2 * marks);
        // Switched off first, so that after two right answers in a row the garland is activated
        // anew instead of just staying on.
        garland.Object.Active = false;
        garland.Object.Active = inIsRight;
        tumbo.Play(inIsRight ? TumboState.RightAnswer : TumboState.WrongAnswer);
        foreach (var text in (Text[])[title, second])
        {
            Host.Tweens.Kill(text.Rect);
            text.Rect.Scale = new Vector2(0.8f);
            text.Rect.ScaleTo(1, text == title ? 0.6f : 0.85f).Ease(EaseType.BackEaseOut);
        }
        // Leave ends at scale 0, which would keep the next answer invisible.
        Rect.Scale = Vector2.One;
    }

    public void Leave(float inSeconds, Action? inThen = null)
    {
        Host.Tweens.Kill(Rect);
        var leaving = Rect.ScaleTo(0, inSeconds).Ease(EaseType.BackEaseIn);
        if (inThen != null) leaving.OnComplete(inThen);
    }
}

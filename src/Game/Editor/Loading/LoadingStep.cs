/*
 * Draws one row of the loading list: a round sign, a name and a count on a coloured ground. Build
 * creates the row in the ToCome state. LoadingView then calls Show whenever the state changes and
 * sets Count separately, since Show touches the count's text only to empty it for a finished row.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Loading;

public enum LoadingStepState { ToCome, Now, Done, Failed }

/// <summary>One part of the data on the loading screen, with a sign for its state and a count of what is loaded.</summary>
public sealed class LoadingStep : Component
{
    const float Sign = 34;

    Box ground = null!, sign = null!;
    Image glyph = null!;
    Text label = null!, count = null!;

    public string Count { set => count.Value = value; }

    internal static LoadingStep Build(Builder inInside, string inName)
    {
        var ground = inInside.Box(inName, SKColors.Transparent, StaffLook.Corner).Untouchable();
        var step = ground.Object.Add<LoadingStep>();
        step.ground = ground;
        var inside = step.Inside();
        step.sign = inside.Box("Sign", SKColors.Transparent, Sign / 2).At(Anchor.Left, 20).Size(Sign, Sign).Untouchable();
        step.glyph = step.sign.Inside().Image("Glyph").Fill(5, 5, 5, 5).Untouchable();
        // The name begins 20 to the right of the sign: 20 + 34 + 20 = 74.
        step.label = inside.Text("Label", inName, StaffLook.TextSize, 600, Look.Ink, TextAnchor.MiddleLeft).Fill(74, 0, 180, 0);
        step.count = inside.Text("Count", "", 24, 500, Look.InkSoft, TextAnchor.MiddleRight).Fill(400, 0, 20, 0);
        // Comes last, because Show writes to all five fields set above.
        step.Show(LoadingStepState.ToCome);
        return step;
    }

    public void Show(LoadingStepState inState)
    {
        var isFailed = inState == LoadingStepState.Failed;
        ground.Color = isFailed ? Look.CoralPale : inState == LoadingStepState.Now ? Look.Paper : SKColors.Transparent;
        label.Color = isFailed ? Look.CoralLip : inState == LoadingStepState.ToCome ? Look.InkSoft : Look.Ink;
        count.Color = isFailed ? Look.CoralLip : Look.InkSoft;
        label.Weight = inState is LoadingStepState.Now or LoadingStepState.Failed ? 700 : 600;
        // A failed row gets no disc, so its warning glyph stands directly on the pale ground. A
        // row to come has only the ring drawn by its border.
        sign.Color = inState switch { LoadingStepState.Done => Look.Leaf, LoadingStepState.Now => Look.Sun, _ => SKColors.Transparent };
        sign.Border = inState == LoadingStepState.ToCome ? 5 : 0;
        sign.BorderColor = StaffLook.Frame;
        glyph.Object.Active = inState is LoadingStepState.Done or LoadingStepState.Failed;
        glyph.Picture = isFailed ? Host.Pictures.Glyph("warn", Look.CoralLip) : Host.Pictures.Glyph("check", Look.Paper);
        // A failed row keeps its count and so still shows how far it came, such as "3 of 8".
        if (inState == LoadingStepState.Done) count.Value = "";
    }
}

/*
 * Drives buttons, sliders and toggles as a user would, in a GameHost that each test creates and
 * disposes for itself. The controls are built first and then reached by taps, keys or posted
 * pointer events; posted events are followed by Frames before their result is checked. Handlers
 * write what they hear into a list, so the tests compare the order and number of the events and
 * not just the final state.
 */
using System.Numerics;
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests.Controls;

public class ControlTests
{
    [Fact]
    public void ADisabledButtonSwallowsTheTapAndAGroupAboveDisablesIt()
    {
        using var host = new GameHost();
        var heard = new List<string>();
        var group = host.Build(null, static b => b.Group("group").Fill());
        var below = host.Build(group.Object, static b => b.Button("below", SKColors.White).Size(200, 100));
        // Both buttons have the same size and no place of their own, so this later one covers the
        // first and should take the tap.
        var above = host.Build(group.Object, static b => b.Button("above", SKColors.White).Size(200, 100));
        below.OnClick += () => heard.Add("below");
        above.OnClick += () => heard.Add("above");
        above.OnStateChanged += s => heard.Add(s.ToString());
        host.Tap(above.Rect);
        // The click is heard last, after the release has already taken the button from Pressed
        // back to Hovered.
        Assert.Equal(["Hovered", "Hovered, Pressed", "Hovered", "above"], heard);
        heard.Clear();
        above.Interactable = false;
        host.Tap(above.Rect);
        above.Interactable = true;
        group.Interactable = false;
        host.Tap(above.Rect);
        // Neither tap adds a click, not even from the button below. Between them the button
        // returns to Hovered and not to Normal, because the pointer still rests on it after the
        // tap.
        Assert.Equal(["Disabled", "Hovered", "Disabled"], heard);
    }

    [Fact]
    public void TabAndEnterReachAButtonWithoutAPointer()
    {
        using var host = new GameHost();
        var clicks = new List<string>();
        // The list clicks is still empty while the loop runs, so the first offset is 0 for all
        // three. The second is 500 for "first" and 600 for both "hidden" and "second".
        foreach (var name in new[] { "first", "hidden", "second" })
            host.Build(null, b => b.Button(name, SKColors.White).At(Anchor.LowerLeft, clicks.Count, name.Length * 100)).OnClick += () => clicks.Add(name);
        host.Scenes.Active.Find("hidden")!.Active = false;
        host.Frames();
        host.Press(Key.Tab);
        host.Press(Key.Tab);
        host.Press(Key.Enter);
        // The first Tab reaches "first". The second passes over the inactive button, so Enter
        // clicks "second".
        Assert.Equal(["second"], clicks);
        Assert.Equal(ControlState.Focused, host.Scenes.Active.Find("second")!.Get<Button>()!.State);
    }

    [Fact]
    public void ASliderReportsOnlyAChangedValueBetweenItsEnds()
    {
        using var host = new GameHost();
        var told = new List<float>();
        var slider = host.Build(null, static b => b.Slider("volume", 0, 10).At(Anchor.Center).Width(400));
        slider.WholeSteps = true;
        slider.OnChanged += told.Add;
        slider.SetSilently(4);
        slider.Value = 4;
        // Three ways to tell nothing: a silent change to 4, the same value again, and a value that
        // is no number.
        slider.Value = float.NaN;
        Assert.Empty(told);
        var middle = slider.Rect.Position;
        // 400 units for 10 steps make 40 units a step. A press 100 right of the middle means 5 +
        // 2.5 = 7.5, rounded to 8. Both moves lie beyond the end and give 10, which is told once.
        host.Post(InputKind.PointerDown, middle + new Vector2(100, 0));
        host.Post(InputKind.PointerMove, middle + new Vector2(700, 0));
        host.Post(InputKind.PointerMove, middle + new Vector2(900, 0));
        host.Post(InputKind.PointerUp, middle + new Vector2(900, 0));
        host.Frames();
        Assert.Equal([8, 10], told);
        slider.Direction = SliderDirection.RightToLeft;
        Assert.Equal(middle.X - 200, slider.Handle!.Position.X, 2);
        // With the direction reversed, 10 is at the left end, so the Right key lowers the value to
        // 9.
        host.Press(Key.Right);
        Assert.Equal(9, slider.Value);
    }

    [Fact]
    public void ASliderKnobAtTheEndCanBeDraggedByItsOuterHalf()
    {
        using var host = new GameHost();
        var slider = host.Build(null, static b => b.Slider("volume", 0, 10).At(Anchor.Center).Width(400));
        slider.Value = 10;
        // The knob stands at the right end of the track, so this point lies 20 units outside it.
        // Dragging 200 back must give exactly 5: the distance between finger and knob is kept,
        // otherwise the result would be 5.5.
        var outside = slider.Handle!.Position + new Vector2(20, 0);
        host.Post(InputKind.PointerDown, outside);
        host.Post(InputKind.PointerMove, outside - new Vector2(200, 0));
        host.Post(InputKind.PointerUp, outside - new Vector2(200, 0));
        host.Frames();
        Assert.Equal(5, slider.Value, 3);
    }

    [Fact]
    public void OnlyOneToggleOfAGroupIsOn()
    {
        using var host = new GameHost();
        var heard = new List<string>();
        var group = host.Build(null, static b => b.Row("tabs").Size(600, 100));
        var choice = group.Object.Add<ToggleGroup>();
        Toggle Tab(string name) => host.Build(group.Object, b => b.Toggle(name, SKColors.White));
        Toggle[] tabs = [Tab("now"), Tab("next")];
        foreach (var tab in tabs)
        {
            tab.Group = choice;
            tab.OnChanged += on => heard.Add($"{tab.Name} {on}");
        }
        tabs[0].SetSilently(true);
        group.Layout();
        host.Tap(tabs[0].Rect);
        host.Tap(tabs[1].Rect);
        // The tap on the tab that is already on changes nothing. The second tap first turns the
        // old tab off and then the new one on.
        Assert.Equal(["now False", "next True"], heard);
        Assert.Equal(tabs[1], choice.Chosen);

        // A toggle that is already on joins the group, so two are on: one can be turned off, the last one stays on.
        tabs[0].Group = null;
        // Done while the tab has no group, so that the other tab stays on.
        tabs[0].IsOn = true;
        tabs[0].Group = choice;
        host.Tap(tabs[0].Rect);
        host.Tap(tabs[1].Rect);
        Assert.Equal((false, true), (tabs[0].IsOn, tabs[1].IsOn));
    }

    [Fact]
    public void AGroupThatIsSwitchedOffNoLongerDisablesItsControls()
    {
        using var host = new GameHost();
        var group = host.Build(null, static b => b.Group("form").Size(600, 100));
        var button = host.Build(group.Object, static b => b.Button("send", SKColors.White));
        var shown = new List<ControlState>();
        button.OnStateChanged += shown.Add;
        group.Interactable = false;
        group.Enabled = false;
        group.Enabled = true;
        // Interactable stays false throughout, but it counts only while the group is enabled. Each
        // of the three assignments above therefore causes one change of state.
        Assert.Equal([ControlState.Disabled, ControlState.Normal, ControlState.Disabled], shown);
    }
}

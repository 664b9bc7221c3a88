/*
 * Tests how pointer and keyboard events reach components: dragging, triggers, the focus, and the
 * keys Enter, Space, Tab and Escape. Put places controls on boxes, Drive's methods act as the
 * user, and the handlers write what they receive to lists, whose order is then compared. Objects
 * built later lie above earlier ones, and many tests put two at the same place to cover one. Time
 * matters as well: a press that follows another too soon may be ignored, so the pauses between
 * presses are part of what is tested.
 */
using System.Numerics;
using Norvel.Engine;

namespace Norvel.Tests;

public class InputTests
{
    /// <summary>
    /// Writes down the events it receives, in their order, and follows the pointer while it is
    /// dragged. Because it handles the pointer, it also serves as a pane that covers other
    /// controls.
    /// </summary>
    sealed class Piece : Component, IPointerDown, IPointerUp, IPointerClick, IDragged, ITriggered
    {
        public readonly List<string> Heard = [];
        public void OnPointerDown(PointerEvent e) => Heard.Add("down");
        public void OnPointerUp(PointerEvent e) => Heard.Add("up");
        public void OnPointerClick(PointerEvent e) => Heard.Add("click");
        public void OnDragBegin(PointerEvent e) => Heard.Add("begin");
        public void OnDrag(PointerEvent e) { Heard.Add("drag"); Rect.Position = e.Position; }
        public void OnDragEnd(PointerEvent e) => Heard.Add("end");
        public void OnTriggerEnter(TriggerArea inOther) => Heard.Add("enter " + inOther.Name);
        public void OnTriggerLeave(TriggerArea inOther) => Heard.Add("leave " + inOther.Name);
    }

    /// <summary>
    /// Creates a square box whose lower left corner is at (x, y) and returns the new component on
    /// it. The object itself is reached through that component.
    /// </summary>
    static T Put<T>(GameHost host, string name, float x, float y, float size = 100) where T : Component, new() =>
        host.Build(null, b => b.Add<Box>(name).At(Anchor.LowerLeft, x, y).Size(size, size)).Object.Add<T>();

    [Fact]
    public void ADropWithinASingleFrameFindsTheSlotUnderIt()
    {
        using var host = new GameHost();
        Put<TriggerArea>(host, "old slot", 300, 300);
        Put<TriggerArea>(host, "slot", 800, 300);
        var piece = Put<Piece>(host, "piece", 300, 300);
        piece.Object.Add<TriggerArea>();
        piece.Object.Add<TriggerMover>();
        host.Frames();
        Assert.Equal(["enter old slot"], piece.Heard);
        piece.Heard.Clear();
        // The three events are handled in one step. The piece must still leave the old slot and
        // enter the new one before it hears "up", so that whoever handles the release already
        // knows the slot.
        host.Post(InputKind.PointerDown, new Vector2(350, 350));
        host.Post(InputKind.PointerMove, new Vector2(850, 340));
        host.Post(InputKind.PointerUp, new Vector2(850, 340));
        host.Frames();
        Assert.Equal(["down", "begin", "drag", "leave old slot", "enter slot", "up", "click", "end"], piece.Heard);
    }

    [Fact]
    public void ARemovedMoverSendsNoLeaveEventButADisabledAreaDoes()
    {
        using var host = new GameHost();
        var slot = Put<TriggerArea>(host, "slot", 300, 300);
        // The piece begins at x = 400, just where the slot ends, and that is enough to enter it.
        var piece = Put<Piece>(host, "piece", 400, 300);
        piece.Object.Add<TriggerArea>();
        var mover = piece.Object.Add<TriggerMover>();
        host.Frames();
        piece.Object.Remove(mover);
        host.Frames();
        Assert.Equal(["enter slot"], piece.Heard);
        // A new mover knows nothing of the earlier contact, so the slot is entered a second time.
        piece.Object.Add<TriggerMover>();
        host.Frames();
        // The leave event comes at once: no frame is stepped before the check.
        slot.Enabled = false;
        Assert.Equal(["enter slot", "enter slot", "leave slot"], piece.Heard);
    }

    [Fact]
    public void EscapePressesTheTopmostWayOut()
    {
        using var host = new GameHost();
        var left = new List<string>();
        foreach (var name in new[] { "screen", "card" })
        {
            var button = Put<Button>(host, name, 300, 300);
            button.IsWayOut = true;
            // Each button hides itself, which makes way for the one below. The third Escape finds
            // none left and must do nothing.
            button.OnClick += () => { left.Add(name); button.Object.Active = false; };
        }
        for (var i = 0; i < 3; i++) host.Press(Key.Escape);
        Assert.Equal(["card", "screen"], left);
    }

    [Fact]
    public void EnterPressesNothingBelowWhatHasOpened()
    {
        using var host = new GameHost();
        var pressed = new List<string>();
        Button PutButton(string inName)
        {
            var button = Put<Button>(host, inName, 300, 300);
            button.OnClick += () => pressed.Add(inName);
            return button;
        }
        // The tap gives "door" the focus. "room" then appears at the same place and covers it, so
        // neither Enter nor Space may reach "door".
        host.Tap(PutButton("door").Rect);
        var room = PutButton("room");
        host.Press(Key.Enter);
        host.Press(Key.Space);
        Assert.Equal(["door"], pressed);
        room.TakesEnter = true;
        host.Press(Key.Enter);
        room.Object.Active = false;
        // This is the second half of a double press on the button "room", so it must not press "door".
        host.Press(Key.Enter);
        // After this pause Enter counts as a new press, and nothing covers "door" any more.
        host.Pass(0.5f);
        host.Press(Key.Enter);
        Assert.Equal(["door", "room", "door"], pressed);
    }

    /// <summary>A pupil who taps an answer and presses Enter wants to check the answer, not to tap it again.</summary>
    [Fact]
    public void EnterAfterATapPressesTheMainButton()
    {
        using var host = new GameHost();
        var pressed = new List<string>();
        foreach (var (name, x) in new[] { ("answer", 300), ("check", 700) })
        {
            var button = Put<Button>(host, name, x, 300);
            button.TakesEnter = name == "check";
            button.OnClick += () => pressed.Add(name);
        }
        host.Tap(host.Scenes.Active.GetAll<Button>().First().Rect);
        // Enter goes to the button that takes it, but Space still presses the tapped one.
        host.Press(Key.Enter);
        host.Press(Key.Space);
        Assert.Equal(["answer", "check", "answer"], pressed);
        // Once the Tab key has moved the focus to the answer, Enter presses the answer.
        host.Press(Key.Tab);
        host.Press(Key.Tab);
        host.Press(Key.Enter);
        Assert.Equal("answer", pressed[^1]);
        // Makes sure that Enter pressed one button, not the focused one and the main one together.
        Assert.Equal(4, pressed.Count);
        // The field has the focus but is covered, as while a tutorial shows how to fill it.
        var field = Put<Toggle>(host, "field", 1100, 300);
        host.Keyboard.Focus(field, true);
        Put<Piece>(host, "pane", 1100, 300);
        host.Press(Key.Enter);
        // The covered toggle must stay off, and Enter falls to the main button instead.
        Assert.Equal(("check", false), (pressed[^1], field.IsOn));
    }

    /// <summary>A slider uses the arrow keys, but not Enter.</summary>
    [Fact]
    public void EnterPressesTheMainButtonWhenTheFocusedControlIgnoresIt()
    {
        using var host = new GameHost();
        var checks = 0;
        var check = Put<Button>(host, "check", 700, 300);
        check.TakesEnter = true;
        check.OnClick += () => checks++;
        host.Keyboard.Focus(Put<Slider>(host, "volume", 300, 300), true);
        host.Press(Key.Enter);
        Assert.Equal(1, checks);
        // The second half of a double press doesn't press a button that appeared after the first half.
        check.Object.Active = false;
        Put<Button>(host, "after", 700, 300).TakesEnter = true;
        // The line above assigns a property of the new button and so keeps no reference to it.
        // That is why it is looked up by name.
        host.Scenes.Active.Find("after")!.Get<Button>()!.OnClick += () => checks++;
        host.Press(Key.Enter);
        Assert.Equal(1, checks);
        // Only the time that passes makes the difference: the same key on the same button now
        // works.
        host.Pass(0.6f);
        host.Press(Key.Enter);
        Assert.Equal(2, checks);
    }

    /// <summary>While an author changes the layout of a question that is being tried out, Enter must not check the question's answer.</summary>
    [Fact]
    public void EnterStaysOutOfAScreenInsideTheScreen()
    {
        using var host = new GameHost();
        var checks = 0;
        var screen = host.Build(null, static b => b.Box("screen", default).At(Anchor.LowerLeft, 100, 100).Size(800, 450));
        screen.Object.Add(new Canvas { IsScreen = true });
        // This button takes Enter, but it lies within a canvas that is a screen of its own, while
        // the slider lies outside.
        var check = host.Build(screen.Object, static b => b.Box("check", default).Size(100, 100)).Object.Add<Button>();
        check.TakesEnter = true;
        check.OnClick += () => checks++;
        var size = Put<Slider>(host, "size", 1200, 300);
        host.Keyboard.Focus(size, true);
        host.Press(Key.Enter);
        host.Tap(size.Rect);
        host.Press(Key.Enter);
        Assert.Equal(0, checks);
        // With the focus outside the inner screen, Enter stayed away from its button. Without any
        // focus, Enter reaches it.
        host.Keyboard.Focus(null);
        host.Press(Key.Enter);
        Assert.Equal(1, checks);
    }

    /// <summary>The button may have had the focus since it appeared, without showing it.</summary>
    [Fact]
    public void TheTabKeyShowsTheFocusOfTheOnlyButton()
    {
        using var host = new GameHost();
        var button = Put<Button>(host, "ok", 300, 300);
        button.Focus();
        // Focus alone doesn't change how the button looks. Tab has no other button to go to, so it
        // stays here and now shows the focus.
        Assert.Equal(ControlState.Normal, button.State);
        host.Press(Key.Tab);
        Assert.Equal(ControlState.Focused, button.State);
    }

    /// <summary>A field loses the focus when Enter has finished it. An answer that can't be chosen twice loses it when it is chosen.</summary>
    [Fact]
    public void TheTabKeyGoesOnFromWhereTheKeyboardWasLast()
    {
        using var host = new GameHost();
        var buttons = Enumerable.Range(0, 3).Select(i => Put<Button>(host, $"button {i}", 300 + 400 * i, 300)).ToList();
        buttons[1].Focus();
        host.Keyboard.Focus(null);
        host.Press(Key.Tab);
        // The focus was cleared, but its place is remembered, so Tab goes to the button after
        // number 1 and doesn't start over.
        Assert.True(buttons[2].HasFocus);
        buttons[1].Focus();
        // The button loses its focus by being switched off, and Tab again goes on to the next one.
        buttons[1].Interactable = false;
        host.Press(Key.Tab);
        Assert.True(buttons[2].HasFocus);
        buttons[1].Interactable = true;
        buttons[2].Object.Active = false;
        host.Press(Key.Tab);
        // The last button has disappeared while it had the focus. Nothing comes after its place,
        // so Tab begins again at the first.
        Assert.True(buttons[0].HasFocus);
        host.Keyboard.ForgetFocus();
        host.Press(Key.Tab);
        // Going on from button 0 would lead to button 1. Once the place is forgotten, Tab begins
        // at the first again.
        Assert.True(buttons[0].HasFocus);
    }

    /// <summary>
    /// After a dialog was closed, the Tab key continues from the control that opened it. In the dialog it begins at the first control each time.
    /// </summary>
    [Fact]
    public void TheTabKeyContinuesWhereItWasBeforeADialog()
    {
        using var host = new GameHost();
        var buttons = Enumerable.Range(0, 3).Select(i => Put<Button>(host, $"button {i}", 300 + 400 * i, 300)).ToList();
        // At 2000 units the dialogs cover the buttons. They are built open, so both are closed
        // before the first tap, which they would catch otherwise.
        var dialogs = Enumerable.Range(0, 2).Select(i => Put<Piece>(host, $"dialog {i}", 0, 0, 2000)).ToList();
        var inside = dialogs.ConvertAll(dialog => Enumerable.Range(0, 3)
            .Select(i => dialog.Get<Box>()!.Inside().Add<Box>($"inside {i}").At(Anchor.Center, 200 * i).Size(100, 100).Object.Add<Button>()).ToList());
        void Open(int inDialog, bool inIsOpen) => dialogs[inDialog].Object.Active = inIsOpen;
        void Show(bool inAreSeen) => buttons.ForEach(button => button.Object.Active = inAreSeen);
        Open(0, false);
        Open(1, false);
        host.Tap(buttons[1].Rect);
        for (var time = 0; time < 2; time++)
        {
            Open(0, true);
            host.Press(Key.Tab);
            Assert.True(inside[0][0].HasFocus);
            // Some dialogs hide the controls that they cover, as this one does the second time.
            Show(time == 0);
            // Moves to the second control, so that the place to return to isn't the place where a
            // dialog begins.
            host.Press(Key.Tab);
            Open(1, true);
            host.Press(Key.Tab);
            Assert.True(inside[1][0].HasFocus);
            Open(1, false);
            host.Press(Key.Tab);
            // The first dialog goes on after its second control, although the other dialog had the
            // focus in between.
            Assert.True(inside[0][2].HasFocus);
            Open(0, false);
            // The hidden buttons must be back before Tab is pressed, or there would be nothing to
            // continue from.
            Show(true);
            host.Press(Key.Tab);
            Assert.True(buttons[2].HasFocus);
            // Goes back to button 1, so that the second round starts from the same place as the
            // first.
            host.Press(Key.Tab, KeyMods.Shift);
        }
    }

    /// <summary>
    /// Some users press everything twice. The second press may press the same button again, but not one that the first press has uncovered.
    /// </summary>
    [Fact]
    public void ADoubleClickPressesOnlyOneControl()
    {
        using var host = new GameHost();
        var pressed = new List<string>();
        Button PutButton(string inName, float inX)
        {
            var button = Put<Button>(host, inName, inX, 300);
            button.OnClick += () => pressed.Add(inName);
            return button;
        }
        var (below, beside, above) = (PutButton("below", 300), PutButton("beside", 500), PutButton("above", 300));
        // This button leaves the screen, but asks before it does.
        above.IsWayOut = true;
        // Handlers run in the order in which they were added, so the press is already counted
        // here. The button stays after its first press (1 < 2) and hides at the second.
        above.OnClick += () => above.Object.Active = pressed.Count < 2;
        void Tap(Button inButton, float inLater)
        {
            host.Pass(inLater);
            host.Tap(inButton.Rect);
        }
        Tap(above, 0);
        Tap(above, 0.25f);
        // "below" was uncovered by the press a quarter of a second ago, so this tap must be
        // ignored.
        Tap(below, 0.25f);
        Assert.Equal(["above", "above"], pressed);
        // A press that was ignored doesn't delay the next one.
        Tap(below, 0.25f);
        // Four presses are counted by the next tap, so the button hides again at once.
        above.Object.Active = true;
        Tap(above, 1);
        // No time passes here, but "beside" was never covered, so a quick tap on it counts.
        Tap(beside, 0);
        Assert.Equal(["above", "above", "below", "above", "beside"], pressed);
    }

    [Fact]
    public void ASpaceBetweenWordsPressesNoButtonThatHasJustComeButEnterDoes()
    {
        using var host = new GameHost();
        var pressed = 0;
        var yes = Put<Button>(host, "yes", 300, 300);
        yes.OnClick += () => pressed++;
        // The user is still writing when the button gets the focus, so the next space is meant for
        // the text. The second word keeps this going.
        host.Type("word");
        yes.Focus();
        host.Press(Key.Space);
        host.Type("s");
        host.Press(Key.Space);
        Assert.Equal(0, pressed);
        // Enter isn't part of writing a word, so it works without a pause.
        host.Press(Key.Enter);
        Assert.Equal(1, pressed);
        // After a second without typing, Space presses the button again.
        host.Pass(1);
        host.Press(Key.Space);
        Assert.Equal(2, pressed);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ADoubleClickTurnsAToggleOnce(bool inByKey)
    {
        using var host = new GameHost();
        var toggle = Put<Toggle>(host, "switch", 300, 300);
        host.Keyboard.Focus(toggle, true);
        // Each pair holds the pause before a press and the state expected after it. Presses after
        // 0.12, 0.45 and 0.3 seconds are ignored, and those after 0.6 turn the toggle. A toggle
        // needs this more than a button, since a second press would undo the first.
        foreach (var (later, isOn) in new[] { (0, true), (0.12f, true), (0.45f, true), (0.6f, false), (0.3f, false), (0.6f, true) })
        {
            host.Pass(later);
            if (inByKey) host.Press(Key.Space);
            else host.Tap(toggle.Rect);
            Assert.Equal(isOn, toggle.IsOn);
        }
    }

    [Fact]
    public void APressIsNoClickWhenTheWindowLosesTheFocus()
    {
        using var host = new GameHost();
        var piece = Put<Piece>(host, "piece", 300, 300);
        host.Post(InputKind.PointerDown, new Vector2(350, 350));
        host.Post(new InputEvent(InputKind.FocusLost));
        // The piece hears "up" once, although both the lost focus and this release end the press,
        // and it hears no click.
        host.Post(InputKind.PointerUp, new Vector2(350, 350));
        host.Frames();
        Assert.Equal(["down", "up"], piece.Heard);
    }

    [Fact]
    public void TapsFollowDrawingOrder()
    {
        using var host = new GameHost();
        var below = Put<Piece>(host, "below", 300, 300);
        var above = Put<Piece>(host, "above", 350, 300);
        host.Tap(above.Rect);
        Assert.Equal(["down", "up", "click"], above.Heard);
        Assert.Empty(below.Heard);
        // The order lifts the older box above the newer one. The next press, at x = 370, lies
        // where both overlap.
        below.Object.Add<Canvas>().Order = 5;
        above.Heard.Clear();
        host.Post(InputKind.PointerDown, new Vector2(370, 350));
        host.Frames();
        Assert.Equal(["down"], below.Heard);
        Assert.Empty(above.Heard);
        // No frame is stepped here, so this release is handled together with the press that Tap
        // posts next.
        host.Post(InputKind.PointerUp, new Vector2(370, 350));
        // A group that has faded out completely still receives the pointer, so both presses end in
        // a click.
        below.Object.Add<CanvasGroup>().Alpha = 0;
        host.Tap(below.Rect);
        Assert.Equal(["down", "up", "click", "down", "up", "click"], below.Heard);
    }
}

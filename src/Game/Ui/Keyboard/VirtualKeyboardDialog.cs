using System.Numerics;
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui.Keyboard;

/// <summary>
/// The keyboard on the screen. It floats beside the field that it serves and points at it, or is a fixed part of a screen.
/// The real keyboard goes on typing into the same field.
/// </summary>
public sealed partial class VirtualKeyboardDialog : InGameAsset, IDragged
{
    const float PasswordScale = 1.3f;
    /// <summary>Between field and keyboard; the tip that points at the field needs most of it.</summary>
    const float FarFromField = 46, NearField = 4, TipHeight = 32;
    /// <summary>With this the middles of two keys are still about as far from each other as a key is wide at full size.</summary>
    const float SmallestScale = 0.82f;
    const float ScreenEdge = 24;
    /// <summary>So much of the ground above the keys need not be seen.</summary>
    const float HiddenMargin = 24;

    InputField? targetText;
    Tween? currentTween;
    Vector2 dragOffset, savedAuthKeyboardPosition;
    bool isAuth, isDragging;

    public Canvas canvas = null!;
    public RectTransform keyboard = null!, indicator = null!;
    public Text? deleteButtonText;
    /// <summary>By language of the exercise; the first serves all others.</summary>
    public LanguageBasedLabel[] deleteLabels = [];
    public List<Key> tutorialKeys = [], disabledKeys = [];
    /// <summary>Seconds.</summary>
    public float tweenDuration = 0.5f;
    /// <summary>Part of a screen: it stays where it was drawn.</summary>
    public bool isPlaced;

    public bool IsOpen => canvas.Enabled;
    /// <summary>Screens may lie over one another, each with a keypad of its own: only the one that can be pressed types.</summary>
    bool IsPressed => IsOpen && (!isPlaced || Host.Input.IsReachable(this));
    public IReadOnlyList<Key> TutorialKeys => tutorialKeys;
    public InputField? Target => targetText.OrNull();

    public void Initialize()
    {
        MLSystem.OnLanguageChanged += UpdateDeleteLabel;
        Key.OnAdd += OnAdd;
        Key.OnRemove += OnRemove;
        Key.OnClose += CloseDialogImmediately;
        foreach (var child in keyboard.Object.Children) child.Get<Key>()?.Initialize();
        // A keypad has no words.
        if (!isPlaced && Need<MLSystem>().CurrentLanguage is { } language) UpdateDeleteLabel(language);
        if (!isPlaced) CloseDialogImmediately();
    }

    /// <summary>Opens beside a field of an exercise where it hides the fewest others, if possible leaning towards the middle of the screen.</summary>
    public void OpenKeyboard(InputField inTarget)
    {
        Serve(inTarget);
        if (isPlaced) return;
        SetAsAuth(false);
        var (screen, field) = (Screen.Size, MiddleOf(inTarget));
        var side = SideFor(inTarget, field.Y > screen.Y / 2);
        var others = inTarget.Object.Scene!.GetAll<InputField>().Where(other => other != inTarget && other.IsInteractable).ToList();
        var spots =
            from isBelow in HasRoom(inTarget, !side) ? new[] { side, !side } : [side]
            from step in Enumerable.Range(0, 2)
            from across in new[] { screen.X * (field.X > screen.X / 2 ? 0.575f : 0.4f), 0, screen.X }
            select (point: field with { X = across }, isBelow, isClose: step > 0);
        // Along the upper edge it covers what stands above the question, which is better than the next fields.
        var corners = new[] { Reading.Chapter.FromRight ? 0 : screen.X, Reading.Chapter.FromRight ? screen.X : 0 }.Select(across => (point: new Vector2(across, screen.Y), isBelow: false, isClose: true));
        var best = spots.Concat(corners).MinBy(spot =>
        {
            PlaceBeside(inTarget, spot.point, spot.isBelow, spot.isClose);
            return others.Count(Hides);
        });
        PlaceBeside(inTarget, best.point, best.isBelow, best.isClose);
        OpenDialogImmediately();
    }

    bool Hides(InputField inField)
    {
        var apart = Vector2.Abs(inField.Rect.ToWorld(inField.Rect.Center) - keyboard.ToWorld(keyboard.Center));
        var reach = (inField.Rect.Size * inField.Rect.WorldScale + keyboard.Size * keyboard.WorldScale) / 2;
        return apart.X < reach.X && apart.Y < reach.Y;
    }

    /// <summary>Opens below a field of a form; for passwords at the lower edge of the screen, where it can be moved.</summary>
    public void OpenKeyboardAtMiddleScreen(InputField inTarget, bool inIsPassword)
    {
        Serve(inTarget);
        if (isPlaced) return;
        SetAsAuth(inIsPassword);
        if (inIsPassword)
        {
            var screen = Host.Display.ScreenSize;
            Rect.Position = screen / 2;
            var start = new Vector2((screen.X - keyboard.Width) * 0.5f * 0.85f, 50);
            var place = savedAuthKeyboardPosition == Vector2.Zero ? start : savedAuthKeyboardPosition;
            keyboard.Scale = new Vector2(PasswordScale);
            keyboard.AnchoredPosition = place + new Vector2(0, -screen.Y / 2 + keyboard.Height * PasswordScale / 2);
            Restrain();
            indicator.Object.Active = false;
        }
        else PlaceBeside(inTarget, MiddleOf(inTarget), true);
        OpenDialogImmediately();
    }

    void Serve(InputField inTarget)
    {
        targetText = inTarget;
        // Whoever has tapped beside the field of a form and types on means it all the same.
        if (isPlaced) Host.Input.Typist = inTarget;
        else
        {
            Object.SetParent(inTarget.Object);
            // Its keys are as large beside a small field as beside a large one.
            Rect.Scale = Vector2.One;
            Rect.Scale = (Screen.Holder?.WorldScale ?? Vector2.One) / Rect.WorldScale;
        }
        // The caret shows where the keys will type.
        inTarget.Focus();
    }

    ScreenSpace Screen => Host.Display.ScreenOf(Object);
    Vector2 MiddleOf(InputField inField) => Screen.From(inField.Rect.ToWorld(inField.Rect.Center));

    /// <summary>Towards the middle of the screen where there is plenty of room. Else rather below, since what a field is for stands above it.</summary>
    bool SideFor(InputField inTarget, bool inIsBelow)
    {
        if (RoomBeside(inTarget, inIsBelow) >= keyboard.Height + FarFromField) return inIsBelow;
        return HasRoom(inTarget, true) || RoomBeside(inTarget, true) >= RoomBeside(inTarget, false);
    }

    bool HasRoom(InputField inTarget, bool inBelow) => RoomBeside(inTarget, inBelow) >= keyboard.Height * SmallestScale + NearField;

    /// <summary>From the field to the screen's edge, or to what is to be kept in sight before it.</summary>
    float RoomBeside(InputField inTarget, bool inBelow)
    {
        var screen = Screen;
        var (bottom, top) = Ends(inTarget);
        var room = (inBelow ? bottom : screen.Size.Y - top) - ScreenEdge;
        foreach (var thing in KeptInSight.All)
        {
            var (low, high) = Ends(thing);
            if (inBelow ? high <= bottom : low >= top) room = MathF.Min(room, inBelow ? bottom - high : low - top);
        }
        return room;

        (float bottom, float top) Ends(Component inThing) => (screen.From(inThing.Rect.ToWorld(inThing.Rect.Min)).Y, screen.From(inThing.Rect.ToWorld(inThing.Rect.Max)).Y);
    }

    /// <param name="inIsClose">Small and near, as where room is scarce.</param>
    void PlaceBeside(InputField inTarget, Vector2 inPoint, bool inBelow, bool inIsClose = false)
    {
        var screen = Screen;
        Rect.Position = Vector2.Zero;
        // Where room is scarce it comes closer, and then becomes a little smaller.
        var room = inIsClose ? 0 : RoomBeside(inTarget, inBelow);
        var scale = Math.Clamp((room - NearField) / keyboard.Height, SmallestScale, 1);
        var gap = Math.Clamp(room - keyboard.Height * scale, NearField, FarFromField);
        keyboard.Scale = new Vector2(scale);
        var half = keyboard.Size * scale / 2;
        var distance = inTarget.Rect.Height / 2 + gap + half.Y;
        var place = inPoint + new Vector2(0, inBelow ? -distance : distance);
        // Where room is scarce it hangs from the upper edge, so that the question can be read below it.
        var top = inIsClose ? -HiddenMargin * scale : ScreenEdge;
        place = new Vector2(Within(place.X, half.X + ScreenEdge, screen.Size.X), MathF.Max(half.Y + ScreenEdge, MathF.Min(place.Y, screen.Size.Y - half.Y - top)));
        keyboard.Position = screen.ToWorld(place);
        indicator.Object.Active = gap >= TipHeight;
        indicator.Angle = inBelow ? 0 : 180;
        var at = Math.Clamp(MiddleOf(inTarget).X, place.X - half.X + 70, place.X + half.X - 70);
        indicator.Position = screen.ToWorld(new Vector2(at, place.Y + (inBelow ? half.Y : -half.Y)));
    }

    static float Within(float inPlace, float inMargin, float inLength) =>
        inMargin * 2 > inLength ? inLength / 2 : Math.Clamp(inPlace, inMargin, inLength - inMargin);

    /// <summary>Codes and passwords need digits only.</summary>
    public void SetAsAuth(bool inIsPassword)
    {
        isAuth = inIsPassword;
        foreach (var key in disabledKeys) key.Object.Active = !inIsPassword;
        Arrange(inIsPassword);
    }

    void OnAdd(Key inKey)
    {
        if (!IsPressed || Target is not { } target) return;
        // A text that reads from the right mirrors comparison signs: what is typed must look like its key.
        var sign = (inKey.TextValue, target.Text.RightToLeft) switch { ('<', true) => '>', ('>', true) => '<', var (other, _) => other };
        if (!target.HasFocus) target.Focus();
        target.Caret = target.Value.Length;
        target.Type(sign.ToString());
    }

    void OnRemove()
    {
        if (IsPressed) Target?.EraseLast();
    }

    public void UpdateDeleteLabel(Language inLanguage)
    {
        if (deleteButtonText == null || deleteLabels.Length == 0) return;
        var label = deleteLabels.LabelFor((ContentLanguage)inLanguage.language);
        deleteButtonText.Value = label.Length > 0 ? label : deleteLabels[0].label;
    }

    public void OpenDialogImmediately(Action? callBack = null)
    {
        currentTween?.Kill();
        canvas.Enabled = true;
        indicator.Scale = Vector2.Zero;
        currentTween = indicator.ScaleTo(1, tweenDuration).Ease(EaseType.BackEaseOut).OnComplete(() => currentTween = null);
        callBack?.Invoke();
    }

    /// <summary>A keyboard that is part of a screen stays, and forgets its field.</summary>
    public void CloseDialogImmediately()
    {
        if (isPlaced) targetText = null;
        else canvas.Enabled = false;
    }

    public void OnDragBegin(PointerEvent inEvent)
    {
        if (!isAuth || isPlaced) return;
        isDragging = true;
        dragOffset = keyboard.LocalPosition - Rect.ToLocal(inEvent.Position);
    }

    public void OnDrag(PointerEvent inEvent)
    {
        if (!isDragging) return;
        keyboard.LocalPosition = Rect.ToLocal(inEvent.Position) + dragOffset;
        Restrain();
    }

    public void OnDragEnd(PointerEvent inEvent)
    {
        if (!isDragging) return;
        isDragging = false;
        savedAuthKeyboardPosition = keyboard.AnchoredPosition + new Vector2(0, Host.Display.ScreenSize.Y / 2 - keyboard.Height * PasswordScale / 2);
    }

    // All keys stay within reach.
    void Restrain()
    {
        var half = keyboard.Size * keyboard.Scale / 2 + new Vector2(24);
        var screen = Host.Display.ScreenSize;
        keyboard.Position = new Vector2(Within(keyboard.Position.X, half.X, screen.X), Within(keyboard.Position.Y, half.Y, screen.Y));
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        MLSystem.OnLanguageChanged -= UpdateDeleteLabel;
        Key.OnAdd -= OnAdd;
        Key.OnRemove -= OnRemove;
        Key.OnClose -= CloseDialogImmediately;
        targetText = null;
    }
}

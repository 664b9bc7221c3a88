using System.Numerics;
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui.Keyboard;

/// <summary>
/// The on-screen keyboard. It floats beside its field and points at it, or is a
/// fixed part of a screen. A real keyboard can type into the same field meanwhile.
/// </summary>
public sealed partial class VirtualKeyboardDialog : InGameAsset, IDragged
{
    const float PasswordScale = 1.3f;
    /// <summary>The usual and the smallest distance between field and keyboard. The usual one leaves room for the tip that points at the field.</summary>
    const float FarFromField = 46, NearField = 4, TipHeight = 32;
    /// <summary>At this scale, keys are still easy to hit: their middles are about as far apart as a key of full size is wide.</summary>
    const float SmallestScale = 0.82f;
    const float ScreenEdge = 24;
    /// <summary>The part of the background above the keys that may be outside the screen.</summary>
    const float HiddenMargin = 24;

    InputField? targetText;
    Tween? currentTween;
    Vector2 dragOffset, savedAuthKeyboardPosition;
    bool isAuth, isDragging;

    public Canvas canvas = null!;
    public RectTransform keyboard = null!, indicator = null!;
    public Text? deleteButtonText;
    /// <summary>The delete key's label for each language of exercises. The first one is used for all other languages.</summary>
    public LanguageBasedLabel[] deleteLabels = [];
    public List<Key> tutorialKeys = [], disabledKeys = [];
    /// <summary>Seconds that the pointing tip takes to appear.</summary>
    public float tweenDuration = 0.5f;
    /// <summary>True for a fixed part of a screen, which stays in its place.</summary>
    public bool isPlaced;

    public bool IsOpen => canvas.Enabled;
    /// <summary>
    /// Whether a key press is meant for this keyboard. Screens with a keypad of
    /// their own may lie over one another: only the one that can be pressed types.
    /// </summary>
    bool IsPressed => IsOpen && (!isPlaced || Host.Keyboard.IsReachable(this));
    public IReadOnlyList<Key> TutorialKeys => tutorialKeys;
    public InputField? Target => targetText.OrNull();

    public void Initialize()
    {
        MLSystem.OnLanguageChanged += UpdateDeleteLabel;
        Key.OnAdd += OnAdd;
        Key.OnRemove += OnRemove;
        Key.OnClose += CloseDialogImmediately;
        foreach (var child in keyboard.Object.Children) child.Get<Key>()?.Initialize();
        // A fixed keypad has no labels to translate.
        if (!isPlaced && Need<MLSystem>().CurrentLanguage is { } language) UpdateDeleteLabel(language);
        if (!isPlaced) CloseDialogImmediately();
    }

    /// <summary>
    /// Opens the keyboard beside a field of an exercise, where it hides the fewest other fields, and if possible towards the middle of the screen.
    /// </summary>
    /// <param name="inHints">The pictures and texts that pupils need for their answer. Among the places that hide equally many fields, the
    /// keyboard takes the one that hides the fewest of these.</param>
    public void OpenKeyboard(InputField inTarget, IReadOnlyCollection<Component>? inHints = null)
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
        // The upper corners of the screen come last: there the keyboard covers what is above the question. That is better than covering the next fields.
        var corners = new[] { Reading.Chapter.FromRight ? 0 : screen.X, Reading.Chapter.FromRight ? screen.X : 0 }
            .Select(across => (point: new Vector2(across, screen.Y), isBelow: false, isClose: true));
        var best = spots.Concat(corners).MinBy(spot =>
        {
            PlaceBeside(inTarget, spot.point, spot.isBelow, spot.isClose);
            return (others.Count(Hides), inHints?.Count(Hides) ?? 0);
        });
        PlaceBeside(inTarget, best.point, best.isBelow, best.isClose);
        OpenDialogImmediately();
    }

    bool Hides(Component inThing)
    {
        var apart = Vector2.Abs(inThing.Rect.ToWorld(inThing.Rect.Center) - keyboard.ToWorld(keyboard.Center));
        var reach = (inThing.Rect.Size * inThing.Rect.WorldScale + keyboard.Size * keyboard.WorldScale) / 2;
        return apart.X < reach.X && apart.Y < reach.Y;
    }

    /// <summary>
    /// Opens the keyboard below a field. For passwords it opens at the lower edge of the screen, and the user can drag it.
    /// </summary>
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
        // If the user taps beside the field and then types on, the text still goes into it.
        if (isPlaced) Host.Keyboard.Typist = inTarget;
        else
        {
            Object.SetParent(inTarget.Object);
            // The keys have the same size beside every field, whatever its scale is.
            Rect.Scale = Vector2.One;
            Rect.Scale = (Screen.Holder?.WorldScale ?? Vector2.One) / Rect.WorldScale;
        }
        // The caret shows into which field the keys type.
        inTarget.Focus();
    }

    ScreenSpace Screen => Host.Display.ScreenOf(Object);
    Vector2 MiddleOf(InputField inField) => Screen.From(inField.Rect.ToWorld(inField.Rect.Center));

    /// <summary>
    /// Returns whether the keyboard opens below the field. If there is enough room, it opens towards the
    /// middle of the screen; otherwise rather below, because the text that explains a field is above it.
    /// </summary>
    bool SideFor(InputField inTarget, bool inIsBelow)
    {
        if (RoomBeside(inTarget, inIsBelow) >= keyboard.Height + FarFromField) return inIsBelow;
        return HasRoom(inTarget, true) || RoomBeside(inTarget, true) >= RoomBeside(inTarget, false);
    }

    bool HasRoom(InputField inTarget, bool inBelow) => RoomBeside(inTarget, inBelow) >= keyboard.Height * SmallestScale + NearField;

    /// <summary>Returns the distance from the field to the screen's edge, or to a closer object that must stay visible.</summary>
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

    /// <param name="inIsClose">True to place a small keyboard close to the field, as if there were little room.</param>
    void PlaceBeside(InputField inTarget, Vector2 inPoint, bool inBelow, bool inIsClose = false)
    {
        var screen = Screen;
        Rect.Position = Vector2.Zero;
        // If there is little room, the keyboard comes closer, and then also becomes a little smaller.
        var room = inIsClose ? 0 : RoomBeside(inTarget, inBelow);
        var scale = Math.Clamp((room - NearField) / keyboard.Height, SmallestScale, 1);
        var gap = Math.Clamp(room - keyboard.Height * scale, NearField, FarFromField);
        keyboard.Scale = new Vector2(scale);
        var half = keyboard.Size * scale / 2;
        var distance = inTarget.Rect.Height * inTarget.Rect.WorldScale.Y / Rect.WorldScale.Y / 2 + gap + half.Y;
        var place = inPoint + new Vector2(0, inBelow ? -distance : distance);
        // A keyboard close to its field may reach beyond the screen's upper edge, so that more of the question can be read below it.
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

    /// <summary>Shows only digits, for codes and passwords, or all keys.</summary>
    public void SetAsAuth(bool inIsPassword)
    {
        isAuth = inIsPassword;
        foreach (var key in disabledKeys) key.Object.Active = !inIsPassword;
        Arrange(inIsPassword);
    }

    void OnAdd(Key inKey)
    {
        if (!IsPressed || Target is not { } target) return;
        // A text that is read from the right shows comparison signs mirrored. So the opposite sign is typed, which then looks like its key.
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

    /// <summary>Closes the keyboard. One that is part of a screen stays visible, but no longer types into its field.</summary>
    public void CloseDialogImmediately()
    {
        if (isPlaced) targetText = null;
        else canvas.Enabled = false;
    }

    bool IsMovable => isAuth && !isPlaced;

    public float DragDistance(PointerEvent inEvent) => inEvent.DragDistanceWithButtons(IsMovable);

    public void OnDragBegin(PointerEvent inEvent)
    {
        if (!IsMovable) return;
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

    // Keeps all keys on the screen.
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

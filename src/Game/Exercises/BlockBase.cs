using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>A piece of a question on the screen, such as a word, a picture or a slot. Most pieces show one field of the question.</summary>
public abstract class BlockBase : InGameAsset, IReadsWithChapter
{
    const float MoveSeconds = 0.5f, GlideSeconds = 0.3f;
    /// <summary>A pulse widens a piece by at most this many units, so that it doesn't cover its neighbours.</summary>
    const float WidestPulse = 20;

    Tween? pulse;
    PieceDress? dress;

    public EaseType ease = EaseType.BackEaseOut;
    /// <summary>Seconds of one half of the pulse.</summary>
    public float duration = 0.2f;
    public float animScale = 1.1f;
    public Button? audioBtn;
    /// <summary>The animation that runs while the piece speaks. If none was set, it is that of the voice button.</summary>
    public AudioAnimation? audioAnimations { get => field ?? audioBtn?.Get<AudioAnimation>(); set; }

    /// <summary>How the piece looks in all its states.</summary>
    public PieceDress Dress
    {
        get => dress ?? throw new InvalidOperationException($"{GetType().Name} has no looks: its layout gives it some with AsPiece");
        internal set
        {
            dress = value;
            // The control may have no box of its own. The focus ring then surrounds the face of the piece.
            if (Get<Control>() is { } control) control.Face = value.Face;
        }
    }
    /// <summary>The field that the piece shows; null for pieces that show only a part of one, such as the words of a paragraph.</summary>
    public QuizFieldModel? Model { get; private set; }

    public virtual void Initialize(QuizFieldModel inQuizFieldModel) => Model = inQuizFieldModel;

    /// <summary>Removes the event handlers and the state of the last question, before the piece returns to the pool.</summary>
    public abstract void ResetBlock();
    /// <summary>Whether the piece, as the pupil left it, is part of a right answer.</summary>
    public abstract bool IsCorrect();
    /// <summary>Colours the piece by its correctness.</summary>
    public virtual void SetColor() { }

    /// <summary>Lets the piece grow and shrink back once. Calls during this animation are ignored, together with their callbacks.</summary>
    public virtual void PlayAnimation(Action? inCallback = null)
    {
        if (pulse is { IsRunning: true }) return;
        pulse = Rect.Pulse(MathF.Min(animScale, 1 + WidestPulse / MathF.Max(1, Rect.Width)), duration, ease).OnComplete(() => inCallback?.Invoke());
    }

    /// <summary>Moves the piece with a small hop.</summary>
    /// <param name="inTarget">The anchored position to move to.</param>
    /// <returns>The duration in seconds.</returns>
    public virtual float MoveToPlace(Vector2 inTarget, Action? inCallback = null)
    {
        Rect.Scale = Vector2.One;
        if (Rect.AnchoredPosition == inTarget)
        {
            inCallback?.Invoke();
            return 0;
        }
        Rect.Pulse(1.2f, MoveSeconds / 2, EaseType.BackEaseOut);
        TweenTo(inTarget, MoveSeconds, EaseType.BackEaseOut, inCallback);
        return MoveSeconds;
    }

    public void TweenTo(Vector2 inTarget, float inDuration, EaseType inEase, Action? inCallback = null) =>
        Rect.MoveTo(inTarget, inDuration).Ease(inEase).OnComplete(() => inCallback?.Invoke());

    /// <summary>Shows the piece as held: above everything else of the question, slightly larger and turned.</summary>
    protected void Lift()
    {
        MoveToTop();
        Tilt();
    }

    /// <summary>Moves the piece from its parent to the top level of the exercise. Its position on the screen stays the same.</summary>
    protected void MoveToTop()
    {
        if (Object.GetUpwards<TemplateBase>() is { } template) Object.SetParent(template.Object, inKeepPlace: true);
    }

    protected void Tilt()
    {
        Host.Tweens.Kill(Rect);
        var isWide = Rect.Width > 500;
        Rect.Angle = isWide ? 1 : 4;
        Rect.Scale *= isWide ? 1.02f : 1.06f;
        Dress.State = PieceState.Held;
    }

    /// <summary>Moves the piece to a goal as if a hand carried it.</summary>
    internal void TravelTo(RectTransform inGoal, float inSeconds)
    {
        Lift();
        // The hand is drawn above the piece that it carries.
        if (IPlay.Current?.Hand.Object is { } hand && hand.Parent == Object.Parent) Object.SiblingIndex = hand.SiblingIndex;
        Host.Tweens.To(Rect, () => Rect.Position, place => Rect.Position = place, inGoal.ToWorld(inGoal.Center), inSeconds).Ease(EaseType.SineEaseInOut);
    }

    /// <summary>Moves the piece smoothly to an anchored position and turns it upright.</summary>
    internal void GlideTo(Vector2 inPlace)
    {
        Host.Tweens.Kill(Rect);
        if (Rect.AnchoredPosition != inPlace) Rect.MoveTo(inPlace, GlideSeconds).Ease(EaseType.QuadEaseInOut);
        Straighten();
    }

    /// <summary>Turns the piece upright and restores its own size.</summary>
    protected void Straighten()
    {
        if (Rect.Scale != Vector2.One) Rect.ScaleTo(1, GlideSeconds);
        if (Rect.Angle != 0) Rect.TurnTo(0, GlideSeconds);
    }

    public virtual void PlayAudio()
    {
        if (Model is not { HasAudioA: true } field) return;
        AudioSystem.ClearAudioClip();
        if (audioAnimations != null) PlayAudioWithId(field.textAVocal);
    }

    public virtual void PlayAudioTypeB()
    {
        if (Model is not { HasAudioB: true } field) return;
        AudioSystem.ClearAudioClip();
        PlayAudioWithId(field.textBVocal);
    }

    public virtual void PlayAudioWithId(int inAudioId) => AudioSystem.PlayAudio(Application.GetAudioClip(inAudioId), audioAnimations, false);

    /// <summary>Stops the voice of this piece only. Other sounds continue.</summary>
    public void StopAudio()
    {
        if (audioAnimations != null) AudioSystem.StopAudio(audioAnimations);
    }

    /// <summary>Shows the voice button only if there is a voice, and replaces its click handler.</summary>
    protected void BindVoice(bool inHasVoice, Action inPlay)
    {
        if (audioBtn == null) return;
        audioBtn.ClearClicks();
        audioBtn.Object.Active = inHasVoice;
        audioBtn.TurnVoice(Reading.Chapter);
        if (inHasVoice) audioBtn.OnClick += inPlay;
    }

    /// <summary>Lets a tap on the piece itself play its voice. For pieces without a separate voice button, which would be too small to hit.</summary>
    protected void BindTap(bool inHasVoice, Action inPlay)
    {
        audioBtn!.ClearClicks();
        audioAnimations!.Object.Active = inHasVoice;
        if (inHasVoice) audioBtn.OnClick += inPlay;
    }

    public void RemoveBlock() => Object.Destroy();

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        audioBtn = null;
        audioAnimations = null;
    }
}

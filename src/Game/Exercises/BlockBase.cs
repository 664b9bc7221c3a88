using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Presentation.Tweens;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>A piece that answers are made of. Most show one field of the question.</summary>
public abstract class BlockBase : InGameAsset, IReadsWithChapter
{
    const float MoveSeconds = 0.5f, GlideSeconds = 0.3f;
    /// <summary>However wide a piece is, its pulse makes it no wider than this: it has neighbours.</summary>
    const float WidestPulse = 40;

    bool isPulsing;
    PieceDress? dress;

    public EaseType ease = EaseType.BackEaseOut;
    /// <summary>Seconds of one half of the pulse.</summary>
    public float duration = 0.2f;
    public float animScale = 1.1f;
    public Button? audioBtn;
    /// <summary>What pulses while the piece speaks: its voice button, unless it glows as a whole.</summary>
    public AudioAnimation? audioAnimations { get => field ?? audioBtn?.Get<AudioAnimation>(); set; }

    /// <summary>How the piece looks in all its states.</summary>
    public PieceDress Dress
    {
        get => dress ?? throw new InvalidOperationException($"{GetType().Name} has no looks: its layout gives it some with AsPiece");
        internal set
        {
            dress = value;
            // What operates the piece may have no box of its own.
            if (Get<Control>() is { } control) control.Face = value.Face;
        }
    }
    /// <summary>Null for pieces that are no field of their own, such as the words of a paragraph.</summary>
    public QuizFieldModel? Model { get; private set; }

    public virtual void Initialize(QuizFieldModel inQuizFieldModel) => Model = inQuizFieldModel;

    /// <summary>Back to the idle look, without what listened to it: the piece goes back to the pool.</summary>
    public abstract void ResetBlock();
    /// <summary>Whether the piece, as the pupil left it, is part of a right answer.</summary>
    public abstract bool IsCorrect();
    /// <summary>Colours the piece by its correctness.</summary>
    public virtual void SetColor() { }

    /// <summary>Grows and shrinks back. Further calls meanwhile are ignored, their callbacks too.</summary>
    public virtual void PlayAnimation(Action? inCallback = null)
    {
        if (isPulsing && TJSystem.IsRunning(Rect, JObType.Scale)) return;
        isPulsing = true;
        Rect.Pulse(MathF.Min(animScale, 1 + WidestPulse / MathF.Max(1, Rect.Width)), duration, ease, () =>
        {
            isPulsing = false;
            inCallback?.Invoke();
        });
    }

    /// <summary>Moves into place with a hop.</summary>
    /// <param name="inTarget">An anchored position.</param>
    /// <returns>How many seconds that takes.</returns>
    public virtual float MoveToPlace(Vector2 inTarget, Action? inCallback = null)
    {
        Rect.Scale = Vector2.One;
        if (Rect.AnchoredPosition == inTarget)
        {
            inCallback?.Invoke();
            return 0;
        }
        Rect.TweenScale(new Vector2(1.2f), MoveSeconds / 2).SetEase(EaseType.BackEaseOut).OnComplete(() => Rect.Scale = Vector2.One).Play(true);
        TweenTo(inTarget, MoveSeconds, EaseType.BackEaseOut, inCallback);
        return MoveSeconds;
    }

    public void TweenTo(Vector2 inTarget, float inDuration, EaseType inEase, Action? inCallback = null) =>
        Rect.TweenAnchorPosition(inTarget, inDuration).SetEase(inEase).OnComplete(() => inCallback?.Invoke()).Play();

    /// <summary>Taken into the hand: above everything else of the question, a little larger and turned.</summary>
    protected void Lift()
    {
        ComeOut();
        Tilt();
    }

    /// <summary>Out of whatever holds it, and seen where it was.</summary>
    protected void ComeOut()
    {
        if (Object.GetUpwards<TemplateBase>() is { } template) Object.SetParent(template.Object, inKeepPlace: true);
    }

    protected void Tilt()
    {
        Host.Tweens.Kill(Rect);
        TJSystem.Finish(Rect, JObType.Scale);
        var isWide = Rect.Width > 500;
        Rect.Angle = isWide ? 1 : 4;
        Rect.Scale *= isWide ? 1.02f : 1.06f;
        Dress.State = PieceState.Held;
    }

    /// <summary>As if a hand carried it there.</summary>
    internal void TravelTo(RectTransform inGoal, float inSeconds)
    {
        Lift();
        // The finger that carries it is seen on it.
        if (IPlay.Current?.Hand.Object is { } hand && hand.Parent == Object.Parent) Object.SiblingIndex = hand.SiblingIndex;
        Host.Tweens.To(Rect, () => Rect.Position, place => Rect.Position = place, inGoal.ToWorld(inGoal.Center), inSeconds).Ease(EaseType.SineEaseInOut);
    }

    /// <summary>Glides to an anchored position and lies straight there.</summary>
    internal void Settle(Vector2 inPlace)
    {
        Host.Tweens.Kill(Rect);
        if (Rect.AnchoredPosition != inPlace) Rect.MoveTo(inPlace, GlideSeconds).Ease(EaseType.QuadEaseInOut);
        Straighten();
    }

    /// <summary>Upright and of its own size again.</summary>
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

    /// <summary>Whatever else is heard goes on.</summary>
    public void StopAudio()
    {
        if (audioAnimations != null) AudioSystem.StopAudio(audioAnimations);
    }

    /// <summary>Shows the voice button exactly when there is a voice. The tap belongs to this binding alone.</summary>
    protected void BindVoice(bool inHasVoice, Action inPlay)
    {
        if (audioBtn == null) return;
        audioBtn.ClearClicks();
        audioBtn.Object.Active = inHasVoice;
        audioBtn.TurnVoice(Reading.Chapter);
        if (inHasVoice) audioBtn.OnClick += inPlay;
    }

    /// <summary>For pieces that are their own voice button: there is nothing small to hit.</summary>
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

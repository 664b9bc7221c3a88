using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// An option that pupils can choose. A tap only notifies the exercise, which then calls <see cref="Select"/> or <see cref="Unselect"/>.
/// </summary>
public abstract class SelectableBlock : BlockBase
{
    /// <summary>Raised by a tap on this option, whatever its kind. The handlers are removed when the piece returns to the pool.</summary>
    public event Action? OnTap;

    public bool IsSelected { get; private set; }
    /// <summary>Whether the option belongs to the right answer.</summary>
    public virtual bool IsToggle => Model?.toggleA == true;
    /// <summary>What the pupil sees and hears of the option. Options with equal values can't be told apart.</summary>
    public virtual object Signs => Model is { } shown ? (shown.textA, shown.iconA, shown.textAVocal) : this;
    public int BlockId => Model?.id ?? 0;
    public int ParentId => Model?.parentId ?? 0;

    /// <summary>Raises the additional event that some kinds of options have.</summary>
    protected virtual void RaiseTap() { }
    protected virtual void ForgetListeners() { }

    protected override void OnCreated()
    {
        Get<Button>()!.OnToggle += () =>
        {
            RaiseTap();
            OnTap?.Invoke();
        };
    }

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        BindVoice(inQuizFieldModel.HasAudioA, PlayAudio);
        Unselect();
    }

    public virtual void Unselect()
    {
        IsSelected = false;
        Show(PieceState.ToUse);
    }

    public virtual void Select()
    {
        IsSelected = true;
        Show(PieceState.Chosen);
        PlayAnimation();
        PlayChoice();
    }

    /// <summary>Plays the sound of an option that is being chosen.</summary>
    protected virtual void PlayChoice() => AudioSystem.Play(AudioList.MajorButtonClick);

    public override bool IsCorrect() => IsSelected == IsToggle;
    /// <summary>Marks the pupil's decision about this option as right or wrong.</summary>
    public override void SetColor() => Judge(IsCorrect());
    /// <summary>Marks the option as right if it belongs to the right answer, otherwise as wrong.</summary>
    public void SetCorrectAnswer() => Judge(IsToggle);
    public void Judge(bool inIsRight) => Show(inIsRight ? PieceState.Right : PieceState.Wrong);

    protected virtual void Show(PieceState inState)
    {
        Dress.State = inState;
        audioBtn?.ShowVoiceOn(inState);
    }

    public override void ResetBlock()
    {
        Unselect();
        OnTap = null;
        ForgetListeners();
    }

    public override void RemoveEvents()
    {
        base.RemoveEvents();
        OnTap = null;
        ForgetListeners();
    }
}

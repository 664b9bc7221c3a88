using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>An option to choose. A tap only tells its template, which knows what that means and calls <see cref="Select"/> or <see cref="Unselect"/>.</summary>
public abstract class SelectableBlock : BlockBase
{
    /// <summary>Pressed, whatever piece it is. Whoever uses the piece next does not hear it.</summary>
    public event Action? OnTap;

    public bool IsSelected { get; private set; }
    /// <summary>Whether it belongs to the right answer.</summary>
    public virtual bool IsToggle => Model?.toggleA == true;
    /// <summary>What tells it apart from the others: where these are equal, nobody knows which of them is the right one.</summary>
    public virtual object Signs => Model is { } shown ? (shown.textA, shown.iconA, shown.textAVocal) : this;
    public int BlockId => Model?.id ?? 0;
    public int ParentId => Model?.parentId ?? 0;

    /// <summary>For pieces with an event of their own.</summary>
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
        AudioSystem.Play(AudioList.MajorButtonClick);
    }

    public override bool IsCorrect() => IsSelected == IsToggle;
    /// <summary>Marks what the pupil did with the option as right or wrong.</summary>
    public override void SetColor() => Judge(IsCorrect());
    /// <summary>Marks the option as the right answer has it.</summary>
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

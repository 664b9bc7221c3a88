using Norvel.App;
using Norvel.Figure;
using Norvel.Shell;

namespace Norvel.Pet;

/// <summary>
/// Keeps the pupil's pet for as long as the pupil plays, whatever the scene; lets it grow hungry with time, and tells the
/// back-end how it is. Screens show it through a <see cref="PetView"/>.
/// </summary>
public sealed partial class TumboManager : AppSystem
{
    /// <summary>The catalogue key of a pet is this with its number behind it.</summary>
    public const string tumboReference = "TumboCharacter";

    SessionTimer? timer;
    // Counts what was asked for: a pet that arrives after another was wanted is let go.
    int request;
    bool isEditor;

    /// <summary>The pet's needs changed, by time or by the back-end's word.</summary>
    public event Action? OnStatsUpdate;
    /// <summary>Another pet is here, or none.</summary>
    public event Action? OnPetChanged;

    /// <summary>While the pet is at home, losses show in its mood at once.</summary>
    public bool updateState;

    public bool IsLoaded { get; private set; }
    public Tumbo? Pet { get; private set; }

    public override void Initialize() => isEditor = Application.Section == AppSection.Editor;

    /// <summary>Brings the pupil's own pet, unless it came along from another screen. One of the same kind may still be a brother's or sister's.</summary>
    public void WakePet(Action? inThen)
    {
        // A kind that this version doesn't know looks like the first.
        var chosen = Tumbo.Model is { id: > 0 and var kind } ? TumboColours.Known(kind) : 0;
        if (IsLoaded && Pet!.Variant == chosen && pendingKey == Application.GetPlayerModel()!.playerPrefKeys.tumboKey)
        {
            inThen?.Invoke();
            return;
        }
        StopSystem(false);
        if (chosen > 0) GetTumbo(chosen, inThen);
        else inThen?.Invoke();
    }

    /// <param name="onComplete">Also called when there is no such pet: nobody waits for ever.</param>
    public void GetTumbo(int tumboId, Action? onComplete)
    {
        if (isEditor && IsLoaded)
        {
            onComplete?.Invoke();
            return;
        }
        var own = ++request;
        Host.Assets.Instantiate(tumboReference + tumboId, Object).OnCompleted += load =>
        {
            if (own != request) load.Result?.Object.Destroy();
            else if (load.Result is Tumbo pet) Take(pet, onComplete);
            else
            {
                Host.Log.Error("//- Failed to load Tumbo Miserably !!!");
                onComplete?.Invoke();
            }
        };
    }

    void Take(Tumbo inPet, Action? inDone)
    {
        Log("//- Get Tumbo success");
        Unload();
        pendingKey = isEditor ? Application.GetEditorModel()!.editorPrefKeys.tumboKey : Application.GetPlayerModel()!.playerPrefKeys.tumboKey;
        Pet = inPet;
        OnPetChanged?.Invoke();
        inDone?.Invoke();
        if (!isEditor)
        {
            timer = Need<SessionTimer>();
            timer.OnTimerEnd += UpdateTumboStatsByTime;
        }
        IsLoaded = true;
    }

    /// <summary>Lets the pet go, before another pupil comes or none.</summary>
    /// <param name="updateData">Its state is kept and sent first.</param>
    public void StopSystem(bool updateData)
    {
        request++;
        EndShow();
        if (!IsLoaded) return;
        if (updateData)
        {
            UpdateTumboLocalData();
            UpdateTumboServerData();
        }
        Unload();
        OnPetChanged?.Invoke();
    }

    void Unload()
    {
        if (timer.IsAlive()) timer.OnTimerEnd -= UpdateTumboStatsByTime;
        timer = null;
        Pet.OrNull()?.Object.Destroy();
        Pet = null;
        // Until the next pet is here, nothing of its pupil may be kept as this one's.
        pendingKey = "";
        IsLoaded = false;
    }

    /// <summary>Glad for as long as the answer is shown.</summary>
    public void ReactToAnswer() => Pet?.PlayAnimation(TumboAnimationKey.CorrectAnswer, -1);

    public void SetTutorialState() => Pet?.PlayAnimation(TumboAnimationKey.Idle, 0);

    public override void ReleaseReferences()
    {
        Unload();
        OnStatsUpdate = null;
        OnPetChanged = null;
    }
}

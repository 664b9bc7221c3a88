using Norvel.App;
using Norvel.Figure;

namespace Norvel.Pupil.Pet;

/// <summary>
/// Keeps the pupil's pet loaded while the pupil plays, in every scene. Lets the pet grow hungry with time, and sends its state to the
/// back-end. Screens show the pet through a <see cref="PetView"/>.
/// </summary>
public sealed partial class TumboManager : AppSystem
{
    /// <summary>The first part of a pet's key in the asset catalogue. The pet's number follows.</summary>
    public const string tumboReference = "TumboCharacter";

    SessionTimer? timer;
    // The number of the last request for a pet. A pet that was loaded for an earlier request is destroyed.
    int request;
    bool isEditor;

    /// <summary>Raised when the pet's energy or happiness has changed, through time or a response from the back-end.</summary>
    public event Action? OnStatsUpdate;
    /// <summary>Raised when another pet was loaded, or when the pet was removed.</summary>
    public event Action? OnPetChanged;

    /// <summary>True while the pet's home is open: lost energy and happiness then change the pet's mood at once.</summary>
    public bool updateState;

    public bool IsLoaded { get; private set; }
    public Tumbo? Pet { get; private set; }

    public override void Initialize() => isEditor = Application.Section == AppSection.Editor;

    /// <summary>
    /// Loads the pupil's own pet, unless it is still loaded from another screen. A loaded pet of the same kind isn't enough: it may belong to a sibling.
    /// </summary>
    public void WakePet(Action? inThen)
    {
        // A kind that this version of the program doesn't know is shown as the first one.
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

    /// <param name="onComplete">Called at the end, even if there is no such pet. Not called if the pet was removed or requested again meanwhile.</param>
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

    /// <summary>Removes the loaded pet, for example before another pupil plays.</summary>
    /// <param name="updateData">Whether the pet's state is stored and sent first.</param>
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
        // Without a key nothing is stored: until the next pet is loaded, a record could be stored for the wrong pupil.
        pendingKey = "";
        IsLoaded = false;
    }

    /// <summary>Lets the pet be happy about a right answer until another animation is played.</summary>
    public void ReactToAnswer() => Pet?.PlayAnimation(TumboAnimationKey.CorrectAnswer, -1);

    public void SetTutorialState() => Pet?.PlayAnimation(TumboAnimationKey.Idle, 0);

    public override void ReleaseReferences()
    {
        Unload();
        OnStatsUpdate = null;
        OnPetChanged = null;
    }
}

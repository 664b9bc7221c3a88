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
    public void WakePet()
    {
        // A kind that this version of the program doesn't know is shown as the first one.
        var chosen = Tumbo.Model is { id: > 0 and var kind } ? TumboColours.Known(kind) : 0;
        if (IsLoaded && Pet!.Variant == chosen && pendingKey == Application.GetPlayerModel()!.playerPrefKeys.tumboKey) return;
        StopSystem(false);
        if (chosen > 0) GetTumbo(chosen, null);
    }

    /// <param name="onComplete">Called before the method returns.</param>
    public void GetTumbo(int tumboId, Action? onComplete)
    {
        if (!isEditor || !IsLoaded) Take((Tumbo)Host.Assets.Create(tumboReference + tumboId, Object));
        onComplete?.Invoke();
    }

    void Take(Tumbo inPet)
    {
        Log("//- Get Tumbo success");
        Unload();
        pendingKey = isEditor ? Application.GetEditorModel()!.editorPrefKeys.tumboKey : Application.GetPlayerModel()!.playerPrefKeys.tumboKey;
        Pet = inPet;
        if (!isEditor)
        {
            timer = Need<SessionTimer>();
            timer.OnTimerEnd += UpdateTumboStatsByTime;
        }
        IsLoaded = true;
        OnPetChanged?.Invoke();
    }

    /// <summary>Removes the loaded pet, for example before another pupil plays.</summary>
    /// <param name="updateData">Whether the pet's state is stored and sent first.</param>
    public void StopSystem(bool updateData)
    {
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

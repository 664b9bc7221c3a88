using Norvel.App;
using Norvel.App.Loading;
using Norvel.Editor.Chapter;
using Norvel.Presentation;

namespace Norvel.Editor.Pickers;

/// <summary>Lets authors choose the voice clip for a text. Every clip can be played first.</summary>
public sealed class SelectAudioDialogSystem : LibraryPicker<AudioModel, AudioResponseData>
{
    /// <summary>The record that stands for no voice clip.</summary>
    public readonly AudioModel noneAudio = new(0);

    /// <summary>How many words of a longer text are searched for, and how many fit into the search line.</summary>
    const int MostWords = 20, ShownWords = 8;

    readonly HashSet<string> silent = [];
    IAudioReceiver? receiver;
    string words = "";
    AudioModelHolder? clips;

    static AudioModelHolder Store => Application.GetEditorModel()!.audioModelHolder;
    static SelectAudioDialogView View => Need<SelectAudioDialogView>();

    protected override LibraryDialog Dialog => View;
    protected override string Suggestion => words;
    protected override string FailureText => "Voices that you chose before are not affected.";
    protected override (string title, string text) Nothing(bool inIsSearch) => inIsSearch
        ? ("No voice says this", "Try a shorter word, or listen to the groups above.")
        : ("No voice here", "Listen to the other groups, or search for a word.");

    public override void Assign()
    {
        base.Assign();
        View.OnSearch += Search;
        View.OnClear += () => Submit(noneAudio);
        View.SetClips(EntryAt, clip => silent.Contains(clip.reference), Choose);
    }

    /// <param name="inText">The text that needs the voice. The Enter key searches for it until the author types something else.</param>
    public void OpenDialog(IAudioReceiver audioReceiver, int voiceId, string inText = "")
    {
        receiver = audioReceiver;
        // The beginning is enough to find a story, whose address would otherwise be too long for the back-end. Clips have no line breaks.
        var all = inText.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        words = string.Join(' ', all.Take(MostWords));
        View.Suggest(all.Length > ShownWords ? string.Join(' ', all.Take(ShownWords)) + " …" : words);
        var held = voiceId > 0 ? Store.AudioClips.Find(clip => clip.id == voiceId) : null;
        // The categories of voices are the languages, with the same ids.
        Open(audioReceiver as Component, voiceId, held, held?.category?.id ?? GetPanel<EditModePanel>()?.CurrentQuestion?.languageId ?? -1);
    }

    /// <summary>Loads the categories from the back-end when the picker opens for the first time.</summary>
    protected override void Prepare(Action inThen)
    {
        if (HasCategories)
        {
            inThen();
            return;
        }
        Ask(ApiList.GetVocalsCategories(), Json.ReadList<AudioCategoryModel>, categories =>
        {
            var colors = Need<EditorColorSystem>().Map[EditorColorGroups.AudioCategory];
            foreach (var category in categories) AddCategory(View.AddCategory(category.id, category.name, colors));
            inThen();
        });
    }

    protected override string CategoryAddress(int inCategory) => ApiList.GetVocalsByCategory(inCategory);
    protected override string SearchAddress(string inText) => ApiList.VocalsSearch(inText.Trim().Normalize());

    /// <summary>Shows the names at once, and loads the sounds after that.</summary>
    protected override void Show(AudioResponseData inPage)
    {
        Release();
        var mine = clips = new AudioModelHolder(Host.Remote.Release) { audioClipReferences = inPage.references, AudioClips = inPage.vocals };
        foreach (var reference in mine.MissingClips.Distinct().ToArray())
            mine.LoadClip(reference, () =>
            {
                if (mine != clips)
                {
                    mine.ClearAll();
                    return;
                }
                if (mine.IsLoadedAudioClip(reference))
                {
                    View.SoundLoaded(reference);
                    return;
                }
                silent.Add(reference);
                View.Refresh();
            });
    }

    protected override void Submit(AudioModel inClip) => Store.Add(inClip, Confirmed(() => receiver!.SubmitAudio(inClip)));

    protected override void Closed() => Release();

    void Release()
    {
        AudioSystem.StopAllAudio();
        clips?.ClearAll();
        clips = null;
        silent.Clear();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        clips?.ClearAll();
        clips = null;
        receiver = null;
    }
}

/*
 * Builds the voice picker's dialog and passes its clicks on as events and callbacks, while
 * SelectAudioDialogSystem searches, loads and submits. Build must run first, since it creates the
 * search line and the preview that the other methods use. SetClips then connects the list to the
 * system's records, and each category that is added narrows the search line. Opening a clip's
 * details shrinks the list to make room, and SoundLoaded completes a preview that was opened
 * before its sound arrived.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>
/// The dialog for choosing a voice clip by its category, its name or its spoken text. The details of one clip can be shown beside the list.
/// </summary>
public sealed class SelectAudioDialogView : LibraryDialog
{
    const float Gap = 15, EntriesTop = 187, Apart = 16, DetailsWidth = 560;

    Button submitSearch = null!;
    AudioPreview audioPreview = null!;

    public event Action? OnSearch;

    public static SelectAudioDialogView Build(Builder inScene)
    {
        var view = inScene.StaffDialog<SelectAudioDialogView>("Voices", "Choose a voice", Width, Height);
        view.PutTogether("No voice", EntriesTop, Gap, 1);
        var inside = view.Card.Inside();
        view.submitSearch = inside.StaffPush("Find", "Search", StaffLook.Outline).Height(CategoryButton.Height).At(Anchor.UpperRight, -Edge, -CategoriesTop);
        view.submitSearch.OnClick += () => view.OnSearch?.Invoke();
        view.Search = inside.StaffSearch("Search", "");
        view.Search.Field.Placeholder!.Overflow = TextOverflow.Ellipsis;
        // Places the search line while there are no categories yet; AddCategory places it again.
        view.ArrangeSearch();
        view.audioPreview = AudioPreview.Build(inside).At(Anchor.UpperRight, -Edge, -EntriesTop).Size(DetailsWidth, 655).Hidden();
        view.audioPreview.OnClose += () => view.ShowDetails(null);
        view.BuildWaiting(plates =>
        {
            for (var i = 0; i < 5; i++)
                plates.Box("Plate", StaffLook.Page.WithAlpha(110), StaffLook.Corner).Edge(Anchor.Top, RecyclableAudioItem.Height, inDistance: i * (RecyclableAudioItem.Height + Gap)).Untouchable();
        });
        return view;
    }

    internal CategoryButton AddCategory(int inId, string inName, EditorGroupColors inColors)
    {
        // The new button moves CategoriesEnd, so the search line has to be arranged again or it
        // would lie under the button.
        var button = AddCategory(inId, inName, inColors, null, 1100);
        ArrangeSearch();
        return button;
    }

    /// <summary>Says in the empty search line what the Enter key searches for.</summary>
    internal void Suggest(string inWords) =>
        Search.Field.Placeholder!.Value = inWords.Length > 0 ? "Enter finds " + Quotation.Of(inWords) : "Name or spoken text";

    /// <summary>
    /// The line fills what is left between the last category and the Find button, with 16 free on
    /// either side. It reads the button's width, so submitSearch must exist before the first call.
    /// </summary>
    void ArrangeSearch() => Search.Edge(Anchor.Top, CategoryButton.Height, CategoriesEnd + Apart, Edge + submitSearch.Rect.Width + Apart, CategoriesTop);

    internal void SetClips(Func<int, (AudioModel clip, EntryLook look)> inGet, Func<AudioModel, bool> inIsSilent, Action<AudioModel> inSelect) =>
        List.Setup(RecyclableAudioItem.Height, inside => RecyclableAudioItem.Build(inside, inSelect, ShowDetails), (item, place) =>
        {
            var (clip, look) = inGet(place);
            item.BindData(clip, look, inIsSilent(clip));
        });

    /// <summary>
    /// Null closes the details and gives the list its full width again. Otherwise the list ends
    /// DetailsWidth + Edge before its right side, and the preview stands in that space. The panel
    /// is made active before it gets its clip.
    /// </summary>
    void ShowDetails(AudioModel? inClip)
    {
        audioPreview.Object.Active = inClip != null;
        List.View.Fill(0, 0, inClip == null ? 0 : DetailsWidth + Edge, 0);
        Refresh();
        if (inClip != null) audioPreview.Show(inClip);
    }

    /// <summary>Called when a sound has been loaded. Plays it if the author has already opened the details of its clip.</summary>
    internal void SoundLoaded(string inReference)
    {
        // Sounds arrive in any order, so the reference is compared: a sound that belongs to
        // another clip must not start the open preview again.
        if (audioPreview.Object.Active && audioPreview.Waiting?.reference == inReference) audioPreview.Show(audioPreview.Waiting);
    }

    public void StopPreview() => audioPreview.Stop();

    public override void Clear()
    {
        base.Clear();
        StopPreview();
        ShowDetails(null);
    }
}

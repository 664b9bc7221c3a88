using System.Globalization;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.Editor.Pickers;

/// <summary>A category of pictures in the picker.</summary>
public sealed record IconCategoriesModel(IconsCategories category, string categoryIcon, int iD);

/// <summary>Lets authors choose a picture: for a question from the whole library, for the chapter from those meant for subjects and chapters.</summary>
public sealed class SelectIconDialogSystem : LibraryPicker<IconModel, IconResponseData>
{
    public List<IconCategoriesModel> iconsCategories =
    [
        new(IconsCategories.Animals, "cat-face", 0),
        new(IconsCategories.VegetablesAndGrains, "carrot", 1),
        new(IconsCategories.Plants, "potted-plant", 2),
        new(IconsCategories.Others, "wrapped-gift", 3),
        new(IconsCategories.Chapters, "books", 4),
    ];

    /// <summary>The record that stands for no picture.</summary>
    public readonly IconModel noneIcon = new(-1);

    IIconReceiver? receiver;
    IconModelHolder? sheets;
    /// <summary>The picture that was chosen for the chapter and isn't saved yet.</summary>
    IconModel? ofChapter;
    bool isForChapter;

    new static EditorModels Models => Application.GetEditorModel()!;
    static SelectIconDialogView View => Need<SelectIconDialogView>();
    IconModelHolder Store => isForChapter ? Models.levelIconsHolder : Models.chapterIconsHolder;

    protected override LibraryDialog Dialog => View;
    protected override string FailureText => "Pictures that you chose before are not affected.";
    protected override (string title, string text) Nothing(bool inIsSearch) => inIsSearch
        ? ("No picture has this name", "Names are English. Try a short one, or look through the groups above.")
        : ("No picture here", "Look through the other groups, or search for a name.");

    public override void Assign()
    {
        base.Assign();
        var colors = Need<EditorColorSystem>().Map[EditorColorGroups.IconCategory];
        foreach (var category in iconsCategories)
        {
            var name = category.category == IconsCategories.VegetablesAndGrains ? "Vegetables and grains" : category.category.ToString();
            AddCategory(View.AddCategory(category.iD, name, colors, category.categoryIcon));
        }
        View.OnApply += Search;
        View.OnClear += () => Submit(noneIcon);
        View.OnZoom += ZoomImage;
        View.OnEdit += Need<IconPreview>().Show;
        Need<IconPreview>().OnRenamed += View.Refresh;
        View.SetIcons(EntryAt, OnSelectIconItem);
    }

    /// <summary>Opens the picker for the picture of the chapter. The picker saves the chapter itself.</summary>
    public void OpenLevelIconsDialog(IIconReceiver iconReceiver, int inSelectedIconId) => Open(iconReceiver, inSelectedIconId, true);

    /// <summary>Opens the picker for a picture in a question. The receiver saves the choice.</summary>
    public void OpenChaptersIconsDialog(IIconReceiver iconReceiver, int inSelectedId) => Open(iconReceiver, inSelectedId, false);

    void Open(IIconReceiver inReceiver, int inIcon, bool inIsForChapter)
    {
        // The dialog may still be closing after a choice for the chapter, which must be saved first.
        SaveChapter();
        (receiver, isForChapter) = (inReceiver, inIsForChapter);
        var held = inIcon > 0 ? Store.Icons.Find(icon => icon.id == inIcon) : null;
        Open(inReceiver as Component, inIcon, held, held?.category ?? -1);
    }

    protected override string CategoryAddress(int inCategory) => (isForChapter
        ? ApiList.LevelIcons(Models.selectedLevel!.id, true, true, inCategory, null, View.LoadValue)
        : ApiList.IconCategories(inCategory, View.LoadValue)) + Dates;

    protected override string SearchAddress(string inText)
    {
        View.ForgetDates();
        return isForChapter ? ApiList.LevelIcons(Models.selectedLevel!.id, true, true, -1, inText, View.LoadValue) : ApiList.IconsSearch(inText, View.LoadValue);
    }

    protected override string Filter(string inText) => string.Create(CultureInfo.InvariantCulture, $"{base.Filter(inText)}&itemsPerPage={View.LoadValue}{Dates}");

    static string Dates => (View.StartDate is { Length: > 0 } start ? "&startDate=" + start : "") + (View.EndDate is { Length: > 0 } end ? "&endDate=" + end : "");

    /// <summary>Shows the names at once, and each picture as soon as its sheet is loaded.</summary>
    protected override void Show(IconResponseData inPage)
    {
        var old = sheets;
        var mine = sheets = new IconModelHolder(Host.Remote.Release) { atlasReferences = inPage.atlases, Icons = inPage.icons };
        foreach (var reference in mine.MissingSheets.Distinct().ToArray())
            mine.LoadSheet(reference, () =>
            {
                if (mine == sheets) View.ShowPictures();
                else mine.ClearAll();
            });
        // The old page is released last, so that sheets which both pages need stay loaded.
        old?.ClearAll();
    }

    void OnSelectIconItem(IconModel inIcon)
    {
        // A press on the chosen picture enlarges it. When its page has been loaded
        // again, its record is a new object, so the first press only chooses it again.
        if (inIcon == Selected) ZoomImage(inIcon);
        else Choose(inIcon);
    }

    static void ZoomImage(IconModel inIcon)
    {
        if (inIcon.sprite.IsAlive()) Need<IconZoomPanel>().Show(inIcon.sprite);
    }

    /// <summary>Loads the picture before passing it to the receiver, which can then show it at once.</summary>
    protected override void Submit(IconModel inIcon) => Store.Add(inIcon, Confirmed(() =>
    {
        receiver!.SubmitIcon(inIcon);
        if (isForChapter) ofChapter = inIcon;
    }));

    protected override void Closed()
    {
        sheets?.ClearAll();
        sheets = null;
        SaveChapter();
    }

    void SaveChapter()
    {
        var icon = ofChapter;
        ofChapter = null;
        if (icon == null || Models.selectedChapter is not { } chapter) return;
        chapter.iconId = icon.id;
        Records.Save(chapter);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        sheets?.ClearAll();
        sheets = null;
        receiver = null;
    }
}

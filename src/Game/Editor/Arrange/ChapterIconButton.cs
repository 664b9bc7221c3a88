/*
 * Draws the icon of the open chapter on a button. A press passes this object to the icon dialog as
 * the receiver, and the icon that comes back through SubmitIcon is only drawn here: the model is
 * not touched.
 */
using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Arrange;

/// <summary>Shows the picture of the open chapter and opens the picker for another one. The picker saves the choice.</summary>
public sealed class ChapterIconButton : SceneBehaviour, IIconReceiver
{
    Image image = null!;

    /// <summary>
    /// Read from the model at each call, so a chapter must be selected before Initialize or a
    /// press.
    /// </summary>
    public int GetCurrentIcon => Application.GetEditorModel()!.selectedChapter!.iconId;

    internal static ChapterIconButton Build(Builder inInside)
    {
        var face = inInside.Push("Chapter picture", "", StaffLook.White, StaffLook.Size()).Size(StaffLook.Control, StaffLook.Control);
        var button = face.Object.Add(new ChapterIconButton { image = face.Inside().Image("Picture").Size(44, 44).Untouchable() });
        face.OnClick += button.OpenSelectIconDialog;
        return button;
    }

    public void Initialize() => Show(GetCurrentIcon);

    void OpenSelectIconDialog() => Need<SelectIconDialogSystem>().OpenLevelIconsDialog(this, GetCurrentIcon);

    public void SubmitIcon(IconModel inIcon) => Show(inIcon.id);

    /// <summary>
    /// An id without a level icon gets the default chapter icon.
    /// </summary>
    void Show(int inIcon) => image.Picture = Application.HasLevelIcon(inIcon) ? Application.GetLevelIcon(inIcon) : Application.Parameters.editor.defaultChapterIcon;

    public override void ReleaseReferences() { }
}

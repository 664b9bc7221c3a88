/*
 * Lets the pupil pick an avatar and hands the choice to ProfileCardManager. Initialize has to run
 * before OpenDialog, since it connects the buttons and tells the list how to build and fill cells.
 * ShowAvatars then loads the avatars field and preselects the current picture, a click on a cell
 * moves selectedAvatar, and SaveNewAvatar passes it on. The cells take their mark from these two
 * fields.
 */
using System.Collections;
using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Ui;

namespace Norvel.Accounts.Profile;

/// <summary>Shows all pictures for pupils, including those that this pupil still has to earn.</summary>
public sealed class AvatarSelectDialog : CareDialog
{
    const float Width = 1360, Height = 956, Edge = 56;
    const int Columns = 5;

    ProfileCardManager parent = null!;
    IconModel? selectedAvatar;
    List<IconModel> avatars = [];

    public Button closeButton = null!, saveButton = null!;
    public RecyclingList scroller = null!;

    static bool IsLoading => Application.Need<AsyncBackgroundLoader>().IsBusy(AddressableScenesList.PlayerProfile);

    public static AvatarSelectDialog Build(Builder inParent)
    {
        var dialog = OnCard<AvatarSelectDialog>(inParent, "Pictures", Width, Height, out var inside);
        var reading = Reading.Program;
        var title = inside.Text("Title", UiTexts.Get("AvatarTitle"), 56, 800, Look.Ink, reading.Start).Size(Width - Edge - 160, 84).At(reading, Anchor.UpperLeft, Edge, -30);
        title.Overflow = TextOverflow.Shrink;
        dialog.closeButton = inside.Tool("Close", "close").LeadsOut().Framed().At(reading, Anchor.UpperRight, -44, -36);
        dialog.scroller = inside.List("Avatars", 32, Columns, reading.FromRight).Fill(reading, Edge - 16, 150, Edge - 16, 182);
        dialog.saveButton = inside.Push("That's me", UiTexts.Get("AvatarButton"), Look.Primary).Width(600).At(Anchor.Bottom, 0, 40);
        dialog.saveButton.TakesEnter = true;
        return dialog;
    }

    public void Initialize(ProfileCardManager inParent)
    {
        parent = inParent;
        closeButton.OnClick += CloseDialog;
        saveButton.OnClick += SaveNewAvatar;
        // The handler is attached where a cell is built, not where it is filled, so a cell that is
        // filled many times still reports a click once. The fill step reads the avatars field when
        // it runs, so a new list needs no new Setup.
        scroller.Setup(AvatarIconScrollerCell.Height, inside =>
        {
            var cell = AvatarIconScrollerCell.Build(inside);
            cell.OnSelect += AvatarIconSelected;
            return cell;
        }, (cell, place) => cell.BindData(avatars[place], avatars[place] == selectedAvatar));
    }

    /// <param name="inAvatarId">The pupil's current picture.</param>
    public void OpenDialog(int inAvatarId)
    {
        // Without this reset, ShowAvatars would keep the choice from the previous opening.
        selectedAvatar = null;
        ShowAvatars(inAvatarId);
        // Some pictures may still be loading.
        if (IsLoading) StartRoutine(ShowAvatarsThatCome());
        Show(true);
    }

    IEnumerator ShowAvatarsThatCome()
    {
        while (IsLoading) yield return null;
        // A choice made during the wait survives, because the id passed here counts only while
        // nothing is selected.
        ShowAvatars(parent.AvatarId);
    }

    void ShowAvatars(int inAvatarId)
    {
        avatars = [.. Application.GetPlayerModel()!.avatarIconHolder.Icons.Where(static icon => icon.sprite.IsAlive())];
        foreach (var avatar in avatars) avatar.SetAvatarUnlockState();
        // Fills in only a missing selection. If the current picture is 12 and hasn't loaded at the
        // first call, Find gives null and saving is off; the call after loading finds it and turns
        // saving on.
        selectedAvatar ??= avatars.Find(icon => icon.id == inAvatarId);
        saveButton.Interactable = selectedAvatar != null;
        // The new list has to be in place before this, since filling a cell indexes into it.
        scroller.Count = avatars.Count;
        if (selectedAvatar != null) scroller.ScrollTo(avatars.IndexOf(selectedAvatar));
    }

    void AvatarIconSelected(AvatarIconScrollerCell inCell)
    {
        this.LeaveTrace("Avatar Icon Selected");
        if (selectedAvatar == inCell.Data) return;
        selectedAvatar = inCell.Data;
        saveButton.Interactable = true;
        // Binds the cells again, so that the previous choice loses its mark.
        scroller.Refill();
        inCell.Pop();
    }

    public void SaveNewAvatar()
    {
        this.LeaveTrace("Save New Avatar");
        if (selectedAvatar == null) return;
        CloseDialog();
        parent.SetNewAvatar(selectedAvatar);
    }

    public void CloseDialog() => Show(false);

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        selectedAvatar = null;
        avatars = [];
    }
}

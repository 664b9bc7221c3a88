/*
 * Draws one avatar in the selection grid. Build creates the parts once, and BindData then fills
 * them for whichever icon the list assigns, so one cell can be bound repeatedly. A click goes
 * through OnSelect to the dialog, which reads Data to learn which icon was meant.
 */
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Accounts.Profile;

/// <summary>A picture that the pupil can choose or still has to earn.</summary>
public sealed class AvatarIconScrollerCell : SceneBehaviour
{
    public const float Height = 184;
    const float Side = 184;

    static readonly PieceDress.Colours locked = new(Look.LockedGround, Look.LockedGround, Look.Locked, Look.Locked, false);

    PieceDress dress = null!;
    Box plate = null!;

    public event Action<AvatarIconScrollerCell>? OnSelect;

    public Button innerButton = null!;
    public Image avatarIcon = null!;
    public Box lockedIcon = null!;

    public IconModel Data { get; private set; } = new();

    public static AvatarIconScrollerCell Build(Builder inInside)
    {
        var cell = inInside.Add<AvatarIconScrollerCell>("Cell");
        var face = cell.Inside().Box("Avatar", Look.Paper, 38).Size(Side, Height).At(Anchor.Center);
        var content = face.Inside().Group("Content");
        cell.plate = content.Inside().Box("Plate", Look.SunPale, 24).Fill(20, 20, 20, 16).Untouchable();
        cell.avatarIcon = cell.plate.Inside().Image("Picture").Size(104, 104).At(Anchor.Center).Untouchable();
        cell.lockedIcon = face.Inside().Box("Lock", Look.Locked, 38).Size(76, 76).At(Anchor.Center).Untouchable();
        cell.lockedIcon.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("lock", SKColors.White)).Size(44, 44).At(Anchor.Center).Untouchable();
        cell.dress = face.AsPiece();
        (cell.dress.Content, cell.dress.MarkOnCorner, cell.dress.MarkReach) = (content, true, -1);
        cell.innerButton = face.Object.Add<Button>();
        // OnSelect is read at the moment of the click, so handlers added after Build are reached,
        // and a click after ReleaseReferences does nothing.
        cell.innerButton.OnClick += () => cell.OnSelect?.Invoke(cell);
        return cell;
    }

    /// <summary>
    /// Sets the look for both the locked and the unlocked case, because the cell may have shown
    /// another icon before and would otherwise keep its values.
    /// </summary>
    public void BindData(IconModel inAvatar, bool inIsSelected)
    {
        Data = inAvatar;
        dress.Object.Name = "Avatar " + inAvatar.id;
        innerButton.Interactable = inAvatar.isUnlocked;
        avatarIcon.Picture = inAvatar.sprite;
        avatarIcon.Color = SKColors.White.WithAlpha((byte)(inAvatar.isUnlocked ? 255 : 90));
        lockedIcon.Object.Active = !inAvatar.isUnlocked;
        // The id picks the colour, so an icon keeps it wherever it stands in the list: with 5
        // colours, id 12 gets index 2. A negative id could give an index out of range.
        plate.Color = inAvatar.isUnlocked ? Look.Subjects[inAvatar.id % Look.Subjects.Count].Pale : SKColors.Transparent;
        dress.Own = inAvatar.isUnlocked ? null : locked;
        dress.State = inIsSelected ? PieceState.Chosen : PieceState.ToUse;
    }

    /// <summary>
    /// Reuses the animation that the first call added, so repeated calls don't pile up components.
    /// </summary>
    public void Pop() => (dress.Get<PopAnimation>() ?? dress.Object.Add<PopAnimation>()).PlayAnimation();

    public override void ReleaseReferences() => OnSelect = null;
}

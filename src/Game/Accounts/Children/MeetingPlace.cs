using Norvel.Figure;
using Norvel.Pupil;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Accounts.Children;

/// <summary>A child and its pet in a valley in the morning. If the family has no child yet, Tumbo waits there alone.</summary>
sealed class MeetingPlace : Component
{
    const float Middle = 960, Head = 790, Pet = 1281;

    Image head = null!;
    TumboFigure pet = null!;

    public static MeetingPlace Build(Builder inPlate)
    {
        var valley = inPlate.Scenery(SceneryKind.Meeting);
        var place = valley.Object.Add<MeetingPlace>();
        place.head = valley.OnGround.Image("Head").Untouchable();
        // The hill is drawn in front of the child, of whom only the head is visible.
        var hill = inPlate.Host.Pictures.Part("scene-valley", "near-hill");
        var front = valley.OnGround.Add<Cutout>("Hill").Lay(Page.Scene, hill.Bounds);
        front.Picture = hill.Picture;
        place.pet = valley.OnGround.Tumbo("Pet");
        place.pet.TakesTaps = false;
        place.pet.IsStill = true;
        return place;
    }

    public void Show(UserModel? inChild)
    {
        var hasPet = inChild is null or { tumboId: > 0 };
        head.Object.Active = inChild != null;
        head.ShowPortrait(inChild?.avatarId ?? 0);
        head.Standing(hasPet ? Side(Head) : Middle, 900, 600, 600);
        pet.Object.Active = hasPet;
        if (!hasPet) return;
        pet.Variant = inChild?.tumboId ?? 1;
        if (inChild == null) pet.Standing(Middle, 960, 570, 598);
        else pet.Standing(Side(Pet), 988, 464, 487);
        pet.Play(TumboState.Happy);
    }

    static float Side(float inX) => Reading.Program.FromRight ? 2 * Middle - inX : inX;
}

using Norvel.App;

namespace Norvel.Figure;

public static class PetVerbs
{
    /// <summary>Authors have one that is always the same.</summary>
    const int PetOfStaff = 6;

    /// <summary>Everybody who speaks to the pupil is the pupil's own pet, in its clothes.</summary>
    public static void LookLikePet(this TumboFigure inFigure)
    {
        var models = PermanentController.GetModels() as PlayerModels;
        inFigure.Variant = models == null ? PetOfStaff : models.currentStudent?.tumboId ?? 1;
        inFigure.Dress(models?.tumbo?.equippedItems ?? []);
    }

    /// <summary>Puts on these things and nothing else, each piece where it belongs. What has no picture can't be seen.</summary>
    public static void Dress(this TumboFigure inFigure, List<TumboItemModel> inItems)
    {
        // Some things ask for a smaller or larger Tumbo.
        inFigure.Growth = inItems.Select(static item => item.tumboScale).FirstOrDefault(static scale => scale > 0 && MathF.Abs(scale - 1) >= 0.01f, 1);
        // With some he stands higher or lower. The last one counts.
        inFigure.Raise = inItems.LastOrDefault()?.tumboCharactersPositionY ?? 0;
        var pieces = inItems.SelectMany(static item => item.equipments).Where(static piece => PermanentController.GetModels()!.tumboItemsIconsHolder.HasIcon(piece.iconId)).ToList();
        foreach (var slot in Enum.GetValues<ClothesSlot>())
        {
            // Of two in one place the later one was put over the other.
            if (pieces.FindLast(piece => piece.EquipmentSection.Slot() == slot) is { } piece) inFigure.Wear(slot, Application.GetTumboItemIcon(piece.iconId), piece.Fit());
            else inFigure.Wear(slot, (Picture?)null);
        }
    }

    /// <summary>Pictures keep their shape: the smaller scale holds.</summary>
    static ClothesFit Fit(this TumboEquipmentModel inPiece) => new(inPiece.axisX, inPiece.axisY, MathF.Min(inPiece.scaleX, inPiece.scaleY), inPiece.rotation);

    /// <summary>What he holds he has before him, for his hands are seldom still.</summary>
    internal static ClothesSlot Slot(this EquipmentSection inSection) => inSection switch
    {
        EquipmentSection.Head => ClothesSlot.Hat,
        EquipmentSection.Eyes => ClothesSlot.Mask,
        _ => ClothesSlot.Outfit
    };
}

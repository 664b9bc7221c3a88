using Norvel.App;

namespace Norvel.Figure;

public static class PetVerbs
{
    /// <summary>The pet that authors see. It is always the same.</summary>
    const int PetOfStaff = 6;

    /// <summary>Gives the figure the look and the clothes of the current pupil's pet, which speaks to the pupil on every screen.</summary>
    public static void LookLikePet(this TumboFigure inFigure)
    {
        var models = PermanentController.GetModels() as PlayerModels;
        inFigure.Variant = models == null ? PetOfStaff : models.currentStudent?.tumboId ?? 1;
        inFigure.Dress(models?.tumbo?.equippedItems ?? []);
    }

    /// <summary>Puts on these items and nothing else, each piece in its slot. A piece without a picture stays invisible.</summary>
    public static void Dress(this TumboFigure inFigure, List<TumboItemModel> inItems)
    {
        // With some items he is smaller or larger. The first of them decides.
        inFigure.Growth = inItems.Select(static item => item.tumboScale).FirstOrDefault(static scale => scale > 0 && MathF.Abs(scale - 1) >= 0.01f, 1);
        // With some items he stands higher or lower. The last item decides.
        inFigure.Raise = inItems.LastOrDefault()?.tumboCharactersPositionY ?? 0;
        var pieces = inItems.SelectMany(static item => item.equipments).Where(static piece => PermanentController.GetModels()!.tumboItemsIconsHolder.HasIcon(piece.iconId)).ToList();
        foreach (var slot in Enum.GetValues<ClothesSlot>())
        {
            // If two pieces have the same slot, the later one was put over the other.
            if (pieces.FindLast(piece => piece.EquipmentSection.Slot() == slot) is { } piece) inFigure.Wear(slot, Application.GetTumboItemIcon(piece.iconId), piece.Fit());
            else inFigure.Wear(slot, (Picture?)null);
        }
    }

    /// <summary>Pictures keep their proportions, so the smaller scale is used.</summary>
    static ClothesFit Fit(this TumboEquipmentModel inPiece) => new(inPiece.axisX, inPiece.axisY, MathF.Min(inPiece.scaleX, inPiece.scaleY), inPiece.rotation);

    /// <summary>
    /// Returns the slot for a section of clothes. The hands have none, because they move: what Tumbo holds is drawn in front of his body.
    /// </summary>
    internal static ClothesSlot Slot(this EquipmentSection inSection) => inSection switch
    {
        EquipmentSection.Head => ClothesSlot.Hat,
        EquipmentSection.Eyes => ClothesSlot.Mask,
        _ => ClothesSlot.Outfit
    };
}

using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Pet;

/// <summary>The pupil's pet on a screen: it looks like the one that the manager keeps, wears the same and does the same.</summary>
public sealed class PetView : Component
{
    /// <summary>Where sparks fly around a pet that has put something on, in parts of its own size.</summary>
    static readonly (float x, float y, float side)[] sparks = [(0.02f, 0.72f, 0.1f), (0.98f, 0.8f, 0.13f), (-0.06f, 0.38f, 0.07f), (1.04f, 0.5f, 0.08f)];

    Tumbo? pet;
    TumboManager? manager;

    public TumboFigure Figure { get; private set; } = null!;

    internal static PetView Build(Builder inInside, string inName)
    {
        var figure = inInside.Tumbo(inName, Tumbo.Model?.id ?? 1);
        var view = figure.Object.Add<PetView>();
        view.Figure = figure;
        figure.OnTapped += () => view.pet.OrNull()?.Interact();
        return view;
    }

    protected override void OnStart()
    {
        Dress();
        manager = Application.GetSystem<TumboManager>();
        if (manager == null) return;
        manager.OnPetChanged += Follow;
        Follow();
    }

    void Follow()
    {
        Leave();
        pet = manager!.Pet;
        if (pet == null) return;
        Figure.Variant = pet.Variant;
        Dress();
        pet.OnAnimationStarted += Show;
        pet.ItemsManager.OnChanged += Change;
        Show();
    }

    void Show() => Figure.Play(pet!.State, pet.Food);

    /// <summary>Puts on what the pet's record says.</summary>
    public void Dress() => Figure.Dress(Tumbo.Model?.equippedItems ?? []);

    /// <summary>What is new pops in, and the pet gives way a little.</summary>
    void Change(TumboItemModel? inNew)
    {
        Dress();
        if (inNew == null) return;
        foreach (var slot in inNew.equipments.Select(static piece => piece.EquipmentSection.Slot()).Distinct())
        {
            var piece = Figure.PartOf(slot).Rect;
            Host.Tweens.Kill(piece);
            piece.Scale = new Vector2(0.3f);
            piece.ScaleTo(1, 0.35f).Delay(0.15f).Ease(EaseType.BackEaseOut);
        }
        Host.Tweens.Kill(Rect);
        Rect.Scale = Vector2.One;
        Host.Tweens.Sequence(Rect).Append(Rect.ScaleTo(0.92f, 0.2f)).Append(Rect.ScaleTo(1, 0.15f));
        foreach (var (x, y, side) in sparks) Spark(new Vector2(x, y), side * Rect.Width);
    }

    void Spark(Vector2 inPlace, float inSide)
    {
        var spark = this.Inside().Add<FigureMark>("New").Size(inSide, inSide);
        spark.Color = Look.Sun;
        spark.Rect.AnchorMin = spark.Rect.AnchorMax = inPlace;
        spark.Rect.Scale = Vector2.Zero;
        spark.Rect.ScaleTo(1, 0.35f).Delay(0.15f + 0.2f * inPlace.Y).Loop(2, true).OnComplete(spark.Object.Destroy);
    }

    void Leave()
    {
        if (pet.IsAlive())
        {
            pet.OnAnimationStarted -= Show;
            pet.ItemsManager.OnChanged -= Change;
        }
        pet = null;
    }

    protected override void OnDestroyed()
    {
        Leave();
        if (manager.IsAlive()) manager.OnPetChanged -= Follow;
    }
}

public static class PetVerbs
{
    /// <summary>Authors have one that is always the same.</summary>
    const int PetOfStaff = 6;

    /// <summary>The pupil's own pet, alive. A Tumbo without a will of his own is <see cref="FigureVerbs.Tumbo"/>.</summary>
    public static PetView Pet(this Builder inInside, string inName) => PetView.Build(inInside, inName);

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

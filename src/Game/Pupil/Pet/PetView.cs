using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Pupil.Pet;

/// <summary>
/// Shows the pupil's pet on a screen. It looks like the pet in <see cref="TumboManager"/>, wears the same clothes and plays the same animations.
/// </summary>
public sealed class PetView : Component
{
    /// <summary>The positions and sizes of the sparks around a pet that has put something on, as fractions of the pet's size.</summary>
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

    /// <summary>Puts on the clothes in the pet's record.</summary>
    public void Dress() => Figure.Dress(Tumbo.Model?.equippedItems ?? []);

    /// <summary>Shows changed clothes. A new item pops up, and the pet shrinks for a moment.</summary>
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

public static class PetViewVerbs
{
    /// <summary>Adds a view of the pupil's own pet. A figure that the screen itself controls is <see cref="FigureVerbs.Tumbo"/>.</summary>
    public static PetView Pet(this Builder inInside, string inName) => PetView.Build(inInside, inName);
}

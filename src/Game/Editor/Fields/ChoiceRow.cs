/*
 * Build lays the buttons out from left to right and gives each one its position in the list as its
 * index. A press stores that index through Chosen, which recolours the whole row, and only then
 * raises OnChosen, so a handler already reads the new value. Setting Chosen from code recolours
 * the row but raises nothing.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Fields;

/// <summary>A row of buttons, of which one is chosen.</summary>
public sealed class ChoiceRow : Component
{
    const float Inset = 4;

    static readonly ButtonLook free = new(SKColors.Transparent, SKColors.Transparent, Look.InkSoft);

    readonly List<Button> choices = [];
    int chosen;

    /// <summary>Raised for every press, even on the button that is already chosen.</summary>
    public event Action<int>? OnChosen;

    public int Chosen
    {
        get => chosen;
        set
        {
            chosen = value;
            for (var i = 0; i < choices.Count; i++) choices[i].Dress().Colours = i == value ? StaffLook.Chosen : free;
        }
    }

    public static ChoiceRow Build(Builder inInside, string inName, params string[] inWords)
    {
        var ground = inInside.Box(inName, StaffLook.Page, StaffLook.Corner).Untouchable();
        var row = ground.Object.Add<ChoiceRow>();
        var at = Inset;
        foreach (var word in inWords)
        {
            // Declared inside the loop, so each click handler keeps its own index: 0 for the first
            // word, 1 for the second.
            var place = row.choices.Count;
            var button = ground.Inside().StaffPush(word, word, free);
            button.Size(button.Rect.Width, StaffLook.Control - 2 * Inset).At(Anchor.Left, at);
            button.Get<Box>()!.Corner = StaffLook.Corner - Inset;
            button.OnClick += () =>
            {
                row.Chosen = place;
                row.OnChosen?.Invoke(place);
            };
            row.choices.Add(button);
            at += button.Rect.Width;
        }
        ground.Size(at + Inset, StaffLook.Control);
        // Has to follow the loop, because the setter only dresses buttons that are already in the
        // list.
        row.Chosen = 0;
        return row;
    }
}

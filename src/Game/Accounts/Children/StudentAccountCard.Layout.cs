using Norvel.Pet.Figure;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Accounts.Children;

partial class StudentAccountCard
{
    const float Inset = 16, TextEdge = 36;

    Box plate = null!;

    public static StudentAccountCard Build(Builder inParent)
    {
        var ground = inParent.Card("Child", 48, inFloats: true).Size(398, 560);
        var card = ground.Object.Add<StudentAccountCard>();
        // The whole card can be tapped, but only its button looks like one.
        card.extraMainButton = ground.Object.Add<Button>();
        card.extraMainButton.TakesFocus = false;
        var inside = ground.Inside();
        card.activeAccountBorder = inside.Box("Here", SKColors.Transparent, 56).Fill(-8, -8, -8, -8).Untouchable().Hidden();
        card.activeAccountBorder.Border = 8;
        card.activeAccountBorder.BorderColor = Look.Lagoon;
        card.plate = inside.Box("Plate", Look.LagoonPale, 34).Edge(Anchor.Top, 270, Inset, Inset, Inset).Untouchable();
        card.plate.Object.Add<ClipArea>().Corner = 34;
        card.avatar = card.plate.Inside().Image("Avatar").Size(184, 184).Untouchable();
        card.pet = card.plate.Inside().Tumbo("Pet").Size(140, 147);
        card.pet.TakesTaps = false;
        card.pet.IsStill = true;
        card.editButton = inside.Tool("Edit", "pen", inSide: 64);
        card.userName = inside.Text("Name", "", 48, 800, Look.Ink);
        card.userLevel = inside.Text("Level", "", 32, 500, Look.InkSoft);
        card.userName.Overflow = card.userLevel.Overflow = TextOverflow.Ellipsis;
        card.userName.Wrap = false;
        card.mainButton = inside.Push("Open", "", Look.Adult, Look.Medium).Edge(Anchor.Bottom, 92, 28, 28, 28);
        return card;
    }

    void Arrange()
    {
        var reading = Reading.Program;
        plate.Color = pet.Object.Active ? Look.Mix(pet.Colours.Body, Look.Paper, 0.78f) : Look.LagoonPale;
        avatar.At(reading, Anchor.Center, pet.Object.Active ? -46 : 0, -18);
        pet.At(reading, Anchor.LowerRight, -8, -22);
        editButton.At(reading, Anchor.UpperRight, -30, -30);
        userName.Anchor = userLevel.Anchor = reading.Start;
        userName.At(reading, Anchor.UpperLeft, TextEdge, -296).Size(Rect.Width - 2 * TextEdge, 72);
        userLevel.At(reading, Anchor.UpperLeft, TextEdge, -362).Size(Rect.Width - 2 * TextEdge, 44);
        var dress = mainButton.Dress();
        dress.Label!.Value = UiTexts.Get("ParentHomeOpen");
        dress.ShowGlyph(reading.Onward, inIsBehind: true);
    }
}

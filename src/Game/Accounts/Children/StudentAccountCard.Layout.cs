using Norvel.Figure;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Accounts.Children;

partial class StudentAccountCard
{
    public const float Height = 560, AlertWidth = 300, AlertHeight = 352;
    const float Inset = 16, TextEdge = 36, SceneWidth = 751, SceneFrom = 1000;
    /// <summary>To fit in its line, a name may be shrunk to this part of its size.</summary>
    const float Smallest = 0.8f;

    Box plate = null!;
    MeetingPlace? scene;
    bool isAlert;

    public static StudentAccountCard Build(Builder inParent)
    {
        var ground = inParent.Card("Child", 48, inFloats: true).Size(398, Height);
        var card = ground.Object.Add<StudentAccountCard>();
        // A press anywhere on the card counts, but only the visible button takes the keyboard focus.
        card.extraMainButton = ground.Object.Add<Button>();
        card.extraMainButton.TakesFocus = false;
        var inside = ground.Inside();
        card.activeAccountBorder = inside.Box("Here", SKColors.Transparent, 56).Fill(-8, -8, -8, -8).Untouchable().Hidden();
        card.activeAccountBorder.Border = 8;
        card.activeAccountBorder.BorderColor = Look.Lagoon;
        card.plate = inside.Box("Plate", Look.LagoonPale, 34).Untouchable();
        card.plate.Object.Add<ClipArea>().Corner = 34;
        card.avatar = card.plate.Inside().Image("Avatar").Size(184, 184).Untouchable();
        card.pet = card.plate.Inside().Tumbo("Pet").Size(140, 147);
        card.pet.TakesTaps = false;
        card.pet.IsStill = true;
        card.glowContainer = GlowContainer.Build(card.plate.Inside(), "Glow").Fill();
        card.editButton = inside.Tool("Edit", "pen", inSide: 64).At(Reading.Program, Anchor.UpperRight, -30, -30);
        card.userName = inside.Text("Name", "", 48, 800, Look.Ink);
        card.userLevel = inside.Text("Level", "", 32, 500, Look.InkSoft, Reading.Program.Start);
        card.userName.Overflow = TextOverflow.Shrink;
        card.userLevel.Overflow = TextOverflow.Ellipsis;
        card.mainButton = inside.Push("Open", UiTexts.Get("ParentHomeOpen"), Look.Adult, Look.Medium);
        return card;
    }

    /// <summary>Builds a smaller card without buttons: a press chooses the child.</summary>
    public static StudentAccountCard BuildAsAlert(Builder inParent)
    {
        var card = Build(inParent).Size(AlertWidth, AlertHeight);
        card.SetAsAlert();
        return card;
    }

    /// <summary>Turns the whole card into one button that also looks like one.</summary>
    public void SetAsAlert()
    {
        isAlert = skipEffects = true;
        editButton.Object.Active = mainButton.Object.Active = false;
        extraMainButton.TakesFocus = true;
        var parts = Object.Children.ToList();
        var dress = LookVerbs.Dress(extraMainButton.Framed(), Look.White, 8);
        foreach (var part in parts) part.SetParent(dress.Content);
    }

    /// <summary>Arranges the card for its width. The card of an only child is wide enough for a whole scene.</summary>
    public void Arrange()
    {
        var reading = Reading.Program;
        var isWide = Rect.Width >= SceneFrom;
        var hasPet = Data is { tumboId: > 0 };
        plate.Color = hasPet ? Look.Mix(pet.Colours.Body, Look.Paper, 0.78f) : Look.SunPale;
        var start = isWide ? SceneWidth + 56 : isAlert ? 28 : TextEdge;
        var width = Rect.Width - start - (isWide ? 40 : start);
        userName.Size = isWide ? 64 : isAlert ? 36 : 48;
        // A long name is shown in full, on several lines. On a card of the usual size, the picture above gets smaller for it.
        var isLong = userName.PreferredWidth * Smallest > width * (isWide ? 2 : 1);
        var (more, up) = !isLong ? (0, 0) : isWide ? (60, 0) : isAlert ? (34, 0) : (34, 24);
        if (isWide) plate.At(reading, Anchor.UpperLeft, Inset, -Inset).Size(SceneWidth, Height - 2 * Inset);
        else plate.Edge(Anchor.Top, (isAlert ? 194 : 270) - up, Inset, Inset, Inset);
        if (isWide) scene ??= MeetingPlace.Build(plate.Inside());
        if (scene != null) scene.Object.Active = isWide;
        if (isWide) scene!.Show(Data);
        avatar.Object.Active = !isWide;
        pet.Object.Active = hasPet && !isWide;
        var size = isAlert ? 0.74f : 1;
        avatar.Size(184 * size, 184 * size).At(reading, Anchor.Center, hasPet ? -50 * size : 0, -18 * size);
        pet.Size(140 * size, 147 * size).At(reading, Anchor.Bottom, 106 * size, -22 * size);
        glowContainer.Object.SiblingIndex = int.MaxValue;
        userName.Anchor = isWide ? reading.Of(TextAnchor.LowerLeft) : reading.Start;
        userLevel.Size = isAlert ? 26 : isWide ? 36 : 32;
        userName.At(reading, Anchor.UpperLeft, start, (isWide ? -104 : isAlert ? -216 : -296) + up).Size(width, (isWide ? 160 : isAlert ? 56 : 72) + more);
        userLevel.At(reading, Anchor.UpperLeft, start, (isWide ? -270 : isAlert ? -268 : -362) - more + up).Size(width, isAlert ? 38 : 48);
        userName.PreferLines();
        if (isAlert) return;
        if (isWide) mainButton.At(reading, Anchor.LowerLeft, start, 40).Size(width, 112);
        else mainButton.Edge(Anchor.Bottom, 92, 28, 28, 28);
        var dress = mainButton.Dress();
        dress.Label!.Size = isWide ? 44 : 36;
        dress.ShowGlyph(reading.Onward, inIsBehind: true);
    }
}

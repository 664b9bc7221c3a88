using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.SignUp;

/// <summary>Creates and arranges the cards for the choice of a school year.</summary>
static class LevelCards
{
    const float Gap = 32, Widest = 878, PictureShare = 0.58f, LargestPicture = 230;

    // School years use the colours of subjects. These are indexes of Look.Subjects: science, French, Arabic, maths, other subjects, English.
    static readonly int[] colours = [4, 1, 0, 3, 5, 2];

    /// <summary>Creates a card for each school year that pupils can be in, in ascending order.</summary>
    public static IEnumerable<LevelCardButton> Make(string inAsset, Action<LevelCardButton> inOnSelect)
    {
        var place = 0;
        foreach (var level in Application.GetPlayerModel()!.levels.Where(static level => !level.isDev).OrderBy(static level => level.index))
        {
            var card = Application.Need<PoolSystem>().Spawn<LevelCardButton>(inAsset);
            card.Initialize();
            card.OnSelectLevel += inOnSelect;
            card.BindData(level, Look.Years[place % Look.Years.Count], Look.Subjects[colours[place % colours.Length]]);
            yield return card;
            place++;
        }
    }

    public static void Add(CustomGridLayout inRow, LevelCardButton inCard)
    {
        inCard.Object.SetParent(inRow.Object);
        inCard.Rect.Scale = Vector2.One;
    }

    /// <summary>Places the cards side by side. The fewer there are, the wider they get.</summary>
    public static void Arrange(CustomGridLayout inRow)
    {
        var cards = inRow.Object.Children;
        if (cards.Count == 0) return;
        var width = MathF.Min(Widest, (inRow.Rect.Width - Gap * (cards.Count - 1)) / cards.Count);
        foreach (var card in cards)
        {
            card.Rect.Width = width;
            var picture = MathF.Min(LargestPicture, width * PictureShare);
            var button = card.Get<LevelCardButton>()!;
            button.picture.Size(picture, picture);
        }
        var reading = Reading.Program;
        inRow.spacing = new Vector2(Gap, 0);
        inRow.layout = reading.Layout;
        inRow.alignment = reading.FromRight ? Alignment.MiddleRight : Alignment.MiddleLeft;
        inRow.UpdateLayout();
    }
}

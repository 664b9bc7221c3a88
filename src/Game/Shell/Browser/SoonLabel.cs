using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>Lies over the picture of what can't be opened yet: a lock, with a word when it will come.</summary>
sealed class SoonLabel : Component
{
    const float Height = 64;

    Box ground = null!;
    Text word = null!;
    Image glyph = null!;
    float width;

    public static SoonLabel Build(Builder inInside, float inWidth)
    {
        var ground = inInside.Box("Soon", Look.Locked, Height / 2).Untouchable();
        var label = ground.Object.Add(new SoonLabel { ground = ground, width = inWidth });
        label.glyph = ground.Inside().Image("Lock", inInside.Host.Pictures.Glyph("lock", Look.Paper)).Size(34, 34).Untouchable();
        label.word = ground.Inside().Text("Word", UiTexts.Get("SubjectsComingSoon"), 32, 700, Look.Paper);
        label.SaysSoon = true;
        return label;
    }

    public bool SaysSoon
    {
        set
        {
            word.Object.Active = value;
            var (reading, length) = (Reading.Program, word.PreferredWidth + 2);
            ground.Corner = value ? Height / 2 : 38;
            ground.Size(value ? width : 76, value ? Height : 76);
            word.Size(length, Height - 6).At(reading, Anchor.Center, value ? 24 : 0);
            glyph.At(reading, Anchor.Center, value ? -(length + 14) / 2 : 0);
        }
    }
}

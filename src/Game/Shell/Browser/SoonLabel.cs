using Norvel.Ui;

namespace Norvel.Shell.Browser;

/// <summary>The lock on the picture of a subject or chapter that can't be opened yet. If it will follow soon, a text says so.</summary>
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
        label.word = ground.Inside().Text("Word", "", 32, 700, Look.Paper);
        return label;
    }

    /// <param name="inSoon">The language of the text, the same as that of the tile's title; null to show only the lock.</param>
    public void Show(ContentLanguage? inSoon)
    {
        var isSoon = inSoon != null;
        word.Object.Active = isSoon;
        if (inSoon is { } language) word.Value = UiTexts.InAllLanguages("SubjectsComingSoon").LabelFor(language);
        var (reading, length) = (new Reading(inSoon ?? ContentLanguage.None), word.PreferredWidth + 2);
        ground.Corner = isSoon ? Height / 2 : 38;
        ground.Size(isSoon ? width : 76, isSoon ? Height : 76);
        word.Size(length, Height - 6).At(reading, Anchor.Center, isSoon ? 24 : 0);
        glyph.At(reading, Anchor.Center, isSoon ? -(length + 14) / 2 : 0);
    }
}

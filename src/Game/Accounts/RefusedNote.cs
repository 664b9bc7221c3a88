using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>A note above the button of a form: it says why nothing was saved, or what the user can do.</summary>
public sealed class RefusedNote : SceneBehaviour
{
    public const float Height = 88;

    Text words = null!;

    public static RefusedNote Build(Builder inInside, float inWidth)
    {
        var note = inInside.Box("Refused", Look.CoralPale, 28).Size(inWidth, Height).Untouchable().Hidden().Object.Add<RefusedNote>();
        var reading = Reading.Program;
        note.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("retry", Look.CoralLip)).Size(40, 40).At(reading, Anchor.Left, 28).Untouchable();
        note.words = note.Inside().Text("Words", "", 28, 700, Look.CoralLip, reading.Start).Fill(reading, 88, 4, 24, 4);
        return note;
    }

    /// <param name="inTextId">The id of the text; empty to hide the note.</param>
    public void Show(string inTextId)
    {
        Object.Active = inTextId.Length > 0;
        if (inTextId.Length == 0) return;
        words.Value = UiTexts.Get(inTextId);
        words.PreferLines();
    }

    public override void ReleaseReferences() { }
}

using System.Numerics;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

partial class SelectPhrasesTemplate
{
    /// <summary>The first two phrases take turns, whichever is right: the question is still the pupil's own.</summary>
    protected override List<HandPosition> ShowHow() =>
        phrases.Count < 2 ? [] : [Choose(phrases[0], phrases[1]), Choose(phrases[1], phrases[0])];

    // The finger touches the lower edge: the phrase can still be read.
    static HandPosition Choose(SelectablePhraseBlock inPhrase, SelectablePhraseBlock inOther) =>
        new(inPhrase.Rect.ToWorld(inPhrase.Rect.Min * Vector2.UnitY * 0.6f), () =>
        {
            inOther.Unselect();
            inPhrase.Select();
        });
}

using System.Numerics;
using Norvel.Ui;

namespace Norvel.Templates;

partial class GapTemplate
{
    /// <summary>One word goes into a gap, and back. Where there are others it is a wrong one: the question is still the pupil's own.</summary>
    protected override List<HandPosition> ShowHow()
    {
        if (slots.Count == 0) return [];
        var gap = slots[0];
        var word = Words.FirstOrDefault(word => word.Content != gap.CorrectSentence) ?? fieldWords[0];
        return
        [
            new HandPosition(LowerEdge(word)),
            new HandPosition(LowerEdge(gap), () => gap.Attach(word), () => word.TravelTo(gap, 1.35f)),
            new HandPosition(LowerEdge(gap) - new Vector2(0, 90), word.Disconnect)
        ];
    }
}

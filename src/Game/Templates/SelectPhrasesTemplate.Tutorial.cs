using System.Numerics;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Templates;

partial class SelectPhrasesTemplate
{
    protected override List<HandPosition> ShowHow() =>
    [
        .. from phrase in phrases
           where phrase.IsToggle
           // The finger touches the lower edge: the phrase can still be read.
           select new HandPosition(phrase.Rect.ToWorld(phrase.Rect.Min * Vector2.UnitY * 0.6f), phrase.Select, phrase == phrases.First(static p => p.IsToggle) ? RestartTemplate : null)
    ];
}

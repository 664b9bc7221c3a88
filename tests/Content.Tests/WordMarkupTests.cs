using Norvel.Content.Building;
using Norvel.Data;

namespace Norvel.Tests;

public class WordMarkupTests
{
    [Theory]
    [InlineData(TemplateName.SelectWord, "Il coûte 12 500 [DT] en 2024", "Il&coûte&12 500&DT@en&2024&")]
    [InlineData(TemplateName.DisassembleSentence, "Il a 1 234 567 amis .", "Il@a@1 234 567@amis\u00a0.&")]
    [InlineData(TemplateName.SelectWord, "« Où est [le] chat ? » dit Lina", "«\u00a0Où&est&le@chat\u00a0?\u00a0»&dit&Lina&")]
    [InlineData(TemplateName.InstallPhrase, "Compte  1 2 300 4000", "Compte#1#2 300#4000#")]
    public void NumbersWithThousandsAndSignsAreNoWordsOfTheirOwn(TemplateName inKind, string inText, string inStored) =>
        Assert.Equal(inStored, WordMarkup.Write(inText, inKind, static _ => 0).Text);
}

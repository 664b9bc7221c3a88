/*
 * Checks how WordMarkup.Write cuts a sentence into stored words, each followed by a mark that
 * depends on the kind of exercise.
 */
using Norvel.Content.Building;
using Norvel.Data;

namespace Norvel.Tests;

public class WordMarkupTests
{
    /// <summary>
    /// A space joins digits only before a group of exactly three, so "1 2 300 4000" gives 1, "2
    /// 300" and 4000. In SelectWord, @ follows a bracketed word and &amp; another one; a line break
    /// becomes _ before the next word. In DisassembleSentence, | leaves &amp; between two pieces of
    /// a word.
    /// </summary>
    [Theory]
    [InlineData(TemplateName.SelectWord, "Il coûte 12 500 [DT] en 2024", "Il&coûte&12 500&DT@en&2024&")]
    [InlineData(TemplateName.DisassembleSentence, "Il a 1 234 567 amis .", "Il@a@1 234 567@amis\u00a0.&")]
    [InlineData(TemplateName.DisassembleSentence, "les hiron|delles | vo|lent|", "les@hiron&delles@vo&lent&")]
    [InlineData(TemplateName.SelectWord, "« Où est [le] chat ? » dit Lina", "«\u00a0Où&est&le@chat\u00a0?\u00a0»&dit&Lina&")]
    [InlineData(TemplateName.SelectWord, "Le canapé [rouge] .\n« Qu'il est [mignon] ! » dit-il.", "Le&canapé&rouge\u00a0.@_«\u00a0Qu'il&est&mignon\u00a0!\u00a0»@dit-il.&")]
    [InlineData(TemplateName.SelectWord, "Il crie : « [Viens], [vite] ! »\n– [Non] (pas [moi]).", "Il&crie\u00a0:&«\u00a0Viens,@vite\u00a0!\u00a0»@_–\u00a0Non@(pas&moi).@")]
    [InlineData(TemplateName.SelectWord, "l'[eau] – dit [سلمى] ؟", "l'&eau\u00a0–@dit&سلمى\u00a0؟@")]
    [InlineData(TemplateName.InstallPhrase, "Compte  1 2 300 4000", "Compte#1#2 300#4000#")]
    public void NumbersWithThousandsAndSignsAreNoWordsOfTheirOwn(TemplateName inKind, string inText, string inStored) =>
        Assert.Equal(inStored, WordMarkup.Write(inText, inKind, static _ => 0).Text);
}

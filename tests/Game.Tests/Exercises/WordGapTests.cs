using Norvel.Data;

namespace Norvel.Tests;

public class WordGapTests
{
    /// <summary>Returns fixed words unchanged, answers in brackets with the id of their clip, and "/" for a new line.</summary>
    static string Show(string inText, string inAudio) => string.Join(' ', WordGaps.Read(inText, inAudio).SelectMany(run => run.Kind switch
    {
        RunKind.NewLine => ["/"],
        RunKind.Answer => [$"[{run.Text.Trim()}:{run.AudioId}]"],
        _ => WordGaps.WordsOf(run.Text),
    }));

    [Theory]
    [InlineData("The cat&sat@_on the&mat@", "0&12@_0&7@", "The cat [sat:12] / on the [mat:7]")]
    [InlineData("The cat&sat@_on the&mat@", "0&12@0&7@", "The cat [sat:12] / on the [mat:7]")]
    [InlineData("a&b@__c@", "0&5@12@", "a [b:5] / / [c:12]")]
    [InlineData("A&&B@", "0&0&5@", "A [B:5]")]
    [InlineData("A&B", "", "A")]
    [InlineData("abc_def&", "", "/ def")]
    [InlineData("  The  big cat &", "", "The big cat")]
    [InlineData(@"\frac {1} {2}&is@", "0&x@", @"\frac {1} {2} [is:0]")]
    [InlineData("a@b@c@", "3@", "[a:3] [b:3] [c:3]")]
    [InlineData("a@b@", "3#4@7@", "[a:0] [b:7]")]
    public void ReadsFixedWordsAnswersAndLines(string inText, string inAudio, string inExpected) => Assert.Equal(inExpected, Show(inText, inAudio));

    [Theory]
    [InlineData("La fraction d'une tarte", "La|fraction|d'une|tarte")]
    [InlineData(@"Lina mange 1 \frac {3} {4}, puis", @"Lina|mange|1 \frac {3} {4},|puis")]
    [InlineData(@"أكلت {4} {3} \frac من", @"أكلت|{4} {3} \frac|من")]
    [InlineData(@"{2} {1} \frac x {4} {1} \frac =", @"{2} {1} \frac x {4} {1} \frac|=")]
    [InlineData(@"\frac {x^{2}} {4} + 3 est", @"\frac {x^{2}} {4} + 3|est")]
    public void AFractionIsOneWord(string inText, string inWords) => Assert.Equal(inWords.Split('|'), WordGaps.WordsOf(inText));

    [Theory]
    [InlineData("dog%sun%", "4%0%", "dog:4 sun:0")]
    [InlineData("dog%%sun%", "4%0%8%", "dog:4 sun:8")]
    [InlineData("50%&half&", "", "50%:9 half:9")]
    [InlineData("a&b&c", "", "a:9 b:9 c:9")]
    [InlineData("a&b#", "", "a:9")]
    [InlineData("a#b#", "", "")]
    [InlineData(" & ", "", "")]
    public void ReadsDecoysOfAllForms(string inText, string inAudio, string inExpected) =>
        Assert.Equal(inExpected, string.Join(' ', WordGaps.DecoysOf(new QuizFieldModel { textA = inText, audioData = inAudio, textAVocal = 9 }).Select(d => $"{d.word}:{d.audioId}")));

    [Theory]
    [InlineData("0&12@0&7@", 12)]
    [InlineData("0&0@", 0)]
    [InlineData("a5b", 5)]
    [InlineData("123456789012&3@", 3)]
    [InlineData(null, 0)]
    public void TheQuestionsClipIsTheFirstReadableOne(string? inAudio, int inExpected) => Assert.Equal(inExpected, WordGaps.GetAudioID(inAudio));

    /// <summary>When an author opens a text and saves it again, its words and clips stay the same.</summary>
    [Theory]
    [InlineData("The cat&sat@_on the&mat@", "0&12@_0&7@", "The cat&sat@_on the&mat@ 0&12@_0&7@")]
    [InlineData("a&&C#@", "0&5@", "a&C#@ 0&5@")]
    [InlineData(" &b@c&", "0&5@", "b@c& 5@0&")]
    [InlineData("a@ &b@c&", "3@0&5@0&", "a@b@c& 3@5@0&")]
    [InlineData("I#like#R&D", "0#8#0", "I#like#R&D# 0#8#0#", "list")]
    [InlineData("a&b@c&", "5#7@0&", "a&b@c& 5&7@0&")]
    [InlineData("I##like#", "4#0#8#", "I#like# 4#8#", "list")]
    [InlineData("dog%sun%", "4%0%", "dog%sun% 4%0%", "decoys")]
    [InlineData("dog&sun&", "", "dog%sun% 9%9%", "decoys")]
    [InlineData("dog#sun", "", "dog%sun% 9%9%", "decoys")]
    public void WhatAuthorsOpenTheySaveAgain(string inText, string inAudio, string inExpected, string inKind = "text")
    {
        var words = inKind == "decoys" ? WordGaps.ReadDecoys(new() { textA = inText, audioData = inAudio, textAVocal = 9 }) : WordGaps.ReadWords(inText, inAudio, inKind == "list");
        var (text, audio) = WordGaps.Write(words);
        Assert.Equal(inExpected, $"{text} {audio}");
    }

    /// <summary>Pupils hear the clip that the author has chosen for a word, whether or not an empty piece before that word has a clip id.</summary>
    [Theory]
    [InlineData("&b@c&", "0&5@0&", "b:5 c:0")]
    [InlineData("&b@c&", "5@0&", "b:5 c:0")]
    [InlineData("a&&&b@c@", "4&0&5@7@", "a:4 b:5 c:7")]
    [InlineData("a&_&_b@c@", "4@__5&7&", "a:4 b:5 c:7")]
    public void GameAndAuthorsHaveTheSameClips(string inText, string inAudio, string inExpected)
    {
        Assert.Equal(inExpected, string.Join(' ', WordGaps.Read(inText, inAudio).Where(static run => run.Text.Length > 0).Select(static run => $"{run.Text}:{run.AudioId}")));
        Assert.Equal(inExpected, string.Join(' ', WordGaps.ReadWords(inText, inAudio, false).Where(static word => word.Type != WordType.Line).Select(static word => $"{word.TextValue}:{word.AudioId}")));
    }
}

namespace Norvel.Content;

/// <summary>Names of several things, as lists and headings have them: "answers", "categories", "parts of the sentence".</summary>
static class Plural
{
    public static string Count(int inCount, string inThings) => $"{inCount} {(inCount == 1 ? One(inThings) : inThings)}";

    public static string One(string inThings)
    {
        var end = inThings.IndexOf(' ') is >= 0 and var blank ? blank : inThings.Length;
        var (word, rest) = (inThings[..end], inThings[end..]);
        return (word == "children" ? "child" : word.EndsWith("ies") ? word[..^3] + "y" : word.TrimEnd('s')) + rest;
    }
}

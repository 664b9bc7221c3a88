namespace Norvel.Exercises;

static class Alike
{
    /// <summary>
    /// Returns whether the answer in this piece is right. Answers that look alike are interchangeable:
    /// if the question asks for two of them, the first two are right, and a third is wrong.
    /// </summary>
    /// <param name="inAll">All pieces that hold an answer, including this one.</param>
    /// <param name="inGiven">Returns how the answer in a piece looks; null if there is none.</param>
    /// <param name="inWanted">How the right answers look.</param>
    public static bool IsRight<T, TLook>(this T inPiece, IEnumerable<T> inAll, Func<T, TLook> inGiven, IEnumerable<TLook> inWanted) where T : class
    {
        var look = inGiven(inPiece);
        bool IsSame(TLook inOther) => Equals(inOther, look);
        return look != null && inAll.TakeWhile(other => other != inPiece).Select(inGiven).Count(IsSame) < inWanted.Count(IsSame);
    }
}

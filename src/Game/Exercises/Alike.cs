namespace Norvel.Exercises;

static class Alike
{
    /// <summary>Pupils can't tell apart what looks the same. So of equal answers as many are right as the question has.</summary>
    /// <param name="inAll">All that hold an answer, this one among them.</param>
    /// <param name="inGiven">How the answer in one of them looks; null where there is none.</param>
    /// <param name="inWanted">How the right answers look.</param>
    public static bool IsRight<T, TLook>(this T inPiece, IEnumerable<T> inAll, Func<T, TLook> inGiven, IEnumerable<TLook> inWanted) where T : class
    {
        var look = inGiven(inPiece);
        bool IsSame(TLook inOther) => Equals(inOther, look);
        return look != null && inAll.TakeWhile(other => other != inPiece).Select(inGiven).Count(IsSame) < inWanted.Count(IsSame);
    }
}

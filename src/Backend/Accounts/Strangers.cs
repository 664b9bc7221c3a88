namespace Norvel.Backend.Accounts;

/// <summary>
/// The wrong passwords and codes that a common back-end has received from each network address today. All computers of a school may have the same
/// address, so the right password removes the wrong ones before it. Only handlers use this class, and they run one at a time.
/// </summary>
sealed class Strangers(Action<string> log)
{
    const int MostWrong = 100, LogInterval = 20;

    /// <summary>For each address, the accounts and codes that were tried, with the number of wrong tries.</summary>
    readonly Dictionary<string, Dictionary<string, int>> addresses = [];
    /// <summary>The highest number that was logged for each address. The sum falls after right passwords, and would otherwise be logged again.</summary>
    readonly Dictionary<string, int> logged = [];
    DateTime day;

    /// <summary>Refuses the request when its address has sent too many wrong passwords today.</summary>
    public void Demand(Call inCall)
    {
        if (From(inCall).Values.Sum() >= MostWrong)
            throw new Refused(429) { RetryAfter = day.AddDays(1) - inCall.Time };
    }

    /// <summary>Returns the number of wrong tries from the caller's address since the last right one.</summary>
    public int Count(Call inCall, string inTried) => From(inCall).GetValueOrDefault(inTried);

    public int CountAll(string inTried) => addresses.Values.Sum(tries => tries.GetValueOrDefault(inTried));

    public void Note(Call inCall, string inTried, bool inIsRight)
    {
        var tries = From(inCall);
        if (inIsRight)
        {
            tries.Remove(inTried);
            return;
        }
        tries[inTried] = tries.GetValueOrDefault(inTried) + 1;
        var sum = tries.Values.Sum();
        if (sum % LogInterval != 0 || sum <= logged.GetValueOrDefault(inCall.Sender))
            return;
        logged[inCall.Sender] = sum;
        log($"{sum} wrong passwords or codes came from {inCall.Sender} today.");
    }

    Dictionary<string, int> From(Call inCall)
    {
        if (day != inCall.Time.Date)
        {
            addresses.Clear();
            logged.Clear();
        }
        day = inCall.Time.Date;
        if (!addresses.TryGetValue(inCall.Sender, out var tries))
            addresses[inCall.Sender] = tries = [];
        return tries;
    }
}

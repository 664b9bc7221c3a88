namespace Norvel.Backend.Accounts;

/// <summary>
/// What each network address has asked a common back-end about accounts today: every wrong password and every wrong code is a question, and so is each
/// phone number, the first time. All computers of a school may have the same address, so the right password takes back the questions about its account. A
/// device that an account knows has a limit of its own. Text messages are counted in the same way, by another object (<see cref="Site.Messages"/>). Only
/// handlers use this class, and they run one at a time.
/// </summary>
sealed class Strangers(Action<string> log, string counted)
{
    const int MostQuestions = 100, MostOfDevice = 20, Suspicious = 50;

    /// <summary>For each address, the accounts and codes that it has asked about, with the number of questions.</summary>
    readonly Dictionary<string, Dictionary<string, int>> addresses = [];
    /// <summary>
    /// For each device, the questions about accounts that know it: the limit of the address doesn't hold for these, and a pupil can copy the secret number
    /// by which accounts know a school's computer. Other devices aren't counted, because callers can invent as many as they like.
    /// </summary>
    readonly Dictionary<string, Dictionary<string, int>> devices = [];
    /// <summary>The addresses that were logged today. The number of their questions may fall and rise again.</summary>
    readonly HashSet<string> logged = [];
    DateTime day;

    public bool MayAsk(Call inCall) => From(inCall).Values.Sum() < MostQuestions;

    /// <summary>Refuses the request when its address has asked too many questions today.</summary>
    public void Demand(Call inCall)
    {
        if (!MayAsk(inCall))
            throw new Refused(429) { RetryAfter = day.AddDays(1) - inCall.Time };
    }

    /// <summary>Returns the number of questions that the caller's address has asked about this account or code.</summary>
    public int Count(Call inCall, string inAbout) => From(inCall).GetValueOrDefault(inAbout);

    public void Note(Call inCall, string inAbout)
    {
        var questions = From(inCall);
        questions[inAbout] = questions.GetValueOrDefault(inAbout) + 1;
        if (questions.Values.Sum() >= Suspicious && logged.Add(inCall.Sender))
            log($"{Suspicious} {counted} came from {inCall.Sender} today.");
    }

    /// <summary>Takes back a single question about this account or code, once a day.</summary>
    public void TakeOneBack(Call inCall, string inAbout) => From(inCall)["one back " + inAbout] = -1;

    public void TakeBack(Call inCall, string inAbout)
    {
        From(inCall).Remove(inAbout);
        devices.GetValueOrDefault(inCall.Device)?.Remove(inAbout);
    }

    /// <summary>Whether the calling device has asked so many questions that it is a stranger to all accounts until midnight.</summary>
    public bool HasSpent(Call inCall) => day == inCall.Time.Date && devices.GetValueOrDefault(inCall.Device)?.Values.Sum() >= MostOfDevice;

    /// <summary>Counts the phone number of an account that knows the calling device. A repeated number counts once.</summary>
    public void NotePhone(Call inCall, string inAbout) => Of(devices, inCall.Device, inCall)[inAbout] = 1;

    /// <summary>Counts a wrong password for an account that knows the device. It isn't taken back: each right password would allow five more wrong ones.</summary>
    public void NoteWrong(Call inCall)
    {
        var questions = Of(devices, inCall.Device, inCall);
        questions["passwords"] = questions.GetValueOrDefault("passwords") + 1;
    }

    Dictionary<string, int> From(Call inCall) => Of(addresses, inCall.Sender, inCall);

    /// <summary>Returns what an address or a device has asked today.</summary>
    Dictionary<string, int> Of(Dictionary<string, Dictionary<string, int>> inAll, string inAsker, Call inCall)
    {
        if (day != inCall.Time.Date)
        {
            addresses.Clear();
            devices.Clear();
            logged.Clear();
        }
        day = inCall.Time.Date;
        if (!inAll.TryGetValue(inAsker, out var questions))
            inAll[inAsker] = questions = [];
        return questions;
    }
}

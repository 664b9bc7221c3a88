using Norvel.App;
using Norvel.Pet;
using Norvel.Play;
using Norvel.Server;

namespace Norvel.Rewards;

/// <summary>A request with something that lies on the device until the back-end knows it.</summary>
/// <param name="Take">What the answer means. False when nothing can be read from it.</param>
/// <param name="IsSettled">Whether nobody has to wait for it after a refusal.</param>
public sealed record Parcel(RestRequest Request, Predicate<string> Take, Predicate<string>? IsSettled = null);

/// <summary>
/// The one way by which the back-end hears what children have done here: their results, what they have earned, how their pets are and what these
/// wear. It goes up in this order, one request of a child after the other: no older state arrives after a newer one.
/// </summary>
public sealed class Outbox
{
    /// <summary>All that a child has here is sent once.</summary>
    sealed class Round(Func<bool> inIsSamePerson)
    {
        public readonly Func<bool> IsSamePerson = inIsSamePerson;
        /// <summary>Whoever has asked meanwhile gets one more.</summary>
        public readonly List<Action<bool>?> Next = [];
    }

    readonly Dictionary<int, Round> rounds = [];

    /// <param name="inDone">Whether the back-end knows all that the child has earned and eaten.</param>
    public static void Send(int inPupil, Action<bool>? inDone = null)
    {
        var outbox = GameHost.Current.Service<Outbox>();
        // What was sent for somebody who has signed out may find no answer.
        if (outbox.rounds.GetValueOrDefault(inPupil) is { } round && round.IsSamePerson()) round.Next.Add(inDone);
        else outbox.Begin(inPupil, [inDone]);
    }

    void Begin(int inPupil, List<Action<bool>?> inWaiting)
    {
        var (host, round, isKnown) = (GameHost.Current, rounds[inPupil] = new(DataBaseManager.IsSamePerson()), true);
        // Each is made when it is its turn.
        var parcels = ((Func<int, Parcel?>[])[PendingScores.Current.Pack, PendingGains.Current.Pack, PendingPets.Pack, PendingClothes.Pack]).Select(pack => pack(inPupil)).OfType<Parcel>().GetEnumerator();
        Next();

        void Next()
        {
            if (!round.IsSamePerson()) End(false);
            else if (!parcels.MoveNext()) End(isKnown);
            else
            {
                var parcel = parcels.Current;
                parcel.Request.sort = RequestSort.Silent;
                DataBaseManager.LogRequestBody(parcel.Request);
                DataBaseManager.SendRequest(parcel.Request, reply => GoOn(parcel.Take, reply), error =>
                {
                    host.Log.Warning($"What is kept for pupil {inPupil} was not taken: {error}");
                    GoOn(parcel.IsSettled ?? (static _ => false), error);
                }, skipLock: true);
            }
        }

        void GoOn(Predicate<string> inMeaning, string inAnswer)
        {
            var isTaken = false;
            host.Guard(() => isTaken = inMeaning(inAnswer));
            isKnown &= isTaken;
            Next();
        }

        void End(bool inIsKnown)
        {
            if (!inIsKnown) Application.GetSystem<UserProgressTracker>()?.isOwing = true;
            foreach (var done in inWaiting) host.Guard(() => done?.Invoke(inIsKnown));
            if (rounds.GetValueOrDefault(inPupil) != round) return;
            rounds.Remove(inPupil);
            if (round.Next.Count > 0) Begin(inPupil, round.Next);
        }
    }
}

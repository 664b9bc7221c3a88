using Norvel.App;
using Norvel.Pupil.Counters;
using Norvel.Server;

namespace Norvel.Pupil.Unsent;

/// <summary>A request that sends data which are stored on this device until the back-end has them.</summary>
/// <param name="Take">Handles the response. Returns false if the response can't be read.</param>
/// <param name="IsSettled">Gets the error if the request fails. Returns true if <see cref="Outbox.Send"/> counts as successful all the same.</param>
public sealed record Parcel(RestRequest Request, Predicate<string> Take, Predicate<string>? IsSettled = null);

/// <summary>
/// Sends to the back-end what children have done on this device: their results, what they have earned, the state of their pets and what these
/// wear. A child's requests are sent in this order, one after the other, so that no older state arrives after a newer one.
/// </summary>
public sealed class Outbox
{
    /// <summary>One round sends all stored data of a child once.</summary>
    sealed class Round(Func<bool> inIsSamePerson)
    {
        public readonly Func<bool> IsSamePerson = inIsSamePerson;
        /// <summary>The callbacks of callers who have asked during this round. Another round follows for them.</summary>
        public readonly List<Action<bool>?> Next = [];
    }

    readonly Dictionary<int, Round> rounds = [];

    /// <param name="inDone">Called at the end: with true if the back-end has everything that the child has earned and eaten.</param>
    public static void Send(int inPupil, Action<bool>? inDone = null)
    {
        var outbox = GameHost.Current.Service<Outbox>();
        // After a sign-out, an older round ends with its current request and doesn't send the rest. So a new round starts.
        if (outbox.rounds.GetValueOrDefault(inPupil) is { } round && round.IsSamePerson()) round.Next.Add(inDone);
        else outbox.Begin(inPupil, [inDone]);
    }

    void Begin(int inPupil, List<Action<bool>?> inWaiting)
    {
        var (host, round, isKnown) = (GameHost.Current, rounds[inPupil] = new(DataBaseManager.IsSamePerson()), true);
        // Each request is created only when it is its turn, so that it contains the latest state.
        var parcels = ((Func<int, Parcel?>[])[PendingScores.Current.Pack, PendingGains.Current.Pack, PendingPets.Pack, PendingClothes.Pack])
            .Select(pack => pack(inPupil)).OfType<Parcel>().GetEnumerator();
        Next();

        void Next()
        {
            if (!round.IsSamePerson()) End(false);
            else if (!parcels.MoveNext()) End(isKnown);
            else
            {
                var parcel = parcels.Current;
                parcel.Request.sort = RequestSort.Silent;
                DataBaseManager.SendRequest(parcel.Request, reply => GoOn(parcel.Take, reply), error =>
                {
                    host.Log.Warning($"What is kept for pupil {inPupil} was not taken: {error}");
                    GoOn(parcel.IsSettled ?? (static _ => false), error);
                });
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

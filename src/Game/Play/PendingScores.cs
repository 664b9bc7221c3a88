using System.Globalization;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Play;

/// <summary>
/// Results that the back-end has not confirmed yet. They lie on the device from the moment they are earned until a reply says
/// that they arrived, however many scenes or starts of the program that takes.
/// </summary>
public sealed class PendingScores
{
    // Those that have arrived since the program began.
    readonly List<(string key, ScoreModel score)> sent = [];

    static GameHost Host => GameHost.Current;

    public static PendingScores Current => GameHost.Current.Service<PendingScores>();

    /// <summary>In seconds, as results note it.</summary>
    public static long Now => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    /// <param name="inKey">The pupil's own: see <see cref="PlayerPrefKeys.scoreKey"/>.</param>
    public static List<ScoreModel> Read(string inKey) => Host.Settings.ReadList<ScoreModel>(inKey);

    public static void Write(string inKey, IReadOnlyCollection<ScoreModel> inScores)
    {
        if (inKey.Length == 0) return;
        if (inScores.Count == 0) Host.Settings.Delete(inKey);
        else Host.Settings.Set(inKey, Json.WriteList(inScores));
        // Whoever sees that an answer was right may switch off the next moment.
        Host.Settings.Flush();
    }

    /// <summary>To be called before the back-end is asked for a chapter: its answer may be under way while results are earned and go up.</summary>
    /// <returns>Says, once the answer is there, which results it may not know.</returns>
    public Func<List<ScoreModel>> Follow(string inKey)
    {
        var known = sent.Count;
        return () => [.. sent.Skip(known).Where(entry => entry.key == inKey).Select(static entry => entry.score), .. Read(inKey)];
    }

    /// <summary>Results that the back-end did not know when it sent the chapter take their place in it again. A chapter that they complete has been counted.</summary>
    public static void Show(List<ScoreModel> inResults, ChapterModel inChapter)
    {
        foreach (var record in inResults)
        {
            if (inChapter.exercises.Find(e => e.id == record.exerciseId) is not { } exercise) continue;
            var score = exercise.score ??= new ScoreModel { exerciseId = exercise.id };
            var end = LateResult.EndOf(record.endedAt, Now, DataBaseManager.Now);
            var round = LateResult.RoundOf(record.round, end, score.round, [score.roundBegunAt]);
            var isBehind = LateResult.IsBehind(record.round, round);
            // The exam was begun anew on another device, or the exercise is finished there.
            if (round < score.round || (record.canUpdate && (isBehind || !score.canUpdate))) continue;
            (score.score, score.time, score.isDone) = (record.score, isBehind ? score.time : Math.Max(record.time, score.time), record.isDone || score.isDone);
            (score.totalMistakes, score.stars, score.canUpdate) = (record.totalMistakes, Math.Max(record.stars, score.stars), record.canUpdate);
        }
        if (inChapter.IsComplete) inChapter.isDone = true;
    }

    internal Parcel? Pack(int inPupil)
    {
        var key = PlayerPrefKeys.For(inPupil).scoreKey;
        var records = Read(key).ConvertAll(Json.Write);
        if (records.Count == 0) return null;
        var request = DataBaseManager.CreatePostRequest(ApiList.Score(inPupil));
        request.form.AddList("scores", records);
        // It may have to wait for the connection.
        request.makeForm = () =>
        {
            request.form["sentAt"] = Now.ToString(CultureInfo.InvariantCulture);
            return request.form;
        };
        // It goes up again: what else was earned doesn't wait for it.
        return new(request, reply =>
        {
            var (_, envelope) = DataBaseManager.IsNewResponseFormat<object>(reply);
            if (envelope is { isV3: true, status: >= 400 }) return false;
            sent.AddRange(records.Select(record => (key, Json.Read<ScoreModel>(record))));
            // A record that the pupil has improved meanwhile is not what was sent and stays.
            Write(key, Read(key).FindAll(score => !records.Contains(Json.Write(score))));
            return true;
        }, static _ => true);
    }
}

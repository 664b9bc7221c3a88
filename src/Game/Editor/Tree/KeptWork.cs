using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>The program ended before all was saved that was written in a chapter: whoever opens it again has it sent first.</summary>
public sealed class KeptWork : AppSystem
{
    const int MostPlaces = 3;

    /// <summary>A record of the chapter as the back-end has it, and by what authors know its place.</summary>
    sealed record Target(AppModel Record, Form Stored, string Place);

    /// <param name="inChapter">As it was loaded, before any repair.</param>
    /// <param name="inDone">Whether to go on: the chapter has to be loaded again then, and what is still kept sent. Else it stays closed.</param>
    public void Send(ChapterModel inChapter, Action<bool> inDone)
    {
        var kept = KeptChanges.Of(inChapter.id);
        var targets = TargetsOf(inChapter, kept);
        foreach (var change in kept)
            // These values have arrived; only the answer was lost.
            if (targets.TryGetValue(change.path, out var target)) change.values.RemoveAll(value => target.Stored.TryGetValue(value.key, out var stored) && value.IsSame(value.value, stored));
        var rivals = (from change in kept
                      where targets.ContainsKey(change.path)
                      from value in change.RivalsOf(targets[change.path].Stored)
                      where !value.givesWay
                      select (change, value)).ToList();
        // Nobody is asked about the order of questions: the colleague's stays.
        foreach (var (_, value) in rivals) value.givesWay = value.key == "questions";
        rivals.RemoveAll(static rival => rival.value.givesWay);
        var theirs = (from rival in rivals
                      let words = targets[rival.change.path].Record.WordsIn(rival.value.key)
                      where words.Length > 0
                      select (words, own: rival.value.words)).ToList();
        if (rivals.Count == 0) SendAll();
        else Need<EditorPopupsSystem>().YesOrNoInfo($"What you wrote last time was not saved ({PlacesOf(rivals.Select(static rival => rival.change))}), and a colleague has written in the same place since"
            + (theirs.Count > 0 ? $": {Some(theirs.Select(static text => Quotation.Of(text.words, text.own)))}" : "") + ".\nReplace it with yours?", () =>
        {
            LostWords.AddReplaced(theirs.Select(static text => text.words));
            Decide(false);
        }, () => Decide(true));

        // The colleague may have gone on writing while the question stood: with this answer all is compared anew.
        void Decide(bool inGivesWay)
        {
            foreach (var (change, value) in rivals) (value.seen, value.givesWay) = (targets[change.path].Stored[value.key], inGivesWay);
            KeptChanges.Keep(inChapter.id, kept);
            inDone(true);
        }

        void SendAll()
        {
            // What gives way can be copied.
            var given = kept.SelectMany(static change => change.values).Where(static value => value.givesWay).ToList();
            foreach (var change in kept) change.values.RemoveAll(given.Contains);
            kept.RemoveAll(static change => change.values.TrueForAll(static value => value.key == "layoutOf"));
            var (waitsFor, isOvertaken, gone, refused) = (kept.Count, false, new List<KeptChange>(), new List<KeptChange>());
            if (waitsFor == 0) End();
            foreach (var change in kept)
                KeptChanges.Send(change, error =>
                {
                    if (error != null)
                    {
                        Host.Log.Error($"What was kept for {change.path} was not saved: {error}");
                        isOvertaken |= DataBaseManager.IsTaken(error) && targets.ContainsKey(change.path);
                        // What a colleague has moved to another chapter and changed there has no place here, either.
                        (DataBaseManager.IsGone(error) || DataBaseManager.IsOutdated(error) || DataBaseManager.IsTaken(error) ? gone : refused).Add(change);
                    }
                    if (--waitsFor == 0) End();
                });

            void End()
            {
                // A colleague has written there since the chapter was loaded: compared anew, it leads to the question.
                if (isOvertaken) inDone(true);
                else if (refused.Count == 0) GoIn();
                else Need<EditorPopupsSystem>().YesOrNoWarning($"What you wrote last time can’t be saved now ({PlacesOf(refused)}).\nOpen the chapter without it?", GoIn, () => inDone(false));
            }

            void GoIn()
            {
                List<KeptChange> lost = [.. gone, .. refused];
                LostWords.Add(lost.SelectMany(static change => change.values).Concat(given).Select(static value => value.words));
                KeptChanges.Keep(inChapter.id, []);
                var saved = PlacesOf(kept.Except(lost));
                Application.GetEditorModel()!.news = (saved.Length == 0 ? "" : $"What you wrote last time is saved now ({saved}). ")
                    + (given.Exists(static value => value.key == "questions") ? "You moved a question last time, and a colleague has put them into another order since. That one stays. " : "")
                    // Whoever wrote something there reads it with the offer to copy the words.
                    + (gone.Exists(static change => change.values.TrueForAll(static value => value.words.Length == 0)) ? "Something that you changed last time has no place here any more." : "");
                inDone(true);
            }
        }

        string PlacesOf(IEnumerable<KeptChange> inChanges) => Some(inChanges.Select(change =>
            targets.GetValueOrDefault(change.path)?.Place ?? (OwnNameIn(change) is { } name ? Quotation.Of(name) : "moved to another chapter")));
    }

    internal static string Some(IEnumerable<string> inNames, string inBetween = ", ")
    {
        var names = inNames.Distinct().ToList();
        return string.Join(inBetween, names.Take(MostPlaces)) + (names.Count > MostPlaces ? $" and {names.Count - MostPlaces} more" : "");
    }

    /// <summary>Authors know a question, and all in it, by the text that they gave it last.</summary>
    static string? OwnNameIn(KeptChange? inChange) => inChange?.values.Find(static value => value is { key: "mainQuestion", givesWay: false })?.value;

    static Dictionary<string, Target> TargetsOf(ChapterModel inChapter, List<KeptChange> inKept)
    {
        var targets = new Dictionary<string, Target>();
        void Add(AppModel inRecord, string inPlace) => targets[KeptChange.PathOf(inRecord)] = new(inRecord, inRecord.PlainForm(), inPlace);
        Add(inChapter, Quotation.Of(inChapter.title));
        Need<TemplatesSystem>().Number(inChapter.Exercises);
        foreach (var exercise in inChapter.Exercises)
        {
            Add(exercise, NameInList.Of(exercise));
            foreach (var question in exercise.Questions)
            {
                var name = NameInList.Of(exercise, question, OwnNameIn(inKept.Find(change => change.path == KeptChange.PathOf(question))));
                foreach (var record in (IEnumerable<AppModel>)[question, .. question.Fields]) Add(record, name);
            }
        }
        return targets;
    }

    public override void ReleaseReferences() { }
}

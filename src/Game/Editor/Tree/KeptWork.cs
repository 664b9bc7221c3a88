using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>
/// Sends the changes of a chapter that are only stored on this device, because the program ended or the author
/// left the chapter before they were saved. This happens when the author opens the chapter again.
/// </summary>
public sealed class KeptWork : AppSystem
{
    /// <param name="inDone">
    /// Called with true if the chapter can be opened. With false, the changes stay on this device until the next attempt.
    /// </param>
    public void Send(int inChapter, Action<bool> inDone)
    {
        List<KeptChange> parts = [.. KeptChanges.Of(inChapter).SelectMany(static change => change.Apart())], refused = [], left = [];
        var waitsFor = parts.Count;
        if (waitsFor == 0)
        {
            inDone(true);
            return;
        }
        // The chapter opens at the end. Until then, the author must not begin anything else.
        var unlock = Application.Lock();
        foreach (var part in parts)
            KeptChanges.Send(part, error =>
            {
                if (error != null) Host.Log.Error($"What was kept for {part.path} was not saved: {error}");
                // A colleague has changed the same text or deleted its record, or the record was never created.
                if (error != null && DataBaseManager.IsRefusal(error)) refused.Add(part);
                else if (error != null) left.Add(part);
                if (--waitsFor == 0) End();
            });

        void End()
        {
            unlock();
            // The author gets the texts in their original order, although the responses may have arrived in any order.
            LostWords.Add(parts.Where(refused.Contains).SelectMany(static part => part.Words));
            KeptChanges.Store(inChapter, left);
            List<string> words = [.. left.SelectMany(static part => part.Words)];
            if (left.Count == 0) inDone(true);
            else Need<EditorPopupsSystem>().YesOrNoWarning($"What you wrote last time can’t be saved now.\n{Quotation.Of(words)}\nOpen the chapter without it?", () =>
            {
                LostWords.Add(words);
                KeptChanges.Store(inChapter, []);
                inDone(true);
            }, () => inDone(false));
        }
    }

    public override void ReleaseReferences() { }
}

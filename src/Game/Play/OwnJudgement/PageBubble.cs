/*
 * Joins a button to a numbered lantern and passes itself along on a click, so that the listener
 * can read Index.
 */
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.OwnJudgement;

/// <summary>A lantern that opens one of several answers.</summary>
sealed class PageBubble : Component
{
    Lantern lantern = null!;

    public event Action<PageBubble>? OnSelectBubble;

    /// <summary>
    /// Counts from 0 to match the list of answers; Build adds 1 for the lantern, so index 0 carries
    /// number 1.
    /// </summary>
    public int Index { get; private set; }
    public bool IsSelected { set => lantern.State = value ? LanternState.Now : LanternState.ToCome; }

    public static PageBubble Build(Builder inInside, int inIndex)
    {
        var button = inInside.Button("Page" + (inIndex + 1), SKColors.Transparent, 40).Size(88, 96);
        var page = button.Object.Add(new PageBubble { Index = inIndex, lantern = Lantern.Build(button.Inside(), "Lantern", inIndex + 1) });
        button.OnClick += () => page.OnSelectBubble?.Invoke(page);
        return page;
    }
}

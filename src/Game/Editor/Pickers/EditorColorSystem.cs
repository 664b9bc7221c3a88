using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Pickers;

/// <summary>The kinds of buttons and entries in the pickers that have colours of their own.</summary>
public enum EditorColorGroups { IconCategory = 0, IconItem = 1, AudioCategory = 2, AudioItem = 3 }

/// <summary>The background colour of each state, then the usual text colour and that of a chosen entry.</summary>
public readonly record struct EditorGroupColors(SKColor selected, SKColor unselected, SKColor disabled, SKColor foreground, SKColor foregroundContrast);

/// <summary>The colours of the pickers' buttons and entries, by group.</summary>
public sealed class EditorColorSystem : AppSystem
{
    static readonly EditorGroupColors categories = new(Look.Ink, Look.Paper, StaffLook.Used, Look.Ink, Look.Paper);
    static readonly EditorGroupColors items = new(Look.LagoonPale, Look.Paper, StaffLook.Used, Look.Ink, Look.Ink);

    public IReadOnlyDictionary<EditorColorGroups, EditorGroupColors> Map { get; } = new Dictionary<EditorColorGroups, EditorGroupColors>
    {
        [EditorColorGroups.IconCategory] = categories,
        [EditorColorGroups.IconItem] = items,
        [EditorColorGroups.AudioCategory] = categories,
        [EditorColorGroups.AudioItem] = items,
    };

    public override void ReleaseReferences() { }
}

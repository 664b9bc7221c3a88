/*
 * Builds an entry of the question list: its label, three marks for its state and three tools.
 * Marks and tools share the right end, so they rely on ShowMark, which shows the tools only on the
 * chosen entry and at most one mark on the others.
 */
using Norvel.Editor.Fields;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Chapter;

partial class QuestionHolderButton
{
    const float Height = 56, ToolSide = 40;

    static readonly ButtonLook onChosen = new(SKColors.White.WithAlpha(42), SKColors.Transparent, Look.Paper) { OffFace = SKColors.White.WithAlpha(14), OffText = SKColors.White.WithAlpha(90) };

    Box complete = null!, incomplete = null!;
    Image refused = null!;
    CanvasGroup tools = null!;

    internal static QuestionHolderButton Build(Builder inInside)
    {
        var button = inInside.Button(nameof(QuestionHolderButton), default, 12).Edge(Anchor.Top, Height, 42, 8);
        var entry = button.Object.Add<QuestionHolderButton>();
        entry.Button = button;
        var inside = button.Inside();
        entry.LabelText = inside.Text("Label", "", 24, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(14, 0, 40, 0);
        entry.complete = inside.Box("Complete", Look.Leaf, 7).At(Anchor.Right, -18).Size(14, 14).Untouchable();
        entry.incomplete = StatusMark.BuildWarning(inside).At(Anchor.Right, -12);
        entry.refused = inside.Image("Not saved", inInside.Host.Pictures.Glyph("warn", Look.CoralLip)).At(Anchor.Right, -12).Size(26, 26).Untouchable();
        // Three tools with two gaps of 12 and 8 at either end need 160.
        entry.tools = inside.Group("Tools").Edge(Anchor.Right, 3 * ToolSide + 40);
        entry.indexUpButton = Tool(entry.tools.Inside(), "Move up", "up", 2);
        entry.indexDownButton = Tool(entry.tools.Inside(), "Move down", "down", 1);
        entry.editBtn = Tool(entry.tools.Inside(), "Delete question", "trash", 0);
        // Has to follow the tools, because it subscribes to their clicks.
        entry.Initialize();
        return entry;
    }

    /// <summary>
    /// Counts places from the right end: 0, 1 and 2 lie 8, 60 and 112 away from it.
    /// </summary>
    static Button Tool(Builder inInside, string inName, string inGlyph, int inFromEnd) =>
        inInside.StaffTool(inName, inGlyph, onChosen, ToolSide).At(Anchor.Right, -8 - inFromEnd * (ToolSide + 12));
}

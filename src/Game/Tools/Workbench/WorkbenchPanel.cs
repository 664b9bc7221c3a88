/*
 * Builds a page of developer tools: three parts in a row for old phrases, calculations and server
 * replies, and a strip of mood buttons below. Build creates everything once, and the panel keeps
 * no state of its own. Each tool lives in local variables that its button handlers capture. A
 * press copies the entry's text into the tool, runs one of its methods and shows the result in the
 * same part.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Tools.Workbench;

/// <summary>Shows several tools for developers side by side.</summary>
public sealed class WorkbenchPanel : AppPanel
{
    /// <summary>
    /// Three parts with their gaps take 3 * 606 + 4 * 24 = 1914 units across, so a wider part or a
    /// fourth one needs other numbers here.
    /// </summary>
    const float Top = 120, Gap = 24, Width = 606, High = 560, Edge = 24, Row = 84;

    public static WorkbenchPanel Build(Builder inScene)
    {
        var panel = inScene.Box("Ground", StaffLook.Page).Fill().Object.Add<WorkbenchPanel>();
        var inside = panel.Inside();
        inside.Text("Title", "Workbench", 48, 800, Look.Ink, TextAnchor.MiddleLeft).Size(500, 72).At(Anchor.UpperLeft, Gap, -24);
        inside.Text("Way out", "Hold the screen for three seconds to leave", StaffLook.TextSize, 500, Look.InkSoft, TextAnchor.MiddleRight).Size(700, 72).At(Anchor.UpperRight, -200, -24);
        var counter = inside.Add<FrameCountPanel>("Frames").Size(160, 72).At(Anchor.UpperRight, -Gap, -24);
        // The counter writes to this text without a null check, so it must be assigned before the
        // first update that shows a number.
        counter.visualCounter = counter.Inside().Text("Number", "", StaffLook.TextSize, 700, Look.Ink).Fill();
        inside.Add<LifeTimeTester>("Life");
        // Creating this component is enough to switch the token, provided that login is enabled
        // and a token was found. Its ReleaseReferences puts the former one back.
        inside.Add<EditorLoginSubstitute>("Staff");
        BuildWordGaps(inside);
        BuildMath(inside);
        BuildReplies(inside);
        BuildMoods(inside);
        return panel;
    }

    /// <summary>
    /// Returns the inside of a titled part. Places count from 0 at the left: place 1 starts at 24 +
    /// 1 * (606 + 24) = 654.
    /// </summary>
    static Builder Part(Builder inInside, string inTitle, int inPlace)
    {
        var part = inInside.StaffPanel(inTitle).Size(Width, High).At(Anchor.UpperLeft, Gap + inPlace * (Width + Gap), -Top).Inside();
        part.Text("Title", inTitle, 32, 700, Look.Ink, TextAnchor.MiddleLeft).Size(Width - 2 * Edge, 48).At(Anchor.UpperLeft, Edge, -Edge);
        return part;
    }

    /// <summary>
    /// Rows count from 1, since the title takes the space of row 0. Row 1 lies at -24 - 84 + 10 =
    /// -98. Pushes uses the same formula, so entries and buttons line up.
    /// </summary>
    static InputField Entry(Builder inPart, string inName, string inHint, int inRow)
    {
        var entry = inPart.StaffEntry(inName, inHint).At(Anchor.UpperLeft, Edge, -Edge - inRow * Row + 10);
        entry.Width(Width - 2 * Edge);
        return entry.Field;
    }

    /// <summary>
    /// Sets buttons side by side, each starting 12 units after the real width of the one before, so
    /// texts of different lengths don't overlap.
    /// </summary>
    static void Pushes(Builder inPart, int inRow, params (string text, Action act)[] inPushes)
    {
        var left = Edge;
        foreach (var (text, act) in inPushes)
        {
            var push = inPart.StaffPush(text, text).At(Anchor.UpperLeft, left, -Edge - inRow * Row + 10);
            push.OnClick += act;
            left += push.Rect.Width + 12;
        }
    }

    static void BuildWordGaps(Builder inInside)
    {
        var part = Part(inInside, "Words with gaps", 0);
        // With these examples, "The cat@ sat&" becomes "The cat& sat@", and "mat##" becomes
        // "mat&".
        var (original, decoy) = (Entry(part, "Phrase", "An old phrase: The cat@ sat&", 1), Entry(part, "Decoy", "An old decoy: mat##", 2));
        var view = part.Scroll("Steps").Fill(Edge, Edge + 4 * Row, Edge, Edge);
        view.Content.Object.Get<CanvasGroup>()!.Edge(Anchor.Top, 0).Pivot(0.5f, 1);
        var shown = view.Content.Object.Inside().Text("Result", "", 24, 500, Look.Ink, TextAnchor.UpperLeft).Fill();
        // FixString wraps the name of each step in colour tags, which would otherwise appear as
        // plain characters.
        shown.Mode = TextMode.Rich;
        var phrase = new DevController.PhraseSplitConverter { displayText = shown };
        var controller = part.Add<DevController>("Phrases");
        controller.phraseSplit = phrase;
        // The entries are copied first because the converter reads only its own fields. The height
        // is set last, as it depends on the new text; without it, the scroll area would keep the
        // size of the former result.
        void Show(Action inDo)
        {
            (phrase.originalString, phrase.decoyWord) = (original.Value, decoy.Value);
            inDo();
            view.Content.Height = shown.PreferredHeight;
        }
        Pushes(part, 3, ("Fix string", () => Show(phrase.FixString)), ("Fix decoy", () => Show(phrase.FixDecoy)));
    }

    static void BuildMath(Builder inInside)
    {
        var part = Part(inInside, "Calculations", 1);
        var input = Entry(part, "Calculation", "An old calculation: 3 & + & 4 = _ & 7", 1);
        var words = part.Group("Words").Fill(Edge, Edge + 4 * Row + 48, Edge, Edge).Object.Add<CustomGridLayout>();
        (words.spacing, words.layout) = (new(20, 12), LayoutType.RTL);
        var math = new DevController.MathText { holder = words };
        part.Add<DevController>("Mathematics").mathText = math;
        var steps = part.Text("Step", "", 24, 500, Look.InkSoft, TextAnchor.MiddleLeft).Size(Width - 2 * Edge, 48).At(Anchor.UpperLeft, Edge, -Edge - 4 * Row + 10);
        // The result comes as a function so that it is read after the action has run. As a plain
        // string it would be evaluated before and show the former state.
        void Show(Action inDo, Func<string> inResult)
        {
            math.input = input.Value;
            inDo();
            steps.Value = inResult();
        }
        // The buttons must be pressed in order, as each step reads what the one before stored. "3
        // & + & 4 = _ & 7" is split at its three separators into four pieces, which GenerateWords
        // trims to "3", "+", "4 =" and "7". After a change of the entry, start again with the
        // first button.
        Pushes(part, 2, ("Fix splitors", () => Show(math.FixSplitors, () => math.convertedInput)), ("Split words", () => Show(math.SplitWords, () => string.Join(" | ", math.splitOutput))));
        Pushes(part, 3, ("Generate words", () => Show(math.GenerateWords, static () => "")));
    }

    static void BuildReplies(Builder inInside)
    {
        var part = Part(inInside, "Replies", 2);
        // TestConversion looks at the seven characters after the first two, so a reply counts as
        // new only if it begins exactly like this hint, without a space after the brace.
        var reply = Entry(part, "Reply", """{"message":"...","data":{"name":"..."}}""", 1);
        var test = part.Add<DatabaseManagerTest>("Replies");
        var said = part.Text("Said", "", 24, 500, Look.Ink, TextAnchor.UpperLeft).Fill(Edge, Edge + 4 * Row, Edge, Edge);
        // The tools answer only through the log, so this collects the entries written while the
        // action runs. The listener is removed even if the action throws; otherwise it would go on
        // collecting later entries.
        void Listen(Action inDo)
        {
            var lines = new List<string>();
            void Hear(LogEntry inEntry) => lines.Add(inEntry.Text);
            test.testString = reply.Value;
            test.Host.Log.OnEntry += Hear;
            try { test.Host.Guard(inDo); }
            finally { test.Host.Log.OnEntry -= Hear; }
            said.Value = string.Join('\n', lines);
        }
        Pushes(part, 2, ("Test conversion", () => Listen(test.TestConversion)));
        Pushes(part, 3, ("Export old JSON", () => Listen(test.ExportOldJson)), ("Export new JSON", () => Listen(test.ExportNewJson)));
    }

    /// <summary>Adds a button for each of Tumbo's states, for artists who draw him.</summary>
    static void BuildMoods(Builder inInside)
    {
        var part = inInside.StaffPanel("Moods").Edge(Anchor.Bottom, 340, Gap, Gap, Gap).Inside();
        var tumbo = part.Tumbo("Tumbo").Size(286, 300).At(Anchor.Left, Edge, 0);
        var left = 340f;
        foreach (var mood in Enum.GetValues<TumboState>())
        {
            // Each pass of the loop has its own mood variable, so every handler plays the state
            // named on its button.
            var push = part.StaffPush(mood.ToString(), mood.ToString()).At(Anchor.Left, left);
            push.OnClick += () => tumbo.Play(mood);
            left += push.Rect.Width + 12;
        }
    }
}

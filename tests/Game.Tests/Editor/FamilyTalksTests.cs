using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Families;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>Families ask, and teachers answer in the authoring tool.</summary>
public class FamilyTalksTests
{
    const string Parent = "/v3/support/conversation", Child = "/v3/students/1002/support/conversation";

    static void MakeCommon(GameSession inGame)
    {
        inGame.Server.Stop();
        inGame.Server.Start(inIsCommon: true);
    }

    static GameSession AtTree()
    {
        var tool = StaffSignInTests.AtTree();
        MakeCommon(tool);
        return tool;
    }

    static void Ask(GameSession inGame, string inPath, string inText) => inGame.Server.Elsewhere(HttpMethod.Post, inPath, ("message", inText));

    /// <summary>Returns the number on the button "Messages" of the tool, or on "Chat" of the game.</summary>
    static string Waiting(GameSession inGame, string inButton = "Messages") => inGame.Find(inButton)?.Find("Badge") is { Active: true } badge ? badge.Find("Number")!.Get<Text>()!.Value : "";

    static void Open(GameSession inTool, string inMessage)
    {
        inTool.Tap("Messages");
        inTool.WaitFor(() => Bubbles(inTool).Contains(inMessage) && inTool.Host.Keyboard.Focused is InputField, inMessage);
        inTool.Pass(0.5f);
    }

    static void OpenAnother(GameSession inTool, string inMessage)
    {
        inTool.Tap(inTool.Host.Scenes.Active.GetAll<TalkEntry>().First(entry => entry.Object.GetAll<Text>().Any(text => text.Value == inMessage)));
        inTool.WaitFor(() => Bubbles(inTool).Contains(inMessage), inMessage);
    }

    static string Typed(GameSession inTool) => ((InputField)inTool.Host.Keyboard.Focused!).Value;

    static List<string> Bubbles(GameSession inTool) =>
        [.. inTool.Host.Scenes.Active.GetAll<Text>().Where(static text => text.Name == "Text" && text.Object.Parent?.Name == "Bubble" && text.Object.ActiveInTree).Select(static text => text.Value)];

    static void Send(GameSession inTool, string inText)
    {
        inTool.Type(inText);
        inTool.Press(Key.Enter, KeyMods.Control);
    }

    [Fact]
    public void AnAnswerArrivesInTheOpenChatAndOtherwiseAsANumber()
    {
        using var family = new GameSession(inParent: "20000001", inLanguage: "en");
        MakeCommon(family);
        family.LeaveIntro();
        family.WaitForScene(PlayerSceneName.ParentHome);
        family.Tap("Chat");
        family.WaitFor(() => family.Find("Greeting") != null, "the empty chat");
        family.Type("How do I add my daughter?");
        family.Press(Key.Enter);
        family.WaitFor(() => family.Sees("Somebody from our team will read your question"), "the automatic answer");

        using var tool = StaffSignInTests.AtTree(family);
        tool.WaitFor(() => Waiting(tool) == "1", "the question");
        Open(tool, "How do I add my daughter?");
        tool.Picture("families");
        tool.Type("Press “Add a child”.");
        // The teacher hasn't seen this question, so it still waits after the answer.
        Ask(tool, Parent, "And my son?");
        Send(tool, "");
        family.WaitFor(() => family.Sees("Press “Add a child”."), "the answer");
        family.Press(Key.Escape);
        family.WaitFor(() => family.Find("Greeting") == null && Waiting(family, "Chat") == "", "that all is read");
        tool.WaitFor(() => Bubbles(tool)[^1] == "Press “Add a child”." && Waiting(tool) == "1", "both messages");
        Send(tool, "The same.");
        tool.WaitFor(() => Waiting(tool) == "", "that all is answered");
        family.WaitFor(() => Waiting(family, "Chat") == "1", "the number");
    }

    [Fact]
    public void WhatOneTeacherAnswersNoLongerWaitsForTheOther()
    {
        using var tool = AtTree();
        Ask(tool, Child, "What is a lamp?");
        Ask(tool, Parent, "Thank you!");
        using var colleague = StaffSignInTests.AtTree(tool);
        Open(colleague, "What is a lamp?");
        Open(tool, "What is a lamp?");
        Send(tool, "It shines for every right answer.");
        colleague.WaitFor(() => Waiting(colleague) == "1" && Bubbles(colleague).Contains("It shines for every right answer."), "the colleague's answer");
        Assert.True(colleague.Sees("editor  "));
        OpenAnother(colleague, "Thank you!");
        // The colleague hasn't seen this question, so it still waits.
        Ask(tool, Parent, "And what is a lantern?");
        colleague.Tap("Settle");
        tool.WaitFor(() => tool.Sees("And what is a lantern?") && Waiting(tool) == "1", "that only the last question waits");
    }

    /// <summary>The first answer arrives while the teacher writes to another family.</summary>
    [Fact]
    public void WhatATeacherWritesToOneFamilyStaysThere()
    {
        using var tool = AtTree();
        Ask(tool, Child, "What is a lamp?");
        Ask(tool, Parent, "Hello");
        Open(tool, "What is a lamp?");
        tool.Server.Fault("/v3/support/conversations/*", "pass", inDelayMs: 60000, inMethod: "POST");
        Send(tool, "It shines.");
        OpenAnother(tool, "Hello");
        tool.Type("Good morning");
        tool.Server.EndFaults();
        tool.WaitFor(static () => !DataBaseManager.Changes.Any(), "the first answer");
        Assert.Equal("Good morning", Typed(tool));
    }

    /// <summary>The tool asks for new questions once a minute while the conversations are closed.</summary>
    [Fact]
    public void TheNewestQuestionOpensEvenIfTheButtonDoesNotShowItYet()
    {
        using var tool = AtTree();
        Ask(tool, Child, "What is a lamp?");
        Open(tool, "What is a lamp?");
        Send(tool, "It shines for every right answer.");
        tool.WaitFor(() => Bubbles(tool)[^1] == "It shines for every right answer.", "the answer");
        tool.Tap("Close");
        tool.Pass(0.5f);
        Ask(tool, Parent, "Thank you!");
        Open(tool, "Thank you!");
    }

    /// <summary>The child is deleted while the teacher types. The tool notices it by itself, or only when the answer is sent.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheRestOfAnAnswerToADeletedChildReachesNobody(bool inIsNoticed)
    {
        using var tool = AtTree();
        Ask(tool, Child, "How many stars does the red hat cost?");
        Ask(tool, Parent, "Hello");
        Open(tool, "How many stars does the red hat cost?");
        tool.Type("Ten");
        tool.Server.Delete(1002);
        if (inIsNoticed) tool.WaitFor(() => tool.Find("Gone") != null, "that the child is gone");
        Send(tool, " stars");
        tool.WaitFor(() => tool.Find("Gone") != null, "that the child is gone");
        tool.Pass(6);
        Send(tool, "And");
        Assert.NotNull(tool.Find("Gone"));
        tool.Tap(tool.Host.Scenes.Active.GetAll<TalkEntry>().First(static entry => entry.Object.ActiveInTree));
        tool.WaitFor(() => Bubbles(tool).Contains("Hello"), "the parent's question");
        Assert.Equal("", Typed(tool));
        Assert.DoesNotContain(Bubbles(tool), static text => text.Contains("stars", StringComparison.Ordinal));
        Assert.Equal(inIsNoticed ? 0 : 1, tool.Server.Requests().Count(static request => request.StartsWith("POST /v3/support/conversations/", StringComparison.Ordinal)));
    }

    [Fact]
    public void ABegunAnswerStaysAndArrivesOnceWhateverHappensToTheConnection()
    {
        using var tool = AtTree();
        Ask(tool, Child, "How many stars does the red hat cost?");
        Open(tool, "How many stars does the red hat cost?");
        // The window is closed while the answer waits for the connection.
        tool.Server.Stop();
        Send(tool, "Ten");
        tool.Host.Dispose();
        tool.Server.Start(inIsCommon: true);
        tool.Restart();
        tool.WaitForScene("MainEditor");
        tool.Pass(0.5f);
        Open(tool, "How many stars does the red hat cost?");
        // The response gets lost, so the tool sends the answer again.
        tool.Server.Fault("/v3/support/conversations/*", "lose", inMethod: "POST");
        Send(tool, " stars.");
        tool.WaitFor(() => Waiting(tool) == "" && Bubbles(tool).Contains("Ten stars."), "the answer");
        tool.Server.Stop();
        Send(tool, "You have eight.");
        tool.WaitFor(() => tool.Sees("Waiting for the connection"), "a word about it");
        tool.Picture("families-offline");
        tool.Server.Start(inIsCommon: true);
        tool.WaitFor(() => Bubbles(tool).Contains("You have eight."), "the second answer");
        tool.Pass(6);
        Assert.Equal(["Ten stars.", "You have eight."], Bubbles(tool)[^2..]);
        Assert.Equal("", Typed(tool));
        Assert.False(tool.Tells("stars"));
    }

    /// <summary>No other computer reaches the program's own back-end.</summary>
    [Fact]
    public void WithItsOwnBackEndTheToolHasNoMessages()
    {
        using var tool = new GameSession(inSection: AppSection.Editor);
        tool.Host.Service<ProgramSettings>().ServerStart = Task.CompletedTask;
        StaffSignInTests.SignIn(tool, "1234");
        tool.WaitForScene("MainEditor");
        tool.Pass(70);
        Assert.Null(tool.Find("Messages"));
        Assert.DoesNotContain(tool.Server.Requests(), static request => request.Contains("/support/", StringComparison.Ordinal));
    }
}

using Norvel.App;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Ui;

namespace Norvel.Tests;

public class PopUpTests
{
    static UiApp Open(string inLanguage = "en", string inScene = "MainApp", int inHeight = 1080) => new(inLanguage, inScene, static (plan, scene) =>
    {
        scene.Host.Assets.AddScene("PlayerPopUps", static popUps => ScenePlan.Additive(popUps, [PlayerPopUpsView.Build]));
        plan.System<AddressableScenesSystem>();
        plan.System<PlayerPopUpsSystem>();
        scene.Box("Ground", Look.Lagoon).Fill();
    }, inHeight: inHeight);

    static PlayerPopUpsSystem System => Application.GetSystem<PlayerPopUpsSystem>()!;

    static PopupsView View => Application.GetPanel<PlayerPopUpsView>()!;

    [Fact]
    public void ANewPopUpTakesTheOldOnesPlaceAndItsActionNeverRuns()
    {
        using var app = Open();
        var done = new List<string>();
        System.QuickInfo("first", () => done.Add("first"));
        app.Pass(1);
        System.QuickInfo("second", () => done.Add("second"));
        app.Pass(1);
        app.Tap("Ok");
        Assert.Empty(done);
        // A second press while the pop-up closes has no effect.
        app.Tap("Ok");
        app.Pass(1);
        Assert.Equal(["second"], done);
        Assert.False(View.IsOpen);
    }

    [Fact]
    public void AnAnswerCountsAlthoughTheNextMessageArrives()
    {
        using var app = Open();
        var answers = 0;
        System.QuickChoice("question", () => answers++, null);
        app.Pass(1);
        app.Tap("Yes");
        System.QuickInfo("news");
        app.Pass(1);
        Assert.Equal(1, answers);
        Assert.Equal("news", app.Find("Message").Find("Title")!.Get<Text>()!.Value);
        // An answer may open another question. That one waits until the first has closed.
        System.QuickChoice("one", () => System.QuickChoice("two", null, null), null);
        app.Pass(1);
        app.Tap("Yes");
        app.Pass(1);
        Assert.Equal("two", app.Find("Question").Find("Title")!.Get<Text>()!.Value);
        // The safe answer has the focus.
        app.Key(Key.Enter);
        app.Pass(1);
        Assert.False(View.IsOpen);
        var refused = 0;
        System.QuickChoice("three", null, () => refused++);
        app.Pass(1);
        app.Key(Key.Escape);
        app.Key(Key.Escape);
        app.Pass(1);
        Assert.Equal(1, refused);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void EnterPressesTheSafeButton(bool inIsTappedBeside)
    {
        using var app = Open();
        foreach (var say in (Action[])[static () => System.QuickInfo("news"), static () => System.QuickError("again"), static () => System.Details("one", "two", null), static () => System.QuickChoice("sure?", static () => Assert.Fail("Yes"), null)])
        {
            say();
            app.Pass(1);
            if (inIsTappedBeside) app.Tap(View.Object);
            app.Key(Key.Enter);
            app.Pass(1);
            Assert.False(View.IsOpen);
        }
    }

    /// <summary>Enter answers "No" although "Yes" is highlighted. Only users who work with the keyboard see the focus on "No".</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheAnswerOfTheEnterKeyIsShownToKeyboardUsers(bool inByKeys)
    {
        using var app = Open();
        var buy = app.Host.Build(app.Find("Ground"), static inside => inside.Push("Buy", "Buy", Look.White));
        buy.OnClick += static () => System.QuickChoice("buy it?", static () => Assert.Fail("Yes"), null, null, null, inYesIsNextStep: true);
        if (inByKeys)
        {
            app.Key(Key.Tab);
            app.Key(Key.Enter);
        }
        else app.Tap("Buy");
        app.Pass(1);
        Assert.Equal(inByKeys, app.Find("No").Get<Button>()!.State.HasFlag(ControlState.Focused));
        app.Key(Key.Enter);
        app.Pass(1);
        Assert.False(View.IsOpen);
    }

    /// <summary>
    /// The pop-up appears while the user is typing. The keys still go into the text, and only a deliberate press answers the pop-up.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TypingDoesNotAnswerAPopUp(bool inHasLines)
    {
        using var app = Open();
        var field = app.Host.Build(app.Find("Ground"), inside => inHasLines ? inside.TextArea("Letter", "", new TextStyle(40, 500)) : inside.Entry("Letter", "").Field).Size(900, 300);
        var lost = app.Host.Build(null, InternetLostPanel.Build);
        lost.Initialize(null, null);
        bool IsAsked() => View.IsOpen || lost.IsOpen;
        foreach (var say in (Action[])[static () => System.QuickInfo("news"), static () => System.Details("one", "two", null), static () => System.QuickChoice("sure?", null, null), lost.OpenPopup])
        {
            field.Value = "";
            app.Tap(field.Object);
            say();
            app.Pass(1);
            app.Type("Dear");
            app.Key(Key.Space);
            app.Type(" Tumbo,");
            for (var i = 0; i < 2; i++) app.Key(Key.Enter);
            app.Pass(1);
            app.Key(Key.Enter);
            Assert.Equal((inHasLines ? "Dear Tumbo,\n\n\n" : "Dear Tumbo,", true), (field.Value, IsAsked()));
            app.Key(Key.Tab);
            app.Key(Key.Enter);
            app.Pass(1);
            Assert.False(IsAsked());
        }
    }

    /// <summary>During play, a message is in the chapter's language. "No" is on the side on which its lines end.</summary>
    [Theory]
    [InlineData("ar", "Quitter l’exercice ?", false)]
    [InlineData("en", "هَلْ تُغادِرُ التَّمْرينَ؟", true)]
    public void TheButtonsOfAMessageStandInTheOrderOfItsLanguage(string inProgram, string inMessage, bool inIsFromRight)
    {
        using var app = Open(inProgram);
        System.QuickChoice(inMessage, null, null);
        app.Pass(1);
        Assert.Equal(inIsFromRight, app.Find("No").Rect.Position.X < app.Find("Yes").Rect.Position.X);
    }

    [Fact]
    public void TheTimeOfAnEarlierToastDoesNotEndALaterOne()
    {
        using var app = Open();
        System.Toast("first");
        // The first toast is still appearing. Its timer would start after that, and must not close the second one.
        app.Pass(0.1f);
        System.Toast("second");
        app.Pass(2.4f);
        Assert.Equal("second", app.Find("Toast").Find("Message")!.Get<Text>()!.Value);
        app.Pass(1);
        Assert.False(View.IsOpen);
        // Children get a second for each word.
        System.Toast("one two three four five");
        app.Pass(5);
        Assert.True(View.IsOpen);
    }

    [Fact]
    public void APopUpThatFailsLeavesTheScreenFreeForTheNext()
    {
        using var app = Open();
        System.Toast("");
        app.Pass(4);
        var question = View.popups.Find(row => row.type == PopupList.YesOrNoPopup)!;
        View.popups[View.popups.IndexOf(question)] = question with { popup = View.popups[0].popup };
        System.QuickChoice("wrong box", null, null);
        app.Pass(2);
        Assert.False(View.IsOpen);
        System.QuickInfo("still here");
        app.Pass(1);
        Assert.Equal("still here", app.Find("Message").Find("Title")!.Get<Text>()!.Value);
    }

    /// <summary>The buttons of the message stay on the screen, and its last words can be reached.</summary>
    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void AMessageThatIsTooLongForTheScreenScrolls(string inLanguage)
    {
        using var app = Open(inLanguage);
        var text = T("SignInWrongTitle") + "\n" + string.Join('\n', Enumerable.Repeat(T("ServerBusyText"), 30));
        foreach (var (name, say) in (ValueTuple<string, Action>[])
            [("Message", () => System.QuickInfo(text)), ("Question", () => System.QuickChoice(text, null, null)), ("Details", () => System.Details(T("SignInWrongTitle"), text, app.Host.Pictures.Get("trophy")))])
        {
            say();
            app.Pass(1);
            var (card, words) = (app.Find(name), app.Find(name).Find("Text")!);
            app.Picture($"popup-too-long-{inLanguage}-{name}");
            Assert.InRange(card.Rect.Height, 600, 1080);
            Assert.All(card.GetAll<Button>(), button => Assert.True(button.Object.IsWithin(app.Host.Display.Hit(button.Rect.ToWorld(button.Rect.Center))!.Object)));
            var middle = card.Rect.ToWorld(card.Rect.Center) * app.Host.Display.PixelsPerUnit;
            app.Host.Post(new InputEvent(InputKind.Wheel) { X = middle.X, Y = middle.Y, WheelY = -100 });
            app.Pass(0.1f);
            var window = words.GetUpwards<ScrollView>()!.Rect;
            Assert.Equal(window.ToWorld(window.Min).Y, words.Rect.ToWorld(words.Rect.Min).Y, 1f);
            System.QuickInfo("short");
            app.Pass(1);
            Assert.InRange(app.Find("Message").Rect.Height, 100, 500);
        }

        static string T(string inId) => UiTexts.Get(inId);
    }

    /// <summary>Staff must see the question itself without scrolling, to know what "Yes" and "No" mean.</summary>
    [Theory]
    [InlineData(EditorPopUpText.RemoveQuestion)]
    [InlineData("Copy them, to paste them elsewhere? Otherwise they are lost.")]
    public void StaffSeeEveryQuestionWithoutScrolling(string inQuestion)
    {
        using var app = Staff();
        foreach (var lines in (int[])[1, 40])
        {
            Application.GetSystem<EditorPopupsSystem>()!.YesOrNoWarning(string.Concat(Enumerable.Repeat("A colleague has written in the same place meanwhile.\n", lines)) + inQuestion, null, null);
            app.Pass(1);
            app.Picture($"staff-asked-{lines}-{inQuestion.Length}");
            var card = app.Find("Question");
            var asked = card.GetAll<Text>().Single(text => text.Value == inQuestion);
            var (low, high) = (asked.Rect.ToWorld(asked.Rect.Min).Y, asked.Rect.ToWorld(asked.Rect.Max).Y);
            var words = card.GetAll<ScrollView>().Single().Rect;
            Assert.InRange(asked.PreferredHeight, 1, high - low + 1);
            Assert.True(high <= words.ToWorld(words.Min).Y, "it lies below the words");
            Assert.All(card.GetAll<Button>(), button => Assert.True(button.Rect.ToWorld(button.Rect.Max).Y < low));
            app.Tap("No");
            app.Pass(1);
        }
    }

    [Fact]
    public void AMessageToStaffWaitsUntilTheLastOneHasClosed()
    {
        using var app = Staff();
        var system = Application.GetSystem<EditorPopupsSystem>()!;
        var removed = 0;
        system.YesOrNoWarning(EditorPopUpText.RemoveWord, () => { removed++; system.QuickInfo("done"); }, null);
        // This message is dropped, because the question is still appearing.
        system.QuickError("dropped");
        app.Pass(1);
        app.Tap("Yes");
        app.Pass(1);
        Assert.Equal(1, removed);
        Assert.Equal("done", app.Find("Message").Find("Title")!.Get<Text>()!.Value);
    }

    [Fact]
    public void InTheAuthoringToolEveryQuestionIsAnsweredOnceWhateverElseIsSaid()
    {
        using var app = Staff();
        var system = Application.GetSystem<EditorPopupsSystem>()!;
        var view = Application.GetPanel<EditorPopupsView>()!;
        // The second toast comes while the first one is open. Later messages must appear all the same.
        system.Toast("one");
        app.Pass(1);
        system.Toast("two");
        app.Pass(10);
        var seed = ChanceAttribute.Seed;
        var chance = new Random(seed);
        var (asked, answered) = (0, new List<int>());
        for (var i = 0; i < 400; i++)
        {
            var text = $"message {chance.Next(4)}";
            switch (chance.Next(6))
            {
                case 0: system.Toast(text); break;
                case 1: system.QuickInfo(text); break;
                case 2: system.QuickError(text); break;
                case 3: Ask(asked++, false); break;
                case 4: Ask(asked++, true); break;
                case 5: Press(); break;
            }
            if (chance.Next(3) > 0) app.Pass(chance.NextSingle() * (chance.Next(8) == 0 ? 4 : 0.5f));
        }
        for (var left = asked + 10; view.IsOpen && left > 0; left--)
        {
            app.Pass(3);
            Press();
            app.Pass(1);
        }
        Assert.True(!view.IsOpen && answered.Order().SequenceEqual(Enumerable.Range(0, asked)),
            $"Seed {seed}: of {asked} questions these were not answered once: {string.Join(", ", Enumerable.Range(0, asked).Where(number => answered.Count(n => n == number) != 1))}");

        // An answer may open another question.
        void Ask(int inNumber, bool inAsksOn) => system.YesOrNoWarning($"question {inNumber}", () =>
        {
            answered.Add(inNumber);
            if (inAsksOn) Ask(asked++, false);
        }, () => answered.Add(inNumber));

        void Press()
        {
            if (view.popups.Find(static row => row.popup.IsOpen)?.popup is not { } popup) return;
            if (popup is YesOrNoPopup question) app.Tap((chance.Next(2) == 0 ? question.yesBtn : question.noBtn).Object);
            else if (popup is QuickPopup message) app.Tap(message.btn.Object);
        }
    }

    static UiApp Staff() => new("en", "MainEditor", static (plan, scene) =>
    {
        plan.System<EditorPopupsSystem>();
        plan.Panel(EditorPopupsView.Build);
        scene.Box("Ground", Look.Paper).Fill();
    });

    /// <summary>Opens every pop-up, for pictures that can be compared with the designs.</summary>
    [Theory]
    [InlineData("fr", "MainApp", 1080)]
    [InlineData("ar", "MainApp", 1080)]
    [InlineData("ar", "MainApp", 1440)]
    [InlineData("fr", "ParentHome", 1080)]
    [InlineData("ar", "ParentHome", 1080)]
    public void PopUpsAreDrawn(string inLanguage, string inScene, int inHeight)
    {
        using var app = Open(inLanguage, inScene, inHeight);
        var name = $"popup-{inScene}-{inLanguage}-{inHeight}-";
        string T(string inId) => UiTexts.Get(inId);
        System.QuickChoice(T("PlayLeaveQuestion"), null, null, T("PlayLeaveYes"), T("PlayLeaveNo"));
        app.Pass(1);
        app.Picture(name + "question");
        System.QuickChoice(T("SignInWrongTitle") + "\n" + T("SignInWrongText"), null, null, T("SignInNewPassword"), T("ButtonTryAgain"));
        app.Pass(1);
        app.Picture(name + "question2");
        System.QuickError(T("ServerBusyTitle") + "\n" + T("ServerBusyText"));
        app.Pass(1);
        app.Picture(name + "error");
        System.QuickInfo(T("LanguageDownloadFailed") + " " + T("ConnectionLostTextAdult") + " " + T("ServerBusyText"));
        app.Pass(1);
        app.Picture(name + "long");
        System.Details("1", T("AppSlogan"), app.Host.Pictures.Get("trophy"));
        app.Pass(1);
        app.Picture(name + "details");
        System.Toast(T("SavedToast"));
        app.Pass(1);
        app.Picture(name + "toast");
        var lost = app.Host.Build(null, InternetLostPanel.Build);
        lost.Initialize(null, null);
        lost.OpenPopup();
        app.Pass(1);
        app.Picture(name + "lost");
        lost.ClosePopup();
        var download = app.Host.Build(null, DownloadLanguagesPopUp.Build);
        download.Initialize(app.Find("Application").Get<Application>()!);
        download.OpenPopUp(null, "Français");
        app.Pass(1);
        download.UpdateProgression(0.64f);
        app.Pass(1.1f);
        app.Picture(name + "download");
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void PopUpsForStaffAreDrawn(bool inArabic)
    {
        using var app = Staff();
        var system = Application.GetSystem<EditorPopupsSystem>()!;
        system.YesOrNoWarning(inArabic ? EditorPopUpText.RemoveQuestion : "This template is still being tested. Use it anyway?", null, null);
        app.Pass(1);
        Assert.True(IsSaid(PopupList.YesOrNoPopup));
        app.Picture("staff-question-" + inArabic);
        // The next message can appear once this question is answered.
        app.Tap("No");
        app.Pass(1);
        system.QuickError(inArabic ? EditorPopUpText.MaxField : EditorPopUpText.DatabaseError("no such chapter"));
        app.Pass(1);
        Assert.True(IsSaid(PopupList.QuickPopup));
        app.Picture("staff-message-" + inArabic);
        app.Tap("Ok");
        app.Pass(1);
        system.Toast(EditorPopUpText.TemplateUnderConstruction);
        app.Pass(1);
        Assert.True(IsSaid(PopupList.Toast));
        app.Picture("staff-toast-" + inArabic);
        Assert.Empty(app.Problems);

        static bool IsSaid(PopupList inKind) => Application.GetPanel<EditorPopupsView>()!.popups.Exists(row => row.type == inKind && row.popup.IsOpen);
    }
}

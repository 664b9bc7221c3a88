using System.Numerics;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;

namespace Norvel.Tests;

public sealed class SettingsTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("lumora-settings-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void AnAuthorLaysAQuestionOutAndSavesIt()
    {
        using var server = GameServer.InFolder(folder);
        using var app = new ExerciseApp(inEditor: true);
        ExerciseApp.SignInAsAuthor(server);

        var question = app.Course.First(static q => q.templateId == 1);
        var option = app.Open(question)!.Object.GetAll<SelectablePhraseBlock>().First();
        var panel = app.Layout!;
        app.Tap(panel.settingsButton);
        var slider = panel.Object.GetAll<Slider>().Single(static s => s.Object.Parent!.Name == "SettingFontSize");
        app.Drag(slider.Handle!.Object.Get<Box>()!, slider.Rect.ToWorld(slider.Rect.Min + new Vector2(0.6f, 0.5f) * slider.Rect.Size));
        Assert.Equal(60, option.mlText.GetFontSize(), 1f);

        Assert.Equal("Not saved yet", panel.saveMessage.Value);
        Save("Saved");
        Assert.Contains(server.Requests(), r => r.StartsWith($"PUT /v2/questions/{question.id}", StringComparison.Ordinal) && r.Contains("additionalData", StringComparison.Ordinal));
        server.Fault("/v2/questions/*", inStatus: 500);
        Save("Not saved");

        // When the question is opened again, it shows what was stored.
        option = app.Open(question)!.Object.GetAll<SelectablePhraseBlock>().First();
        Assert.Equal(60, option.mlText.GetFontSize(), 1f);

        void Save(string inMessage)
        {
            app.Tap(panel.saveButton);
            app.WaitFor(() => panel.saveMessage.Value != "Saving");
            Assert.Equal(inMessage, panel.saveMessage.Value);
        }
    }

    /// <summary>A box beside the picture shows which cards a place contains.</summary>
    [Theory]
    [InlineData(600, 300)]
    [InlineData(-600, -300)]
    public void TheAnswersOfAPlaceStayBetweenPictureAndEdge(int inAside, int inUp)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Fixed(app.Course.First(static question => question.templateId == 54));
        app.ShowPictures(question);
        foreach (var place in question.Fields.Where(static field => field.isParent)) place.additionalData = $$"""{"width":150,"height":150,"posX":{{inAside}},"posY":{{inUp}}}""";
        var template = (Templates.DragMultipleImageTemplate)app.Open(question)!;
        app.Picture($"answers-{inAside}");
        var picture = template.stage.Object.GetAll<Image>().First();
        foreach (var box in template.Object.GetAll<DragAnswerBlocksHolder>())
            foreach (var corner in new[] { box.Rect.Min, box.Rect.Max }.Select(box.Rect.ToWorld))
                Assert.True(template.Area.Rect.Contains(corner) && !picture.Rect.Contains(corner) && !template.optionScroller.Rect.Contains(corner), $"{corner}");
    }

    [Fact]
    public void ATooLargeNumberInTheSettingsIsIgnored()
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(1, 10, "textCheckBox|A|right", "textCheckBox|B");
        question.additionalData = """{"height":100,"fontSize":4e38}""";
        Assert.Equal(50, app.Open(question)!.Object.GetAll<SelectablePhraseBlock>().First().mlText.GetFontSize());
        Assert.Contains("a number is too large", Assert.Single(app.Problems), StringComparison.Ordinal);
    }

    /// <summary>The next question uses the same pieces again.</summary>
    [Theory]
    [InlineData(114, """{"spacing":3,"verticalSpacing":3}""", 1)]
    [InlineData(6, """{"textSpacing":3}""", 147)]
    public void TheNextQuestionHasItsOwnLineSpacing(int inTemplate, string inSettings, int inNext)
    {
        using var app = new ExerciseApp();
        var first = app.Course.First(question => question.templateId == inTemplate);
        first.additionalData = inSettings;
        app.Open(first);
        var next = app.Course.First(question => question.templateId == inNext);
        next.additionalData = "";
        Assert.All(app.Open(next)!.Object.GetAll<MultiStyleText>(inInactive: true), static text => Assert.Equal(1, text.Renderer.LineSpacing));
    }

    /// <summary>The sliders allow more than some questions have room for. The pieces must stay where pupils can reach them.</summary>
    [Theory]
    [InlineData(6)]
    [InlineData(7)]
    [InlineData(31)]
    [InlineData(54)]
    [InlineData(60)]
    [InlineData(100)]
    [InlineData(135)]
    [InlineData(147)]
    public void WhateverAuthorsSetThePiecesStayOnTheCard(int inTemplate)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Fixed(app.Course.First(question => question.templateId == inTemplate));
        app.ShowPictures(question);
        var template = app.Open(question)!;
        var (area, rows) = (template.Area.Rect, template.Layout!.Rows);
        foreach (var row in rows)
            foreach (var value in new[] { row.Min, row.Max, row.Default })
            {
                row.Set(value);
                Check($"{row.TextId} {value}");
            }
        foreach (var row in rows) row.Set(row.Max);
        Check("all");

        void Check(string inSetting)
        {
            app.Pass(0.5f);
            foreach (var piece in template.Object.GetAll<BlockBase>().Where(static piece => piece is CarriedBlock or PlaceBlock or DraggableImage or HeadedBlock or JoinableBlock or PhraseBlock && !SlotFinder.IsHidden(piece.Rect)))
                foreach (var corner in new[] { piece.Rect.Min, piece.Rect.Max })
                {
                    var place = area.ToLocal(piece.Rect.ToWorld(corner));
                    var outside = Vector2.Max(area.Min - place, place - area.Max);
                    Assert.True(MathF.Max(outside.X, outside.Y) < 12, $"{inSetting}: {piece.GetType().Name} lies {outside} beside the card");
                }
        }
    }
}

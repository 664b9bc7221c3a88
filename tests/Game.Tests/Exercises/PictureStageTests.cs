using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Stage;

namespace Norvel.Tests;

/// <summary>Exercises in which pupils find parts of a picture or put something on it.</summary>
public sealed class PictureStageTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("lumora-stage-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    static QuestionModel FromCourse(ExerciseApp inApp, int inTemplate)
    {
        var question = ExerciseApp.Fixed(inApp.Course.First(q => q.templateId == inTemplate && q.languageId == 10));
        inApp.ShowPictures(question);
        return question;
    }

    // Returns the zones in the order of their fields.
    static SelectableDragZone[] ZonesOf(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<SelectableDragZone>().OrderBy(static zone => zone.BlockId)];

    [Theory]
    [InlineData(1920, 1080)]
    [InlineData(1024, 768)]
    public void FoundPartsAreJudgedAndATapBesideThemIsWrong(int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var question = FromCourse(app, 144);
        foreach (var name in new[] { "zones", "zones-again" })
        {
            var template = app.Open(question)!;
            var zones = ZonesOf(template);
            var stage = template.Object.GetAll<PictureStage>().Single();
            Play(false, zones[0], zones[2]);
            app.Picture($"{name}-{inWidth}-wrong");
            template.RestartTemplate();
            app.Tap(stage.ToScreen(new(0, 220)));
            Assert.False(template.IsFinished());
            Play(false, zones[0], zones[1]);
            app.Picture($"{name}-{inWidth}-missed");
            template.ShowCorrectAnswer();
            app.Pass(0.5f);
            app.Picture($"{name}-{inWidth}-answer");
            template.RestartTemplate();
            // A pupil who moves through the places with the keyboard sees them.
            app.Host.Keyboard.Focus(zones[0].Get<Button>(), true);
            app.Picture($"{name}-{inWidth}-keys");
            app.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.Enter });
            app.Pass(0.1f);
            Play(true, zones[1]);

            void Play(bool inIsRight, params SelectableDragZone[] inZones)
            {
                foreach (var zone in inZones) app.Tap(zone);
                Assert.True(template.IsFinished());
                Assert.Equal(inIsRight, template.GetResult());
                template.HighlightAnswers(true);
                app.Pass(0.5f);
            }
        }
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(144)]
    [InlineData(54)]
    [InlineData(57)]
    public void PartsWithoutAPositionStandSideBySide(int inTemplate)
    {
        using var app = new ExerciseApp();
        var question = FromCourse(app, inTemplate);
        // The first part keeps the position that its author has chosen.
        var fields = question.Fields.FindAll(static field => !field.isChild && field.QFType is not (QuizFieldsType.Image or QuizFieldsType.ToggleImage or QuizFieldsType.Toggle));
        var placed = fields[0].Position;
        foreach (var field in fields.Skip(1)) (field.xPos, field.yPos, field.additionalData) = (0, 0, "");
        var template = app.Open(question)!;
        app.Picture($"unplaced-{inTemplate}");
        var places = template.Object.GetAll<StagePlace>().ToList();
        Assert.Equal(fields.Count, places.Count);
        Assert.Equal(1, places.RemoveAll(place => place.Center == placed));
        foreach (var (i, place) in places.Index())
            Assert.DoesNotContain(places.Skip(i + 1), other => Vector2.Abs(place.Center - other.Center) is var apart && apart.X < (place.Size.X + other.Size.X) / 2 && apart.Y < (place.Size.Y + other.Size.Y) / 2);
    }

    [Fact]
    public void FieldsWithoutAPositionStandBelowTheirPicture()
    {
        using var app = new ExerciseApp();
        var question = FromCourse(app, 153);
        foreach (var field in question.Fields) (field.xPos, field.yPos, field.additionalData) = (0, 0, "");
        var template = app.Open(question)!;
        app.Picture("unplaced-153");
        var pictures = template.Object.GetAll<DraggableImageBlock>().ToDictionary(static picture => picture.Model!.id, static picture => picture.Rect.Position);
        var fields = template.Object.GetAll<InputFieldBlock>().ToList();
        Assert.Equal(fields.Count, fields.Select(static field => field.Rect.Position).Distinct().Count());
        foreach (var field in fields)
        {
            var picture = pictures[field.Model!.parentId];
            Assert.Equal(picture.X, field.Rect.Position.X, 2f);
            Assert.True(field.Rect.Position.Y < picture.Y);
        }
    }

    [Fact]
    public void APictureIsExplored()
    {
        using var app = new ExerciseApp();
        var template = app.Open(FromCourse(app, 4))!;
        var zones = ZonesOf(template);
        app.Tap(zones[0]);
        app.Tap(zones[2]);
        Assert.Equal([false, false, true, false], zones.Select(static zone => zone.IsSelected));
        app.Picture("explored");
        app.Pass(5);
        Assert.False(zones[2].IsSelected);
        Assert.True(template.IsFinished() && template.GetResult());
    }

    [Theory]
    [InlineData(10, 1920, 1080)]
    [InlineData(1, 1024, 768)]
    public void LabelsFindTheirPlaces(int inLanguage, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var question = FromCourse(app, 135);
        for (var round = 0; round < 2; round++)
        {
            var template = app.Open(question, inLanguage)!;
            var labels = template.Object.GetAll<DraggableBlock>().OrderBy(static label => label.ParentID).ToArray();
            var slots = question.Fields.Skip(1).Select(field => template.Object.GetAll<FixedBlock>().Single(slot => slot.CorrectSentence == field.textA)).ToArray();
            app.Drag(labels[0], ExerciseApp.Middle(slots[1]));
            app.Hold(labels[1], ExerciseApp.Middle(slots[0]) + new Vector2(20, -20));
            app.Picture($"labels-{inLanguage}-held");
            app.Drop();
            Assert.False(template.IsFinished());
            app.Drag(labels[2], ExerciseApp.Middle(slots[2]));
            Assert.True(template.IsFinished());
            Assert.False(template.GetResult());
            template.HighlightAnswers(true);
            app.Picture($"labels-{inLanguage}-wrong");
            template.ShowCorrectAnswer();
            app.Pass(0.5f);
            app.Picture($"labels-{inLanguage}-answer");
            Assert.True(template.GetResult());
            template.RestartTemplate();
            app.Pass(0.5f);
            for (var i = 0; i < 3; i++) app.Drag(labels[i], ExerciseApp.Middle(slots[i]));
            Assert.True(template.IsFinished() && template.GetResult());
        }
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(10, 1920, 1080)]
    [InlineData(1, 1024, 768)]
    public void PicturesGoWhereTheyBelong(int inLanguage, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var question = FromCourse(app, 54);
        for (var round = 0; round < 2; round++)
        {
            var template = app.Open(question, inLanguage)!;
            var cards = question.Fields.Where(static field => field.isChild).Select(field => template.Object.GetAll<DraggableOption>().Single(option => option.Model == field).Card).ToArray();
            var slots = template.Object.GetAll<SlotDropBlock>().OrderBy(static slot => slot.Model!.id).ToArray();
            app.Drag(cards[0], ExerciseApp.Middle(slots[1]));
            app.Drag(cards[1], ExerciseApp.Middle(slots[0]));
            app.Hold(cards[3], ExerciseApp.Middle(slots[1]) + new Vector2(20, -30));
            app.Picture($"pictures-{inLanguage}-held");
            app.Drop();
            Assert.True(template.IsFinished());
            Assert.False(template.GetResult());
            template.HighlightAnswers(true);
            app.Picture($"pictures-{inLanguage}-wrong");
            template.ShowCorrectAnswer();
            app.Pass(0.5f);
            app.Picture($"pictures-{inLanguage}-answer");
            Assert.True(template.GetResult());
            template.RestartTemplate();
            app.Pass(0.5f);
            // Dropped beside all places, a card returns to the row. A tap on a placed card does the same.
            app.Drag(cards[3], ExerciseApp.Middle(template.Area) + new Vector2(360, 80));
            app.Drag(cards[0], ExerciseApp.Middle(slots[1]));
            app.Tap(cards[0]);
            app.Pass(0.5f);
            app.Drag(cards[0], ExerciseApp.Middle(slots[0]));
            // A card that is dropped on the box beside a place goes into that place.
            app.Drag(cards[1], ExerciseApp.Middle(slots[0].Holder));
            Assert.Equal(slots[0], template.Object.GetAll<DraggableOption>().Single(option => option.Card == cards[1]).Slot);
            Assert.Equal((false, "PlayNotFinished"), (template.IsFinished(), template.UnfinishedTextId));
            // With the keyboard, each Enter moves the card to the next place.
            app.Host.Keyboard.Focus(cards[2].Drag, true);
            foreach (var isFinished in new[] { false, true })
            {
                app.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.Enter });
                app.Pass(1);
                Assert.Equal(isFinished, template.IsFinished());
            }
            Assert.True(template.GetResult());
        }
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void AuthorsRaiseTheRowOfPictures()
    {
        using var app = new ExerciseApp();
        var question = FromCourse(app, 54);
        var heights = new List<float>();
        foreach (var padding in new[] { 0, 100, 160 })
        {
            question.additionalData = $$"""{"imageHeight":500,"width":150,"padding":{{padding}}}""";
            var template = (Templates.DragMultipleImageTemplate)app.Open(question)!;
            var (row, stage) = (template.optionScroller.Rect, template.stage.Rect);
            heights.Add(row.ToWorld(row.Min).Y - template.Area.Rect.ToWorld(template.Area.Rect.Min).Y);
            Assert.True(stage.ToWorld(stage.Min).Y > row.ToWorld(row.Max).Y);
            app.Picture($"row-{padding}");
        }
        Assert.Equal([0, 0, 60], heights.Select(static height => MathF.Round(height)));
    }

    [Fact]
    public void LargePicturesLeaveRoomForTheAnswer()
    {
        using var app = new ExerciseApp();
        var question = FromCourse(app, 54);
        foreach (var id in new[] { 901, 902 }) question.Fields.Add(new QuizFieldModel(question.id, 54, 0) { id = id, isParent = true, textA = "More", xPos = id - 700 });
        question.additionalData = "{\"imageHeight\":800,\"width\":250,\"padding\":200}";
        var template = app.Open(question)!;
        var (card, slot) = (template.Object.GetAll<DraggableOption>().First().Card, template.Object.GetAll<SlotDropBlock>().Last());
        app.Drag(card, ExerciseApp.Middle(slot.Holder));
        var room = slot.Holder.Room.Rect;
        Assert.All([card.Rect.Min, card.Rect.Max], corner => Assert.True(room.Contains(card.Rect.ToWorld(corner * 0.99f))));
        Assert.True(room.Height > 40);
    }

    /// <param name="inPictures">
    /// The pictures of four cards, a letter for each. The first two cards belong to place 0, the third to place 1, the last to none.
    /// </param>
    /// <param name="inPlaces">The place into which each card is dragged, or "-".</param>
    /// <param name="inWrong">The number of cards that are marked as wrong.</param>
    [Theory]
    [InlineData("abcd", "100-", 2)]
    [InlineData("abac", "100-", 0)]
    [InlineData("abca", "-010", 0)]
    [InlineData("abac", "000-", 1)]
    [InlineData("abac", "110-", 1)]
    public void PicturesThatLookAlikeMayChangePlaces(string inPictures, string inPlaces, int inWrong)
    {
        using var app = new ExerciseApp();
        var question = FromCourse(app, 54);
        var fields = question.Fields.FindAll(static field => field.isChild);
        int[] icons = [.. fields.Select(static field => field.iconA)];
        foreach (var (field, picture) in fields.Zip(inPictures)) field.iconA = icons[picture - 'a'];
        var template = app.Open(question)!;
        var slots = template.Object.GetAll<SlotDropBlock>().OrderBy(static slot => slot.Model!.id).ToArray();
        var options = fields.ConvertAll(field => template.Object.GetAll<DraggableOption>().Single(option => option.Model == field));
        foreach (var (option, place) in options.Zip(inPlaces))
            if (place != '-') app.Drag(option.Card, ExerciseApp.Middle(slots[place - '0']));
        Assert.Equal(inWrong == 0, template.GetResult());
        template.HighlightAnswers(true);
        Assert.Equal(inWrong, options.Count(static option => option.Card.Dress.State == Ui.PieceState.Wrong));
        template.ShowCorrectAnswer();
        Assert.True(template.GetResult());
    }

    /// <summary>The hand takes a wrong piece on purpose. So the hand attaches no piece, joins nothing and writes no number: beginners would think that it is right.</summary>
    [Theory]
    [InlineData(144)]
    [InlineData(4)]
    [InlineData(135)]
    [InlineData(54)]
    [InlineData(124)]
    [InlineData(6)]
    [InlineData(119)]
    public void TheHandLeavesNothingBehind(int inTemplate)
    {
        using var app = new ExerciseApp();
        var template = app.Open(FromCourse(app, inTemplate))!;
        template.PlayTutorial();
        for (var i = 1; i <= 42; i++)
        {
            app.Pass(0.1f);
            if (i % 7 == 0) app.Picture($"hand-{inTemplate}-{i / 7}");
            Assert.DoesNotContain(template.Object.GetAll<CarriedBlock>(), static piece => piece.IsPlaced);
            Assert.DoesNotContain(template.Object.GetAll<DraggableOption>(), static option => option.Slot != null);
            Assert.DoesNotContain(template.Object.GetAll<JoinableBlock>(), static piece => piece.IsConnected);
            Assert.DoesNotContain(template.Object.GetAll<TypedAnswer>(), static answer => answer.Value.Any(char.IsNumber));
        }
        template.StopTutorial();
        app.Pass(1);
        Assert.DoesNotContain(template.Object.GetAll<SelectableBlock>(), static zone => zone.IsSelected);
    }

    [Fact]
    public void AnAuthorMovesAndShapesAPlaceAndItStays()
    {
        using var server = GameServer.InFolder(folder);
        using var app = new ExerciseApp(inEditor: true);
        ExerciseApp.SignInAsAuthor(server);
        var question = FromCourse(app, 144);
        var template = app.Open(question)!;
        var stage = template.Object.GetAll<PictureStage>().Single();
        var zone = ZonesOf(template)[0];
        app.Layout!.Open();

        // The zone moves exactly as far as the pointer, and the end of the drag doesn't count as a tap.
        var start = question.Fields[1].Position;
        app.Drag(zone, ExerciseApp.Middle(zone) + stage.ToScreen(new(60, 40)) - stage.ToScreen(Vector2.Zero));
        Assert.Equal(start + new Vector2(60, 40), question.Fields[1].Position);
        Assert.False(zone.IsSelected);
        app.WaitFor(() => Application.Interactive && server.Requests().Any(r => r.StartsWith($"PUT /v2/fields/{question.Fields[1].id}", StringComparison.Ordinal) && r.Contains("xPos=-220", StringComparison.Ordinal)));

        app.Tap(stage.Object.GetAll<Button>().Single(static b => b.Object.Name == "Name" && b.Object.GetAll<Text>().Any(static t => t.Value == "cow")));
        var panel = app.Layout.Piece!;
        Assert.True(app.Layout.IsOpen && panel.IsOpen);
        var slider = panel.Object.GetAll<Slider>().Single(static s => s.Object.Parent!.Name == "SettingTurned");
        app.Drag(slider.Handle!.Object.Get<Box>()!, slider.Rect.ToWorld(slider.Rect.Min + new Vector2(0.55f, 0.5f) * slider.Rect.Size));
        Assert.InRange(zone.Rect.Angle, 10, 25);
        app.Picture("zone-settings");
        app.Tap(panel.saveButton);
        app.WaitFor(() => panel.saveMessage.Value != "Saving");
        Assert.Equal("Saved", panel.saveMessage.Value);

        zone = ZonesOf(app.Open(question)!)[0];
        Assert.InRange(zone.Rect.Angle, 10, 25);
        Assert.Null(app.Layout.Piece);
        app.Picture("zone-stored");
    }

    [Theory]
    [InlineData(144)]
    [InlineData(54)]
    [InlineData(135)]
    [InlineData(153)]
    public void NothingIsDraggedOffTheStage(int inTemplate)
    {
        using var server = GameServer.InFolder(folder);
        using var app = new ExerciseApp(inEditor: true);
        ExerciseApp.SignInAsAuthor(server);
        var question = FromCourse(app, inTemplate);
        var template = app.Open(question)!;
        var stage = template.Object.GetAll<PictureStage>().Single();
        foreach (var way in new Vector2[] { new(3000, 0), new(-3000, 20), new(30, 2000), new(0, -2000) })
            for (var i = 0; i < 4; i++)
            {
                var scale = stage.Scale;
                var place = template.Object.GetAll<StagePlace>().Last(static place => place.Enabled);
                app.Drag(place, ExerciseApp.Middle(place) + way);
                app.Pass(0.5f);
                Assert.True(stage.Rect.Contains(place.Rect.Position), $"{place.Name} at {place.Center}");
                Assert.Equal(scale, stage.Scale, 0.002f);
            }
        // Course files contain positions, too, which may lie outside the picture.
        foreach (var field in question.Fields.Where(static field => field.Position != Vector2.Zero)) field.Place(new(4000, -300));
        Assert.True(app.Open(question)!.IsReady);
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void AnAuthorMovesTheEndsOfALine()
    {
        using var server = GameServer.InFolder(folder);
        using var app = new ExerciseApp(inEditor: true);
        ExerciseApp.SignInAsAuthor(server);
        var question = FromCourse(app, 135);
        var (template, field) = (app.Open(question)!, question.Fields[1]);
        app.Pass(0.3f);
        var stage = template.Object.GetAll<PictureStage>().Single();
        Vector2 Way(float inX, float inY) => stage.ToScreen(new(inX, inY)) - stage.ToScreen(Vector2.Zero);
        var (slot, target) = (template.Object.GetAll<FixedBlock>().First(slot => slot.CorrectSentence == field.textA), template.Object.GetAll<TargetLink>().First(target => target.Model == field));
        var start = field.Position;
        app.Drag(slot, ExerciseApp.Middle(slot) + Way(60, 10));
        Assert.Equal(start + new Vector2(60, 10), field.Position);
        app.WaitFor(() => Application.Interactive && server.Requests().Any(r => r.StartsWith($"PUT /v2/fields/{field.id}", StringComparison.Ordinal) && r.Contains("xPos=-270", StringComparison.Ordinal)));
        app.Pass(0.5f);
        app.Drag(target, ExerciseApp.Middle(target) + Way(20, -15));
        Assert.Equal("20/87", field.groupId);
    }

    [Fact]
    public void AnAuthorMovesFieldsAndPicturesAndStillTypesThere()
    {
        using var server = GameServer.InFolder(folder);
        using var app = new ExerciseApp(inEditor: true);
        ExerciseApp.SignInAsAuthor(server);
        var question = FromCourse(app, 153);
        var template = app.Open(question)!;
        var stage = template.Object.GetAll<PictureStage>().Single();
        Vector2 Way(float inX, float inY) => stage.ToScreen(new(inX, inY)) - stage.ToScreen(Vector2.Zero);
        var field = template.Object.GetAll<InputFieldBlock>().First();
        app.Tap(field);
        app.Type("ca");
        app.Drag(field, ExerciseApp.Middle(field) + Way(40, 20));
        Assert.Equal("ca", field.Answer.Value);
        var stored = question.Fields.Single(f => f.id == field.Model!.id);
        Assert.Equal(new Vector2(-340, -160), stored.Position);
        app.WaitFor(() => Application.Interactive && server.Requests().Any(r => r.StartsWith($"PUT /v2/fields/{stored.id}", StringComparison.Ordinal) && r.Contains("xPos=-340", StringComparison.Ordinal)));
        var picture = template.Object.GetAll<DraggableImageBlock>().First(static p => p.Rect.Position.X > 700);
        app.Drag(picture, ExerciseApp.Middle(picture) + Way(-30, 0));
        app.WaitFor(() => Application.Interactive);
        Assert.Contains("\"posX\":350,\"posY\":80,\"scale\":320", picture.Model!.additionalData, StringComparison.Ordinal);
        Assert.Empty(app.Problems);
    }
}

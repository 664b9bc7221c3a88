using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Tests;

/// <summary>Exercises in which pieces are joined by lines, with the pointer and with the keyboard.</summary>
public class ConnectTests
{
    const int English = 10, Arabic = 1;

    static QuestionModel Pairs(int inTemplate, int inLanguage, params string[] inPairs)
    {
        var type = inTemplate switch { 105 => "TxtImgTxtImg", 147 => "text", _ => "textText" };
        var question = ExerciseApp.Question(inTemplate, inLanguage, [.. inPairs.Select(pair => $"{type}|{pair.Split('=')[0]}")]);
        foreach (var (i, field) in question.Fields.Index())
        {
            // In kind 147 both pieces have the same phrase in different fonts, so it is stored once.
            field.textB = inTemplate == 147 ? "" : inPairs[i].Split('=').ElementAtOrDefault(1) ?? "";
            (field.iconA, field.iconB) = (1 + i, 20 + i);
        }
        return question;
    }

    static JoinableBlock Piece(TemplateBase inTemplate, ConnectType inType, int inPair) =>
        inTemplate.Object.GetAll<JoinableBlock>().Single(piece => piece.Type == inType && piece.FieldId == inPair);
    static JoinableBlock Origin(TemplateBase inTemplate, int inPair) => Piece(inTemplate, ConnectType.Origin, inPair);
    static JoinableBlock Target(TemplateBase inTemplate, int inPair) => Piece(inTemplate, ConnectType.Target, inPair);

    /// <summary>Returns the partner of each origin, or 0. Also checks that there is one line for each pair, which meets both pieces.</summary>
    static string Joined(TemplateBase inTemplate)
    {
        var origins = inTemplate.Object.GetAll<JoinableBlock>().Where(static piece => piece.Type == ConnectType.Origin).OrderBy(static piece => piece.FieldId).ToList();
        var lines = inTemplate.Object.GetAll<CurvedLineRenderer>().ToList();
        Assert.Equal(origins.Count(static origin => origin.IsConnected), lines.Count);
        foreach (var origin in origins.Where(static origin => origin.IsConnected))
        {
            Assert.Same(origin, origin.Partner!.Partner);
            Assert.Single(lines, line => line.target1 == origin.Slot && line.target2 == origin.Partner.Slot);
        }
        return string.Join(' ', origins.Select(static origin => origin.Partner?.FieldId ?? 0));
    }

    [Theory]
    [InlineData(6, English)]
    [InlineData(6, Arabic)]
    [InlineData(105, English)]
    [InlineData(147, Arabic)]
    public void PupilsJoinPairsAndTryAgain(int inTemplate, int inLanguage)
    {
        using var app = new ExerciseApp();
        // The second round uses the same screen again.
        for (var round = 0; round < 2; round++)
        {
            var template = app.Open(Pairs(inTemplate, inLanguage, ["cat=meows", "dog=barks", "bird=sings", "fish=swims"]))!;
            void Join(int inFrom, int inTo) => app.Drag(Origin(template, inFrom), ExerciseApp.Middle(Target(template, inTo)));
            app.Watch($"{inTemplate}-{round}", 3);
            Assert.Equal("0 0 0 0", Joined(template));
            Join(1, 2);
            Join(2, 1);
            Join(3, 3);
            Assert.Equal(("2 1 3 0", false), (Joined(template), template.IsFinished()));
            // A new line to a piece replaces its old one. Dropping a line beside all pieces removes it.
            Join(4, 3);
            Assert.Equal("2 1 0 3", Joined(template));
            app.Drag(Origin(template, 4), new Vector2(20, 20));
            Assert.Equal("2 1 0 0", Joined(template));
            app.Flick(Origin(template, 4), ExerciseApp.Middle(Target(template, 4)));
            Join(3, 3);
            Assert.Equal(("2 1 3 4", true, false), (Joined(template), template.IsFinished(), template.GetResult()));
            template.HighlightAnswers(true);
            Assert.Equal([Ui.PieceState.Wrong, Ui.PieceState.Right], new[] { Target(template, 1), Target(template, 4) }.Select(static piece => piece.Dress.State));
            template.RestartTemplate();
            app.Pass(0.5f);
            Assert.Equal("0 0 0 0", Joined(template));
            // Pupils begin at the dot, also where the dot lies beside the piece.
            for (var i = 1; i <= 4; i++)
            {
                var (dot, middle) = (Origin(template, i).Slot.Position, ExerciseApp.Middle(Origin(template, i)));
                app.Hold(dot + Vector2.Normalize(dot - middle) * 30, ExerciseApp.Middle(Target(template, i)));
                app.Drop();
            }
            Assert.True(template.GetResult());
            template.RestartTemplate();
            app.Hold(Origin(template, 1), ExerciseApp.Middle(Target(template, 3)));
            template.ShowCorrectAnswer();
            app.Drop();
            Assert.Equal(("1 2 3 4", true), (Joined(template), template.GetResult()));
        }
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(6)]
    [InlineData(105)]
    public void PairsNeverStandOppositeEachOther(int inTemplate)
    {
        using var app = new ExerciseApp();
        var template = app.Open(Pairs(inTemplate, English, "cat=meows", "dog=barks"))!;
        for (var i = 0; i < 12; i++)
        {
            Assert.NotEqual(Origin(template, 1).Object.SiblingIndex, Target(template, 1).Object.SiblingIndex);
            template.RestartTemplate();
            app.Pass(0.5f);
        }
    }

    /// <summary>The sign that a picture can be enlarged would hide a picture as small as this one.</summary>
    [Fact]
    public void TheSmallPictureIsSeen()
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Fixed(app.Course.First(static question => question.templateId == 147));
        app.ShowPictures(question);
        var picture = app.Open(question)!.Object.GetAll<PictureFrame>().Single();
        app.Picture("small-picture");
        Assert.DoesNotContain(picture.Object.GetAll<Box>(), static box => box.Object.Name == "Sign");
    }

    /// <summary>High vowel marks leave little room for the letters in low pieces, especially in a font with small letters.</summary>
    [Theory]
    [InlineData(Arabic, "مَدْرَسَةٌ كِتَابٌ شَجَرَةٌ قِطٌّ مُعَلِّمٌ تُفَّاحَةٌ", 50)]
    [InlineData(Arabic, "مَدْرَسَةٌ كِتَابٌ شَجَرَةٌ قِطٌّ مُعَلِّمٌ تُفَّاحَةٌ", 50, 5)]
    [InlineData(14, "école garçon Égypte jardin être château", 48)]
    public void TheSameWordCanBeReadInBothFonts(int inLanguage, string inWords, float inLeast, int inVoice = 0)
    {
        using var app = new ExerciseApp(1024, 768);
        var question = Pairs(147, inLanguage, inWords.Split(' '));
        question.Fields.Insert(0, new(7, 147, 0) { id = 99, type = "toggleFont", fontFamily = "sample-second" });
        foreach (var field in question.Fields) (field.textAVocal, field.toggleA) = (inVoice, true);
        var template = app.Open(question)!;
        Assert.All(template.Object.GetAll<ConnectPhraseBlock>(), piece => Assert.True(piece.mlText.Renderer.Layout.Size * piece.Rect.WorldScale.X >= inLeast, $"{piece.mlText.Content}: {piece.mlText.Renderer.Layout.Size}"));
        foreach (var origin in template.Object.GetAll<JoinableBlock>().Where(static piece => piece.Type == ConnectType.Origin).ToList())
            app.Drag(origin, ExerciseApp.Middle(Target(template, origin.FieldId)));
        app.Picture($"fonts-{inLanguage}-{inVoice}");
        Assert.True(template.GetResult());
        template.HighlightAnswers(true);
        app.Pass(0.5f);
        app.Picture($"fonts-{inLanguage}-{inVoice}-judged");
        RoomTests.AssertRoom(template);
    }

    /// <summary>Each Enter joins a piece to the next free one below, and after the last one to none.</summary>
    [Fact]
    public void TheKeyboardReachesEveryAnswer()
    {
        using var app = new ExerciseApp();
        var template = app.Open(Pairs(6, English, "cat=meows", "dog=barks", "bird=sings"))!;
        void Press(JoinableBlock inOrigin)
        {
            inOrigin.Start.Focus();
            app.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.Enter });
            app.Pass(0.5f);
        }
        var order = template.Object.GetAll<JoinableBlock>().Where(static piece => piece.Type == ConnectType.Target).OrderByDescending(static piece => piece.Rect.Position.Y).Select(static piece => piece.FieldId).ToList();
        // The piece that belongs to the lowest one keeps its line. The others pass by.
        Press(Origin(template, order[2]));
        foreach (var partner in new[] { order[1], order[2], 0, order[0] })
        {
            Press(Origin(template, order[2]));
            Assert.Equal(partner, Origin(template, order[2]).Partner?.FieldId ?? 0);
        }
        Press(Origin(template, order[1]));
        Press(Origin(template, order[2]));
        Assert.Equal(order[2], Origin(template, order[2]).Partner!.FieldId);
        Press(Origin(template, order[0]));
        Assert.True(template.GetResult());
    }

    [Theory]
    [InlineData(6, "3+1=4 2+2=4 5+0=5", "2 1 3", true)]
    [InlineData(6, "4=3+1 4=2+2 5=5+0", "2 1 3", true)]
    [InlineData(6, "3+1=4 2+2=4 5+0=5", "3 2 1", false)]
    [InlineData(6, "lonely= cat=meows =barks bird=sings", "0 2 0 4", true)]
    [InlineData(147, "cat cat dog", "2 1 3", true)]
    [InlineData(147, "cat dog bird", "2 1 3", false)]
    [InlineData(6, "cat=meows dog=barks", "1 2", true)]
    // Some texts occur twice at both ends. Then the number of lines between the same two texts counts.
    [InlineData(6, "I=sing you=sing you=dance", "3 1 2", true)]
    [InlineData(6, "I=sing I=dance you=sing you=dance", "2 4 1 3", false)]
    public void EqualPiecesCanBeExchanged(int inTemplate, string inPairs, string inJoined, bool inIsRight)
    {
        using var app = new ExerciseApp();
        var template = app.Open(Pairs(inTemplate, English, inPairs.Split(' ')))!;
        foreach (var (i, partner) in inJoined.Split(' ').Index())
            if (partner != "0") app.Drag(Origin(template, i + 1), ExerciseApp.Middle(Target(template, int.Parse(partner, System.Globalization.CultureInfo.InvariantCulture))));
        Assert.Equal((true, inIsRight), (template.IsFinished(), template.GetResult()));
    }
}

using System.Numerics;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Tests;

/// <summary>Whatever authors write, no piece leaves its card or covers another.</summary>
public partial class RoomTests
{
    // Pieces that authors place by hand, or that are meant to touch others.
    static readonly Type[] free = [typeof(EmptyLine), typeof(TargetLink), typeof(DraggableImageBlock), typeof(LinkedZoneHolder), typeof(CurvedLineRenderer), typeof(DraggableSeparatorBlock), typeof(SlotSeparatorBlock)];

    [Theory]
    [InlineData(10, "counterrevolutionaries electroencephalographs internationalisation uncharacteristically", true)]
    [InlineData(14, "désinstitutionnaliseraient électro-encéphalogramme anticonstitutionnellement kinésithérapeutes", true)]
    [InlineData(1, "أَفَاسْتَسْقَيْنَاكُمُوهَا نيتروغليسيرين وَالمَسْؤُولِيّاتُ لِاسْتِقْبالاتِهِنَّ", true)]
    [InlineData(14, "à y ô a", false)]
    [InlineData(1, "«القِطُّ»، (كلب) لماذا؟ و", false)]
    public void EveryKindHasRoomForAllWords(int inLanguage, string inWords, bool inIsFull)
    {
        using var app = new ExerciseApp(1280, 720) { ExpectsErrors = true };
        Application.GetDataModel()!.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("scene-valley") }];
        var words = inWords.Split(' ');
        foreach (var question in ExerciseApp.EveryKind())
        {
            if (inIsFull) Fill(question);
            var next = 0;
            string Write(string inText) => Word().Replace(inText, _ => words[next++ % words.Length]);
            foreach (var field in question.Fields)
            {
                // Skips a word, so that no mistake equals its own correction.
                if (field.isChild) next++;
                (field.textA, field.textB, field.iconA, field.iconB) = (Write(field.textA), Write(field.textB), Math.Min(field.iconA, 1), Math.Min(field.iconB, 1));
            }
            var template = app.Open(question, inLanguage);
            Assert.Empty(app.Errors);
            app.Pass(0.7f);
            app.Picture($"room-{question.templateId}-{inLanguage}-{inIsFull}");
            AssertRoom(template!);
            template!.ShowCorrectAnswer();
            app.Pass(0.7f);
            AssertRoom(template);
        }
    }

    /// <summary>
    /// Adds as many fields as the exercise kind allows. Questions whose kind lists fewer than three fields in templates.json stay as they are, and so
    /// do questions with child fields or fields placed on a picture.
    /// </summary>
    static void Fill(QuestionModel inQuestion)
    {
        var kind = TemplatesSystem.KindOf(inQuestion);
        var fields = inQuestion.Fields;
        if (kind.simpleTypes.Count < 3 || fields.Exists(static field => field.isChild || field.Position != default)) return;
        while (fields.Count < kind.fieldsBoundaries.y)
            fields.Add(new(inQuestion.id, inQuestion.templateId, fields.Count) { id = fields[^1].id + 1, type = fields[^1].type, textA = fields[^1].textA, textB = fields[^1].textB, iconA = fields[^1].iconA, iconB = fields[^1].iconB, textAVocal = fields[^1].textAVocal });
    }

    internal static void AssertRoom(TemplateBase inTemplate)
    {
        var card = inTemplate.Rect;
        var things = inTemplate.Object.GetAll<BlockBase>().Where(static piece => !free.Contains(piece.GetType())).Concat<Component>(inTemplate.Object.GetAll<PictureFrame>()).Concat(inTemplate.Object.GetAll<PieceTray>())
            .Where(static thing => thing.IsActiveAndEnabled && thing.Object.GetUpwards<ClipArea>() is not { Enabled: true }).ToList();
        foreach (var (place, thing) in things.Index())
        {
            var (min, max) = Ends(thing);
            Assert.True(card.Contains(min + Vector2.One) && card.Contains(max - Vector2.One), $"{thing.GetType().Name} leaves the card of {inTemplate.GetType().Name}");
            foreach (var other in things.Skip(place + 1))
            {
                if (thing.Object.IsWithin(other.Object) || other.Object.IsWithin(thing.Object)) continue;
                var (low, high) = Ends(other);
                var shared = Vector2.Min(max, high) - Vector2.Max(min, low);
                Assert.False(shared.X > 3 && shared.Y > 3, $"{thing.GetType().Name} and {other.GetType().Name} share {shared} in {inTemplate.GetType().Name}");
            }
        }
    }

    static (Vector2 min, Vector2 max) Ends(Component inThing) => (inThing.Rect.ToWorld(inThing.Rect.Min), inThing.Rect.ToWorld(inThing.Rect.Max));

    // Words that pupils read, but not those in formulas and addresses.
    [GeneratedRegex(@"(?<![\\/{.\p{L}])(?>\p{L}{2,})(?!://|[/}.]\p{L})")]
    private static partial Regex Word();
}

using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Templates;
using SkiaSharp;

namespace Norvel.Tests;

/// <summary>Draws the pictures from which authors choose an exercise kind: a solved question of each kind, in English and in Arabic.</summary>
public class KindPictures
{
    const int Height = 160, Quality = 70;

    static readonly int[] languages = [10, 1];

    static List<int> Kinds => [.. Application.GetSystem<TemplatesSystem>()!.Templates.Select(static map => map.model).Where(static kind => kind.templateStatus == TemplateStatus.CanUse).Select(static kind => kind.id)];

    static string NameOf(int inKind, int inLanguage) => $"{inKind}{(inLanguage == 1 ? "-ar" : "")}";

    [Fact]
    public void EveryKindHasItsPictures()
    {
        using var app = new ExerciseApp();
        Assert.DoesNotContain(Kinds, kind => languages.Any(language => app.Host.Pictures.FromFile("kinds/" + NameOf(kind, language)) == null));
    }

    [Fact(Explicit = true)]
    public void Draw()
    {
        var folder = Repository.PathOf("content/kinds");
        foreach (var old in Directory.GetFiles(folder)) File.Delete(old);
        using var app = new ExerciseApp();
        using var server = ReadTests.ServerOf(app);
        var questions = app.Course.ToLookup(static question => question.templateId);
        foreach (var kind in Kinds)
            foreach (var language in languages)
            {
                // Not every kind has a question in both languages. English texts are then arranged for Arabic.
                var question = questions[kind].OrderByDescending(question => question.languageId == language).ThenByDescending(static question => question.languageId == 10).First();
                using var picture = DrawSolved(ExerciseApp.Read(question.ToJson().Replace(ExerciseApp.Documents, server.Address + "/resources/documents")), language);
                using var data = picture.Encode(SKEncodedImageFormat.Webp, Quality);
                File.WriteAllBytes(Path.Combine(folder, NameOf(kind, language) + ".webp"), data.ToArray());
            }
    }

    static SKImage DrawSolved(QuestionModel inQuestion, int inLanguage)
    {
        // The fixed seed shuffles the answers in the same way each time, so that only pictures of changed questions change.
        using var app = new ExerciseApp(inOptions: new HostOptions { Seed = 1 });
        app.ShowPictures(inQuestion);
        // A summary is read in the direction that its author has chosen.
        if (inQuestion.templateId == 129) inQuestion.GetFieldByType(QuizFieldsType.Toggle)!.toggleA = inLanguage == 1;
        var template = app.Open(inQuestion, inLanguage)!;
        // ShowCorrectAnswer would close the screen keyboard, which belongs in this picture.
        if (template is WriteNumberTemplate) foreach (var answer in template.Object.GetAll<TypedAnswer>()) answer.Value = answer.Expected;
        else if (template is not ReadingTemplate) template.ShowCorrectAnswer();
        if (template is ViewPDFTemplate paper)
        {
            app.WaitFor(() => paper.pdfViewer.State == DocumentState.Open);
            // The first drawing only requests the page, which is then drawn in the background.
            Sheet.Paint(app.Host).Dispose();
            app.WaitFor(() => app.Host.Display.DirtyAreas.Length > 0);
        }
        app.Pass(2);
        foreach (var tray in template.Object.GetAll<PieceTray>())
            if (!tray.Object.GetAll<BlockBase>().Any()) tray.Object.Active = false;
        // The question itself would be illegible in a small picture.
        foreach (var graphic in app.Host.Scenes.Active.GetAll<Graphic>().Except(template.Object.GetAll<Graphic>())) graphic.Enabled = false;
        app.Host.Display.Background = SKColors.Transparent;
        using var screen = Sheet.Paint(app.Host);
        var drawn = DrawnPart(screen);
        var size = new SKSizeI(drawn.Width * Height / drawn.Height, Height);
        using var surface = SKSurface.Create(new SKImageInfo(size.Width, size.Height));
        using var whole = SKImage.FromBitmap(screen);
        surface.Canvas.DrawImage(whole, drawn, SKRect.Create(size.Width, size.Height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    /// <summary>Returns the smallest rectangle that contains everything that is drawn.</summary>
    static SKRectI DrawnPart(SKBitmap inScreen)
    {
        var pixels = inScreen.Pixels;
        var places = Enumerable.Range(0, pixels.Length).Where(place => pixels[place].Alpha > 0).ToList();
        var columns = places.ConvertAll(place => place % inScreen.Width);
        return new SKRectI(columns.Min(), places[0] / inScreen.Width, columns.Max() + 1, places[^1] / inScreen.Width + 1);
    }
}

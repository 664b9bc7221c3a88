using System.Text.Json;
using Norvel.Data;

namespace Norvel.Backend.Editing;

/// <summary>Requests for situations, of which each question has at most one, and for the labels of questions.</summary>
static class SituationRequests
{
    public static readonly string[] Keys = ["title", "text", "iconId", "vocalTitleId", "vocalNameId", "isText", "isMathematical"];

    public static void Map(Api inApi)
    {
        inApi.Get("/v2/chapters/{c}/situations", Rights.Staff, call => call.Db.Query<Situation>("""
            SELECT situations.* FROM situations JOIN questions ON questions.id = questionId JOIN exercises ON exercises.id = exerciseId
            WHERE chapterId = @chapter ORDER BY situations.id
            """, new { chapter = call.Id("c") }));
        inApi.Post("/v2/situations/{id}/update", Rights.Staff, Update);
        inApi.Post("/v2/situations/{id}/delete", Rights.Staff, call =>
        {
            var id = Form.ToNumber(call.PathText("id"));
            call.Db.Execute("DELETE FROM situations WHERE id = @id", new { id });
            // The authoring tool replaces the question's situation with this response.
            return new Situation();
        });
        inApi.Get("/v2/labels/levels/{l}/subjects/{id}", Rights.Staff, call =>
            call.Db.Query<Label>("SELECT * FROM labels WHERE levelId = @level AND subjectId = @subject ORDER BY id",
                new { level = call.Id("l"), subject = call.Id("id") }));
        inApi.Post("/v2/labels", Rights.Staff, CreateLabel);
        inApi.Delete("/v2/labels/{id}", Rights.Staff, call =>
        {
            call.Db.Execute("DELETE FROM labels WHERE id = @id", new { id = call.Id("id") });
            return null;
        });
    }

    /// <summary>
    /// Stores a situation; id -1 creates one. If the same tool has created it before without getting the response, that one is updated,
    /// unless another author has changed it since.
    /// </summary>
    static Situation Update(Call inCall)
    {
        var id = Form.ToNumber(inCall.PathText("id"));
        var question = inCall.Form.Number("questionId", 0);
        var situation = inCall.Db.First<Situation>("SELECT * FROM situations WHERE id = @id OR (@id < 1 AND questionId = @question)", new { id, question });
        if (situation is null && id > 0)
            throw Refused.NotFound();
        if (situation is not null && id < 1
            && inCall.Db.First<int>("SELECT recordId FROM creations WHERE accountId = @author AND number = @number", new { author = inCall.User.id, number = NumberOf(inCall, situation) }) == 0)
            throw Refused.Taken();
        situation ??= new() { questionId = question };
        inCall.Form.Fill(situation, Keys);
        NoteParts(situation);
        inCall.RequireExisting("questions", situation.questionId);
        if (situation.id == 0)
            inCall.Db.Insert("situations", situation);
        else
            inCall.Db.Update("situations", situation);
        if (id < 1)
            inCall.Db.Execute("INSERT OR IGNORE INTO creations (accountId, number, recordId) VALUES (@author, @number, @id)",
                new { author = inCall.User.id, number = NumberOf(inCall, situation), situation.id });
        return situation;
    }

    /// <summary>
    /// Combines the unique number of this save with a hash of the situation. If a retry finds this key among the stored creations, the situation is
    /// still as an earlier attempt of the same save has left it.
    /// </summary>
    static string NumberOf(Call inCall, Situation inSituation) =>
        $"situation {inCall.Form.Text("number", "")} {Prints.Of(JsonSerializer.Serialize(inSituation, Json.Shared.Situation))}";

    /// <summary>Sets the flags for the parts that the situation has, from the whole record: two authors may have changed one part each.</summary>
    static void NoteParts(Situation inSituation)
    {
        var parts = new SituationParts(inSituation.text, inSituation.iconId, inSituation.vocalNameId, inSituation.vocalTitleId, inSituation.isMathematical, inSituation.isText);
        (inSituation.hasText, inSituation.hasIcon, inSituation.hasAudio, inSituation.elements) = (parts.HasText, parts.HasIcon, parts.HasAudio, parts.Elements);
    }

    static Label CreateLabel(Call inCall)
    {
        var label = new Label();
        inCall.Form.Fill(label, "levelId", "subjectId", "label");
        var known = inCall.Db.First<Label>("SELECT * FROM labels WHERE levelId = @levelId AND subjectId = @subjectId AND label = @label",
            new { label.levelId, label.subjectId, label.label });
        if (known is null)
            inCall.Db.Insert("labels", label);
        return known ?? label;
    }
}

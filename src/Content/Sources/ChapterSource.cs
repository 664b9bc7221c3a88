using System.Text.Json;
using System.Text.Json.Nodes;

namespace Norvel.Content.Sources;

/// <summary>A chapter as it is written: one file, named after its number ("301-at-home.json").</summary>
sealed class ChapterSource
{
    public string year = "", subject = "", group = "", title = "", longTitle = "", about = "", picture = "";
    public bool locked, comingSoon;
    /// <summary>Seconds allowed; above 0 the chapter is an exam.</summary>
    public int examSeconds;
    public List<ExerciseSource> exercises = [];
}

sealed class ExerciseSource
{
    public string title = "";
    /// <summary>Told with every question that has none of its own.</summary>
    public SituationSource? situation;
    public List<QuestionSource> questions = [];
}

sealed class QuestionSource
{
    public string kind = "";
    /// <summary>The large line, and the smaller one below it.</summary>
    public string ask = "", then = "";
    public string hint = "", success = "", successPicture = "", difficulty = "medium";
    /// <summary>Seconds to answer; below 0 the answer can be checked only after that time.</summary>
    public int seconds;
    public bool mathSigns, autoPlay;
    public string subtitles = "", document = "";
    public List<string> tags = [];
    public SituationSource? situation;
    /// <summary>As it is stored: play takes it as a whole, and what is missing there is 0.</summary>
    public JsonObject? layout;
    public List<JsonElement> fields = [];
}

sealed class SituationSource
{
    public string title = "", text = "", picture = "";
    public bool mathSigns;
}

/// <summary>A field written out. Most fields need only a text: see <see cref="FieldReader"/>.</summary>
sealed class FieldSource
{
    public string text = "", text2 = "", picture = "", picture2 = "", font = "";
    /// <summary>What the voice says when it is not the text itself.</summary>
    public string says = "";
    public bool right;
    /// <summary>"x y" from the middle of the picture; "x/y" of the point that a label names.</summary>
    public string at = "", pointsTo = "";
    /// <summary>"width height", with a third number the rotation.</summary>
    public string zone = "";
    public double size;
    public List<JsonElement> children = [];
}

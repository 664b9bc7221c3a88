using System.Text.Json;
using System.Text.Json.Nodes;

namespace Norvel.Content.Sources;

/// <summary>A chapter as developers write it: one file, named after its id ("301-at-home.json").</summary>
sealed class ChapterSource
{
    public string year = "", subject = "", group = "", title = "", longTitle = "", about = "", picture = "";
    public bool locked;
    /// <summary>Seconds allowed; above 0 the chapter is an exam.</summary>
    public int examSeconds;
    public List<ExerciseSource> exercises = [];
}

sealed class ExerciseSource
{
    public string title = "";
    /// <summary>Shown with every question that has no situation of its own.</summary>
    public SituationSource? situation;
    public List<QuestionSource> questions = [];
}

sealed class QuestionSource
{
    public string kind = "";
    /// <summary>The large text, and the smaller one below it.</summary>
    public string ask = "", then = "";
    public string hint = "", success = "", successPicture = "", difficulty = "medium";
    /// <summary>Seconds to answer. Negative: the answer can be checked only after that time.</summary>
    public int seconds;
    public bool mathSigns, autoPlay;
    public string subtitles = "", document = "";
    public List<string> tags = [];
    public SituationSource? situation;
    /// <summary>The layout as it is stored. It replaces all default values of the exercise kind: those that it lacks are 0.</summary>
    public JsonObject? layout;
    public List<JsonElement> fields = [];
}

sealed class SituationSource
{
    public string title = "", text = "", picture = "";
    public bool mathSigns;
}

/// <summary>A field in its long form. Most fields need only a text: see <see cref="FieldReader"/>.</summary>
sealed class FieldSource
{
    public string text = "", text2 = "", picture = "", picture2 = "", font = "";
    /// <summary>The text that the voice speaks, if it isn't the field's own text.</summary>
    public string says = "";
    public bool right;
    /// <summary>The position, as "x y" from the middle of the large picture or, without one, of the card; and the point that a label names, as "x/y".</summary>
    public string at = "", pointsTo = "";
    /// <summary>The width and height, as "width height", with an optional third number for the rotation.</summary>
    public string zone = "";
    public double size;
    public List<JsonElement> children = [];
}

using System.Text.Json.Serialization;

namespace Norvel.Data;

public enum TemplateType { Simple = 0, MultiPhase = 1 }

/// <summary>Who judges an answer: the template, or the pupil by comparing it with the author's answer. Pages have no answer to judge.</summary>
public enum TemplateVerificationType { Auto = 0, Manual = 1, Skip = 2 }

public enum TemplateStatus { CanUse = 0, CannotUse = 1, ResponsibleUse = 2 }

/// <summary>Plain fields, or parent fields that own children.</summary>
public enum FieldCategory { Normal = 0, Composed = 1 }

/// <summary>Describes one kind of exercise screen: how it is judged and which fields its questions need.</summary>
public sealed class TemplateModel
{
    public int id;
    public TemplateName templateName;
    public TemplatesCategories category;
    public TemplateType type;
    public int phases = 1;
    public TemplateVerificationType verificationType;
    /// <summary>The look of an exercise with such a question in the exercise list.</summary>
    public ExerciseButtonType tile;
    /// <summary>The question isn't locked when the right answer is shown, so that the pupil can compare and go on reading.</summary>
    public bool staysOpen;
    /// <summary>
    /// For authors, the question isn't locked when the right answer is shown, so that they can move what is on the picture, or arrange the text.
    /// </summary>
    public bool staysOpenForAuthors;
    /// <summary>There is nothing to answer: the question counts as right once the pupil has read it.</summary>
    public bool isRightOnceRead;
    public bool isDone = true;
    /// <summary>The number of questions in the open chapter that use this template, as counted by the template picker.</summary>
    public int countTemplateInChapter;
    public TemplateStatus templateStatus;
    [JsonIgnore] public Picture? icon;
    public string cannotUseTemplateText = "Cannot Use this Template";
    public string unstableTemplateText = "This is an unstable template, please report any unexpected behaviour";
    public List<ObjectName> names = [];
    public bool isAutoCorrect = true;
    public FieldsBoundaries fieldsBoundaries;
    public FieldsBoundaries childrenFieldsBoundaries;
    public FieldCategory fieldCategory;
    /// <summary>Only one toggle of a question may be on.</summary>
    public bool toggleGroup;
    public List<TemplateQuizField> simpleTypes = [];
    public List<TemplateQuizField> childrenTypes = [];

    /// <summary>True for an exam on paper: pupils compare their answers with the correction, and nothing is judged.</summary>
    [JsonIgnore] public bool IsPaper => tile == ExerciseButtonType.Exam;

    /// <summary>True when no answer is judged. The question gives no stars, and is done once the pupil has seen it.</summary>
    [JsonIgnore] public bool IsPage => verificationType == TemplateVerificationType.Skip || IsPaper;

    /// <summary>Returns the field at this position. The last entry is used for all further positions.</summary>
    public TemplateQuizField GetType(int index) =>
        At(simpleTypes, index, "SimpleTypes is empty or null -> You must set at least one type !!");

    /// <summary>True when a parent field needs several fields inside. Then each position has a meaning of its own, and takes one field.</summary>
    [JsonIgnore] public bool HasPlacesInside => childrenFieldsBoundaries.x > 1;

    /// <summary>Whether the field at this position inside a parent can't be removed, because the later ones would move to wrong positions.</summary>
    public bool IsPermanentInside(int inPlace) => HasPlacesInside && inPlace < childrenFieldsBoundaries.x;

    /// <summary>
    /// Whether the field at this position may be missing or empty. False for required fields, and for the last kind if authors can add more of it.
    /// </summary>
    public bool IsOptional(int index) => !GetType(index).isPermanent && (index < simpleTypes.Count - 1 || fieldsBoundaries.y <= simpleTypes.Count);

    public TemplateQuizField GetChildType(int index) =>
        At(childrenTypes, index, "ChildrenTypes is empty or null -> You must set at least one type !!");

    /// <summary>Returns the first field of this kind, or an empty entry.</summary>
    public TemplateQuizField GetType(QuizFieldsType inType) => simpleTypes.Find(field => field.type == inType);

    public string GetName(ContentLanguage inLanguage)
    {
        var found = names.Find(name => name.language == (int)inLanguage).name;
        return string.IsNullOrEmpty(found)
            ? throw new KeyNotFoundException(ExceptionHandler.TemplateNameNotFound(inLanguage.ToString(), templateName.ToString()))
            : found;
    }

    public void GenerateId() => id = (int)templateName;
    public void GetCurrentId() => DataLog.Error($"This Template id is {id} Name : {templateName}");

    static TemplateQuizField At(List<TemplateQuizField> inTypes, int index, string inEmpty) =>
        inTypes.Count == 0 ? throw new InvalidOperationException(inEmpty) : inTypes[Math.Min(index, inTypes.Count - 1)];
}

/// <summary>How many fields a new question gets, or a parent field must contain (x), and how many are possible (y).</summary>
public struct FieldsBoundaries
{
    public int x, y;
}

/// <summary>Describes the field at one position in a template's questions.</summary>
public struct TemplateQuizField
{
    public QuizFieldsType type;
    /// <summary>Authors can't remove this field.</summary>
    public bool isPermanent;
    public List<FieldsValidation>? validation;
}

/// <summary>A part of a field, such as its text or picture, and whether the exercise kind requires it.</summary>
public struct FieldsValidation
{
    public string name;
    public bool isRequired;

    public FieldsValidation(string inName) => name = inName;
}

public struct ObjectName
{
    /// <summary>A <see cref="ContentLanguage"/> number.</summary>
    public int language;
    public string name;
}

/// <summary>A group in the template picker.</summary>
public sealed class TemplateCategory
{
    public TemplatesCategories category;
    /// <summary>The name of the group's picture.</summary>
    public string picture = "";
    [JsonIgnore] public Picture? icon;
    public List<ObjectName> names = [];

    /// <summary>Returns the name in this language, or null.</summary>
    public string? GetName(ContentLanguage newLanguage) => names.Count == 0
        ? throw new InvalidOperationException("Category names must be not null !!")
        : names.Find(name => name.language == (int)newLanguage).name;
}

/// <summary>How often a template is used in the whole content and in one level.</summary>
public sealed class TemplateCounter
{
    public int templateId;
    public int totalCount;
    public int totalInLevel;
    public List<PerSubject> perSubject = [];
}

public sealed class PerSubject
{
    public int subject;
    public int count;
}

using System.Text.Json.Serialization;

namespace Norvel.Data;

public enum TemplateType { Simple = 0, MultiPhase = 1 }

/// <summary>Who judges an answer: the template, the pupil on the manual screen, or nobody.</summary>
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
    /// <summary>How an exercise with such a question looks in the list.</summary>
    public ExerciseButtonType tile;
    /// <summary>The right answer doesn't end the question: the pupil compares, and goes on reading.</summary>
    public bool staysOpen;
    /// <summary>Authors go on when they have seen the right answer: they drag what lies on the picture, or lay out the text.</summary>
    public bool staysOpenForAuthors;
    /// <summary>There is nothing to answer, and having read it is right.</summary>
    public bool isRightOnceRead;
    public bool isDone = true;
    /// <summary>How many questions of the open chapter use this template; counted by the editor's template picker.</summary>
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
    /// <summary>Of all toggles of a question only one may be on.</summary>
    public bool toggleGroup;
    public List<TemplateQuizField> simpleTypes = [];
    public List<TemplateQuizField> childrenTypes = [];

    /// <summary>An exam on paper: the pupil compares, nothing is judged.</summary>
    [JsonIgnore] public bool IsPaper => tile == ExerciseButtonType.Exam;

    /// <summary>Nobody judges it, so it gives no stars: it is done once it was seen.</summary>
    [JsonIgnore] public bool IsPage => verificationType == TemplateVerificationType.Skip || IsPaper;

    /// <summary>The field at that place; the last one serves every further place.</summary>
    public TemplateQuizField GetType(int index) =>
        At(simpleTypes, index, "SimpleTypes is empty or null -> You must set at least one type !!");

    /// <summary>Where a parent needs several fields, each place inside means something else, and has room for one.</summary>
    [JsonIgnore] public bool HasPlacesInside => childrenFieldsBoundaries.x > 1;

    /// <summary>Without the field there the others would take the wrong places.</summary>
    public bool IsPermanentInside(int inPlace) => HasPlacesInside && inPlace < childrenFieldsBoundaries.x;

    /// <summary>The field there may be missing or stay empty: it is neither needed nor one of those that can be added again and again.</summary>
    public bool IsOptional(int index) => !GetType(index).isPermanent && (index < simpleTypes.Count - 1 || fieldsBoundaries.y <= simpleTypes.Count);

    public TemplateQuizField GetChildType(int index) =>
        At(childrenTypes, index, "ChildrenTypes is empty or null -> You must set at least one type !!");

    /// <summary>The first field of that kind, or an empty entry.</summary>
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

/// <summary>How many fields a new question gets (x) and how many it may have (y).</summary>
public struct FieldsBoundaries
{
    public int x, y;
}

/// <summary>The field at one place of a template's questions.</summary>
public struct TemplateQuizField
{
    public QuizFieldsType type;
    /// <summary>The editor offers no removal.</summary>
    public bool isPermanent;
    public List<FieldsValidation>? validation;
}

/// <summary>A part of a field that can be filled.</summary>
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

/// <summary>A group of the template picker.</summary>
public sealed class TemplateCategory
{
    public TemplatesCategories category;
    /// <summary>The name of the drawing that stands for the group.</summary>
    public string picture = "";
    [JsonIgnore] public Picture? icon;
    public List<ObjectName> names = [];

    /// <summary>The name in that language, or none.</summary>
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

namespace Norvel.Data;

/// <summary>A tag that staff put on questions of one level and subject.</summary>
public sealed class LabelModel : AppModel
{
    public int id;
    public int levelId;
    public int subjectId;
    public string label = "";

    public override Form ToForm() => new() { { "levelId", levelId }, { "subjectId", subjectId }, { "label", label } };
    public override string ToJson() => throw new NotSupportedException("A tag is only ever sent as a form");
    public override int GetId() => id;
    public override string GetUri(bool includeBase) => throw new NotSupportedException("A tag is addressed by its own requests");
}

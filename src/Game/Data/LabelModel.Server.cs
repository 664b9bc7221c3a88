using Norvel.Server;

namespace Norvel.Data;

partial class LabelModel
{
    /// <summary>Deletes the tag, also from all questions that have it.</summary>
    public void DeleteTag(Action? callBack) => Records.Delete(this, callBack);
}

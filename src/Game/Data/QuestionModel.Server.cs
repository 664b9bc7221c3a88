using Norvel.Server;

namespace Norvel.Data;

partial class QuestionModel
{
    /// <summary>Saves the question; the callback hears the stored record, and nothing when that failed.</summary>
    public void UpdateDataBase(Action<string>? callBack) => Records.Save(this, callBack);
}

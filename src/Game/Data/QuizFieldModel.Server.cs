using Norvel.Server;

namespace Norvel.Data;

partial class QuizFieldModel
{
    /// <summary>Creates this field on the server; the callback hears the stored record.</summary>
    public void CreateNewField(Action<string>? callback, Action? inFailed = null) => Records.Create(this, callback, _ => inFailed?.Invoke());
}

using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Tools.Workbench;

/// <summary>Lets the workbench request data that only staff may see, with a token from an environment variable. The token is never stored.</summary>
public sealed class EditorLoginSubstitute : TJBehaviour
{
    const string Variable = "LUMORA_EDITOR_TOKEN";

    string? former;

    public bool enableLogin = true;
    public string token = Environment.GetEnvironmentVariable(Variable) ?? "";

    protected override void OnCreated()
    {
        if (enableLogin) SetEditorToken();
    }

    public void SetEditorToken()
    {
        if (token.Length == 0) return;
        former ??= DataBaseManager.GetToken();
        DataBaseManager.SetToken(token, "Bearer");
    }

    /// <summary>Restores the family's token for the hub.</summary>
    public override void ReleaseReferences()
    {
        if (former != null) DataBaseManager.SetToken(former, "Bearer");
        token = "";
    }
}

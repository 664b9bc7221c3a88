using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Tools.Workbench;

/// <summary>Lets the workbench ask for what only staff may see, with a token from outside. Nothing else ever gets to know it.</summary>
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

    /// <summary>The hub goes on as the family.</summary>
    public override void ReleaseReferences()
    {
        if (former != null) DataBaseManager.SetToken(former, "Bearer");
        token = "";
    }
}

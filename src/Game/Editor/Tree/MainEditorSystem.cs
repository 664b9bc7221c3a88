using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>Builds the content tree and opens it.</summary>
public sealed class MainEditorSystem : AppSystem, IAssignable
{
    public void Assign()
    {
        GetSystem<CatalogLoaderSystem>()!.LoadCatalog();
        GetPanel<MainEditorPanel>()!.Generate();
    }

    public void Execute() => GetPanel<MainEditorPanel>()!.OpenPanel();

    public override void ReleaseReferences() { }
}

/*
 * Assign requests the catalog, which the tree's pictures wait for, and builds the tree at the
 * stored place; Execute opens the panel.
 */
using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>Builds the content tree and opens it.</summary>
public sealed class MainEditorSystem : AppSystem, IAssignable
{
    public void Assign()
    {
        Need<CatalogLoaderSystem>().LoadCatalog();
        Need<MainEditorPanel>().Generate();
    }

    public void Execute() => Need<MainEditorPanel>().OpenPanel();

    public override void ReleaseReferences() { }
}

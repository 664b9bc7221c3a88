using Norvel.App;

namespace Norvel.Accounts;

/// <summary>The last system of the parent's home to be wired: what has to come before the home is seen comes here.</summary>
public sealed class AccountVerificationSystem : AppSystem, IAssignable
{
    public void Assign() => Need<ParentHomeSystem>().OpenHome();

    public override void ReleaseReferences() { }
}

using Norvel.App;

namespace Norvel.Shell.EntryPoints;

// Scenes whose systems and panels do everything by themselves.
public sealed class AuthEP : AppEntry;
public sealed class PlayerProfileEP : AppEntry;

using Norvel.App;

namespace Norvel.Shell.EntryPoints;

/// <summary>The sign-in, whose systems and panels do everything by themselves.</summary>
public sealed class AuthEP : AppEntry;

/*
 * Keeps one base address per thread; a value set on one thread isn't seen by others.
 */
namespace Norvel.Server;

partial class ApiList
{
    [ThreadStatic] internal static string? Base;

    public static string BaseAddress => Base ?? "";
}

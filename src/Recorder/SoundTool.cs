/*
 * Starts the external sound programs and turns a failed start into an IOException that names the
 * package to install.
 */
using System.ComponentModel;
using System.Diagnostics;

namespace Norvel.Recorder;

static class SoundTool
{
    /// <exception cref="IOException">The program isn't installed.</exception>
    public static Process Start(ProcessStartInfo inStart, string inPackage)
    {
        try { return Process.Start(inStart)!; }
        catch (Win32Exception error) { throw new IOException($"The program {inStart.FileName} does not start: install the package {inPackage}.", error); }
    }

    /// <exception cref="IOException">The program isn't installed.</exception>
    public static void Check(string inProgram, string inPackage)
    {
        // Only the start is tested, not the exit code. The redirection keeps the version text off
        // the console.
        using var program = Start(new ProcessStartInfo(inProgram, "--version") { RedirectStandardOutput = true, RedirectStandardError = true }, inPackage);
        program.WaitForExit();
    }
}

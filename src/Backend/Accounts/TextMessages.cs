using System.Diagnostics;
using System.Text;

namespace Norvel.Backend.Accounts;

/// <summary>
/// Starts the school's own program for each text message, with the phone number as its argument. The text is its input: all users of the server see
/// the arguments of a program.
/// </summary>
static class TextMessages
{
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    /// <summary>Returns whether the message was sent. The reason of a failure is logged, without the number and the text.</summary>
    public static async Task<bool> Send(Site inSite, string inPhone, string inText)
    {
        var program = inSite.SmsProgram!;
        try
        {
            using var patience = new CancellationTokenSource(Patience, inSite.Clock.Source);
            using var sender = Process.Start(new ProcessStartInfo(program, [inPhone]) { RedirectStandardInput = true, StandardInputEncoding = new UTF8Encoding(false) })!;
            try
            {
                await Write(sender.StandardInput, inText, patience.Token);
                await sender.WaitForExitAsync(patience.Token);
            }
            catch
            {
                sender.Kill(entireProcessTree: true);
                throw;
            }
            if (sender.ExitCode == 0)
                return true;
            inSite.Log($"A text message was not sent: {program} ended with {sender.ExitCode}.");
        }
        catch (Exception fault)
        {
            inSite.Log($"A text message was not sent: {(fault is OperationCanceledException ? $"{program} took more than {Patience.TotalSeconds} seconds." : fault.Message)}");
        }
        return false;
    }

    static async Task Write(StreamWriter inInput, string inText, CancellationToken inStop)
    {
        try
        {
            await inInput.WriteAsync(inText.AsMemory(), inStop);
            inInput.Close();
        }
        catch (IOException)
        {
            // The program has ended without reading its input. Its exit code says whether it has failed.
        }
    }
}

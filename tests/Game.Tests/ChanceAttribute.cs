using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using Xunit.v3;

[assembly: Norvel.Tests.Chance]

namespace Norvel.Tests;

/// <summary>
/// Writes the random seed to the output of each test. When LUMORA_SEED is set to the same number, answers appear in the same order again.
/// </summary>
sealed class ChanceAttribute : BeforeAfterTestAttribute
{
    const string Name = "LUMORA_SEED";

    public static int Seed => int.Parse(Environment.GetEnvironmentVariable(Name)!, CultureInfo.InvariantCulture);

    [ModuleInitializer]
    internal static void Choose()
    {
        if (Environment.GetEnvironmentVariable(Name) == null) Environment.SetEnvironmentVariable(Name, RandomNumberGenerator.GetInt32(int.MaxValue).ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Lets the program run behind a proxy that can't be reached: it must connect to this computer directly.</summary>
    [ModuleInitializer]
    internal static void SetProxy() => Environment.SetEnvironmentVariable("http_proxy", "http://127.0.0.1:9");

    public override void Before(MethodInfo methodUnderTest, IXunitTest test) => TestContext.Current.TestOutputHelper?.WriteLine($"{Name}={Seed}");
}

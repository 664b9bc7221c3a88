using System.Globalization;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Security.Cryptography;
using Xunit.v3;

[assembly: Norvel.Tests.Chance]

namespace Norvel.Tests;

/// <summary>Every test that fails says what its chance was. Given back in LUMORA_SEED, answers stand in the same order again.</summary>
sealed class ChanceAttribute : BeforeAfterTestAttribute
{
    const string Name = "LUMORA_SEED";

    public static int Seed => int.Parse(Environment.GetEnvironmentVariable(Name)!, CultureInfo.InvariantCulture);

    [ModuleInitializer]
    internal static void Choose()
    {
        if (Environment.GetEnvironmentVariable(Name) == null) Environment.SetEnvironmentVariable(Name, RandomNumberGenerator.GetInt32(int.MaxValue).ToString(CultureInfo.InvariantCulture));
    }

    public override void Before(MethodInfo methodUnderTest, IXunitTest test) => TestContext.Current.TestOutputHelper?.WriteLine($"{Name}={Seed}");
}

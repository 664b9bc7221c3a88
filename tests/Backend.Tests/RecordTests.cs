using System.Runtime.CompilerServices;
using Norvel.Backend.Http;
using Norvel.Backend.Records;

namespace Norvel.Tests;

public class RecordTests
{
    /// <summary>A record that isn't listed in Json.cs is stored, but the response is an error.</summary>
    [Fact]
    public void EveryRecordCanBeWrittenAsJson()
    {
        var records = typeof(Course).Assembly.GetTypes().Where(type => type.Namespace == typeof(Course).Namespace && !type.IsDefined(typeof(CompilerGeneratedAttribute), false));
        Assert.Empty(records.Where(type => type is { IsClass: true, IsAbstract: false } && Json.Shared.GetTypeInfo(type) is null).Select(type => $"{type.Name} is missing in Json.cs"));
    }
}

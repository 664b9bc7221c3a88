using System.Globalization;
using Norvel.Bench;

// dotnet run -c Release --project bench            everything
// dotnet run -c Release --project bench -- server  one of them
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
(string name, Action<Report> run)[] benches = [("server", ServerBench.Run), ("program", ProgramBench.Run)];
var report = new Report();
foreach (var (name, run) in benches)
    if (args.Length == 0 || args.Contains(name)) run(report);
return report.Failed ? 1 : 0;

using Kiv.Client.App;
using Kiv.Client.Match;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

if (args is ["--help" or "-h"])
{
    Console.WriteLine(MatchPlan.Help);
    return 0;
}
var window = new GameWindow(new WindowOptions { Title = "Kiv" });
var time = new SkippingTime();
using var host = new Host(new HostOptions(window, Resources.OfProgram(), Preferences.OfUser()) { Time = time });
GameStart.Prepare(host, GameWindow.PreferredLanguages());
try
{
    var plan = MatchPlan.Read(host.Resources).With(args);
    Rehearsal.Run(host, time.Skip);
    new LocalGame(host, plan).Start();
}
catch (FormatException error)
{
    Console.Error.WriteLine($"{error.Message}\n\n{MatchPlan.Help}");
    return 1;
}
host.Run();
return 0;

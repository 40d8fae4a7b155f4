using Kiv.Client.App;
using Kiv.Client.Match;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Tables;

// Options are checked before a window opens.
var resources = Resources.OfProgram();
GameTables.Load(resources);
if (MatchOptions.Parse(resources, args is ["match", .. var options] ? options : args, Console.Out, Console.Error) is not { } plan)
    return args.Contains("--help") || args.Contains("-h") ? 0 : 1;
var window = new GameWindow(new WindowOptions { Title = "Kiv" });
var time = new SkippingTime();
using var host = new Host(new HostOptions(window, resources, Preferences.OfUser()) { Time = time });
GameStart.Prepare(host, GameWindow.PreferredLanguages());
Rehearsal.Run(host, time.Skip);
new LocalGame(host, plan).Start();
host.Run();
return 0;

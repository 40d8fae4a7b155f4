using Kiv.Client.App;
using Kiv.Client.Stages;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

var window = new GameWindow(new WindowOptions { Title = "Kiv" });
using var host = new Host(new HostOptions(window, Resources.OfProgram(), Preferences.OfUser()));
GameStart.Prepare(host, GameWindow.PreferredLanguages());
new LocalGame(host, MatchPlan.Default).Start();
host.Run();
return 0;

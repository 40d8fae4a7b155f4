using Kiv.Client.App;
using Kiv.Client.Stages;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

var window = new GameWindow(new WindowOptions { Title = "Kiv" });
using var host = new Host(new HostOptions(window, Resources.OfProgram(), Preferences.OfUser()));
GameStart.Prepare(host, GameWindow.PreferredLanguages());
new LocalGame(host, new MatchPlan
{
    Players = [new() { Team = 1 }, new() { Character = 2, Team = 1, AILevel = 3 }, new() { Character = 3, AILevel = 3, AIType = 2 }, new() { Character = 4, AILevel = 3, AIType = 3 }],
}).Start();
host.Run();
return 0;

/*
 * Runs the program in one of its modes, each of which stays in the host's Run until the host
 * stops. Play uses Game, which brings its own server and the boot sequence. The other modes open
 * the content themselves, create only a host, and then apply the window settings and prepare the
 * game before their scene opens.
 */
using Kiv.Client.Launch;
using Kiv.Client.Match;
using Kiv.Client.MonsterMode;
using Kiv.Client.Platform;
using Kiv.Client.Tactics;
using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Scene;
using Kiv.Tables;

namespace Kiv;

/// <summary>The different ways to start the program. Each method returns the exit code.</summary>
internal static class GameProgram
{
    private const string Usage = """
        ./play                  the game
        ./play --guest          the game, logged in as this computer's guest
        ./play match [options]  matches against the computer at once; see ./play match --help
        ./play tactics          a board game in turns, for four at one screen
        ./play monster-editor   the map editor and the test stages of Monster Mode
        """;

    private static string UserFolder => Path.GetFullPath(UserFolders.Home);

    public static int Play(bool isGuest)
    {
        using var game = new Game(UserFolder);
        game.Boot(new BootOptions { AutoLoginResolver = isGuest ? new GuestAutoLoginResolver() : null });
        // Has to follow Boot, because it runs frames until the boot is done or has failed.
        game.RehearseBehindSplash();
        game.Host.Run();
        return 0;
    }

    public static int PlayMatch(string[] options)
    {
        // Checks the options before a window opens.
        var resources = OpenContent();
        GameTables.Load(resources);
        // Without a plan nothing is started. The exit code is then 0 if the options asked for
        // help, and 1 otherwise.
        if (MatchOptions.Parse(resources, options, Console.Out, Console.Error) is not { } plan)
            return AsksForHelp(options) ? 0 : 1;
        // The host and the rehearsal share this clock, so time that the rehearsal skips has also
        // passed for the host.
        var time = new SkippingTime();
        using var host = Game.CreateHost(UserFolder, Task.FromResult(resources), time);
        WindowSettings.Apply(host);
        GameStart.Prepare(host, host.Platform.Languages);
        Rehearsal.Run(host, time.Skip);
        new LocalGame(host, plan).Start();
        host.Run();
        return 0;
    }

    /// <summary>
    /// Leaving the board game quits the host, which ends Run and so the program.
    /// </summary>
    public static int PlayTactics() => RunAlone(static host => TurnTactics.Open(new Random(), leave: host.Quit));

    public static int EditMonsterMaps() => RunAlone(static _ => MapEditor.Open());

    /// <summary>
    /// Requested help goes to the standard output with code 0. Arguments that fit no mode print the
    /// same text as an error with code 1.
    /// </summary>
    public static int Explain(string[] args)
    {
        (AsksForHelp(args) ? Console.Out : Console.Error).WriteLine(Usage.ForShell());
        return AsksForHelp(args) ? 0 : 1;
    }

    /// <summary>The content for a start without a launch stage, which would look for a new patch.</summary>
    private static Resources OpenContent()
    {
        var resources = Resources.OfProgram();
        AssetBundleSystem.OpenLast(resources, UserFolder);
        return resources;
    }

    /// <summary>Shows a single scene without a login or a server.</summary>
    private static int RunAlone(Action<Host> open)
    {
        // The content is already open, so the task that CreateHost waits for is complete from the
        // start.
        using var host = Game.CreateHost(UserFolder, Task.FromResult(OpenContent()), TimeProvider.System);
        WindowSettings.Apply(host);
        GameStart.Prepare(host, host.Platform.Languages);
        // Comes after the preparation and before Run, which only returns at the end.
        open(host);
        host.Run();
        return 0;
    }

    private static bool AsksForHelp(string[] args) => args.Contains("--help") || args.Contains("-h");
}

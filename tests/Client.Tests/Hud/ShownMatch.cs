/*
 * Runs a match and its presentation together for tests, acting as the test driver and as the match
 * source at once. The constructor builds a LocalMatch from launch arguments, gives itself to a
 * MatchPresentation as the source, and begins the countdown. The presentation calls Start and
 * Update, and these pass time to the simulation until a test sets End.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Journeys.Driving;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Client.Tests.Hud;

/// <summary>A match presentation in which nobody moves and the test decides when it ends.</summary>
internal sealed class ShownMatch : Driver, IMatchSource
{
    private readonly LocalMatch _match;
    /// <summary>
    /// Stays false until Start, so that updates during the countdown use up no match time.
    /// </summary>
    private bool _hasStarted;

    /// <param name="launch">The arguments, written as for <c>./play match</c>.</param>
    /// <param name="countdown">Seconds until the start.</param>
    public ShownMatch(string launch = "--mode 2001", MatchPresentationOptions? options = null, float countdown = 0)
    {
        ShootsNewScreens = false;
        Prepare();
        var plan = MatchPlan.Default.With(launch.Split(' '));
        // AI level 0 for all players keeps them still, and the player at the index plan.Me becomes
        // the user.
        _match = new LocalMatch(new LocalMatchSettings
        {
            Mode = plan.Mode, MapID = plan.Map, Duration = plan.Duration,
            Players = [.. plan.Players.Select((player, i) => (player with { AILevel = 0 }).ToMatchPlayer(i == plan.Me))],
        });
        options ??= new();
        // The names from the plan replace those in the given view options, whatever the test
        // passed.
        Shown = new MatchPresentation(Host, this, options with { View = options.View with { Names = plan.NamePlayers() } });
        Shown.Finished += () => IsFinished = true;
        Shown.Begin(countdown);
        // The first moments run here, so a test begins 0.1 s after Begin and must count that in
        // its timing.
        Run(0.1f);
    }

    public MatchPresentation Shown { get; }
    public ProxyData_InGameInfo Info => Shown.Info;
    public MatchView Picture => Shown.View;
    public SingleGameCore Core => _match.Core;

    /// <summary>The middle of the window, where nothing covers the board.</summary>
    public Vector2 Middle => new Vector2(Host.Screen.Width, Host.Screen.Height) / 2;
    GameCore IMatchSource.Core => Core;
    /// <summary>
    /// Null while the match goes on. Setting it freezes the simulation, but the presentation keeps
    /// running.
    /// </summary>
    public MatchEnd? End { get; set; }
    public bool IsFinished { get; private set; }

    void IMatchSource.Start() => _hasStarted = true;

    void IMatchSource.Update(float delta)
    {
        if (_hasStarted && End == null)
            _match.Update(delta);
    }

    /// <summary>
    /// Sends an event and runs 0.05 s, so the presentation has reacted when the caller checks it.
    /// </summary>
    public void Send<T>(T record) where T : class, IKivEventData
    {
        Core.Events.SendEvent(record);
        Run(0.05f);
    }

    /// <summary>
    /// Both arguments are indexes into Core.Players. The dead state is set before the death is
    /// reported.
    /// </summary>
    public void Pop(int dead, int killer)
    {
        Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(Core.Players[dead]);
        Core.ReportDeath(Core.Players[dead], Core.Players[killer]);
        Run(0.05f);
    }
}

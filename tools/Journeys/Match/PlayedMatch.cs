using Kiv.Client.Match;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Journeys.Match;

/// <summary>A match that the launcher starts, for journeys.</summary>
internal sealed class PlayedMatch
{
    private const float SkippedTick = 1 / 30f;

    private readonly Driver _game;
    private readonly LocalGame _launcher;

    /// <param name="options">The options, written as for <c>./play match</c>.</param>
    public PlayedMatch(Driver game, string options, Func<MatchPlan, MatchPlan>? change = null)
    {
        _game = game;
        game.ShootsNewScreens = false;
        game.Prepare();
        var plan = MatchPlan.Default.With($"--seed 7 {options}".Split(' ', StringSplitOptions.RemoveEmptyEntries));
        _launcher = new LocalGame(game.Host, change?.Invoke(plan) ?? plan);
        _launcher.Start();
    }

    public LocalMatchStage Stage => _launcher.Stage!;
    public LocalMatch Match => Stage.Match;
    public SingleGameCore Core => Match.Core;
    public Player Me => Core.MyPlayer!;

    /// <summary>Turns off all computer players, so that only the user moves.</summary>
    public static MatchPlan Quiet(MatchPlan plan) => plan with { Players = [.. plan.Players.Select(static player => player with { AILevel = 0 })] };

    public void WaitForStart() => _game.Until(() => Core.HasStarted);

    /// <summary>Lets a computer player take over for the user from now on.</summary>
    public void HandOver()
    {
        WaitForStart();
        _ = new AIView(Core, Me, 2, 0, 8);
    }

    /// <summary>Runs only the rules of the match, without frames. This is much faster.</summary>
    public void SkipUntil(Func<bool> condition)
    {
        while (!condition() && !Match.IsOver)
            Match.Update(SkippedTick);
    }

    public void Pop(Player dead, Player killer)
    {
        Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(dead);
        Core.ReportDeath(dead, killer);
        _game.Run(0.05f);
    }
}

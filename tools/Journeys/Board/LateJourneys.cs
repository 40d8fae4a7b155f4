/*
 * Checks that the picture ends up right when the view learns of events late. One journey steps the
 * match directly, so that many changes wait for the view at once; the other gives both players a
 * role with high latency and watches a rival glide to a reported position. FarRole serves only the
 * second journey and must replace both roles before the rival is moved.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Journeys.Board;

/// <summary>Shows events that reach the client late, over a slow connection, or all at once when a match catches up.</summary>
internal static class LateJourneys
{
    [Journey("Board")]
    private static void Finds_the_hunters_changed_after_catching_up(Driver game)
    {
        const int Bombing = 1004011, CrabSuit = 110022;
        var stage = game.Board(GameMode.GM_21_ZOMBIE, 17, 12, teams: 1);
        var core = stage.Core;
        core.PushViewTask(new PlayerViewSkillChargingTask(0, Bombing, core.CurrentTimestamp, stage.Player(0).Position));
        game.Run();
        game.Check(stage.View.Tasks.ShowsChargingGuide);
        // The cast follows a charge whose guide is already on show, so catching up has to take
        // that guide away as well as change the figures.
        core.PushViewTask(new PlayerViewSkillCastTask(0, true, Bombing, EDirectionType.kUp, stage.Cell(3, 3), [], core.CurrentTimestamp, 0));
        stage.Catch(stage.Player(1));
        // These 200 steps of 1/30 second advance the match by about 6.7 seconds without game.Run;
        // the short run afterwards leaves the view to deal with all of it together.
        for (var step = 0; step < 200; step++)
            stage.Match.Update(1 / 30f);
        game.Run(0.1f);
        game.Check(stage.Player(1).HasZombiePolymorphBuff && !stage.View.Tasks.ShowsChargingGuide);
        // The comparison works both ways: a hunter without the suit fails, and so does a runner
        // who wears it.
        foreach (var shown in stage.View.Players.All)
            game.Equal(shown.Player.HasZombiePolymorphBuff, shown.Figure.Character!.GetItem(EPartsEquipRegion.kBody) == CrabSuit);
    }

    [Journey("Board")]
    private static void Plays_over_a_slow_connection(Driver game)
    {
        var stage = game.Board(Boards.Open, players: 2);
        stage.LineUp();
        game.Run(0.1f);
        var (rival, from) = (stage.Shown(1), stage.Player(1).Position);
        stage.Player(0).ReplaceRole(new FarRole(stage.Core, stage.Player(0)));
        rival.Player.ReplaceRole(new FarRole(stage.Core, rival.Player));
        game.Run(0.1f);
        stage.Stand(1, 8, 4, EDirectionType.kRight);
        rival.Player.MoveHint = new(Player.MoveHintType.kNormal, false, default);
        stage.Player(0).ApplySaveBonusFrom(stage.Core.CurrentTimestamp);
        game.Run(0.3f);
        // The report lies 4 cells to the right. After 0.3 seconds the figure must have covered
        // between 0.3 and 3.5 of them, so neither standing still nor jumping there passes.
        game.Check(rival.Motion.Position.X - from.X is > 0.3f and < 3.5f && rival.Figure.State == EPlayerAnimState.kWalk, "a rival who runs to its report");
        game.Shot("slow-connection");
        game.Until(() => rival.Motion.Position == from + new Vector2(4, 0) && rival.Figure.State == EPlayerAnimState.kStand, 3);
    }

    /// <summary>
    /// Stands in for a player behind a slow link. The rival counts as driven by the server and the
    /// user does not, while both report a latency of 400. The empty neutral update keeps the base
    /// role's own update out of that state.
    /// </summary>
    private sealed class FarRole(GameCore core, Player player) : PlayerRole(core, player)
    {
        public override bool IsServerDriven => !Self.IsMe;
        public override int P2PLatency => 400;

        protected override void UpdateNeutralState(float timeDelta) { }
    }
}

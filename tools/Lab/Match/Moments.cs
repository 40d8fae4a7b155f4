using System.Numerics;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Journeys.Board;
using Kiv.Lab.Ui;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Skills;

namespace Kiv.Lab.Match;

/// <summary>Shows moments that players must understand at a glance.</summary>
internal static class Moments
{
    /// <summary>
    /// Shows many things at once: two joined bursts, a third one about to follow, a trapped player, and a
    /// player in a bush. It looks best after 2 seconds.
    /// </summary>
    [LabScene("Match/Moment")]
    private static void Moment(Host host) => CreateMoment(host, "forest");

    [LabScene("Match/MomentBeach")]
    private static void Beach(Host host) => CreateMoment(host, "beach");

    [LabScene("Match/MomentSea")]
    private static void Sea(Host host) => CreateMoment(host, "sea");

    /// <summary>
    /// Shows what skills and items do to players: riders, a ghost, a giant, and players who are disguised, stunned or strong.
    /// </summary>
    [LabScene("Match/Shapes")]
    private static void Shapes(Host host)
    {
        var stage = new Stage(host, "beach", Stage.Busy, [.. Enumerable.Range(0, 8).Select(i => new MatchPlayer(i % 4 + 1, i % 2) { IsMe = i == 0 })]);
        stage.At(0.3f, () =>
        {
            for (var i = 0; i < 8; i++)
                stage.Stand(i, 2 + i % 4 * 3, i < 4 ? 5 : 8);
            for (var i = 0; i < 3; i++)
                stage.Player(i).SetVehicle(Vehicle.Create(i + 1, 0, 0));
            for (var i = 0; i < 3; i++)
                stage.Core.ChangePlayerStateForcibly<Player.PlayerInVehicleState>(stage.Player(i));
            stage.Core.PushViewTask(new PlayerViewChangeScaleTask(3, 1.6f, 0.3f, EViewEase.kLinear));
            stage.Core.PushViewTask(new PlayerViewCamouflageTask(stage, 4, 0, PlayerViewCamouflageTask.ECamouflageStepType.kStart, 0));
            stage.Core.PushViewTask(new PlayerViewPolymorphTask(5, 0, false, stage.Core.CurrentTimestamp));
            stage.Core.PushViewTask(new ActivateParticleToPlayerTask(6, 4, stage.Core.CurrentTimestamp));
            stage.Core.PushViewTask(new PlayerViewSetEmphasizeColorTask(7, 0, 3, 1, null));
            stage.View.Charges.Begin(stage.View.Players.Find(6)!,
                new SkillTable.SkillData { ChargingTime = [1000], ChargingSpriteViewPath = "Ingame/bubble/ball_0" });
            stage.Core.PushViewTask(new ShowSkillDirectionsViewTask(0, new StSkillDirectionData(3, 5, 6, 5, EDirectionType.kRight)));
        });
        stage.At(1.5f, () => stage.View.Charges.End(stage.View.Players.Find(6)!, skillId: 0, new StCellCoord(7, 5)));
    }

    /// <summary>
    /// From second 1 on, shows a player who is freed by a friend, one who is popped by a rival, and one who is saved by a shield.
    /// </summary>
    [LabScene("Match/Rescue")]
    private static void Rescue(Host host)
    {
        var stage = new Stage(host, "forest", Stage.Busy, new(1, 0) { IsMe = true }, new(2, 0), new(3, 1), new(4, 0), new(5, 1), new(6, 0));
        stage.At(0.5f, () =>
        {
            stage.Stand(0, 5, 7);
            stage.Stand(1, 7, 7);
            stage.Stand(2, 5, 5);
            stage.Stand(3, 7, 5);
            stage.Stand(4, 10, 8);
            stage.Stand(5, 12, 8);
            stage.Trap(1);
            stage.Trap(3);
            stage.Trap(5);
        });
        stage.At(0.7f, () =>
        {
            stage.Walk(0, 90);
            stage.Walk(2, 90);
        });
    }

    /// <summary>
    /// Shows everything that hides players: bushes, roofs, smoke after 2 seconds, and the fog around hunted players after 4 seconds. One
    /// roof is open, since a friend is below it. The small map shows the players who are known.
    /// </summary>
    [LabScene("Match/Hidden")]
    private static void Hidden(Host host)
    {
        string[] board =
        [
            "...B...S...B...",
            ".RRR.......RRR.",
            ".RRR.S.U.S.RRR.",
            ".RRR...U...RRR.",
            "B......U......B",
            ".S.S.S...S.S.S.",
            "...............",
            "S..B...S...B..S",
            "...............",
        ];
        var stage = new Stage(host, "forest", board, [.. Enumerable.Range(0, 6).Select(i => new MatchPlayer(i % 4 + 1, i % 2) { IsMe = i == 0 })]);
        stage.At(0.3f, () =>
        {
            stage.Stand(0, 6, 6);
            stage.Stand(1, 9, 4);
            stage.Stand(2, 2, 2);
            stage.Stand(3, 11, 2);
            stage.Stand(4, 7, 3);
            stage.Stand(5, 3, 3);
        });
        stage.At(2, () => stage.Core.PushViewTask(new PlayerViewSmokeShowTask(0, stage.Core.CurrentTimestamp)));
        stage.At(4, () =>
        {
            stage.Core.PushViewTask(new PlayerViewSmokeHideTask(0));
            stage.Core.PushViewTask(new PlayerViewZombieFogShowTask(0, Vector2.One, Vector2.One));
        });
        var map = UiRect.Create("Map", UiScenes.OpenCanvas(host)).At(Vector2.One, new Vector2(-20), new Vector2(220, 140));
        map.Object.Add<Minimap>().Show(stage.View);
    }

    private static void CreateMoment(Host host, string theme)
    {
        const int Mimo = 0, Zuzu = 1, Nori = 2, Pip = 3, Kiko = 4, Tully = 5, Juno = 6, Bo = 7;
        var stage = new Stage(host, theme, Stage.Busy,
            new(1, 1) { IsMe = true }, new(2, 0), new(3, 1), new(4, 0), new(2, 3), new(4, 2), new(1, 3), new(3, 2));
        stage.At(1.3f, () =>
        {
            stage.Stand(Mimo, 6.2f, 7);
            stage.Stand(Zuzu, 2.7f, 7);
            stage.Stand(Nori, 7, 6);
            stage.Stand(Pip, 4, 7);
            stage.Stand(Kiko, 3.5f, 2);
            stage.Stand(Tully, 9.6f, 2);
            stage.Stand(Juno, 8.2f, 9);
            stage.Stand(Bo, 13, 6);
            stage.Trap(Pip);
            stage.Bubble(Mimo, 5, 5, 3, 0.45f);
            stage.Bubble(Juno, 8, 5, 3, 2);
            stage.Bubble(Kiko, 2, 2, 2, 2.1f);
            stage.Bubble(Zuzu, 11, 2, 2, 1.5f);
            stage.Bubble(Mimo, 7, 8, 2, 2.5f);
            stage.Bubble(Bo, 11, 8, 2, 0.95f);
        });
        stage.At(1.85f, () =>
        {
            stage.Walk(Zuzu, 90);
            stage.Walk(Mimo, 180);
            stage.Walk(Kiko, 90);
            stage.Walk(Tully, 270);
            stage.Walk(Juno, 0);
            stage.Walk(Bo, 90);
        });
    }
}

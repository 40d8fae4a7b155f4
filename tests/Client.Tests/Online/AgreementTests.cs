using System.Numerics;
using System.Text;
using Kiv.Client.Online;
using Kiv.Common;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Tests.Online;

/// <summary>Clients only hear of what the judge does, and must end up with its very board.</summary>
public sealed class AgreementTests : OnlineTest
{
    [Theory]
    [InlineData(GM_21_STANDARD_2V2)]
    [InlineData(GM_AI_HARD)]
    [InlineData(GM_CLOVER)]
    [InlineData(GM_ZOREVURO)]
    [InlineData(GM_ZOREVURO_COOP)]
    [InlineData(GM_WORM)]
    [InlineData(GM_FLAG)]
    [InlineData(GM_JUGGERNAUT)]
    [InlineData(GM_21_INDIV_SURVIVAL_16)]
    [InlineData(GM_21_TEAM_EAT_DUMPLING)]
    [InlineData(GM_21_BOUNTY_3V3)]
    [InlineData(GM_21_ELIMINATION_3V3)]
    [InlineData(GM_21_ZOMBIE)]
    [InlineData(GM_SCORING_TEAM)]
    public void Players_a_late_observer_and_the_replay_end_as_the_judge_does(GameMode mode)
    {
        var watcher = new MatchClient(AddClubMate("Cid"), World.Time);
        SpoilTheLine();
        var match = Start(mode, seconds: 70);
        match.UntilPlaying();
        match.Run(8);
        watcher.Connection.Send(new CSWatchMatch { target_openid = Bob.OpenId });
        match.Clients.Add(watcher);
        match.UntilOver();

        Assert.All(match.Clients, client => AssertAgreement(match, client.Core!));
        Assert.Null(watcher.Core!.MyPlayer);
        AssertAgreement(match, Replay(match));
        Assert.All(match.Judge.Ranks, rank => Assert.Equal((uint)rank.Score, watcher.Result!.results[(int)rank.Player.UID].mode_score));
    }

    [Fact]
    public void In_tag_clients_hear_whose_catch_it_was()
    {
        var match = Start(GM_21_ZOMBIE);
        match.UntilPlaying();
        var (judged, heard) = (Catches(match.Judge.Core), Catches(match.Clients[0].Core!));
        match.Until(() => heard.Count > 0, seconds: 60);
        Assert.Equal(judged[0], heard[0]);

        static List<(uint, uint)> Catches(GameCore core)
        {
            List<(uint, uint)> catches = [];
            core.Events.RegisterEventCallback<PlayerTurnedIntoPolymorphEventData>(turned =>
            {
                if (turned.Contributor != turned.TargetPlayer)
                    catches.Add((turned.Contributor!.UID, turned.TargetPlayer.UID));
            });
            return catches;
        }
    }

    [Fact]
    public void Every_skill_gives_the_same_buffs_everywhere_and_lets_its_user_go()
    {
        SpoilTheLine();
        var faults = new List<string>();
        foreach (var skill in SkillDescriptionTable.Get()!.Rows.Where(row => row.SkillAvailable
            && row.GetSkillClassType() is ESkillClassType.kSuperSkill or ESkillClassType.kNormalSkill))
        {
            var button = skill.GetSkillClassType() == ESkillClassType.kSuperSkill ? EInputType.kSuperSkillButton : EInputType.kNormalSkill01Button;
            var skills = GameCore.StSkillConfig.CreateForTraining(button == EInputType.kSuperSkillButton ? skill.ID : 0, 0, 0, 0);
            skills = button == EInputType.kSuperSkillButton ? skills : skills with { BasicSkillId01 = skill.ID };
            var match = StartDuel(order => order with
            {
                Duration = 16, Seats = [.. order.Seats.Select(seat => seat with { Player = seat.Player with { Skills = skills } })],
            });
            faults.AddRange(TryOut(match, button, skill.ID).Select(fault => $"{skill.ID}: {fault}"));
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    private static IEnumerable<string> TryOut(WiredMatch match, EInputType button, int skillId)
    {
        var (judge, core) = (match.Judge.Core, match.Clients[0].Core!);
        var (caster, rival) = (judge.Players[0], judge.Players[1]);
        match.Run(3);
        foreach (var block in judge.TilesAround(caster.TargetCoord, 3).Where(tile => tile.Objects.Any(thing => thing.CanBreak)))
            judge.RemoveAllTileObjects(block.Coordinate);
        match.Run(0.3);
        var way = DirectionExtension.FourDirections.ToArray().First(way => judge.TileAt(caster.TargetCoord.Offset(way))?.CanPass == true);
        judge.PerformSetPlayerPosition(rival, caster.TargetCoord.Offset(way).Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        core.MyPlayer!.SetFacingAngleForce(StFacingAngle.FromDirectionType(way));
        match.Run(1);
        var isCast = false;
        match.Clients[1].Core!.Events.RegisterEventCallback<CastedSkillEventData>(casts => isCast |= casts.CastedDataList.Any(cast => cast.SkillId == skillId));
        var isUsable = caster.CanUseSkill(skillId) == PlayerResultType.kSuccess;
        core.Events.SendEvent(new UserSkillButtonDownEventData(0, button, skillId, 0));
        match.Run(0.8);
        core.Events.SendEvent(new UserSkillButtonUpEventData(0, button, skillId, rival.TargetCoord));
        // Words are late, but none may stay wrong for long.
        var wrongFor = 0;
        for (var frame = 0; frame < 9 * 60; frame++)
        {
            match.Step();
            var wrong = match.Clients.Select(client => Buffs(client.Core!)).FirstOrDefault(buffs => buffs != Buffs(judge));
            wrongFor = wrong == null ? 0 : wrongFor + 1;
            if (wrongFor == 40)
                yield return $"the judge has {Buffs(judge)}, a client {wrong}";
        }
        if (isUsable && !isCast)
            yield return "the rival never saw it";
        if (caster.CanMove && !match.Clients.TrueForAll(client => client.Core!.Players[0].CanMove))
            yield return "its user is held";
        if (Vector2.Distance(caster.Position, core.MyPlayer.Position) > 0.1f)
            yield return "its user is elsewhere";
        match.UntilOver();
        foreach (var line in match.Clients.SelectMany(client => match.Disagreements(client.Core!)))
            yield return line;

        static string Buffs(GameCore core) => string.Join(" | ", core.Players.Select(player => $"{player.SuperSkillId}: "
            + string.Join(' ', player.AbnormalityContainers.SelectMany(buffs => buffs.Abnormalities).Select(buff => buff.BuffID).Where(id => id > 0).Order())));
    }

    private static RemoteGameCore Replay(WiredMatch match)
    {
        var replayer = new GameReplayContext.Replayer(GameReplayContext.ParseProtobuf(match.Clients[0].Recorder.Publish().SerializeBinary()));
        var core = GameReplayComponent.CreateGame(replayer, Encoding.UTF8.GetString(LocalMatch.ReadMapFile(match.Room.map_id)));
        core.Start(core.PlayStart);
        while (replayer.Context.HasMessages)
        {
            // Four times as fast, and at half the frames.
            replayer.Update(8 / 60f);
            core.Update(8 / 60f);
        }
        core.Finish();
        core.Update(0);
        return core;
    }
}

/*
 * Stages one small local match per selectable skill, casts the skill by the same button events a
 * player would send, and takes a picture of the result. UseAll drives the loop: CreateMatch builds
 * the board and the three players, SetScene moves them and adds what the skill's condition asks
 * for, and Use casts and waits. The order matters, because the scene has to meet the condition
 * before the button goes down. The methods rely on the player order from CreateMatch: index 0
 * casts, 1 is the rival and 2 the friend.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;

namespace Kiv.Journeys.Skills;

/// <summary>Uses every skill that players can choose in a match. The sheet of the tour shows what each one looks like.</summary>
static class SkillJourneys
{
    /// <summary>
    /// SetScene and Use name their cells as fixed numbers up to column 6, so a smaller board would
    /// leave players or targets outside it.
    /// </summary>
    const int Columns = 9;
    const int Rows = 7;
    static readonly StCellCoord Home = new(3, 3);
    static readonly StCellCoord Ahead = new(6, 3);

    [Journey("SuperSkills")]
    static void Uses_every_super_skill(Driver game) => UseAll(game, ESkillClassType.kSuperSkill);

    [Journey("BasicSkills")]
    static void Uses_every_basic_skill(Driver game) => UseAll(game, ESkillClassType.kNormalSkill);

    /// <summary>
    /// Prepares the game once, then gives each skill a match of its own, so bubbles, states and
    /// cooldowns of one skill can't leak into the next picture. The usings end in reverse order:
    /// the frame hook goes first, then the view, then the match they both use.
    /// </summary>
    static void UseAll(Driver game, ESkillClassType type)
    {
        game.Prepare();
        foreach (var skill in SkillTable.Get()!.Rows.Where(row => row.CanSelectableSkill() && row.GetSkillClassType() == type))
        {
            using var match = CreateMatch(skill);
            using var view = new MatchView(game.Host, match.Core, new MatchViewOptions { StartsWithWholeBoard = true });
            using var ticks = game.Host.On(FramePhase.Match, () => match.Update(Driver.Frame));
            SetScene(game, match.Core, skill);
            Use(game, match.Core, skill);
            game.Shot(I18N.Get(SkillDescriptionTable.GetTableRow(skill.ID)!.Name)!);
        }
    }

    /// <summary>Puts a rival in front of the player, a friend behind, and everything else that the skill needs.</summary>
    static void SetScene(Driver game, SingleGameCore core, SkillTable.SkillData skill)
    {
        // Collects the effects of the whole chain, since a follow-up skill may need a bubble or a
        // trapped player that the first skill doesn't mention.
        var effects = SkillUtility.GetChainedSkills(skill.ID).Select(SkillTable.GetTableRow).SelectMany(step => step!.BuffID01)
            .Select(id => SkillBuffTable.GetTableRow(id).GetBuffType()).ToHashSet();
        // Here && binds before ||: a scope range of 2 brings the rival closer only for a skill
        // without charging, while the two listed effects do so regardless.
        var isClose = effects.Overlaps([EBuffType.kSpitoutRandom, EBuffType.kChangeSpeed]) || skill.GetScopeData(1).ScopeRange == 2 && !skill.IsChargingSkill();
        var condition = skill.GetSkillConditionType();
        // The rival stands at (4, 4) if the caster starts in a balloon, at (5, 3) for a close
        // skill and otherwise at (6, 3). The cells match core.Players by index.
        StCellCoord[] cells = [Home, condition == ESkillConditionType.kSelfInBubble ? Home.Offset(1, 1) : isClose ? Home.Offset(2, 0) : Ahead, new(1, 4)];
        for (var i = 0; i < cells.Length; i++)
            core.PerformSetPlayerPosition(core.Players[i], cells[i].Center, i == 0 ? StFacingAngle.Right : StFacingAngle.Down, stopped: true, ignorePass: true);
        if (condition == ESkillConditionType.kSelfInBubble)
            core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(core.Players[0]);
        else if (condition == ESkillConditionType.kMyTeamInBubble || effects.Contains(EBuffType.kTouch))
            core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(core.Players[effects.Contains(EBuffType.kTouch) ? 1 : 2]);
        // The bubble lies directly in front of the caster. Of its 2.4 seconds, 0.7 pass at the end
        // of this method and 0.9 more while a charging skill is held, so about 0.8 remain for the
        // cast.
        if (condition == ESkillConditionType.kCheckCanJump || effects.Overlaps([EBuffType.kRemoveBubble, EBuffType.kKickBubble, EBuffType.kBurst]))
        {
            var bubble = Bubble.Create(core, new()
            {
                Coordinate = Home.Offset(1, 0), Power = 1, CreatedTimestamp = core.CurrentTimestamp, ExpireGameTime = core.CurrentTime + 2.4f,
                OwnerUID = 1, Team = 1,
            });
            core.PerformPlaceBubble(core.TileAt(bubble.Coordinate)!, bubble, core.CurrentTimestamp);
        }
        game.Run(0.7f);
    }

    /// <summary>Uses the skill, and ends at the moment with the most to see.</summary>
    static void Use(Driver game, SingleGameCore core, SkillTable.SkillData skill)
    {
        var me = core.Players[0];
        me.SetFacingAngleForce(StFacingAngle.Right);
        core.Events.SendEvent(new UserSkillButtonDownEventData(me.UID, EInputType.kSuperSkillButton, skill.ID, 0));
        // The button has to stay down for at least a frame before the release is sent; a charging
        // skill is held for 0.9 seconds.
        game.Run(skill.IsChargingSkill() ? 0.9f : Driver.Frame);
        core.Events.SendEvent(new UserSkillButtonUpEventData(me.UID, EInputType.kSuperSkillButton, skill.ID,
            Ahead.Offset(0, skill.IsChargingSkill() ? -1 : 0)));
        // The use count proves that the cast was accepted. Without this wait, a refused skill
        // would still yield a picture, only of nothing.
        game.Until(() => me.PlayerSkillStatusInfos[skill.ID].UseCount > 0, atMost: 1, what: $"the cast of {skill.ID}");
        // BuffTime01 counts as waiting time only when the first step targets the caster and
        // another skill follows it.
        var windUp = skill.GetSkillEnemyType01().IsSelfTarget() && skill.NextSkillId01 > 0 ? skill.BuffTime01 : 0;
        // The delay is capped at 1000 ms. With a wind-up of 300 and a delay of 1500, the run lasts
        // (300 + 1000) ms + 0.15 s = 1.45 s.
        game.Run((windUp + Math.Min(skill.DelayTimeAfterCharging, 1000)).MsToSec() + 0.15f);
        var lays = SkillUtility.GetChainedSkills(skill.ID).Any(id => SkillTable.GetTableRow(id) is { ObjectID: > 0, ObjectSpeed: 0, ScopeRange: [0] });
        if (!lays && !me.HasPendingRide && me.Riding is EmptyVehicle)
            return;
        // Turns the player to the side. Otherwise the sign over the head would hide what is behind, and a ride is clearer from the side.
        core.Events.SendEvent(new UserMoveInputEventData(me.UID, true, 270));
        game.Run(lays ? 0.45f : 0.9f);
    }

    static LocalMatch CreateMatch(SkillTable.SkillData skill)
    {
        // With an odd number of columns, alternating by index gives a checkerboard; an even number
        // would give stripes.
        var tiles = new JsonArray([.. Enumerable.Range(0, Columns * Rows).Select(i => new JsonObject
        {
            ["visual"] = i % 2 == 0 ? "floor_a" : "floor_b", ["starting"] = true,
        })]);
        var match = new LocalMatch(new()
        {
            Mode = GameMode.GM_STANDARD,
            Map = JsonSerializer.SerializeToElement(new JsonObject { ["theme"] = "forest", ["rows"] = Rows, ["cols"] = Columns, ["tiles"] = tiles }),
            Players = [new(1) { IsMe = true, Skills = new(skill.ID, 0, 0, 0) { CooltimeSpecified = true } }, new(2, Team: 1), new(4)],
        });
        // Waits until no player is protected any more.
        while (match.Core.CurrentTime < 3)
            match.Update(Driver.Frame);
        return match;
    }
}

/*
 * Plays random matches of four and looks for anything that outlives its cause. Each round does
 * thirty random deeds, then stops and parts the players, waits until all should be over, and
 * compares three things: the old view against a new one, the players' state against neutral, and
 * their skills against those at the start. Errors logged by the match go into the same list of
 * faults, which must be empty at the end. The local functions share the match, the random numbers
 * and the isQuiet flag.
 */
using Kiv.Client.Match;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;

namespace Kiv.Client.Tests.View;

/// <summary>Skills, items, rides, traps, pops and revivals happen in any order. When all are over, no effect may be left.</summary>
public sealed class MixedEffectsTests
{
    /// <summary>
    /// Item ids that a deed may hand to a player.
    /// </summary>
    private static readonly int[] Items = [3012, 3013, 3014, 3016, 3017, 3025, 3026, 3038, 3040, 3057, 3058, 3059, 3060];

    [Theory]
    [InlineData(14)]
    [InlineData(15)]
    public void Whatever_meets_leaves_nothing_behind(int seed)
    {
        using var host = new ClientHost();
        ViewedMatch.LoadTables(host);
        // The only source of chance in the test, used for players, skills and deeds alike. An
        // added or removed draw changes all that follows, so a seed then stands for another match.
        var random = new Random(seed);
        List<string> faults = [];
        var isQuiet = false;
        // A deed takes at most 24/30 seconds of holding and 19/30 of waiting, so thirty take 43
        // seconds and a round about 60. Four rounds thus end well before the Duration of 500.
        using var match = new LocalMatch(new LocalMatchSettings
        {
            Mode = GameMode.GM_STANDARD, MapID = 1, Seed = (ulong)seed, Duration = 500,
            Players = [.. Enumerable.Range(0, 4).Select(i => new MatchPlayer(random.Next(1, 13), i % 2) { IsMe = i == 0, Skills = Draw(random), PetID = 1 })],
            Log = (message, error) => faults.Add($"{message}: {error}"),
        });
        var core = match.Core;
        using var view = new MatchView(host.Host, core);
        Run(3);
        // Remembered before the first deed, because some effects may swap skills for a time and
        // must give them back.
        var skills = core.Players.ToDictionary(player => player.UID, Skills);
        for (var round = 0; round < 4; round++)
        {
            List<string> deeds = [];
            isQuiet = false;
            for (var i = 0; i < 30; i++)
            {
                deeds.Add(DoAnything());
                Run(random.Next(2, 20) / 30f);
            }
            // Without this, whoever was told to walk would go on walking through the quiet time.
            foreach (var player in core.Players)
                core.Events.SendEvent(new UserMoveInputEventData(player.UID, false, 0));
            Part();
            isQuiet = true;
            // Long enough for what still runs to end; items are cleared in each of these frames,
            // so nobody picks up a new effect.
            Run(14);
            // A ride doesn't end with time, so those still riding are made to get out.
            foreach (var player in core.Players)
                if (player.Riding is not EmptyVehicle)
                    player.Role!.ProceedNext<Player.PlayerOutVehicleState>();
            Run(1.5f);
            // A view made now knows only the present state of the core. Where the old one differs
            // from it, the old one has kept something from an effect that is over.
            using var late = new MatchView(host.Host, core);
            Run(1.5f);
            var before = faults.Count;
            foreach (var player in core.Players)
            {
                var (stayed, came) = (ViewWords.Of(view, player), ViewWords.Of(late, player));
                faults.AddRange(stayed.Where(one => !Equals(one.Value, came[one.Key]))
                    .Select(one => $"{round} {player.UID} {one.Key}: who stayed sees {one.Value}, who comes {came[one.Key]}"));
                if (Leftovers(player) is { Length: > 0 } left)
                    faults.Add($"{round} {player.UID}: {left}");
                if (Skills(player) != skills[player.UID])
                    faults.Add($"{round} {player.UID}: skills {Skills(player)}, not {skills[player.UID]}");
            }
            // Stops after the first round whose checks fail, as later ones would start with its
            // leftovers, and adds the deeds that led there. Errors that were logged during the
            // deeds lie before the count, so they don't stop the rounds but still fail the test.
            if (faults.Count > before)
            {
                faults.Add(string.Join("; ", deeds));
                break;
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        void Run(float seconds)
        {
            // Whole frames only: 1.5 seconds make 90, and a fraction of a frame is cut off.
            for (var i = (int)(seconds * 60); i > 0; i--)
            {
                // ToList takes a copy, because the loop removes objects from the board while it
                // walks through them.
                if (isQuiet)
                    foreach (var item in core.GetTileObjects<ItemObject>().ToList())
                        core.RemoveAllTileObjects(item.Coordinate);
                match.Update(1 / 60f);
                host.Run(1, 1 / 60.0);
            }
        }

        // Sends each living player to a starting cell of their own, so that nobody touches another
        // during the quiet time. The dead are left to their respawn.
        void Part()
        {
            var cells = core.Startings;
            for (var i = 0; i < core.Players.Count; i++)
                if (core.Players[i].State is not Player.PlayerDeadState)
                    core.PerformSetPlayerPosition(core.Players[i], cells[i].Center, StFacingAngle.Down, stopped: true, ignorePass: true);
        }

        string DoAnything()
        {
            // The name carries the time at which the deed began, since using a skill lets time
            // pass before the text is returned.
            var player = core.Players[random.Next(core.Players.Count)];
            var name = $"{core.CurrentTime:0.0} {player.UID}";
            switch (random.Next(10))
            {
                // Half of all deeds are skills: 0 to 4 out of ten. The button is held for 1 to 24
                // thirtieths of a second while the match goes on, so the player may be hit or
                // moved before letting go. One release in four has no target.
                case < 5:
                    var button = (EInputType)random.Next((int)EInputType.kSuperSkillButton, (int)EInputType.kNormalSkill02Button + 1);
                    var skill = player.GetSkillIdFromInputType(button);
                    core.Events.SendEvent(new UserSkillButtonDownEventData(player.UID, button, skill, 0));
                    Run(random.Next(1, 25) / 30f);
                    var target = core.Players[random.Next(core.Players.Count)].TargetCoord;
                    core.Events.SendEvent(new UserSkillButtonUpEventData(player.UID, button, skill, random.Next(4) == 0 ? null : target));
                    return $"{name} uses {skill}";
                case 5:
                    core.Events.SendEvent(new UserMoveInputEventData(player.UID, true, 90 * random.Next(4)));
                    return $"{name} walks";
                case 6:
                    core.Events.SendEvent(new UserBubbleButtonDownEventData(player.UID));
                    return $"{name} bubble";
                case 7:
                    // May be the same player, who is then just put at the centre of their cell.
                    var other = core.Players[random.Next(core.Players.Count)];
                    if (player.State is not Player.PlayerDeadState)
                        core.PerformSetPlayerPosition(player, other.TargetCoord.Center, player.FacingAngle, stopped: true, ignorePass: true);
                    return $"{name} meets {other.UID}";
                case 8:
                    var item = Items[random.Next(Items.Length)];
                    if (player.CanTakeItem)
                        ItemObject.Create(core, item, core.NewItemUID()).Apply(player, 1);
                    return $"{name} takes {item}";
                // Only 9 is left here: a hit by a burst that comes from no bubble.
                default:
                    core.Events.SendEvent(new ReqPlayerHitBurstEventData(player, [], core.CurrentTimestamp));
                    return $"{name} gets wet";
            }
        }
    }

    /// <summary>
    /// Shuffles the available skills of each class and takes the first super skill and the first
    /// two normal ones, which therefore differ. The table must offer at least that many.
    /// </summary>
    private static GameCore.StSkillConfig Draw(Random random)
    {
        var (super, basic) = (Of(ESkillClassType.kSuperSkill), Of(ESkillClassType.kNormalSkill));
        return GameCore.StSkillConfig.CreateCustomizedCooltime(super[0], basic[0], basic[1], 0, 1.5f);

        int[] Of(ESkillClassType type) =>
        [
            .. SkillDescriptionTable.Get()!.Rows.Where(row => row.SkillAvailable && row.GetSkillClassType() == type)
                .Select(row => row.ID).OrderBy(_ => random.Next()),
        ];
    }

    /// <summary>
    /// Sorted, so that two texts are equal whenever the same skills sit on the same buttons, in
    /// whatever order the dictionary gives them.
    /// </summary>
    private static string Skills(Player player) =>
        string.Join(' ', player.PlayerSkillStatusInfos.Values.Select(skill => $"{skill.InputType}:{skill.SkillId}").Order()) + $" super {player.SuperSkillId}";

    /// <summary>
    /// Lists what still sets a player apart from one whom nothing has touched; an empty text means
    /// nothing. Levels are compared with the player's own stat levels, not with fixed numbers,
    /// since those may differ between characters.
    /// </summary>
    private static string Leftovers(Player player)
    {
        List<string> left = [];
        if (player.AbnormalityContainers.Count > 0)
            left.Add($"buffs of {string.Join(' ', player.AbnormalityContainers.Select(buffs => buffs.FromSkillId))}");
        if (player.State is not Player.PlayerNeutralState)
            left.Add($"is {player.State?.GetType().Name}");
        if (!player.CanHandleControl)
            left.Add("can't be steered");
        if (player.ActivedSkillList.Count > 0)
            left.Add("skills run");
        if (!player.CanInteraction || !player.CanTakeItem || !player.CanTouch)
            left.Add("can't touch");
        if (player.SpeedLevel != player.SpeedStatLevel || player.Power != player.PowerStatLevel || player.BubbleLevel != player.BubbleStatLevel)
            left.Add($"levels {player.SpeedLevel} {player.Power} {player.BubbleLevel}");
        return string.Join(", ", left);
    }
}

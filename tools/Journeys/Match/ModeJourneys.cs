using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Journeys.Match;

/// <summary>
/// Shows each mode at the moment that decides it, and its result. Even a new player must see which
/// player is theirs, what the goal is, and who leads.
/// </summary>
internal static class ModeJourneys
{
    [Journey("Match")]
    private static void Splash(Driver game) => Decide(game, "splash", "--mode 2001", match => Lead(match) >= 5);

    [Journey("Match")]
    private static void Duel(Driver game) => Decide(game, "duel", "--mode 102", match => Lead(match) >= 1);

    [Journey("Match")]
    private static void Free_for_all(Driver game) => Decide(game, "free", "--mode 1001 --map 9", match => Lead(match) >= 4);

    [Journey("Match")]
    private static void Last_team_dry(Driver game) => Decide(game, "dry", "--mode 2103", match => Living(match) <= 7, shielded: 60);

    [Journey("Match")]
    private static void Bounty(Driver game) => Decide(game, "bounty", "--mode 2201", match => Lead(match) >= 14);

    [Journey("Match")]
    private static void Pearls(Driver game) => Decide(game, "pearls", "--mode 302", match => Lead(match) >= 7);

    [Journey("Match")]
    private static void Acorns(Driver game) => Decide(game, "acorns", "--mode 2205", match => Lead(match) >= 2 && IsCarried(match));

    [Journey("Match")]
    private static void Ball(Driver game) => Decide(game, "ball", "--mode 2206", match => Lead(match) >= 1 && IsCarried(match));

    [Journey("Match")]
    private static void Sandbars(Driver game) => Decide(game, "sandbars", "--mode 1002", match => Lead(match) >= 90);

    [Journey("Match")]
    private static void Survival(Driver game) => Decide(game, "survival", "--mode 2101 --level 1", match => match.Core.CurrentTime > 77, shielded: 75);

    [Journey("Match")]
    private static void Survival_in_pairs(Driver game) => Decide(game, "pairs", "--mode 2102 --level 1", match => match.Core.CurrentTime > 42, shielded: 40);

    [Journey("Match")]
    private static void Sticky_tag(Driver game) => Decide(
        game, "tag", "--mode 2302", match => match.Core.Players.Count(IsHunter) >= 4 || match.Core.CurrentTime > 45);

    [Journey("Match")]
    private static void Worms(Driver game) => Decide(game, "worms", "--mode 309", match => Lead(match) >= 4);

    [Journey("Match")]
    private static void Moles(Driver game) => Decide(game, "moles", "--mode 308", match => Lead(match) >= 2);

    [Journey("Match")]
    private static void Holding_out(Driver game) => Decide(game, "hold out", "--mode 701", match => match.Core.CurrentTime > 20, shielded: 22);

    [Journeys]
    private static IEnumerable<Journey> The_winners_are_shown_to_who_watches() =>
        from mode in new (int Id, string Name, string Watch)[]
        {
            (2101, "all", "COMMON:WORD_OBSERVE_MATCH"), (2102, "pairs", "COMMON:WORD_OBSERVE_TEAM_BUTTON"),
            (2103, "teams", "COMMON:WORD_OBSERVE_TEAM_BUTTON"),
        }
        select new Journey(new("Match"), $"Is_out_and_sees_who_wins_among_{mode.Name}", game =>
        {
            var match = new PlayedMatch(game, $"--mode {mode.Id}", PlayedMatch.Quiet);
            match.WaitForStart();
            game.Run(1);
            var winner = match.Core.Players.Last();
            match.Pop(match.Me, killer: winner);
            game.Click(mode.Watch);
            foreach (var player in match.Core.Players.FindAll(player => player.Team != winner.Team && !player.IsMe))
                match.Pop(player, killer: winner);
            game.Until(() => !match.Stage.Presentation.IsActivated);
            game.Run(1);
            game.Shot($"winner of {mode.Name}");
            game.Check(!match.Stage.View.Players.ShowsSigns, "no name covers the result");
        });

    [Journey("Match")]
    private static void King(Driver game) => Decide(game, "king", "--mode 801", match => match.Core.CurrentTime > 45 && HasKing(match));

    [Journey("Rules")]
    private static void Meets_the_king(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 801", PlayedMatch.Quiet);
        match.WaitForStart();
        game.Until(() => match.Core.Players.Exists(static player => player.HasPolymorphBuff));
        var king = match.Core.Players.Find(static player => player.HasPolymorphBuff)!;
        if (king != match.Me)
            Put(match, match.Me, king.TargetCoord.Offset(king.TargetCoord.X > 0 ? -1 : 1, 0));
        game.Run(2.5f);
        game.Shot("the king");
    }

    [Journey("Rules")]
    private static void Sees_the_leader_and_themselves_in_a_corner_and_a_balloon_in_the_top_row(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2201", PlayedMatch.Quiet);
        match.WaitForStart();
        var rival = match.Core.Players.Find(player => player.Team != match.Me.Team)!;
        Put(match, rival, new(match.Core.Width - 1, 0));
        Put(match, match.Me, new(0, 0));
        match.Pop(match.Core.Players.FindLast(player => player.Team == match.Me.Team)!, rival);
        game.Run(1.5f);
        game.Shot("the leader");
        var guides = match.Stage.View.Guides;
        var leader = match.Stage.View.Players.Find(rival.UID)!.Motion.Position;
        game.Equal(leader, guides.FindTarget(guides.FindEdge(leader)));
        var other = match.Core.Players.Find(player => player != match.Me && player != rival)!;
        Put(match, other, new StCellCoord(guides.FindEdge(leader)));
        game.Run(1);
        game.Shot("somebody below the arrow to the leader");
        game.Equal(leader, guides.FindTarget(guides.FindEdge(leader)));
        Put(match, rival, new(match.Core.Width / 2, match.Core.Height - 1));
        Put(match, match.Me, new(4, match.Core.Height - 1));
        game.Run(0.8f);
        match.Core.Events.SendEvent(new SendInGameEmojiEventData(match.Me.UID, 1, match.Me.CharacterType, withSound: false));
        game.Run(0.5f);
        game.Shot("a balloon");
        Put(match, match.Me, new(match.Core.Width / 2, match.Core.Height - 1));
        var time = match.Core.CurrentTime;
        match.Core.Events.SendEvent(new AirPlaneStartEventData(
            [new(3009, new(match.Core.Width / 2, match.Core.Height - 2), time + 0.7f)], match.Core.CurrentTimestamp));
        game.Run(0.9f);
        match.Pop(rival, match.Me);
        game.Run(0.7f);
        game.Shot("news and an aeroplane");
    }

    [Journey("Rules")]
    private static void Sees_that_the_last_splash_has_begun_and_goes_on(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2201", PlayedMatch.Quiet);
        match.WaitForStart();
        match.SkipUntil(() => match.Core.EnabledFeverMode);
        Put(match, match.Me, new(match.Core.Width / 2, match.Core.Height - 2));
        game.See("GOAL:BOUNTY_FEVER");
        game.Run(1);
        game.Shot("the last splash begins");
        game.Run(6);
        game.Shot("the last splash goes on");
    }

    [Journeys]
    private static IEnumerable<Journey> Signs_stand_over_the_heads() =>
        from match in new (string Name, string Mode)[] { ("4_v_4", "2204 --map 4"), ("survival", "2101"), ("the_king", "801") }
        select new Journey(new("Rules"), $"Reads_who_is_who_in_the_middle_of_{match.Name}", game =>
        {
            var played = new PlayedMatch(game, $"--mode {match.Mode}");
            played.HandOver();
            for (var moment = 1; moment <= 4; moment++)
            {
                played.SkipUntil(() => played.Core.PlayTime > 25 * moment);
                game.Run(2);
                game.Shot($"moment {moment}");
                foreach (var player in played.Stage.View.Players.All)
                    game.Check(!player.IsVisible || player.IsDead || player.Player.IsUnseen || player.Sign is { IsShown: true, Name.IsShown: true },
                        "every player has a name");
            }
        });

    [Journey("Rules")]
    private static void Learns_what_the_number_over_a_player_means_when_it_first_grows(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2201", PlayedMatch.Quiet);
        match.WaitForStart();
        game.Run(1);
        game.Check(!game.IsShown("TUTORIAL_02:MSG_GAMETIP_EVENT_13"));
        match.Pop(match.Core.Players[^1], match.Me);
        // The hints about the start and about the first pop come before.
        game.See("TUTORIAL_02:MSG_GAMETIP_EVENT_13", atMost: 9);
        game.Run(0.5f);
        game.Shot("the number");
        var sign = match.Stage.View.Players.Find(match.Me.UID)!.Sign.Worth;
        game.Equal(1, sign.Rank, "the crown of the player who is worth most");
        match.Pop(match.Me, match.Core.Players[^1]);
        game.Run(0.5f);
        game.Equal(0, sign.Rank, "the bounty is gone, and the crown, too");
    }

    [Journey("Rules")]
    private static void Is_told_when_left_and_right_are_swapped(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2001", PlayedMatch.Quiet);
        match.WaitForStart();
        game.Run(1);
        match.Core.AppendBuffs(match.Me, skillId: 0, EBuffGoodness.kBad, duration: 2, match.Core.CurrentTimestamp, EBuffType.kReverseController);
        game.See("INGAMEUI:MSG_REVERSED");
        game.Run(0.5f);
        game.Shot("reversed");
        game.Run(2);
        game.Check(!game.IsShown("INGAMEUI:MSG_REVERSED"));
    }

    [Journey("Rules")]
    private static void Hushed_buttons_have_one_message_each_and_an_invisible_rival_vanishes(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2001", PlayedMatch.Quiet);
        match.WaitForStart();
        game.Run(5);
        var rival = match.Core.Players.First(player => player.Team != match.Me.Team);
        Put(match, rival, match.Me.TargetCoord);
        const int Hush = 1011011;
        match.Core.SetupPlayerSkills(rival, GameCore.StSkillConfig.CreateTableBased(Hush, 0, 0, 0) with
        {
            CooltimeSpecified = true, SuperSkillLeadtimeInSec = 0,
        });
        game.Equal(PlayerResultType.kSuccess, rival.TryCastSkill(Hush));
        game.Until(() => match.Me.HasSilenceBuff, atMost: 2);
        game.Run(0.5f);
        game.Shot("hushed");
        game.Check(match.Stage.Presentation.Pad!.PadController.Model.Skills.All(static button => !button.Forbidden || !button.Cooling),
            "one message on each button");
        const int Robe = 2020011;
        match.Core.SetupPlayerSkills(rival, GameCore.StSkillConfig.CreateTableBased(0, Robe, 0, 0) with
        {
            CooltimeSpecified = true, BasicSkill1LeadtimeInSec = 0,
        });
        Put(match, rival, match.Me.TargetCoord + (0, 2));
        game.Run(0.5f);
        game.Equal(PlayerResultType.kSuccess, rival.TryCastSkill(Robe));
        game.Run(0.5f);
        game.Shot("rival vanishes");
        match.Pop(match.Me, rival);
        game.Until(() => !rival.HasGhostCapeBuff, atMost: 8);
        game.Run(0.15f);
        game.Shot("rival reappears");
    }

    /// <summary>A player who notices it can answer by a click on the other side, as with the keys.</summary>
    [Journey("Rules")]
    private static void Clicks_lead_to_the_other_side_while_left_and_right_are_swapped(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2001", PlayedMatch.Quiet);
        match.WaitForStart();
        foreach (var thing in match.Core.GetTileObjects<TileObjectBase>().ToList())
            match.Core.RemoveObjectFromTile(match.Core.TileAt(thing.Coordinate), thing, isRemoveInMatch: true);
        var start = new StCellCoord(match.Core.Width / 2, match.Core.Height / 2);
        Put(match, match.Me, start);
        game.Run(1);
        ClickAt(start + (3, 0));
        game.Run(0.2f);
        match.Core.AppendBuffs(match.Me, skillId: 0, EBuffGoodness.kBad, duration: 8, match.Core.CurrentTimestamp, EBuffType.kReverseController);
        game.Until(() => match.Me.TargetCoord.X < start.X);
        Put(match, match.Me, start);
        ClickAt(start + (-2, 1));
        game.Run(2);
        game.Equal(start + (2, -1), match.Me.TargetCoord);

        void ClickAt(StCellCoord cell) => game.Tell(game.ClickAt(match.Stage.Presentation.View.ToCanvas(cell.Center)));
    }

    [Journey("Rules")]
    private static void Takes_the_vaccine(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2302", PlayedMatch.Quiet);
        match.WaitForStart();
        match.SkipUntil(() => match.Core.Players.Exists(IsHunter));
        foreach (var leaver in match.Core.Players.FindAll(player => player != match.Me && !IsHunter(player)))
            match.Core.RemovePlayer(leaver);
        ItemObject? vaccine = null;
        game.Until(() => (vaccine = match.Core.GetTileObjects<ItemObject>().FirstOrDefault(item => item.ItemID == ItemObject.VaccineItemID)) != null);
        game.Run(1);
        game.Shot("vaccine");
        Put(match, match.Me, vaccine!.Coordinate);
        game.Run(1.5f);
        game.Check(match.Me.HasInvincible, "the user safe from hunters");
        game.Shot("vaccinated");
    }

    [Journey("Rules")]
    private static void Wins_as_one_of_the_last_runners(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2302", PlayedMatch.Quiet);
        match.WaitForStart();
        game.Until(() => match.Core.Players.Exists(IsHunter), atMost: 10);
        game.Run(0.5f);
        game.Shot("dark");
        foreach (var runner in match.Core.Players.FindAll(static player => !IsHunter(player)).OrderBy(static player => player.IsMe))
        {
            game.Until(() =>
            {
                match.Core.Players.FindAll(IsHunter).ForEach(hunter => match.Core.TouchPlayer(hunter, runner, isByBody: true));
                return IsHunter(runner) || match.Match.IsOver;
            });
        }
        game.See("RESULT:MSG_TAG_LAST_RUNNER");
        game.Run(1);
        game.Shot("one of the last runners");
    }

    [Journey("Match")]
    private static void Three_lives(Driver game) => Decide(game, "lives", "--mode 2301", match => match.Core.CurrentTime > 60);

    [Journey("Match")]
    private static void Leaves_tag_by_an_exit(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2302", PlayedMatch.Quiet);
        var exit = StCellCoord.InvalidCoord;
        match.Core.Events.RegisterEventCallback<ZombieWarpStateChangedEventData>(opened => exit = opened.Coord);
        match.WaitForStart();
        match.SkipUntil(() => match.Match.TimeLeft < match.Core.GameModeConfig.ScoringZombieWarpStartBefore + 0.5f);
        game.Until(() => exit != StCellCoord.InvalidCoord);
        game.Run(0.5f);
        game.See("GOAL:ROLE_ESCAPING");
        game.Shot("exits open");
        Put(match, match.Me, exit.Offset(exit.X > 0 ? -1 : 1, 0));
        game.Run(1.5f);
        game.Shot("exit");
        Put(match, match.Me, exit);
        game.Run(1);
        game.Check(match.Me.State is Player.PlayerDeadState, "the user off the board");
        game.Equal(EPlayerAnimState.kWin, match.Stage.View.Players.Find(match.Me.UID)!.Figure.State);
        game.Shot("escaped");
    }

    private static void Put(PlayedMatch match, Player player, StCellCoord cell) =>
        match.Core.PerformSetPlayerPosition(player, cell.Center, StFacingAngle.Down, stopped: true, ignorePass: true);

    /// <param name="shielded">How many seconds the user can't be trapped. Otherwise they would only watch the decisive moment.</param>
    private static void Decide(Driver game, string name, string options, Func<PlayedMatch, bool> isDeciding, uint shielded = 0)
    {
        var match = new PlayedMatch(game, options);
        match.HandOver();
        if (shielded > 0)
            match.Me.ApplySpawnBarrier(shielded * 1000);
        // The picture needs a moment in which the user is on the board. While the user waits to return, the match might end.
        match.SkipUntil(() => (isDeciding(match) && match.Me.State is Player.PlayerNeutralState) || match.Match.TimeLeft < 20);
        game.Run(1.2f);
        var info = match.Stage.Presentation.Info;
        game.Until(() => !info.RebirthUIHolder.GetProxyData<ProxyData_RebirthUI>()!.RebirthUIActive);
        game.See(info.GoalEnd.Value!);
        game.Shot(name);
        match.SkipUntil(static () => false);
        game.Until(() => !match.Stage.Presentation.IsActivated);
        game.Run(3);
        game.Shot($"{name} result");
        game.See("RESULT:WORD_AGAIN");
    }

    private static int Lead(PlayedMatch match) => match.Core.TryGetScoreInfo(out var scores) ? (int)scores!.TeamScoreMap.Values.Max() : 0;

    private static int Living(PlayedMatch match) => match.Core.Players.Count(static player => player.State is not Player.PlayerDeadState);

    private static bool HasKing(PlayedMatch match) => match.Core.GetPlayerByUID(match.Core.CurrentRezozeroPlayerUID) is { State: Player.PlayerNeutralState };

    private static bool IsCarried(PlayedMatch match) => match.Core.Players.Exists(static player => player.HasFlag);

    private static bool IsHunter(Player player) => player.HasZombiePolymorphBuff;
}

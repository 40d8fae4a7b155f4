using System.Numerics;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Tables.Skills;

namespace Kiv.Journeys.Match;

internal static class PlayJourneys
{
    [Journey("Match")]
    private static void Learns_the_keys_once(Driver game)
    {
        var match = new PlayedMatch(game, "--seconds 25", PlayedMatch.Quiet);
        game.Run(1.3f);
        game.See("GAMEMODE:RULE_SPLASH2");
        game.Shot("countdown");
        match.WaitForStart();
        game.PressPointer();
        game.Release();
        game.See("DEVICE:WORD_CLICK");
        game.Run(0.3f);
        game.Shot("controls for the mouse");
        match.Core.SetPlayerPosition(match.Me, new StCellCoord(5, 0).Center);
        game.Run(0.4f);
        game.Shot("hint below the board");
        game.Check(IsHintBelow(match.Me), "the hint leaves the lowest row free");
        game.Key(Key.Escape);
        game.See("MM_POPUP:WORD_PAUSE");
        game.Run(0.4f);
        game.Shot("leave");
        game.Click("Stay");
        game.Run(1);
        game.Key(Key.Escape);
        game.Run(3);
        game.Shot("paused again");
        game.Check(game.Host.Clock.IsPaused, "Escape ends the countdown");
        game.Click("Stay");
        game.Until(() => !game.Host.Clock.IsPaused, atMost: 5);
        game.Press(Key.Left);
        game.Run(0.2f);
        game.Tell(new KeyEvent(Key.Left, IsDown: false));
        game.See("INGAMEUI:WORD_TIME_UP", atMost: 30);
        game.Shot("time up");
        game.See("RESULT:WORD_AGAIN", atMost: 10);
        game.Run(0.4f);
        game.Shot("table");
        game.Click("Again");
        match.WaitForStart();
        game.Run(0.5f);
        // The player has clicked on the button, but walks with keys.
        game.See(new GameKeys().NameOfMoving(Device.Keys));
        game.Shot("controls for the keys");

        bool IsHintBelow(Player player)
        {
            var corners = new Vector3[4];
            game.Find("INGAMEUI:WORD_HOW_MOVE").Object.Get<UiRect>()!.GetWorldCorners(corners);
            return corners[1].Y < match.Stage.Presentation.View.ToCanvas(player.TargetCoord.Center - new Vector2(0, 0.5f)).Y;
        }
    }

    [Journey("Match")]
    private static void Drops_a_bubble_by_mouse_and_clicks_the_way_out_of_the_trap(Driver game)
    {
        const int Pin = 2002011;
        game.ClickPointer();
        var match = new PlayedMatch(game, "--seconds 90", plan =>
        {
            var players = PlayedMatch.Quiet(plan).Players;
            return plan with { Players = [players[0] with { Skill1 = Pin }, .. players.Skip(1)] };
        });
        match.WaitForStart();
        game.Run(0.5f);
        game.Shot("right click");
        match.SkipUntil(() => match.Me.TryGetSkillAvailability(Pin, out _, out var ratio) && ratio >= 1);
        game.RightClick();
        game.Until(() => match.Me.IsInBalloonState);
        game.See("SKILL:NAME_PIN");
        game.Run(0.5f);
        game.Shot("way out");
        game.Click("GamePadView/skill2");
        game.Until(() => !match.Me.IsInBalloonState, atMost: 1);
    }

    [Journey("Match")]
    private static void Shares_a_machine_with_a_friend(Driver game)
    {
        var keys = new GameKeys
        {
            Left = [Key.J], Right = [Key.L], Up = [Key.I], Down = [Key.K],
            Bubble = [Key.RightShift], BasicSkill1 = [Key.Comma], BasicSkill2 = [Key.Period], SuperSkill = [Key.Slash],
        };
        var match = new PlayedMatch(game, "--mode 2003 --map 10", plan =>
        {
            var players = PlayedMatch.Quiet(plan).Players;
            var letters = new GameKeys { Left = [Key.A], Right = [Key.D], Up = [Key.W], Down = [Key.S] };
            return plan with { Players = [players[0] with { Skill2 = 0, Keys = letters }, players[1] with { Keys = keys }, .. players.Skip(2)] };
        });
        match.WaitForStart();
        // A touch screen shows the position of the stick.
        game.Tell(new TouchEvent(1, TouchPhase.Began, new Vector2(20, 20)));
        game.Tell(new TouchEvent(1, TouchPhase.Ended, new Vector2(20, 20)));
        game.Press(Key.J);
        var start = match.Core.Players[1].Position;
        game.Run(1);
        game.Key(Key.S);
        game.See("W A S D");
        game.Check(match.Core.Players[1].Position.X < start.X - 0.5f, "the friend walks");
        game.Shot("two people");
    }

    [Journey("Match")]
    private static void Plays_against_a_friend_on_the_same_screen(Driver game)
    {
        game.Hands = Hands.Mouse;
        var match = new PlayedMatch(game, "--seconds 14", plan => AgainstFriend(PlayedMatch.Quiet(plan)) with { SuperSkills = [1101011, 1102011] });
        var (stage, friend) = (match.Stage, match.Core.Players[2]);
        game.Run(1.3f);
        game.Check(stage.View.Players.Find(0)!.Sign.IsShown && stage.View.Players.Find(2)!.Sign.IsShown, "names from the start");
        game.Shot("countdown");
        match.WaitForStart();
        game.Pad(PadButton.West);
        game.Key(Key.Left);
        game.Tell(new PadConnectionEvent(1, IsConnected: true));
        game.Tell(new PadConnectionEvent(1, IsConnected: false));
        game.Check(game.Host.Input.UsesPad, "the buttons keep the names of the user's pad");
        game.Run(0.5f);
        game.Shot("two people with arrows");
        game.Key(Key.Escape);
        game.See("MM_POPUP:WORD_PAUSE");
        game.Run(0.4f);
        game.Key(Key.Right);
        game.Key(Key.Return);
        game.Run(4);
        game.Check(game.Host.Clock.IsPaused, "the friend's keys choose nothing");
        game.Click("Stay");
        game.Until(() => !game.Host.Clock.IsPaused, atMost: 5);
        match.Pop(match.Me, killer: friend);
        game.Run(3);
        game.Check(!game.IsShown("INGAMEUI:MSG_CHOOSE_SKILL"), "nobody chooses, because the friend could not");
        game.Shot("waits to return");
        game.See("RESULT:WORD_AGAIN", atMost: 30);
        game.See("RESULT:WORD_OVER");
        game.Run(0.4f);
        game.Key(Key.Return);
        game.Shot("one has won");
        game.Click("Again");
        game.Check(match.Stage != stage && match.Core.Players.Count(player => player.Team != match.Me.Team) > 0);
    }

    [Journey("Match")]
    private static void Leaves_the_board_to_the_friend_who_is_still_in(Driver game)
    {
        game.Hands = Hands.Mouse;
        var match = new PlayedMatch(game, "--mode 2101", plan => AgainstFriend(PlayedMatch.Quiet(plan)));
        game.Run(1.3f);
        game.Shot("countdown of sixteen");
        match.WaitForStart();
        game.Until(() => match.Core.TryPop(match.Me), atMost: 5);
        game.Run(4);
        game.Check(!game.IsShown("COMMON:WORD_OBSERVE_MATCH"));
        game.Shot("the friend plays on");
        match.Core.TryPop(match.Core.Players[2]);
        game.See("COMMON:WORD_OBSERVE_MATCH");
        foreach (var rival in match.Core.Players.Skip(4).ToList())
            match.Pop(rival, killer: match.Core.Players[3]);
        match.Pop(match.Core.Players[1], killer: match.Core.Players[3]);
        game.See("RESULT:WORD_OVER");
        game.Run(1);
        game.Shot("both have lost");
    }

    /// <summary>The third player gets the arrow keys, and Return for bubbles.</summary>
    private static MatchPlan AgainstFriend(MatchPlan plan)
    {
        var arrows = new GameKeys
        {
            Left = [Key.Left], Right = [Key.Right], Up = [Key.Up], Down = [Key.Down],
            Bubble = [Key.Return], BasicSkill1 = [Key.Comma], BasicSkill2 = [Key.Period], SuperSkill = [Key.Slash],
        };
        return plan with
        {
            Keys = new() { Left = [Key.A], Right = [Key.D], Up = [Key.W], Down = [Key.S] },
            Players = [.. plan.Players.Select((player, i) => i == 2 ? player with { Keys = arrows } : player)],
        };
    }

    [Journey("Match")]
    private static void Comes_back_with_another_skill(Driver game)
    {
        const int Whirlpool = 1023011, LeavesWhirlpool = 1023013;
        int[] skills = [.. Enumerable.Range(0, 12).Select(i => 1101011 + 1000 * i)];
        var match = new PlayedMatch(game, "", plan => PlayedMatch.Quiet(plan) with { SuperSkills = skills });
        match.WaitForStart();
        game.Run(1);
        var readyAt = match.Me.PlayerSkillStatusInfos[match.Me.SuperSkillId].CanUseAfter;
        // A whirlpool replaces the skill on the button. It disappears when its owner is popped.
        match.Core.Events.SendEvent(new EffectOfSkillEventData(match.Me.UID, Whirlpool, 1, match.Me.TargetCoord,
            SkillScopes.Calculate(match.Core, SkillTable.GetTableRow(Whirlpool)!, match.Me.TargetCoord, EDirectionType.kNone, 1)));
        game.Until(() => match.Me.SuperSkillId == LeavesWhirlpool);
        match.Pop(match.Me, killer: match.Core.Players[2]);
        game.See("INGAMEUI:MSG_CHOOSE_SKILL");
        game.Key(Key.E);
        game.Equal(1102011, match.Me.SuperSkillId);
        game.Run(0.6f);
        game.Shot("choice");
        // In a slow frame, both presses come at once.
        game.Tell(new KeyEvent(Key.Q, true), new KeyEvent(Key.Q, false), new KeyEvent(Key.Q, true), new KeyEvent(Key.Q, false));
        game.See("2/2");
        game.Until(() => match.Me.State is not Player.PlayerDeadState);
        game.Equal(1112011, match.Me.SuperSkillId);
        game.Check(MathF.Abs(readyAt - match.Me.PlayerSkillStatusInfos[1112011].CanUseAfter) < 0.01f, "another skill isn't ready any sooner");
    }

    [Journey("Match")]
    private static void Earns_honours_in_the_last_phase(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 101 --seconds 32", PlayedMatch.Quiet);
        match.WaitForStart();
        game.See("GOAL:SPLASH_FEVER");
        foreach (var rival in match.Core.Players.Where(player => player.Team != match.Me.Team).Take(2).ToList())
            match.Pop(rival, killer: match.Me);
        game.See("HONOR:NAME_DOUBLE");
        game.Run(1);
        game.Shot("fever");
    }

    [Journeys]
    private static IEnumerable<Journey> The_last_phase_is_announced() =>
        from mode in new (int Id, string Name, string Text, uint Points)[]
        {
            (102, "duel", "GOAL:SPLASH_FEVER", 2), (308, "moles", "GOAL:MOLES_FEVER", 2), (2201, "bounty", "GOAL:BOUNTY_FEVER", 2),
            (2301, "lives", "GOAL:FEVER", 1),
        }
        select new Journey(new("Match"), $"Learns_what_pops_count_at_the_end_of_{mode.Name}", game =>
        {
            var match = new PlayedMatch(game, $"--mode {mode.Id} --seconds 32", PlayedMatch.Quiet);
            match.WaitForStart();
            game.See(mode.Text);
            game.Run(0.5f);
            game.Shot($"the last phase of {mode.Name}");
            match.Pop(match.Core.Players.Find(player => player.Team != match.Me.Team)!, killer: match.Me);
            game.Run(0.4f);
            game.Equal(mode.Points, match.Core.GetUserScore(match.Me.UID));
            game.Shot($"the end of {mode.Name}");
        });

    [Journey("Match")]
    private static void Turns_into_a_hunter(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2302", plan => plan with { Players = [plan.Players[0] with { AILevel = 0 }, .. plan.Players.Skip(1)] });
        game.Run(1.5f);
        game.Shot("tag countdown");
        match.WaitForStart();
        // It is chance whom the hunters catch by themselves, so the journey puts the player beside a hunter.
        match.SkipUntil(() =>
        {
            if (!match.Me.HasZombiePolymorphBuff && match.Core.Players.Find(static player => player.HasZombiePolymorphBuff) is { } hunter)
                match.Core.PerformSetPlayerPosition(match.Me, hunter.Position, match.Me.FacingAngle, stopped: true, ignorePass: true);
            return match.Me.HasZombiePolymorphBuff;
        });
        game.See("GOAL:ROLE_HUNTER");
        game.Run(1);
        game.Shot("hunter");
        game.Until(() => !game.IsShown("GOAL:ROLE_HUNTER"));
        match.Pop(match.Me, match.Core.Players.Find(player => player != match.Me)!);
        match.SkipUntil(() => match.Me.State is not Player.PlayerDeadState);
        game.See("GOAL:ROLE_HUNTER");
        game.Shot("hunter who is back");
        game.Check(match.Me.HasDisableMove, "a hunter who is back waits again, which the card explains");
    }

    [Journey("Match", Width = 1280, Height = 960)]
    private static void Opens_the_map_of_a_large_board(Driver game)
    {
        var match = new PlayedMatch(game, "--mode 2101", PlayedMatch.Quiet);
        game.Run(1.5f);
        game.Shot("whole board");
        game.Check(SeesAll());
        match.WaitForStart();
        game.Check(!SeesAll(), "a camera that is with the player when the match begins");
        match.SkipUntil(() => match.Core.CurrentTime > 53);
        game.Run(1);
        game.Click("MinimapUIHolder/Swap");
        game.Until(() => game.IsShown("CentermapUIHolder/Swap") && !game.IsShown("MinimapUIHolder/Swap"), atMost: 1);
        game.Shot("large map");
        game.Click("CentermapUIHolder/Swap");
        game.See("INGAMEUI:MSG_IN_TIDE", atMost: 20);
        game.Shot("in the tide");
        match.SkipUntil(() => match.Me.State is Player.PlayerDeadState);
        game.Until(() => !game.IsShown("INGAMEUI:MSG_IN_TIDE"), atMost: 0.2f);
        game.See("GAMEMODE:WORD_SURVIVAL_DESC_4");
        game.Run(0.5f);
        game.Shot("taken by the tide");

        bool SeesAll() => match.Stage.View.Camera is var camera
            && camera.ContainsPoint(Vector2.Zero) && camera.ContainsPoint(new Vector2(match.Core.Width, match.Core.Height));
    }

    [Journey("Match")]
    private static void Tunes_the_stick(Driver game)
    {
        game.Hands = Hands.Mouse;
        var match = new PlayedMatch(game, "");
        match.WaitForStart();
        var pad = match.Stage.Presentation.Pad!;
        using var editor = new GamePadEditor(game.Host, pad);
        game.Click("PadSetting");
        game.Click("Rows@kCenterX.Slider");
        game.Check(pad.PadController.Joystick.Desc.AnchorPoint.X is > 0.4f and < 0.6f);
        game.Shot("pad editor");
        game.Click("ApplyDefault");
        game.Equal(StickDescription.Default, pad.PadController.Joystick.Desc);
    }
}

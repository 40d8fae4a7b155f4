using Kiv.Client.Match;
using Kiv.Client.Util;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using R3;

namespace Kiv.Journeys.Match;

/// <summary>Shows parts of the match screen that only servers, replays and lessons use.</summary>
internal static class HostJourneys
{
    [Journey("Match")]
    private static void Pays_for_skills_left_handed_while_a_win_is_called(Driver game)
    {
        game.Hands = Hands.Mouse;
        game.Prepare();
        DevicePreferences.Instance.InterfaceHandedType = DevicePreferences.EHandedType.kLeftHanded;
        var estimates = new Subject<SCMatchWinningEstimate>();
        var coin = JOVResources.Load<Sprite>("UI/Icon/coin");
        var darts = 1;
        using var match = Present(game, new()
        {
            Server = new(estimates, Observable.Never<SCMatchAchieveHonor>(), Observable.Never<SCQuitMatch>()),
            Pad = new()
            {
                BasicSkill1 = new(Cost: new(MatchPlan.Default.Players[0].Skill1, static () => 0, static () => 30, static () => 90) { AlterIcon = coin }),
                BasicSkill2 = new(Cost: new(MatchPlan.Default.Players[0].Skill2, () => darts, static () => 3, static () => 10) { AlterIcon = coin }),
            },
        });
        match.Pad!.SetProhibitionMark(GamepadComponentType.kSuperSkill, true);
        estimates.OnNext(new() { type = WinningNoticeType.WNT_WINNING, winning_team = 0, winning_estimate_ts = 9000 });
        game.Hover("skill2");
        game.See("SKILL:DESC_PIN");
        game.Run(0.5f);
        game.Shot("costs");
        darts = 0;
        game.Run(0.5f);
        game.Shot("last one used");
    }

    [Journey("Match")]
    private static void Looks_for_no_super_skill_where_the_room_has_switched_them_off(Driver game)
    {
        game.Prepare();
        using var match = Present(game, new() { Pad = new() { SuperSkill = new(IsLocked: true) } }, "--mode", "2101");
        game.Check(game.IsShown("skill1") && !game.IsShown("INGAMEUI:MSG_FIND_SUPER_SKILL"));
        game.Shot("super skills are off");
    }

    [Journey("Match")]
    private static void Finds_a_super_skill(Driver game)
    {
        game.Prepare();
        using var match = Present(game, new(), "--mode", "2101");
        game.Check(!match.Pad!.PadController.Model.Skills[0].TipShown, "nothing covers the board before a press");
        game.Shot("no super skill yet");
        game.Key(Key.D3);
        game.See("INGAMEUI:MSG_FIND_SUPER_SKILL");
        Find(1006011);
        game.Check(game.IsShown("SKILL:DESC_WATER_BEAM") && game.IsShown("Called"));
        game.Run(2);
        Find(1003011);
        game.Check(!game.IsShown("Called"), "only the first find has a message");
        game.Key(Key.D3);
        match.Pad.SetProhibitionMark(GamepadComponentType.kSuperSkill, true);
        game.Until(() => game.IsShown("Called"), atMost: 40);
        game.Run(0.3f);
        game.Shot("ready again, though forbidden for now");
        game.Until(() => !game.IsShown("Called"), atMost: 2);

        void Find(int skill)
        {
            match.Core.ChangePlayerSkill(match.Core.MyPlayer!, EInputType.kSuperSkillButton, ESkillClassType.kSuperSkill, skill);
            game.Run(0.6f);
            game.Shot($"found {skill}");
        }
    }

    [Journey("Match")]
    private static void Watches_a_replay_to_its_end(Driver game)
    {
        game.Prepare();
        using var match = Present(game, new() { Pad = null });
        var bar = match.Info.ReplayControlHolder.Open<ProxyData_ReplayControl>();
        (bar.ReplayGroupActive.Value, bar.ReplayPauseButtonActive.Value, bar.ReplaySpeedRatioLabel.Value) = (true, true, "x2");
        game.Run(0.5f);
        game.Shot("replay");
        (bar.ReplayGroupActive.Value, match.IsActivated) = (false, false);
        IngameResultView.ShowBanner(EGameResultType.kWin, match.Info);
        var isConfirmed = false;
        (match.Info.ResultOkButtonActive.Value, match.Info.ResultOkButton.Value) = (true, () => isConfirmed = true);
        game.Run(0.5f);
        game.Shot("replay over");
        game.Click("ResultOk");
        game.Until(() => isConfirmed, atMost: 1);
    }

    private static MatchPresentation Present(Driver game, MatchPresentationOptions options, params string[] arguments)
    {
        game.ShootsNewScreens = false;
        var plan = PlayedMatch.Quiet(MatchPlan.Default.With(arguments));
        var match = new LocalMatch(new()
        {
            Mode = plan.Mode, MapID = plan.Map, Players = [.. plan.Players.Select((player, i) => player.ToMatchPlayer(i == 0))],
        });
        var shown = new MatchPresentation(game.Host, new LocalMatchSource(match), options with { View = new() { Names = plan.NamePlayers() } });
        shown.Begin(0);
        game.Run(1);
        return shown;
    }
}

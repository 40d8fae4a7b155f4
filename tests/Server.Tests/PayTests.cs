using Kiv.Server.Matchmaking;
using Kiv.Server.Results;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server.Tests;

public sealed class PayTests : ServerTest
{
    private const int Bounty = 2201, Custom = 103;

    [Theory]
    [InlineData(Bounty, MatchResultType.MRT_WIN, 3, 0, false, 66, 76)]
    [InlineData(Bounty, MatchResultType.MRT_WIN, 30, 0, true, 120, 135)]
    [InlineData(Bounty, MatchResultType.MRT_DRAW, 1, 0, false, 49, 57)]
    [InlineData(Bounty, MatchResultType.MRT_LOSE, 0, 0, false, 25, 30)]
    [InlineData(Bounty, MatchResultType.MRT_LOSE, 0, 1490, true, 37, 10)]
    [InlineData(Bounty, MatchResultType.MRT_QUIT, 3, 0, false, 0, 0)]
    [InlineData(Custom, MatchResultType.MRT_WIN, 3, 0, false, 0, 0)]
    public void A_match_pays_by_outcome_deeds_and_boosters(int mode, MatchResultType outcome, uint kills, int earned, bool isBoosted, int exp, int coins)
    {
        var ann = World.AddPlayer("Ann", account => _ = isBoosted ? account.With(3011001, 60).With(3021001, 60) : account);
        var played = Start(ann);
        World.Server.Run(call => DailyCoins.Admit(call.Find(ann.OpenId)!, earned));
        var before = World.Server.Run(call => call.Find(ann.OpenId)!.Inventory.Virir);
        var entry = End(played, ann, mode, outcome, kills);
        Assert.Equal((exp, coins, exp, before + coins), (entry.exp_delta, entry.virir_delta, entry.exp, entry.virir));
        Assert.Equal(exp >= 50 ? 2 : 1, entry.user_level);
    }

    [Fact]
    public void The_fifth_win_mails_a_gift()
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        List<MatchResult> wins = [.. Enumerable.Range(0, 6).Select(_ => End(played, ann, Bounty, MatchResultType.MRT_WIN, 1))];
        Assert.Equal([1, 2, 3, 4, 0, 1], wins.Select(win => win.cur_win_exp_reward_point));
        Assert.Same(wins[4], wins.Single(win => win.has_win_exp_reward));
        Assert.Single(ann.Ask<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails,
            mail => mail.regular_body?.type == RegularMailing.WIN_EXP_REWARD_MAIL);
    }

    [Fact]
    public void A_played_match_is_paid_once_across_a_restart()
    {
        var (ann, order) = (World.AddPlayer("Ann"), Start(World.AddPlayer("Bob")).Order);
        var slot = order.Seats.Single(seat => !seat.IsBot).Slot;
        List<MatchSeat> seats = [.. order.Seats.Select(seat => seat.IsBot ? seat : seat with { OpenId = ann.OpenId })];
        World.Server.Run(call => Matches.Start(call, order with { Seats = seats, Duration = 5 }));
        World.Run(50);
        var result = ann.Take<SCMatchResult>();
        World.Restart();
        Assert.Single(result.results, entry => entry.is_mvp);
        Assert.InRange(result.results[slot].exp_delta, 25, 80);
        Assert.Equal(result.results[slot].exp_delta, World.Server.Run(call => call.Find(ann.OpenId)!.Inventory.Count(EMoneyType.kExp)));
    }

    private MatchEnded Start(ProtocolClient player)
    {
        World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(player.OpenId, 0)], 0)));
        player.Take<SCMatchRoomJoined>();
        World.Run(21);
        return new(World.Server.Run(call => Matches.OrderOf(call.Find(player.OpenId)!))!, new(), Matches.JudgeOf(World.Server, player.OpenId)!.Ranks);
    }

    /// <summary>Ends a copy of the match as the case wants it; nobody else has done anything.</summary>
    private MatchResult End(MatchEnded played, ProtocolClient player, int mode, MatchResultType outcome, uint kills)
    {
        var seat = played.Order.Seats.Single(seat => seat.OpenId == player.OpenId);
        var result = new SCMatchResult();
        result.results.AddRange(played.Order.Seats.Select(other => new MatchResult
        {
            survival_ranking = outcome == MatchResultType.MRT_DRAW || other.Player.Team == seat.Player.Team == (outcome == MatchResultType.MRT_WIN) ? 1 : 2,
        }));
        var entry = result.results[seat.Slot];
        (entry.result, entry.kills) = (outcome, kills);
        World.Server.Run(call => call.Raise(played with { Order = played.Order with { Room = new() { game_mode = (GameMode)mode } }, Result = result }));
        return entry;
    }
}

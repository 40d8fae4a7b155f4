/*
 * Sends requests straight from a protocol client, past the checks of the game client, and verifies
 * that judge and server hold their ground. Requests of play are invented at random, aimed at a
 * forbidden cell or sent in a flood, after which the judge's board or the messages to the players
 * are examined. Watching and searching are judged by the error codes that come back.
 */
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Xunit;
using static Kiv.Protocol.ErrorCode;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Tests.Online;

/// <summary>Requests that only a modified client would send.</summary>
public sealed class CheatingTests : OnlineTest
{
    /// <summary>
    /// The random test draws from this list alone, so a new request of play has to be added here to
    /// be covered.
    /// </summary>
    private static readonly Type[] RequestsOfPlay =
    [
        typeof(CSUDPMatchMove), typeof(CSMatchChangeUserController), typeof(CSMatchLoadingComplete), typeof(CSMatchPingAck), typeof(CSMatchPutBubble),
        typeof(CSMatchThrowBubble), typeof(CSMatchKickBubble), typeof(CSMatchPushBlock), typeof(CSMatchGetItem), typeof(CSMatchTouch), typeof(CSMatchUseWarp),
        typeof(CSMatchTriggerTrap), typeof(CSMatchScoreFlag), typeof(CSMatchPrepareSkill), typeof(CSMatchUseSkill), typeof(CSMatchCancelSkill),
        typeof(CSMatchCancelSkillEffect), typeof(CSMatchChangeSkill), typeof(CSMatchTouchMonster),
    ];

    /// <summary>
    /// Sends random requests during a match. If one could break the match, a player who is losing
    /// would use it, since a broken match doesn't count.
    /// </summary>
    [Theory]
    [InlineData(GM_21_STANDARD_2V2)]
    [InlineData(GM_AI_HARD)]
    [InlineData(GM_21_ZOMBIE)]
    [InlineData(GM_FLAG)]
    public void No_request_breaks_a_match_or_parts_the_others_from_the_judge(GameMode mode)
    {
        // The fixed seed makes the random choices repeatable, which helps to reproduce a failure.
        var random = new Random(1);
        var match = Start(mode, seconds: 45);
        while (!match.Judge.IsOver)
        {
            var player = match.Judge.Core.Players[0];
            for (var i = 0; i < 3; i++)
                Ann.Send(Nonsense.InventRecord(RequestsOfPlay[random.Next(RequestsOfPlay.Length)], player, random));
            match.Step();
            // Checked after each step, so that a failure shows up close to the requests that
            // caused it.
            Assert.Empty(Errors);
        }
        match.UntilOver();
        // Ann's own board isn't compared, because these requests were sent without her game client
        // knowing of them.
        AssertAgreement(match, match.Clients[1].Core!);
    }

    [Fact]
    public void Bubbles_and_items_of_the_next_cell_are_out_of_reach()
    {
        var match = StartDuel();
        var (judge, ann) = (match.Judge.Core, match.Judge.Core.Players[0]);
        // The cell is passable, so a bubble there is refused for its distance and not for an
        // obstacle.
        var next = DirectionExtension.FourDirections.ToArray().Select(way => ann.TargetCoord.Offset(way)).First(cell => judge.TileAt(cell)?.CanPass == true);
        Ann.Send(new CSMatchPutBubble { bubbles = { new() { shadow_id = 1, target_position = next.ToServer() } } });
        match.Run(0.2);
        Assert.Empty(judge.GetAllBubbles());

        const uint Item = 777_777;
        var kind = Tables.Match.IngameItemTable.Get()!.Rows[0].ID;
        judge.Events.SendEvent(new PublishItemEventData([new(next, kind, Item, 0, EItemDropReason.kUnboxed)]));
        match.Run(1);
        // The move states Ann's real position, one cell away from the item, so the judge has to
        // notice the distance.
        Ann.Send(new CSMatchGetItem { item_id = (int)Item, move = NetworkUtil.CreateMatchMove(ann, judge.CurrentTimestamp) });
        match.Run(0.2);
        Assert.NotNull(judge.GetTileObject<ItemObject>(Item));
    }

    [Fact]
    public void A_flood_of_requests_does_not_reach_the_rival_and_is_cut_short()
    {
        var match = StartDuel();
        var (toAnn, toBob) = (0, 0);
        match.Clients[0].Core!.Receiving += message => toAnn += message is SCMatchPushBubbleFailure ? 1 : 0;
        // Movement and pings reach the rival in any match, so they don't count as part of the
        // flood.
        match.Clients[1].Core!.Receiving += message => toBob += message is SCUDPMatchMove or SCMatchPing ? 0 : 1;
        for (var i = 0u; i < 1000; i++)
        {
            Ann.Send(new CSMatchKickBubble());
            Ann.Send(new CSMatchChangeUserController());
            Ann.Send(new CSMatchPutBubble { bubbles = { new() { shadow_id = i } } });
        }
        match.Run(2);
        Assert.Equal(0, toBob);
        // Of 1000 bubble requests at least one must be answered, which shows that they arrive, and
        // at most 300, which shows that the flood is cut.
        Assert.InRange(toAnn, 1, 300);
    }

    [Fact]
    public void Only_club_mates_watch_and_nobody_is_in_two_matches()
    {
        var (stranger, mate) = (World.AddPlayer("Cid"), World.AddPlayer("Dee", account => account.InClub().AtLevel(10)));
        StartDuel();
        Assert.Equal(EC_WATCH_MATCH_CLUB_MEMBERS_ONLY, Watch(stranger));
        Assert.Equal(EC_GAME_MATCH_ALREADY_MATCHED, Search(Ann));

        Assert.Equal(EC_OK, Watch(mate));
        Assert.Equal(EC_GAME_MATCH_ALREADY_MATCHED, Search(mate));
        mate.Succeed<SCWatchQuit>(new CSWatchQuit());
        mate.Until(() => mate.Flavor == "game");
        Assert.Equal(EC_OK, Search(mate));
        Assert.Equal(EC_WATCH_MATCH_INVALID_STATE, Watch(mate));

        ErrorCode Watch(ProtocolClient who) => who.Ask<SCWatchMatch>(new CSWatchMatch { target_openid = Ann.OpenId }).result;

        ErrorCode Search(ProtocolClient who)
        {
            // A refusal comes as a message of its own after the reply, so the search waits 0.1 s
            // for it. The inbox is emptied first, or a refusal from an earlier search would be
            // taken for this one. No refusal counts as EC_OK.
            who.Inbox.Clear();
            who.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GM_AI_EASY });
            World.Run(0.1);
            return who.Inbox.OfType<SCMatchJoinFailure>().FirstOrDefault()?.error_code ?? EC_OK;
        }
    }
}

/*
 * Takes the player from the search for a match to its result. Requests are sent by the Send
 * methods, and the server's messages arrive in the OnPacketReceived overloads, picked by the type
 * in PacketBind. Some overloads only raise their event for the open screen. Others first update
 * DataManager.Match, whose State moves to kGamePlaying when the match starts or its initial data
 * arrives, and to kGameResult at the end. The result also changes the player's level, money,
 * boosters and skills. Models are written before State and the event, so that whoever reacts to
 * these finds the new data.
 */
using Kiv.Tables.Match;

namespace Kiv.Client.Net;

// Finding a match, requests and pushes during a match, and the result. The match core handles the messages of the game play itself.
public sealed partial class KivGameServerManager
{
    public event Action<SCJoinMatch>? OnJoinMatch;
    public event Action<SCPairingJoinMatch>? OnPairingJoinMatch;

    /// <summary>Also raised after the player has cancelled a search.</summary>
    public event Action<SCMatchJoinFailure>? OnMatchJoinFailure;
    public event Action<SCPairingCancelMatch>? OnPairingCancelMatch;
    public event Action<SCMatchStart>? OnMatchStart;
    public event Action<SCMatchInitData>? OnMatchInitDataReceived;
    public event Action<SCMatchLoadingComplete>? OnMatchLoadingCompleteReceived;
    public event Action<SCMatchPing>? OnMatchPingReceived;
    public event Action<SCMatchUseSkill>? OnMatchUseSkillReceived;
    public event Action<SCMatchNotify>? OnMatchNofityReceived;
    public event Action<SCMatchAchieveHonor>? OnMatchAchieveHonor;
    public event Action<SCMatchWinningEstimate>? OnMatchWinningEstimate;
    public event Action<SCMatchNotifyDominionBase>? OnMatchNotifyDominionBase;
    public event Action<SCMatchResult>? OnMatchResult;

    /// <summary>
    /// The callback must accept null for a search without a reply. It can also get an empty
    /// SCJoinMatch, which the handler of sc_match_join_failure supplies when the search fails.
    /// </summary>
    public IDisposable SendCSSCJoinMatch(CSJoinMatch request, Action<SCJoinMatch?>? onReply = null) => AskOrNull(request, onReply);

    public IDisposable SendCSSCJoinPairingMatch(CSPairingJoinMatch request, Action<SCPairingJoinMatch>? onReply = null) => Ask(request, onReply);

    /// <summary>
    /// The server confirms a cancelled search with the same message as a failed one. The overload
    /// for SCMatchJoinFailure therefore runs as well, which ends the waiting search request and
    /// raises OnMatchJoinFailure.
    /// </summary>
    public IDisposable SendCSSCCancelJoinMatch(CSCancelJoinMatch request, Action<SCMatchJoinFailure>? onReply = null) => Ask(request, onReply);

    public IDisposable SendCSParingCancelMatch(CSPairingCancelMatch request) => Send(request);

    public IDisposable SendCSSCWatchMatch(CSWatchMatch request, Action<SCWatchMatch>? onReply = null) => Ask(request, onReply);

    /// <summary>
    /// IsWatching is cleared only when the server agrees. After a refusal the player still counts
    /// as watching.
    /// </summary>
    public IDisposable SendCSSCWatchQuit(CSWatchQuit request, Action<SCWatchQuit>? onSucceed = null, Action<ErrorCode>? onFailed = null) =>
        Attempt(request, onSucceed, onFailed, _ => DataManager.User.CustomData.IsWatching.Value = false);

    public IDisposable SendCSSCMatchInitData(CSMatchInitData request, Action<SCMatchInitData>? onReply = null) =>
        Ask(request, onReply); // OnPacketReceived updates the models.

    public IDisposable SendCSMatchChangeSkill(CSMatchChangeSkill request) => Send(request);

    public IDisposable SendCSMatchUpdateUserPref(CSMatchUpdateUserPref request) => Send(request);

    public IDisposable SendCSCheckAlive(CSCheckAlive request) => Send(request);

    public IDisposable SendCSSCReviveByDiamond(CSReviveByDiamond request, Action<SCReviveByDiamond>? onReply = null) => Ask(request, onReply);

    /// <summary>
    /// percent must be 0 or more. The field is unsigned, and in C#'s default unchecked arithmetic
    /// the cast would turn -1 into 4294967295.
    /// </summary>
    public IDisposable SendCSMatchLoadingComplete(int percent) => Send(new CSMatchLoadingComplete { progress = (uint)percent });

    /// <summary>Sends at once instead of waiting in the queue, because the server measures the time until this reply.</summary>
    public bool SendCSMatchPingAck(CSMatchPingAck request) => SendNow(request);

    public IDisposable SendCSQuitMatch(IEnumerable<PbLatencyStat>? tcpStats = null, IEnumerable<PbLatencyStat>? udpStats = null)
    {
        var request = new CSQuitMatch();
        // Statistics that were not collected are sent as empty lists, because AddRange throws on
        // null.
        request.tcp_stats.AddRange(tcpStats ?? []);
        request.udp_stats.AddRange(udpStats ?? []);
        return Send(request);
    }

    [PacketBind(MessageType.sc_join_match)]
    private void OnPacketReceived(SCJoinMatch message) => OnJoinMatch.SafeInvoke(message);

    [PacketBind(MessageType.sc_pairing_join_match)]
    private void OnPacketReceived(SCPairingJoinMatch message) => OnPairingJoinMatch.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_join_failure)]
    private void OnPacketReceived(SCMatchJoinFailure message)
    {
        // This push may be the only answer to a search. Without this call the search request would block the queue for ever.
        Answer(MessageType.sc_join_match, new SCJoinMatch(), static _ => true);
        // Raised after the search request has been answered, so that a listener can start a new
        // search at once without waiting behind the old one.
        OnMatchJoinFailure.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_pairing_cancel_match)]
    private void OnPacketReceived(SCPairingCancelMatch message) => OnPairingCancelMatch.SafeInvoke(message);

    [PacketBind(MessageType.sc_count_down)]
    private void OnPacketReceived(SCCountDown message) => DataManager.Match.ServerData.CountDown.Value = message;

    [PacketBind(MessageType.sc_match_start)]
    private void OnPacketReceived(SCMatchStart message)
    {
        // Only a successful start changes the models, but the event is raised in both cases, so
        // listeners must check the result. MatchStart is stored before State, because observers of
        // State may read it.
        if (message.result == ErrorCode.EC_OK)
        {
            DataManager.Match.ServerData.MatchStart.Value = message;
            DataManager.Match.CustomData.State.Value = MatchData.EStageID.kGamePlaying;
        }
        OnMatchStart.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_init_data)]
    private void OnPacketReceived(SCMatchInitData message)
    {
        if (message.result == ErrorCode.EC_OK)
        {
            DataManager.Match.ServerData.MatchInitData.Value = message;
            // Usually sc_match_start has already set this state, and then it is left alone. If the
            // initial data arrives without a start message, this line is what brings the client
            // into the game.
            if (DataManager.Match.CustomData.State != MatchData.EStageID.kGamePlaying)
                DataManager.Match.CustomData.State.Value = MatchData.EStageID.kGamePlaying;
        }
        OnMatchInitDataReceived.SafeInvoke(message);
    }

    [PacketBind(MessageType.sc_match_loading_complete)]
    private void OnPacketReceived(SCMatchLoadingComplete message) => OnMatchLoadingCompleteReceived.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_ping)]
    private void OnPacketReceived(SCMatchPing message)
    {
        // The answer goes out before the event, so that the work of listeners doesn't add to the
        // time the server measures.
        SendCSMatchPingAck(new CSMatchPingAck());
        OnMatchPingReceived.SafeInvoke(message);
    }

    /// <summary>
    /// Sends the received check_type back unchanged, so that the server can match the answer to its
    /// question.
    /// </summary>
    [PacketBind(MessageType.sc_check_alive)]
    private void OnPacketReceived(SCCheckAlive message) => SendCSCheckAlive(new CSCheckAlive { check_type = message.check_type });

    [PacketBind(MessageType.sc_match_use_skill)]
    private void OnPacketReceived(SCMatchUseSkill message) => OnMatchUseSkillReceived.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_notify)]
    private void OnPacketReceived(SCMatchNotify message) => OnMatchNofityReceived.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_achieve_honor)]
    private void OnPacketReceived(SCMatchAchieveHonor message) => OnMatchAchieveHonor.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_winning_estimate)]
    private void OnPacketReceived(SCMatchWinningEstimate message) => OnMatchWinningEstimate.SafeInvoke(message);

    [PacketBind(MessageType.sc_match_notify_dominion_base)]
    private void OnPacketReceived(SCMatchNotifyDominionBase message) => OnMatchNotifyDominionBase.SafeInvoke(message);

    /// <summary>
    /// Stores the result for the match and for the user, then applies the player's own entry, and
    /// only then changes State and raises the event. A result screen opened by either of them thus
    /// reads the final level and balances.
    /// </summary>
    [PacketBind(MessageType.sc_match_result)]
    private void OnPacketReceived(SCMatchResult message)
    {
        DataManager.Match.ServerData.MatchResult.Value = message;
        DataManager.User.ServerData.MatchResult.Value = message;
        // The entries are ordered by player index. If the index lies outside the list,
        // ElementAtOrDefault gives null: the player's values stay the same, but the client still
        // moves on to the result.
        if (message.results.ElementAtOrDefault(Room.PlayerIndex) is { } mine)
        {
            ApplyStanding(mine);
            ApplyEarnings(mine);
        }
        DataManager.Match.CustomData.State.Value = MatchData.EStageID.kGameResult;
        OnMatchResult.SafeInvoke(message);
    }

    /// <summary>
    /// Applies what the match did to the player's rank: level, winning streak, ladder and weekly
    /// points.
    /// </summary>
    private static void ApplyStanding(MatchResult mine)
    {
        var (user, match) = (DataManager.User, DataManager.Match.CustomData);
        var hasWon = mine.result == MatchResult.MatchResultType.MRT_WIN;
        user.ServerData.Level.Value = mine.user_level;
        // Anything but a win ends the streak, a draw included. A streak of 3 becomes 4 after a win
        // and 0 otherwise.
        user.CustomData.WinningStreakCount.Value = hasWon ? user.CustomData.WinningStreakCount + 1 : 0;
        // Custom games and the Zorevuro coop modes are left out. The flag is only ever switched on
        // here, so a loss doesn't take back an effect that is still waiting to be shown.
        if (hasWon && match.Type != GameType.GT_CUSTOM && !match.Mode.Value.IsZorevuroCoop())
            match.CanShowWinningBoxEffect.Value = true;
        if (mine.ladder_profile is { } ladder)
        {
            // Swaps the profile of one ranking mode inside the stored list. The list itself stays
            // the same object, so Renotify is needed to tell its observers.
            user.ServerData.LadderProfiles.Value.ReplaceFirst(profile => profile.ranking_mode == ladder.ranking_mode, ladder);
            user.ServerData.LadderProfiles.Renotify();
        }
        if (mine.ShouldSerializeweekly_ranking_point_delta())
            match.WeeklyRankingPointDelta.Value = mine.weekly_ranking_point_delta;
    }

    /// <summary>
    /// The amounts are new totals and replace the old ones; they are not added. Each is optional:
    /// with 50 diamonds held, a result without the field leaves 50, while a sent 0 really sets 0.
    /// </summary>
    private static void ApplyEarnings(MatchResult mine)
    {
        var (user, inventory) = (DataManager.User.ServerData, DataManager.Inventory.ServerData);
        if (mine.ShouldSerializecash())
            user.Cash.Value = mine.cash;
        if (mine.ShouldSerializevirir())
            user.Virir.Value = mine.virir;
        if (mine.ShouldSerializediamond())
            user.Diamond.Value = mine.diamond;
        if (mine.ShouldSerializeexp())
            user.Exp.Value = mine.exp;
        // The next reset is the server's current time plus the time left. If it is 20:00 and 4
        // hours are left, the stored timestamp is that of 00:00.
        if (mine.ShouldSerializedaily_total_earned_virir())
        {
            user.DailyVirirEarned.Value = mine.daily_total_earned_virir;
            // The server names the reset only at the login, which may have been on an earlier day.
            user.DailyVirirLimitResetTimestamp.Value = (ServerTime.UtcNow + DateTimeUtility.GetDailyResetLeftTime()).ToTimestamp();
        }
        // A protobuf list can't show whether it was left out or sent empty. An empty one is taken
        // as no news, so the known boosters stay.
        if (mine.booster_list.Count > 0)
            inventory.BoosterInfos.Value = mine.booster_list;
        // Assignments run from right to left: EquippedSkill gets the skills first, then
        // ChangeSkillCount gets the same object. Observers of the latter therefore already find
        // the new skills equipped. OnSkillUpdated is not raised on this path.
        if (mine.skill_info != null)
            inventory.ChangeSkillCount.Value = inventory.EquippedSkill.Value = mine.skill_info;
        if (mine.ShouldSerializepet_food_count())
            DataManager.Pet.PetFoodCount = mine.pet_food_count;
    }
}

/*
 * Listens to a match's events from its construction on, and keeps counts for each player that the
 * ranks don't contain. When the match ends, or one player finishes or quits, it joins these counts
 * with the ranks from LocalMatch into an SCMatchResult. DescribeEnd and DescribeQuit share the
 * private Describe methods and differ in the ranks they pass and in a test of who is done. Create
 * it before play begins, because events raised earlier are missed. The dictionaries of deeds and
 * skill uses are handed out without copying, so they go on growing if the match does.
 */
using Kiv.Simulation.Board;
using Kiv.Simulation.Buffs;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

/// <summary>Counts what happens in a match and describes its result, without the rewards.</summary>
internal sealed class MatchTally
{
    private readonly LocalMatch _match;
    private readonly MatchOrder _order;
    private readonly List<HonerAchieveEventData> _honors = [];
    /// <summary>
    /// In order of arrival, which LateDeficits relies on to find the last score of the first half.
    /// </summary>
    private readonly List<ScoreInfoEventData> _scores = [];
    /// <summary>
    /// The play time at which a player was out for good. Whoever isn't listed here has survived so
    /// far.
    /// </summary>
    private readonly Dictionary<uint, float> _outAt = [];
    private readonly Dictionary<(uint Player, EQuestType Type), int> _deeds = [];
    private readonly Dictionary<(uint Player, int SkillId), int> _skillUses = [];
    private readonly Dictionary<uint, int> _coins = [];

    // In tag: the hunters, and when they were caught. It is noted here because all players change back at the end of the match.
    private readonly Dictionary<Player, float> _hunters = [];

    public MatchTally(LocalMatch match, MatchOrder order)
    {
        (_match, _order) = (match, order);
        // The match's event bus keeps this object alive.
        _ = new LocalHonorProvider(match.Core);
        match.Core.Events.RegisterEventCallback<HonerAchieveEventData>(_honors.Add);
        match.Core.Events.RegisterEventCallback<DestroyedObjectsEventData>(NoteBlocks);
        match.Core.Events.RegisterEventCallback<CastedSkillEventData>(NoteSkills);
        match.Core.Events.RegisterEventCallback<ScoreInfoEventData>(_scores.Add);
        match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(NoteDeath);
        match.Core.Events.RegisterEventCallback<PlayerTurnedIntoPolymorphEventData>(turned =>
        {
            // TryAdd keeps the first time, so a second change doesn't move the moment of the
            // catch.
            if (turned.BecomesHunter)
                _hunters.TryAdd(turned.TargetPlayer, match.Core.PlayTime);
        });
        match.Core.Events.RegisterEventCallback<ResPlayerTakeItemEventData>(NoteCoins);
    }

    /// <summary>How often each player has used each skill so far.</summary>
    public IReadOnlyDictionary<(uint Player, int SkillId), int> SkillUses => _skillUses;

    private bool IsTag => _match.Core.ScoringMatchType == ScoringMatchType.SMT_ZOMBIE;

    /// <param name="finisher">The one player for whom the match is over, while the others play on.</param>
    public MatchEnded DescribeEnd(long now, MatchSeat? finisher = null)
    {
        // For a single finisher, RankWithout ranks the match as it stands while the others play
        // on.
        var ranks = finisher == null ? _match.Ranks : _match.RankWithout(_match.Core.GetPlayerByUID((uint)finisher.Slot)!);
        // With a finisher, only that player's slot gets an outcome, and the others are shown as
        // still playing.
        var result = Describe(ranks, now, rank => finisher == null || rank.Player.UID == finisher.Slot);
        // In tag the best player's side wins without a look at the outcome. Elsewhere a first
        // place without a win is a draw, shown as -1. While others still play, the field isn't
        // set.
        if (finisher == null)
            result.winning_team = IsTag || ranks[0].Outcome == MatchOutcome.Win ? SideOf(ranks[0].Player) : -1;
        // Players who were never out for good get the whole play time. Fractions are dropped, so
        // 83.7 seconds become 83.
        var survived = ranks.ToDictionary(rank => (int)rank.Player.UID, rank => (int)_outAt.GetValueOrDefault(rank.Player.UID, _match.Core.PlayTime));
        return new(_order, result, ranks)
        {
            Finisher = finisher, LateDeficits = LateDeficits(), Deeds = _deeds, SkillUses = _skillUses, SecondsSurvived = survived,
            HasTimedOut = _match.HasTimedOut,
        };
    }

    /// <summary>
    /// The test is false for everybody, so nobody gets a win or a loss: ranks with HasLeft become
    /// MRT_QUIT, and the rest MRT_PLAYING.
    /// </summary>
    public SCMatchResult DescribeQuit(long now, Player leaver) => Describe(_match.RankWithout(leaver), now, static _ => false);

    /// <summary>In tag the hunters are side 0, and all others side 1.</summary>
    private int SideOf(Player player) => !IsTag ? player.OriginTeamId : _hunters.ContainsKey(player) ? 0 : 1;

    private void Note(uint player, EQuestType type) => _deeds[(player, type)] = _deeds.GetValueOrDefault((player, type)) + 1;

    private void NoteBlocks(DestroyedObjectsEventData hits)
    {
        // Water also hits bubbles, such as the one that it comes from. Only blocks count here.
        var blocks = hits.DestroyedObjectList.Where(hit => hit.Hp <= 0 && _match.Core.TryGetTileObject(hit.UID, out var thing) && thing is TileObject);
        // Distinct keeps a player from counting twice for one block. Two players who break a block
        // together get one each, and a player who breaks two blocks gets two.
        foreach (var player in blocks.SelectMany(hit => hit.DestroyerUIDList?.Distinct() ?? []))
            Note(player, EQuestType.kDestroyBlock);
    }

    private void NoteSkills(CastedSkillEventData casts)
    {
        foreach (var cast in casts.CastedDataList)
        {
            // Counts every cast, including those that the quest check below leaves out.
            _skillUses[(cast.CasterUID, cast.SkillId)] = _skillUses.GetValueOrDefault((cast.CasterUID, cast.SkillId)) + 1;
            var type = SkillDescriptionTable.GetTableRow(cast.SkillId).GetSkillClassType();
            // The last condition applies to both classes, because "or" belongs to the pattern and
            // binds before "&&". Rain is therefore a use of a skill, but no deed for a quest.
            if (type is ESkillClassType.kSuperSkill or ESkillClassType.kNormalSkill && cast.SkillId != RainCloudBuffTask.RainSkill)
                Note(cast.CasterUID, type == ESkillClassType.kSuperSkill ? EQuestType.kUseSuperSkill : EQuestType.kUseNormalSkill);
        }
    }

    private void NoteCoins(ResPlayerTakeItemEventData taken)
    {
        if (taken is { IsSuccess: true, ItemID: ItemObject.CoinItemID })
            _coins[taken.TargetPlayer.UID] = _coins.GetValueOrDefault(taken.TargetPlayer.UID) + (int)taken.FieldItemAmount;
    }

    private void NoteDeath(PlayerDeathEventData death)
    {
        // Deaths after which the player comes back don't end the survival time.
        if (death.IsPermanentDeathEvent)
            _outAt[death.DeadPlayer.UID] = _match.Core.PlayTime;
    }

    /// <summary>
    /// PlayTime is in seconds and timestamps are in milliseconds, so half the play time is PlayTime
    /// * 500. After 120 seconds, at timestamp 200000, the second half began at 140000.
    /// </summary>
    private Dictionary<int, int> LateDeficits()
    {
        // A score holds until the next one, so the last score of the first half counts, too.
        var half = _match.Core.CurrentTimestamp - (uint)(_match.Core.PlayTime * 500);
        // With scores at 100000, 130000 and 150000 and the half at 140000, the first one is
        // skipped. If none is that early, FindLastIndex gives -1 and Skip drops nothing. At 5 to 3
        // the leader's deficit is 0 and the other team's is 2.
        var deficits =
            from scores in _scores.Skip(_scores.FindLastIndex(scores => scores.Timestamp <= half))
            from team in scores.TeamScoreMap
            group (int)(scores.TeamScoreMap.Values.Max() - team.Value) by (int)team.Key;
        return deficits.ToDictionary(static team => team.Key, static team => team.Max());
    }

    private SCMatchResult Describe(IReadOnlyList<MatchRank> ranks, long now, Func<MatchRank, bool> isOver)
    {
        var result = new SCMatchResult { game_mode = _order.Mode, timestamp = now, is_breaktime = _order.IsBreaktime };
        // Empty slots get an entry too, so that the position in the list is the slot number.
        for (var slot = 0; slot < GameConfig.MATCH_SLOT_COUNT; slot++)
        {
            result.results.Add(ranks.FirstOrDefault(rank => rank.Player.UID == slot) is { } seated
                ? Describe(seated, isOver(seated))
                : new() { nickname = "", result = MatchResultType.MRT_NONE });
        }
        // The position in this list is the team id, so unused ids below the highest get an entry
        // as well. The ranks must not be empty, or Max throws.
        result.team_scores.AddRange(Enumerable.Range(0, ranks.Max(rank => rank.Player.OriginTeamId) + 1).Select(_match.GetDecidingScore));
        return result;
    }

    private MatchResult Describe(MatchRank rank, bool isOver)
    {
        var user = _order.Room.users.Find(user => user.uid == rank.Player.UID);
        // The order matters: someone who left is shown as having quit even when the match is over,
        // and only then is it asked whether the match is over for this player.
        var (type, category) = rank switch
        {
            { HasLeft: true } => (MatchResultType.MRT_QUIT, MatchResultCategory.MRC_QUIT),
            _ when !isOver => (MatchResultType.MRT_PLAYING, MatchResultCategory.MRC_DRAW),
            { Outcome: MatchOutcome.Win } => (MatchResultType.MRT_WIN, MatchResultCategory.MRC_WIN),
            { Outcome: MatchOutcome.Lose } => (MatchResultType.MRT_LOSE, MatchResultCategory.MRC_LOSE),
            _ => (MatchResultType.MRT_DRAW, MatchResultCategory.MRC_DRAW),
        };
        // The score contains the bonus for winning, so it is taken out and sent separately: 12
        // with a bonus of 5 becomes 7 and 5. A user who isn't in the room's list gets an empty
        // name and level 1.
        var result = new MatchResult
        {
            nickname = user?.nickname ?? "", user_level = user?.user_level ?? 1, result = type, result_category = category,
            kills = (uint)rank.Kills, saves = (uint)rank.Saves, deaths = (uint)rank.Deaths, revives = (uint)rank.Revives, captures = (uint)rank.Captures,
            mode_score = (uint)(rank.Score - rank.WinBonus), win_bonus_score = rank.WinBonus, survival_ranking = rank.Place, team = SideOf(rank.Player),
        };
        // Quitters, people still playing and custom rooms get no coins or time bonus, so both
        // fields keep their defaults.
        if (type is not (MatchResultType.MRT_QUIT or MatchResultType.MRT_PLAYING) && !_order.Mode.IsCustomType())
        {
            result.item_virir_delta = _coins.GetValueOrDefault(rank.Player.UID);
            result.time_bonus_percent = TimeBonusOf(rank.Player);
        }
        // An honor earned several times is listed once.
        result.achieve_honors.AddRange(_honors.Where(honor => honor.PlayerID == rank.Player.UID).Select(honor => honor.HonorID).Distinct());
        return result;
    }

    /// <summary>In tag, players earn more for each quarter of the match in which they weren't caught.</summary>
    private int TimeBonusOf(Player player)
    {
        if (!IsTag)
            return 0;
        // The cast drops the quarter that was under way. Caught at 100 of 240 seconds, a player
        // has 1.67 quarters and is paid for 1. A hunter from the very start gets 0, and someone
        // never caught gets all 4.
        var quarters = _hunters.TryGetValue(player, out var caughtAt) ? (int)(4 * caughtAt / _match.Core.PlayTime) : 4;
        return quarters * ConfigGlobalTable.GetInt("MatchReward:FreeQuarterPercent");
    }
}

using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

/// <summary>The match statistics in a player's profile. Custom matches aren't recorded.</summary>
[Stored("match-records")]
public sealed class MatchRecords
{
    public const int MvpHonor = 401, PraiseHonor = 501;
    private const int HistoryLength = 20, MapsToVary = 8;

    /// <summary>The latest matches, the newest first.</summary>
    public List<PbMatchHistory> History { get; set; } = [];

    /// <summary>The accounts that belong to the names in <see cref="History"/>, since players may change their names.</summary>
    public List<Appearance> Appearances { get; set; } = [];

    /// <summary>
    /// The statistics by mode. All matches against the computer share one entry. Place, score and survival time are sums.
    /// </summary>
    public List<PbStatMatchMode> Statistics { get; set; } = [];

    /// <summary>How often the player earned each honour.</summary>
    public Dictionary<int, int> Honors { get; set; } = [];

    /// <summary>
    /// How well the player has done recently, and with it the level of computer players. It rises by 1 after a match that the player ends in the
    /// better half, and falls by 1 after one in the worse half. Null before the first match.
    /// </summary>
    public int? Form { get; set; }

    /// <summary>How much <see cref="Form"/> has fallen because of matches lost in a row.</summary>
    public int Relief { get; set; }

    /// <summary>The map of the player's last match, including custom matches. 0 before the first one.</summary>
    public int LastMap { get; set; }

    /// <summary>The maps of the player's latest matches, the newest first. Each is there once.</summary>
    public List<int> RecentMaps { get; set; } = [];

    /// <summary>The other players of the last match whom the player hasn't liked yet.</summary>
    public List<string> Likeable { get; set; } = [];

    // Runs after the best player was chosen and the ratings have changed.
    [Listener(Order = 10)]
    private static void OnEnded(Call call, MatchEnded end)
    {
        foreach (var (account, seat, entry) in end.PeopleWhoStayed(call))
        {
            ChangeForm(account, end.Order.Mode, end.SuccessOf(entry));
            account.Get<MatchRecords>().Record(end.Order, seat, end.Result, end.SkillUses, end.SecondsSurvived.GetValueOrDefault(seat.Slot));
        }
    }

    [Listener(Order = 10)]
    private static void OnQuit(Call call, MatchQuit quit)
    {
        if (call.Find(quit.Seat.OpenId) is not { } account)
            return;
        // Otherwise, players could get easier rivals by leaving at once, again and again.
        ChangeForm(account, quit.Order.Mode, quit.IsExcused ? 0.5 : 0);
        account.Get<MatchRecords>().Record(quit.Order, quit.Seat, quit.Result, quit.SkillUses);
    }

    [Listener]
    private static void Forget(Call call, TracesRemoved removed)
    {
        var records = removed.Account.Get<MatchRecords>();
        var snapshots =
            from seen in records.Appearances
            where removed.DeletedIds.Contains(seen.OpenId)
            from past in records.History
            where past.match_timestamp == seen.Time
            from snapshot in past.team_snapshots.Concat(past.enemy_snapshots)
            where snapshot.nickname == seen.Nickname
            select snapshot;
        foreach (var snapshot in snapshots)
            snapshot.nickname = AccountDeleted.FormerName;
    }

    [Handler]
    private static void Like(Call call, CSSendPraise request)
    {
        if (call.Find(request.open_id) is { } liked && call.Me.Get<MatchRecords>().Likeable.Remove(liked.OpenId))
            liked.Get<MatchRecords>().Honor(PraiseHonor);
    }

    /// <summary>
    /// After two lost matches in a row, the player learns from this that the computer opponents are easier now. This holds
    /// until the next win, so the reply names no number of matches. Players who already met the easiest ones learn nothing.
    /// </summary>
    [Handler]
    private static SCQAInformation DescribeProtection(Call call, CSQAInformation request) => new()
    {
        qa_information = call.Me.Get<MatchRecords>().Relief is >= 2 and var relief ? $$"""{"SupportPoint":{{relief}}}"""
            : """{"SupportPoint":-1}""",
    };

    /// <summary>The player's form. At first, it fits the level of the account.</summary>
    public static int FormOf(Account account) => account.Get<MatchRecords>().Form ?? Bots.LevelOf(account.Profile.Level);

    /// <param name="success">1 for the best side, and 0 for the last.</param>
    internal static int FormAfter(int form, double success) => Math.Clamp(form + success.CompareTo(0.5), 1, Bots.BestForm);

    private static void ChangeForm(Account account, GameMode mode, double success)
    {
        if (mode.IsCustomType() || mode.IsAgainstComputer() || mode.IsZorevuroCoop())
            return;
        var (records, before) = (account.Get<MatchRecords>(), FormOf(account));
        records.Form = FormAfter(before, success);
        records.Relief = success > 0.5 ? 0 : records.Relief + before - records.Form.Value;
    }

    private static PbMatchHistory.PbSnapshot Snapshot(MatchSeat seat, MatchResult entry, IReadOnlyDictionary<(uint, int), int> skillUses)
    {
        var (player, skills) = (seat.Player, seat.Player.Skills ?? new(0, 0, 0, 0));
        var snapshot = new PbMatchHistory.PbSnapshot
        {
            nickname = entry.nickname ?? "", team = player.Team, char_id = player.CharacterType, char_grade = player.CharacterGrade,
            skill1 = skills.BasicSkillId01, skill1_use_count = skillUses.GetValueOrDefault(((uint)seat.Slot, skills.BasicSkillId01)),
            skill2 = skills.BasicSkillId02, skill2_use_count = skillUses.GetValueOrDefault(((uint)seat.Slot, skills.BasicSkillId02)),
            super_skill = skills.SuperSkillId,
            super_skill_grade = player.SkillLevels?.GetValueOrDefault(skills.SuperSkillId) ?? 0, pet_id = player.PetID ?? 0, pet_grade = player.PetLevel,
            mode_score = (int)ScoreOf(entry), kill = (int)entry.kills, capture = (int)entry.captures, save = (int)entry.saves,
        };
        snapshot.core_info.AddRange(player.Cores.Select(core => new PbMatchHistory.PbSnapshot.PbCoreInfo { core_id = core.ID, core_grade = core.Level }));
        return snapshot;
    }

    /// <summary>The player's whole score, with the points for winning.</summary>
    public static uint ScoreOf(MatchResult entry) => entry.mode_score + (uint)entry.win_bonus_score;

    private void Honor(int id) => Honors[id] = Honors.GetValueOrDefault(id) + 1;

    private void Record(
        MatchOrder order, MatchSeat seat, SCMatchResult result, IReadOnlyDictionary<(uint, int), int> skillUses, int secondsSurvived = 0)
    {
        LastMap = order.Room.map_id;
        RecentMaps = [LastMap, .. RecentMaps.Where(map => map != LastMap).Take(MapsToVary - 1)];
        Likeable = [.. order.Seats.Where(other => other != seat).Select(other => other.OpenId)];
        if (order.Mode.IsCustomType())
            return;
        var entry = result.results[seat.Slot];
        var mine = Snapshot(seat, entry, skillUses);
        var past = new PbMatchHistory
        {
            game_mode = order.Mode, scoring_match_type = order.Room.scoring_match_type, match_timestamp = result.timestamp, my_snapshot = mine,
            result_category = entry.result_category, rank = entry.survival_ranking, char_id = mine.char_id, score = mine.mode_score,
            kill = mine.kill, capture = mine.capture, save = mine.save, super_skill = mine.super_skill, skill1 = mine.skill1, skill2 = mine.skill2,
        };
        foreach (var other in order.Seats.Where(other => other != seat))
        {
            (other.Player.Team == seat.Player.Team ? past.team_snapshots : past.enemy_snapshots).Add(Snapshot(other, result.results[other.Slot], skillUses));
            if (!other.IsBot)
                Appearances.Add(new(other.OpenId, result.results[other.Slot].nickname, past.match_timestamp));
        }
        History = [past, .. History.Take(HistoryLength - 1)];
        Appearances.RemoveAll(seen => seen.Time < History[^1].match_timestamp);
        foreach (var honor in entry.is_mvp ? entry.achieve_honors.Append(MvpHonor) : entry.achieve_honors)
            Honor(honor);
        Sum(order.Mode, entry, secondsSurvived);
    }

    private void Sum(GameMode mode, MatchResult entry, int secondsSurvived)
    {
        var id = (int)(mode.IsAgainstComputer() ? GameMode.GM_AI_EASY : mode);
        if (Statistics.Find(stat => stat.game_mode_id == id) is not { } sums)
            Statistics.Add(sums = new() { game_mode_id = id });
        sums.play_count++;
        sums.survival_time += secondsSurvived;
        _ = entry.result switch
        {
            MatchResultType.MRT_WIN => sums.win++,
            MatchResultType.MRT_DRAW => sums.draw++,
            MatchResultType.MRT_QUIT => sums.quit++,
            _ => sums.lose++,
        };
        if (mode.IsAgainstComputer() && entry.result == MatchResultType.MRT_WIN)
            _ = mode switch
            {
                <= GameMode.GM_AI_EASY_1V1 => sums.ai_easy_win++,
                <= GameMode.GM_AI_NORMAL_1V1 => sums.ai_normal_win++,
                _ => sums.ai_hard_win++,
            };
        sums.kill += entry.kills;
        sums.save += entry.saves;
        sums.death += entry.deaths;
        sums.capture += entry.captures;
        sums.score += ScoreOf(entry);
        sums.maximum_score = Math.Max(sums.maximum_score, ScoreOf(entry));
        sums.rank += entry.survival_ranking;
        sums.winning_streak = entry.result == MatchResultType.MRT_WIN ? sums.winning_streak + 1 : 0;
        sums.maximum_winning_streak = Math.Max(sums.maximum_winning_streak, sums.winning_streak);
        if (entry.ladder_profile is { } ladder)
        {
            sums.ladder_tier = ladder.ladder_tier;
            sums.maximum_tier = (LadderTierType)Math.Max((int)sums.maximum_tier, (int)ladder.ladder_tier);
        }
    }

    public sealed record Appearance(string OpenId, string Nickname, long Time);
}

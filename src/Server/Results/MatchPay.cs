/*
 * Works out experience, coins and quest progress for each person of an ended match, and writes the
 * amounts into that person's entry of the shared result. OnEnded lets Distinctions choose the best
 * player, then builds one MatchPay per seat with an account and calls Grant where pay is due.
 * Grant fills in the boost flags first, because experience and coins both read them through
 * BonusPercent. DescribeTotals comes last, so the balances it reports include what was just
 * granted.
 */
using Kiv.Tables.Match;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rewards;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

/// <summary>
/// What a player earns in a match. The transaction that sends the result also grants this, even if the player isn't connected.
/// </summary>
internal sealed class MatchPay(Account account, MatchSeat seat, MatchEnded end)
{
    private const int CoinRow = 1;

    /// <summary>
    /// The same object that the result holds, so each change here is a change to the result.
    /// </summary>
    private readonly MatchResult _entry = end.Result.results[seat.Slot];
    private readonly Inventory _inventory = account.Inventory;

    private double Success => end.SuccessOf(_entry);

    /// <summary>Null in all modes but the cooperative one.</summary>
    private RewardZorevuroCoopTable.RewardZorevuroCoopData? CoopStep => end.Order.Mode.IsZorevuroCoop() ? CoopRecord.StepOf(_entry) : null;

    /// <summary>
    /// Kills and saves share one cap. With PerDeed 2 and MostDeeds 10, 9 kills and 5 saves pay 20,
    /// not 28.
    /// </summary>
    private int Merit => Number("PerDeed") * Math.Min(Number("MostDeeds"), (int)(_entry.kills + _entry.saves)) + (_entry.is_mvp ? Number("Mvp") : 0);

    private static int Number(string name) => ConfigGlobalTable.GetInt($"MatchReward:{name}");

    [Listener]
    private static void OnEnded(Call call, MatchEnded end)
    {
        // Has to run before any pay is worked out, since Merit reads is_mvp.
        Distinctions.Award(end);
        foreach (var seat in end.People)
        {
            if (call.Find(seat.OpenId) is not { } account)
                continue;
            var pay = new MatchPay(account, seat, end);
            // Custom matches, players who quit and seats listed as absent earn nothing, but still
            // get their totals.
            if (!end.Order.Mode.IsCustomType() && pay._entry.result != MatchResultType.MRT_QUIT && !end.Absent.Contains(seat.Slot))
                pay.Grant();
            else
                pay._entry.item_virir_delta = 0;
            DescribeTotals(account, pay._entry);
        }
    }

    [Listener]
    private static void OnQuit(Call call, MatchQuit quit)
    {
        if (call.Find(quit.Seat.OpenId) is { } account)
            DescribeTotals(account, quit.Result.results[quit.Seat.Slot]);
    }

    private static void DescribeTotals(Account account, MatchResult entry)
    {
        var inventory = account.Inventory;
        entry.user_level = account.Profile.Level;
        entry.exp = inventory.Count(EMoneyType.kExp);
        entry.virir = inventory.Virir;
        entry.daily_total_earned_virir = (uint)DailyCoins.EarnedBy(account);
        entry.pet_food_count = inventory.Count(Pets.Food);
        entry.diamond = (int)inventory.Diamond;
        if (CoopRecord.BestOf(account) is > 0 and var best)
            entry.highest_record = best;
        entry.booster_list.AddRange(inventory.OfType(EItemType1.kBoost)
            .Select(item => new PbBoosterInfo { booster_id = item.Row.ID, booster_expires = (uint)(item.Holding.Expires ?? 0) }));
        // If nothing has set the gauge for this match, both values become the current count, so
        // the result shows no progress.
        if (!entry.ShouldSerializecur_win_exp_reward_point())
            entry.pre_win_exp_reward_point = entry.cur_win_exp_reward_point = account.Get<WinGauge>().Wins;
    }

    private void Grant()
    {
        _entry.hottime_boost.AddRange(seat.Boosts);
        _entry.has_pet_exp_booster = _entry.has_pet_virir_booster = seat.Player is { PetID: > 0, PetLevel: > 0 };
        GrantExperience();
        GrantCoins();
        if (CoopStep != null)
            CoopRecord.Count(account, _entry);
        else
            account.Get<WinGauge>().Count(account, _entry);
        // Takes no more food than there is, so a short supply is simply used up.
        if (seat.Player.PetLevel > 0 && PetTable.GetTableRow(seat.Player.PetID ?? 0) is { } pet)
            _inventory.Take(Pets.Food, Math.Min(pet.FoodPerMatch, _inventory.Count(Pets.Food)));
        ReportDeeds();
    }

    private void GrantExperience()
    {
        _entry.has_bubble_pass_exp_bonus = Has((int)EBubblePassIds.kExpBoostToken);
        // The sum binds tighter than ??, so a cooperative step pays its own reward without Merit.
        // Otherwise, with LoseExp 100, a Success of 0.5 gives 150 plus Merit.
        var plain = CoopStep?.ExpReward ?? (int)(Number("LoseExp") * (1 + Success)) + Merit;
        var bonus = plain * BonusPercent(EBoostItem.kExpBoost, HottimeBoostType.HBT_EXP_BOOST, _entry.has_bubble_pass_exp_bonus) / 100;
        // Read before the grant, because the level rewards below cover the span from this level to
        // the one after it.
        var level = account.Profile.Level;
        _entry.exp_delta = _inventory.Grant(EMoneyType.kExp.ToItemID(), plain + bonus).item.count_delta;
        _entry.bonus_exp = Math.Max(0, _entry.exp_delta - plain);
        _inventory.Grant(LevelRewards.Between(level, account.Profile.Level));
    }

    private void GrantCoins()
    {
        _entry.has_bubble_pass_virir_bonus = Has((int)EBubblePassIds.kVirirBoostToken);
        _entry.has_party_bonus = end.Order.Room.users.Exists(user => user.uid == seat.Slot && user.is_party);
        // Percentages are added up, not compounded: 20 and 50 make 70. The partner flag is already
        // set here, because PartnerPay listens at an earlier order.
        var percent = BonusPercent(EBoostItem.kVirirBoost, HottimeBoostType.HBT_VIRIR_BOOST, _entry.has_bubble_pass_virir_bonus)
            + (_entry.has_party_bonus ? Number("PartyPercent") : 0) + (_entry.has_partner_bonus ? Partnership.Of(account)?.Level.PartyBonus ?? 0 : 0);
        var plain = CoopStep?.VirirReward ?? (int)(RewardVirirTable.GetTableRow(CoinRow)!.Lose * (1 + Success)) + Merit;
        // Bonus coins count towards the daily limit too. If 100 plain coins and 50 percent ask for
        // 150 but only 80 are admitted, the bonus below is 0, not negative.
        _entry.virir_delta = _inventory.Grant(EMoneyType.kVirir.ToItemID(), DailyCoins.Admit(account, plain + plain * percent / 100)).item.count_delta;
        _entry.bonus_virir = Math.Max(0, _entry.virir_delta - plain);
        // Admitted separately and after the match coins, so items get only what those have left of
        // the limit.
        if (_entry.item_virir_delta > 0)
            _entry.item_virir_delta = _inventory.Grant(EMoneyType.kVirir.ToItemID(), DailyCoins.Admit(account, _entry.item_virir_delta)).item.count_delta;
    }

    /// <summary>
    /// The pet flag for experience serves coins as well, since Grant gives both pet flags the same
    /// value.
    /// </summary>
    private int BonusPercent(EBoostItem booster, HottimeBoostType hotTime, bool hasPass) =>
        _entry.time_bonus_percent + (Has((int)booster) ? Number("BoosterPercent") : 0) + (hasPass ? Number("PassPercent") : 0)
        + (_entry.has_pet_exp_booster ? Number("PetPercent") : 0)
        + _entry.hottime_boost.Where(boost => boost.boost_type == hotTime).Sum(boost => boost.boost_percentage);

    private bool Has(int itemId) => _inventory.Count(itemId) > 0;

    private void ReportDeeds()
    {
        account.Report(EQuestType.kJoinMatchWithChar, subject: seat.Player.CharacterType);
        // Players who hold out together have no rivals, so they can't win.
        var hasWon = CoopStep == null && _entry.result == MatchResultType.MRT_WIN;
        (EQuestType Type, long Amount)[] deeds =
        [
            (EQuestType.kJoinMatchWithParty, _entry.has_party_bonus ? 1 : 0), (EQuestType.kWinningMatch, hasWon ? 1 : 0),
            (EQuestType.kCaptureEnemyInMatch, _entry.captures), (EQuestType.kKillEnemy, _entry.kills), (EQuestType.kSaveMyTeam, _entry.saves),
            .. end.Deeds.Where(deed => deed.Key.Player == seat.Slot).Select(deed => (deed.Key.Type, (long)deed.Value)),
        ];
        // Deeds with an amount of zero aren't reported at all.
        foreach (var (type, amount) in deeds.Where(deed => deed.Amount > 0))
            account.Report(type, amount, (int)end.Order.Mode);
    }
}

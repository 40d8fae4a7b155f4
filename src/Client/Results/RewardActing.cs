using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Items;
using Kiv.Tables.Match;

namespace Kiv.Client.Results;

/// <summary>Animates the rewards: the experience bar, the bonuses, today's coins, and the bar that counts wins.</summary>
public sealed class RewardActing : IDisposable
{
    private const float WinsPerSecond = 30;

    private readonly RewardBoard _board;
    private readonly MatchResult _result;
    private readonly bool _isRevisited;
    private readonly List<Routine> _routines = [];
    private IDisposable? _sound;

    public RewardActing(RewardBoard board, FinishedMatch match, Component owner)
    {
        (_board, _result, _isRevisited) = (board, match.ResultOf(match.Primary), match.IsRevisited);
        board.PaysCoins.Value = !match.IsRehearsal;
        board.HasClubPoint.Value = !string.IsNullOrEmpty(_result.club_name) && _result.club_point_delta > 0;
        board.ClubPoint.Value = I18N.Format("RESULT:WORD_CLUB_POINTS", _result.club_point_delta);
        board.HasFriendship.Value = _result.partner_exp_delta > 0 || _result.has_partner_bonus;
        board.FriendshipPoint.Value = $"+{_result.partner_exp_delta}";
        board.FriendshipReset.Value = _result is { has_partner_bonus: true, partner_exp_delta: 0 } ? DateTimeUtility.DailyResetLeftTimeToString() : "";
        board.HasRating.Value = _result is { ladder_profile: not null, ladder_rating_delta: not 0 };
        board.Rating.Show(UIResourceWrapper.LoadLadderSprite((int)(_result.ladder_profile?.ladder_tier ?? 0)), _result.ladder_rating_delta,
            DataManager.User.GetModeGroupNamebyGameMode(match.Mode.ID));
        ShowEarned(board.Exp, EMoneyType.kExp, _result.exp_delta,
            NameBonuses(EBoosterType.kExp, HottimeBoostType.HBT_EXP_BOOST, _result.has_bubble_pass_exp_bonus, _result.has_pet_exp_booster));
        ShowEarned(board.Virir, EMoneyType.kVirir, _result.virir_delta + _result.item_virir_delta,
        [
            _result.item_virir_delta > 0 ? I18N.Format("RESULT:WORD_MAP_COINS", _result.item_virir_delta) : "",
            .. NameBonuses(EBoosterType.kVirir, HottimeBoostType.HBT_VIRIR_BOOST, _result.has_bubble_pass_virir_bonus, _result.has_pet_virir_booster),
            _result.has_party_bonus ? NameBonus("RESULT:WORD_PARTY", PercentOf("Party")) : "",
            _result.has_partner_bonus ? I18N.Get("RESULT:WORD_PARTNER") : "",
        ]);
        board.HasWhy.Value = (board.Rating.Why.Value + board.Exp.Why.Value + board.Virir.Why.Value) != "";
        List<IEnumerator> steps = [FillExp()];
        if (match is { Me: not null, IsRehearsal: false })
            steps.Add(ShowDailyVirir());
        // Nobody wins when all players hold out together. Of the lessons, only a won match of two teams counts.
        if (match is { Me: not null, Type: not EResultType.kZorevuroCoop }
            && (!match.IsRehearsal || _result.has_win_exp_reward || _result.cur_win_exp_reward_point > 0))
            steps.Add(FillWins());
        _routines.AddRange(steps.Select(owner.StartRoutine));
    }

    private static float Delta => Host.Current.Clock.Delta;

    public void Dispose()
    {
        _sound?.Dispose();
        _routines.ForEach(static routine => routine.Stop());
    }

    private static void ShowEarned(RewardBoard.Earning earning, EMoneyType money, int amount, IEnumerable<string> reasons) =>
        earning.Show(UIResourceWrapper.LoadItemSprite(money.ToItemID()), amount, reasons);

    private static int PercentOf(string bonus) => ConfigGlobalTable.GetInt($"MatchReward:{bonus}Percent");

    private static string NameBonus(string key, int percent) => percent > 0 ? $"{I18N.Get(key)} +{percent}%" : "";

    private IEnumerable<string> NameBonuses(EBoosterType kind, HottimeBoostType hotTime, bool hasPass, bool hasPet)
    {
        var hasBooster = _result.booster_list.Exists(running =>
            ItemTable.GetTableRow(running.booster_id) is { Type1: (int)EItemType1.kBoost } item && item.Type2 == (int)kind);
        return
        [
            _result.time_bonus_percent > 0 ? I18N.Format("ZOMBIE:WORD_TIME_BONUS", $"{_result.time_bonus_percent}%") : "",
            NameBonus("RESULT:WORD_BOOSTER", hasBooster ? PercentOf("Booster") : 0), NameBonus("BPASS:WORD_BPASS", hasPass ? PercentOf("Pass") : 0),
            NameBonus("ROOM:WORD_PET", hasPet ? PercentOf("Pet") : 0),
            NameBonus("EVENT:TITLE_BOOST", _result.hottime_boost.Where(boost => boost.boost_type == hotTime).Sum(static boost => boost.boost_percentage)),
        ];
    }

    /// <summary>
    /// Fills the experience bar. This takes one second for any amount. If the match has led to a new level, the bar starts there, and the
    /// next page presents that level.
    /// </summary>
    private IEnumerator FillExp()
    {
        var level = UserExpTable.Get()!.Rows.GetLevel((int)_result.exp);
        var start = _isRevisited ? _result.exp : Math.Max(_result.exp - _result.exp_delta, UserExpTable.GetTableRow(level)?.AccrueExp ?? 0);
        var next = UserExpTable.GetTableRow(level + 1);
        _board.Level.Value = I18N.Format("COMMON:WORD_LV", level);
        Show(start);
        if (_result.exp <= start)
            yield break;
        yield return Wait.Seconds(0.5f);
        _sound = SoundClipController.Instance.PlayFXClipForever("expprogress");
        for (float exp = start; exp < _result.exp;)
        {
            Show(exp = MathF.Min(_result.exp, exp + (_result.exp - start) * Delta));
            yield return null;
        }
        _sound.Dispose();

        // The bonus bar is behind the normal bar, so only its part for the bonus is visible.
        void Show(float exp)
        {
            _board.ExpBonusSlider.Value = ShareOf(exp);
            _board.ExpSlider.Value = ShareOf(MathF.Min(exp, _result.exp - _result.bonus_exp));
        }

        float ShareOf(float exp) => next == null ? 1 : Math.Clamp(1 - (next.AccrueExp - exp) / next.NeedExp, 0, 1);
    }

    private IEnumerator ShowDailyVirir()
    {
        var (user, inventory) = (DataManager.User.ServerData, DataManager.Inventory);
        var limit = user.DailyVirirLimit.Value + (ConfigBubblePassTable.Get()?.GetVirirLimitRaise(
            inventory.HasBubblePassToken(EBubblePassIds.kVirirLimitToken1), inventory.HasBubblePassToken(EBubblePassIds.kVirirLimitToken2)) ?? 0);
        var earned = user.DailyVirirEarned.Value;
        // Far from the limit, it says nothing that a player needs.
        _board.DailyActive.Value = earned >= limit / 2;
        _board.DailySlider.Value = (float)earned / Math.Max(1, limit);
        _board.DailyRatio.Value = $"{earned} / {limit}";
        while (earned >= limit)
        {
            _board.ResetTime.Value = DateTimeUtility.DailyResetLeftTimeToString();
            yield return Wait.Seconds(1);
        }
    }

    private IEnumerator FillWins()
    {
        var goal = ConfigGlobalTable.GetInt("MatchReward:WinExpGoalPoint");
        if (goal <= 0)
            yield break;
        var count = ConfigGlobalTable.GetInt("MatchReward:WinExpRewardCount");
        (_board.WinsActive.Value, _board.GiftCount.Value) = (true, count > 1 ? $"{count}" : "");
        _board.GiftImage.Value = UIResourceWrapper.LoadItemSprite(ConfigGlobalTable.GetInt("MatchReward:WinExpRewardItem"));
        _board.WinsLabel.Value = I18N.Get("RESULT:WORD_WINS");
        _board.GiftButton.OnPointerHold = () => _board.GiftDescActive.Value = true;
        _board.GiftButton.OnPointerRelease = () => _board.GiftDescActive.Value = false;
        float wins = _isRevisited ? _result.cur_win_exp_reward_point : _result.pre_win_exp_reward_point;
        // Show at once that this match counts, because the yellow bar moves only later.
        _board.WinsGain.Value = !_isRevisited && (_result.has_win_exp_reward || _result.cur_win_exp_reward_point > wins) ? "+1" : "";
        ShowTotal(_result.has_win_exp_reward && !_isRevisited ? goal : _result.cur_win_exp_reward_point);
        Show();
        if (_isRevisited)
            yield break;
        yield return Wait.Seconds(3);
        if (_result.has_win_exp_reward)
        {
            yield return RunTo(goal);
            _board.GiftEffect.Value = true;
            _board.WinsLabel.Value = I18N.Get("RESULT:MSG_CHECK_REWARD_MAILBOX");
            yield return Wait.Seconds(3);
            _board.WinsLabel.Value = I18N.Get("RESULT:WORD_WINS");
            wins = 0;
            ShowTotal(_result.cur_win_exp_reward_point);
            Show();
        }
        yield return RunTo(_result.cur_win_exp_reward_point);

        void Show() => _board.WinsSlider.Value = wins / goal;

        void ShowTotal(int total) => (_board.WinsGainSlider.Value, _board.WinsText.Value) = ((float)total / goal, $"{total}/{goal}");

        IEnumerator RunTo(int end)
        {
            while (wins < end)
            {
                wins = MathF.Min(end, wins + WinsPerSecond * Delta);
                Show();
                yield return null;
            }
        }
    }
}

/*
 * Fills the reward board of a finished match and then animates it. The constructor writes the
 * fixed texts and icons, and starts up to four routines that run side by side: the experience bar,
 * the bonus messages, today's coins and the win bar. They share the board and the result, and
 * TellBonuses relies on the flags that Mark has set before. On a revisited match the two bars
 * begin at their final values. Dispose stops the sound and the routines, so the owner of the board
 * must call it when leaving early.
 */
using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Items;
using Kiv.Tables.Match;

namespace Kiv.Client.Results;

/// <summary>Animates the rewards: the experience bar, the bonuses, today's coins, and the bar that counts wins.</summary>
public sealed class RewardActing : IDisposable
{
    /// <summary>
    /// In points of the win bar: 15 points take half a second.
    /// </summary>
    private const float WinsPerSecond = 30;

    private readonly RewardBoard _board;
    private readonly MatchResult _result;
    private readonly bool _isRevisited;
    private readonly List<Routine> _routines = [];
    private readonly int _petId;
    /// <summary>
    /// The looping sound of the experience bar; null until the bar starts to move.
    /// </summary>
    private IDisposable? _sound;

    public RewardActing(RewardBoard board, FinishedMatch match, Component owner)
    {
        (_board, _result, _isRevisited) = (board, match.ResultOf(match.Primary), match.IsRevisited);
        board.HasClubPoint.Value = !string.IsNullOrEmpty(_result.club_name) && _result.club_point_delta > 0;
        board.ClubPoint.Value = I18N.Format("RESULT:WORD_CLUB_POINTS", _result.club_point_delta);
        board.HasFriendship.Value = _result.partner_exp_delta > 0 || _result.has_partner_bonus;
        board.FriendshipPoint.Value = $"{_result.partner_exp_delta}";
        // A partner bonus that brought no points shows the time until the daily reset instead.
        board.FriendshipReset.Value = _result is { has_partner_bonus: true, partner_exp_delta: 0 } ? DateTimeUtility.DailyResetLeftTimeToString() : "";
        _petId = match.Primary.Character.PetID ?? 0;
        // Both calls must come before the routines start, because TellBonuses reads HasHotTime and
        // HasBooster.
        Mark(board.Exp, EBoosterType.kExp, HottimeBoostType.HBT_EXP_BOOST, _result.has_bubble_pass_exp_bonus);
        Mark(board.Virir, EBoosterType.kVirir, HottimeBoostType.HBT_VIRIR_BOOST, _result.has_bubble_pass_virir_bonus);
        board.Coins.Value = $"{_result.virir_delta}";
        string[] extras =
        [
            _result.item_virir_delta > 0 ? I18N.Format("RESULT:WORD_MAP_COINS", _result.item_virir_delta) : "",
            _result.has_party_bonus ? I18N.Get("RESULT:WORD_PARTY") : "", _result.has_partner_bonus ? I18N.Get("RESULT:WORD_PARTNER") : "",
        ];
        board.Virir.Extra.Value = string.Join(", ", extras.Where(static extra => extra != ""));
        // Calling an iterator method runs none of its body yet. The routines begin only with
        // StartRoutine below.
        List<IEnumerator> steps = [FillExp(), TellBonuses()];
        if (match is { Me: not null, IsRehearsal: false })
            steps.Add(ShowDailyVirir());
        // Nobody wins when all players hold out together.
        if (match is { Me: not null, IsRehearsal: false, Type: not EResultType.kZorevuroCoop })
            steps.Add(FillWins());
        _routines.AddRange(steps.Select(owner.StartRoutine));
    }

    private static float Delta => Host.Current.Clock.Delta;

    public void Dispose()
    {
        _sound?.Dispose();
        _routines.ForEach(static routine => routine.Stop());
    }

    /// <summary>Shows the short messages about the hot time, the booster and the pet, first those for the experience.</summary>
    private IEnumerator TellBonuses()
    {
        var booster = I18N.Format("RESULT:MSG_BOOSTER", ConfigGlobalTable.GetInt("MatchReward:BoosterPercent"));
        (RewardBoard.Earning, bool)[] earnings = [(_board.Exp, _result.has_pet_exp_booster), (_board.Virir, _result.has_pet_virir_booster)];
        foreach (var (earning, hasPetBonus) in earnings)
        {
            // The hot time has priority. With both, the booster's message follows in the second
            // round; with a booster alone, its message simply stays for both rounds.
            earning.Message.Value = earning.HasHotTime ? I18N.Get("RESULT:MSG_HOT_TIME") : earning.HasBooster ? booster : "";
            if (!hasPetBonus)
                continue;
            earning.PetIcon.Value = UIResourceWrapper.LoadPetSprite(_petId);
            earning.PetButton.OnPointerRelease = SharedTooltip.CloseTooltip;
            earning.PetButton.OnPointerHold = () =>
            {
                // The pet is looked up when the button is held. An id without a row, such as 0 for
                // no pet, opens no tooltip.
                if (PetTable.GetTableRow(_petId) is { } pet)
                    SharedTooltip.OpenContentsTooltip(earning.PetIcon.Value, I18N.Get(pet.Name), I18N.Get("RESULT:MSG_PET_BONUS"));
            };
            // Each pet bonus appears after its own pause, so with two of them the messages last
            // 0.75 + 0.75 + 1.5 + 1.5 = 4.5 seconds in all.
            yield return Wait.Seconds(0.75f);
            earning.HasPetBonus.Value = true;
        }
        yield return Wait.Seconds(1.5f);
        foreach (var (earning, _) in earnings)
            earning.Message.Value = earning.HasBooster ? booster : "";
        yield return Wait.Seconds(1.5f);
        foreach (var (earning, _) in earnings)
            earning.Message.Value = "";
    }

    /// <summary>
    /// Sets the flags, tooltips and icon for one kind of earning.
    /// </summary>
    private void Mark(RewardBoard.Earning earning, EBoosterType booster, HottimeBoostType hotTime, bool hasPass)
    {
        earning.HasHotTime.Value = _result.hottime_boost.Exists(boost => boost.boost_type == hotTime);
        // A running booster counts only if its item is a boost of this kind, so a booster for
        // coins doesn't mark the experience.
        earning.HasBooster.Value = _result.booster_list.Exists(running =>
            ItemTable.GetTableRow(running.booster_id) is { Type1: (int)EItemType1.kBoost } item && item.Type2 == (int)booster);
        var token = booster == EBoosterType.kExp ? EBubblePassIds.kExpBoostToken : EBubblePassIds.kVirirBoostToken;
        // The tooltip describes the pass token only if the pass is the sole source of the bonus.
        // Otherwise it describes the first boost item of this kind, and the table must have one,
        // because First throws if nothing matches.
        var boost = hasPass && !earning.HasBooster ? ItemTable.GetTableRow((int)token)!
            : ItemTable.Get()!.Rows.First(item => item.Type1 == (int)EItemType1.kBoost && item.Type2 == (int)booster);
        earning.BoostButton.OnPointerRelease = earning.HotTimeButton.OnPointerRelease = SharedTooltip.CloseTooltip;
        earning.BoostButton.OnPointerHold = () =>
            SharedTooltip.OpenContentsTooltip(UIResourceWrapper.LoadItemSprite(boost.ID), I18N.Get(boost.Name), I18N.Get(boost.Desc));
        earning.HotTimeButton.OnPointerHold = () => SharedTooltip.OpenContentsTooltip(UIResourceWrapper.LoadCommonSprite("icon_skill_hottime"),
            I18N.Get("EVENT:TITLE_BOOST"), I18N.Get(hotTime == HottimeBoostType.HBT_EXP_BOOST ? "HOTTIME:WORD_EXP" : "HOTTIME:WORD_COINS"));
        var kind = booster == EBoosterType.kExp ? "exp" : "virir";
        // Four pictures cover the booster and the pass: both, booster only, pass only, or neither.
        // The hot time has its own button and plays no part here.
        earning.BoostIcon.Value = UIResourceWrapper.LoadCommonSprite((earning.HasBooster.Value, hasPass) switch
        {
            (true, true) => $"icon_booster_pre_{kind}",
            (true, false) => $"icon_booster_{kind}",
            (false, true) => $"icon_bubblepass_{kind}",
            _ => $"icon_booster_{kind}_no",
        });
    }

    /// <summary>Fills the experience bar through all levels that the match has brought. This takes one second for any amount.</summary>
    private IEnumerator FillExp()
    {
        // Normally starts at the total from before the match. A revisited match starts at the end,
        // so the next check leaves after drawing the bar once.
        float exp = _isRevisited ? _result.exp : _result.exp - _result.exp_delta;
        var level = ShowExp(exp);
        if (exp >= _result.exp)
            yield break;
        yield return Wait.Seconds(0.5f);
        _sound = SoundClipController.Instance.PlayFXClipForever("expprogress");
        while (exp < _result.exp)
        {
            // Adds the gain times the frame time: a gain of 120 moves by 2.4 in a frame of 0.02
            // seconds. The minimum stops the last step exactly at the total, which also ends the
            // loop.
            exp = MathF.Min(_result.exp, exp + _result.exp_delta * Delta);
            // Compares whole levels, so a frame that passes two of them plays the effect once.
            if (ShowExp(exp) is var reached && reached > level)
            {
                // Switching the effect off and on restarts it.
                (level, _board.LevelupEffect.Value) = (reached, false);
                _board.LevelupEffect.Value = true;
            }
            yield return null;
        }
        _sound.Dispose();
    }

    /// <summary>
    /// Shows the experience and returns its level. The bonus bar is behind the normal bar, so only its part for the bonus is visible.
    /// </summary>
    private int ShowExp(float exp)
    {
        var level = UserExpTable.Get()!.Rows.GetLevel((int)exp);
        var next = UserExpTable.GetTableRow(level + 1);
        _board.Level.Value = I18N.Format("COMMON:WORD_LV", level);
        _board.ExpBonusSlider.Value = ShareOf(exp);
        // The normal bar stops before the bonus: with a total of 700 and a bonus of 80 it ends at
        // 620, while the bonus bar behind it goes on to 700.
        _board.ExpSlider.Value = ShareOf(MathF.Min(exp, _result.exp - _result.bonus_exp));
        return level;

        // The share of the way to the next level. If that level needs 1000 in total and 400 of its
        // own, then 700 gives 1 - 300 / 400 = 0.25. The clamp gives 0 if the amount lies below the
        // current level, as the normal bar's can. At the last level there is no next row, and the
        // bar is full.
        float ShareOf(float amount) => next == null ? 1 : Math.Clamp(1 - (next.AccrueExp - amount) / next.NeedExp, 0, 1);
    }

    private IEnumerator ShowDailyVirir()
    {
        var (user, inventory) = (DataManager.User.ServerData, DataManager.Inventory);
        // Pass tokens raise the limit. Without the pass table the raise is 0.
        var limit = user.DailyVirirLimit.Value + (ConfigBubblePassTable.Get()?.GetVirirLimitRaise(
            inventory.HasBubblePassToken(EBubblePassIds.kVirirLimitToken1), inventory.HasBubblePassToken(EBubblePassIds.kVirirLimitToken2)) ?? 0);
        var (earned, loadedAt) = (user.DailyVirirEarned.Value, ServerTime.UtcNow.ToTimestamp());
        _board.DailyActive.Value = true;
        // The minimum of 1 avoids a division by zero if the limit is 0.
        _board.DailySlider.Value = (float)earned / Math.Max(1, limit);
        _board.DailyRatio.Value = $"{earned} / {limit}";
        // If the reset has passed since the match, the limit has no time left to show.
        while (earned >= limit && user.DailyVirirLimitResetTimestamp.Value > loadedAt)
        {
            _board.ResetTime.Value = DateTimeUtility.DailyResetLeftTimeToString();
            yield return Wait.Seconds(1);
        }
    }

    private IEnumerator FillWins()
    {
        var goal = ConfigGlobalTable.GetInt("MatchReward:WinExpGoalPoint");
        var (item, count) = (ConfigGlobalTable.GetInt("MatchReward:WinExpRewardItem"), ConfigGlobalTable.GetInt("MatchReward:WinExpRewardCount"));
        // An incomplete configuration ends the routine before the win bar is switched on.
        if (goal <= 0 || item == 0 || count == 0)
            yield break;
        (_board.WinsActive.Value, _board.GiftCount.Value) = (true, count > 1 ? $"{count}" : "");
        _board.GiftImage.Value = UIResourceWrapper.LoadItemSprite(item);
        _board.GiftButton.OnPointerHold = () => _board.GiftDescActive.Value = true;
        _board.GiftButton.OnPointerRelease = () => _board.GiftDescActive.Value = false;
        // Show and RunTo below share this variable, so setting it moves the bar at the next Show.
        float wins = _isRevisited ? _result.cur_win_exp_reward_point : _result.pre_win_exp_reward_point;
        Show();
        if (wins == _result.cur_win_exp_reward_point)
            yield break;
        yield return Wait.Seconds(3);
        // A reward means that the bar has passed its goal and begun again. With a goal of 100, 90
        // points before and 15 now, it runs from 90 to 100, shows the gift, and then runs from 0
        // to 15.
        if (_result.has_win_exp_reward)
        {
            yield return RunTo(goal);
            _board.GiftEffect.Value = true;
            Tell.Line("RESULT:MSG_CHECK_REWARD_MAILBOX", isModal: false);
            yield return Wait.Seconds(1);
            // Without this reset, the last run would end at once, because the bar would already be
            // above its target.
            wins = 0;
            Show();
        }
        yield return RunTo(_result.cur_win_exp_reward_point);

        // The text cuts off fractions, so 12.9 of 100 reads 12/100 while the slider stands at
        // 0.129.
        void Show() => (_board.WinsSlider.Value, _board.WinsText.Value) = (wins / goal, $"{(int)wins}/{goal}");

        // Moves the bar up to the given value and never down. It does nothing if the bar is
        // already there.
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

/*
 * Plays the rating change after a ranked match as one coroutine. Present opens the view with the
 * old tier, rolls the rating with Roll, runs ChangeTier if the tier differs, and then waits for
 * the OK button. The skip button sets _isSkipped, which the waits and the roll all check, so one
 * press cuts short everything up to the confirmation. Close releases the sound and the view, and
 * is reached both from the end of Present and from a change of stage.
 */
using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Rankings;

namespace Kiv.Client.Results;

/// <summary>The screen after a ranked match. It counts the rating up or down to its new value, and shows a new tier.</summary>
[ScreenOf(StageEnum.kGameScoreResult)]
public sealed class StageImplLadderResult : StageImpl
{
    private const float RollSeconds = 1.5f, LastLook = 1.1717178f;
    private const int LastBronzeTier = 3;

    private ProxyData_LadderResultPopup _view = null!;
    private IDisposable? _sound;
    /// <summary>
    /// Stays true once set, until the next Present resets it.
    /// </summary>
    private bool _isSkipped;
    private string _group = "";

    private static Clock Clock => Host.Current.Clock;

    /// <summary>Shows the screen. The routine ends when the player has confirmed it.</summary>
    public IEnumerator Present(FinishedMatch match, MatchResult result)
    {
        // Tiers are compared as numbers, and a higher number is a better tier.
        var oldTier = (int)result.old_ladder_profile.ladder_tier;
        var tier = (int)result.ladder_profile.ladder_tier;
        var rating = result.ladder_profile.ladder_rating;
        var isConfirmed = false;
        _view = KivUIs.Instance.Open<ProxyData_LadderResultPopup>(UISlotType.kScoreResult_LadderResultPopup);
        (_isSkipped, _group) = (false, DataManager.User.GetModeGroupNamebyGameMode(match.Mode.ID));
        IsVisible = true;
        _view.ButtonSkip.Value = () => _isSkipped = true;
        _view.ButtonOK.Value = () => isConfirmed = true;
        _view.ButtonSkipActive.Value = true;
        _view.Title.Value = result.result switch
        {
            MatchResult.MatchResultType.MRT_WIN => I18N.Get("COMMON:WORD_WIN"),
            MatchResult.MatchResultType.MRT_DRAW => I18N.Get("COMMON:WORD_DRAW"),
            MatchResult.MatchResultType.MRT_LOSE or MatchResult.MatchResultType.MRT_QUIT => I18N.Get("COMMON:WORD_LOSE"),
            _ => "",
        };
        _view.Background.Value = match.Backdrop;
        ShowTier(oldTier);
        yield return WaitForSkipOrSeconds(1);
        // The order of the cases matters: the break and bronze messages are reached only when the
        // rating did not move. A delta of 0 in tier 2, outside break time, gives the bronze guard
        // message.
        _view.TierChangedText.Value = I18N.Get(result.ladder_rating_delta switch
        {
            > 0 => "RANKED:MSG_POINT_OBTAIN",
            < 0 => "RANKED:MSG_POINT_LOSE",
            _ when match.Result.is_breaktime => "GAMEMODE:MSG_BREAK_INFO",
            _ => tier is >= 1 and <= LastBronzeTier ? "RANKED:MSG_POINT_GUARD_BRONZE" : "RANKED:MSG_POINT_NO_CHANGE",
        });
        yield return Roll(rating, result.ladder_rating_delta);
        if (tier != oldTier)
            yield return ChangeTier(oldTier, tier);
        // Leaves the final state on view for a moment before the skip button gives way to OK.
        yield return WaitForSkipOrSeconds(LastLook);
        (_view.ButtonSkipActive.Value, _view.ButtonOKActive.Value) = (false, true);
        yield return Wait.Until(() => isConfirmed);
        Close();
    }

    public override bool Close()
    {
        // Makes a second call harmless, and guards _view, which is unset before the first Present.
        if (!IsVisible)
            return true;
        // The stage can change in the middle of a roll, before Roll has released the sound itself.
        DisposableHelper.Emptify(ref _sound);
        _view.Unload();
        IsVisible = false;
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage) => Close();

    private static string GetTierName(int tier) => LadderTable.GetTableRow(tier)?.GetColoredName() ?? "";

    private void ShowTier(int tier)
    {
        _view.CurTierImage.Value = UIResourceWrapper.LoadLadderSprite(tier);
        _view.TierName.Value = $"{_group} · {Rankings.RankingModes.TierName(tier)}";
    }

    private IEnumerator Roll(int rating, int delta)
    {
        if (delta == 0)
        {
            _view.LadderRatingDeltaLabel.Value = I18N.Format("RANKED:MSG_POINT_NO_CHANGE_AMOUNT", rating);
            yield return WaitForSkipOrSeconds(RollSeconds);
            yield break;
        }
        _sound = SoundClipController.Instance.PlayFXClip(delta > 0 ? "increase_tierscore" : "decrease_tierscore");
        // The variable left falls from 1 to 0, and its fourth power makes the number move fast at
        // first and settle slowly. For a rating of 1020 after a gain of 20, it starts at 1000 and
        // shows 1019 halfway, because 20 × 0.0625 is 1.25 and 1018.75 is rounded up. A skip sets
        // left to 0, so the exact new rating is drawn once before the loop ends.
        for (var (end, left) = (Clock.UnscaledTime + RollSeconds, 1.0); left > 0;)
        {
            left = _isSkipped ? 0 : Math.Max(0, end - Clock.UnscaledTime) / RollSeconds;
            _view.LadderRatingDeltaLabel.Value = I18N.Format(delta > 0 ? "RANKED:MSG_POINT_UP_AMOUNT" : "RANKED:MSG_POINT_DOWN_AMOUNT",
                (int)Math.Ceiling(rating - delta * Math.Pow(left, 4)), Math.Abs(delta));
            yield return null;
        }
        DisposableHelper.Emptify(ref _sound);
    }

    /// <summary>
    /// The old tier fades out before ShowTier swaps the picture and name, so the swap happens
    /// between the two animations. A player who had no rank keeps the earlier point message, since
    /// there is no old tier to name.
    /// </summary>
    private IEnumerator ChangeTier(int from, int to)
    {
        _view.CurTierAnimator.SendTriggerCondition("fadeout");
        yield return WaitForSkipOrSeconds(1.5f);
        if (from != (int)LadderTierType.LADDER_UNRANK)
            _view.TierChangedText.Value = I18N.Format(from < to ? "RANKED:MSG_PROMOTED" : "RANKED:MSG_DEMOTED", GetTierName(from), GetTierName(to));
        ShowTier(to);
        _view.CurTierAnimator.SendTriggerCondition("fadein");
        SoundClipController.Instance.PlayFXClip(from < to ? "upgrade_tier" : "degrade_tier");
    }

    /// <summary>
    /// The deadline is fixed when this is called, not when the wait is first checked, so yield the
    /// result at once.
    /// </summary>
    private Wait WaitForSkipOrSeconds(float seconds)
    {
        var end = Clock.Time + seconds;
        return Wait.Until(() => _isSkipped || Clock.Time >= end);
    }
}

public sealed class ProxyData_LadderResultPopup : ProxyData
{
    public readonly SpriteField Background = new(), CurTierImage = new();
    public readonly StringField Title = new(), TierName = new(), LadderRatingDeltaLabel = new(), TierChangedText = new();
    public readonly AnimatorField CurTierAnimator = new();
    public readonly ButtonField ButtonSkip = new(), ButtonOK = new();
    public readonly BoolField ButtonSkipActive = new(), ButtonOKActive = new();
}

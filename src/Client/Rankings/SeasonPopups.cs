/*
 * Presents the news about seasons one popup at a time. Each popup opens its view in Present, fills
 * the view's fields and binds the OK button to Unload, which then runs OpenNext to let the lobby's
 * queue continue. StageImplSeason creates the popups, and puts the code that marks the news as
 * read into OpenNext together with the next step.
 */
using System.Collections;
using Kiv.Client.Widgets;
using static Kiv.Protocol.RankingMode;

namespace Kiv.Client.Rankings;

/// <summary>A popup in the lobby's queue. The queue continues no matter how the popup is closed.</summary>
public abstract class QueuedPopup(UISlotType slot) : PopupImpl<AllowBackBtn>(slot)
{
    public Action? OpenNext { get; set; }

    public override void Unload()
    {
        // OpenNext is taken and cleared first, so a second Unload can't continue the queue twice.
        // It runs after base.Unload, so this popup is closed before the next one opens. Whoever
        // sets OpenNext to null before closing the popup stops the queue and leaves the news
        // unread.
        var next = OpenNext;
        OpenNext = null;
        base.Unload();
        next?.Invoke();
    }

    protected static string PeriodOf(long start, long end) => DateTimeUtility.PeriodWithTimeToString(
        DateTimeExtension.FromUtcTimestamp(start), DateTimeExtension.FromUtcTimestamp(end));
}

public sealed class PopupImplSeasonBegan() : QueuedPopup(UISlotType.kSeason_SeasonBeganPopup)
{
    public void Present(int season, long start, long end)
    {
        var view = Open<ProxyData_SeasonBeganPopup>();
        view.SeasonText.Value = $"{season}";
        view.SeasonTitleText.Value = RankingModes.SeasonName(season);
        (view.PeriodText.Value, view.OkButton.Value) = (PeriodOf(start, end), Unload);
    }
}

public class ProxyData_SeasonBeganPopup : ProxyData
{
    public readonly StringField SeasonText = new(), SeasonTitleText = new(), PeriodText = new();
    public readonly ButtonField OkButton = new();
}

public sealed class PopupImplSeasonClosed() : QueuedPopup(UISlotType.kSeason_SeasonClosedPopup)
{
    /// <summary>
    /// The order of the results in the popup. A mode that is missing here is still shown, after all
    /// the others.
    /// </summary>
    private static readonly RankingMode[] DisplayOrder =
        [RM_LADDER_REVIVAL, RM_LADDER_SURVIVAL, RM_LADDER_CASUAL, RM_LADDER_TOTAL, RM_LADDER, RM_LADDER_TEAM, RM_CHARISMA];

    public void Present(SCCheckRankingSeason news)
    {
        var view = Open<ProxyData_SeasonClosedPopup>();
        view.SeasonText.Value = $"{news.prev_season}";
        view.SeasonTitleText.Value = I18N.Format("RANKED:WORD_SEASON_END", news.prev_season);
        view.PeriodText.Value = PeriodOf(news.prev_start_ts, news.prev_end_ts);
        view.OkButton.Value = Unload;
        // IndexOf gives -1 for a mode outside DisplayOrder, and the cast to uint turns that into
        // 4294967295, which sorts last. Without the cast, such modes would come first. OrderBy is
        // stable, so they keep the server's order among themselves.
        view.RewardList.Value =
        [
            .. news.season_results.OrderBy(result => (uint)Array.IndexOf(DisplayOrder, result.ranking_mode))
                .Select(result => new SeasonClosedRewardScrollItemData { Result = result }),
        ];
    }
}

public sealed class ProxyData_SeasonClosedPopup : ProxyData_SeasonBeganPopup
{
    public readonly ItemDataListField RewardList = new();
}

/// <summary>
/// Shows how many points the player has lost through a long absence. The popup closes only with its OK button, which appears together with
/// the new tier.
/// </summary>
public sealed class PopupImplLadderDegradeNotice() : QueuedPopup(UISlotType.kRevivalLadderDegradeNoticePopup)
{
    public override bool CanClosePopup() => false;

    /// <summary>
    /// This is an iterator, so nothing happens, not even Open, until a routine runs it. The waits
    /// add up to 3.75 seconds before the OK button appears.
    /// </summary>
    public IEnumerator Present(SCLadderDiapausePenalty penalty)
    {
        var view = Open<ProxyData_LadderDegradePopup>();
        // Any mode other than revival and survival is shown as casual, the same grouping that
        // StageImplSeason.SlotOf uses.
        var ladder = penalty.rank_mode is RankingMode.RM_LADDER_REVIVAL or RankingMode.RM_LADDER_SURVIVAL ? penalty.rank_mode : RankingMode.RM_LADDER_CASUAL;
        (view.OkButton.Value, view.RankModeName.Value) = (Unload, ladder.Name());
        view.PrevRatingLabel.Value = $"{penalty.last_ladder_rating}";
        view.NewRatingLabel.Value = $"{penalty.current_ladder_rating}";
        view.LadderMarkSprite.Value = UIResourceWrapper.LoadLadderSprite((int)penalty.last_ladder_tier);
        yield return Wait.Seconds(1);
        view.LadderMarkAnimator.SendTriggerCondition("fadeout");
        yield return Wait.Seconds(1.2f);
        SoundClipController.Instance.PlayFXClip("decrease_tierscore");
        yield return Wait.Seconds(0.3f);
        // The sprite changes 1.5 seconds after the fade-out was triggered and just before the
        // fade-in, so the old and new tiers don't swap in full view.
        view.LadderMarkSprite.Value = UIResourceWrapper.LoadLadderSprite((int)penalty.current_ladder_tier);
        view.LadderMarkAnimator.SendTriggerCondition("fadein");
        yield return Wait.Seconds(1.25f);
        view.OkButtonActive.Value = true;
    }
}

public sealed class ProxyData_LadderDegradePopup : ProxyData
{
    public readonly AnimatorField LadderMarkAnimator = new();
    public readonly SpriteField LadderMarkSprite = new();
    public readonly StringField RankModeName = new(), PrevRatingLabel = new(), NewRatingLabel = new();
    public readonly BoolField OkButtonActive = new();
    public readonly ButtonField OkButton = new();
}

/*
 * Lists season rewards as rows built from rank bands, either for the club ranking or for one
 * ranking mode at a time. Show opens the view and picks the source; for the player rankings it
 * hands over to OnClickRankingMode, which runs again on each choice of mode. RowOf turns a band
 * into a row, with TierOf finding the tier to display. Club rows get no preview action.
 */
using Kiv.Client.Shops;
using Kiv.Tables.Economy.Clubs;
using Kiv.Tables.Economy.Rankings;
using Kiv.Tables.Items;

namespace Kiv.Client.Rankings;

public enum ERankingRewardType { kRanking, kClubRanking }

/// <summary>Shows the rewards at the end of the season, by place or by tier.</summary>
public sealed class PopupImplSeasonReward() : PopupImpl<AllowBackBtn>(UISlotType.kSeason_RewardPopup)
{
    private ProxyData_SeasonRewardPopup _view = null!;
    private PopupImplPreviewCharacterCostumePopup? _preview;

    public void Show(ERankingRewardType type)
    {
        _view = Open<ProxyData_SeasonRewardPopup>();
        _view.CloseButton.Value = Unload;
        _view.ShowRankingTypeList.Value = type == ERankingRewardType.kRanking;
        if (type == ERankingRewardType.kRanking)
            OnClickRankingMode(RankingModes.LaddersOf(RankingModes.CurrentSeason)[0]);
        else
            _view.RankingRewardList.Value =
                [.. RewardClubRankingTable.Get()!.Rows.Select((band, index) => RowOf(band, index, band.SinglePlace, isEmphasized: false, preview: null))];
    }

    public override void Unload()
    {
        // The preview is a popup of its own, so it has to be closed along with this one.
        _preview?.CloseIfOpen();
        base.Unload();
    }

    private static SeasonRankingRewardScrollItemData RowOf(RankBand band, int index, int rosette, bool isEmphasized, Action<int>? preview) => new()
    {
        Ranking = rosette, RankText = RankingModes.RangeOf(band, "-"), Tier = TierOf(band), IsEmphasized = isEmphasized,
        IsBackgroundActivated = index % 2 == 0, Rewards = band.GetFirstRewards(), RankingRewardPreviewAction = preview,
    };

    /// <summary>
    /// Finds the tier that a band stands for; null means that the band isn't about tiers, and 0
    /// that no tier matched. The arm for a maximum of -1 must stay first, as that marks the open
    /// top band and would otherwise be looked up as a number. For star points the maximum is
    /// exclusive: 500 looks up the tier at 499.
    /// </summary>
    private static int? TierOf(RankBand band) => (ERankType)band.RankType switch
    {
        ERankType.kLadderRankByLadderRating or ERankType.kLadderRankByStarPoint when band.RankValueMax == -1 => (int)LadderTierType.LADDER_MASTER,
        ERankType.kLadderRankByLadderRating => LadderTable.Get()!.Rows.FirstOrDefault(tier => tier.MatchRating == band.RankValueMin)?.Id ?? 0,
        ERankType.kLadderRankByStarPoint => LadderTable.Get()!.GetStars(band.RankValueMax - 1)?.Tier.Id ?? 0,
        _ => null,
    };

    /// <summary>
    /// Only equipment, profile borders and emoticons have a preview; a click on another item does
    /// nothing.
    /// </summary>
    private void OnShowPreview(int itemId)
    {
        if (ItemTable.GetTableRow(itemId) is { Type1: (int)EItemType1.kEquip or (int)EItemType1.kProfileBorder or (int)EItemType1.kEmoticon } item)
            (_preview = new PopupImplPreviewCharacterCostumePopup { CurrentPreviewItemData = item }).Show();
    }

    private void OnClickRankingMode(RankingMode mode)
    {
        var season = RankingModes.CurrentSeason;
        // The mode list is rebuilt on each click so that it carries the new selection, with this
        // method as its click handler. Charisma isn't a ladder and is added at the end.
        _view.RankingTypeList.Value = RankingTypeListScrollItemData.Of([.. RankingModes.LaddersOf(season), RankingMode.RM_CHARISMA], mode, OnClickRankingMode);
        _view.RankingRewardList.Value =
        [
            .. SeasonTable.Get()!.GetBands(season, (int)mode).Select((band, index) =>
                RowOf(band, index, mode == RankingMode.RM_CHARISMA ? 0 : band.SinglePlace, band.IsEmphasized, OnShowPreview)),
        ];
    }
}

public sealed class ProxyData_SeasonRewardPopup : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly BoolField ShowRankingTypeList = new();
    public readonly ItemDataListField RankingTypeList = new(), RankingRewardList = new();
}

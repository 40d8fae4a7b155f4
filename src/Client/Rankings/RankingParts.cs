using Kiv.Client.Widgets;
using Kiv.Tables.Items;

namespace Kiv.Client.Rankings;

/// <summary>
/// The mark for a place in a ranking: a rosette for the first three places, and words for all others. <c>use UI/Rankings/Parts/place</c>.
/// </summary>
public sealed class PlaceMark : Component
{
    public const int MAX_PODIUM_RANKERS = 3;

    public JOVImage RankingImage = null!;
    public JOVText RankingText = null!;

    public void Show(long place, string text)
    {
        var isPodium = place is >= 1 and <= MAX_PODIUM_RANKERS;
        (RankingImage.Sprite, RankingText.Text) = isPodium ? (UIResourceWrapper.LoadCommonSprite($"rank_tag_{place}"), "") : (null, text);
    }

    public void Show(long place) => Show(place, place == 0 ? I18N.Get("RANKED:WORD_RANKING_NONE") : $"{place}");
}

/// <summary>The mark and name of a tier on the tier's colour: <c>use UI/Rankings/Parts/tier</c>.</summary>
public sealed class TierPlate : Component
{
    public JOVImage LadderMark = null!, LadderType = null!;
    public JOVText LadderTypeText = null!;

    /// <param name="tier">The tier; null hides the plate.</param>
    public void Show(int? tier)
    {
        Object.ActiveSelf = tier != null;
        if (tier is not { } id)
            return;
        LadderMark.Sprite = UIResourceWrapper.LoadLadderSprite(id);
        LadderTypeText.Text = RankingModes.TierName(id);
        LadderType.Color = GraphicConstant.Instance.GetLadderBGColor(id);
    }
}

/// <summary>Up to seven rewards in a row: <c>use UI/Rankings/Parts/rewards</c>.</summary>
public sealed class RewardStrip : Component
{
    public RewardIcon[] Icons = new RewardIcon[7];

    public void Show(List<ItemCount> rewards, Action<int>? onClick = null) => RewardIcon.ShowAll(Icons, rewards, onClick: item => onClick?.Invoke(item.ItemID));
}

/// <summary>A player in a ranking, in the list or below it: <c>use UI/Rankings/Parts/line</c>.</summary>
public sealed class RankingLine : Component
{
    public PlaceMark Place = null!;
    public PlayerCard Card = null!;
    public TierPlate Tier = null!;
    public JOVText ScoreText = null!;
    public SceneObject StarImage = null!;

    public static PlayerPicture PictureOf(SCMatchRanking.Entry entry) =>
        new(entry.profile_image_idx, entry.profile_border, entry.platform_picture ?? "", entry.uploaded_picture_url ?? "");

    public void Show(SCMatchRanking.Entry entry, RankingMode mode)
    {
        Place.Show(entry.rank);
        Card.Show(new(entry.nickname ?? "", entry.level, PictureOf(entry))
        {
            IsComputer = ComputerAccount.Is(entry.openid ?? ""), Note = string.IsNullOrEmpty(entry.club_name) ? "" : $"[{entry.club_name}]",
        });
        Tier.Show(mode.HasTiers() ? (int)entry.ladder_tier : null);
        var isRated = entry.ShouldSerializerating() && (mode.HasTiers() || mode == RankingMode.RM_LADDER_TOTAL);
        StarImage.ActiveSelf = mode.HasTiers() && !isRated && entry.ladder_tier != LadderTierType.LADDER_UNRANK;
        ScoreText.Text = isRated ? $"{entry.rating}" : StarImage.ActiveSelf ? $"{entry.tier_score}" : mode.HasTiers() ? "" : $"{entry.score}";
    }
}

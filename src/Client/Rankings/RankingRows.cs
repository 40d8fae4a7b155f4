/*
 * Fills the rows of the ranking lists and reward lists, with one data class and one row class for
 * each kind of row. A screen or popup builds the data objects, and the row's Show method copies
 * them into its widgets. Clicks travel the other way: a button handler registered in Init calls a
 * delegate that the data object carries, so the rows know nothing of the screen that they stand
 * in.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Items;

namespace Kiv.Client.Rankings;

public sealed class RankingScrollItemData : JOVScrollItemData
{
    public required SCMatchRanking.Entry Entry { get; init; }
    public required RankingMode Mode { get; init; }
    public required Action ProfileButton { get; init; }
}

public sealed class RankingScrollItem : JOVScrollItem<RankingScrollItemData>
{
    public RankingLine Line = null!;
    public JOVButton ProfileButton = null!;

    /// <summary>
    /// The handler reads Data when the click happens, not when Init runs, so it opens the profile
    /// of the entry that the row holds at that moment.
    /// </summary>
    public override void Init() => ProfileButton.Clicked += () => Data.ProfileButton();

    protected override void Show(RankingScrollItemData data) => Line.Show(data.Entry, data.Mode);
}

/// <summary>A player's picture in the summary.</summary>
public sealed class RankingScrollItemSmall : JOVScrollItem<RankingScrollItemData>
{
    public PlaceMark Place = null!;
    public Portrait Portrait = null!;
    public JOVButton ProfileButton = null!;

    public override void Init() => ProfileButton.Clicked += () => Data.ProfileButton();

    protected override void Show(RankingScrollItemData data)
    {
        Place.Show(data.Entry.rank);
        Portrait.Show(RankingLine.PictureOf(data.Entry));
    }
}

/// <summary>A choice in a list of categories or seasons.</summary>
public sealed class RankingTypeListScrollItemData : JOVScrollItemData
{
    public required string NameText { get; init; }
    public required bool Selected { get; init; }
    public required Action OnSelected { get; init; }
    public Sprite? Sign { get; init; }

    /// <summary>
    /// Builds one row for each mode, in the given order. Each row's delegate captures its own mode,
    /// so choose receives the clicked one. If the selected mode isn't among the modes, no row is
    /// marked.
    /// </summary>
    public static List<JOVScrollItemData> Of(IEnumerable<RankingMode> modes, RankingMode selected, Action<RankingMode> choose) =>
    [
        .. modes.Select(mode => new RankingTypeListScrollItemData
        {
            NameText = mode == RankingMode.RM_WEEKLY_RANKING ? I18N.Get("RANKING:WORD_WEEKEND_RANKING") : mode.Name(),
            Sign = mode.Sign(), Selected = mode == selected, OnSelected = () => choose(mode),
        }),
    ];
}

public sealed class RankingTypeListScrollItem : JOVScrollItem<RankingTypeListScrollItemData>
{
    public JOVButton SelectButton = null!;
    public JOVText NameText = null!;
    public JOVImage Sign = null!;
    public SceneObject SelectedSet = null!;

    public override void Init() => SelectButton.Clicked += () =>
    {
        // A click on the row that is already selected is ignored, so it doesn't load the same list
        // again.
        if (!Data.Selected)
            Data.OnSelected();
    };

    protected override void Show(RankingTypeListScrollItemData data)
    {
        NameText.Text = data.NameText;
        Sign.Sprite = data.Sign;
        SelectedSet.ActiveSelf = data.Selected;
    }
}

/// <summary>A row of the reward list: the places that get the same rewards, and these rewards.</summary>
public sealed class SeasonRankingRewardScrollItemData : JOVScrollItemData
{
    /// <summary>The place. For 1 to 3, a rosette replaces the text.</summary>
    public int Ranking { get; init; }

    public string RankText { get; init; } = "";

    /// <summary>Whether the text stands beside the rosette.</summary>
    public bool ShowsPlaceAndText { get; init; }
    /// <summary>
    /// The tier that these rewards belong to, or null for rows that are defined by places. A tier
    /// keeps RankText out of the place mark.
    /// </summary>
    public int? Tier { get; init; }
    public bool IsEmphasized { get; init; }

    /// <summary>Every second row is a little paler, so that the eye stays in its row.</summary>
    public bool IsBackgroundActivated { get; init; }

    /// <summary>Whether the player's own place is in this row.</summary>
    public bool IsInRank { get; init; }

    public required List<ItemCount> Rewards { get; init; }
    public Action<int>? RankingRewardPreviewAction { get; init; }
}

public sealed class SeasonRankingRewardScrollItem : JOVScrollItem<SeasonRankingRewardScrollItemData>
{
    private static readonly Color Emphasis = Color.Parse("#FFEE9DFF"), Stripe = Color.Parse("#FFFFFF57");

    public JOVImage Background = null!;
    public PlaceMark Place = null!;
    public TierPlate Tier = null!;
    public RewardStrip Rewards = null!;
    public SceneObject MyRankingGroup = null!;
    public JOVText BestRankingText = null!;

    protected override void Show(SeasonRankingRewardScrollItemData data)
    {
        // Emphasis wins over the stripe, and a row with neither gets a clear background. Since a
        // color is set in each case, none is left from data shown earlier.
        Background.Color = data.IsEmphasized ? Emphasis : data.IsBackgroundActivated ? Stripe : Color.Clear;
        MyRankingGroup.ActiveSelf = data.IsInRank;
        // RankText can go to two widgets. The place mark gets it if there is no tier, and
        // BestRankingText gets it if ShowsPlaceAndText is set. The first row of the weekly rewards
        // uses both: place 1 for the mark, and its text beside it.
        Place.Show(data.Ranking, data.Tier == null ? data.RankText : "");
        BestRankingText.Text = data.ShowsPlaceAndText ? data.RankText : "";
        Tier.Show(data.Tier);
        Rewards.Show(data.Rewards, data.RankingRewardPreviewAction);
    }
}

public sealed class SeasonClosedRewardScrollItemData : JOVScrollItemData
{
    public required SCCheckRankingSeason.SeasonResult Result { get; init; }
}

public sealed class SeasonClosedRewardScrollItem : JOVScrollItem<SeasonClosedRewardScrollItemData>
{
    public JOVText RankingModeName = null!, ScoreText = null!, ScoreTypeLabel = null!;
    public PlaceMark Place = null!;
    public TierPlate Tier = null!;
    public RewardStrip Rewards = null!;
    public SceneObject StarIcon = null!;

    /// <summary>
    /// Shows one finished ladder or category. Modes with tiers show a tier plate and either star
    /// points or a rating, while modes without tiers show a plain score with its label.
    /// </summary>
    protected override void Show(SeasonClosedRewardScrollItemData data)
    {
        var (result, hasTiers) = (data.Result, data.Result.ranking_mode.HasTiers());
        RankingModeName.Text = result.ranking_mode.Name();
        ScoreTypeLabel.Text = hasTiers ? "" : result.ranking_mode.ScoreName();
        // The star marks a result with tiers that carries no rating. This must be set before
        // ScoreText, which reads StarIcon.ActiveSelf to choose its number.
        StarIcon.ActiveSelf = hasTiers && !result.ShouldSerializerating();
        // For example, a mode without tiers and with score 900 shows "900". A mode with tiers
        // shows its rating, such as "1500", if the result has one, and otherwise its tier_score
        // beside the star.
        ScoreText.Text = $"{(!hasTiers ? result.score : StarIcon.ActiveSelf ? result.tier_score : result.rating)}";
        // Only the first place is passed on as a number. Rank 2 gives 0 and the name of place 2,
        // so it appears as text.
        Place.Show(result.rank == 1 ? 1 : 0, RankingModes.PlaceName(result.rank));
        Tier.Show(hasTiers ? (int)result.ladder_tier : null);
        Rewards.Show(result.rewards.ConvertAll(reward => new ItemCount(reward.item_id, reward.amount)));
    }
}

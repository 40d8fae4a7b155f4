using System.Numerics;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy;

namespace Kiv.Client.Events;

/// <summary>
/// The tab with the path of levels. Beside it are the chosen level's rewards, its quests and the features that it unlocks.
/// </summary>
public sealed class PanelImplMainQuests(int level) : TabPanel(UISlotType.kGrowthGuide_Panel_MainQuests)
{
    private readonly List<GuideLevel> _levels = [.. GuideLevel.All.AsEnumerable().Reverse()];

    public int SelectedLevel { get; private set; }

    private ProxyDataGrowthGuide_MainQuests View => (ProxyDataGrowthGuide_MainQuests)ProxyRef!;

    protected override void OnShown()
    {
        RememberScrollOf(View.AdventureMapList);
        View.AdventureMapList.Value = [.. _levels.Select(row => new AdventureMapScrollItemData(row, this, isTop: row == _levels[0]))];
        View.AcquiredStarCount.Value = $"{_levels.Sum(row => row.Stars)}";
        View.MaximumStarCount.Value = $"/{GuideLevel.MostStars * _levels.Count}";
        GoTo(_levels.Find(row => row.Level == level) ?? _levels.Find(row => row.IsClaimable) ?? _levels.Find(row => row.IsReached) ?? _levels[0]);
        Disposables.Add(DataManager.Quest.CustomData.MainQuestContext.Listen(() => OnSelectAdventureMapListItem(SelectedLevel)));
        // The server doesn't report each step of the things to try.
        Server.SendCSSCShowQuest(new CSShowQuest { type = QuestListType.QLT_MAIN });
    }

    public void SelectLevelFromQuestId(int questId)
    {
        if (_levels.FindLast(row => row.QuestIds.Contains(questId)) is { } found)
            GoTo(found);
    }

    public void OnSelectAdventureMapListItem(int chosen)
    {
        var row = _levels.Find(row => row.Level == chosen)!;
        SelectedLevel = chosen;
        View.AdventureMapList.RefreshVisibleItemViews();
        View.SelectedLevel.Value = I18N.Format("COMMON:WORD_LV", chosen);
        View.UnlockedContentsList.Value = [.. ContentsOf(row)];
        View.ActiveNoUnlockedContent.Value = View.UnlockedContentsList.Value.Count == 0;
        View.ActiveDim.Value = !row.IsReached;
        View.LevelRewards.Show(row.Rewards, isReceived: row.State == EQuestState.kCompleted);
        View.ActiveReceiveRewardButton.Value = row.IsClaimable;
        View.ActiveRewarded.Value = row.State == EQuestState.kCompleted;
        View.ReceiveRewardButton.Value = () => Claim(row.Row.LevelupQuestID);
        View.LevelQuestList.Value =
        [
            .. row.QuestIds.Skip(1).Select(static id => DataManager.Quest.CustomData.MainQuestContext.Value.Info.quests.Find(quest => quest.quest_id == id))
                .OfType<PbQuestEntry>().Select(static quest => new ThingToTryScrollItemData(quest)),
        ];
    }

    private static IEnumerable<UnlockedFeatureScrollItemData> ContentsOf(GuideLevel row)
    {
        foreach (var content in ContentsUnlockTable.GetDefault().GetContentsByContents(ContentsUnlockTable.EConditionType.kLevel, row.Level)
            .Where(content => content.UnlockNotify).OrderBy(content => (content.VisualizationPriority, content.Id)))
        {
            var feature = UnlockedFeatureScrollItemData.Of(content);
            feature.QuickLink = row.IsReached ? QuestScreens.Shortcut(content) : null;
            yield return feature;
        }
    }

    /// <summary>Claims the level's gift. Then the path slides to the next level with a gift.</summary>
    private void Claim(int quest) => QuestScreens.Claim(quest, hold =>
    {
        hold.Dispose();
        if (IsShowing && _levels.Find(static row => row.IsClaimable) is { } next)
            GoTo(next, seconds: 1);
    });

    private void GoTo(GuideLevel row, float seconds = 0)
    {
        View.AdventureMapList.JumpDataIndex(_levels.IndexOf(row), centerFocusing: true, 0, seconds > 0 ? ETweenType.kLinear : ETweenType.kImmediate, seconds);
        OnSelectAdventureMapListItem(row.Level);
    }
}

public sealed class ProxyDataGrowthGuide_MainQuests : ProxyData
{
    public readonly ItemDataListField AdventureMapList = new(), UnlockedContentsList = new(), LevelQuestList = new();
    public readonly BoolField ActiveDim = new(), ActiveNoUnlockedContent = new(), ActiveReceiveRewardButton = new(), ActiveRewarded = new();
    public readonly ButtonField ReceiveRewardButton = new();
    public readonly StringField SelectedLevel = new(), AcquiredStarCount = new(), MaximumStarCount = new();
    public RewardIcons LevelRewards = null!;
}

public sealed class ThingToTryScrollItemData(PbQuestEntry quest) : JOVScrollItemData
{
    public PbQuestEntry Quest => quest;
}

/// <summary>A suggestion for what to do on a level. The player gets nothing for it, so it must not look like a quest.</summary>
public sealed class ThingToTryScrollItem : JOVScrollItem<ThingToTryScrollItemData>
{
    public JOVText Title = null!;
    public SceneObject Done = null!;

    protected override void Show(ThingToTryScrollItemData data)
    {
        var quest = data.Quest;
        Done.ActiveSelf = quest.completed;
        Title.Text = quest.completed ? QuestModelHelper.GetQuestDescription(quest.quest_id) : QuestModelHelper.GetQuestProgressLabel(quest) ?? "";
    }
}

public sealed class AdventureMapScrollItemData(GuideLevel level, PanelImplMainQuests panel, bool isTop) : JOVScrollItemData
{
    public GuideLevel Level => level;

    public PanelImplMainQuests Panel => panel;

    public bool IsTop => isTop;
}

/// <summary>One level on the winding path of levels.</summary>
public sealed class AdventureMapScrollItem : JOVScrollItem<AdventureMapScrollItemData>
{
    private const float OddX = -164, EvenX = 135;

    public SceneObject Spot = null!, Lock = null!, Highlight = null!, NewTag = null!, RewardsBalloon = null!;
    public SceneObject LineToLeft = null!, LineToRight = null!, LineColorLeft = null!, LineColorRight = null!;
    public SceneObject[] Stars = [];
    public JOVText LevelText = null!;
    public JOVButton Button = null!;
    public RewardIcons Rewards = null!;

    public override void Init() => Button.Clicked += () => Data.Panel.OnSelectAdventureMapListItem(Data.Level.Level);

    protected override void Show(AdventureMapScrollItemData data)
    {
        var (row, isOdd) = (data.Level, data.Level.Level % 2 == 1);
        Spot.Get<UiRect>()!.AnchoredPosition = new Vector2(isOdd ? OddX : EvenX, 0);
        RewardsBalloon.Get<UiRect>()!.AnchoredPosition = new Vector2(isOdd ? 150 : -150, 0);
        LevelText.Text = I18N.Format("COMMON:WORD_LV", row.Level);
        Highlight.ActiveSelf = row.Level == data.Panel.SelectedLevel;
        Lock.ActiveSelf = row.State < EQuestState.kRewardAvailable;
        NewTag.ActiveSelf = row.IsClaimable;
        foreach (var (place, star) in Stars.Index())
            star.ActiveSelf = place < row.Stars;
        LineToLeft.ActiveSelf = !data.IsTop && !isOdd;
        LineToRight.ActiveSelf = !data.IsTop && isOdd;
        LineColorLeft.ActiveSelf = LineColorRight.ActiveSelf = row.Level < GuideLevel.PlayerLevel;
        if (RewardsBalloon.ActiveSelf = row.State != EQuestState.kCompleted)
            Rewards.Show(row.Rewards);
    }
}

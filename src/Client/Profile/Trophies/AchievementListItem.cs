using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Client.Profile;

/// <summary>
/// The cup of an achievement in bronze, silver or gold, with its sign. The cup is grey until the player has won it: <c>use
/// UI/Profile/Trophies/cup</c>.
/// </summary>
public sealed class TrophyCup : Component
{
    public JOVImage Cup = null!, Sign = null!;

    public static int GoalOf(AchievementTable.AchievementData row, AchievementTrophy grade) =>
        grade switch { AchievementTrophy.AT_GOLD => row.Count3, AchievementTrophy.AT_SILVER => row.Count2, _ => row.Count1 };

    /// <summary>The day on which the player won the trophy, in their time zone; empty if they haven't won it.</summary>
    public static string DateOf(SCShowAchievement.Entry entry, AchievementTrophy grade) =>
        ((long[])[0, entry.bronze_timestamp, entry.silver_timestamp, entry.gold_timestamp]).ElementAtOrDefault((int)grade) is > 0 and var time
            ? I18N.Format("TIME:WORD_YEAR_MONTH_DAY", DateTimeExtension.FromUtcTimestamp(time).ToLocalTime()) : "";

    public void Show(AchievementTable.AchievementData row, AchievementTrophy grade, bool isWon)
    {
        Cup.Sprite = JOVResources.Load<Sprite>($"UI/Profile/trophy_{Math.Clamp((int)grade, 1, 3)}");
        Sign.Sprite = JOVResources.Load<Sprite>(row.IconPath);
        Cup.Color = Sign.Color = isWon ? Color.White : Color.Parse("#8FA3C080");
    }
}

public sealed class AchievementListItemData(SCShowAchievement.Entry entry, Lifetime panel) : JOVScrollItemData
{
    public SCShowAchievement.Entry Entry => entry;
    public AchievementTable.AchievementData Row { get; } = AchievementTable.GetTableRow(entry.achievement_id)!;
    public Lifetime Panel => panel;
}

public sealed class AchievementListItem : JOVScrollItem<AchievementListItemData>
{
    public TrophyCup Trophy = null!;
    public JOVText Name = null!, LastTimeStamp = null!;

    public void OnClickTrophy() => Data.Panel.Own(new PopupImplAchievementInfo()).Open(Data);

    protected override void Show(AchievementListItemData data)
    {
        Trophy.Show(data.Row, data.Entry.trophy, data.Entry.trophy != AchievementTrophy.AT_NONE);
        Name.Text = I18N.Get(data.Row.Name);
        LastTimeStamp.Text = TrophyCup.DateOf(data.Entry, data.Entry.trophy);
    }
}

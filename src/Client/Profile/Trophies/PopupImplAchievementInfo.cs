/*
 * Opens from a row of the achievement list and fills one block per grade from that row's data,
 * without asking the server again. The cup, slider and progress text come from comparing the
 * entry's count with the goal of the grade, while the date comes from the entry's timestamps.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>
/// The three trophies of an achievement, each with its goal, and with the player's progress or the day on which they won it.
/// </summary>
public sealed class PopupImplAchievementInfo() : OwningPopup(UISlotType.kProfile_Popup_AchievementInfoPopup)
{
    public void Open(AchievementListItemData achievement)
    {
        var (view, count) = (Open<ProxyData_Profile_AchievementInfoPopup>(), achievement.Entry.count);
        view.CloseButton.Value = Unload;
        view.AchievementName.Value = I18N.Get(achievement.Row.Name);
        foreach (var (index, trophy) in view.Trophy.Index())
        {
            // Grades start at 1, since 0 means no trophy: index 0 is bronze and index 2 is gold.
            var grade = (AchievementTrophy)(index + 1);
            var goal = TrophyCup.GoalOf(achievement.Row, grade);
            view.Cups[index].Show(achievement.Row, grade, count >= goal);
            trophy.ActiveBefore.Value = count < goal;
            // A count of 30 for a goal of 50 gives 0.6; a count of 60 is capped at 1.
            trophy.Slider.Value = Math.Min(1, (float)count / goal);
            trophy.PerText.Value = $"{count} / {goal}";
            trophy.ExplainText.Value = I18N.Format(achievement.Row.Description, goal);
            trophy.TimeStamp.Value = TrophyCup.DateOf(achievement.Entry, grade);
        }
    }
}

public sealed class ProxyData_Profile_AchievementInfoPopup : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly StringField AchievementName = new();

    [FieldCapacity(3)]
    public readonly TrophyInfo[] Trophy = Populate<TrophyInfo>(3);
    /// <summary>
    /// Open indexes this in step with Trophy, so it needs at least three cups, in the order bronze,
    /// silver, gold.
    /// </summary>
    public TrophyCup[] Cups = [];

    public sealed class TrophyInfo
    {
        public readonly StringField ExplainText = new(), PerText = new(), TimeStamp = new();
        public readonly BoolField ActiveBefore = new();
        public readonly SliderField Slider = new();
    }
}

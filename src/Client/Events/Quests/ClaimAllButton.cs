namespace Kiv.Client.Events;

/// <summary>
/// The one button that claims all rewards of a list, and those that wait elsewhere. So no quest in the list needs a button that would take more
/// than the quest shows. Templates insert it with <c>use UI/Quests/Parts/claim</c>.
/// </summary>
public sealed class ClaimAllButton : Component
{
    public JOVText Label = null!;

    public Action Claim { get; set; } = static () => QuestScreens.ClaimAll();

    public void Show(bool isDue)
    {
        Object.ActiveSelf = isDue;
        Label.Text = QuestScreens.ClaimLabel;
    }

    public void Press() => Claim();
}

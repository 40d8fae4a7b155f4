namespace Kiv.Client.Events;

/// <summary>
/// The one button that claims all rewards of a list, so that no quest in it needs its own. Templates insert it with
/// <c>use UI/Quests/Parts/claim</c>.
/// </summary>
public sealed class ClaimAllButton : Component
{
    public JOVText Label = null!;

    public Action Claim { get; set; } = null!;

    /// <param name="count">How many rewards it claims.</param>
    public void Show(int count)
    {
        Object.ActiveSelf = count > 0;
        Label.Text = QuestScreens.ClaimLabel(count);
    }

    public void Press() => Claim();
}

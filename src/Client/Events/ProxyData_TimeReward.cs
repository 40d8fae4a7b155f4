namespace Kiv.Client.Events;

/// <summary>What has gathered since the player last collected it. No screen drives it yet.</summary>
public sealed class ProxyData_TimeReward : ProxyData
{
    public readonly ButtonField CloseButton = new(), GetRewardButton = new(), OpenToolTipButton = new(), CloseToolTipButton = new();
    public readonly ItemDataListField RewardList = new();
    public readonly StringField CumulativeTimeText = new(), ToolTipContents = new(), VirirText = new(), RandomItemText = new();
    public readonly BoolField ActiveToolTip = new();
}

/*
 * Shows players in rows whose buttons are chosen by the creator of the data, and blocked players
 * in rows with two fixed actions. The click handlers take the action from the row's current data
 * at the moment of the click and do nothing if there is none. Show draws the card, while the first
 * kind of row refreshes its texts and buttons in Update.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>
/// A row for a player with any selection of buttons. It is updated when <see cref="Buttons"/> or <see cref="Dayinfo"/> change.
/// </summary>
public sealed class FriendManagementScrolltemData(FollowFriendInfo friend) : JOVScrollItemData
{
    /// <summary>
    /// The number of each value is the index of its button in FriendManagementScrolltem.Buttons, so
    /// both must keep the same order: kAddFriend belongs to Buttons[2].
    /// </summary>
    public enum EButton { kChat, kSendPresent, kAddFriend, kRefuseFriend, kConfirmFriend, kDeleteFriend }

    public FollowFriendInfo FriendInfo => friend;
    public string Dayinfo { get; set; } = "";
    public Action? OnClickProfile { get; set; }

    /// <summary>The visible buttons with their actions.</summary>
    public Dictionary<EButton, Action> Buttons { get; } = [];
}

public sealed class FriendManagementScrolltem : JOVScrollItem<FriendManagementScrolltemData>, IUpdate
{
    public PlayerCard Card = null!;
    public JOVText UserText = null!, DayinfoText = null!;
    public JOVButton ProfileButton = null!;
    public JOVButton[] Buttons = [];

    public override void Init()
    {
        ProfileButton.Clicked += () => Data.OnClickProfile?.Invoke();
        // Each pass of the loop has its own index, so every handler keeps the number of its own
        // button.
        foreach (var (index, button) in Buttons.Index())
            button.Clicked += () => Data.Buttons.GetValueOrDefault((FriendManagementScrolltemData.EButton)index)?.Invoke();
    }

    public void Update()
    {
        // Update can run before the row has received data.
        if (Data == null)
            return;
        (UserText.Text, DayinfoText.Text) = (Data.FriendInfo.GreetingMsg, Data.Dayinfo);
        for (var i = 0; i < Buttons.Length; i++)
            Buttons[i].Object.ActiveSelf = Data.Buttons.ContainsKey((FriendManagementScrolltemData.EButton)i);
    }

    protected override void Show(FriendManagementScrolltemData data)
    {
        Card.Show(data.FriendInfo.Card());
        // Fills the texts and buttons at once instead of at the next update.
        Update();
    }
}

/// <summary>A row for a blocked player. Both actions get the player's login id.</summary>
public sealed class IgnoreUserScrollItemData(PbSimpleUserProfile profile) : JOVScrollItemData
{
    public PbSimpleUserProfile Profile => profile;
    public Action<string>? OpenProfile { get; init; }
    public Action<string>? ClearIgnoreUser { get; init; }
}

public sealed class IgnoreUserScrollItem : JOVScrollItem<IgnoreUserScrollItemData>
{
    public PlayerCard Card = null!;
    public JOVButton ClearIgnoreButton = null!, ProfileImageButton = null!;

    public override void Init()
    {
        ClearIgnoreButton.Clicked += () => Data.ClearIgnoreUser?.Invoke(Data.Profile.openid);
        ProfileImageButton.Clicked += () => Data.OpenProfile?.Invoke(Data.Profile.openid);
    }

    /// <summary>
    /// The card of a blocked player shows neither the online status nor a tier.
    /// </summary>
    protected override void Show(IgnoreUserScrollItemData data) => Card.Show(data.Profile.Card(showsStatus: false) with { Tier = null });
}

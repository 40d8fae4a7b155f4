using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;

namespace Kiv.Client.Social;

/// <summary>Lets the player choose a friend for a present or a proposal. Lists only friends who follow each other.</summary>
public sealed class PopupImplSelectFriendPopupUI() : PopupImpl<AllowBackBtn>(UISlotType.kShop_SelectFriendPopup)
{
    private EFriendExcludeFilter _filter;

    public enum EFriendExcludeFilter { kNone, kPartner }

    /// <summary>kPartner hides friends who already have a partner or whose level is too low for one.</summary>
    public void SetExcludeFilter(EFriendExcludeFilter filter) => _filter = filter;

    /// <param name="onSelect">Gets the chosen friend. Not called if the player closes the popup without a choice.</param>
    public void Show(Action<FollowFriendInfo> onSelect)
    {
        var view = Open<ProxyData_SelectFriendPopup>();
        var friends = DataManager.Friend.GetFriendList(FriendsData.EFriendType.kGameFriend).Where(friend => friend.FollowStatus.IsEachOtherFriend()
            && (_filter != EFriendExcludeFilter.kPartner || (!friend.HasPartner && friend.Level >= EUnlockIdForContents.kPartner.RequiredLevel())));
        view.FriendItemDataList.Value = [.. StageImplFriendBase.SortFriendLN(friends).Select(friend => new SelectFriendScrollItemData(friend, () =>
        {
            Unload();
            onSelect(friend);
        }))];
        view.CloseButton.Value = Unload;
        view.NoFriendTextActive.Value = view.FriendItemDataList.Value.Count == 0;
        view.NoFriendText.Value = _filter == EFriendExcludeFilter.kPartner
            ? I18N.Format("FRIEND:MSG_NO_POSSIBLE_PARTNER", EUnlockIdForContents.kPartner.RequiredLevel()) : I18N.Get("FRIEND:MSG_NO_MUTUAL");
    }
}

public sealed class ProxyData_SelectFriendPopup : ProxyData
{
    public readonly BoolField NoFriendTextActive = new();
    public readonly StringField NoFriendText = new();
    public readonly ButtonField CloseButton = new();
    public readonly ItemDataListField FriendItemDataList = new();
}

public sealed class SelectFriendScrollItemData(FollowFriendInfo friend, Action onSelect) : JOVScrollItemData
{
    public FollowFriendInfo FriendInfo => friend;
    public Action OnSelect => onSelect;
}

public sealed class SelectFriendScrollItem : JOVScrollItem<SelectFriendScrollItemData>
{
    public PlayerCard Card = null!;
    public JOVButton SelectButton = null!;

    public override void Init() => SelectButton.Clicked += () => Data.OnSelect();

    protected override void Show(SelectFriendScrollItemData data) => Card.Show(data.FriendInfo.Card(showsStatus: false));
}

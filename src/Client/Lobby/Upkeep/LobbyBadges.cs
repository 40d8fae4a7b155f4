using Kiv.Client.Shops;
using static Kiv.Client.Models.InventoryData.ENewTagType;

namespace Kiv.Client.Lobby;

/// <summary>A screen that counts what the player can do there, for the number on its button.</summary>
public interface IHasNews
{
    int CountNews();
}

/// <summary>Sets the red dots and the marks for new things. Nothing is stored: they are computed from the data.</summary>
internal sealed class LobbyBadges : ILobbyPart
{
    private const int MostCounted = 99;

    private readonly GameStageLobby _lobby;
    private readonly ProxyData_Lobby _view;
    private bool _markAsUpdateNewTag = true;

    public LobbyBadges(GameStageLobby lobby, ProxyData_Lobby view)
    {
        (_lobby, _view) = (lobby, view);
        lobby.During(DataManager.User.CustomData.OnRefreshNewTag, _ => _markAsUpdateNewTag = true);
        lobby.RefreshOn(DataManager.User.CustomData.OnRefreshNewTag);
        lobby.RefreshOn(DataManager.User.CustomData.IsClubNotificationAtLobby);
        lobby.RefreshOn(DataManager.User.CustomData.EventCenterData);
        lobby.RefreshOn(DataManager.Friend.CustomData.NewFollowerLists);
        lobby.RefreshOn(DataManager.Quest.CustomData.NewbieQuestInfo);
        lobby.RefreshOn(Inventory.CustomData.GachaTicketItems);
        lobby.RefreshOn(Inventory.CustomData.CharacterPieceInfoMap);
        lobby.RefreshOn(Inventory.ServerData.CoreInventory);
        lobby.RefreshOn(DataManager.Pet.CustomData.PetById);
    }

    private static InventoryData.Manager Inventory => DataManager.Inventory;

    public void Refresh()
    {
        if (_markAsUpdateNewTag)
            UpdateNewTagLists();
        _view.ActiveNewEquipment.Value = Inventory.IsNewTag(kCharacter) || NewsIn(ELobbyScreen.kCharacter) > 0;
        _view.DetailSkillManagmentRoomNotifyActive.Value = Inventory.IsNewTag(kSuperSkill) || Inventory.IsNewTag(kGameItem);
        _view.ActivePetRedDot.Value = DataManager.Pet.IsNewPet;
        _view.ActiveCoreGachaRedDot.Value = Inventory.IsNewTag(kCore);
        _view.ActiveFriendNoticeEnabled.Value = DataManager.Friend.CustomData.NewFollowerLists.Value.Count > 0;
        _view.ActiveClubRedDot.Value = DataManager.User.CustomData.IsClubNotificationAtLobby;
        _view.ActiveShopRedDot.Value = NewsIn(ELobbyScreen.kShop) > 0;
        _view.ActiveDailyShopRedDot.Value = NewsIn(ELobbyScreen.kDailyShop) > 0;
        _view.ActiveEventCenterRedDot.Value = NewsIn(ELobbyScreen.kEventCenter) > 0;
        var newbie = DataManager.Quest.CustomData.NewbieQuestInfo.Value;
        _view.NewbieQuestNewTagActive.Value = newbie.HasAnyReward() || newbie.HasAnyUnreadSlot();
        ShowCount(_view.ActiveGrowthGuideRedDot, _view.GrowthGuideRedDotCount,
            DataManager.Quest.CustomData.AvailableRewardCount + NewsIn(ELobbyScreen.kTrainingMenu));
        EachSecond();
    }

    /// <summary>A free draw may become available while the player is in the lobby.</summary>
    public void EachSecond() => ShowCount(_view.ActiveGachaRedDot, _view.GachaTicketCount, StageImplGacha.CountAllDraws());

    private static void ShowCount(ProxyData.BoolField isShown, ProxyData.StringField label, int count)
    {
        isShown.Value = count > 0;
        label.Value = count > MostCounted ? $"{MostCounted}+" : $"{count}";
    }

    private int NewsIn(ELobbyScreen screen) => (_lobby.Screens.Find(screen) as IHasNews)?.CountNews() ?? 0;

    private void UpdateNewTagLists()
    {
        _markAsUpdateNewTag = false;
        Inventory.UpdateCharacterNewTags();
        Inventory.UpdateSkillNewTags();
        Inventory.UpdateCoreNewTags();
        Inventory.UpdatePetNewTags();
    }
}

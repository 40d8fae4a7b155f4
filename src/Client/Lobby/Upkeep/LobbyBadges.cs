using Kiv.Client.Shops;
using Kiv.Tables.Economy;
using static Kiv.Client.Models.InventoryData.ENewTagType;

namespace Kiv.Client.Lobby;

/// <summary>A screen that counts what the player can do there, for the number on its button.</summary>
public interface IHasNews
{
    int CountNews();
}

/// <summary>
/// Sets the dots at the buttons. A red one says that the player can take something now, or that somebody waits for an answer. For things that
/// are only new there is a blue one. A button that the player's level has opened says "New" until the player has looked there.
/// </summary>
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

    /// <summary>The player opens the feature, so its button doesn't say "New" any more.</summary>
    public static void Visit(EUnlockIdForContents feature) => PlayerPreferences.Set(VisitKey(feature), 1);

    public void Refresh()
    {
        if (_markAsUpdateNewTag)
            UpdateNewTagLists();
        _view.ActiveNewEquipment.Value = DataManager.Characters.IsNewCharacter;
        _view.DetailSkillManagmentRoomNotifyActive.Value = Inventory.IsNewTag(kSuperSkill);
        _view.ActivePetRedDot.Value = DataManager.Pet.IsNewPet;
        _view.ActiveCoreGachaRedDot.Value = Inventory.IsNewTag(kCore);
        _view.ActiveClubRedDot.Value = DataManager.User.CustomData.IsClubNotificationAtLobby;
        _view.ActiveShopRedDot.Value = _lobby.Screens.CountNews(ELobbyScreen.kShop) > 0;
        _view.ActiveDailyShopRedDot.Value = _lobby.Screens.CountNews(ELobbyScreen.kDailyShop) > 0;
        _view.ActiveEventCenterRedDot.Value = _lobby.Screens.CountNews(ELobbyScreen.kEventCenter) > 0;
        var newbie = DataManager.Quest.CustomData.NewbieQuestInfo.Value;
        _view.NewbieQuestNewTagActive.Value = newbie.HasAnyReward();
        _view.PackageShopNewTagActive.Value = DataManager.PackageShop.HasReward();
        ShowNews(ELobbyScreen.kCharacter, _lobby.Screens.CountNews(ELobbyScreen.kCharacter) > 0);
        ShowNews(ELobbyScreen.kFriends, DataManager.Friend.CustomData.NewFollowerLists.Value.Count > 0);
        _view.IsMonsterModeNew.Value = IsUnvisited(EUnlockIdForContents.kMonsterMode);
        ShowNews(ELobbyScreen.kSkill, Inventory.IsNewTag(kGameItem));
        ShowNews(ELobbyScreen.kNewbieQuest, newbie.HasAnyUnreadSlot() && !_view.NewbieQuestNewTagActive);
        ShowNews(ELobbyScreen.kBubblePass, DataManager.Quest.IsShowDailyQuestNewTag());
        ShowNews(ELobbyScreen.kPackageShop, DataManager.PackageShop.IsShowNewTag() && !_view.PackageShopNewTagActive);
        _lobby.TopUserInfo.HasNewFrame.Value = DataManager.User.CustomData.NewProfileBoxBorders.Value.Count > 0;
        ShowCount(_view.ActiveGrowthGuideRedDot, _view.GrowthGuideRedDotCount, DataManager.Quest.CustomData.AvailableRewardCount
            + _lobby.Screens.CountNews(ELobbyScreen.kTrainingMenu));
        ShowCount(_view.ActiveGachaRedDot, _view.GachaTicketCount, StageImplGacha.GetAllGachaTicketCount());
        // One mark on a button is enough, and the red dot says more.
        _view.IsNew[(int)ELobbyScreen.kPet].Value = IsUnvisited(EUnlockIdForContents.kPet) && !_view.ActivePetRedDot;
    }

    private static void ShowCount(ProxyData.BoolField isShown, ProxyData.StringField label, int count)
    {
        isShown.Value = count > 0;
        label.Value = count > MostCounted ? $"{MostCounted}+" : $"{count}";
    }

    private static bool IsUnvisited(EUnlockIdForContents feature) =>
        DataManager.User.ServerData.Level >= feature.RequiredLevel() && !PlayerPreferences.Has(VisitKey(feature));

    private static string VisitKey(EUnlockIdForContents feature) => $"visited_{feature}";

    private void ShowNews(ELobbyScreen screen, bool isNew) => _view.HasNews[(int)screen].Value = isNew;

    private void UpdateNewTagLists()
    {
        _markAsUpdateNewTag = false;
        Inventory.UpdateCharacterNewTags();
        Inventory.UpdateSkillNewTags();
        Inventory.UpdateCoreNewTags();
        Inventory.UpdatePetNewTags();
    }
}

/*
 * Shows the super skill and the two basic skills from the inventory and links them to the skill
 * screen and the shop. The constructor binds clicks and tooltips and registers the inventory data
 * that calls for a refresh. Refresh draws the slots and remembers which free pass status it drew.
 * EachSecond compares that with the current status and marks the lobby for an update when they
 * differ, which catches changes that no registered field has reported.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Menus;
using static Kiv.Client.Widgets.QuickToolTipExtension;

namespace Kiv.Client.Lobby;

/// <summary>
/// The three skills that the player has chosen. A click on one opens the skill screen with it selected. Tooltips describe the skills and
/// the character.
/// </summary>
internal sealed class SkillSummary : ILobbyPart
{
    private const string Tooltip = "Lobby";

    private readonly GameStageLobby _lobby;
    private readonly ProxyData_Lobby _view;
    /// <summary>
    /// The status of both basic skills as last drawn. Only Refresh writes it, so EachSecond always
    /// compares with what is on the screen.
    /// </summary>
    private (InventoryData.EGameItemFreePassStatus, InventoryData.EGameItemFreePassStatus) _shownPasses;

    public SkillSummary(GameStageLobby lobby, ProxyData_Lobby view)
    {
        (_lobby, _view) = (lobby, view);
        // The actions and tooltips read the equipped skill when they run, not now. They stay right
        // after the player changes a skill, without being bound again.
        view.OnOn_OffSuperSkillWindow.Value = () => Open(ELobbyCommandType.kOpenSkillSuperSkill, Skills.SuperSkill);
        view.GameItemSlots[0].Button.Value = () => Open(ELobbyCommandType.kOpenSkillBasicSkill, Skills.BasicSkill1);
        view.GameItemSlots[1].Button.Value = () => Open(ELobbyCommandType.kOpenSkillBasicSkill, Skills.BasicSkill2);
        view.OnOn_OffSuperSkillWindow.ShowTooltipOn(Tooltip, EToolTipType.kSkill, static () => Skills.SuperSkill);
        view.GameItemSlots[0].Button.ShowTooltipOn(Tooltip, EToolTipType.kSkill, static () => Skills.BasicSkill1);
        view.GameItemSlots[1].Button.ShowTooltipOn(Tooltip, EToolTipType.kSkill, static () => Skills.BasicSkill2);
        view.CharacterChange.ShowTooltipOn(Tooltip, EToolTipType.kCharacter, static () => DataManager.Characters.ServerData.CurrentCharacterID);
        view.OnGoToGameItemShop.Value = () => lobby.Shops.OnUIShowShopToBuyGameItem(MatchEntry.GetInsufficientGameItemId());
        lobby.RefreshOn(Inventory.CustomData.AccountEquippedSkill);
        lobby.RefreshOn(Inventory.CustomData.SkillPieceInfoMap);
        lobby.RefreshOn(Inventory.ServerData.AddedSkillTicket);
        lobby.RefreshOn(Inventory.ServerData.FreepassTicket);
        lobby.RefreshOn(DataManager.User.ServerData.Virir);
    }

    private static InventoryData.Manager Inventory => DataManager.Inventory;
    private static InventoryData.EquipSkills Skills => Inventory.CustomData.AccountEquippedSkill;

    public void Refresh()
    {
        var (skill, level) = (Skills.SuperSkill, Inventory.GetShownSkillLevel(Skills.SuperSkill));
        _view.ActiveSuperSkillSlot.Value = EUnlockIdForContents.kSuperSkillSlot.IsUnlock();
        _view.SelectedSuperSkillSprite.Value = UIResourceWrapper.LoadSkillSlotSprite(skill);
        // At level 0 the label is hidden, although its text and background are still written
        // below.
        _view.SelectedSuperSkillLevelActive.Value = level.Level > 0;
        _view.SelectedSuperSkillRotationActive.Value = Inventory.CheckInRotation(skill);
        UIResourceWrapper.GetSkillLevelDispAndLoadBgSprite(skill, level.Level, level.IsInRotation, out var levelText, out var ground);
        _view.SelectedSuperSkillLevel.Value = levelText;
        _view.SelectedSuperSkillLevelBgSprite.Value = ground;
        // Show draws a slot and returns the status it used, so the remembered pair can't differ
        // from the drawn one.
        _shownPasses = (Show(_view.GameItemSlots[0], Skills.BasicSkill1, EUnlockIdForContents.kGameItemSlot1),
            Show(_view.GameItemSlots[1], Skills.BasicSkill2, EUnlockIdForContents.kGameItemSlot2));
        ShowScarceSkill();
    }

    public void EachSecond()
    {
        // If the pass of the first skill ends, the first halves differ and an update is requested.
        // The next Refresh stores the new status, and the pairs are equal again.
        if (_shownPasses != (Inventory.CheckInFreePass(Skills.BasicSkill1), Inventory.CheckInFreePass(Skills.BasicSkill2)))
            _lobby.MarkAsUpdateLobbyUI();
    }

    private static InventoryData.EGameItemFreePassStatus Show(ProxyData_Lobby.GameItemSet slot, int skill, EUnlockIdForContents feature)
    {
        var (count, pass) = (Inventory.GetSkillCount(skill), Inventory.CheckInFreePass(skill));
        slot.Active.Value = feature.IsUnlock();
        slot.Sprite.Value = UIResourceWrapper.LoadSkillSlotSprite(skill);
        slot.Count.Value = $"{count}";
        slot.Count.ColorValue = GraphicConstant.Instance.SkillColor.Of(count);
        slot.FreePass.Value = pass != InventoryData.EGameItemFreePassStatus.kNotInFreePass;
        slot.FreePassIcon.Value = UIResourceWrapper.LoadFreePassIcon(pass);
        // Reads the FreePass value set above, so it must come after it. A free pass suppresses the
        // mask even for a skill that can't be selected.
        slot.WarningMaskActive.Value = !slot.FreePass && !DataTableWrapper.IsSelectableSkill(skill);
        return pass;
    }

    private void ShowScarceSkill()
    {
        var skill = MatchEntry.GetInsufficientGameItemId();
        // An id of 0 means that no equipped skill is running low.
        _view.ActiveInsufficientEquippedGameItem.Value = skill != 0;
        // Without a table row there is no name to show, so the old text stays.
        if (DataTableWrapper.GetSkill(skill) is not { } row)
            return;
        _view.InsufficientGameItem.Value = I18N.Format("LOBBY:WORD_SKILLS_LOW", I18N.Get(row.Name), Inventory.GetSkillCount(skill));
    }

    private void Open(ELobbyCommandType tab, int skill) => _lobby.ExecuteLobbyCommand(tab, new SkillCommandArgs(skill));
}

/*
 * Holds the values, pictures and button handlers of the quick menu as fields and has no logic of
 * its own. QuickMenuView fills in the loadout, the ticket counts and the cores, while
 * QuickSlotsComponent assigns the handlers that open and close the lists. MatchButtonsComponent
 * drives the ready buttons and the fields for starting and teams, which only the derived menu has.
 */
namespace Kiv.Client.Rooms;

/// <summary>
/// The position in this enum is the page index that is sent to the server when the page is chosen,
/// so the order must match the order of the player's pages.
/// </summary>
public enum ECorePage { kPage0, kPage1, kExtPage2, kExtPage3, kExtPage4 }
public enum ECoreSlot { kSlot1, kSlot2, kSlot3, kSlot4, kSlot5 }

/// <summary>The bar with everything that the player takes into the match. Each button opens its choices above it.</summary>
public class ProxyData_QuickMenu : ProxyData
{
    public readonly BoolField EnableRoot = new(), EnableQuickSlotDim = new(), EnableReadyButton = new(), EnableCancelReadyButton = new(),
        EnableWatchButton = new();
    public readonly ButtonField OnReady = new(), OnCancelReady = new();

    public readonly ButtonField OpenCharacterSlot = new(), OpenPetSlot = new();
    public readonly SpriteField SelectedCharacter = new(), SelectedPet = new();
    public readonly StringField SelectedCharacterGrade = new(), SelectedPetGrade = new();
    public readonly BoolField EnableCharacterPopup = new(), EnablePetPopup = new(), EnablePetLocked = new(), EnablePetGrade = new();
    /// <summary>
    /// SkillList serves the super skill and both basic slots. The bubble tail fields show which of
    /// the three it was opened for.
    /// </summary>
    public readonly ItemDataListField CharacterList = new(), PetList = new(), SkillList = new();
    /// <summary>
    /// These receive the Hide methods of the flyouts, whereas the matching popup fields of type
    /// BoolField are handed to the flyouts themselves.
    /// </summary>
    public readonly MiniPopupField CharacterMiniPopup = new(), PetMiniPopup = new(), SkillMiniPopup = new(), CoreMiniPopup = new();

    public readonly ButtonField OpenSuperSkillSlot = new(), OpenSkill1Slot = new(), OpenSkill2Slot = new();
    public readonly SpriteField SelectedSuperSkill = new(), SelectedSuperSkillBgSprite = new(), SelectedSkill1 = new(), SelectedSkill2 = new(),
        HottimeMarkSkill1 = new(), HottimeMarkSkill2 = new();
    public readonly StringField SelectedSuperSkillLevel = new(), UnlockLevelSkill1 = new(), UnlockLevelSkill2 = new(),
        CountSkill1 = new(), CountSkill2 = new();
    public readonly BoolField EnableSuperSkillButton = new(), EnableSuperskillLocked = new(), SelectedSuperSkillLevelActive = new(),
        SelectedSuperSkillRotationActive = new(), SelectedSuperSkillBanned = new(), EnableSkill1Button = new(), EnableSkill2Button = new(),
        ActiveBanMarkSkill1 = new(), ActiveBanMarkSkill2 = new(), EnableHottimeMarkSkill1 = new(), EnableHottimeMarkSkill2 = new(),
        EnableWarningMaskSkill1 = new(), EnableWarningMaskSkill2 = new(), EnalbeSkillPopup = new(), EnableSuperSkillBubbleTail = new(),
        EnableBubbleTailSkill1 = new(), EnableBubbleTailSkill2 = new();

    /// <summary>Show that the mode doesn't allow these things. A lock would mean that the player could still unlock them.</summary>
    public readonly BoolField ActiveBanMarkPet = new(), ActiveBanMarkSuperSkill = new(), ActiveBanMarkCores = new();

    /// <summary>False in a lesson without super skills.</summary>
    public readonly BoolField ShowsSuperSkill = new();

    public readonly ButtonField OpenCorePagePopup = new();
    /// <summary>
    /// EnableCoreLocked is set both when the mode forbids cores and when the laboratory is still
    /// locked. ActiveCoreLockedText is set only in the second case, where the required level is of
    /// use to the player.
    /// </summary>
    public readonly BoolField EnableNoCores = new(), EnableCoreLocked = new(), ActiveCoreLockedText = new(), EnableCorePagePopup = new();
    public readonly StringField CoreLockedText = new();
    [FieldIndexer(typeof(ECorePage))] public readonly CorePageSet[] CorePageSets = Populate<CorePageSet, ECorePage>();
    [FieldIndexer(typeof(ECoreSlot))] public readonly CoreSlotSet[] CoreSlotSets = Populate<CoreSlotSet, ECoreSlot>();

    public sealed class CorePageSet
    {
        public readonly BoolField ButtonRoot = new(), ActiveChecked = new();
        public readonly ButtonField ButtonSelectPage = new();
        public readonly StringField TextPageNumber = new();
    }

    /// <summary>
    /// One core of the selected page. The two Enable fields decide whether it is shown. When they
    /// are false, the picture and texts may still hold the values of an earlier core, so don't read
    /// those alone.
    /// </summary>
    public sealed class CoreSlotSet
    {
        public readonly BoolField EnableCoreImage = new(), EnableCoreImageOnPopup = new();
        public readonly SpriteField CoreImage = new(), CoreImageOnPopup = new();
        public readonly StringField AbilityDescription = new(), AbilityValue = new();
    }
}

/// <summary>
/// Adds what a room needs for starting and for teams. ActiveChangeTeamGroup and
/// ActiveSelectTeamIndexGroup are never both true: the first switches between two teams, the second
/// opens the list of teams.
/// </summary>
public sealed class ProxyData_MatchingRoom_Custom_QuickMenu : ProxyData_QuickMenu
{
    public readonly BoolField EnableGameStartButton = new(), ActiveChangeTeamGroup = new(), ActiveSelectTeamIndexGroup = new(),
        ActiveTeamIndexItemDataList = new(), ActiveDimObserver = new();
    public readonly ButtonField OnGameStart = new(), OnChangeTeam = new(), AcitveTeamIndexButton = new();
    public readonly SpriteField TeamIndexSprite = new();
    public readonly ItemDataListField TeamIndexItemDataList = new();
    public readonly MiniPopupField TeamIndexItemDataListMiniPopup = new();
}

using System.Collections;
using System.Numerics;
using Kiv.Client.Hud.Dev;
using Kiv.Client.Models;
using Kiv.Client.Net;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Client.Ui.Framework.Lists;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Client.Util;
using Kiv.Client.Util.Sound;
using Kiv.Client.View.Mesh;
using Kiv.Client.Widgets;
using Kiv.Client.Widgets.Boxes;
using Kiv.Client.Widgets.Characters;
using Kiv.Client.Widgets.Help;
using Kiv.Client.Widgets.Parts;
using Kiv.Client.Widgets.Popups;
using Kiv.Client.Widgets.Rows;
using Kiv.Client.Widgets.Tooltips;
using Kiv.Client.Widgets.TopBar;
using Kiv.Client.Widgets.Unlocks;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Guides;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using R3;

namespace Kiv.Client.Rooms;

public enum ECorePage { kPage0, kPage1, kExtPage2, kExtPage3, kExtPage4 }
public enum ECoreSlot { kSlot1, kSlot2, kSlot3, kSlot4, kSlot5 }

/// <summary>The bar with all that the player takes along. Each button opens its choices above it.</summary>
public class ProxyData_QuickMenu : ProxyData
{
    public readonly BoolField EnableRoot = new(), EnableQuickSlotDim = new(), EnableReadyButton = new(), EnableCancelReadyButton = new(),
        EnableWatchButton = new();
    public readonly ButtonField OnReady = new(), OnCancelReady = new();

    public readonly ButtonField OpenCharacterSlot = new(), OpenPetSlot = new();
    public readonly SpriteField SelectedCharacter = new(), SelectedPet = new();
    public readonly StringField SelectedCharacterGrade = new(), SelectedPetGrade = new();
    public readonly BoolField EnableCharacterPopup = new(), EnablePetPopup = new(), EnablePetLocked = new(), EnablePetGrade = new();
    public readonly ItemDataListField CharacterList = new(), PetList = new(), SkillList = new();
    public readonly MiniPopupField CharacterMiniPopup = new(), PetMiniPopup = new(), SkillMiniPopup = new(), CoreMiniPopup = new();

    public readonly ButtonField OpenSuperSkillSlot = new(), OpenSkill1Slot = new(), OpenSkill2Slot = new();
    public readonly SpriteField SelectedSuperSkill = new(), SelectedSuperSkillBgSprite = new(), SelectedSkill1 = new(), SelectedSkill2 = new();
    public readonly StringField SelectedSuperSkillLevel = new();
    public readonly BoolField EnableSuperSkillButton = new(), EnableSuperskillLocked = new(), SelectedSuperSkillLevelActive = new(),
        SelectedSuperSkillRotationActive = new(), EnableSkill1Button = new(), EnableSkill2Button = new(), ActiveBanMarkSkill1 = new(),
        ActiveBanMarkSkill2 = new(), EnalbeSkillPopup = new(), EnableSuperSkillBubbleTail = new(), EnableBubbleTailSkill1 = new(),
        EnableBubbleTailSkill2 = new();

    public readonly ButtonField OpenCorePagePopup = new();
    public readonly BoolField EnableNoCores = new(), EnableCoreLocked = new(), ActiveCoreLockedText = new(), EnableCorePagePopup = new();
    public readonly StringField CoreLockedText = new();
    [FieldIndexer(typeof(ECorePage))] public readonly CorePageSet[] CorePageSets = Populate<CorePageSet, ECorePage>();
    [FieldIndexer(typeof(ECoreSlot))] public readonly CoreSlotSet[] CoreSlotSets = Populate<CoreSlotSet, ECoreSlot>();

    public SceneObject CharacterWindow = null!, PetWindow = null!, SkillWindow = null!, CoreWindow = null!;

    public sealed class CorePageSet
    {
        public readonly BoolField ButtonRoot = new(), ActiveChecked = new();
        public readonly ButtonField ButtonSelectPage = new();
        public readonly StringField TextPageNumber = new();
    }

    public sealed class CoreSlotSet
    {
        public readonly BoolField EnableCoreImage = new(), EnableCoreImageOnPopup = new();
        public readonly SpriteField CoreImage = new(), CoreImageOnPopup = new();
        public readonly StringField AbilityDescription = new(), AbilityValue = new();
    }
}

public sealed class ProxyData_MatchingRoom_Custom_QuickMenu : ProxyData_QuickMenu
{
    public readonly BoolField EnableGameStartButton = new(), ActiveChangeTeamGroup = new(), ActiveSelectTeamIndexGroup = new(),
        ActiveTeamIndexItemDataList = new(), ActiveDimObserver = new();
    public readonly ButtonField OnGameStart = new(), OnChangeTeam = new(), AcitveTeamIndexButton = new();
    public readonly SpriteField TeamIndexSprite = new();
    public readonly ItemDataListField TeamIndexItemDataList = new();
    public readonly MiniPopupField TeamIndexItemDataListMiniPopup = new();

    public SceneObject TeamWindow = null!;
}

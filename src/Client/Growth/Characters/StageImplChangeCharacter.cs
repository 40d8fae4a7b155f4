/*
 * Runs the character screen: opening, tabs, selection, and the request that changes the character
 * in use. Open asks for the inventory, and InitializeUI builds the view when the reply arrives, so
 * _view and _figure can't be used earlier. After that, user actions and watched data change a few
 * fields and call Refresh, which draws all tabs again from SelectedCharacterID, _tab and the
 * client's data. While _isWaitingForChange is set, the screen can't be closed and no other
 * character can be selected. Release undoes what must not reach the next visit.
 */
using Kiv.Client.Figures;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Menus;

namespace Kiv.Client.Growth;

/// <summary>
/// The screen in which the player chooses, dresses and upgrades characters. It is drawn again from the data after every change.
/// </summary>
[LobbyScreen(ELobbyScreen.kCharacter)]
public sealed partial class StageImplChangeCharacter() : GrowthScreen(UISlotType.kChangeCharacter_Main), IHasNews
{
    private const int FirstCharacter = 1;

    private readonly ItemDescriptionPopup _descriptionPopup = new();
    private ProxyData_ChangeCharacter _view = null!;
    private CharacterDecoration _figure = null!;
    private EChangeCharacterTabType _tab;
    /// <summary>
    /// Describes what the figure shows now, so that a refresh that changes nothing visible doesn't
    /// build it again. Empty means that nothing has been shown yet.
    /// </summary>
    private string _look = "";
    private float _scrollPosition;
    /// <summary>
    /// True from sending a character change until its reply. Close and Select refuse to act
    /// meanwhile.
    /// </summary>
    private bool _isWaitingForChange;

    public enum EChangeCharacterTabType { kStatus, kCostume, kDecoration, kBubble, kAutoEmoji }

    public int SelectedCharacterID { get; private set; }

    private static CharacterData.Manager Characters => DataManager.Characters;
    private static int CharacterInUse => Characters.ServerData.CurrentCharacterID;
    private bool IsOwned => Characters.IsAvailableCharacter(SelectedCharacterID);
    private CharacterData.CharacterInfo Info => Characters.GetCharacterInfo(SelectedCharacterID)!;

    /// <summary>The selected character's outfit, or its preview outfit if the player doesn't own the character.</summary>
    private CharacterDataContainer Outfit => Characters.GetLocalCharacterData(SelectedCharacterID) ?? Characters.GetPreviewCharacter(SelectedCharacterID);

    public override void Open(StageContext? context)
    {
        base.Open(context);
        // Items tried on during an earlier visit must not show up again.
        Characters.UnsetPreviewCharacters();
        var start = context switch
        {
            CharacterStageContext kept => kept,
            LobbyRequest { Command: ELobbyCommandType.kOpenCharacterClothes } => new(EChangeCharacterTabType.kCostume, CharacterInUse),
            LobbyRequest { Command: ELobbyCommandType.kOpenCharacterClothesPemmo } => new(EChangeCharacterTabType.kCostume, FirstCharacter),
            _ => new CharacterStageContext(EChangeCharacterTabType.kStatus, CharacterInUse),
        };
        // The reply's content is ignored here; its arrival alone starts the interface.
        Server.SendCSSCInventoryList(new CSInventoryList(), WhileOpen<SCInventoryList>(_ => InitializeUI(start)));
    }

    public override bool Close() => !_isWaitingForChange && base.Close();

    public override void ExitStage(StageEnum targetStage)
    {
        // The reply that clears the flag is bound to the open screen by WhileOpen and may not be
        // handled after leaving. A flag left set would block Close and Select on the next visit.
        _isWaitingForChange = false;
        base.ExitStage(targetStage);
    }

    public void SelectTab(EChangeCharacterTabType tab)
    {
        // The field is assigned before Choose runs, so a handler that Choose sets off already sees
        // the new tab.
        _view.SubMenuToggleGroup.Choose((int)(_tab = tab));
        VisitTab((int)tab);
        (_waitingBalloon, _chosenColor) = (null, null);
        _justSeenItems.Clear();
        // Moves the region's new items to _justSeenItems before Refresh looks for news. The items
        // keep their marks in the list, while the region itself shows none.
        SeeNewItemsOf(Region);
        _hasNewsInRegion = false;
        Refresh();
        PlayBalloonSlotEffects();
    }

    /// <summary>Only the visits to its tabs count.</summary>
    protected override void StartUserBehaviourLoggingAtOpen() { }

    /// <summary>
    /// Open takes this context back as it is and so restores the tab, the character and the scroll
    /// position.
    /// </summary>
    protected override StageContext Remember() => new CharacterStageContext(_tab, SelectedCharacterID, _scrollPosition);

    private void InitializeUI(CharacterStageContext start)
    {
        _view = ShowView<ProxyData_ChangeCharacter>("COMMON:WORD_CHARACTER", StageImplEncyclopedia.EPage.kCharacter, EMoneyType.kCharacterPowder);
        var background = KivUIs.Instance.Open<ProxyData_CharacterChangeBackground>(UISlotType.kBackground_ChangeCharacter_CharacterSlot);
        // ShowView has already loaded this background, so Open only shows it. The places for the stand and the pet still have to be bound.
        KivUIs.Instance.UpdateProxyAndControls(background);
        _figure = new(background.CharacterSlot);
        Own(_descriptionPopup);
        OnClose(Release);
        Watch(Inventory.CustomData.PartItemList, Refresh);
        Watch(Inventory.CustomData.CostumeCountByGrade, Refresh);
        Watch(Inventory.CustomData.CharacterPieceInfoMap, Refresh);
        Watch(Characters.CustomData.Characters, Refresh);
        Watch(Inventory.CustomData.NewTagList, Refresh);
        Characters.CustomData.NewMarkCharacters.Value.Remove(CharacterInUse);
        BindGrowth();
        BindPainting();
        _view.SubMenuToggleGroup.OnChangedToggleEvent = () =>
        {
            // A negative index, meaning that no toggle is chosen, falls back to 0, which is
            // kStatus.
            SelectTab((EChangeCharacterTabType)Math.Max(_view.SubMenuToggleGroup.GetSelectedIndex(), 0));
            _view.QuickCharList.JumpTo(SelectedCharacterID);
        };
        _view.QuickCharList.OnScrollPosChanged = (x, _) => _scrollPosition = x;
        // A remembered character that isn't in this version is replaced by the one in use.
        SelectedCharacterID = Characters.IsInVersionCharacter(start.SelectCharacterID) ? start.SelectCharacterID : CharacterInUse;
        SelectTab(start.InitCharacterTabData);
        // Scrolling has to wait until here, because the list gets its rows only from the Refresh
        // in SelectTab.
        if (start.CharacterScrollPos is { } position)
            _view.QuickCharList.ScrollPosition(position);
        else
            _view.QuickCharList.JumpTo(Characters.CustomData.NewMarkCharacters.Value.LastOrDefault(SelectedCharacterID));
        PlayCharacterSound();
        _figure.PlayAnimation(JOVMeshCharacter.EState.kStand);
        RunWhileOpen(UpdateExpireItem());
    }

    private void Release()
    {
        StageImplAcquiredCharacterDirecting.GlobalClose();
        Characters.UnsetPreviewCharacters();
        _figure.Destroy();
        _regions.Clear();
        // The next visit creates a new figure. With the old text kept, an unchanged outfit would
        // be skipped and that figure would stay empty.
        _look = "";
    }

    private void Refresh()
    {
        // Watched data and late callbacks can get here while the screen is hidden.
        if (!IsVisible)
            return;
        // During a change the list already shows the selected character as the one in use, before
        // the server has agreed.
        var inUse = _isWaitingForChange ? SelectedCharacterID : CharacterInUse;
        var rows = CharacterChangeScrollItemData.ListAll(default, inUse, SelectedCharacterID, row => Select(row.CharacterID));
        var canAcquire = rows.Exists(static row => row.ActiveAcquireFx);
        // Points to the next step on the status tab, unless the selected character itself can be
        // acquired. If other characters can be acquired, their rows are marked; if none can, the
        // row with the select frame is marked, provided that its character can't be upgraded.
        foreach (var row in rows)
            row.IsNextStep = _tab == EChangeCharacterTabType.kStatus && !Info.IsAcquirable
                && (canAcquire ? row.ActiveAcquireFx : row.ActiveSelectFrame && !Info.IsUpgradable);
        _view.QuickCharList.Refill(rows);
        _view.SubMenuToggleGroup.Value[(int)EChangeCharacterTabType.kBubble].Enabled.Value = IsOwned;
        _view.ActiveCharacterNotAvailableAnnouncement.Value = !IsOwned;
        _view.ActiveCharacterInfo.Value = _tab == EChangeCharacterTabType.kStatus;
        _view.ActiveAutoEmoji.Value = _tab == EChangeCharacterTabType.kAutoEmoji;
        _view.ActiveCostume.Value = _tab == EChangeCharacterTabType.kCostume;
        _view.ActiveDecoration.Value = _tab == EChangeCharacterTabType.kDecoration;
        _view.ActiveBalloon.Value = _tab == EChangeCharacterTabType.kBubble;
        // Built from the values set just above, and read again by the next line and by
        // ShowWornItems, so this order matters.
        _view.ActiveRegionMenu.Value = _view.ActiveCostume || _view.ActiveDecoration;
        _view.ActiveWearInfo.Value = _view.ActiveRegionMenu || _view.ActiveBalloon;
        SetCharacterInformation();
        ShowPainting();
        ShowWardrobe();
        HandleBalloons();
        HandleAutoEmoji();
        // Has to follow ShowWardrobe, which takes the items just seen out of _newItems. Earlier,
        // the tab would still show their mark.
        RefreshNewTag();
        // The figure waits for the reply, since a refusal puts the previous character back.
        if (!_isWaitingForChange)
            UpdateCharacterPreview();
    }

    private void UpdateCharacterPreview()
    {
        var (outfit, pet) = (Outfit, DataManager.Pet.CustomData.EquipedPetId.Value);
        // A colour being tried wins over the outfit's own.
        var color = _chosenColor?.OwnerColorIndex ?? outfit.GetColorIndex();
        // For example, character 2 in colour 4 with the parts 0 and 15 and no bubbles gives
        // 2,4,0,15.
        var look = string.Join(',', [outfit.Characterid, color, .. outfit.PartIDs, .. outfit.BalloonIDs]);
        if (look == _look)
            return;
        _figure.Show(outfit.Characterid, outfit.PartIDs, outfit.BalloonIDs, pet, color);
        _look = look;
    }

    private void Select(int characterId)
    {
        if (_isWaitingForChange)
            return;
        // A second click on the selected character leads on to the upgrade button instead of
        // selecting again.
        if (characterId == SelectedCharacterID)
        {
            LeadOnToUpgrade();
            return;
        }
        (SelectedCharacterID, _waitingBalloon, _chosenColor) = (characterId, null, null);
        // Selecting an owned character also puts it to use. One that isn't owned is only
        // previewed, and returning to the one in use needs no request.
        if (IsOwned && characterId != CharacterInUse)
        {
            DoCharChangeSubmit(playsSound: true);
            return;
        }
        // Refresh disables the bubble tab for characters that aren't owned, so the player can't
        // stay on it.
        if (!IsOwned && _tab == EChangeCharacterTabType.kBubble)
            SelectTab(EChangeCharacterTabType.kStatus);
        Refresh();
        LeadOnToUpgrade();
        PlayCharacterSound();
    }

    private void LeadOnToUpgrade()
    {
        if (_view.ActiveUpgradeFx && _tab == EChangeCharacterTabType.kStatus)
            _view.UpgradeButton.LeadOn?.Invoke();
    }

    private void DoCharChangeSubmit(bool playsSound)
    {
        _descriptionPopup.Unload();
        // Has to be set before Refresh, which then marks the new character as in use and leaves
        // the figure alone.
        _isWaitingForChange = true;
        Refresh();
        Server.SendCSSCCharChange(new CSCharChange { char_id = SelectedCharacterID }, WhileOpen<SCCharChange>(reply =>
        {
            (_isWaitingForChange, SelectedCharacterID) = (false, CharacterInUse);
            // The selection now follows CurrentCharacterID: the new character after a success, the
            // previous one after a refusal. The mark is removed and the screen drawn in both
            // cases; only the steps after the check need a success.
            Characters.CustomData.NewMarkCharacters.Value.Remove(CharacterInUse);
            Refresh();
            if (!Succeeded(reply.result, isModal: true))
                return;
            Server.UpdateParty();
            PlayBalloonSlotEffects();
            if (playsSound)
                PlayCharacterSound();
        }));
    }

    private void PlayCharacterSound() => SoundClipController.Instance.PlayFXClip($"emo_praise_{CharacterTable.GetTableRow(SelectedCharacterID)?.Name}");

    /// <param name="scrollPosition">The list's scroll position. Null scrolls to the newest character, or to this one if there is
    /// none.</param>
    public sealed class CharacterStageContext(EChangeCharacterTabType tab, int characterId, float? scrollPosition = null) : StageContext
    {
        public EChangeCharacterTabType InitCharacterTabData => tab;
        public int SelectCharacterID => characterId;
        public float? CharacterScrollPos => scrollPosition;
    }
}

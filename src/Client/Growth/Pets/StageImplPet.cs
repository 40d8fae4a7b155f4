/*
 * Runs the pet screen around one selected pet. Open binds the buttons, watches the player's pets,
 * food and tags, selects a pet and then works through unanswered blessings. Nearly everything
 * visible is set in Refresh, which reads the player's data again each time, so handlers change
 * data or selection and let Refresh draw it. Actions go to the server, and their replies either
 * reach the watched data or start a chain of panels. During that chain the screen's slots are
 * inactive until the last panel closes.
 */
using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Lobby;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using R3;

namespace Kiv.Client.Growth;

/// <summary>The screen in which the player hatches, upgrades, blesses and feeds pets, and chooses the one that accompanies them.</summary>
[LobbyScreen(ELobbyScreen.kPet)]
public sealed class StageImplPet() : GrowthScreen(UISlotType.kPet_MainUI)
{
    /// <summary>
    /// The row in ShopTable that OfferFood sells.
    /// </summary>
    private const int PET_FOOD_SHOP_ID = 11000001;

    private ProxyData_Pet_Main _view = null!;
    /// <summary>
    /// The screen owns this figure. It must be destroyed when another pet is selected and when the
    /// screen closes.
    /// </summary>
    private JOVMeshPet? _mesh;

    /// <summary>
    /// 0 while the screen is closed. The popups and requests take their pet from here.
    /// </summary>
    public int SelectedPetId { get; private set; }

    private static PetData.Manager Pets => DataManager.Pet;

    private static List<int> PetIds
    {
        get
        {
            // The keys are copied into a new list, so sorting leaves the table alone.
            var ids = PetTable.Get()!.Keys.ToList();
            Pets.SortPetIdList(ref ids);
            return ids;
        }
    }

    /// <summary>
    /// Finds the rolls that still wait for an answer. The position in blessing_temp is the slot: a
    /// pet 7 with [NoBlessing, 3] gives (7, 1, 3). The query is lazy and reads the player's current
    /// data at each use.
    /// </summary>
    private static IEnumerable<(int PetId, int Slot, int Roll)> OpenRolls =>
        Pets.CustomData.PetById.Value.Values.SelectMany(pet => pet.blessing_temp.Select((roll, slot) => (pet.pet_id, slot, roll)))
            .Where(open => open.roll != PetPopupHelper.NoBlessing);

    public override void Open(StageContext? context)
    {
        base.Open(context);
        _view = ShowView<ProxyData_Pet_Main>("PET:WORD_PET", StageImplEncyclopedia.EPage.kPet, EMoneyType.kPetPowder);
        BindButtons();
        Watch(Pets.CustomData.PetById, Refresh);
        Watch(Pets.CustomData.EquipedPetId, Refresh);
        Watch(Inventory.CustomData.PetFoodItems, Refresh);
        Watch(Inventory.CustomData.NewTagList, Refresh);
        Server.OnShopBuy += OnShopBuy;
        // Undoes what Open has set up. Resetting SelectedPetId to 0 matters, because OnSelectPet
        // would otherwise see no change at the next visit and leave the stand without a figure.
        OnClose(() =>
        {
            Server.OnShopBuy -= OnShopBuy;
            _mesh?.Object.Destroy();
            (_mesh, SelectedPetId) = (null, 0);
        });
        // Without an equipped pet, the first one in sorted order is selected.
        OnSelectPet(Pets.CustomData.EquipedPetId.Value ?? PetIds[0]);
        // Starts last, since the popups it opens need the view and a selected pet beneath them.
        RunWhileOpen(CatchUp(context is LobbyRequest { Args: PetCommandArgs { IsOpeningWithPurchasePetFoodPopup: true } }));
    }

    private static void OnShopBuy(SCShopBuy reply)
    {
        // A lack of money gets its own message. Other errors are left to Tell.Succeeded.
        if (ShopUtil.IsShopEnoughMoneyErrorCode(reply.result))
            Tell.Line("SHOP:MSG_PURCHASE_FAIL_MONEY", 1.5f);
        else if (Tell.Succeeded(reply.result))
            Tell.Line("SHOP:MSG_PURCHASE_SUCCESS");
    }

    private void BindButtons()
    {
        _view.GachaButton.Value = () => GoToGacha(EGachaIds.kGachaOnePet);
        _view.PurchasePetFoodButton.Value = OfferFood;
        _view.EquipButton.Value = Equip;
        // Hatching and upgrading are the same request to the server. Only the level in the reply
        // tells them apart.
        _view.AquireButton.Value = () => Own(new PopupImplPetAcquire()).Show(SelectedPetId, RequestUpgrade);
        _view.UpgradeButton.Value = () => Own(new PopupImplPetLevelUp()).Show(SelectedPetId, RequestUpgrade);
        _view.GrindButton.Value = () => Own(new GrindPetPopup()).Open(SelectedPetId, count =>
        {
            // Grinding changes the piece counts, so the tags and the screen are updated before the
            // dust is shown.
            UpdateNewTagList();
            ShowDust(EMoneyType.kPetPowder, count);
        });
        _view.BlessButton.Value = Bless;
        // A pet_id of 0 asks for no pet at all. The screen follows through the watch on
        // EquipedPetId.
        _view.UnequipButton.Value = () => Server.SendCSSCPetEquip(new CSPetEquip { pet_id = 0 });
    }

    /// <summary>The server sells no blessing while the player hasn't decided about the last one, so ask about that first.</summary>
    private void Bless()
    {
        // One open roll of this pet is enough to hold back the sale, but SettleOpenBusiness then
        // asks about the open rolls of all pets. The player has to press the button again to buy.
        if (OpenRolls.Any(open => open.PetId == SelectedPetId))
            RunWhileOpen(SettleOpenBusiness());
        else
            Own(new PopupImplPetBlessing(SelectedPetId, ShowBlessing)).Open();
    }

    /// <summary>If the player has left the screen, the lobby shows a first blessing. For any other, the screen asks at the next visit.</summary>
    private void ShowBlessing(PopupImplPetBlessingResult roll)
    {
        // IsVisible is checked because the reply can arrive after the player has left.
        if (IsVisible)
        {
            Own(roll).Open();
        }
        else if (roll.IsFirst && Lobby.IsMyStageEnabled())
        {
            roll.Open();
            // The closed screen can't look after this popup, so the lobby's Disposables close it.
            Lobby.Disposables.Add(Disposable.Create(roll.CloseIfOpen));
        }
    }

    private IEnumerator CatchUp(bool wantsFood)
    {
        // The food's price may have changed.
        yield return StageImplShop.UpdateTable(ShopTable.Get());
        // The steps run one after another, so the food offer appears only when all questions are
        // closed.
        yield return SettleOpenBusiness();
        if (wantsFood)
            OfferFood();
    }

    /// <summary>Asks about every new blessing that the player hasn't decided about yet.</summary>
    private IEnumerator SettleOpenBusiness()
    {
        // ToList takes a snapshot, because an answer changes the data that OpenRolls reads while
        // the loop is still running.
        foreach (var (petId, slot, roll) in OpenRolls.ToList())
        {
            var popup = Own(new PopupImplPetBlessingResult(petId, slot, roll, isFirstBlessing: false));
            popup.Open();
            // Waits for one popup to close before the next opens. A popup closed without an answer
            // isn't shown again in this loop.
            while (popup.IsShowing)
                yield return null;
        }
    }

    private void OnSelectPet(int petId)
    {
        // Selecting the same pet again keeps its figure, so the spawn animation doesn't replay.
        if (petId != SelectedPetId)
        {
            _mesh?.Object.Destroy();
            _mesh = PetShow.PutOnStand(UISlotType.kBackground_Pet_CharacterSlot, petId, JOVMeshPet.EState.kSpawn, JOVMeshPet.EState.kStand);
        }
        (SelectedPetId, _view.PetEquippedFxBool.Value) = (petId, false);
        Refresh();
    }

    private void Choose(int petId)
    {
        // Must come first, because Refresh inside it sets the flags that the next lines read.
        OnSelectPet(petId);
        // Takes the first button that applies: acquire, then equip, then upgrade. An owned pet
        // that isn't equipped leads to the equip button even if it has enough pieces for an
        // upgrade. If none applies, the focus stays where it is.
        var next = _view.AquireButtonBool ? _view.AquireButton
            : _view.EquipButtonBool ? _view.EquipButton
            : _view.UpgradeButtonFxBool ? _view.UpgradeButton : null;
        // A button that was hidden takes the focus only once it is in its place.
        Observable.NextFrame().Where(_ => IsVisible).Subscribe(_ => next?.LeadOn?.Invoke());
    }

    private void Refresh()
    {
        var (row, equipped) = (PetTable.GetTableRow(SelectedPetId)!, Pets.CustomData.EquipedPetId.Value);
        // Rows are built anew each time with the current selection. CanShowTooltip isn't set, so
        // holding a row here opens no tooltip.
        _view.PetList.Refill(PetIds.Select(id =>
            new PetScrollItemData { ContentsItemId = id, IsSelected = id == row.ID, IsEquipped = id == equipped, ButtonClicked = Choose }));
        // Level 0 means that the player doesn't have the pet. The flags below rest on this.
        var level = Pets.GetPetLevel(row.ID);
        var count = Pets.GetPetPieceCount(row.ID);
        var needed = Pets.GetPetPieceCountForLevelUp(row.ID);
        _view.PetNameString.Value = I18N.Get(row.Name);
        _view.PetLevelString.Value = $"{level}";
        _view.PetFoodCountString.Value = $"{Pets.PetFoodCount}";
        _view.PetFoodPerMatchString.Value = I18N.Format("PET:MSG_FOOD_PER_MATCH_CONSUME", row.FoodPerMatch);
        _view.PetPieceSprite.Value = UIResourceWrapper.LoadPetPieceSprite(row.PieceId);
        (_view.PetPieceSlider.Value, _view.PetPieceCountString.Value) = PieceGauge.Of(count, needed, Pets.IsPetLevelMaxed(row.ID));
        _view.UpgradeButtonText.Value = I18N.Get("WIDGET:WORD_UPGRADE");
        _view.PetLevelBool.Value = _view.UpgradeButtonBool.Value = _view.BlessButton.Enable = level > 0;
        _view.PetLockBool.Value = level == 0;
        _view.PetNotAquiredMessageBool.Value = level == 0;
        ShowGrinding(_view.GrindButton, count);
        _view.UpgradeButton.Enable = !Pets.IsPetLevelMaxed(row.ID);
        // The button is visible for every owned pet but highlighted only with enough pieces: level
        // 3 with 4 of 10 stays plain, with 10 of 10 it lights up. At level 0 the same 10 pieces
        // show the acquire button instead.
        _view.UpgradeButton.IsDefault.Value = _view.UpgradeButtonFxBool.Value = level > 0 && count >= needed;
        _view.AquireButtonBool.Value = level == 0 && count >= needed;
        // With nothing equipped, equipped is null and differs from every id, so any owned pet can
        // be equipped.
        _view.EquipButtonBool.Value = level > 0 && row.ID != equipped;
        _view.UnequipButtonBool.Value = _view.PetEquippedTextBool.Value = row.ID == equipped;
        foreach (var (index, skill) in _view.SkillSets.Index())
            PetPopupHelper.SetPetSkill(skill, row.ID, index + 1, level, applyMyBlessing: true);
    }

    private void UpdateNewTagList()
    {
        Inventory.UpdatePetNewTags();
        // The tags are updated in any case, but the view is only drawn while the screen is
        // visible.
        if (IsVisible)
            Refresh();
    }

    private void RequestUpgrade() =>
        Server.SendCSSCPetUpgrade(new CSPetUpgrade { piece_id = PetTable.GetTableRow(SelectedPetId)!.PieceId }, WhileOpen<SCPetUpgrade>(reply =>
        {
            // After an error nothing has been hidden yet, so the screen simply stays as it was.
            if (reply.result != ErrorCode.EC_OK)
                return;
            UpdateNewTagList();
            // Hides the screen and the top bar behind the panels. Only the callback in ShowResult
            // activates them again, so each path from here must end there, or the player is left
            // with an empty screen.
            Slot.inactivate();
            UISlotType.kGlobal_TopUserInfo.inactivate();
            // Level 1 means a newly hatched pet. Its egg animation runs first and then calls
            // ShowResult.
            if (reply.pet_info.level == 1)
                Own(new PanelImplPetAcquireDirect()).Show(reply.pet_info.pet_id, () => ShowResult(reply));
            else
                ShowResult(reply);
        }));

    /// <summary>
    /// Only the first bonus item is shown. With none, gift is null and the panel shows no gift.
    /// </summary>
    private void ShowResult(SCPetUpgrade reply) => Own(new PanelImplPetLevelUpResult()).Show(reply.pet_info, reply.bonus_items.FirstOrDefault()?.item, () =>
    {
        Slot.Activate();
        UISlotType.kGlobal_TopUserInfo.Activate();
    });

    private void Equip() => Server.SendCSSCPetEquip(new CSPetEquip { pet_id = SelectedPetId }, WhileOpen<SCPetEquip>(_ =>
    {
        SoundClipController.Instance.PlayFXClip("pet_select");
        // Restarts the effect, so it also plays on a repeated equip. OnSelectPet turns it off when
        // a pet is selected.
        _view.PetEquippedFxBool.Restart();
    }));

    private void OfferFood()
    {
        // If the shop has no such row, the button does nothing.
        if (ShopTable.GetTableRow(PET_FOOD_SHOP_ID) is not { } food)
            return;
        var popup = new PopupImplMassPurchase();
        // The purchase popup is closed along with the screen, unless the player has already closed
        // it.
        OnClose(() =>
        {
            if (popup.IsOpen)
                popup.Hide();
        });
        popup.ApplyData(GoodsItems.Of(ShopGoodsScrollItemData.Of(food)));
        popup.Show();
    }
}

public sealed class ProxyData_Pet_Main : ProxyData
{
    public readonly ButtonField GachaButton = new(), PurchasePetFoodButton = new(), UpgradeButton = new(), BlessButton = new(), AquireButton = new(),
        EquipButton = new(), UnequipButton = new(), GrindButton = new();
    public readonly BoolField UpgradeButtonBool = new(), UpgradeButtonFxBool = new(), AquireButtonBool = new(), EquipButtonBool = new(),
        UnequipButtonBool = new(), PetLockBool = new(), PetLevelBool = new(), PetNotAquiredMessageBool = new(), PetEquippedFxBool = new(),
        PetEquippedTextBool = new();
    public readonly ItemDataListField PetList = new();
    public readonly StringField PetFoodCountString = new(), PetFoodPerMatchString = new(), PetNameString = new(), PetLevelString = new(),
        PetPieceCountString = new(), UpgradeButtonText = new();
    public readonly SpriteField PetPieceSprite = new();
    public readonly SliderField PetPieceSlider = new();
    [FieldCapacity(PetTableExtension.SkillCount)] public readonly PetSkillSet[] SkillSets = Populate<PetSkillSet>(PetTableExtension.SkillCount);
}

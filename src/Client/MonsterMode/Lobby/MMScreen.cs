using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Tables;
using static Kiv.Client.Ui.ProxyData.JOVRectTransformField;

namespace Kiv.Client.MonsterMode;

/// <summary>A screen that replaces the mode's lobby until it is closed.</summary>
public abstract class MMScreen<TView>(UISlotType slot, string titleKey) : StageImpl where TView : ProxyData
{
    private IDisposable? _mail;

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    protected static MMUserData.ServerDataDef Me => DataManager.MMUser.ServerData;

    /// <summary>Null while the screen is closed.</summary>
    protected TView? Proxy { get; private set; }

    /// <summary>The mode's lobby; null during a run.</summary>
    protected GameStageMMLobby? Lobby => Stage as GameStageMMLobby;

    protected virtual UISlotType Slot => slot;

    public override void Open(StageContext? context)
    {
        Close();
        if (Lobby != null)
            UISceneManager.MoveNext(this, context);
        base.Open(context);
        Lobby?.Cover(titleKey);
        (Proxy, IsVisible) = (KivUIs.Instance.Open<TView>(Slot), true);
        InitializeUI(Proxy, context);
        _mail = DataManager.Mail.ServerData.ReceivedMail.Listen(OnMailReceived);
    }

    public override bool Close()
    {
        if (Proxy == null)
            return true;
        _mail?.Dispose();
        ReleaseUI();
        SharedTooltip.CloseTooltip();
        KivUIs.Instance.UnloadUI(Slot);
        (Proxy, IsVisible) = (null, false);
        Lobby?.Uncover();
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage)
    {
        Close();
        base.ExitStage(targetStage);
    }

    protected abstract void InitializeUI(TView view, StageContext? context);

    protected virtual void ReleaseUI() { }

    /// <summary>Called when the player has received something by mail while this screen is open.</summary>
    protected virtual void OnMailReceived() { }
}

/// <summary>Methods that all screens of the mode's lobby use.</summary>
internal static class MMOutgameHelper
{
    /// <summary>Shows the character on a stand, with clothes, weapon and the pet that the player has chosen.</summary>
    /// <param name="hasBubble">Whether the character's bubble is beside them.</param>
    public static void ShowHero(this ProxyData.GameControlHolderField stand, int characterID, bool hasBubble = false)
    {
        var look = DataManager.Characters.GetLocalCharacterData(characterID);
        var place = stand.GetProxyData<ProxyData_GameControl_PlayerSlot_DecorationSet>()!;
        var decoration = place.GetDecoration();
        decoration.Show(characterID, look?.PartIDs ?? [], look?.BalloonIDs, petId: DataManager.Pet.CustomData.EquipedPetId, teamColor: look?.GetColorIndex());
        if (!hasBubble)
            decoration.RemoveBalloons();
        // The hero stands on the island without the small base.
        place.ActiveBasicFoothold.Value = false;
        // The pet is so small and near the hero that it stands neither on the island's edge nor in front of the crab.
        place.PetPlace.SetValue(ERectTransformCommand.kSizeDelta, new Vector2(112));
        place.PetPlace.SetValue(ERectTransformCommand.kAnchorPosition, new Vector2(-88, 40));
        decoration.GetCharacter()?.AddItem(JOVMeshCreator.Instance.CreateItemResource(GameStageMMLobby.GetCharacterWeaponModelID(characterID)));
        decoration.SetMeshAnimationPreset(JOVMeshCharacter.EAnimationPreset.kLobby, JOVMeshCharacter.EAnimationPreset.kEmotion);
        decoration.SetDefaultAnimation(JOVMeshCharacter.EState.kMMStand);
        decoration.PlayAnimation(JOVMeshCharacter.EState.kSpawn);
    }

    /// <summary>Returns whether the request succeeded. If it failed, shows the error.</summary>
    public static bool Succeeded(this ErrorCode result, float seconds = 1) => Tell.Succeeded(result, seconds);

    /// <param name="isLoss">Whether the player loses gear with OK.</param>
    public static void Ask(string question, Action onYes, bool isLoss = false) =>
        SharedOkCancelMessagebox.Instance.Add("", question, onYes, optionalParam: new() { PrefersCancel = isLoss });

    /// <summary>Whether the player has enough money. If not, offers to open the shop that sells it.</summary>
    public static bool CanPay(EMoneyType money, int price, Action<EMMShopCategory> openShop)
    {
        if (DataManager.MMUser.GetMoneyByType(money)?.Value >= price)
            return true;
        var isGems = money == EMoneyType.kDiamond;
        Ask(I18N.Get(isGems ? "MM_POPUP:MSG_GO_DIAMOND_SHOP" : "MM_BARRACK:MSG_POPUP_GO_VIRIR_SHOP"),
            () => openShop(isGems ? EMMShopCategory.kDiamond : EMMShopCategory.kMMVirir));
        return false;
    }
}

/*
 * Collects the data of a new club, lets the player confirm it and sends the request. Open binds
 * the fields and keeps the create button in step with the player's money. Confirm checks the name
 * and the introduction, then opens the confirmation popup, which sends the request when confirmed.
 * Success unloads this popup and calls onCreated; closing it through ClosePopup calls onCancelled
 * instead.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Config;
using R3;

namespace Kiv.Client.Social;

/// <summary>
/// Creates a club. The player enters its name, introduction and policy, and a second popup shows them again before the payment.
/// </summary>
public sealed class PopupImplClubCreateNew() : PopupImpl<AllowBackBtn>(UISlotType.kClub_Popup_CreateNewClub)
{
    private readonly PopupImplClubConfirmCreate _confirmation = new();
    /// <summary>
    /// The subscription to the player's money, held so that Unload can end it.
    /// </summary>
    private IDisposable? _money;
    private Action _onCancelled = null!;

    public void Open(Action onCancelled, Action onCreated)
    {
        _onCancelled = onCancelled;
        var view = Open<ProxyData_Club_PopupCreateNew>();
        // The toggle index is added to COT_FREE, so the toggles must be in the order of the enum
        // values: index 0 is COT_FREE.
        view.ToggleGroupClubType.Bind(0, policy => view.BoolPrivate.Value = ClubOpenType.COT_FREE + policy == ClubOpenType.COT_HIDDEN);
        view.Introduction.Show("", ConfigGlobalTable.GetInt("Club:DetailMaxLength"), isCut: false);
        var money = (EMoneyType)ConfigGlobalTable.GetInt("Club:CreateMoneyType");
        view.Price.Show(money, ConfigGlobalTable.GetInt("Club:CreateMoneyAmount"));
        // Comes after Price.Show, since IsAffordable depends on the price that was set there.
        _money = DataManager.User.GetMoneyByType(money)!.Subscribe(_ => view.ButtonCreate.Enable = view.Price.IsAffordable);
        view.ButtonCancel.Value = () => ClosePopup();
        // The request is built at the click, so it holds what the player has entered by then.
        view.ButtonCreate.Value = () => Confirm(onCreated, new CSClubCreate
        {
            name = view.InputClubName.Text, detail = view.Introduction.Text,
            open_type = ClubOpenType.COT_FREE + view.ToggleGroupClubType.GetSelectedIndex(),
        });
    }

    public override void Unload()
    {
        _money?.Dispose();
        _confirmation.Unload();
        base.Unload();
    }

    /// <summary>
    /// The cancel path. Success calls Unload directly, so that onCancelled doesn't run after a club
    /// has been created.
    /// </summary>
    public override bool ClosePopup()
    {
        _onCancelled();
        return base.ClosePopup();
    }

    private void Confirm(Action onCreated, CSClubCreate request)
    {
        if (!ClubDataWrapper.CheckName(request.name) || !ClubDataWrapper.CheckIntroduction(request.detail))
            return;
        _confirmation.Show(request, () => KivGameServerManager.Instance.SendCSSCClubCreate(request, reply =>
        {
            // On an error the input popup stays open, so the player can change the entries and try
            // again.
            if (reply.result != ErrorCode.EC_OK)
            {
                ClubDataWrapper.ShowErrorCode1Line(reply.result);
                return;
            }
            Unload();
            onCreated();
        }));
    }
}

/// <summary>Shows the data of the new club again before the player pays for it.</summary>
public sealed class PopupImplClubConfirmCreate() : PopupImpl<AllowBackBtn>(UISlotType.kClub_Popup_ConfirmCreate)
{
    /// <summary>
    /// The confirm button combines two delegates, which run in order: this popup closes first, and
    /// then onConfirm sends the request.
    /// </summary>
    public void Show(CSClubCreate club, Action onConfirm)
    {
        var view = Open<ProxyData_Club_PopupConfirmCreate>();
        view.StringClubName.Value = ClubDataWrapper.GetClubNameString(club.name);
        view.StringClubIntro.Value = club.detail;
        (view.Policy.Value, view.PolicySign.Value) = ClubDataWrapper.TagOf(club.open_type);
        (view.ButtonCancel.Value, view.ButtonConfirm.Value) = (Unload, Unload + onConfirm);
    }
}

public sealed class ProxyData_Club_PopupCreateNew : ProxyData
{
    public readonly ToggleGroupField ToggleGroupClubType = new();
    public readonly ButtonField ButtonCancel = new(), ButtonCreate = new();
    public readonly BoolField BoolPrivate = new();

    /// <summary>
    /// These start as null and must be assigned before Open, which uses them at once.
    /// </summary>
    public JOVInputField InputClubName = null!;
    public LimitedTextEditor Introduction = null!;
    public PriceTag Price = null!;
}

public sealed class ProxyData_Club_PopupConfirmCreate : ProxyData
{
    public readonly StringField StringClubName = new(), StringClubIntro = new(), Policy = new();
    public readonly SpriteField PolicySign = new();
    public readonly ButtonField ButtonConfirm = new(), ButtonCancel = new();
}

/*
 * Runs the capsule machine screen, from the choice of a tab to the reply of the server. Open picks
 * the tab and RefreshView builds the machines, whose clicks go through OnClickAnyGacha to
 * DrawGacha. A successful reply goes to ShowCapsules, or into _unopened if the screen was closed
 * in the meantime. EachSecond then shows those prizes in the lobby, and while the screen is open
 * it updates the tabs instead. DrawGacha and WelcomeGuestStar share _isDrawing, so one waits for
 * the other's reply.
 */
using System.Collections;
using Kiv.Client.Growth;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;
using EGachaCategory = Kiv.Tables.Economy.Shops.ShopTableEnums.EGachaCategory;

namespace Kiv.Client.Shops;

/// <summary>The screen with the capsule machines, in two tabs.</summary>
[LobbyScreen(ELobbyScreen.kGacha)]
public sealed class StageImplGacha : StageImpl, ILobbyPart
{
    /// <summary>
    /// Null while the screen is closed, which RefreshView and EachSecond test.
    /// </summary>
    private ProxyData_Gacha? _view;
    private PopupimplGacha? _popup;
    private PopupImplGachaRates? _rates;
    private bool _isDrawing;
    /// <summary>
    /// The draw named by the command that opened the screen, or null. It decides where the focus
    /// may begin.
    /// </summary>
    private EGachaIds? _wanted;

    /// <summary>
    /// What the player has drawn but not seen yet. If something closes the screen before all capsules are open, the lobby shows it later.
    /// </summary>
    private List<PbAddedItem> _unopened = [];

    private GameStageLobby Lobby => (GameStageLobby)Stage;

    /// <summary>
    /// Needs an open view. The query runs anew at each use and follows the tab selected at that
    /// moment, since the index of a tab equals the category.
    /// </summary>
    private IEnumerable<GachaListTable.GachaListData> Machines =>
        GachaListTable.Get()!.Rows.Where(row => row.Category == _view!.ToggleListCategory.GetSelectedIndex());

    public static int GetGachaTicketCount(ShopGachaType type) =>
        DataManager.Inventory.CustomData.GachaTicketItems.Value.GetValueOrDefault(DataManager.Inventory.GetGachaTicketId(type))?.item_count ?? 0;

    /// <summary>The number of tickets for a category, without those for locked machines.</summary>
    public static int GetTicketCountByCategory(EGachaCategory category) =>
        OpenMachines(category).SelectMany(row => row.GetDraws()).Sum(id => GetGachaTicketCount((ShopGachaType)id));

    public static int GetAllGachaTicketCount() => Enum.GetValues<EGachaCategory>().Sum(GetTicketCountByCategory);

    /// <summary>
    /// Locked machines don't count, even if the server lists a free draw for them.
    /// </summary>
    public static bool HasAnyFreeDraw() => Enum.GetValues<EGachaCategory>().SelectMany(OpenMachines).Any(HasFreeDraw);

    /// <summary>
    /// Prizes still waiting belong to the previous player and must not be shown to the next.
    /// </summary>
    public override void InitializeOnce() => KivGameServerManager.Instance.PlayerChanged += () => _unopened = [];

    public override void Open(StageContext? context)
    {
        UISceneManager.MoveNext(this, context);
        base.Open(context);
        var view = _view ??= KivUIs.Instance.Open<ProxyData_Gacha>(UISlotType.kGacha_Main);
        IsVisible = true;
        Lobby.TopUserInfo.SetAsShopMode(I18N.Get("SHOP:CATEGORY_8"));
        _wanted = ((context as LobbyRequest)?.Args as GachaCommandArgs)?.Draw;
        // A command can name the tab. Otherwise the special tab opens just if it alone has
        // tickets: 0 and 3 open the special one, 1 and 3 the growth one.
        var isSpecial = (context as LobbyRequest)?.Command switch
        {
            ELobbyCommandType.kOpenGachaGrowth => false,
            ELobbyCommandType.kOpenGachaSpecial => true,
            _ => GetTicketCountByCategory(EGachaCategory.kGrowth) == 0 && GetTicketCountByCategory(EGachaCategory.kSpecial) > 0,
        };
        view.ToggleListCategory.Value[isSpecial ? 1 : 0].Value = true;
        view.ToggleListCategory.Value[isSpecial ? 0 : 1].Value = false;
        // Attached after both toggles are set, so that on a new view these changes don't refresh a
        // half-prepared screen.
        view.ToggleListCategory.OnChangedToggleEvent = RefreshView;
        // Machines is read at the click, so the popup lists those of the current tab.
        view.OpenGachaProbability.Value = () => (_rates ??= new PopupImplGachaRates()).Show([.. Machines]);
        RefreshView();
        StartRoutine(UpdatePrices());
        // Needs IsVisible, which is set above.
        WelcomeGuestStar();
        ShowUnopened();
    }

    private IEnumerator UpdatePrices()
    {
        // Kept from before the wait. If the update puts other rows in the table, the list is built
        // again with the new prices. If the screen was closed meanwhile, RefreshView does nothing.
        var shown = GachaTable.Get()!.Rows;
        yield return StageImplShop.UpdateTable(GachaTable.Get());
        if (shown != GachaTable.Get()!.Rows)
            RefreshView();
    }

    public override bool Close()
    {
        if (!IsVisible)
            return true;
        // The popups are closed and forgotten together with the view, so the next draw creates a
        // new popup with its own handlers. _unopened is left alone, as it has to outlive the
        // screen.
        _popup?.ClosePopup();
        StageImplAcquiredCharacterDirecting.GlobalClose();
        _rates?.Unload();
        _view.Unload();
        _view = null;
        _popup = null;
        _rates = null;
        IsVisible = false;
        return base.Close();
    }

    private static bool IsOpen(GachaListTable.GachaListData machine) => ((EUnlockIdForContents)machine.UnlockContentID).IsUnlock();

    private static IEnumerable<GachaListTable.GachaListData> OpenMachines(EGachaCategory category) =>
        GachaListTable.Get()!.Rows.Where(row => row.Category == (int)category && IsOpen(row));

    private static bool HasFreeDraw(GachaListTable.GachaListData machine) => DataManager.Inventory.CustomData.GachaInfos.Value.Infos.Exists(draw =>
        (int)draw.Type == machine.GachaID1 && draw.CanFreeOpenGacha(ServerTime.UtcNow.ToTimestamp()));

    private void RefreshView()
    {
        if (_view == null)
            return;
        // Found only if the wanted machine is in this tab, unlocked and free right now. Otherwise
        // it is null and every machine gets IsWanted, so that any free draw may take the focus.
        var wanted = Machines.FirstOrDefault(row => row.GachaID1 == (int?)_wanted && IsOpen(row) && HasFreeDraw(row));
        _view.GachaList.Value =
        [
            .. Machines.Select(row => new ShopGachaScrollItemData
            {
                Machine = row, IsLocked = !IsOpen(row), IsWanted = wanted == null || row == wanted, OnDraw = draw => OnClickAnyGacha(row, draw),
            }),
        ];
        // Brings the tabs up to date at once.
        EachSecond();
    }

    public void EachSecond()
    {
        if (_view == null)
        {
            // The screen is closed, so waiting prizes are shown as soon as nothing else occupies
            // the lobby.
            if (!Lobby.IsCovered && !Lobby.IsLeaving && !Lobby.Matching.IsUnderWay)
                ShowUnopened();
            return;
        }
        // Tickets may arrive by mail while the screen is open.
        foreach (var (index, tab) in _view.CategoryTabs.Index())
        {
            var count = GetTicketCountByCategory((EGachaCategory)index);
            tab.ActiveRedDot.Value = count > 0;
            // 99 is shown as it is, and 100 becomes "99+".
            tab.TicketCount.Value = count > 99 ? "99+" : $"{count}";
        }
    }

    private void ShowUnopened()
    {
        if (_unopened.Count == 0)
            return;
        new PopupImplCommonReward(_unopened, title: I18N.Get("SHOP:CATEGORY_8")).Show();
        // Emptied right away, so that the next call doesn't show the same prizes again.
        _unopened = [];
    }

    /// <summary>
    /// Only a draw for money asks first. Free draws and tickets are sent at once.
    /// </summary>
    private void OnClickAnyGacha(GachaListTable.GachaListData machine, GachaDraw draw)
    {
        if (draw.IsFree || draw.UsesTicket)
            DrawGacha(draw);
        else
            SharedOkCancelMessagebox.Instance.Add(I18N.Get("SHOP:WORD_PURCHASE"),
                I18N.Format("SHOP:MSG_CONFIRM_PURCHASE_GACHA", I18N.Get(machine.TitleText), draw.Row.GetCountText()),
                KivGameServerManager.Instance.AtShownPrice(new CSDrawShopGacha { gacha_type = draw.Type }, () => DrawGacha(draw)));
    }

    /// <summary>
    /// Sends the draw. Ignores a second press before the reply, because the player would pay for a draw that should be free.
    /// </summary>
    private void DrawGacha(GachaDraw draw)
    {
        if (_isDrawing)
            return;
        _isDrawing = true;
        var request = new CSDrawShopGacha { gacha_type = draw.Type, use_ticket = draw.UsesTicket, use_all_tickets = draw.UsesAllTickets };
        KivGameServerManager.Instance.SendCSSCDrawGacha(request, reply =>
        {
            // Cleared for every result, because after an error a flag left set would block all
            // further draws.
            _isDrawing = false;
            // Bonus prizes go last; PopupimplGacha relies on this when it gives the last capsule
            // its own look.
            List<PbAddedItem> drawn = [.. reply.cores, .. reply.bonus_cores];
            if (reply.result == ErrorCode.EC_OK && IsVisible)
                ShowCapsules(draw, drawn);
            else if (reply.result == ErrorCode.EC_OK)
            {
                // Added to the list and not put in its place, since earlier prizes may still be
                // waiting.
                _unopened.AddRange(drawn);
                // If the window came later, a line of text would tell the same before.
                if (IsMyImplEnabled() && !Lobby.IsLeaving)
                    ShowUnopened();
            }
            else if (reply.result == ErrorCode.EC_FILE_UPDATED && _popup is { IsShowing: true })
                _popup.ShowPrice();
            // Runs after errors too. Tickets, free draws or prices may have changed.
            RefreshView();
        });
    }

    private void ShowCapsules(GachaDraw draw, List<PbAddedItem> drawn)
    {
        // Created once while the screen is open, so that each handler is attached just once.
        if (_popup == null)
        {
            _popup = new PopupimplGacha(DrawGacha);
            _popup.AllCapsuleOpened += () => _unopened = [];
            _popup.OnClosed += WelcomeGuestStar;
        }

        // The button that was free now costs gems. The focus doesn't return to it, so that a further Enter buys nothing.
        if ((draw.IsFree || draw.UsesTicket) && GetGachaTicketCount(draw.Type) == 0)
            EventSystem.Current?.ForgetFocusIn(_view!.Object);
        // Must come before Show. A draw with all tickets raises AllCapsuleOpened inside Show,
        // which empties this list; set afterwards, it would bring back prizes that the player has
        // already seen.
        _unopened = drawn;
        _popup.Show(draw, drawn.ConvertAll(PopupimplGacha.ResultOf));
    }

    /// <summary>
    /// Adds a guest character as soon as the player has enough pieces. This is done here, because the character screen can't add guest
    /// characters.
    /// </summary>
    private void WelcomeGuestStar()
    {
        var guest = CharacterTable.Get()!.Rows.Where(row => row.IsGuestStar).Select(row => DataManager.Characters.GetCharacterInfo(row.ID))
            .FirstOrDefault(info => info is { IsAcquirable: true });
        // Gives up without a retry of its own. The next chance is when the capsule popup closes or
        // the screen opens again.
        if (guest == null || !IsVisible || _isDrawing || Lobby.Party.IsEngaged || Lobby.Matching.IsUnderWay)
            return;
        _isDrawing = true;
        KivGameServerManager.Instance.SendCSCharacterUpgrade(new CSCharacterUpgrade { piece_id = guest.PieceId }, reply =>
        {
            _isDrawing = false;
            // The screen may have been closed before the reply, and then the character joins
            // without the scene.
            if (IsVisible && reply.result == ErrorCode.EC_OK)
                StageImplAcquiredCharacterDirecting.GlobalOpen(guest.Id, () => Tell.Words(
                    I18N.Format("GACHA:MSG_GUEST_JOINS", I18N.Get(CharacterTable.GetTableRow(guest.Id)!.DispName)), isModal: false));
        });
    }
}

/// <summary>A draw and the way in which the player pays for it.</summary>
public sealed record GachaDraw(ShopGachaType Type, bool IsFree = false, bool UsesTicket = false, bool UsesAllTickets = false)
{
    /// <summary>
    /// Looked up at each use, so it follows an updated table. The row must exist; ShowPrice tests
    /// this first.
    /// </summary>
    public GachaRow Row => GachaTable.GetTableRow((int)Type)!;
}

public sealed class ProxyData_Gacha : ProxyData
{
    public readonly ToggleGroupField ToggleListCategory = new();
    public readonly ItemDataListField GachaList = new();
    public readonly ButtonField OpenGachaProbability = new();

    /// <summary>
    /// One tab for each category. EachSecond casts the index back to EGachaCategory.
    /// </summary>
    [FieldIndexer(typeof(EGachaCategory))] public readonly GachaTab[] CategoryTabs = Populate<GachaTab, EGachaCategory>();

    public sealed class GachaTab
    {
        public readonly BoolField ActiveRedDot = new();
        public readonly StringField TicketCount = new();
    }
}

/*
 * Shows one capsule machine of the shop with its buttons, badge and countdown. Show fills in what
 * stays the same for a machine, and RefreshDraws, which runs then and about once a second after,
 * reads the tickets and the free draw again. It passes the result to two GachaButtons, each of
 * which builds the GachaDraw that a click would make. A click travels through OnDraw of the button
 * and of the data to the screen that owns the list.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;

namespace Kiv.Client.Shops;

public sealed class ShopGachaScrollItemData : JOVScrollItemData
{
    public required GachaListTable.GachaListData Machine { get; init; }
    public bool IsLocked { get; init; }

    /// <summary>Whether the focus may begin at a free draw of this machine.</summary>
    public bool IsWanted { get; init; }
    public Action<GachaDraw>? OnDraw { get; init; }
}

/// <summary>A capsule machine with buttons for one draw and for many draws, and the time until the next free draw.</summary>
public sealed class ShopGachaScrollItem : JOVScrollItem<ShopGachaScrollItemData>, IUpdate
{
    private float _elapsedTime;
    /// <summary>
    /// Kept in a field so that the refresh each second doesn't undo it.
    /// </summary>
    private bool _isBigDrawFree;

    public JOVText TitleLabel = null!, DescriptionLabel = null!, FreeGachaLeftTimeLabel = null!, UnlockText = null!;
    public JOVImage GachaMachine = null!, Ground = null!, Guest = null!;
    public JOVButton LockedButton = null!;
    public GachaButton Single = null!, Multiple = null!;
    public SceneObject FreeGachaAvailableObj = null!;

    private EUnlockIdForContents Feature => (EUnlockIdForContents)Data.Machine.UnlockContentID;

    public static Sprite? LoadMachine(int visual) => JOVResources.Load<Sprite>($"UI/Shops/machine_{visual}");

    /// <summary>The button for tutorials to point at.</summary>
    public JOVButton GetTargetButton() => Multiple.Object.Get<JOVButton>()!;

    /// <summary>
    /// Makes the button for many draws free until the next Show, which sets it back to false.
    /// </summary>
    public void ShowBigDraw(bool isFree)
    {
        _isBigDrawFree = isFree;
        RefreshDraws();
    }

    /// <summary>
    /// The handlers read Data at the time of the click, so they stay right when the item is given
    /// other data.
    /// </summary>
    public override void Init()
    {
        LockedButton.Clicked += () => Tell.Lock(Feature);
        Single.OnDraw = Multiple.OnDraw = draw => Data.OnDraw?.Invoke(draw);
    }

    public void Update()
    {
        // Counts unscaled time, so the countdown goes on when the game's time is slowed or paused.
        if (Data == null || (_elapsedTime += Host.Clock.UnscaledDelta) < 1)
            return;
        _elapsedTime = 0;
        RefreshDraws();
    }

    protected override void Show(ShopGachaScrollItemData data)
    {
        string[] grounds = ["teal", "tangerine", "grape", "pink", "blue", "sun", "salmon"];
        var machine = data.Machine;
        // Looked up just for machines with the guest draw. Otherwise guest is null, the picture is
        // hidden and the description gets an empty name.
        var guest = machine.GetDraws().Contains(EGachaIds.kGachaGuest) ? CharacterTable.Get()!.Rows.FirstOrDefault(row => row.IsGuestStar) : null;
        TitleLabel.Text = I18N.Get(machine.TitleText);
        DescriptionLabel.Text = I18N.Format(machine.DescText, I18N.Get(guest?.DispName ?? ""));
        Guest.Object.ActiveSelf = guest != null;
        Guest.Sprite = UIResourceWrapper.LoadCharacterSprite(guest?.ID ?? 0);
        GachaMachine.Sprite = LoadMachine(machine.Visual);
        // The remainder repeats the seven grounds, so visual 9 gives index 2, "grape". Visual must
        // not be negative.
        Ground.Sprite = JOVResources.Load<Sprite>("UI/Kit/picture_" + grounds[machine.Visual % grounds.Length]);
        LockedButton.Object.ActiveSelf = data.IsLocked;
        UnlockText.Text = data.IsLocked ? I18N.Format("COMMON:WORD_LV", Feature.RequiredLevel()) : "";
        ShowBigDraw(isFree: false);
    }

    private void RefreshDraws()
    {
        var now = ServerTime.UtcNow.ToTimestamp();
        // The free draw belongs to the machine's first draw, GachaID1. There may be no entry,
        // hence the null checks below.
        var info = DataManager.Inventory.CustomData.GachaInfos.Value.Infos.Find(draw => (int)draw.Type == Data.Machine.GachaID1);
        var hasFreeDraws = !Data.IsLocked && info is { HasFreeGacha: true };
        var isFree = hasFreeDraws && info!.CanFreeOpenGacha(now);
        // The badge also appears for tickets of any of the machine's draws, but never on a locked
        // machine.
        FreeGachaAvailableObj.ActiveSelf = isFree
            || (!Data.IsLocked && Data.Machine.GetDraws().Any(static id => StageImplGacha.GetGachaTicketCount((ShopGachaType)id) > 0));
        // Hides the label's parent, and with it all that surrounds the time, unless a free draw
        // exists and is still to come.
        FreeGachaLeftTimeLabel.Object.Parent!.ActiveSelf = hasFreeDraws && !isFree;
        FreeGachaLeftTimeLabel.Text = I18N.Format("GACHA:WORD_FREE_IN", DateTimeUtility.LeftTimeToString(TimeSpan.FromSeconds(info?.LeftTime(now) ?? 0)));
        Single.Show(Data.Machine.GachaID1, isFree, Data.IsLocked, Data.IsWanted);
        Multiple.Show(Data.Machine.GachaID2, _isBigDrawFree, Data.IsLocked, Data.IsWanted);
    }
}

/// <summary>A button for a draw. It uses a free draw if there is one, or else a ticket, or else money.</summary>
public sealed class GachaButton : Component
{
    /// <summary>
    /// Rebuilt by each Show that finds a table row. If there is none, the button is hidden and the
    /// old value stays.
    /// </summary>
    private GachaDraw? _draw;

    public JOVText Count = null!, Cost = null!;
    public JOVImage Icon = null!;

    public Action<GachaDraw>? OnDraw { get; set; }

    public void Show(int gachaId, bool isFree, bool isLocked, bool isWanted)
    {
        // An ID that EGachaIds doesn't define is never looked up, so a machine can do without one
        // of its buttons.
        var row = Enum.IsDefined((EGachaIds)gachaId) ? GachaTable.GetTableRow(gachaId) : null;
        Object.ActiveSelf = row != null;
        if (row == null)
            return;
        var tickets = StageImplGacha.GetGachaTicketCount((ShopGachaType)gachaId);
        // A draw without a money type counts as a ticket draw even with 0 tickets. The button then
        // shows no cost and is disabled by canDraw, where a price would be wrong.
        _draw = new GachaDraw((ShopGachaType)gachaId, isFree, UsesTicket: !isFree && (tickets > 0 || row.GetMoney() == EMoneyType.kNone));
        Count.Text = I18N.Format("GACHA:WORD_DRAW", row.GetCountText());
        Cost.Text = isFree ? I18N.Get("COMMON:MSG_OPEN_FREE")
            : !_draw.UsesTicket ? $"{row.Price}" : tickets > 0 ? I18N.Format("COMMON:WORD_SHOW_AMOUNT", tickets) : "";
        Icon.Object.ActiveSelf = !isFree;
        Icon.Sprite = _draw.UsesTicket ? UIResourceWrapper.LoadGachaTicketIcon(_draw.Type) : ShopUtil.GetMoneyIcon(row.GetMoney());
        var canDraw = !isLocked && (!_draw.UsesTicket || tickets > 0);
        var button = Object.Get<JOVButton>()!;
        button.SetEnable(canDraw);
        // The lock lies over the buttons and takes their clicks.
        button.Enabled = !isLocked;
        // IsWanted alone isn't enough: the focus must not begin on a button that spends something.
        button.IsDefault = isFree && isWanted;

        // Too little money changes the look of the price only. canDraw ignores it, so the click
        // still reaches OnDraw.
        var canPay = isFree || _draw.UsesTicket || DataTableWrapper.GetMoneyQuantity(row.GetMoney()) >= row.Price;
        PriceTag.Paint(Cost, GraphicConstant.Instance.GetPaymentLook(canPay, canDraw));
    }

    /// <summary>
    /// Subscribed once, while Show may run every second. The click uses the draw that was shown
    /// last.
    /// </summary>
    protected override void OnCreate() => Object.Get<JOVButton>()!.Clicked += () => OnDraw?.Invoke(_draw!);
}

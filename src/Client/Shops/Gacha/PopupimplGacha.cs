/*
 * Runs the popup that reveals the prizes of a draw. Show turns the items into capsules and starts
 * the machine's animation, whose ShowUI event brings up the button that opens all. Each capsule
 * calls OnOpenCapsule when it opens, and after the last one a short delay leads to
 * ActivateButtons, which offers OK and another draw and raises AllCapsuleOpened. A draw with all
 * tickets goes there at once, because its capsules start open. The same popup can be shown again
 * for a further draw until Unload closes it.
 */
using System.Collections;
using Kiv.Client.Events;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using static Kiv.Client.Models.InventoryData;
using static Kiv.Protocol.ShopGachaType;

namespace Kiv.Client.Shops;

/// <summary>
/// Shows the capsules of a draw. The player opens them and can then draw again. Only the button OK closes the popup.
/// </summary>
/// <param name="drawAgain">Draws again. Null, for example in a tutorial, hides the button.</param>
/// <param name="progressOf">The pieces that decide what a capsule says about its prize. By default they are the player's own.</param>
public sealed class PopupimplGacha(Action<GachaDraw>? drawAgain = null, Func<int, PieceProgress?>? progressOf = null)
    : PopupImpl<DiscardBackBtn>(UISlotType.kCoreGachaOpenPopup)
{
    private const float ButtonDelay = 0.6f;

    private static readonly Color Lacking = Color.Parse("#FF2929"), Affordable = Color.Parse("#FFD01B");

    private List<CoreGachaRewardScrollItemData> _capsules = [];
    private GachaDraw _draw = null!;
    private AudioPlayInfo? _sound;
    private Routine? _delay;
    /// <summary>
    /// Taken by the first Show and disposed in Unload. Further draws in the open popup keep the
    /// same hold.
    /// </summary>
    private IDisposable? _passHold;

    public event Action? AllCapsuleOpened, OnClosed;

    private ProxyDataCoreGachaOpenPopup View => (ProxyDataCoreGachaOpenPopup)ProxyRef!;

    /// <summary>
    /// An original ID of 0 means that the prize wasn't converted;
    /// CoreGachaRewardScrollItemData.IsPetFood tests for this.
    /// </summary>
    public static GachaResultItem ResultOf(PbAddedItem added) =>
        new(added.item.item_id, added.item.count_delta, added.original_item?.item_id ?? 0, added.original_item?.count_delta ?? 0);

    public void Show(GachaDraw draw, List<GachaResultItem> items)
    {
        if (items.Count == 0)
            return;
        var isFirst = !IsShowing;
        if (isFirst)
            Open<ProxyDataCoreGachaOpenPopup>();
        _passHold ??= PopupImplBubblePassRankUp.Hold();
        var (view, look) = (View, LookOf(draw.Type));
        _draw = draw;
        // A delay left from the previous draw would call ActivateButtons while the new capsules
        // are still closed.
        _delay?.Stop();
        // Must come before the animation trigger below, so that the handler for ShowUI is in place
        // when the event arrives.
        Bind();
        view.Title.Value = I18N.Get(look.Title);
        view.ActivePurpleVirir.Value = draw.Type is not (SGT_NORMAL_GACHA or SGT_SPECIAL_GACHA);
        view.IsOKButtonActive.Value = view.IsOneMoreButtonActive.Value = view.IsTicketButtonsActive.Value = view.IsOpenButtonActive.Value = false;
        List<GachaResultItem> prizes = draw.UsesAllTickets ? [.. Merge(items)] : items;
        // With all tickets the capsules start open, so their Open returns early and never calls
        // OnOpenCapsule. That is why ActivateButtons is called directly below.
        _capsules = prizes.ConvertAll(item => new CoreGachaRewardScrollItemData(item, draw.Type, OnOpenCapsule)
        {
            IsAlone = prizes.Count == 1 && !draw.UsesAllTickets, IsAllUse = draw.UsesAllTickets, IsOpen = draw.UsesAllTickets, PopsOpen = draw.UsesAllTickets,
            ProgressOf = progressOf ?? PieceProgress.Of,
        });
        view.OpenButtonLabel.Value = I18N.Get(_capsules.Count > 1 ? "GACHA:WORD_OPEN_ALL" : "GACHA:WORD_OPEN");
        // Done before the list and RollOut load any pictures, as both use Look. StageImplGacha
        // puts bonus prizes last, so this marks a bonus prize if the reply had one.
        if (draw.Type == SGT_COLLABORATE_ALL)
            _capsules[^1].Look = "collabo";
        view.TicketAllCoreListActive.Value = draw.UsesAllTickets;
        view.CoreListActive.Value = view.IsTouchCapsuleLabelActive.Value = !draw.UsesAllTickets;
        (draw.UsesAllTickets ? view.TicketAllCoreList : view.CoreList).Value = [.. _capsules];

        if (draw.UsesAllTickets)
            ActivateButtons();
        // The machine's animation plays just for the draw that opens the popup. A further draw, or
        // one with all tickets, goes straight to the capsules.
        if (isFirst && !draw.UsesAllTickets)
            RollOut(look.Trigger);
        else
            view.Animator.SendTriggerCondition("Skip");
    }

    /// <summary>
    /// OnClosed is raised last, when the view is closed and the hold is released, so its handlers
    /// can open something else.
    /// </summary>
    public override void Unload()
    {
        if (ProxyRef == null)
            return;
        _sound?.Stop();
        base.Unload();
        _passHold?.Dispose();
        _passHold = null;
        OnClosed.SafeInvoke();
    }

    /// <summary>
    /// Opens the data objects directly, so the sound plays once and not for each capsule. The
    /// scroll items notice IsOpen in their Update and play the animation. Capsules that are already
    /// open do nothing: with 2 of 6 open there are four calls of OnOpenCapsule, and the fourth
    /// starts the delay.
    /// </summary>
    public void OpenAllCapsules()
    {
        SoundClipController.Instance.PlayFXClip("open_core_gacha_result");
        _capsules.ForEach(capsule => capsule.Open());
        View.IsOpenButtonActive.Value = View.IsTouchCapsuleLabelActive.Value = false;
    }

    /// <summary>Shows what another draw costs, or hides its button if the host has taken this draw out.</summary>
    public void ShowPrice()
    {
        // Tested before any use of _draw.Row, which assumes that the row exists.
        if (GachaTable.GetTableRow((int)_draw.Type) == null)
        {
            View.IsOneMoreButtonActive.Value = false;
            return;
        }
        var (view, money, price) = (View, _draw.Row.GetMoney(), _draw.Row.Price);
        view.OneMoreButtonIcon.Value = UIResourceWrapper.LoadItemSprite(money.ToItemID());
        view.OneMoreButtonPrice.Value = $"{price}";
        // Having exactly the price counts as affordable. This changes the colour and doesn't
        // disable the button.
        view.OneMoreButtonPrice.ColorValue = DataTableWrapper.GetMoneyQuantity(money) < price ? Lacking : Affordable;
    }

    /// <summary>
    /// Joins equal items into one entry, so counts of 2 and 3 become one capsule with 5. The
    /// original item is dropped, which means that a converted prize appears as what the player
    /// really received. Higher item types come first, then lower IDs.
    /// </summary>
    private static IEnumerable<GachaResultItem> Merge(List<GachaResultItem> items) => items.GroupBy(item => item.ItemID)
        .Select(same => new GachaResultItem(same.Key, same.Sum(item => item.Count), 0, 0))
        .OrderByDescending(item => ItemTable.GetItemType(item.ItemID)).ThenBy(item => item.ItemID);

    /// <summary>
    /// Gives the key of the title and the animation trigger. The trigger matters just for RollOut;
    /// types not named here get the look of a single normal draw.
    /// </summary>
    private static (string Title, string Trigger) LookOf(ShopGachaType type) => type switch
    {
        SGT_PREMIUM_SINGLE => ("SHOP:CATEGORY9_PIECE3", "core_one"),
        SGT_PREMIUM_MULTI => ("SHOP:CATEGORY9_PIECE3", "core_six"),
        SGT_PREMIUM_SINGLE_CHARACTER => ("SHOP:CATEGORY9_PIECE1", "character_one"),
        SGT_PREMIUM_MULTI_CHARACTER => ("SHOP:CATEGORY9_PIECE1", "character_six"),
        SGT_PREMIUM_SINGLE_SKILL => ("SHOP:CATEGORY9_PIECE2", "skill_one"),
        SGT_PREMIUM_MULTI_SKILL => ("SHOP:CATEGORY9_PIECE2", "skill_six"),
        SGT_SINGLE_PET => ("SHOP:CATEGORY_8", "pet_one"),
        SGT_MULTI_PET => ("SHOP:CATEGORY_8", "pet_six"),
        SGT_SPECIAL_GACHA => ("SHOP:CATEGORY_8", "normal_six"),
        SGT_COLLABORATE_ALL => ("SHOP:CATEGORY_8", "guest_six"),
        _ => ("SHOP:CATEGORY_8", "normal_one"),
    };

    private void Bind()
    {
        var view = View;
        (view.OKButton.Value, view.OpenButton.Value) = (Unload, OpenAllCapsules);
        // The handlers read _draw when clicked, so they repeat the latest draw. Without further
        // arguments the new draw is neither free nor paid by ticket, so it costs money.
        view.OneMoreButton.Value = () => drawAgain?.Invoke(new GachaDraw(_draw.Type));
        view.TicketOneMoreButton.Value = () => drawAgain?.Invoke(new GachaDraw(_draw.Type, UsesTicket: true));
        view.TicketAllButton.Value = () => SharedOkCancelMessagebox.Instance.Add(I18N.Get("POPUP:WORD_NOTIFICATION"),
            I18N.Format("COMMON:MSG_WARNING_OPEN_ALL", _draw.Row.GetAllTicketLimit()),
            () => drawAgain?.Invoke(new GachaDraw(_draw.Type, UsesTicket: true, UsesAllTickets: true)));
        view.SkipButton.Value = () =>
        {
            _sound?.Stop();
            view.Animator.SendTriggerCondition("Skip");
        };
        // Any event other than ShowUI hides the button. It also stays hidden if the player has
        // already opened every capsule by hand.
        view.Animator.OnReceive = name => view.IsOpenButtonActive.Value = name == "ShowUI" && _capsules.Exists(capsule => !capsule.IsOpen);
    }

    private void RollOut(string trigger)
    {
        var machine = GachaListTable.Get()!.Rows.FirstOrDefault(row => row.GetDraws().Contains((EGachaIds)_draw.Type));
        View.Machine.Value = ShopGachaScrollItem.LoadMachine(machine?.Visual ?? 0);
        // Pictures beyond the number of capsules are set to null, so a single draw fills the first
        // of the six and clears the other five.
        foreach (var (index, picture) in View.CapsuleSets.Index())
            picture.Value = _capsules.ElementAtOrDefault(index)?.LoadShell();
        View.Animator.SendTriggerCondition(trigger);
        _sound = SoundClipController.Instance.PlayFXClip("core_touch_gachabutton_0"
            + (_draw.Type == SGT_NORMAL_GACHA ? 2 : _draw.Type == SGT_SPECIAL_GACHA ? 3 : _capsules.Count > 1 ? 5 : 1));
    }

    /// <summary>
    /// Runs for each capsule right after its IsOpen is set, so the test succeeds for the last one
    /// only.
    /// </summary>
    private void OnOpenCapsule()
    {
        if (!_capsules.TrueForAll(capsule => capsule.IsOpen))
            return;
        _delay = View.StartRoutine(Later());

        IEnumerator Later()
        {
            yield return Wait.RealSeconds(ButtonDelay);
            ActivateButtons();
        }
    }

    private void ActivateButtons()
    {
        var (view, tickets) = (View, StageImplGacha.GetGachaTicketCount(_draw.Type));
        view.IsOKButtonActive.Value = true;
        view.IsOpenButtonActive.Value = view.IsTouchCapsuleLabelActive.Value = false;
        // Tickets are offered after a free or ticket draw if some are left; otherwise the button
        // with the price appears, if the draw can be bought. After a ticket draw, 2 remaining
        // tickets show the ticket buttons and 0 show the price. Both stay hidden when drawAgain is
        // null.
        view.IsTicketButtonsActive.Value = drawAgain != null && (_draw.UsesTicket || _draw.IsFree) && tickets > 0;
        view.IsOneMoreButtonActive.Value = drawAgain != null && !view.IsTicketButtonsActive && _draw.Row.GetMoney() != EMoneyType.kNone;
        view.TicketCount.Value = $"{tickets}";
        view.OneMoreButtonTicketIcon.Value = UIResourceWrapper.LoadGachaTicketIcon(_draw.Type);
        // Comes after the buttons are set, because it may hide the one for another draw again.
        ShowPrice();
        // Without this, the focus could stay on an opened capsule.
        EventSystem.Current?.ForgetFocusIn(view.Object);
        AllCapsuleOpened.SafeInvoke();
    }
}

public sealed class ProxyDataCoreGachaOpenPopup : ProxyData
{
    public const int CAPSULE_COUNT = 6;

    public readonly StringField Title = new(), TicketCount = new(), OpenButtonLabel = new(), OneMoreButtonPrice = new();
    public readonly BoolField IsOKButtonActive = new(), IsOneMoreButtonActive = new(), IsOpenButtonActive = new(), IsTicketButtonsActive = new(),
        IsTouchCapsuleLabelActive = new(),
        CoreListActive = new(), TicketAllCoreListActive = new(), ActivePurpleVirir = new();
    public readonly ButtonField OKButton = new(), OneMoreButton = new(), OpenButton = new(), SkipButton = new(), TicketOneMoreButton = new(),
        TicketAllButton = new();
    public readonly SpriteField Machine = new(), OneMoreButtonTicketIcon = new(), OneMoreButtonIcon = new();
    public readonly AnimatorField Animator = new();
    /// <summary>
    /// Each draw fills and shows one of these: TicketAllCoreList for all tickets, CoreList
    /// otherwise.
    /// </summary>
    public readonly ItemDataListField CoreList = new(), TicketAllCoreList = new();

    [FieldCapacity(CAPSULE_COUNT)] public readonly SpriteField[] CapsuleSets = Populate<SpriteField>(CAPSULE_COUNT);
}

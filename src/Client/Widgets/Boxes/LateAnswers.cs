using System.Collections;
using System.Runtime.CompilerServices;
using Kiv.Engine.Ui;
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Client.Widgets;

/// <summary>
/// Reports the result of a request if the player has closed its window before the server answered. If no other message appears, a line of
/// text shows what the player received and paid, or why the server refused.
/// </summary>
public sealed class LateAnswers : IRequestWatcher
{
    private const int FramesToSpeak = 3;

    private static readonly EMoneyType[] Moneys = Enum.GetValues<EMoneyType>();

    private readonly ConditionalWeakTable<object, Asked> _asked = [];
    private readonly HashSet<PbItem> _items = [];
    private long[] _balances = [];
    private HashSet<JOVProxyRoot> _windows = [];
    private int _messages;

    public LateAnswers()
    {
        DataManager.Inventory.ItemUpdated += item => _items.Add(item);
        DataManager.MonsterModeInventory.ItemUpdated += item => _items.Add(item);
    }

    internal static string NameOf(ItemTable.ItemData item, long count) =>
        count == 1 || item.IsExpirable() ? DataTableWrapper.NameOf(item) : $"{DataTableWrapper.NameOf(item)} x{count}";

    public void OnAsked(object request)
    {
        if (KivUIs.Exists)
            Host.Current.StartRoutine(Remember([.. Windows(withLines: false)], EventSystem.Current?.Used != null));

        // Waits for a frame, because some popups close while they send the request. The window below then counts as the request's window.
        IEnumerator Remember(List<JOVProxyRoot> windows, bool isPlayers)
        {
            yield return null;
            if (windows.FindLast(static window => window.IsAlive() && window.Object.IsActive) is { } window)
                _asked.TryAdd(request, new Asked(window, isPlayers));
        }
    }

    public void OnArriving()
    {
        _items.Clear();
        (_balances, _windows, _messages) = (Balances(), [.. Windows()], SharedMessageBox.Count);
    }

    public void OnAnswered(object request, object reply)
    {
        if (!_asked.TryGetValue(request, out var asked) || _windows.Contains(asked.Window))
            return;
        // Items that the player can use without limit have a count of 0.
        var goods = from item in _items
                    let row = ItemTable.GetTableRow(item.item_id)!
                    where row.Type1 != (int)EItemType1.kMoney
                        && (item.count_delta > 0 || item.count_delta == 0 && item.ShouldSerializecount_delta() && row.IsExpirable())
                    select new Change(row, item.count_delta);
        var money = MoneyChanges();
        List<string> lines = [];
        Add("COMMON:MSG_RECEIVED_LATE", money.Where(static change => change.Count > 0).Concat(goods));
        Add("COMMON:MSG_PAID_LATE", money.Where(static change => change.Count < 0));
        if (asked.IsPlayers && Replies.ResultOf(reply) is not ErrorCode.EC_OK and var refusal)
            lines.Add(refusal.ConvertToI18N());
        if (lines.Count > 0)
            Host.Current.StartRoutine(Say(string.Join('\n', lines), _windows, _messages));

        void Add(string key, IEnumerable<Change> items)
        {
            var names = string.Join(", ", items.Select(static item => NameOf(item.Row, Math.Abs(item.Count))));
            if (names != "")
                lines.Add(I18N.Format(key, names));
        }
    }

    private List<Change> MoneyChanges()
    {
        var (changes, balances) = (new List<Change>(), Balances());
        for (var i = 0; i < Moneys.Length; i++)
            if (balances[i] != _balances[i])
                changes.Add(new(ItemTable.GetTableRow(Moneys[i].ToItemID())!, balances[i] - _balances[i]));
        return changes;
    }

    private static IEnumerator Say(string text, HashSet<JOVProxyRoot> windows, int messages)
    {
        for (var frames = 0; frames < FramesToSpeak || UISceneManager.IsChangingStage; frames++)
            yield return null;
        if (SharedMessageBox.Count == messages && Windows().All(windows.Contains))
            Tell.Words(text, 1.5f, isModal: false);
    }

    /// <summary>
    /// Returns the open windows from back to front. The display of the search for a match isn't one: it stays in front while the player opens
    /// and closes windows.
    /// </summary>
    /// <param name="withLines">Whether to include lines of text and tooltips, from which the player can't send a request.</param>
    private static IEnumerable<JOVProxyRoot> Windows(bool withLines = true) => KivUIs.Instance.ActivatedSlots.Select(static slot => slot.Value)
        .Where(slot => slot.ProxyRoot != null && slot.SlotType != UISlotType.kGlobal_TopMatchTimeInfo
            && (slot.Row.Layer is SlotLayer.Screen or SlotLayer.Popup || slot.Row.Layer == SlotLayer.Notice && (withLines || slot.IsPopup)))
        .OrderBy(static slot => slot.Row.StartSortingOrder).Select(static slot => slot.ProxyRoot!);

    /// <summary>Returns the player's balance of each of the <see cref="Moneys"/>.</summary>
    private static long[] Balances() => Array.ConvertAll(Moneys, static money => DataManager.User.GetMoneyByType(money)?.Value ?? 0);

    /// <summary>
    /// What the player received, or paid if the count is negative. PERF: this is a class, because lists of tuples with numbers can't be
    /// compiled in advance. The next screen would open 5 ms later.
    /// </summary>
    private sealed record Change(ItemTable.ItemData Row, long Count);

    /// <param name="Window">The window in front when the request was sent.</param>
    /// <param name="IsPlayers">Whether the player pressed a control to send the request.</param>
    private sealed record Asked(JOVProxyRoot Window, bool IsPlayers);
}

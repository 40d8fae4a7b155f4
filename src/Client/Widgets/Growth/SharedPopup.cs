using Kiv.Tables;

namespace Kiv.Client.Widgets;

/// <summary>Loads the slots of the growth popups at their first use. They stay loaded until the lobby unloads its interface.</summary>
public sealed class SharedPopupProvider : Singleton<SharedPopupProvider>
{
    private readonly HashSet<UISlotType> _slots = [];
    private readonly HashSet<IClosePopup> _shown = [];

    public static T? GetProxy<T>(UISlotType slotType) where T : ProxyData
    {
        Instance._slots.Add(slotType);
        return KivUIs.Instance.GetProxyBySlotType<T>(slotType);
    }

    /// <summary>
    /// Also closes popups that are still open, for example a result that the player hasn't confirmed when a match begins.
    /// </summary>
    public static void ReleaseProxies()
    {
        foreach (var popup in Instance._shown.ToArray())
            popup.ClosePopup();
        foreach (var slot in Instance._slots)
            KivUIs.Instance.UnloadUI(slot);
        Instance._slots.Clear();
    }

    internal static void OnShown(IClosePopup popup) => Instance._shown.Add(popup);

    internal static void OnHidden(IClosePopup popup) => Instance._shown.Remove(popup);
}

/// <summary>
/// A popup object that is used for a single opening. All popups of a slot share one view model, which still contains the values of the last
/// popup.
/// </summary>
public abstract class SharedPopup<T>(UISlotType slotType) : PopupImpl<AllowBackBtn>(slotType) where T : ProxyData
{
    public T Proxy => SharedPopupProvider.GetProxy<T>(SlotType) ?? throw new InvalidCastException($"{SlotType} holds no {typeof(T).Name}.");

    public virtual void Open() => Show();

    public virtual void Close() => Hide();

    public override void Show()
    {
        SharedPopupProvider.OnShown(this);
        base.Show();
    }

    public override void Hide()
    {
        SharedPopupProvider.OnHidden(this);
        base.Hide();
    }

    public override bool ClosePopup()
    {
        Close();
        return true;
    }

    /// <summary>
    /// Returns a callback for a button's request. The button is disabled until the reply arrives, which also closes the popup.
    /// </summary>
    protected Action<TReply> CloseOn<TReply>(ProxyData.ButtonField button, Action<TReply>? onReply) => button.BusyUntil<TReply>(reply =>
    {
        Close();
        onReply?.Invoke(reply);
    });
}

/// <summary>Players pay for upgrades with coins or shells. Other money has no icon here, and can't be used.</summary>
public static class SharedPopupExtension
{
    public static long GetAmount(EMoneyType moneyType) => IsAccepted(moneyType) ? DataTableWrapper.GetMoneyQuantity(moneyType) : 0;

    public static void SetMoneyIcon(EMoneyType moneyType, params ReadOnlySpan<ProxyData.SpriteField?> icons)
    {
        var sprite = IsAccepted(moneyType) ? UIResourceWrapper.LoadItemSprite(moneyType.ToItemID()) : null;
        foreach (var icon in icons)
            icon?.Value = sprite;
    }

    private static bool IsAccepted(EMoneyType moneyType) => moneyType is EMoneyType.kVirir or EMoneyType.kCash;
}

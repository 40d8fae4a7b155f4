using Kiv.Client.Lobby;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy;
using R3;

namespace Kiv.Client.Events;

/// <summary>The content of a tab. It exists while the tab is selected.</summary>
public abstract class TabPanel(UISlotType slot) : PartialPanelImpl(slot)
{
    private ProxyData.ItemDataListField? _list;
    private double _nextSecond;

    /// <summary>NaN until the player has scrolled the list.</summary>
    public float LastScrollPosition { get; private set; } = float.NaN;

    protected CompositeDisposable Disposables { get; } = [];

    protected static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>After the player has chosen a tab by keyboard, moves the focus to its first reward that can be claimed.</summary>
    public static void LeadOnToClaim() =>
        // The new rows have their places only after this frame.
        Observable.NextFrame().Subscribe(static _ => EventSystem.Current?.LeadOn());

    public override void Show()
    {
        base.Show();
        OnShown();
        Update();
    }

    public override void Unload()
    {
        Disposables.Clear();
        base.Unload();
    }

    public override void Update()
    {
        if (!IsShowing || Uptime.ElapsedSeconds < _nextSecond)
            return;
        _nextSecond = Uptime.ElapsedSeconds + 1;
        EachSecond();
    }

    public void SetScrollPosition(float position)
    {
        if (float.IsNaN(position))
            return;
        LastScrollPosition = position;
        _list?.ScrollPosition(position);
    }

    protected abstract void OnShown();

    protected virtual void EachSecond() { }

    protected void RememberScrollOf(ProxyData.ItemDataListField list) => (_list = list).OnScrollPosChanged = (position, _) => LastScrollPosition = position;

    /// <summary>Makes the popup close together with the panel.</summary>
    protected T Own<T>(T popup) where T : PartialPanelImpl
    {
        Disposables.Add(Disposable.Create(popup.CloseIfOpen));
        return popup;
    }

    protected void OfferPremiumPass()
    {
        if (!PopupImplLockedContent.Instance.ContentsLockProcess(EUnlockIdForContents.kBubblePass))
            Own(new PopupImplPurchasePremiumPass { OpenMoneyShop = static () => GameStageLobby.Instance.Shops.OpenMoneyShop() }).Show();
    }

    protected void ExplainPremiumQuests() => Own(new PopupImplBubblePassPremiumQuestInfo(OfferPremiumPass)).Show();
}

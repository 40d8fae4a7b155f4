using Kiv.Engine.Drawing;
using Kiv.Tables;

namespace Kiv.Client.Widgets;

/// <summary>Shows what the player has just received. Of several the newest is seen, and the one before it when that is closed.</summary>
public sealed class PopupImplCommonReward : PopupImpl<AllowBackBtn>
{
    private readonly List<PbItem> _rewards;
    private readonly string _title;
    private readonly bool _canPlaySound;
    private Action? _onClose;

    public PopupImplCommonReward(IEnumerable<PbAddedItem> rewards, Action? onClose = null, string? title = null, bool canPlaySound = true)
        : base(UISlotType.kQuest_ReceiveSuccessPopup)
    {
        _rewards = [.. rewards.Select(reward => reward.item).OfType<PbItem>()
            .OrderBy(item => item.item_id != EMoneyType.kActivePoint.ToItemID()).ThenBy(item => item.item_id)];
        _onClose = onClose;
        _title = string.IsNullOrEmpty(title) ? I18N.Get("COMMON:WORD_REWARD") : title;
        _canPlaySound = canPlaySound;
        MyPopups.Add(this);
    }

    /// <summary>The picture of what the rewards come out of; null for a present.</summary>
    public string? Source { get; init; }

    private static List<PopupImplCommonReward> MyPopups => Singleton<List<PopupImplCommonReward>>.Instance;

    public static void CloseAll()
    {
        var popups = MyPopups.ToArray();
        MyPopups.Clear();
        foreach (var popup in popups)
            popup.Unload();
    }

    /// <summary>Loads it if the caller hasn't.</summary>
    public override void Show()
    {
        Fill();
        base.Show();
        if (_canPlaySound)
            SoundClipController.Instance.PlayFXClip("quest_reward");
    }

    public override void Hide()
    {
        base.Hide();
        var onClose = _onClose;
        _onClose = null;
        onClose.SafeInvoke();
    }

    public override void Unload()
    {
        MyPopups.Remove(this);
        base.Unload();
        // They share one slot, which has just gone; the close action may itself have shown another.
        MyPopups.FindLast(other => other.IsShowing)?.Fill();
    }

    private void Fill()
    {
        var view = KivUIs.Instance.Open<ProxyData_ReceiveSuccessPopupUI>(SlotType);
        ProxyRef = view;
        view.Set(_title, _rewards, Unload);
        view.ItemIconSprite.Value = JOVResources.Load<Sprite>(Source ?? "UI/Icon/gift");
    }
}

public sealed class ProxyData_ReceiveSuccessPopupUI : ProxyData
{
    public readonly StringField TitleLabel = new(), ButtonLabel = new();
    public readonly BoolField ReceiveSuceessPopupActive = new();
    public readonly SpriteField ItemIconSprite = new();
    public readonly ButtonField OkButton = new();
    public readonly ItemDataListField RewardItemScrollItemDatas = new();
    public readonly LayoutElementField Sheet = new();

    public void Set(string title, IReadOnlyCollection<PbItem> rewards, Action onOk)
    {
        OkButton.Value = onOk;
        ReceiveSuceessPopupActive.Value = true;
        TitleLabel.Value = title;
        ButtonLabel.Value = I18N.Get("COMMON:WORD_OK");
        Sheet.SetPreferredWidth(Math.Clamp(rewards.Count * 160 + 60, 520, 860));
        RewardItemScrollItemDatas.Value = [.. rewards.Select(MailRewardSlotScrollItemData.Create)];
    }
}

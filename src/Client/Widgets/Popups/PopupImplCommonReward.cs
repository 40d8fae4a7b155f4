using Kiv.Engine.Drawing;
using Kiv.Tables;

namespace Kiv.Client.Widgets;

/// <summary>
/// Shows what the player has just received. If there are several such popups, the newest one is visible, and closing it shows the one
/// before.
/// </summary>
public sealed class PopupImplCommonReward : PopupImpl<AllowBackBtn>
{
    private readonly List<PbItem> _rewards;
    private readonly string _title;
    private readonly bool _canPlaySound;
    private Action? _onClose;

    public PopupImplCommonReward(IEnumerable<PbAddedItem> rewards, Action? onClose = null, string? title = null, bool canPlaySound = true)
        : base(UISlotType.kQuest_ReceiveSuccessPopup)
    {
        _rewards = [.. rewards.Select(reward => reward.item).OfType<PbItem>().GroupBy(item => item.item_id)
            .Select(same => new PbItem { item_id = same.Key, count_delta = same.Sum(item => item.count_delta) })
            .OrderBy(item => item.item_id != EMoneyType.kActivePoint.ToItemID()).ThenBy(item => item.item_id)];
        _onClose = onClose;
        _title = string.IsNullOrEmpty(title) ? I18N.Get("COMMON:WORD_REWARD") : title;
        _canPlaySound = canPlaySound;
    }

    /// <summary>The picture from which the rewards appear, or null for a present.</summary>
    public string? Source { get; init; }

    private static List<PopupImplCommonReward> MyPopups => Singleton<List<PopupImplCommonReward>>.Instance;

    /// <summary>Closes all popups and returns them. They can be shown again, because the player hasn't closed them.</summary>
    public static PopupImplCommonReward[] CloseAll()
    {
        var popups = MyPopups.ToArray();
        MyPopups.Clear();
        foreach (var popup in popups)
            popup.Unload();
        return popups;
    }

    /// <summary>Also loads the popup if the caller hasn't done so.</summary>
    public override void Show()
    {
        MyPopups.Remove(this);
        MyPopups.Add(this);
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
        // All reward popups share one slot, which has just been unloaded. So an older popup must be filled again.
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
    /// <summary>More rewards than this have smaller cards in two rows, so that the player sees them all at once.</summary>
    private const int MostLargeCards = 7;
    private const int MostColumns = 8;

    public readonly StringField TitleLabel = new(), ButtonLabel = new();
    public readonly BoolField ReceiveSuceessPopupActive = new(), HasFew = new(), HasMany = new();
    public readonly SpriteField ItemIconSprite = new();
    public readonly ButtonField OkButton = new();
    public readonly ItemDataListField RewardItemScrollItemDatas = new(), ManyRewards = new();
    public readonly LayoutElementField Sheet = new();

    public void Set(string title, IReadOnlyCollection<PbItem> rewards, Action onOk)
    {
        OkButton.Value = onOk;
        ReceiveSuceessPopupActive.Value = true;
        TitleLabel.Value = title;
        ButtonLabel.Value = I18N.Get("COMMON:WORD_OK");
        List<MailRewardSlotScrollItemData> cards = [.. rewards.Select(MailRewardSlotScrollItemData.Create)];
        HasMany.Value = !(HasFew.Value = cards.Count <= MostLargeCards);
        Sheet.SetPreferredWidth(Math.Max(HasMany ? Math.Min((cards.Count + 1) / 2, MostColumns) * 140 + 96 : cards.Count * 160 + 60, 520));
        Sheet.SetPreferredHeight(HasMany ? 466 : 402);
        (HasMany ? ManyRewards : RewardItemScrollItemDatas).Value = [.. cards];
    }
}

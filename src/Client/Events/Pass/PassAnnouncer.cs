using System.Text.Json;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using R3;
using PopupData = Kiv.Client.Events.PopupImplBubblePassRankUp.PopupData;

namespace Kiv.Client.Events;

/// <summary>
/// Shows the pass's announcements in the lobby, one at a time. They wait until the popup with the rewards is closed, and until no
/// guide is running.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class PassAnnouncer : StageImpl, IPassRewardPresenter, IEntryPopup, ILobbyPart
{
    private const string ReservedKey = "PassNews";

    private PopupImplBubblePassRankUp? _shown;
    private PopupImplBubblePassSeasonStart? _seasonStart;
    private PbBubblePass? _lastPurchase;
    private int _holds;

    public IEnumerable<UISlotType> EntrySlots => [UISlotType.kBubblePass_SeasonStartPopup, UISlotType.kBubblePass_RankUpPopup];

    /// <summary>The ranks that the player hasn't seen yet. They are stored on the device, because the session can end before the next visit.</summary>
    private static PopupData? Reserved
    {
        get => JsonHelper.ReadOrDefault<PopupData>(PlayerPreferences.GetString(ReservedKey));
        set => PlayerPreferences.Set(ReservedKey, value == null ? "" : JsonSerializer.Serialize(value));
    }

    private bool IsPaused => _holds > 0 || !IsStageImplEnabled || ((GameStageLobby)Stage).IsLeaving || _shown is { IsShowing: true }
        || UISceneManager.IsTutorialRunning();

    public override void InitializeOnce() => KivGameServerManager.Instance.PassRewardPresenter = this;

    public void ShowGains() => ShowReservedPopup(null);

    public override void ExitStage(StageEnum targetStage)
    {
        _holds++;
        // The player hasn't read these news yet.
        if (_shown is { IsShowing: true, News: var unread })
            Reserved = Reserved is { } later ? unread.Merge(later) : unread;
        _shown?.CloseIfOpen();
        _seasonStart?.CloseIfOpen();
        _holds--;
    }

    public IDisposable Hold()
    {
        _holds++;
        return Disposable.Create(() =>
        {
            _holds--;
            ShowReservedPopup(null);
        });
    }

    public void CreatePopupPassRankUp(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose)
    {
        // If the player has just got the premium pass, the method below has already announced these rewards.
        if (lastStatus.grade > 0 && lastStatus.grade < currentStatus.grade && lastStatus.season == currentStatus.season && currentStatus != _lastPurchase)
        {
            var news = DataOf(lastStatus, currentStatus, rewards);
            Announce(Reserved?.Merge(news) ?? news, onClose);
        }
        else
        {
            onClose.SafeInvoke();
        }
    }

    public void CreatePopupPremiumPassPurchase(PbBubblePass lastStatus, PbBubblePass currentStatus, List<PbAddedItem> rewards, Action? onClose) =>
        Announce(DataOf(lastStatus, _lastPurchase = currentStatus, rewards), onClose);

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        var lobby = (GameStageLobby)Stage;
        if (slot == UISlotType.kBubblePass_RankUpPopup)
            ShowReservedPopup(next);
        else if (PopupImplBubblePassSeasonStart.CanShowSeasonStartPopup && EUnlockIdForContents.kBubblePass.IsUnlock()
            && UISceneManager.GetLastScene() == lobby)
            (_seasonStart = new(next + (() => lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenBubblePass)))).Show();
        else
            next();
    }

    private static PopupData DataOf(PbBubblePass last, PbBubblePass current, List<PbAddedItem> rewards) => new(last, current,
        [.. rewards.Select(added => added.item).OfType<PbItem>().Select(item => new ItemCount(item.item_id, item.count_delta))]);

    /// <param name="news">Replaces what the player hasn't seen yet.</param>
    private void Announce(PopupData news, Action? onClose)
    {
        Reserved = news;
        ShowReservedPopup(onClose);
    }

    private void ShowReservedPopup(Action? onClose)
    {
        if (IsPaused || Reserved is not { } news)
        {
            onClose.SafeInvoke();
            return;
        }
        Reserved = null;
        _shown = new(news, () => ShowReservedPopup(onClose));
        _shown.Show();
    }
}

/*
 * Loads one player's gift history from the server and shows it in four tabs. Open starts with the
 * received flowers; SelectHistoryToggle shows a tab's cached list and sends a request only if
 * there is none. RowsOf turns a reply into rows, which go into _presentHistorys, and
 * RefreshPresentHistory shows those of the selected tab. For the user's own history, _newSince
 * decides which received flowers are marked as new, and OnNews drops the cached list when more
 * arrive.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Items;
using static Kiv.Protocol.GiftHistoryType;
using EProfileNewTagType = Kiv.Client.Models.ProfileData.EProfileNewTagType;

namespace Kiv.Client.Social;

/// <summary>Lists the flowers and presents that a player has received and sent. Each tab is loaded once while the popup is open.</summary>
public sealed class PopupImplFlowerList() : OwningPopup(UISlotType.kProfile_Popup_FlowerList)
{
    /// <summary>
    /// The position is the index of the tab in HistoryToggle, so the order must match the tabs in
    /// the view.
    /// </summary>
    private static readonly GiftHistoryType[] Kinds = [GHT_FLOWER_RECV, GHT_FLOWER_SENT, GHT_ITEM_RECV, GHT_ITEM_SENT];

    /// <summary>
    /// A missing key means that the tab isn't loaded; an empty list means that it is loaded and has
    /// no entries.
    /// </summary>
    private Dictionary<GiftHistoryType, List<JOVScrollItemData>> _presentHistorys = [];
    private string _loginID = "";
    /// <summary>
    /// The time from which received flowers count as new, or 0 if none do.
    /// </summary>
    private long _newSince;

    /// <summary>Opens the profile of a row's player. Gets their login id and nickname.</summary>
    public Action<string, string>? OpenProfilePopup { get; set; }

    public Action? OnClosed { get; set; }

    private ProxyData_Profile_FlowerListPopup View => (ProxyData_Profile_FlowerListPopup)ProxyRef!;
    private bool IsMine => DataManager.User.IsMe(_loginID);

    public void Open(string loginID)
    {
        (_loginID, _presentHistorys) = (loginID, []);
        // Read this time now, because a change of the tab resets it, perhaps before the first list has arrived.
        _newSince = IsMine ? DataManager.Profiles.GetReceivedNewDataTimestamp(EProfileNewTagType.kReceivedFlowerGift) : 0;
        var view = Open<ProxyData_Profile_FlowerListPopup>();
        view.CloseButton.Value = Unload;
        view.ShowReceiveFlowerNewTag.Value = IsMine && DataManager.Profiles.IsActiveReceivedNewTag(EProfileNewTagType.kReceivedFlowerGift);
        view.HistoryToggle.Bind(0, index =>
        {
            SeeNewFlowers();
            SelectHistoryToggle(Kinds[index]);
        });
        if (IsMine)
            Life.Follow(DataManager.Profiles.ServerData.ReceiveSocialNotification, OnNews);
        SelectHistoryToggle(Kinds[0]);
    }

    public override void Unload()
    {
        if (!IsShowing)
            return;
        // This must come before the base call, because it still writes to the view.
        SeeNewFlowers();
        base.Unload();
        OnClosed?.Invoke();
    }

    private static string BodyKeyOf(GiftHistoryType kind) => kind switch
    {
        GHT_FLOWER_SENT => "COMMON:MSG_SENT_GIFT_EFFECT",
        GHT_FLOWER_RECV => "COMMON:MSG_RECEIVED_GIFT_EFFECT",
        GHT_ITEM_SENT => "GIFT:MSG_LOG_GIFT_SENT",
        _ => "GIFT:MSG_LOG_GIFT_RECIVED",
    };

    private static string Describe(PbGiftItem gift)
    {
        if (ItemTable.GetTableRow(gift.item_id) is not { } item)
            return "";
        // The count is in minutes, and a value below 1 means permanent: 1440 gives a time span of
        // one day.
        var life = gift.expire_count < 1 ? I18N.Get("SHOP:WORD_SHELF_LIFE_PERMANENT")
            : DateTimeUtility.TimeSpanToSimpleString(TimeSpan.FromMinutes(gift.expire_count));
        // Make the colour darker, because the colours of the grades are too pale for text on a light row.
        var color = Color.Lerp(GraphicConstant.Instance.GradeItemColors.ElementAtOrDefault(item.Grade), Color.Black, 0.4f);
        return $"<color={color}>{I18N.Get(item.Name)} ({life})</color>";
    }

    /// <summary>Updates the list when the player receives flowers while the popup is open.</summary>
    private void OnNews(SCSocialNotification news)
    {
        if (news.type != SocialNotificationType.SNT_FLOWER)
            return;
        // An earlier start is kept, so flowers that were already marked stay marked. With 0, the
        // news itself sets the start: news at 500 marks rows from 500 on.
        _newSince = _newSince > 0 ? _newSince : news.timestamp;
        View.ShowReceiveFlowerNewTag.Value = true;
        _presentHistorys.Remove(GHT_FLOWER_RECV);
        if (View.HistoryToggle.GetSelectedIndex() <= 0)
            SelectHistoryToggle(GHT_FLOWER_RECV);
    }

    private void SeeNewFlowers()
    {
        View.ShowReceiveFlowerNewTag.Value = false;
        if (IsMine)
            DataManager.Profiles.ResetReceivedNewTag(EProfileNewTagType.kReceivedFlowerGift);
    }

    private void SelectHistoryToggle(GiftHistoryType kind)
    {
        // The reply writes to the dictionary of this opening. If the popup is opened for another
        // player meanwhile, Open has put a new dictionary in the field, and a late reply can't
        // fill it with the wrong player's rows.
        var known = _presentHistorys;
        RefreshPresentHistory();
        if (known.ContainsKey(kind))
            return;
        // The refresh above has just shown the text for an empty list, which would be premature
        // while the request is under way.
        View.EnableEmptyListText.Value = false;
        KivGameServerManager.Instance.SendRequestGiftHistory(new CSGiftHistory { history_type = kind, target_open_id = _loginID }, reply =>
        {
            // A failed reply stores nothing, so selecting the tab again sends a new request.
            if (reply.result == ErrorCode.EC_OK)
                known[kind] = [.. RowsOf(reply, BodyKeyOf(kind)).OrderByDescending(row => row.TimeStamp)];
            RefreshPresentHistory();
        });
    }

    private IEnumerable<FlowerListScrollItemData> RowsOf(SCGiftHistory reply, string key)
    {
        // With a start of 500, flowers updated at 500 or 640 are new and one at 499 isn't. The
        // other tabs use 0 and mark nothing.
        var newSince = reply.history_type == GHT_FLOWER_RECV ? _newSince : 0;
        return reply.flower_history
            .Select(slot => new FlowerListScrollItemData(I18N.Format(key, TypedText.Plain(slot.nickname), slot.score, slot.score), slot.updated_ts)
            {
                Player = slot, IsNew = newSince > 0 && slot.updated_ts >= newSince, OpenProfilePopup = OpenProfilePopup,
            })
            .Concat(reply.item_history.Select(gift =>
                new FlowerListScrollItemData(I18N.Format(key, TypedText.Plain(gift.nickname), Describe(gift), ""), gift.timestamp) { ItemID = gift.item_id }));
    }

    private void RefreshPresentHistory()
    {
        // A reply can arrive after the popup has closed, when there is no view to fill.
        if (!IsShowing)
            return;
        // The selected tab counts, not the one whose reply has arrived. A negative index is taken
        // as the first tab.
        var kind = Kinds[Math.Max(0, View.HistoryToggle.GetSelectedIndex())];
        View.ScrollList.Value = _presentHistorys.GetValueOrDefault(kind) ?? [];
        View.EnableEmptyListText.Value = View.ScrollList.Value.Count == 0;
        View.EmptyListText.Value =
            I18N.Get(kind is GHT_FLOWER_SENT or GHT_ITEM_SENT ? "PROFILE:MSG_FLOWER_LOG_NONE_SENT" : "PROFILE:MSG_FLOWER_LOG_NONE_RECEIVED");
    }
}

public sealed class ProxyData_Profile_FlowerListPopup : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly BoolField ShowReceiveFlowerNewTag = new(), EnableEmptyListText = new();
    public readonly StringField EmptyListText = new();
    public readonly ToggleGroupField HistoryToggle = new();
    public readonly ItemDataListField ScrollList = new();
}

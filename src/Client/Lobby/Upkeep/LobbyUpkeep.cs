using Kiv.Client.Launch;
using Kiv.Client.Widgets;
using Kiv.Tables.Items;
using Kiv.Tables.Skills;
using static Kiv.Protocol.TimedEventType;

namespace Kiv.Client.Lobby;

/// <summary>Once a second, takes off items that have expired, and requests outdated data again.</summary>
internal sealed class LobbyUpkeep : ILobbyPart
{
    private const int DefaultBorder = 7000000;

    private readonly GameStageLobby _lobby;

    /// <summary>
    /// Requests without a reply yet. Most refused ones stay here too, so that they are sent again only when the player next enters the
    /// lobby.
    /// </summary>
    private readonly HashSet<Topic> _waiting = [];

    public LobbyUpkeep(GameStageLobby lobby)
    {
        _lobby = lobby;
        foreach (var emoticon in DataManager.Inventory.CustomData.Emoticons.Value.Values)
            emoticon.CanUseAfterExpire = false;
        if (DataManager.Maintenance.CustomData.ContentsAvailabilities.Value.ContainsValue(false))
            Server.SendCSSCCheckContentsMaintenance();
        NoticeManager.Instance.UpdateNotices(() =>
        {
            if (lobby.IsMyStageEnabled())
                lobby.GetStageImpl<StageImplRollingNotice>()!.ShowNotice(isNew: true);
        });
        Server.SendCSClubNotifications(new CSClubNotifications());
    }

    private enum Topic { EventCenter, TimedEvents, LoginEvent, DailyQuests, Dice, Schedule, Season }

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private static UserData.CustomDataDef User => DataManager.User.CustomData;

    public void EachSecond()
    {
        if (!Server.IsLoggedIn)
            return;
        var now = ServerTime.UtcNow.ToTimestamp();
        if (JOVTimers.Instance.TakeExpired(JOVTimers.kTimerType.kItem, now) is { Count: > 0 } items)
            RequestExpireItems(items);
        else
            RequestExpireProfileBorders(JOVTimers.Instance.TakeExpired(JOVTimers.kTimerType.kProfileBorder, now));
        var skill = DataManager.Inventory.CustomData.AccountEquippedSkill.Value.SuperSkill;
        // A newer copy of the game may have a skill that this one lacks. The player keeps it.
        if (SkillTable.GetTableRow(skill) != null && DataManager.Inventory.GetSkillLevelWithCheckRotation(skill) < 1)
            Server.SendCSResetExpiredSkill();
        AskAgain(now);
    }

    private static void RequestExpireItems(List<int> itemIds)
    {
        var worn = itemIds.Where(id => ItemTable.GetTableRow(id)?.IsPartsItem() != false)
            .SelectMany(id => DataManager.Characters.GetEquippedCharacterId(id).Select(owner => (Owner: owner, Index: DataManager.Inventory.GetItemIndex(id))));
        foreach (var items in worn.ToLookup(item => item.Owner, item => item.Index))
        {
            var request = new CSItemEquip { char_id = items.Key };
            request.equip_infos.AddRange(items.Select(index => new CSItemEquip.EquipInfo { equip_slot = SlotType.ST_UNEQUIPPED, item_idx = index }));
            Server.SendCSSCItemEquip(request);
        }

        foreach (var character in DataManager.Characters.CustomData.Characters.Value)
            character.PartIDs = character.PartIDs.ConvertAll(id => itemIds.Contains(id) ? CharacterDataContainer.INVALID_VALUE : id);
        DataManager.Characters.CustomData.Characters.Renotify();
        Server.SendCSSCInventoryList(new CSInventoryList());
    }

    private static void RequestExpireProfileBorders(List<int> itemIds)
    {
        var me = DataManager.User.ServerData;
        if (!itemIds.Contains(me.ProfileBorderImageIndex))
            return;
        Server.SendRequestChangeProfileBorder(me.LoginID, DefaultBorder);
        me.ProfileBorderImageIndex.Value = DefaultBorder;
    }

    private static bool HasUnseenLoginEvent() => User.HotTimeData.Value.CurrentList.Any(running => running.timed_event_type == TET_HOTTIME_LOGIN
        && User.HotTimeLoginInfo.Value.List.Find(info => info.event_id == running.event_id) is { count: <= 0 });

    private void AskAgain(long now)
    {
        if (IsDue(Topic.EventCenter, User.EventCenterData.Value.next_refresh_ts is > 0 and var refresh && now >= refresh))
            Server.SendCSSCEventCenterData(_ => _waiting.Remove(Topic.EventCenter), _ => _waiting.Remove(Topic.EventCenter));
        if (IsDue(Topic.TimedEvents, User.HotTimeData.Value.IsUpdateRequired))
            Server.SendCSSCTimedEventData(OnTimedEvents);
        if (IsDue(Topic.LoginEvent, !_waiting.Contains(Topic.EventCenter) && HasUnseenLoginEvent()))
            Server.SendCSSCTimedEventShow(new CSTimedEventShow { timed_event_type = TET_HOTTIME_LOGIN }, _ => _waiting.Remove(Topic.LoginEvent));
        if (IsDue(Topic.DailyQuests, DataManager.Quest.CustomData.DailyQuestContext.Value.Info.next_refresh_ts is > 0 and var reset && now >= reset))
            Server.SendCSSCShowQuest(new CSShowQuest { type = QuestListType.QLT_ALL }, _ => _waiting.Remove(Topic.DailyQuests));
        if (IsDue(Topic.Dice, _lobby.Screens.Has(ELobbyScreen.kTreasureIsland) && now >= DataManager.User.ServerData.DiceNextUpdateTimestamp))
            Server.SendCSSCTreasureIslandEnter(OnDice);
        // Only the popup with the result of a season asks for it, because the server sends it only once. So this opens the popups, as a return to
        // the lobby does. If the server needs some minutes to end the season, the popup asks again at the next return. While a reply is due, the
        // player may be on the way to another screen.
        if (!_lobby.IsCovered && !_lobby.Matching.IsUnderWay && !_lobby.NetworkUIView!.IsReplyDue
            && IsDue(Topic.Season, DataManager.Season.ServerData.SeasonEndTs.Value is > 0 and var end && now >= end))
            _lobby.OnEnterBackward();
        if (IsDue(Topic.Schedule, User.MatchScheduleDataReceived && User.MatchScheduleData.Value.expire_ts < now))
            Server.SendRequestMatchSchedule(_ => _waiting.Remove(Topic.Schedule), _ => _waiting.Remove(Topic.Schedule));
    }

    private bool IsDue(Topic topic, bool isOld) => isOld && _waiting.Add(topic);

    private void OnDice(SCTreasureIslandEnter reply)
    {
        if (reply.result == ErrorCode.EC_OK)
            _waiting.Remove(Topic.Dice);
        // The rewards of a battle after which the program was closed, so that the player hasn't seen them yet.
        if (reply.rewards.Count > 0)
            new PopupImplCommonReward(reply.rewards, title: I18N.Get("LOBBY:WORD_ISLAND")).Show();
    }

    private void OnTimedEvents(SCTimedEventData reply)
    {
        var running = reply.attend_event_datas.Concat(reply.hottime_event_datas).Select(data => data.timed_event_type);
        foreach (var type in new[] { TET_ATTEND_CONSECUTIVE, TET_ATTEND_CUMULATIVE, TET_HOTTIME_LOGIN, TET_HOTTIME_QUEST }.Intersect(running))
            Server.SendCSSCTimedEventShow(new CSTimedEventShow { timed_event_type = type });
        _waiting.Remove(Topic.TimedEvents);
    }
}

/*
 * Turns one event entry into the values that the event center's popup displays. ShowItem checks
 * that the popup is open and the entry can be shown, then ShowViewer records the entry in
 * CurrentId, fills the common texts and branches by event type into banners, boosters and skills,
 * or quests. GetLinkAction turns an entry's link into the action behind a button or banner, and
 * such an action may close the popup or switch to another entry. Everything visible goes through
 * the fields of ProxyDataEventCenter, and the scroll item classes at the end draw the banners.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using Kiv.Tables.Skills;
using static Kiv.Protocol.TimedEventType;
using Entry = Kiv.Protocol.SCEventCenterData.EventCenter;

namespace Kiv.Client.Events;

// Fills the view of the chosen tab, and follows its links.
public sealed partial class StageImplEventCenter
{
    /// <summary>
    /// Downloaded pictures are requested at this width and one of the two heights: 884 x 564 for a
    /// lone big banner, 884 x 178 for banners in the list.
    /// </summary>
    private const int BannerWidth = 884, BigBannerHeight = 564, SmallBannerHeight = 178;

    /// <summary>
    /// Created by the first banner with a web address, then shared by later ones until OnClosing
    /// releases it.
    /// </summary>
    private WebImageDownloader? _pictures;

    /// <summary>
    /// Unless isSmall is set, the list must hold at least one banner, because the big view reads
    /// banners[0].
    /// </summary>
    private static void ShowBanners(ProxyDataEventCenter view, List<EventBannerScrollItemData> banners, bool isSmall)
    {
        // The assignment is also the test. Several banners go to the scrolling list even if
        // isSmall is false, since the big view has room for one only.
        if (view.ActiveViewerSmallBanner.Value = isSmall || banners.Count > 1)
            view.BannerList.Value = [.. banners];
        else
        {
            view.ActiveViewerBigBanner.Value = true;
            view.ViewerBigImage.Value = banners[0].Picture;
            view.ViewerBigButton.Value = banners[0].OnClick;
            view.ActiveViewerBigLink.Value = banners[0].OnClick != null;
        }
    }

    /// <summary>
    /// Null data means that the entry has no timed event. Every flag but the viewer's own is then
    /// false and every skill slot is hidden.
    /// </summary>
    private static void ShowBoosterAndFreePass(ProxyDataEventCenter view, PbTimedEventData? data)
    {
        // With null data the type is null too and equals none of the constants below, so the data!
        // expressions behind those comparisons are never reached with null.
        var (type, isAll) = (data?.timed_event_type, data?.enable_all_skills == true);
        view.ActiveViewerFreePass.Value = true;
        view.ActiveBoosterVirir.Value = type == TET_HOTTIME_BOOST && data!.target is HottimeTarget.HT_ALL or HottimeTarget.HT_VIRIR;
        view.ActiveBoosterExp.Value = type == TET_HOTTIME_BOOST && data!.target is HottimeTarget.HT_ALL or HottimeTarget.HT_EXP;
        view.ActiveBoosterBubblePoint.Value = type == TET_HOTTIME_BUBBLE_POINT_BOOST;
        view.LabelBoosterBubblePoint.Value = I18N.Format("HOTTIME:WORD_BPOINT_BONUS_{0}", data?.bubble_point_boost_rate);
        view.ActiveSuperSkillAll.Value = isAll && type == TET_ROTATION_SKILL;
        view.ActiveGameItemAll.Value = isAll && type == TET_HOTTIME_FREE_PASS;
        // An event that enables all skills gets no single slots, as one of the two "all" flags
        // stands for the whole set.
        var skills = isAll ? [] : type == TET_ROTATION_SKILL ? data!.super_skills : type == TET_HOTTIME_FREE_PASS ? data!.free_skills : [];
        foreach (var (place, slot) in view.SkillItemSet.Index())
        {
            // With 2 skills, slots 0 and 1 are filled and slots 2 to 4 are hidden. Hidden slots
            // keep their former picture and name.
            if (!(slot.ActiveSelf.Value = place < skills.Count))
                continue;
            slot.SkillSprite.Value = UIResourceWrapper.LoadSkillSlotSprite(skills[place]);
            slot.SkillName.Value = SkillDescriptionTable.GetTableRow(skills[place]) is { } row ? I18N.Get(row.Name) : "";
            slot.ActiveRotation.Value = type == TET_ROTATION_SKILL;
            slot.ActiveFreePass.Value = type == TET_HOTTIME_FREE_PASS;
        }
    }

    /// <summary>
    /// RefreshUI runs even if the entry can't be shown, so callers can rely on the tabs and the
    /// news mark being redrawn. It comes second because the tabs read CurrentId, which ShowViewer
    /// sets.
    /// </summary>
    private void ShowItem(Entry entry)
    {
        if (View is { } view && entry.CanShowNow())
            ShowViewer(view, entry);
        RefreshUI();
    }

    private void ShowViewer(ProxyDataEventCenter view, Entry entry)
    {
        var (times, type) = (entry.GetHotTimes(), entry.GetEventType());
        // Must be compared before CurrentId is overwritten. A refresh of the same entry then keeps
        // the player's scroll position.
        var isNewlyChosen = CurrentId != entry.id;
        CurrentId = entry.id;
        // Only the matching case below turns one of these on again, so without this reset the view
        // of the previous entry would stay visible.
        view.ActiveViewerBigBanner.Value = view.ActiveViewerSmallBanner.Value = view.ActiveViewerFreePass.Value = view.ActiveViewerTextShortcut.Value = false;
        view.ActiveViewerText.Value = type == EEventType.kText;
        view.ActiveViewerQuest.Value = type is EEventType.kQuest or EEventType.kLogin;
        view.ActiveHeading.Value = type is EEventType.kQuest or EEventType.kLogin or EEventType.kBoosterAndFreePass;
        view.ViewerTitle.Value = entry.title.Localize();
        view.ViewerSign.Value = LoadSign(entry);
        // Takes the first text that exists, in the order quest, text, event, attendance.
        view.ViewerContent.Value =
            (entry.content_quest?.text ?? entry.content_text?.text ?? entry.content_event?.text ?? entry.content_attendance.FirstOrDefault()?.text)
            ?.Localize() ?? "";
        if (isNewlyChosen)
        {
            view.ViewerText.ScrollToTop();
            view.Description.ScrollToTop();
        }
        // The hours are appended only if all events that don't last all day share them. Two events
        // at 18-20 give one distinct value, which is shown; 12-14 and 18-20 give two, and only the
        // period remains.
        var hours = times.Where(data => !data.IsAllDay()).Select(EventTimes.Hours).Distinct().ToList();
        view.ViewerTimeLabel.Value = EventTimes.Period(times) + (hours is [var same] ? $"   {same}" : "");
        view.ActiveViewerTimeBg.Value = times.Count > 0;
        switch (type)
        {
            case EEventType.kText:
                view.ActiveViewerTextShortcut.Value = (view.ViewerTextShortcut.Value = GetLinkAction(entry.content_text!)) != null;
                break;
            case EEventType.kImage:
                var isSmall = entry.content_images.Count > 1 || entry.content_images[0].is_small_banner;
                ShowBanners(view, entry.content_images.ConvertAll(image => BannerOf(image.image_url, isSmall, GetLinkAction(image))), isSmall);
                break;
            case EEventType.kAttendance:
                // Three calendars request pictures of the small height and one calendar the big
                // height. This must agree with ShowBanners, which chooses the list by the same
                // count although isSmall is false here.
                ShowBanners(view, entry.content_attendance.ConvertAll(content => BannerOf(content.image_url, entry.content_attendance.Count > 1,
                    () => ExecuteLobbyCommand(ELobbyCommandType.kOpenAttendance, new AttendanceCommandArgs(content.event_id)))), isSmall: false);
                break;
            case EEventType.kBoosterAndFreePass:
                ShowBoosterAndFreePass(view, times.FirstOrDefault());
                break;
            case EEventType.kQuest or EEventType.kLogin:
                // QuestOf returns null for an unknown quest, and OfType drops it, so one bad id
                // doesn't empty the whole list.
                view.QuestList.Redraw(times.Select(data => QuestOf(entry, data)).OfType<QuestScrollItemData>());
                break;
        }
    }

    /// <param name="addresses">The picture's address for each language: a web page or the path of a resource.</param>
    private EventBannerScrollItemData BannerOf(List<PbLanguageText> addresses, bool isSmall, Action? onClick)
    {
        var address = addresses.Localize();
        // An address that can't be parsed as a web address is treated as a resource path. Only web
        // pictures need the downloader and a fixed size.
        var picture = Web.ParseAddress(address) == null ? JOVResources.Load<Sprite>(address)
            : new Sprite((_pictures ??= WebImageDownloader.Create("Banners")!).GetTexture(address, BannerWidth, isSmall ? SmallBannerHeight : BigBannerHeight));
        // The game's own pictures contain no text. Their captions are found by the picture's file name.
        var caption = $"EVENT:WORD_{Path.GetFileName(address).ToUpperInvariant()}";
        // A path ending in "/rain" looks up EVENT:WORD_RAIN. Without such a text the caption is
        // empty.
        return new(picture, I18N.Contains(caption) ? I18N.Get(caption) : "", onClick);
    }

    private QuestScrollItemData? QuestOf(Entry entry, PbTimedEventData data)
    {
        if (QuestsTable.GetTableRow(data.quest_id) is not { } quest)
        {
            Debug.LogException(new KeyNotFoundException($"Quest id {data.quest_id} does not exist!"));
            return null;
        }
        // Stays null if the entry has no progress for this event. The count is then 0, the count
        // text is empty and there is no shortcut.
        var info = entry.MakeTimeEventInfos().Find(info => info.event_id == data.event_id);
        var state = QuestScrollItemData.StateOf(info?.count >= quest.Count, info?.is_reward_done == true);
        // Only a quest in progress becomes locked outside its hours; a finished one keeps its
        // state. GoTo joins two actions that run in order, so this popup makes way before the
        // shortcut opens its screen.
        return new(quest, info?.count ?? 0, state == EQuestState.kInProgress && !data.IsRunning() ? EQuestState.kLocked : state)
        {
            IsOfEvent = true,
            CountText = info == null ? "" : $"{info.count}/{quest.Count}",
            Rewards = data.override_rewards.Select(reward => new ItemCount(reward.reward_id, reward.reward_count)),
            LockText = $"{I18N.Get("COMMON:WORD_EVENT_TIME")}\n{data.Hours()}",
            GoTo = info != null && QuestScreens.Shortcut(quest) is { } go ? (() => MakeWayFor(QuestScreens.CommandOf(quest.QuickLink))) + go : null,
            ReceiveReward = () => RequestTimedEventReward(data, entry),
        };
    }

    /// <summary>
    /// The sub id is passed on only for attendance, and is 0 for every other command.
    /// </summary>
    private Action? GetLinkAction(Entry.ContentText text) => GetLinkAction(text.ShouldSerializeclient_link() ? text.client_link : null,
        text.client_link == (int)ELobbyCommandType.kOpenAttendance ? text.client_sub_id : 0, text.ShouldSerializecenter_link() ? text.center_link : null,
        text.web_link.Localize());

    /// <summary>
    /// Unlike in a text, the sub id of an image is passed on for every command except kOpenPet.
    /// </summary>
    private Action? GetLinkAction(Entry.ContentImage image) => GetLinkAction(image.ShouldSerializeclient_link() ? image.client_link : null,
        image.client_link != (int)ELobbyCommandType.kOpenPet ? image.client_sub_id : 0, image.ShouldSerializecenter_link() ? image.center_link : null,
        image.web_link.Localize());

    /// <summary>
    /// The first link present wins: command, then tab, then web page. An entry with both a command
    /// and a tab runs the command. The result is null without a usable link, which callers use to
    /// hide the button.
    /// </summary>
    private Action? GetLinkAction(int? command, long subId, long? tab, string page) =>
        command != null ? () => ExecuteLobbyCommand((ELobbyCommandType)command, LobbyCommandArgs.Of((ELobbyCommandType)command, subId))
        : tab != null ? () => JumpTo(tab.Value)
        : Web.ParseAddress(page) != null ? () => Web.OpenPage(page) : null;
}

public sealed class ProxyDataEventCenter : ProxyData
{
    /// <summary>
    /// The number of slots in SkillItemSet. Skills beyond the fifth aren't shown, because the
    /// filling loop runs over the slots.
    /// </summary>
    public const int MAX_SKILL_COUNT = 5;

    public readonly ItemDataListField EventList = new(), BannerList = new(), QuestList = new();
    public readonly BoolField ActiveNewEvent = new(), ActiveNoEvent = new(), ActiveHeading = new(), ActiveViewerTimeBg = new(), ActiveViewerText = new(),
        ActiveViewerTextShortcut = new(), ActiveViewerBigBanner = new(), ActiveViewerBigLink = new(), ActiveViewerSmallBanner = new(),
        ActiveViewerFreePass = new(), ActiveViewerQuest = new();
    /// <summary>
    /// These matter only while ActiveViewerFreePass is true. ShowViewer clears that flag alone and
    /// leaves these at their last values.
    /// </summary>
    public readonly BoolField ActiveSuperSkillAll = new(), ActiveGameItemAll = new(), ActiveBoosterVirir = new(), ActiveBoosterExp = new(),
        ActiveBoosterBubblePoint = new();
    public readonly StringField ViewerTitle = new(), ViewerContent = new(), ViewerTimeLabel = new(), LabelBoosterBubblePoint = new();
    public readonly ButtonField BtnClose = new(), ViewerTextShortcut = new(), ViewerBigButton = new();
    public readonly SpriteField ViewerSign = new(), ViewerBigImage = new();
    public ScrollRect ViewerText = null!, Description = null!;
    [FieldCapacity(MAX_SKILL_COUNT)] public readonly SkillItem[] SkillItemSet = Populate<SkillItem>(MAX_SKILL_COUNT);

    public sealed class SkillItem
    {
        public readonly BoolField ActiveSelf = new(), ActiveRotation = new(), ActiveFreePass = new();
        public readonly SpriteField SkillSprite = new();
        public readonly StringField SkillName = new();
    }
}

public sealed class EventBannerScrollItemData(Sprite? picture, string caption, Action? onClick) : JOVScrollItemData
{
    public Sprite? Picture => picture;

    public string Caption => caption;

    /// <summary>
    /// Null for a banner without a link.
    /// </summary>
    public Action? OnClick => onClick;
}

public sealed class EventBannerScrollItem : JOVScrollItem<EventBannerScrollItemData>
{
    public JOVImage Image = null!;
    public JOVText Caption = null!;
    public JOVButton Button = null!;

    /// <summary>
    /// Data is read at the time of the click, so the one handler added here follows whichever
    /// banner the item holds then.
    /// </summary>
    public override void Init() => Button.Clicked += () => Data.OnClick.SafeInvoke();

    protected override void Show(EventBannerScrollItemData data) => (Image.Sprite, Caption.Text) = (data.Picture, data.Caption);
}

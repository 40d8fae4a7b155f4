/*
 * Keeps the client's picture of the reward boxes in step with the server and lets the player open
 * them. In the lobby, EachSecond requests the slots when they look out of date, and Refresh and
 * ShowGains pass the results to the lobby's button. On the page, UpdateBoxesFromServer turns the
 * slots into scroll items, and OpenBox sends the request and hands the rewards to a popup, which
 * can call OpenBox again. The items read their slot from DataManager.BoxCenter at every access, so
 * countdowns move without a new list.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Events;

namespace Kiv.Client.Events;

/// <summary>
/// The screen of the reward boxes, with a slot for each kind of box. This class also updates the lobby's button for the boxes.
/// </summary>
[LobbyScreen(ELobbyScreen.kBoxCenter)]
public sealed class StageImplBoxManagmentRoom() : LobbyPage<ProxyDataBoxManagement>(UISlotType.kBoxManagement_Main), ILocalPush, ILobbyPart
{
    /// <summary>
    /// The timestamp in whole seconds of the last request to open a box. OpenBox drops another call
    /// with the same timestamp.
    /// </summary>
    private long _lastOpenTime;
    private int _levelAtUpdate;
    /// <summary>
    /// True while a request is on its way, and also after a refusal, which blocks EachSecond until
    /// EnterStage resets it.
    /// </summary>
    private bool _isAsking;

    private static Dictionary<int, BoxCenterSlot> Slots => DataManager.BoxCenter.CustomData.Slots;

    public IEnumerable<int> LocalPushIds => BoxCenterTable.Get()!.Rows.Select(static row => row.LocalPushID);

    /// <summary>
    /// Covers slots whose next box comes by time. The notification is due when the rest of the wait
    /// is over: with a satisfaction of 3600 and a factor of 600, 3000 seconds from the server's
    /// present time.
    /// </summary>
    public IEnumerable<PlatformManager.LocalPushData> GetLocalPushList() =>
        from slot in DataManager.BoxCenter.CustomData.Slots.Value.Values
        let row = BoxCenterTable.GetTableRow(slot.ID)
        where DevicePreferences.Instance.EnableLocalBoxPush && row?.LocalPushID > 0
            && slot.GetCondition is { Type: EBoxConditionType.kTime, VanillaFactor: > 0 }
        select new PlatformManager.LocalPushData(row.LocalPushID,
            ServerTime.UtcNow.AddSeconds(slot.GetCondition.GetSatisfaction() - slot.GetCondition.GetFactor()),
            I18N.Get(row.LocalPushTitle), I18N.Get(row.LocalPushMessage));

    public override void EnterStage()
    {
        _isAsking = false;
        Lobby.During(DataManager.User.ServerData.Exp, static _ => DataManager.BoxCenter.UpdateBoxCenterSlots());
        Lobby.RefreshOn(DataManager.BoxCenter.CustomData.Slots);
        Lobby.During(DataManager.BoxCenter.CustomData.LastUpdatedSlot, _ => Lobby.RegisterAllLocalPush());
        Lobby.RefreshOn(DataManager.BoxCenter.CustomData.LastUpdatedSlot);
        Lobby.RefreshOn(DataManager.BoxCenter.ServerData.NotifyHasRewardBox);
        Lobby.During(DataManager.BoxCenter.ServerData.NotifyHasRewardBox, static hasReward =>
        {
            if (hasReward)
                SoundClipController.Instance.PlayFXClip("messenger_notify");
        });
    }

    public void Refresh()
    {
        var lobby = Lobby.LobbyUI!;
        lobby.ActivationBoxManagementRoomButton.Value = EUnlockIdForContents.kBoxCenter.IsUnlock();
        lobby.BoxManagmentRoomNotifyActive.Value = DataManager.BoxCenter.IsBoxAvailable;
        lobby.BoxManagmentRoomOpenButton.Value = () => Lobby.Screens.Open(ELobbyScreen.kBoxCenter);
    }

    /// <summary>
    /// The server counts progress towards boxes only after the client has requested the boxes once, so this is done soon after the login.
    /// </summary>
    public void EachSecond()
    {
        // The level is read before the request and stored with the reply. If the player rises from
        // 7 to 8 meanwhile, 7 is stored, and the next check after a successful reply asks again.
        var level = DataManager.User.ServerData.Level.Value;
        // The slots are old if none have arrived, if the level has changed, or if a timed wait has
        // run out, since a box is then due that the stored slot doesn't count yet.
        var isOld = Slots.Count == 0 || level != _levelAtUpdate
            || Slots.Values.Any(slot => slot.GetCondition is { Type: EBoxConditionType.kTime, IsSatisfied: true });
        if (!isOld || _isAsking || !Server.IsLoggedIn || !EUnlockIdForContents.kBoxCenter.IsUnlock())
            return;
        _isAsking = true;
        // A refused request is repeated only when the player enters the lobby again.
        Server.SendCSSCShowBoxCenter(new CSShowBoxCenter(), reply => (_isAsking, _levelAtUpdate) = (reply.result != ErrorCode.EC_OK, level));
    }

    public void ShowGains()
    {
        var hasWon = DataManager.Match.CustomData.CanShowWinningBoxEffect;
        // Going through false makes the value pass from false to true even if it was still true
        // from the last win, so observers see a change.
        Lobby.LobbyUI!.ActiveWinningBoxEffect.Value = false;
        Lobby.LobbyUI.ActiveWinningBoxEffect.Value = hasWon;
        hasWon.Value = false;
    }

    protected override void OnOpened(ProxyDataBoxManagement view, StageContext? context)
    {
        ShowTitle(I18N.Get("BOX:WORD_BOX_CENTER"));
        Disposables.Add(DataManager.BoxCenter.ServerData.NotifyHasRewardBox.Listen(UpdateBoxesFromServer));
        UpdateBoxesFromServer();
    }

    /// <summary>
    /// Gives 0 if the slot is missing or its box opens by another type of condition.
    /// </summary>
    private static long WinsOf(BoxCenterTable.BoxCenterData row) =>
        DataManager.BoxCenter.GetBoxSlot(row.Id)?.OpenCondition is { Type: EBoxConditionType.kVictory } wins ? wins.GetFactor() : 0;

    private void UpdateBoxesFromServer()
    {
        // The wins are noted before the request because the slots can be newer when the reply is
        // handled. With 2 wins noted and 3 afterwards, HasNewWin is true and the row plays its
        // effect.
        var wins = BoxCenterTable.Get()!.Rows.ToDictionary(row => row, WinsOf);
        Server.SendCSSCShowBoxCenter(new CSShowBoxCenter(), reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                Tell.Line(reply.result, 0.5f);
                return;
            }

            View?.BoxScrollViewItemData.Value =
            [
                .. wins.Keys.Select(row => new BoxScrollItemData(row, () => OpenBox(row, null)) { HasNewWin = WinsOf(row) > wins[row] })
                    .Where(static box => box.IsEverReady),
            ];
        });
    }

    /// <param name="popup">The popup that is still showing the previous box, if any.</param>
    private void OpenBox(BoxCenterTable.BoxCenterData row, StageImplBoxOpenPopup? popup)
    {
        if (ServerTime.UtcNow.ToTimestamp() == _lastOpenTime)
            return;
        _lastOpenTime = ServerTime.UtcNow.ToTimestamp();
        // The hold is taken before the request, so it begins before the previous popup closes and
        // releases its own. A refusal ends it at once; on success with the page still open, the
        // new popup takes it over and disposes of it in Unload.
        var hold = PopupImplBubblePassRankUp.Hold();
        Disposables.Add(hold);
        Server.SendCSSCOpenBox(new CSOpenBox { box_slot_id = (uint)row.Id }, reply =>
        {
            DataManager.Inventory.UpdateItems(reply.rewards);
            popup?.CloseIfOpen();
            if (reply.result != ErrorCode.EC_OK)
            {
                hold.Dispose();
                Tell.Line(reply.result);
            }
            else if (View != null)
                Own(new StageImplBoxOpenPopup(row, reply.rewards, isQuick: popup != null, shown => OpenBox(row, shown), hold)).Show();
            else
                new PopupImplCommonReward(reply.rewards).Show();
            Lobby.RegisterAllLocalPush();
        });
    }
}

public sealed class ProxyDataBoxManagement : ProxyData
{
    public readonly ItemDataListField BoxScrollViewItemData = new();
}

public sealed class BoxScrollItemData(BoxCenterTable.BoxCenterData row, Action open) : JOVScrollItemData
{
    public BoxCenterTable.BoxCenterData Row => row;

    public override object? Subject => row.Id;

    public Action OpenBoxPopupWindow => open;

    /// <summary>True if a win has just counted towards opening the box and the row hasn't shown this yet.</summary>
    public bool HasNewWin { get; set; }

    /// <summary>
    /// Looked up at each access, so the item follows later updates of the slot. A row without a
    /// slot gets an empty one instead of null.
    /// </summary>
    public BoxCenterSlot Slot => DataManager.BoxCenter.GetBoxSlot(row.Id) ?? new();

    /// <summary>The number of boxes, including one that the player has earned since the server's last report.</summary>
    public int PredictedBoxCount => Math.Min(row.MaxCount, Slot.BoxCount + (Slot.GetCondition is { IsValid: true, IsSatisfied: true } ? 1 : 0));

    /// <summary>False for the box of the next level if the player has reached the highest one.</summary>
    public bool IsEverReady => Slot.BoxCount > 0 || Slot.GetCondition is not { Type: EBoxConditionType.kExp } nextLevel || nextLevel.GetSatisfaction() > 0;
}

/// <summary>
/// A slot in brief: a box that can be opened, the progress towards one, or the time until the next one. Updates by itself.
/// </summary>
public sealed class BoxMinifiedScrollItem : JOVScrollItem<BoxScrollItemData>, IUpdate
{
    public JOVButtonEx Button = null!;
    public JOVImage BoxSprite = null!, BackgroundSprite = null!;
    public JOVText RedBadgeNotifierLabel = null!, ProgressGraphLabel = null!, CooltimeLabel = null!;
    public JOVSlider ProgressGraphSlider = null!;
    public JOVImage BoxAvailableGaugeFillerSprite = null!;
    public SceneObject AvailableLayout = null!, WinEffect = null!, WinPointObject = null!;

    public override void Init()
    {
        // A click does something only while AvailableLayout is shown, so Update decides through it
        // whether a box can be opened.
        Button.Clicked += () => (AvailableLayout.ActiveSelf ? Data.OpenBoxPopupWindow : null).SafeInvoke();
        Button.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
        Button.OnPointerHoldHandler = () =>
            SharedTooltip.OpenContentsTooltip(BoxSprite.Sprite, I18N.Get(Data.Row.Name), I18N.Format(Data.Row.Description, Data.Row.GetValue / 60));
    }

    public void Update()
    {
        if (Data is not { Slot: var slot, PredictedBoxCount: var count })
            return;
        // With a box in stock, the condition for opening it counts; without one, the condition for
        // getting the next. A slot with 1 box that needs 3 victories and has 1 shows 1/3.
        var condition = count > 0 ? slot.OpenCondition : slot.GetCondition;
        var isAvailable = AvailableLayout.ActiveSelf = count > 0 && condition.IsSatisfied;
        RedBadgeNotifierLabel.Text = count > 1 ? $"{count}" : "";
        ProgressGraphSlider.Object.ActiveSelf = !isAvailable && condition.IsRatioAvailable;
        ProgressGraphSlider.Value = condition.Ratio;
        ProgressGraphLabel.Text = condition.Type == EBoxConditionType.kExp
            ? I18N.Get("COMMON:WORD_UNTIL_NEXT_LEVEL")
            : $"{condition.GetFactor()}/{condition.GetSatisfaction()}";
        CooltimeLabel.Text = count == 0 && condition.Type == EBoxConditionType.kTime ? Stringify(condition) : "";
    }

    protected override void Show(BoxScrollItemData data)
    {
        BoxSprite.Sprite = JOVResources.Load<Sprite>(data.Row.BoxImage);
        BackgroundSprite.Color = data.Row.GetBackgroundColor();
        BoxAvailableGaugeFillerSprite.Sprite = JOVResources.Load<Sprite>(data.Row.FullGaugeImage);
        Update();
        // An item can get other data while its effect still runs; the old routine would then hide
        // the new effect too early.
        StopRoutines();
        if (WinEffect.ActiveSelf = data.HasNewWin)
            StartRoutine(ShowWinningEffect());
        // Cleared once used, so showing the same data again doesn't repeat the effect.
        data.HasNewWin = false;
    }

    private IEnumerator ShowWinningEffect()
    {
        WinPointObject.ActiveSelf = false;
        yield return Wait.Seconds(0.8f);
        WinPointObject.ActiveSelf = true;
        yield return Wait.Seconds(0.5f);
        WinEffect.ActiveSelf = false;
    }

    /// <summary>
    /// Shows seconds in the last minute, and only minutes before. Minutes are rounded up, but never above the time that the server sent.
    /// </summary>
    private static string Stringify(StUnboxCondition wait)
    {
        var left = wait.GetSatisfaction() - wait.GetFactor();
        // Integer division drops the started minute and 60 adds it back: 3725 seconds left become
        // 3780, shown as 1 hour and 3 minutes. The cap matters at the start of a wait: 3600 of
        // 3600 would become 3660 but stays 3600, so 1 hour and 0 minutes.
        var shown = left <= 60 ? left : Math.Min(left / 60 * 60 + 60, wait.GetSatisfaction());
        var hours = shown < 3600 ? "" : I18N.Format("COMMON:WORD_HOUR", shown / 3600);
        var minutes = shown < 60 ? "" : I18N.Format("COMMON:WORD_MINUTE", shown / 60 % 60);
        var seconds = left > 60 ? "" : I18N.Format("COMMON:WORD_SECOND", shown % 60);
        return $"{hours} {minutes} {seconds}".Trim();
    }
}

/*
 * Runs the screen of the pass: the frame with the rank, the points and the remaining time, and
 * below it one tab panel at a time. OnOpened chooses the tab from the lobby's command and lets
 * UpdateUI follow the pass record and the daily quests. A claim from the quest tab comes back
 * through ClaimQuest, which raises _claims, so that UpdateUI leaves the rank and the bar to the
 * routine ChangeBubblePointSlider. That routine moves them from _prevRank and _prevPoint to the
 * current record and lowers _claims at its end.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;
using static Kiv.Client.Events.ProxyData_BubblePass_FrameWnd;

namespace Kiv.Client.Events;

/// <summary>The season pass. The rank and the points are shown above a tab with the ranks, the quests or the reward box.</summary>
[LobbyScreen(ELobbyScreen.kBubblePass)]
public sealed class StageImplBubblePass() : LobbyPage<ProxyData_BubblePass_FrameWnd>(UISlotType.kBubblePass_MainUI)
{
    /// <summary>
    /// The speed of the bar: from 10 to 70 points it takes two seconds.
    /// </summary>
    private const float PointsPerSecond = 30;

    private TabPanel? _panel;
    /// <summary>
    /// The points and the rank on display. During a claim they lag behind the record, and the
    /// difference is what the routine animates.
    /// </summary>
    private float _prevPoint;
    private int _prevRank;

    /// <summary>
    /// The number of claims whose rewards or bar animation are still being shown. The rank and the bar aren't updated meanwhile.
    /// </summary>
    private int _claims;

    /// <summary>The time until the season ends, as text. Empty outside a season.</summary>
    public static string LeftTimeText => (DataManager.BubblePass.SeasonEnd - ServerTime.UtcNow) switch
    {
        _ when !DataManager.BubblePass.IsInSeason => "",
        { Days: >= 1 } left => $"{I18N.Format("COMMON:WORD_DAY", left.Days)} {I18N.Format("COMMON:WORD_HOUR", left.Hours)}",
        { Hours: >= 1 } left => $"{I18N.Format("COMMON:WORD_HOUR", left.Hours)} {I18N.Format("COMMON:WORD_MINUTE", left.Minutes)}",
        var left => I18N.Format("COMMON:WORD_MINUTE", Math.Max(1, left.Minutes)),
    };

    internal static PbBubblePass Record => DataManager.BubblePass.ServerData.BubblePassInfo;

    private static bool IsAtTop => DataManager.BubblePass.ServerData.IsMaxRank();

    /// <summary>
    /// At least 1, because Point and ShowPoint divide by it.
    /// </summary>
    private static int PerRank => Math.Max(1, ConfigBubblePassTable.Get()!.GetPointsPerRank());

    /// <summary>
    /// The points within the current rank: with 100 per rank, exp 250 gives 50. At the top rank the
    /// bar counts as full, whatever exp is.
    /// </summary>
    private static int Point => IsAtTop ? PerRank : (int)(Record.exp % PerRank);

    public override void UpdateImpl()
    {
        if (View == null)
            return;
        _panel?.Update();
        // Sets the text and tests it in one step. Outside a season the text is empty, which hides
        // both the label and the purchase button. At the top rank only the button is hidden.
        View.ActiveLabelLeftTime.Value = (View.LabelLeftTime.Value = LeftTimeText) != "";
        View.ActiveButtonPurchaseBubblePoint.Value = View.ActiveLabelLeftTime && !IsAtTop;
    }

    /// <summary>Shows the reward first. Then the bar fills up, and a new rank is announced when it is full.</summary>
    internal void ClaimQuest(int quest)
    {
        // Raised before the claim is sent, so that a change of the record can't move the bar ahead
        // of the animation.
        _claims++;
        QuestScreens.Claim(quest, hold =>
        {
            // Without the screen there is nothing to animate, but the hold must still end, or the
            // news of the rank would stay blocked. _claims may stay raised, since OnOpened resets
            // it.
            if (View == null)
            {
                hold.Dispose();
                return;
            }
            // The screen owns the hold as well, in case it closes before the routine reaches its
            // own Dispose.
            Disposables.Add(hold);
            StartRoutine(ChangeBubblePointSlider(View, hold));
        });
    }

    protected override void OnOpened(ProxyData_BubblePass_FrameWnd view, StageContext? context)
    {
        ShowTitle(I18N.Get("BPASS:WORD_BPASS"), StageImplEncyclopedia.EPage.kBubblePass);
        (var request, _claims) = (context as LobbyRequest, 0);
        FittingStand.Forget();
        var tab = (int)(request?.Command switch
        {
            ELobbyCommandType.kOpenBubblePassQuest => ETabIndex.kQuest,
            ELobbyCommandType.kOpenBubblePassBox => ETabIndex.kRewardBox,
            _ => ETabIndex.kBubblePass,
        });
        view.BubblePassTabs.Bind(tab, chosen =>
        {
            SwitchToTab(chosen);
            TabPanel.LeadOnToClaim();
        });
        view.ButtonPurchaseBubblePoint.Value = ShowPurchaseBubblePointPopup;
        SwitchToTab(tab);
        Follow(DataManager.BubblePass.ServerData.BubblePassInfo, UpdateUI);
        Follow(DataManager.Quest.CustomData.DailyQuestContext, UpdateUI);
        // The host may have changed the prices since the login.
        Server.SendCSSCShowBubblePass(new CSShowBubblePass(), _ =>
        {
            // With the reply, the list has scrolled to the player's own rank.
            if (View == view && request?.Args is BubblePassCommandArgs focus)
                (_panel as PanelImplBubblePassMain)?.FocusReward(focus.SubIndex);
        });
        StartRoutine(StageImplShop.UpdateTable(ConfigBubblePassTable.Get()));
    }

    protected override void OnClosing(ProxyData_BubblePass_FrameWnd view)
    {
        // Unloads the panel with the screen. The null then lets the late reply in OnOpened skip
        // FocusReward.
        _panel?.Unload();
        _panel = null;
    }

    /// <summary>
    /// The text drops the fraction that the animation produces: 45.7 of 100 reads "45/100", while
    /// the slider stands at 0.457.
    /// </summary>
    private static void ShowPoint(ProxyData_BubblePass_FrameWnd view, float point)
    {
        view.LabelBubblePointPer.Value = $"{(int)point}/{PerRank}";
        view.SliderBubblePoint.Value = point / PerRank;
    }

    private void SwitchToTab(int tab)
    {
        _panel?.Unload();
        _panel = (ETabIndex)tab switch
        {
            ETabIndex.kQuest => new PanelImplBubblePassQuest(ClaimQuest),
            ETabIndex.kRewardBox => new PanelImplBubblePassRewardBox(),
            _ => new PanelImplBubblePassMain(),
        };
        _panel.Open<ProxyData>();
    }

    private void UpdateUI()
    {
        var view = View!;
        view.LabelBubbleSeason.Value = I18N.Format("BPASS:WORD_BPASS_TITLE", Record.season);
        view.ShowTabNewTag[(int)ETabIndex.kQuest].Value = DataManager.Quest.IsShowDailyQuestNewTag();
        view.ShowTabNewTag[(int)ETabIndex.kRewardBox].Value = DataManager.BubblePass.CanOpenRewardBox;
        // The tags above are renewed even during a claim. Only the rank and the bar wait.
        if (_claims > 0)
            return;
        (_prevRank, _prevPoint, view.LabelBubbleRank.Value) = (Record.grade, Point, $"{Record.grade}");
        ShowPoint(view, _prevPoint);
    }

    /// <summary>
    /// With 100 points per rank, a bar at 80 and 50 new points that raise the rank, the bar runs to
    /// 100, the label changes, and the bar starts again at 0 and runs to 30. Several ranks at once
    /// fill it only once, because _prevRank jumps straight to the current grade.
    /// </summary>
    private IEnumerator ChangeBubblePointSlider(ProxyData_BubblePass_FrameWnd view, IDisposable rankUp)
    {
        if (_prevRank < Record.grade)
        {
            _prevRank = Record.grade;
            yield return RunBar(view, PerRank);
            view.ActiveRankUpEffect.Value = true;
            yield return Wait.Seconds(0.2f);
            view.LabelBubbleRank.Value = $"{Record.grade}";
            yield return Wait.Seconds(0.5f);
            rankUp.Dispose();
            ShowPoint(view, _prevPoint = 0);
        }
        // At the top rank, too, the bar ends at the points beyond the rank. It is full when the screen opens again.
        yield return RunBar(view, (int)(Record.exp % PerRank));
        view.ActiveRankUpEffect.Value = false;
        // Ends the hold when there was no new rank. After a new rank it has already ended above.
        rankUp.Dispose();
        _claims = Math.Max(0, _claims - 1);
    }

    /// <summary>
    /// Stops exactly at the goal. If the bar is already there or beyond, it ends without waiting a
    /// frame, so the bar never runs backwards.
    /// </summary>
    private IEnumerator RunBar(ProxyData_BubblePass_FrameWnd view, int goal)
    {
        while (_prevPoint < goal)
        {
            ShowPoint(view, _prevPoint = Math.Min(goal, _prevPoint + PointsPerSecond * Host.Clock.UnscaledDelta));
            yield return null;
        }
    }

    private void ShowPurchaseBubblePointPopup()
    {
        var (money, price) = ConfigBubblePassTable.Get()!.GetPointPrice(1);
        Disposables.Add(ItemOffer.Show(new PopupImplPurchaseBubblePoint(), (int)EBubblePassIds.kBubblePoint, money, (int)price, new CSBuyBubblePoint(),
            static count => Server.SendCSSCBuyBubblePoint(new CSBuyBubblePoint { count = count }, static _ => Tell.Line("SHOP:MSG_PURCHASE_SUCCESS"))));
    }
}

public sealed class ProxyData_BubblePass_FrameWnd : ProxyData
{
    public readonly ToggleGroupField BubblePassTabs = new();
    [FieldIndexer(typeof(ETabIndex))] public readonly BoolField[] ShowTabNewTag = Populate<BoolField, ETabIndex>();
    public readonly StringField LabelBubbleSeason = new(), LabelBubbleRank = new(), LabelBubblePointPer = new(), LabelLeftTime = new();
    public readonly SliderField SliderBubblePoint = new();
    public readonly BoolField ActiveRankUpEffect = new(), ActiveButtonPurchaseBubblePoint = new(), ActiveLabelLeftTime = new();
    public readonly ButtonField ButtonPurchaseBubblePoint = new();

    /// <summary>
    /// The order must match the tabs, since the values are cast to and from the tab's index and
    /// also index ShowTabNewTag.
    /// </summary>
    public enum ETabIndex { kBubblePass, kQuest, kRewardBox }
}

/*
 * Runs the growth guide, which shows one tab panel at a time and brings the player back to the
 * state that was left. OnOpened wires the buttons and red dots, chooses the first tab from a
 * command, saved Params or waiting rewards, and lets SelectTab build the panel. ClosePanel is the
 * counterpart: it copies scroll position and level out of the panel before unloading it. OnClosing
 * then stores both in the scene's parameters.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Menus;
using static Kiv.Client.Events.ProxyDataGrowthGuide;

namespace Kiv.Client.Events;

/// <summary>The growth guide: the path of levels, the day's quests, and the ways to earn coins.</summary>
[LobbyScreen(ELobbyScreen.kGrowthGuide)]
public sealed class StageImplGrowthGuide() : LobbyPage<ProxyDataGrowthGuide>(UISlotType.kGrowthGuide_FrameWnd)
{
    /// <summary>How far each tab was scrolled when the player left it.</summary>
    private readonly Dictionary<UISlotType, float> _scrolled = [];

    private TabPanel? _panel;
    /// <summary>
    /// A copy of the level chosen in the main quest panel, refreshed when that panel closes. It
    /// outlives the panel, so the next one can start from it.
    /// </summary>
    private int _selectedLevel;

    private static QuestData.CustomDataDef Quests => DataManager.Quest.CustomData;

    public override void UpdateImpl()
    {
        View?.ButtonTraining.Enable = !Lobby.Matching.IsUnderWay && !DataManager.Invitations.CustomData.HasParty;
        _panel?.Update();
    }

    public void OpenSelectedTab(int tabId) => Open(new Params((EGrowthGuideTab)tabId));

    /// <summary>Scrolls to a quest of the current tab.</summary>
    public void SelectItem(int itemId)
    {
        (_panel as PanelImplMainQuests)?.SelectLevelFromQuestId(itemId);
        (_panel as PanelImplDailyQuests)?.SetFocus(itemId);
    }

    protected override void OnOpened(ProxyDataGrowthGuide view, StageContext? context)
    {
        ShowTitle(I18N.Get("GROWTH:WORD_GROWTH_GUIDE"));
        view.ButtonEncyclopedia.Value = static () =>
        {
            StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kHowToPlay);
            OfferwallWrapper.RequestContent("enter_guide");
        };
        // While the player searches for a match or is in a party, the button is disabled. A click on it then shows the reason.
        view.ButtonTraining.Value = view.ButtonTraining.Refused = () => Lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenTrainingRoom);
        var isLocked = view.ActiveLockTraining.Value = !EUnlockIdForContents.kTraining.IsUnlock();
        view.LabelLockTrainingReason.Value = isLocked ? ModeAccess.LimitText(EUnlockIdForContents.kTraining.RequiredLevel()) : "";
        view.ActiveRedDotTraining.Value = !isLocked && Lobby.Screens.CountNews(ELobbyScreen.kTrainingMenu) > 0;
        Follow(Quests.MainQuestContext, () => view.ActiveRedDotMainQuest.Value = Quests.AvailableMainQuestRewardCount > 0);
        Follow(Quests.DailyQuestContext, () => view.ActiveRedDotDailyQuest.Value = Quests.AvailableDailyQuestRewardCount > 0);

        var quest = (context as LobbyRequest)?.Args as GrowthGuideCommandArgs;
        // A command's quest that isn't among the daily ones counts as a main quest. Without a
        // command, the levels come first only if a main quest reward is waiting. This reads the
        // red dot, so the Follow calls above have to come earlier.
        var startsWithLevels = quest == null ? view.ActiveRedDotMainQuest : !Quests.DailyQuestContext.Value.DailyQuestsByQuestID.ContainsKey(quest.QuestId);
        var start = context as Params ?? new Params(startsWithLevels ? EGrowthGuideTab.kMainQuest : EGrowthGuideTab.kDailyQuest);
        // Set before SelectTab, which passes it to the constructor of the main quest panel.
        _selectedLevel = start.SelectedItemID;
        _scrolled.Clear();
        view.Tabs.Bind((int)start.SelectedTab, tab =>
        {
            SelectTab(tab);
            TabPanel.LeadOnToClaim();
        });
        SelectTab((int)start.SelectedTab);
        // Only the first tab gets the saved position. NaN, the default, is ignored and leaves the
        // list where it is.
        _panel!.SetScrollPosition(start.ScrollPosition);
        if (quest != null)
            SelectItem(quest.QuestId);
    }

    protected override void OnClosing(ProxyDataGrowthGuide view)
    {
        // Read first, because ClosePanel sets _panel to null. ClosePanel in turn must run before
        // Params is built, since it refreshes _selectedLevel.
        var scrolled = _panel!.LastScrollPosition;
        ClosePanel();
        if (UISceneManager.GetLastScene() == this)
            UISceneManager.ReplaceCurrentSceneParams(new Params((EGrowthGuideTab)view.Tabs.GetSelectedIndex(), _selectedLevel, scrolled));
    }

    private void SelectTab(int tab)
    {
        ClosePanel();
        _panel = (EGrowthGuideTab)tab switch
        {
            EGrowthGuideTab.kMainQuest => new PanelImplMainQuests(_selectedLevel),
            EGrowthGuideTab.kDailyQuest => new PanelImplDailyQuests(),
            _ => new PanelImplVirirGuide(),
        };
        _panel.Open<ProxyData>();
        // A tab that wasn't visited since the screen opened has no entry and gets NaN, so it
        // doesn't scroll.
        _panel.SetScrollPosition(_scrolled.GetValueOrDefault(_panel.SlotType, float.NaN));
    }

    private void ClosePanel()
    {
        if (_panel == null)
            return;
        _scrolled[_panel.SlotType] = _panel.LastScrollPosition;
        // Other panels have no level, so the last one stays. If level 12 is selected and the
        // player goes to the daily quests and back, the new main quest panel gets 12 again.
        _selectedLevel = (_panel as PanelImplMainQuests)?.SelectedLevel ?? _selectedLevel;
        _panel.Unload();
        _panel = null;
    }

    /// <summary>What the screen needs to open again in the same state when the player comes back.</summary>
    public sealed class Params(EGrowthGuideTab tab, int level = -1, float scrollPosition = float.NaN) : StageContext
    {
        public EGrowthGuideTab SelectedTab => tab;

        /// <summary>
        /// Holds a level, not the ID of an item or quest; -1 if none was given.
        /// </summary>
        public int SelectedItemID => level;

        public float ScrollPosition => scrollPosition;
    }
}

public sealed class ProxyDataGrowthGuide : ProxyData
{
    public readonly ToggleGroupField Tabs = new();
    public readonly ButtonField ButtonEncyclopedia = new(), ButtonTraining = new();
    public readonly BoolField ActiveRedDotMainQuest = new(), ActiveRedDotDailyQuest = new();
    public readonly BoolField ActiveRedDotTraining = new(), ActiveLockTraining = new();
    public readonly StringField LabelLockTrainingReason = new();

    /// <summary>
    /// The values are cast to and from the index of the selected toggle, so their order has to
    /// match that of the tabs.
    /// </summary>
    public enum EGrowthGuideTab { kMainQuest, kDailyQuest, kVirirGuide }
}

using System.Collections;
using Kiv.Client.Chat;
using Kiv.Client.Events;
using Kiv.Client.Launch;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Guides;

namespace Kiv.Client.Lobby;

/// <summary>The speech bubble that shows open quests, and now and then a tip. A click on it opens what it speaks of.</summary>
internal static class GuideBubble
{
    public static IEnumerator Run(ProxyData_Lobby view)
    {
        yield return Pause("LobbyTipInitialDelayInMs", 0);
        while (true)
        {
            // Wait before each message is chosen. The player may join a party in the meantime.
            yield return Wait.Until(() => !IsCovered(view));
            foreach (var message in Messages())
            {
                view.GrowthGuideTipSign.Value = JOVResources.Load<Sprite>(message.Sign);
                view.GrowthGuideTipText.Value = message.Text;
                view.GrowthGuideTipButton.Value = message.Open ?? view.GrowthGuideButton.Value;
                view.ActiveGrowthGuideSpeechBubble.Value = true;
                var end = Host.Current.Clock.Time + Setting("LobbyTipVisibleTimeInMs", 3000) / 1000f;
                yield return Wait.Until(() => Host.Current.Clock.Time >= end || IsCovered(view));
                view.ActiveGrowthGuideSpeechBubble.Value = false;
                yield return Pause("LobbyTipInvisibleTimeInMs", 1000);
                yield return Wait.Until(() => !IsCovered(view));
            }
            yield return null;
        }
    }

    private static IEnumerable<(string Sign, string Text, Action? Open)> Messages()
    {
        var tipEvery = Setting("LobbyTipInsertMultiplier", 4);
        foreach (var (index, quest) in OpenQuests().Take(Setting("LobbyQuestPreviewCount", 5)).ToList().Index())
        {
            // The player may have claimed the reward since the round began.
            if (!OpenQuests().Contains(quest))
                continue;
            if (tipEvery > 0 && index % tipEvery == 0 && Tip() is { Text.Length: > 0 } tip)
                yield return ("UI/Mark/info", tip.Text,
                    ContentsUnlockTable.GetDefault().GetContentsUnlock(tip.Feature) is { } feature ? QuestScreens.Shortcut(feature) : null);
            if (QuestModelHelper.GetQuestProgressLabel(quest) is { } progress)
                yield return ("UI/Mark/quest", progress, null);
        }
    }

    /// <summary>In a party, a click on the tip about lessons would have no answer.</summary>
    private static (string Text, int Feature) Tip() => GrowthGuideTipsTable.Get().GetTip(static tip => tip.UnlockContentID == 0
        || ((EUnlockIdForContents)tip.UnlockContentID).IsUnlock() && !(IsBusy && tip.UnlockContentID == (int)EUnlockIdForContents.kTraining));

    /// <summary>Whether the player is in a party or searches for a match, and so can't practise.</summary>
    private static bool IsBusy => GameStageLobby.Instance is { Party.IsEngaged: true } or { Matching.IsUnderWay: true };

    private static IEnumerable<PbQuestEntry> OpenQuests()
    {
        var quests = DataManager.Quest.CustomData;
        return quests.DailyQuestContext.Value.DailyQuests.Where(static quest => IsOpen(quest) && (!quest.is_premium_quest || DataManager.BubblePass.HasPremium))
            // Of the levels, only the next one is a goal.
            .Concat(quests.MainQuestContext.Value.MainQuests.Reverse().Where(IsOpen).Take(1));

        static bool IsOpen(PbQuestEntry quest) => quest is { completed: false, rewarded: false } &&
            !(IsBusy && QuestsTable.GetTableRow(quest.quest_id)?.Type == (int)EQuestType.kTraining);
    }

    /// <summary>
    /// True while a window, a guide, a tooltip or other news is shown, or while the player writes in the raised chat log.
    /// </summary>
    private static bool IsCovered(ProxyData_Lobby view) => UISceneManager.HasOpenPopup || TutorialManager.Instance.IsRunning ||
        view.ActiveFollowPopup ||
        KivUIs.Instance.FindProxyBySlotType<ProxyData_MiniChatLog>(UISlotType.kChatting_MiniChatLog) is { IsWriting.Value: true } ||
        KivUIs.Instance.FindProxyBySlotType<ProxyData_NoticeRollingUI>(UISlotType.kNotice_RollingUI) is { ViewActivation.Value: true } ||
        KivUIs.Instance.GetSlotStatus(UISlotType.kTooltip) == UISlotStatus.kLoadedAndActive ||
        KivUIs.Instance.GetSlotStatus(UISlotType.kChatting_MegaphoneNotification) == UISlotStatus.kLoadedAndActive ||
        KivUIs.Instance.GetSlotStatus(UISlotType.kGrowthGuide_Panel_Notification) == UISlotStatus.kLoadedAndActive;

    private static Wait Pause(string key, int fallback) => Wait.Seconds(Setting(key, fallback) / 1000f);

    private static int Setting(string key, int fallback) => ConfigGlobalTable.GetInt($"GrowthGuide:{key}", fallback);
}

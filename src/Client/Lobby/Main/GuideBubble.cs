using System.Collections;
using Kiv.Client.Chat;
using Kiv.Client.Events;
using Kiv.Client.Growth;
using Kiv.Client.Launch;
using Kiv.Client.Tutorials;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Guides;

namespace Kiv.Client.Lobby;

/// <summary>
/// The speech bubble that shows open quests, and now and then a tip. It appears below the quests, or near the button that the tip is about.
/// A click on it opens what it speaks of.
/// </summary>
internal static class GuideBubble
{
    private const int LossesForEasyTip = 3;

    public static IEnumerator Run(ProxyData_Lobby view)
    {
        yield return Pause("LobbyTipInitialDelayInMs", 0);
        while (true)
        {
            // Wait before each message is chosen. The player may join a party in the meantime.
            yield return Wait.Until(() => !IsCovered(view));
            foreach (var message in Messages(view))
            {
                view.GrowthGuideTipSign.Value = JOVResources.Load<Sprite>(message.Sign);
                view.GrowthGuideTipText.Value = message.Text;
                view.GrowthGuideTipButton.Value = message.Open ?? view.GrowthGuideButton.Value;
                var bubble = BubbleAt(message.Place, view);
                bubble.Value = true;
                GameStageLobby.Instance.MarkAsUpdateLobbyUI();
                var end = Host.Current.Clock.Time + Setting("LobbyTipVisibleTimeInMs", 3000) / 1000f;
                yield return Wait.Until(() => Host.Current.Clock.Time >= end || IsCovered(view) || bubble != BubbleAt(message.Place, view));
                bubble.Value = false;
                GameStageLobby.Instance.MarkAsUpdateLobbyUI();
                yield return Pause("LobbyTipInvisibleTimeInMs", 1000);
                yield return Wait.Until(() => !IsCovered(view));
            }
            yield return null;
        }
    }

    private static IEnumerable<(string Sign, string Text, ELobbyScreen? Place, Action? Open)> Messages(ProxyData_Lobby view)
    {
        var tipEvery = Setting("LobbyTipInsertMultiplier", 4);
        // After a match, go on with the next quest. Otherwise a player who soon plays again would always read the first one.
        var quests = OpenQuests().Take(Setting("LobbyQuestPreviewCount", 5)).ToList();
        var next = quests.FindIndex(static quest => quest.quest_id == DataManager.User.CustomData.LastShownQuest) + 1;
        foreach (var (index, quest) in quests.Skip(next).Concat(quests.Take(next)).Index())
        {
            // The player may have claimed the reward since the round began.
            if (!OpenQuests().Contains(quest))
                continue;
            // Each round begins with the way to easier rivals if the player keeps losing, or else with the level gifts, which are the best of the
            // first hours. These wait until the player has taken the gift of the day, because its button is called Gifts too.
            if (tipEvery > 0 && index == 0 && DataManager.User.CustomData.LosingStreakCount >= LossesForEasyTip && GameMode.GM_AI_EASY.IsUnlock()
                && view is { ActiveModeButtonGroup.Value: true, TeamMatchButtton.Enable: true })
                yield return ("UI/Mark/computer", I18N.Get("LOBBY:MSG_TRY_EASY"), ELobbyScreen.kPractice, view.TeamMatchButtton.Value);
            else if (tipEvery > 0 && index == 0 && DataManager.Quest.CustomData.AvailableMainQuestRewardCount > 0 && !view.ActiveDayGiftButton)
                yield return ("UI/Icon/gift", I18N.Get("LOBBY:MSG_LEVEL_GIFTS"), null, null);
            // Beside the panel with Practice, the sign of that button shows which one is meant.
            else if (tipEvery > 0 && index % tipEvery == 0 && Tip() is { Text.Length: > 0 } tip)
                yield return (tip.Feature == (int)EUnlockIdForContents.kTraining ? "UI/Mark/training" : "UI/Mark/info", tip.Text,
                    PlaceOf((EUnlockIdForContents)tip.Feature),
                    tip.Feature == (int)EUnlockIdForContents.kDailyShop ? view.DailyShopOpen.Value
                        : QuestScreens.Shortcut(DataTableWrapper.Unlocks.GetContentsUnlock(tip.Feature)?.QuickLink ?? ""));
            if (QuestModelHelper.GetQuestProgressLabel(quest) is { } progress)
            {
                DataManager.User.CustomData.LastShownQuest.Value = quest.quest_id;
                yield return ("UI/Mark/quest", progress, null, null);
            }
        }
    }

    /// <summary>
    /// Returns the field that shows the bubble: near the button of this screen, or else below the quests. While the small chat log is shown, it
    /// would cover the bubbles above the dock. In a party it is always shown, and the bubble beside the panel would cover the partner.
    /// </summary>
    private static ProxyData.BoolField BubbleAt(ELobbyScreen? place, ProxyData_Lobby view) => place is { } screen &&
        KivUIs.Instance.FindProxyBySlotType<ProxyData_MiniChatLog>(UISlotType.kChatting_MiniChatLog) is not { PanelActive.Value: true }
            ? view.HasTip[(int)screen] : view.ActiveGrowthGuideSpeechBubble;

    private static (string Text, int Feature) Tip() => GrowthGuideTipsTable.Get().GetTip(static tip =>
        (tip.UnlockContentID == 0 || ((EUnlockIdForContents)tip.UnlockContentID).IsUnlock()) && !IsNeedless(tip.TipText));

    /// <summary>
    /// A player who has already done what a tip is about needs no tip that this is possible, and a player who has no pieces to recycle can't
    /// follow the one about dust.
    /// </summary>
    private static bool IsNeedless(string tip) => tip switch
    {
        "TRAINING:MSG_TRAINING_GROUND_DESC" => IsBusy,
        // Every player begins with one character.
        "TIP:MSG_GROW_01" => IsBusy || DataManager.Inventory.CustomData.CharacterPieceInfoMap.Value.Values.Count(static own => own.CharacterGrade > 0) > 1,
        "TIP:MSG_GROW_02" => DataManager.Inventory.CustomData.CharacterPieceInfoMap.Value.Values.Any(static own => own.CharacterGrade > 1),
        "TIP:MSG_GROW_03" => !DataManager.Inventory.CustomData.CharacterPieceInfoMap.Value.Values.Any(static own => GrowthScreen.OffersGrinding(
            GrowthPlan.OfCharacterPiece(own.ItemId)?.SpareFrom(own.CharacterGrade, own.Count), own.Count, own.CharacterGrade > 0)),
        "TIP:MSG_GROW_04" => DataManager.Inventory.CustomData.SkillPieceInfoMap.Value.Values.Any(static own => own.SkillLevel > 1),
        "TIP:MSG_GROW_06" => DataManager.Inventory.ServerData.CorePages.Value.Exists(static page => page.core_slot.Any(static core => core > 0)),
        "TIP:MSG_GROW_07" => DataManager.Inventory.ServerData.CoreInventory.Value.Exists(static core => core.core_level > 1),
        "TIP:MSG_GROW_08" => DataManager.Pet.CustomData.PetById.Value.Values.Any(static pet => pet.level >= 5),
        "TIP:MSG_GROW_10" => DataManager.BubblePass.ServerData.BubblePassInfo.Value.grade > 1,
        "TIP:MSG_GROW_11" => DataManager.User.ServerData.ClubName.Value != "",
        _ => false,
    };

    /// <summary>The screen whose button leads to the feature. Null if that is the button for the quests.</summary>
    private static ELobbyScreen? PlaceOf(EUnlockIdForContents feature) => feature switch
    {
        EUnlockIdForContents.kTraining => ELobbyScreen.kPractice,
        EUnlockIdForContents.kDailyShop => ELobbyScreen.kDailyShop,
        _ => Array.Find<ELobbyScreen?>([ELobbyScreen.kCharacter, ELobbyScreen.kSkill, ELobbyScreen.kPet, ELobbyScreen.kCoreLab, ELobbyScreen.kClub],
            screen => LobbyMenu.Features[screen!.Value] == feature),
    };

    /// <summary>Whether the player is in a party or searches for a match, and so can't practise or get a new character.</summary>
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
    /// True while a window, a guide, its arrow, a tooltip or other news is shown, or while the player writes in the raised chat log.
    /// </summary>
    private static bool IsCovered(ProxyData_Lobby view) => UISceneManager.HasOpenPopup || TutorialManager.Instance.IsRunning ||
        LobbyTutorials.IsPointing || view.ActiveFollowPopup ||
        KivUIs.Instance.FindProxyBySlotType<ProxyData_MiniChatLog>(UISlotType.kChatting_MiniChatLog) is { IsWriting.Value: true } ||
        KivUIs.Instance.FindProxyBySlotType<ProxyData_NoticeRollingUI>(UISlotType.kNotice_RollingUI) is { ViewActivation.Value: true } ||
        KivUIs.Instance.GetSlotStatus(UISlotType.kTooltip) == UISlotStatus.kLoadedAndActive ||
        KivUIs.Instance.GetSlotStatus(UISlotType.kChatting_MegaphoneNotification) == UISlotStatus.kLoadedAndActive ||
        KivUIs.Instance.GetSlotStatus(UISlotType.kGrowthGuide_Panel_Notification) == UISlotStatus.kLoadedAndActive;

    private static Wait Pause(string key, int fallback) => Wait.Seconds(Setting(key, fallback) / 1000f);

    private static int Setting(string key, int fallback) => ConfigGlobalTable.GetInt($"GrowthGuide:{key}", fallback);
}

/*
 * Keeps the pass part of the lobby view up to date. The constructor sets the actions of the two
 * buttons and registers for refreshes when the pass or the daily quests change. Refresh then
 * computes rank, progress and quest texts anew from DataManager. ShowGains works apart from that:
 * it compares the total points with the total stored at the last call, and plays a short animation
 * if they have grown.
 */
using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Menus;
using R3;

namespace Kiv.Client.Lobby;

/// <summary>Shows the player's rank in the pass, and the daily quest that is closest to its goal.</summary>
internal sealed class PassPlate : ILobbyPart
{
    private readonly GameStageLobby _lobby;
    private readonly ProxyData_Lobby _view;

    public PassPlate(GameStageLobby lobby, ProxyData_Lobby view)
    {
        (_lobby, _view) = (lobby, view);
        view.BubblePassQuestButton.Value = () => lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenBubblePassQuest);
        // Chosen at each click, in this order: the quests if they have a new tag, the reward box
        // at the highest rank, otherwise the pass itself.
        view.BubblePassButton.Value = () => lobby.ExecuteLobbyCommand(DataManager.Quest.IsShowDailyQuestNewTag() ? ELobbyCommandType.kOpenBubblePassQuest
            : Pass.IsMaxRank() ? ELobbyCommandType.kOpenBubblePassBox : ELobbyCommandType.kOpenBubblePass);
        lobby.RefreshOn(Pass.BubblePassInfo);
        lobby.RefreshOn(DataManager.Quest.CustomData.DailyQuestContext);
    }

    private static BubblePassData.ServerDataDef Pass => DataManager.BubblePass.ServerData;

    public void Refresh()
    {
        var pass = Pass.BubblePassInfo.Value;
        // Without a config row this is 0, which makes canRise false and so keeps the division
        // below from running.
        var perRank = ConfigBubblePassTable.Get()?.GetPointsPerRank() ?? 0;
        var open = GetMostProcessedQuest();
        // With 250 points and 100 per rank, 50 remain: the slider stands at 0.5 and the label says
        // "50/100". Math.Max only prevents a remainder by zero.
        var (canRise, points) = (perRank > 0 && !Pass.IsMaxRank(), pass.exp % Math.Max(1, perRank));
        _view.BubblePassRankLabel.Value = $"{pass.grade}";
        _view.BubblePassProgressActivation.Value = canRise && EUnlockIdForContents.kBubblePass.IsUnlock();
        (_view.BubblePassProgressSlider.Value, _view.BubblePassProgressLabel.Value) = canRise ? ((float)points / perRank, $"{points}/{perRank}") : (0, "");
        _view.BubblePassRedDotActive.Value = DataManager.BubblePass.CanOpenRewardBox;
        (_view.BubblePassQuestLabel.Value, _view.BubblePassQuestProgressLabel.Value) = open is ({ } quest, { } row)
            ? (row.GetDescription(), $"{quest.counter} / {row.Count}")
            : (I18N.Get("COMMON:MSG_DAILY_QUEST_COMPLETE"), "");
    }

    /// <summary>Shows the points that the player has earned since the last visit to the lobby.</summary>
    public void ShowGains()
    {
        // Until a total has been stored, shown.Value is null and the comparison is false, so the
        // first call only sets the starting point. From 900 to 950 plus 30 surplus points, "+80"
        // appears. The total is stored in any case, also when it has fallen or the pass is locked.
        var (shown, pass) = (DataManager.BubblePass.CustomData.ShownPoints, Pass.BubblePassInfo.Value);
        var points = pass.exp + pass.surplus_exp;
        if (points > shown.Value && EUnlockIdForContents.kBubblePass.IsUnlock())
            _lobby.StartRoutine(ShowEarned(points - shown.Value.Value));
        shown.Value = points;
    }

    /// <summary>Lights up one drop after another along the bar, with the number of new points above.</summary>
    private IEnumerator ShowEarned(long points)
    {
        _view.BubblePointText.Value = $"+{points}";
        _view.ActiveBubblePointText.Value = true;
        // The drops stay lit until the loop at the end turns them off together with the text. With
        // five drops this takes 5 × 0.15 + 1.5 = 2.25 seconds.
        foreach (var effect in _view.ActiveBubblePointEffects)
        {
            effect.Value = true;
            yield return Wait.Seconds(0.15f);
        }

        yield return Wait.Seconds(1.5f);
        foreach (var effect in _view.ActiveBubblePointEffects.Append(_view.ActiveBubblePointText))
            effect.Value = false;
    }

    /// <summary>The open daily quest to show. A quest that needs only one more step comes before a quest with more progress.</summary>
    private static (PbQuestEntry? Quest, QuestsTable.QuestsData? Row) GetMostProcessedQuest()
    {
        var daily = DataManager.Quest.CustomData.DailyQuestContext.Value;
        // True sorts before false in descending order, so a quest at 1 of 2 beats one at 8 of 10.
        // Quests without a table row are left out. If none remains, the result is a pair of nulls,
        // for which Refresh shows the completion message.
        return daily.DailyQuests.Where(quest => !quest.completed && !quest.rewarded)
            .Select(quest => (Quest: quest, Row: QuestsTable.GetTableRow(quest.quest_id))).Where(open => open.Row != null)
            .OrderByDescending(open => open.Row!.Count - open.Quest.counter == 1)
            .ThenByDescending(open => daily.GetDailyQuestProgressRatio(open.Row!.ID))
            .FirstOrDefault();
    }
}

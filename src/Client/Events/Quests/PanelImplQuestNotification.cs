using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Events;

/// <summary>
/// Shows the progress of quests in the lobby, three quests at a time, when no other popup or notice is open. New players see only how many
/// quests they have completed, because each of their first matches advances about a dozen.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class PanelImplQuestNotification : StageImpl
{
    private const UISlotType Slot = UISlotType.kGrowthGuide_Panel_Notification;

    private static Dictionary<int, QuestNotificationEntry> Waiting => DataManager.Quest.CustomData.UnifiedQuestNotificationContext.Value.Notifications;

    private bool MayShow => ((GameStageLobby)Stage).IsIdle && !UISceneManager.HasOpenPopup;

    public override void EnterStage() => StartRoutine(Run());

    public override void ExitStage(StageEnum targetStage)
    {
        StopRoutines();
        KivUIs.Instance.UnloadUI(Slot);
    }

    private static string Describe(QuestNotificationEntry news)
    {
        var colors = GraphicConstant.Instance;
        var color = (news.IsMainQuest, news.ProceedCount < news.GoalCount) switch
        {
            (true, true) => colors.LobbyMainQuestNotificationProgressLabelColorBeforeComplete,
            (true, false) => colors.LobbyMainQuestNotificationProgressLabelColorAfterComplete,
            (false, true) => colors.LobbyDailyQuestNotificationProgressLabelColorBeforeComplete,
            (false, false) => colors.LobbyDailyQuestNotificationProgressLabelColorAfterComplete,
        };
        return $"{QuestModelHelper.GetQuestDescription(news.QuestID)} <color={color}>({news.ProceedCount}/{news.GoalCount})</color>";
    }

    private IEnumerator Run()
    {
        var lifetime = Math.Max(0.1f, ConfigGlobalTable.GetInt("GrowthGuide:NotificationLifetimeInMs", 3000) / 1000f);
        yield return Wait.Seconds(ConfigGlobalTable.GetInt("GrowthGuide:NotificationInitialDelayInMs") / 1000f);
        while (true)
        {
            yield return Wait.Until(() => Waiting.Count > 0 && MayShow);
            // Several replies in a row may report progress.
            yield return Wait.Seconds(0.5f);
            if (!MayShow)
                continue;
            var isNewPlayer = DataManager.User.ServerData.Level <= LobbyTutorials.LastGuidedLevel;
            var batch = Waiting.Values.Take(isNewPlayer ? Waiting.Count : ProxyData_QuestNotification.BarCount).ToList();
            batch.ForEach(news => Waiting.Remove(news.QuestID));
            batch.RemoveAll(news => news.ProceedCount < (isNewPlayer ? news.GoalCount : 1)
                || QuestsTable.GetTableRow(news.QuestID) is { CanBeNotified: false });
            if (isNewPlayer && batch.Count > 1)
                yield return ShowBatch([(I18N.Format("QUEST:MSG_DONE", batch.Count), false)], lifetime);
            else if (batch.Count > 0)
                yield return ShowBatch(batch.ConvertAll(static news => (Describe(news), news.IsMainQuest)), lifetime);
            yield return Wait.Seconds(0.1f);
        }
    }

    private IEnumerator ShowBatch(List<(string Text, bool IsMainQuest)> batch, float lifetime)
    {
        foreach (var (bar, (text, isMainQuest)) in KivUIs.Instance.Open<ProxyData_QuestNotification>(Slot).NotificationLayouts.Zip(batch))
        {
            bar.Label.Value = text;
            bar.MainQuestLayoutActivation.Value = isMainQuest;
            bar.DailyQuestLayoutActivation.Value = !isMainQuest;
            bar.Active.Value = true;
            bar.Animation.SendTriggerCondition("Show");
            yield return Wait.Seconds(0.05f);
        }
        for (; lifetime > 0 && MayShow; lifetime -= Host.Clock.UnscaledDelta)
            yield return null;
        KivUIs.Instance.UnloadUI(Slot);
    }
}

public sealed class ProxyData_QuestNotification : ProxyData
{
    public const int BarCount = 3;

    [FieldCapacity(BarCount)] public readonly NotificationBarSet[] NotificationLayouts = Populate<NotificationBarSet>(BarCount);

    public sealed class NotificationBarSet
    {
        public readonly BoolField Active = new(), MainQuestLayoutActivation = new(), DailyQuestLayoutActivation = new();
        public readonly StringField Label = new();
        public readonly AnimatorField Animation = new();
    }
}

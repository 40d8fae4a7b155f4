using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Events;

/// <summary>
/// Shows the progress of quests in the lobby, three quests at a time, when no other popup or notice is open.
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
            var batch = Waiting.Values.Take(ProxyData_QuestNotification.BarCount).ToList();
            batch.ForEach(news => Waiting.Remove(news.QuestID));
            batch.RemoveAll(static news => news.ProceedCount < 1 || QuestsTable.GetTableRow(news.QuestID) is { CanBeNotified: false });
            if (batch.Count > 0)
                yield return ShowBatch(batch, lifetime);
            yield return Wait.Seconds(0.1f);
        }
    }

    private IEnumerator ShowBatch(List<QuestNotificationEntry> batch, float lifetime)
    {
        var bars = KivUIs.Instance.Open<ProxyData_QuestNotification>(Slot).NotificationLayouts;
        foreach (var (bar, news) in bars.Zip(batch))
        {
            bar.Label.Value = Describe(news);
            bar.MainQuestLayoutActivation.Value = news.IsMainQuest;
            bar.DailyQuestLayoutActivation.Value = !news.IsMainQuest;
            bar.Active.Value = true;
            bar.Animation.SendTriggerCondition("Show");
            yield return Wait.Seconds(0.05f);
        }
        // The bars finish their animation, unless the player opens something that they would cover.
        while (MayShow && (lifetime > 0 || Array.Exists(bars, static bar => bar.Animation.GetCurrentAnimatorStateInfo().Speed > 0)))
        {
            lifetime -= Host.Clock.UnscaledDelta;
            yield return null;
        }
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

using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Stages;

/// <summary>
/// A screen that fills the window, hosted by a stage for its whole life. An override of <see cref="Open"/> first calls
/// <c>UISceneManager.MoveNext(this, context)</c>, then the base, then loads its slots and sets <see cref="IsVisible"/>.
/// </summary>
public abstract class StageImpl : Component, IJOVUILayer
{
    protected UserBehaviourLogManager.LogResolver? UserBehaviourLogResolver;

    private Action<StageImplDataContext>? _listeners;

    /// <summary>Raised first in every <see cref="Open"/>.</summary>
    public event Action? OnOpenEvent;

    /// <summary>The stage that hosts it.</summary>
    public GameStage Stage { get; internal set; } = null!;

    public bool IsVisible { get; set; }

    /// <summary>Whether it leaves room for the chat's mini log.</summary>
    public virtual bool ShowsMiniChat => false;

    /// <summary>While its stage is the current one.</summary>
    public bool IsStageImplEnabled { get; internal set; }

    public bool IsMyImplEnabled() => IsStageImplEnabled;

    /// <summary>Called once, while the screen is being added to its stage.</summary>
    public virtual void InitializeOnce() { }

    /// <summary>Its stage was entered.</summary>
    public virtual void EnterStage() { }

    /// <summary>Its stage is left.</summary>
    public virtual void ExitStage(StageEnum targetStage) => IsVisible = false;

    /// <summary>Each frame while its stage is the current one, open or not.</summary>
    public virtual void UpdateImpl() { }

    /// <summary>Also called by the history on the way back, with the arguments it has kept.</summary>
    public virtual void Open(StageContext? context)
    {
        OnOpenEvent?.Invoke();
        StartUserBehaviourLoggingAtOpen();
        UpdateQuestCondition(-1);
    }

    /// <summary>Tells the server of the unfinished quests that ask for a visit to this screen, or to this tab of it.</summary>
    public void UpdateQuestCondition(int subID)
    {
        var (name, quests) = (GetType().Name, DataManager.Quest.CustomData);
        if (name.EndsWith("Widget", StringComparison.Ordinal))
            return;
        IEnumerable<int> unfinished =
        [
            .. quests.DailyQuestContext.Value.DailyQuests.Concat(quests.MainQuestContext.Value.MainQuests)
                .Where(static quest => !quest.completed).Select(static quest => quest.quest_id),
            .. quests.NewbieQuestInfo.Value.AllQuests.Where(static quest => quest.CurrentClearCount < quest.MaxClearCount)
            .Select(static quest => quest.QuestID),
            .. DataManager.User.CustomData.GetTimedEvents()
                .Where(static timed => timed.count < timed.quest_info?.goal_count).Select(static timed => timed.quest_info.quest_id),
        ];
        foreach (var condition in QuestsTable.GetVisits(unfinished, name, subID))
            KivGameServerManager.Instance.SendCSUpdateQuest(new CSUpdateQuest { quest_type = (int)EQuestType.kVisitUI, cond1 = condition });
    }

    /// <summary>Returns false to refuse, which leaves the history unchanged. A screen that isn't visible returns true.</summary>
    public virtual bool Close()
    {
        FinishUserBehaviourLoggingAtClose();
        return true;
    }

    /// <summary>Receives a record from a screen that it listens to.</summary>
    public virtual void HandleDataContext(StageImplDataContext data) { }

    public void SendDataContextToListener(StageImplDataContext data) => _listeners?.Invoke(data);

    public void SendDataContextToMyself(StageImplDataContext data) => HandleDataContext(data);

    public void RegisterContextListener(Action<StageImplDataContext> listener) => _listeners += listener;

    public void RegisterContextListener(StageImpl listener) => _listeners += listener.HandleDataContext;

    protected virtual void StartUserBehaviourLoggingAtOpen() =>
        UserBehaviourLogResolver = UserBehaviourLogManager.Instance.StartLogging(GetType().Name);

    protected virtual void FinishUserBehaviourLoggingAtClose() => TryFinishUserBehaviourLogging();

    protected void TryFinishUserBehaviourLogging() => UserBehaviourLogManager.TryFinishLogging(ref UserBehaviourLogResolver);
}

/// <summary>Base of the records that screens hand to each other.</summary>
public class StageImplDataContext;

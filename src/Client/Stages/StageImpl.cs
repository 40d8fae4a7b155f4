using Kiv.Tables.Economy.Quests;

namespace Kiv.Client.Stages;

/// <summary>
/// A screen that belongs to a stage and exists as long as the stage's object. An override of <see cref="Open"/> first calls
/// <c>UISceneManager.MoveNext(this, context)</c> and then the base method. Then it loads its slots and sets <see cref="IsVisible"/>.
/// </summary>
public abstract class StageImpl : Component, IJOVUILayer
{
    protected UserBehaviourLogManager.LogResolver? UserBehaviourLogResolver;

    private Action<StageImplDataContext>? _listeners;

    /// <summary>Raised at the beginning of <see cref="Open"/>.</summary>
    public event Action? OnOpenEvent;

    /// <summary>The stage to which the screen belongs.</summary>
    public GameStage Stage { get; internal set; } = null!;

    public bool IsVisible { get; set; }

    /// <summary>Whether the small chat log is visible while the screen is open.</summary>
    public virtual bool ShowsMiniChat => false;

    /// <summary>True while the screen's stage is the current one.</summary>
    public bool IsStageImplEnabled { get; internal set; }

    public bool IsMyImplEnabled() => IsStageImplEnabled;

    /// <summary>Called once, when the screen is added to its stage.</summary>
    public virtual void InitializeOnce() { }

    /// <summary>Called when the player has entered the screen's stage.</summary>
    public virtual void EnterStage() { }

    /// <summary>Called when the player leaves the screen's stage.</summary>
    public virtual void ExitStage(StageEnum targetStage) => IsVisible = false;

    /// <summary>Called in each frame while the screen's stage is the current one, even if the screen is closed.</summary>
    public virtual void UpdateImpl() { }

    /// <summary>Opens the screen. The history also calls this when the player comes back, with the arguments that it has kept.</summary>
    public virtual void Open(StageContext? context)
    {
        OnOpenEvent?.Invoke();
        StartUserBehaviourLoggingAtOpen();
        UpdateQuestCondition(-1);
    }

    /// <summary>Reports the visit to the server if an unfinished quest asks the player to open this screen or tab.</summary>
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

    /// <summary>
    /// Closes the screen. Returns false to refuse, which leaves the history unchanged. Returns true if the screen isn't visible.
    /// </summary>
    public virtual bool Close()
    {
        FinishUserBehaviourLoggingAtClose();
        return true;
    }

    /// <summary>Receives data from another screen to which this one has subscribed.</summary>
    public virtual void HandleDataContext(StageImplDataContext data) { }

    public void SendDataContextToListener(StageImplDataContext data) => _listeners?.Invoke(data);

    public void SendDataContextToMyself(StageImplDataContext data) => HandleDataContext(data);

    public void RegisterContextListener(Action<StageImplDataContext> listener) => _listeners += listener;

    public void RegisterContextListener(StageImpl listener) => _listeners += listener.HandleDataContext;

    protected virtual void StartUserBehaviourLoggingAtOpen() =>
        UserBehaviourLogResolver = UserBehaviourLogManager.Instance?.StartLogging(GetType().Name);

    protected virtual void FinishUserBehaviourLoggingAtClose() => TryFinishUserBehaviourLogging();

    protected void TryFinishUserBehaviourLogging() => UserBehaviourLogManager.TryFinishLogging(ref UserBehaviourLogResolver);
}

/// <summary>The base class of data that one screen sends to another.</summary>
public class StageImplDataContext;

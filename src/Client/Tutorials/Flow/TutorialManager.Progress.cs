using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;
using R3;

namespace Kiv.Client.Tutorials;

// Stores which tutorials are cleared and reports this to the server.
public sealed partial class TutorialManager
{
    public const string IP_EXPERIENCED_USER_KEY = "isExperiencedUser";

    private const int BitsInWord = 64;

    /// <summary>In seconds. A script waits at most this long for the server. If the connection is lost, this is noticed earlier.</summary>
    private const float Patience = KivGameServerManager.PING_INTERVAL_IN_SEC + KivGameServerManager.PING_TIMEOUT_IN_SEC + 1;

    private readonly Dictionary<ETutorialType, (int PlayCount, double StartTime)> _trainingStartInfos = [];

    /// <summary>Trainings that the player has completed. The training menu reports them to the server.</summary>
    public Queue<TrainingClearanceInfo> ClearedTrainings { get; } = [];

    private static double Now => Host.Current.Clock.UnscaledTime;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>Whether this computer has stored that its player is experienced.</summary>
    public static bool GetIsIPExperiencedUser() => Host.Current.Preferences.Has(IP_EXPERIENCED_USER_KEY);

    public static void SetIsIPExperiencedUser(bool isIPExpUser)
    {
        if (isIPExpUser)
            Host.Current.Preferences.Set(IP_EXPERIENCED_USER_KEY, "");
        else
            Host.Current.Preferences.Remove(IP_EXPERIENCED_USER_KEY);
        Host.Current.Preferences.Save();
    }

    /// <summary>The name of the setting that stores a tutorial as cleared on this computer.</summary>
    public static string ClearedKey(ETutorialType type) => $"TutorialCleared - {(int)type}";

    /// <summary>Whether the player has cleared a tutorial. A tutorial without a row in the table counts as cleared.</summary>
    public bool IsTutorialCleared(ETutorialType type)
    {
        if (!Enum.IsDefined(type) || TutorialTable.GetTableRow((int)type) is not { } row)
            return true;
        if (row.SaveOnClient)
            return Host.Current.Preferences.Has(ClearedKey(type));
        var (word, bit) = Math.DivRem((int)type - 1, BitsInWord);
        return (DataManager.User.ServerData.TutorialFlags.Value.ElementAtOrDefault(word) >> bit & 1) != 0;
    }

    public bool IsTutorialCleared(int tutorialID) => IsTutorialCleared((ETutorialType)tutorialID);

    public void RepeatFirstLesson()
    {
        Host.Current.Preferences.Remove(ClearedKey(ETutorialType.kTutorial1));
        Host.Current.Preferences.Remove(ClearedKey(ETutorialType.kTraining1));
        Host.Current.Preferences.Save();
    }

    /// <summary>
    /// Reports matches that a new player plays after the training with the shockwave and before the guide to the rewards of the levels.
    /// </summary>
    public void TrackMatchAfterTraining(string step)
    {
        if (IsTutorialCleared(ETutorialType.kTrainingShockwave) && !IsTutorialCleared(ETutorialType.kGuideLevelGuide))
            OfferwallWrapper.TrackEvent(step, DataManager.User.ServerData.LoginID);
    }

    public void ReportTutorialStarted(ETutorialType type, bool isTraining, bool isMiniGame = false)
    {
        if (!isMiniGame)
            Server.SendCSSCTutorialLog(new() { tutorial_id = (int)type, state = TutorialState.TUTORIAL_START, is_trial = isTraining }, null);
        if (isTraining)
            _trainingStartInfos[type] = (_trainingStartInfos.TryGetValue(type, out var before) ? before.PlayCount : 1, Now);
    }

    /// <param name="onReply">Called after the reward has been added to the player's inventory.</param>
    public void ReportTutorialCleared(ETutorialType type, Action<SCTutorialLog>? onReply = null) => ReportDone(type, TutorialState.TUTORIAL_FINISH, onReply);

    /// <summary>Reports the tutorial as skipped. It can have a reward all the same, and a line of text then names it.</summary>
    public void ReportTutorialSkipped(ETutorialType type) => ReportDone(type, TutorialState.TUTORIAL_SKIP, TellReward);

    /// <summary>
    /// Reports the tutorial as cleared and waits for the answer. If no answer arrives within some seconds, it continues without one. If the
    /// answer comes later, or after the player has left the tutorial, a line of text names the reward.
    /// </summary>
    public IEnumerator ReportCleared(ETutorialType type, Action<SCTutorialLog>? onReply = null)
    {
        SCTutorialLog? reply = null;
        var isAwaited = true;
        ReportTutorialCleared(type, received =>
        {
            reply = received;
            if (!isAwaited)
                TellReward(received);
        });
        using (Disposable.Create(() => isAwaited = false))
            yield return Server.WaitFor(() => reply != null, Patience);
        if (reply == null)
            Debug.LogWarning($"The server didn't answer that {type} is cleared.");
        else
            onReply?.Invoke(reply);
    }

    public void ReportTutorialForceQuitted(ETutorialType type, bool isTraining)
    {
        Server.SendCSSCTutorialLog(new() { tutorial_id = (int)type, state = TutorialState.TUTORIAL_QUIT, is_trial = isTraining }, null);
        if (isTraining)
            _trainingStartInfos.Remove(type);
    }

    private static void TellReward(SCTutorialLog reply)
    {
        if (reply.reward?.item is { } item)
            Tell.Received(item);
    }

    private static void Send(CSTutorialLog log, Action<SCTutorialLog>? onReply) => Server.SendCSSCTutorialLog(log, reply =>
    {
        if (reply.reward != null)
            DataManager.Inventory.UpdateItem(reply.reward);
        onReply?.Invoke(reply);
    });

    private void ReportDone(ETutorialType type, TutorialState state, Action<SCTutorialLog>? onReply)
    {
        if (TutorialTable.GetTableRow((int)type) is { SaveOnClient: true })
        {
            Host.Current.Preferences.Set(ClearedKey(type), "");
            Host.Current.Preferences.Save();
        }
        var log = new CSTutorialLog { tutorial_id = (int)type, state = state };
        if (_trainingStartInfos.TryGetValue(type, out var start))
        {
            log.is_trial = true;
            log.playtime = (int)(Now - start.StartTime);
            log.playcount = start.PlayCount;
            _trainingStartInfos[type] = (start.PlayCount + 1, start.StartTime);
        }
        Send(log, onReply);
    }
}

using System.Collections;
using Kiv.Client.Platform;
using Kiv.Tables.Menus;

namespace Kiv.Client.Tutorials;

// What is cleared, and what the server is told.
public sealed partial class TutorialManager
{
    public const string IP_EXPERIENCED_USER_KEY = "isExperiencedUser";

    private const int BitsInWord = 64;

    /// <summary>The timeout in seconds for a script that waits for the server. A lost connection is noticed sooner.</summary>
    private const float Patience = KivGameServerManager.PING_INTERVAL_IN_SEC + KivGameServerManager.PING_TIMEOUT_IN_SEC + 1;

    private readonly Dictionary<ETutorialType, (int PlayCount, double StartTime)> _trainingStartInfos = [];

    /// <summary>Trainings that were played to their end and wait for the menu to report them.</summary>
    public Queue<TrainingClearanceInfo> ClearedTrainings { get; } = [];

    private static double Now => Host.Current.Clock.UnscaledTime;

    /// <summary>Whether this device marks its player as an experienced one.</summary>
    public static bool GetIsIPExperiencedUser() => Host.Current.Preferences.Has(IP_EXPERIENCED_USER_KEY);

    public static void SetIsIPExperiencedUser(bool isIPExpUser)
    {
        if (isIPExpUser)
            Host.Current.Preferences.Set(IP_EXPERIENCED_USER_KEY, "");
        else
            Host.Current.Preferences.Remove(IP_EXPERIENCED_USER_KEY);
        Host.Current.Preferences.Save();
    }

    /// <summary>The preference that marks a tutorial which the device remembers.</summary>
    public static string ClearedKey(ETutorialType type) => $"TutorialCleared - {(int)type}";

    /// <summary>A tutorial without a table row counts as cleared.</summary>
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

    /// <summary>For the matches between the training with the shockwave and the guide that follows it.</summary>
    public void TrackMatchAfterTraining(string step)
    {
        if (IsTutorialCleared(ETutorialType.kTrainingShockwave) && !IsTutorialCleared(ETutorialType.kGuideLevelGuide))
            OfferwallWrapper.TrackEvent(step, DataManager.User.ServerData.LoginID);
    }

    public void ReportTutorialStarted(ETutorialType type, bool isTraining, bool isMiniGame = false)
    {
        if (!isMiniGame)
            Send(new() { tutorial_id = (int)type, state = TutorialState.TUTORIAL_START, is_trial = isTraining });
        if (isTraining)
            _trainingStartInfos[type] = (_trainingStartInfos.TryGetValue(type, out var before) ? before.PlayCount : 1, Now);
    }

    /// <param name="onReply">The reward of the reply is in the inventory by then.</param>
    public void ReportTutorialCleared(ETutorialType type, Action<SCTutorialLog>? onReply = null) => ReportDone(type, TutorialState.TUTORIAL_FINISH, onReply);

    public void ReportTutorialSkipped(ETutorialType type, Action<SCTutorialLog>? onReply = null) => ReportDone(type, TutorialState.TUTORIAL_SKIP, onReply);

    /// <summary>Reports and waits for the reply, but not for ever: after some seconds with a connection it ends without one.</summary>
    public IEnumerator ReportCleared(ETutorialType type, Action<SCTutorialLog>? onReply = null)
    {
        SCTutorialLog? reply = null;
        ReportTutorialCleared(type, received => reply = received);
        yield return KivGameServerManager.Instance.WaitFor(() => reply != null, Patience);
        if (reply == null)
            Debug.LogWarning($"The server didn't answer that {type} is cleared.");
        else
            onReply?.Invoke(reply);
    }

    public void ReportTutorialForceQuitted(ETutorialType type, bool isTraining)
    {
        Send(new() { tutorial_id = (int)type, state = TutorialState.TUTORIAL_QUIT, is_trial = isTraining });
        if (isTraining)
            _trainingStartInfos.Remove(type);
    }

    private static void Send(CSTutorialLog log, Action<SCTutorialLog>? onReply = null) => KivGameServerManager.Instance.SendCSSCTutorialLog(log, reply =>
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

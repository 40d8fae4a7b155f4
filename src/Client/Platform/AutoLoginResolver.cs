using static Kiv.Client.Platform.AutoLoginResolver.EAutoLoginResultType;
using static Kiv.Client.Platform.PlatformManager;

namespace Kiv.Client.Platform;

/// <summary>Finds out whether the player can be logged in without the usual login, and by which platform manager.</summary>
public abstract class AutoLoginResolver
{
    /// <param name="isAccepted">The player's answer to the question.</param>
    public delegate void PlatformDecisionDelegate(bool isAccepted, PlatformDecisionCallbackDelegate callback);

    /// <param name="isSwitchComplete">When false, the usual login follows.</param>
    public delegate void PlatformDecisionCallbackDelegate(bool isSwitchComplete, LoginToken token, Type managerType);

    public enum EAutoLoginResultType { kNotLoggedIn, kLoggedIn, kNeedDecision }

    public virtual void Initialize() { }

    public abstract void TryResolveAutologin(Action<StAutoLoginResultInfo> callback);

    /// <param name="LoggedInPlatformManagerType">Logs the player in, when the result is kLoggedIn.</param>
    /// <param name="DecisionMessage">The key of a question for the player, when the result is kNeedDecision.</param>
    /// <param name="DecisionDelegate">Gets the player's answer to it.</param>
    public readonly record struct StAutoLoginResultInfo(
        EAutoLoginResultType Result, Type? LoggedInPlatformManagerType = null, string DecisionMessage = "", PlatformDecisionDelegate? DecisionDelegate = null);
}

/// <summary>Logs in as this computer's guest.</summary>
public sealed class GuestAutoLoginResolver : AutoLoginResolver
{
    public override void TryResolveAutologin(Action<StAutoLoginResultInfo> callback) =>
        callback.SafeInvoke(new StAutoLoginResultInfo(kLoggedIn, typeof(BasicPlatformManager)));
}

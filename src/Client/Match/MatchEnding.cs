using System.Collections;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// The end of a match: the message that time is up, slow motion on the player who decided the match, and the result. If a part of the
/// interface has registered to show the result, that part shows it. Disposing this object restores the speed of the clock.
/// </summary>
public sealed class MatchEnding(Host host) : IDisposable
{
    /// <summary>For a player who has left the match, the result ends after this time.</summary>
    private const float SecondsAfterLeaving = 1;

    public bool NeedToWaitResultUISystem { get; set; }

    /// <summary>How a player stands while the result is shown.</summary>
    public static EPlayerAnimState PoseFor(EGameResultType outcome) => outcome switch
    {
        EGameResultType.kWin => EPlayerAnimState.kWin,
        EGameResultType.kDraw => EPlayerAnimState.kDraw,
        _ => EPlayerAnimState.kLose,
    };

    public static bool IsTimeUp(GameCore core) => core.CurrentTime >= 0 && core.GameDuration - core.CurrentTime < 1;

    public IEnumerator Run(MatchEnd end, MatchHud hud)
    {
        var (view, info) = hud.Token;
        var core = view.Core;
        view.Sight.IsOver = true;
        // The view shows the last tick of the match only at the end of this frame. The result needs it to find out which players were
        // hunters.
        yield return Wait.FrameEnd;
        var isTimeUp = IsTimeUp(core);
        if (isTimeUp)
        {
            SoundClipController.Instance.PlayFXClip("game_timeover");
            info.TimeOutEffect.Value = true;
            yield return Wait.Seconds(core.GameModeConfig.ScoringFinishDelay.MsToSec());
            info.TimeOutEffect.Value = false;
        }
        SoundClipController.Instance.StopBGM();
        if (!isTimeUp && end.SlowMotionOn is { } uid)
            yield return GameViewServant.PlayResultZoomIn(view, uid);
        // The names would cover the result.
        hud.IsActivated = view.Players.ShowsSigns = view.Fog.IsActivated = false;
        foreach (var (player, outcome) in end.Outcomes)
        {
            if (view.Players.Find(player) is { } figure)
                figure.Pose = PoseFor(ResultUIRequestEventData.GetMood(figure.Player, outcome));
        }
        var shown = host.StartRoutine(ShowResult(end.Result, hud.Token));
        var leaves = end.HasLeft ? host.Clock.UnscaledTime + SecondsAfterLeaving : double.PositiveInfinity;
        try
        {
            yield return Wait.Until(() => shown.IsDone || host.Clock.UnscaledTime >= leaves);
        }
        finally
        {
            shown.Stop();
        }
    }

    public void Dispose() => host.Clock.Scale = 1;

    private IEnumerator ShowResult(ResultUIRequestEventData result, HudToken token)
    {
        if (NeedToWaitResultUISystem)
        {
            token.Core.Events.SendEventAndBroadCast(result);
            yield return Wait.Until(() => !NeedToWaitResultUISystem);
        }
        else if (IngameResultView.Create(
            (EIngameResultViewType)(new ModeGoal(token.Core).Mode?.IngameResultViewType ?? 0), IngameResultView.StResult.From(result, token), token.Info)
            is { } view)
            yield return view;
    }
}

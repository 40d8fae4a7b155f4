/*
 * Turns the state of the user's player into sound and overlays. Update gets the player anew each
 * frame, so the caller may pass another one or null; the object itself only remembers whether the
 * trapped effects are on. SetTrapped acts on changes alone, while the zombie look and the hint are
 * written every time.
 */
using Kiv.Client.Util.Sound;
using Kiv.Engine.Sound;
using Kiv.Simulation.Players;
using Kiv.Tables.Texts;

namespace Kiv.Client.Hud.Own;

/// <summary>What the user feels with the own player: in a bubble the world sounds far away, as somebody caught it looks red.</summary>
public sealed class OwnPlayerEffects(ProxyData_InGameInfo info)
{
    private const float Muffled = 0.25f;

    private AudioSource? _sound;
    /// <summary>
    /// What the sound controller returned for the two volume multipliers, needed to take the same
    /// ones away again.
    /// </summary>
    private int _music;
    private int _effects;
    private bool _isTrapped;

    /// <summary>Once a frame, after the match.</summary>
    /// <param name="player">Null switches everything off.</param>
    public void Update(Player? player)
    {
        // Has to come before ShowHint, which reads _isTrapped.
        SetTrapped(player is { IsDisposed: false, IsInBalloonState: true });
        info.InZombieUIActive.Value = player is { IsDisposed: false, HasZombiePolymorphBuff: true };
        ShowHint(player);
    }

    private void ShowHint(Player? player)
    {
        var isReversed = player is { IsDisposed: false, HasReverseController: true };
        info.HintActive.Value = _isTrapped || isReversed;
        info.HintGaugeActive.Value = _isTrapped;
        if (player == null || !info.HintActive)
            return;
        var hasFriends = player.CoreLogic!.Players.Exists(other => other != player && other.Team == player.Team);
        // Being trapped goes before reversed controls when both hold.
        info.Hint.Value = I18N.Get(!_isTrapped ? "INGAMEUI:MSG_REVERSED" : hasFriends ? "INGAMEUI:MSG_TRAPPED_TEAM" : "INGAMEUI:MSG_TRAPPED");
        var time = player.CapturedTimeInfo;
        // A total of 0 would divide by zero. With 1500 of 6000 ms left the gauge stands at 0.25.
        if (_isTrapped && time.TotalDurationInMs > 0)
            info.HintGauge.SetFillAmount?.Invoke((float)time.GetTimeLeftInMs(player.CoreLogic.CurrentTimestamp) / time.TotalDurationInMs);
    }

    private void SetTrapped(bool isTrapped)
    {
        // Without this check every trapped frame would start another loop and add another
        // multiplier.
        if (isTrapped == _isTrapped)
            return;
        _isTrapped = isTrapped;
        info.InBubbleUIActive.Value = isTrapped;
        var sounds = SoundClipController.Instance;
        if (isTrapped)
        {
            _sound = sounds.PlayClipExceptionally("held", loop: true);
            _music = sounds.AddBgmVolumeMultiplier(Muffled);
            _effects = sounds.AddEffectVolumeMultiplier(Muffled);
            return;
        }
        _sound?.Stop();
        sounds.RemoveBgmVolumeMultiplier(_music);
        sounds.RemoveEffectVolumeMultiplier(_effects);
    }
}

/*
 * Gives one fixed player's troubles a sound and a look. Update reads the player each frame and
 * passes the trapped state to SetTrapped, which switches loop, volumes and overlay only when that
 * state changes; ShowHint then chooses the text and fills the gauge. The muffled volumes belong to
 * the shared sound controller, so the owner must call Dispose to end them if the player is still
 * trapped.
 */
using Kiv.Client.Util.Sound;
using Kiv.Engine.Sound;
using Kiv.Simulation.Players;
using Kiv.Tables.Texts;

namespace Kiv.Client.Hud;

/// <summary>What the user feels with the own player: in a bubble the world sounds far away, as somebody caught it looks red.</summary>
public sealed class OwnPlayerEffects(Player player, ProxyData_InGameInfo info) : IDisposable
{
    private const float Muffled = 0.25f;

    private AudioSource? _sound;
    private int _music;
    private int _effects;
    private bool _isTrapped;

    /// <summary>Once a frame, after the match.</summary>
    public void Update()
    {
        // A disposed player counts as free, which ends the sounds even if it was trapped to the
        // last.
        SetTrapped(player is { IsDisposed: false, IsInBalloonState: true });
        info.InZombieUIActive.Value = player is { IsDisposed: false, HasZombiePolymorphBuff: true };
        ShowHint();
    }

    public void Dispose()
    {
        // Does nothing when the player isn't trapped, so disposing twice is harmless.
        SetTrapped(false);
        info.InZombieUIActive.Value = false;
        info.HintActive.Value = false;
    }

    private void ShowHint()
    {
        var isReversed = player is { IsDisposed: false, HasReverseController: true };
        info.HintActive.Value = _isTrapped || isReversed;
        info.HintGaugeActive.Value = _isTrapped;
        if (!info.HintActive)
            return;
        // Any other player of the same team counts as a friend, whatever state that player is in.
        var hasFriends = player.CoreLogic!.Players.Exists(other => other != player && other.Team == player.Team);
        info.Hint.Value = I18N.Get(!_isTrapped ? "INGAMEUI:MSG_REVERSED" : hasFriends ? "INGAMEUI:MSG_TRAPPED_TEAM" : "INGAMEUI:MSG_TRAPPED");
        var time = player.CapturedTimeInfo;
        // The share of time still left, so the gauge runs from full to empty: 4000 ms, then 2000
        // of 4000, is 1, then 0.5.
        if (_isTrapped && time.TotalDurationInMs > 0)
            info.HintGauge.SetFillAmount?.Invoke((float)time.GetTimeLeftInMs(player.CoreLogic.CurrentTimestamp) / time.TotalDurationInMs);
    }

    private void SetTrapped(bool isTrapped)
    {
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
        // Reached only after a trapped phase, since _isTrapped starts false, so the sound and both
        // multipliers have been set.
        _sound?.Stop();
        sounds.RemoveBgmVolumeMultiplier(_music);
        sounds.RemoveEffectVolumeMultiplier(_effects);
    }
}

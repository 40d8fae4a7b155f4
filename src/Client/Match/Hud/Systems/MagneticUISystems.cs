using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>Shows a warning while the user's player, or the watched one, stands outside the safe zone.</summary>
[HudSystem(EGameUISystemType.kMagneticHurt)]
public sealed class MagneticHurtUISystem : GameUISystem
{
    private bool _isHurt;
    private Player? _watched;

    public override void Update(float delta)
    {
        // The match checks the position of only one player. In a replay, this part has to choose that player.
        if (Token.Watched is var watched && watched != _watched)
        {
            _watched = watched;
            Core.Events.SendEvent(new ChangePlayerToSpectateEventData(watched is { IsMe: false }, watched?.UID ?? 0));
        }
        Info.MagneticHurtActive.Value = IsActivated && _isHurt && Token.Watched is not { State: Player.PlayerDeadState };
        // The advice to return to the safe zone is hidden from spectators and in replays, because these users can't move the player.
        Info.MagneticAdviceActive.Value = Info.MagneticHurtActive && Token.PadView != null && Core.MyPlayer is { State: not Player.PlayerDeadState };
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        Listen<MagneticFieldHurtOnOffEventData>(hurt => _isHurt = hurt.IsActive);
        Listen<MagneticFieldStatusEventData>(field =>
        {
            foreach (var (player, status) in field.Status)
                if (player == Token.Watched)
                    _isHurt = status == MagneticFieldStatus.MFS_START;
        });
    }
}

/// <summary>Counts down until the safe zone shrinks again, and shows a message when it does.</summary>
[HudSystem(EGameUISystemType.kMagneticProgress)]
public sealed class MagneticProgressUISystem : GameUISystem
{
    private const float PopupSeconds = 1, NoTime = 1e-5f;

    private float _duration;
    private float _since;
    private float _popupLeft;

    public override bool IsActivated
    {
        get => Info.MagneticZoneProgressActive;
        set => Info.MagneticZoneProgressActive.Value = value;
    }

    public override void Update(float delta)
    {
        Info.MagneticZoneProgress.Value = _duration > 0 ? Math.Clamp((Core.CurrentTime - _since) / _duration, 0, 1) : 0;
        _popupLeft -= delta;
        Info.BattleRoyalPopupTextActive.Value = IsActivated && _popupLeft > 0;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row) => Listen<RecvMagneticFieldShrinkEventData>(shrink =>
    {
        if (shrink.ShrinkType == MagneticShrinkType.MST_INFORM)
        {
            _since = Core.CurrentTime;
            _duration = Math.Max(NoTime, shrink.StartTimestamp / 1000f + shrink.Duration - Core.CurrentTime);
        }
        else if (shrink.Duration > 0)
        {
            Info.BattleRoyalPopupText.Value = I18N.Get("GAMEMODE:WORD_SURVIVAL_DESC_3");
            _popupLeft = PopupSeconds;
        }
    });
}

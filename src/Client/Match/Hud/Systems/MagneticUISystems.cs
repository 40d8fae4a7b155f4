using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>Warns while the own player, or the watched one, stands outside the closing field.</summary>
[HudSystem(EGameUISystemType.kMagneticHurt)]
public sealed class MagneticHurtUISystem : GameUISystem
{
    private bool _isHurt;
    private Player? _watched;

    public override void Update(float delta)
    {
        // The match only checks where one player stands. In a replay nothing else says which player that is.
        if (Token.Watched is var watched && watched != _watched)
        {
            _watched = watched;
            Core.Events.SendEvent(new ChangePlayerToSpectateEventData(watched is { IsMe: false }, watched?.UID ?? 0));
        }
        Info.MagneticHurtActive.Value = IsActivated && _isHurt && Token.Watched is not { State: Player.PlayerDeadState };
        // The advice is of no use to a spectator.
        Info.MagneticAdviceActive.Value = Info.MagneticHurtActive && Core.MyPlayer is { State: not Player.PlayerDeadState };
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

/// <summary>Counts the wait until the field closes further, and announces when it begins.</summary>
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

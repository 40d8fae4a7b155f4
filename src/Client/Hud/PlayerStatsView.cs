using Kiv.Common;
using Kiv.Simulation.Players;

namespace Kiv.Client.Hud;

/// <summary>Keeps the portrait and the values beside it in step with one player.</summary>
public sealed class PlayerStatsView
{
    private static readonly Color Normal = Color.Parse("#22304D");
    private static readonly Color Highest = Color.Parse("#D9730D");

    private readonly ProxyData_IngameStatsView _model;
    private readonly Func<Player?> _getTarget;
    private readonly (int Level, int Highest)[] _shown = new (int, int)[3];
    private Player? _player;

    public PlayerStatsView(ProxyData_IngameStatsView model, Func<Player?> getTarget) => (_model, _getTarget) = (model, getTarget);

    /// <summary>Once a frame, after the match.</summary>
    public void Update()
    {
        if (_getTarget() is not { } player)
            return;
        if (player != _player)
            Show(player);
        ShowStat(ProxyData_IngameStatsView.EStatType.kBubbleCount, player.BubbleStatLevel, player.MaxBubbleLevel);
        ShowStat(ProxyData_IngameStatsView.EStatType.kBubblePower, player.PowerStatLevel, player.MaxPowerLevel);
        ShowStat(ProxyData_IngameStatsView.EStatType.kSpeed, player.SpeedStatLevel, player.MaxSpeedLevel);
    }

    private void Show(Player player)
    {
        _player = player;
        Array.Clear(_shown);
        var color = HudToken.GetColor(player.Team);
        _model.Frame.Value = Pictures.Hud($"portrait_{color}");
        _model.Portrait.Value = Pictures.Head(player.CharacterType, color);
        _model.TeamSign.Value = Pictures.Hud($"portrait_{color}_sign");
    }

    private void ShowStat(ProxyData_IngameStatsView.EStatType type, int level, int highest)
    {
        level = Math.Min(level, highest);
        ref var shown = ref _shown[(int)type];
        if (shown == (level, highest))
            return;
        var stat = _model.Stats[(int)type];
        stat.Value.Value = $"{level}";
        stat.Value.ColorValue = level == highest ? Highest : Normal;
        if (shown != default && shown.Level != level)
            stat.Animator.SendTriggerCondition("Changed");
        shown = (level, highest);
    }
}

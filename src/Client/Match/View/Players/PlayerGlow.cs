using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>
/// The colours in which a player glows: one because of a collision, a barrier or the effect of an item, and over it a mark that was set from
/// outside. Items never glow red, because red looks like harm, or golden, because a golden outline marks the user.
/// </summary>
public sealed class PlayerGlow(Player player)
{
    private const float Strongest = 0.6f;

    private static readonly Color Barrier = Color.White;
    private static readonly Color Bumped = Color.Parse("#FF0000");
    private static readonly Color Strong = Color.Parse("#FF8FDC");
    private static readonly Color Wet = Color.Parse("#5CD0FF");
    private static readonly Color Fast = Color.Parse("#DCCBFF");

    private Mark? _mark;
    private float _time, _markTime;

    /// <summary>True if a mark has been set.</summary>
    public bool IsMarked => _mark != null;

    /// <param name="doubleTimeFrom">The match time in milliseconds from which the mark pulses twice as fast.</param>
    /// <param name="power">How strong the mark is, from 0 to 1. More than 1 counts as 1, because the player must stay recognisable.</param>
    public void SetMark(Color color, float speed, uint? doubleTimeFrom = null, float power = 1) => _mark = new Mark(color, speed, power, doubleTimeFrom);

    public void ClearMark() => _mark = null;

    /// <summary>The current colour of the mark. Its alpha sets how strong it is.</summary>
    public Color Emphasis => _mark == null ? Color.Clear : _mark.Color.WithAlpha(Strongest * Math.Clamp(_mark.Power, 0, 1) * (MathF.Cos(_markTime) + 1) / 2);

    /// <summary>Returns the current colour below the mark. Its alpha sets how strong it is.</summary>
    public Color Update(float delta)
    {
        _markTime = _mark == null ? 0 : _markTime + delta * _mark.Speed * (_mark.DoubleTimeFrom <= player.CoreLogic?.CurrentTimestamp ? 4 : 1);
        if (Find() is not var (color, seconds, fades))
        {
            _time = 0;
            return Color.White.WithAlpha(0);
        }
        _time = (_time + delta) % seconds;
        var share = _time / seconds;
        return color.WithAlpha(color.A * Strongest * (fades ? 1 - share : 1 - MathF.Abs(2 * share - 1)));
    }

    private (Color Color, float Seconds, bool Fades)? Find()
    {
        if (player.IsBumpActive)
            return (Bumped, 0.5f, true);
        if (player.IsSpawnBarrierActive)
            return (Barrier, 0.25f, false);
        if (!GraphicConstant.Instance.BuffEffectConfig.IsUseColorChange)
            return null;
        if (player.HasSupermanBuff || player.HasGinsengBuff)
            return (Strong, 1, false);
        if (player.HasUltraBubbleBuff && player.HasRedDevilBuff)
            return (player.PowerFixedToMaxExpireTimestamp > player.SpeedFixedToMaxExpireTimestamp ? Wet : Fast, 1, false);
        return player.HasUltraBubbleBuff ? (Wet, 1, false) : player.HasRedDevilBuff ? (Fast, 1, false) : null;
    }

    private sealed record Mark(Color Color, float Speed, float Power, uint? DoubleTimeFrom);
}

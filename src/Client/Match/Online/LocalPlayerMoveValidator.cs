using System.Numerics;
using Kiv.Client.Developer;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>
/// A tool for developers. It compares each move that is sent to the server with the player's speed, and shows the last move that was too
/// long.
/// </summary>
public sealed class LocalPlayerMoveValidator : IDisposable
{
    private const float PADDING_EPSILON = 0.0001f;

    /// <summary>A move that is too long by this fraction or more is shown in full red.</summary>
    private const float FullRed = 0.2f;

    private RemoteGameCore? _core;
    private Vector2 _lastPosition;
    private TimeSpan? _lastCheckedTime;

    private static TimeSpan Now => Host.Current.Clock.Uptime;

    public void Init(RemoteGameCore core)
    {
        _core = core;
        core.UdpMoveSent += onUdpMoveSent;
    }

    public void Dispose() => _core?.UdpMoveSent -= onUdpMoveSent;

    /// <summary>Returns by how many cells the distance is longer than a player with this speed can walk in this time.</summary>
    public static float getExceedDistance(float distance, float speed, float seconds) =>
        seconds <= 0 ? distance : Math.Max(0, distance - (speed * seconds + PADDING_EPSILON));

    private void onUdpMoveSent(Player player, CSMatchMove move)
    {
        if (move.ShouldSerializeuser_id())
            return;
        var position = move.move.GetPosition();
        if (_lastCheckedTime is { } last)
            Check(Vector2.Distance(_lastPosition, position), player.Speed, (float)(Now - last).TotalSeconds);
        (_lastPosition, _lastCheckedTime) = (position, Now);
    }

    private static void Check(float distance, float speed, float seconds)
    {
        var excess = getExceedDistance(distance, speed, seconds);
        if (excess <= 0)
            return;
        var color = Color.Lerp(Color.White, Color.Parse("#FF0000"), excess / (speed * seconds) / FullRed);
        DeveloperView.Instance.Texts["Moves"] = $"<color={color}>{excess:F2} cells too far</color>";
    }
}

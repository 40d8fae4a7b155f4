using System.Numerics;
using Kiv.Client.Util.Sound;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Hud;

/// <summary>The sounds of what happens on the board, as far as it happens in view or just outside of it.</summary>
public sealed class GameSoundPlayer : IDisposable
{
    /// <summary>The part of the view beyond its edges that is still heard.</summary>
    private const float Margin = 0.125f;

    private readonly GameCore _core;
    private readonly Camera _camera;
    private readonly List<IDisposable> _callbacks = [];

    public GameSoundPlayer(GameCore core, Camera camera)
    {
        (_core, _camera) = (core, camera);
        Listen<PlayGameSoundEventData>(sound =>
        {
            if (sound.SourcePosition is { } position ? IsHeard(position) : sound.SourcePositions?.Any(IsHeard) ?? true)
                Play(sound.SoundClipName);
        });
        Listen<PlacedBubbleEventData>(placed =>
        {
            // The view sounds the bubbles that skills make, each by its own row.
            if (SkillObjectTable.GetTableRow(SkillTable.GetTableRow(placed.BubbleItemId)?.ObjectID ?? 0) == null)
                Play("bubble-place", placed.Coord.Center);
        });
        Listen<InvokeBurstEventData>(OnBurst);
        Listen<InBubbledEventData>(trapped => Play("trapped", trapped.TargetPlayer.Position));
        Listen<PlayerEscapedEventData>(freed => Play("freed", freed.EscapedPlayer.Position));
        Listen<PlayerDeathEventData>(death => Play("popped", death.DeadPlayer.Position));
        Listen<RespawnEventData>(respawn => Play("returned", respawn.RespawnCoord.Center));
        Listen<WarpStartEventData>(warp => Play("warp", IsHeard(warp.FromPos) ? warp.FromPos : warp.ToPos));
        Listen<ThrowBubbleEventData>(thrown => Play("throw", thrown.ThrownBubbleData.Thrower?.Position));
        Listen<ResKickBubbleEventData>(kicked =>
        {
            foreach (var bubble in kicked.KickedBubbleList)
                Play("kick", core.GetPlayerByUID(bubble.KickerUID)?.Position);
        });
        Listen<ResPlayerTakeItemEventData>(taken =>
        {
            if (taken is { IsSuccess: true, TargetPlayer.IsMe: true })
                Play(IngameItemTable.GetTableRow(taken.ItemID)?.ItemTakenSound is { Length: > 0 } sound ? sound : "item", taken.TargetPlayer.Position);
        });
        Listen<AirPlaneStartEventData>(_ => Play("airplane"));
    }

    public void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
    }

    private void OnBurst(InvokeBurstEventData burst)
    {
        if (burst.BurstList.Any(cell => IsHeard(cell.Coordinate.Center)))
            Play("bubble-burst");
        if (burst.BurstList.Any(cell => cell.BurstType == EBurst.kHasBroken && IsHeard(cell.Coordinate.Center)))
            Play("box-broken");
    }

    private void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData =>
        _callbacks.Add(_core.Events.RegisterEventCallback(callback));

    private void Play(string clip, Vector2? position)
    {
        if (position is { } place && IsHeard(place))
            Play(clip);
    }

    private static void Play(string clip) => SoundClipController.Instance.PlayFXClip(clip);

    private bool IsHeard(Vector2 position)
    {
        var view = _camera.ToView(position);
        return view.X is >= -Margin and <= 1 + Margin && view.Y is >= -Margin and <= 1 + Margin;
    }
}

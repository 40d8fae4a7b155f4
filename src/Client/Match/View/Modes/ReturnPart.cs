using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Draws the marks where players will respawn, and the effects of warps.</summary>
public sealed class ReturnPart : MatchPart
{
    /// <summary>In seconds. This long before a friend returns, the mark changes to the glow of the arrival.</summary>
    private const float ArrivalSeconds = 2.5f;

    private readonly List<Mark> _marks = [];

    public ReturnPart(MatchView view) : base(view)
    {
        Listen<RespawnReadyEventData>(OnAnnounced);
        Listen<RespawnEventData>(OnReturned);
        Listen<WarpStartEventData>(OnWarp);
    }

    public override void Update(float delta)
    {
        for (var i = _marks.Count - 1; i >= 0; i--)
        {
            var mark = _marks[i];
            var left = mark.Until - Core.CurrentTime;
            if (left <= 0 || View.Sight.IsOver)
            {
                End(mark.Player);
            }
            else if (left <= ArrivalSeconds && !View.Effects.IsPlaying(EEffect.RespawnMyTeam, mark))
            {
                View.Effects.Stop(EEffect.MyRespawnPoint, mark);
                View.Effects.Play(EEffect.RespawnMyTeam, mark.Cell, mark);
            }
        }
    }

    public override void Draw(in Painter painter)
    {
        var sprites = View.Players.Sprites;
        foreach (var mark in _marks)
        {
            var over = mark.Cell.Center + new Vector2(0, 0.45f + 0.07f * MathF.Sin(View.Time * 6));
            painter.Put(mark.Player.IsMe ? sprites.Arrow : sprites.Teams[View.ColorOf(mark.Player)], over, Depth.Signs, scale: 1.8f);
        }
    }

    private void OnAnnounced(RespawnReadyEventData ready)
    {
        End(ready.TargetPlayer);
        if (!View.IsRecent(ready) || View.Eyes == null || View.IsRival(ready.TargetPlayer))
            return;
        _marks.Add(new Mark(ready.TargetPlayer, ready.RespawnCoord, Core.CurrentTime + ready.RespawnDelay));
        View.Effects.Play(ready.TargetPlayer.IsMe ? EEffect.MyRespawnPoint : EEffect.RespawnPoint, ready.RespawnCoord, _marks[^1]);
    }

    private void OnReturned(RespawnEventData returned)
    {
        End(returned.TargetPlayer);
        if (View.IsRecent(returned) && View.IsRival(returned.TargetPlayer))
            View.Effects.Play(EEffect.Respawn, returned.RespawnCoord);
    }

    private void End(Player player)
    {
        for (var i = _marks.Count - 1; i >= 0; i--)
            if (_marks[i].Player == player)
            {
                View.Effects.StopAll(_marks[i]);
                _marks.RemoveAt(i);
            }
    }

    private void OnWarp(WarpStartEventData warp)
    {
        if (!View.IsRecent(warp))
            return;
        View.Effects.Play(EEffect.WarpHide, new Vector3(warp.FromPos, Depth.Air));
        View.Effects.Play(EEffect.WarpShow, new Vector3(warp.ToPos, Depth.Air));
    }

    /// <summary>The mark of one player's spawn point. It is also the owner of the effects that belong to it.</summary>
    private sealed record Mark(Player Player, StCellCoord Cell, float Until);
}

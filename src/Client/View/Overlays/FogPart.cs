using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;

namespace Kiv.Client.View.Overlays;

/// <summary>Smoke, and the fog of the hunted: one's own player sees only what is near.</summary>
public sealed class FogPart : MatchPart
{
    private const float Smoke = 2.6f;
    private const float FadeSeconds = 0.4f;
    private const int PictureSize = 256;

    /// <summary>Where the hole of the picture ends, as a share of its half width.</summary>
    private const float HoleShare = 0.5f;

    private static readonly Color SmokeColor = Color.Parse("#E9E4FF");
    private static readonly Color FogColor = Color.Parse("#2E2460");

    private readonly Sprite _hole = new(CreateHole());
    private float _strength;
    private bool _isSmoky;
    private (Vector2 From, Vector2 To)? _hunt;

    public FogPart(MatchView view) : base(view) => view.Tasks.OnTask += OnTask;

    /// <summary>Whether a place is clear enough to read names there.</summary>
    public bool Shows(Vector2 place) => _strength < 0.5f || Core.MyPlayer is not { } me || Vector2.Distance(place, me.Position) < Radius.Y * 1.4f;

    public override void Update(float delta)
    {
        var wanted = _isSmoky || _hunt != null ? 1 : 0;
        _strength = wanted > _strength ? MathF.Min(wanted, _strength + delta / FadeSeconds) : MathF.Max(wanted, _strength - delta / FadeSeconds);
    }

    public override void Draw(in Painter painter)
    {
        if (_strength <= 0 || Core.MyPlayer is not { } me || View.Players.Find(me.UID) is not { } player)
            return;
        var color = (_hunt == null ? SmokeColor : FogColor).WithAlpha(0.94f * _strength);
        var (middle, seen) = (player.Motion.Position, View.Camera.Camera.Area.Grow(1));
        var half = Radius / HoleShare;
        painter.Put(_hole, middle, 2 * half / _hole.Size, Depth.Fog, 0, 0, new Look(color));
        var edge = Rect.Around(middle, 2 * half);
        painter.Fill(Rect.Between(seen.Min, new Vector2(edge.Left, seen.Top)), color, Depth.Fog);
        painter.Fill(Rect.Between(new Vector2(edge.Right, seen.Bottom), seen.Max), color, Depth.Fog);
        painter.Fill(Rect.Between(new Vector2(edge.Left, seen.Bottom), new Vector2(edge.Right, edge.Bottom)), color, Depth.Fog);
        painter.Fill(Rect.Between(new Vector2(edge.Left, edge.Top), new Vector2(edge.Right, seen.Top)), color, Depth.Fog);
    }

    public override void Dispose()
    {
        View.Tasks.OnTask -= OnTask;
        View.Host.Graphics.Renderer?.Unload(_hole.Texture);
        base.Dispose();
    }

    /// <summary>Of the clear hole, across and up.</summary>
    private Vector2 Radius => _hunt is var (from, to) ? Smoke * Vector2.Lerp(from, to, Closeness()) : new Vector2(Smoke);

    /// <summary>From 0 to 1 through the last phase of the match.</summary>
    private float Closeness()
    {
        var phase = Tables.Match.GameModesTable.GetTableRow((int)Core.CurrentGameMode)?.FeverStartFromEnd ?? 0;
        return phase < 1 ? 0 : Math.Clamp(1 - (Core.GameDuration - Core.CurrentTime) * 1000 / phase, 0, 1);
    }

    private void OnTask(ViewTask task)
    {
        if (task is not PlayerViewTask { UID: var uid } || !Core.IsMyPlayer(uid))
            return;
        switch (task)
        {
            case PlayerViewSmokeShowTask:
                _isSmoky = true;
                break;
            case PlayerViewSmokeHideTask:
                _isSmoky = false;
                break;
            case PlayerViewZombieFogShowTask fog:
                _hunt = (fog.FromScale, fog.ToScale);
                break;
            case PlayerViewZombieFogHideTask:
                _hunt = null;
                break;
        }
    }

    /// <summary>White all round a soft hole.</summary>
    private static Texture CreateHole()
    {
        var pixels = new byte[PictureSize * PictureSize * 4];
        for (var y = 0; y < PictureSize; y++)
            for (var x = 0; x < PictureSize; x++)
            {
                var distance = new Vector2(x + 0.5f, y + 0.5f) / (PictureSize / 2f) - Vector2.One;
                var share = Math.Clamp((distance.Length() - HoleShare) / (0.95f - HoleShare), 0, 1);
                // Colours are kept multiplied by their alpha.
                pixels.AsSpan((y * PictureSize + x) * 4, 4).Fill((byte)(255 * share * share * (3 - 2 * share)));
            }
        return new Texture(new Picture(PictureSize, PictureSize, pixels));
    }
}

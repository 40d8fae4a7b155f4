using System.Numerics;
using System.Runtime.InteropServices;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Draws smoke, and the fog around players who are hunted. The user sees only the area near their own player.</summary>
public sealed class FogPart : MatchPart
{
    private const float Smoke = 2.6f;
    private const float RiseSeconds = 0.4f, ClearSeconds = 1;

    // Distances to the nearest hunter in cells: where the fog starts to turn red, and where it is completely red.
    private const float Far = 7;
    private const float Near = 2;
    private const int PictureSize = 256;

    /// <summary>The edge of the clear area in the picture, as a fraction of half the picture's width.</summary>
    private const float HoleShare = 0.5f;

    private static readonly Color SmokeColor = Color.Parse("#E9E4FF");
    private static readonly Color FogColor = Color.Parse("#2E2460");
    private static readonly Color AlarmColor = Color.Parse("#A3123F");

    private readonly Sprite _hole = new(CreateHole());
    private readonly Cloud _smoke = new() { Color = SmokeColor, Radius = new Vector2(Smoke) };
    private readonly Cloud _fog = new();
    private bool _isSmoky;
    private (Vector2 From, Vector2 To)? _hunt;
    private float _danger, _beats;

    public FogPart(MatchView view) : base(view) => view.Tasks.OnTask += OnTask;

    /// <summary>Whether the user plays. The view of somebody who sees a replay or the result isn't limited.</summary>
    public bool IsActivated { get; set; } = true;

    /// <summary>The colour of the fog around a hunted player.</summary>
    public Color Color => _fog.Color;

    /// <summary>
    /// The player whose view the fog limits. Null while the user watches another player, who may be far away from the clear area, and when
    /// several people play on this screen.
    /// </summary>
    private Player? Me => IsActivated && View.Seeker is { IsMe: true } me ? me : null;

    /// <summary>Whether this position is clear enough to read a player's name there.</summary>
    public bool Shows(Vector2 place) => Me is not { } me || !_smoke.Hides(place - me.Position) && !_fog.Hides(place - me.Position);

    public override void Update(float delta)
    {
        _smoke.Strength = Math.Clamp(_smoke.Strength + (_isSmoky ? delta / RiseSeconds : -delta / ClearSeconds), 0, 1);
        _fog.Strength = _hunt != null ? 1 : 0;
        if (_hunt is not var (from, to))
            return;
        // The fog pulses like a heartbeat, and faster when a hunter comes closer.
        NoteHunters();
        _beats += delta * (1 + 1.5f * _danger);
        _fog.Color = Color.Lerp(FogColor, AlarmColor, _danger * (0.8f + 0.2f * MathF.Cos(_beats * MathF.Tau)));
        _fog.Radius = Smoke * Vector2.Lerp(from, to, Closeness());
    }

    public override void Draw(in Painter painter)
    {
        if (Me is not { } me || View.Players.Find(me.UID) is not { } player)
            return;
        Draw(painter, _smoke, player.Motion.Position);
        Draw(painter, _fog, player.Motion.Position);
    }

    public override void Dispose()
    {
        View.Tasks.OnTask -= OnTask;
        View.Host.Graphics.Renderer?.Unload(_hole.Texture);
        base.Dispose();
    }

    private void Draw(in Painter painter, Cloud cloud, Vector2 middle)
    {
        if (cloud.Strength <= 0)
            return;
        var (color, half) = (cloud.Color.WithAlpha(0.94f * cloud.Strength), cloud.Radius / HoleShare);
        painter.Put(_hole, middle, 2 * half / _hole.Size, Depth.Fog, 0, 0, new Look(color));
        painter.FillAround(Rect.Around(middle, 2 * half), View.Camera.Camera.Area.Grow(1), color, Depth.Fog);
    }

    /// <summary>Sets the danger from 0 to 1. It increases as the nearest hunter comes closer, and stays as it is while there is no hunter.</summary>
    private void NoteHunters()
    {
        var nearest = float.PositiveInfinity;
        foreach (var player in Core.Players)
            if (player.HasZombiePolymorphBuff && Core.MyPlayer is { } me)
                nearest = MathF.Min(nearest, Vector2.Distance(player.Position, me.Position));
        if (float.IsFinite(nearest))
            _danger = Math.Clamp((Far - nearest) / (Far - Near), 0, 1);
    }

    /// <summary>Returns a value that increases from 0 to 1 during the last phase of the match.</summary>
    private float Closeness()
    {
        var phase = View.Mode?.FeverStartFromEnd ?? 0;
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

    /// <summary>Creates a white picture with a transparent area in its middle that has soft edges.</summary>
    private static Texture CreateHole()
    {
        var pixels = new byte[PictureSize * PictureSize * 4];
        var colors = MemoryMarshal.Cast<byte, uint>(pixels.AsSpan());
        for (var y = 0; y < PictureSize; y++)
            for (var x = 0; x < PictureSize; x++)
            {
                var distance = new Vector2(x + 0.5f, y + 0.5f) / (PictureSize / 2f) - Vector2.One;
                var share = Math.Clamp((distance.Length() - HoleShare) / (0.95f - HoleShare), 0, 1);
                // The colours are already multiplied by their alpha, so all four bytes of a white pixel are equal.
                colors[y * PictureSize + x] = 0x01010101u * (byte)(255 * share * share * (3 - 2 * share));
            }
        return new Texture(new Picture(PictureSize, PictureSize, pixels));
    }

    /// <summary>Covers the board except for an area around the player.</summary>
    private sealed class Cloud
    {
        public Color Color { get; set; }
        public Vector2 Radius { get; set; }
        public float Strength { get; set; }

        public bool Hides(Vector2 away) => Strength >= 0.5f && away.Length() >= Radius.Y * 1.4f;
    }
}

using System.Numerics;
using Kiv.Engine.Drawing.Animation;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing.Particles;

/// <summary>
/// Emits small sprites that fly, rotate, grow and fade. Lengths are in world units, angles in degrees and times in seconds.
/// </summary>
[TemplateKind("particles")]
public sealed class ParticleSystem : Renderer, ILateUpdate, IColored
{
    private const int LargestBurst = 10_000;

    private static int _seed;

    private readonly Random _random = new(_seed++);
    private Particle[] _particles = new Particle[8];
    private int _count;
    private float _time;
    private float _unborn;
    private bool _isEmitting;
    private bool _hasBurst;
    private Vector2 _lastPlace;

    [Authored] public Sprite? Sprite { get; set; }

    /// <summary>How long the system emits particles. With <see cref="Loop"/> it then starts again.</summary>
    [Authored] public float Duration { get; set; } = 1;
    [Authored] public bool Loop { get; set; }
    [Authored] public float Delay { get; set; }

    /// <summary>The number of particles per second.</summary>
    [Authored] public float Rate { get; set; }

    /// <summary>The number of particles that are emitted at once, at the start of each duration.</summary>
    [Authored]
    public int Burst
    {
        get;
        set => field = value <= LargestBurst ? value : throw new ArgumentException($"a burst has {LargestBurst} particles at most");
    }


    /// <summary>Whether the system starts whenever its object becomes active.</summary>
    [Authored] public bool Autoplay { get; set; } = true;

    [Authored] public Between Lifetime { get; set; } = 1;
    [Authored] public Between Speed { get; set; }

    /// <summary>
    /// The direction in which particles fly: 0 is right, and 90 is up. They vary to each side by half of <see cref="Spread"/>.
    /// </summary>
    [Authored] public float Direction { get; set; } = 90;
    [Authored] public float Spread { get; set; } = 360;

    /// <summary>Particles start at a random place within this distance, or within <see cref="Area"/>.</summary>
    [Authored] public float Radius { get; set; }
    [Authored] public Vector2 Area { get; set; }

    [Authored] public Between Size { get; set; } = 1;
    [Authored] public Between Angle { get; set; }
    [Authored] public Between Spin { get; set; }
    [Authored] public Vector2 Gravity { get; set; }

    /// <summary>The part of its speed that a particle initially loses per second.</summary>
    [Authored] public float Drag { get; set; }

    /// <summary>Factors for the size during a particle's life, from 0 at its start to 1 at its end.</summary>
    [Authored] public Curve? Growth { get; set; }
    [Authored] public Color Color { get; set; } = Color.White;

    /// <summary>Factors for the colour during a particle's life, from 0 at its start to 1 at its end.</summary>
    [Authored] public ColorCurve? Colors { get; set; }
    [Authored] public bool Additive { get; set; }

    /// <summary>Whether particles stay where they are when the object moves.</summary>
    [Authored] public bool World { get; set; }

    /// <summary>Makes particles longer in their direction of flight: by this many units for each unit of speed.</summary>
    [Authored] public float Stretch { get; set; }

    /// <summary>The number of columns and rows of pictures on the sprite. Each particle shows one of the pictures.</summary>
    [Authored] public Vector2 Frames { get; set; } = Vector2.One;

    /// <summary>Whether the particles continue while the game is paused.</summary>
    [Authored] public bool Unscaled { get; set; }

    public Material? Material { get; set; }
    public float TimeScale { get; set; } = 1;
    public bool IsPaused { get; set; }

    /// <summary>Whether the system still emits particles or some are still visible.</summary>
    public bool IsPlaying => _isEmitting || _count > 0;
    public int Count => _count;

    public override int Order => 100;

    /// <summary>Starts from the beginning. Particles that are already flying stay.</summary>
    public void Play()
    {
        _time = -Delay;
        _unborn = 0;
        _hasBurst = false;
        _isEmitting = true;
        IsPaused = false;
        _lastPlace = Transform.World.Flat().Translation;
    }

    /// <summary>Emits no more particles. Those that are already flying continue.</summary>
    public void Stop() => _isEmitting = false;

    public void Clear() => _count = 0;

    public void LateUpdate()
    {
        if (!IsPaused)
            Advance((Unscaled ? Host.Clock.UnscaledDelta : Host.Clock.Delta) * TimeScale);
    }

    public override void Draw(Renderer2D renderer)
    {
        if (_count > 0 && Sprite != null)
            ParticlePainter.Draw(renderer, this, _particles.AsSpan(0, _count));
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Autoplay)
            Play();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Clear();
    }

    private void Advance(float seconds)
    {
        Move(seconds);
        if (!_isEmitting)
            return;
        _time += seconds;
        var place = Transform.World.Flat().Translation;
        if (_time >= 0)
            Emit(seconds, place);
        _lastPlace = place;
    }

    private void Emit(float seconds, Vector2 place)
    {
        if (!_hasBurst)
            Add(Burst, place, place);
        _hasBurst = true;
        _unborn += Rate * Math.Min(seconds, Math.Max(0, Duration - _time + seconds));
        Add((int)_unborn, _lastPlace, place);
        _unborn -= (int)_unborn;
        if (_time < Duration)
            return;
        _isEmitting = Loop;
        _time = Duration > 0 ? _time % Duration : 0;
        _hasBurst = false;
    }

    /// <summary>Distributes new particles along the object's path since the last frame, so that a fast object leaves no gaps.</summary>
    private void Add(int count, Vector2 from, Vector2 to)
    {
        if (_particles.Length < _count + count)
            Array.Resize(ref _particles, Math.Max(_count + count, _particles.Length * 2));
        var world = Transform.World.Flat();
        for (var i = 0; i < count; i++)
        {
            var particle = Create();
            if (World)
            {
                particle.Position = Vector2.Transform(particle.Position, world) + (from - to) * (1 - (i + 1f) / count);
                particle.Velocity = Vector2.TransformNormal(particle.Velocity, world);
                particle.Size *= MathF.Sqrt(MathF.Abs(world.GetDeterminant()));
            }
            _particles[_count++] = particle;
        }
    }

    private Particle Create()
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(Direction + Spread * (_random.NextSingle() - 0.5f)));
        var (awaySin, awayCos) = MathF.SinCos(_random.NextSingle() * MathF.Tau);
        return new Particle
        {
            Position = new Vector2(awayCos, awaySin) * Radius * MathF.Sqrt(_random.NextSingle())
                + Area * new Vector2(_random.NextSingle() - 0.5f, _random.NextSingle() - 0.5f),
            Velocity = new Vector2(cos, sin) * Speed.Pick(_random),
            Lifetime = Math.Max(Lifetime.Pick(_random), 0.001f),
            Size = Size.Pick(_random),
            Angle = float.DegreesToRadians(Angle.Pick(_random)),
            Spin = float.DegreesToRadians(Spin.Pick(_random)),
            Choice = _random.NextSingle(),
        };
    }

    private void Move(float seconds)
    {
        var kept = 0;
        var slowing = MathF.Exp(-Drag * seconds);
        for (var i = 0; i < _count; i++)
        {
            ref var particle = ref _particles[i];
            particle.Age += seconds;
            if (particle.Age >= particle.Lifetime)
                continue;
            particle.Velocity = (particle.Velocity + Gravity * seconds) * slowing;
            particle.Position += particle.Velocity * seconds;
            particle.Angle += particle.Spin * seconds;
            _particles[kept++] = particle;
        }
        _count = kept;
    }
}

internal struct Particle
{
    public Vector2 Position;
    public Vector2 Velocity;
    public float Age;
    public float Lifetime;
    public float Size;
    public float Angle;
    public float Spin;

    /// <summary>A random number from 0 to 1 for everything that varies between particles.</summary>
    public float Choice;
}

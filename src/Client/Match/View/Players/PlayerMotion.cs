using System.Numerics;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>Where a player is drawn. It follows the match at once, but for players of other machines and for whatever lets it glide there.</summary>
public sealed class PlayerMotion(Player player)
{
    private Glide? _glide;
    private Pursuit? _pursuit;

    public Vector2 Position { get; private set; } = player.Position;

    /// <summary>Above the ground, while the player is thrown up.</summary>
    public float Height { get; private set; }

    public bool IsHeld { get; private set; }

    /// <summary>A player of another machine still runs to where it was reported.</summary>
    public bool IsCatchingUp => _pursuit?.IsRunning == true;

    public StFacingAngle Facing => _pursuit?.Facing ?? player.FacingAngle;

    /// <summary>From where it is drawn now to where the player is.</summary>
    /// <param name="snaps">Whatever cuts it short starts from its end, and not from where the player is drawn.</param>
    public void GlideToPlayer(float seconds, float height = 0, EJOVEasingType easing = EJOVEasingType.kLinear, bool snaps = false)
    {
        Start(null, seconds, height, easing);
        if (snaps)
            _glide?.End = player.Position;
    }

    /// <summary>To the middle of the player's cell.</summary>
    public void GlideToCell(float seconds) => Start(player.TargetCoord.Center, seconds, 0, EJOVEasingType.kLinear);

    /// <summary>Stays where it is drawn, then jumps.</summary>
    public void Wait(float seconds) => Start(Position, seconds, 0, EJOVEasingType.kLinear);

    /// <summary>Stays where it is drawn until <see cref="Snap"/>.</summary>
    public void Hold()
    {
        Position = _glide?.End ?? Position;
        (_glide, Height, IsHeld) = (null, 0, true);
    }

    /// <summary>Ends whatever runs, as after a server's correction: the player is drawn where it is.</summary>
    public void Snap()
    {
        IsHeld = false;
        (_glide, Height, Position) = (null, 0, player.Position);
        _pursuit?.Reset();
    }

    public void Update(float delta)
    {
        var isCorrected = player.PosCorrectionTicketInfo != null;
        player.PosCorrectionTicketInfo = null;
        if (IsHeld)
            return;
        if (isCorrected)
            Snap();
        if (_glide is not { } glide)
        {
            Position = player.Role is { IsServerDriven: true, CoreLogic: var core }
                ? (_pursuit ??= new Pursuit(core, player)).Follow(Position, delta) : player.Position;
            return;
        }
        glide.Age += delta;
        if (glide.Age >= glide.Seconds)
        {
            Snap();
            return;
        }
        var share = glide.Age / glide.Seconds;
        Position = Vector2.Lerp(glide.From, glide.To ?? player.Position, JOVEasing.Filter01(glide.Easing, share));
        Height = glide.Height * 4 * share * (1 - share);
    }

    private void Start(Vector2? to, float seconds, float height, EJOVEasingType easing)
    {
        Position = _glide?.End ?? Position;
        if (seconds > 0)
            _glide = new Glide { From = Position, To = to, Seconds = seconds, Height = height, Easing = easing };
        else
            Snap();
    }

    private sealed class Glide
    {
        public Vector2 From { get; init; }

        /// <summary>Null is the player's own place, wherever it goes meanwhile.</summary>
        public Vector2? To { get; init; }

        /// <summary>Where the player is drawn at once when another move cuts this one short; null for where it has come to.</summary>
        public Vector2? End { get; set; }
        public float Seconds { get; init; }
        public float Height { get; init; }
        public EJOVEasingType Easing { get; init; }
        public float Age { get; set; }
    }
}

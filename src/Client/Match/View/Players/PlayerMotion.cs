using System.Numerics;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>
/// The position at which a player is drawn. It usually equals the player's position in the match. It differs while the player glides to a
/// place, or if another computer controls the player.
/// </summary>
public sealed class PlayerMotion(Player player)
{
    private Glide? _glide;
    private Pursuit? _pursuit;

    public Vector2 Position { get; private set; } = player.Position;

    /// <summary>The height above the ground while the player is thrown into the air.</summary>
    public float Height { get; private set; }

    public bool IsHeld { get; private set; }

    /// <summary>True while a player whom another computer controls is still running to the last reported position.</summary>
    public bool IsCatchingUp => _pursuit?.IsRunning == true;

    public StFacingAngle Facing => _pursuit?.Facing ?? player.FacingAngle;

    /// <summary>Moves the drawn player smoothly to the player's real position.</summary>
    /// <param name="snaps">True if a new movement that interrupts this one starts from the end of this one. Otherwise it starts from the
    /// point that has been reached.</param>
    public void GlideToPlayer(float seconds, float height = 0, EJOVEasingType easing = EJOVEasingType.kLinear, bool snaps = false)
    {
        Start(null, seconds, height, easing);
        if (snaps)
            _glide?.End = player.Position;
    }

    /// <summary>Moves the drawn player smoothly to the middle of the player's cell.</summary>
    public void GlideToCell(float seconds) => Start(player.TargetCoord.Center, seconds, 0, EJOVEasingType.kLinear);

    /// <summary>Keeps the drawn player in place for this time. Then the player jumps to the real position.</summary>
    public void Wait(float seconds) => Start(Position, seconds, 0, EJOVEasingType.kLinear);

    /// <summary>Keeps the drawn player in place until <see cref="Snap"/> is called.</summary>
    /// <param name="place">Where. Null for the place where the player is drawn now.</param>
    public void Hold(Vector2? place = null)
    {
        Position = place ?? _glide?.End ?? Position;
        (_glide, Height, IsHeld) = (null, 0, true);
    }

    /// <summary>
    /// Ends all movements, for example after the server has corrected the position. The player is drawn at the real position at once.
    /// </summary>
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
        Height = glide.Height * (1 - MathF.Abs(1 - 2 * share));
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

        /// <summary>The target. Null for the player's real position, which may change during the movement.</summary>
        public Vector2? To { get; init; }

        /// <summary>Where a new movement starts if it interrupts this one. Null for the point that has been reached.</summary>
        public Vector2? End { get; set; }
        public float Seconds { get; init; }
        public float Height { get; init; }
        public EJOVEasingType Easing { get; init; }
        public float Age { get; set; }
    }
}

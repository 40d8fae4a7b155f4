namespace Kiv.Simulation.Movement;

/// <summary>
/// Moves a player, who is a square here, up to the next point where the square touches or leaves a cell. Axis 0 is the one along which the
/// player mainly moves: x, or y if the axes are swapped.
/// </summary>
public readonly struct PlayerCenteredAdvancer
{
    /// <summary>A blocked player slides into the free row beside them if they are already this near to it.</summary>
    private const float SlideStart = 0.1f;

    private readonly GameCore _core;
    private readonly Player _player;
    private readonly float _half;
    private readonly bool _inTheAir;
    private readonly bool _uniform;
    private readonly bool _swapped;

    public PlayerCenteredAdvancer(GameCore core, Player player, bool swapped)
    {
        _core = core;
        _player = player;
        _half = player.AdvanceColliderSize / 2;
        _inTheAir = player.InTheAir;
        _uniform = Player.IsUniformMove(player);
        _swapped = swapped;
    }

    /// <summary>
    /// Moves the player straight on. Returns true when the move is over for this tick, because the player has
    /// no distance left or is blocked.
    /// </summary>
    public bool AdvanceHorz(ref float v0, ref float v1, ref float distance, bool canPush, bool positive)
    {
        var along = new Axis(v0, _half, positive ? 1 : -1);
        var across = new Axis(v1, _half, 1);
        var more = along.Edge == 1
            ? EnterNext(ref along, ref across, ref distance, canPush)
            : Walk(ref along, along.Edge == 2 ? along.Ahead(along.Next) : along.Ahead(along.Cell), ref distance);
        v0 = along.Centre;
        v1 = across.Centre;
        return !more;
    }

    /// <summary>Moves the player diagonally along a direction of length 1. Returns the same as <see cref="AdvanceHorz"/>.</summary>
    public bool AdvanceHorzVert(ref float v0, ref float v1, ref float distance, float direction0, float direction1, bool canPush)
    {
        var main = new Axis(v0, _half, direction0 > 0 ? 1 : -1);
        var other = new Axis(v1, _half, direction1 > 0 ? 1 : -1);
        var share = new Vector2(distance * direction0, distance * direction1);
        var more = (main.Edge == 1, other.Edge == 1) switch
        {
            (true, true) => EnterCorner(ref main, ref other, ref distance, share, canPush),
            (true, false) => EnterOnMainAxis(ref main, ref other, ref distance, share, canPush),
            (false, true) => EnterOnOtherAxis(ref main, ref other, ref distance, share),
            _ => Corner(ref main, ref other, ref distance, share, main.Target, other.Target),
        };
        v0 = main.Centre;
        v1 = other.Centre;
        return !more;
    }

    private bool EnterNext(ref Axis along, ref Axis across, ref float distance, bool canPush)
    {
        var side = across.State / 2;
        var ownFree = Ask(along.Next, across.Cell, along.Sign, onMainAxis: true, side, out var blocker);
        var sideFree = side == 0 || Ask(along.Next, across.Cell + side, along.Sign, onMainAxis: true, -side, out _);
        if (ownFree && sideFree)
            return Walk(ref along, along.Ahead(along.Next), ref distance);

        var place = across.Centre - across.Cell;
        var nearSide = side < 0 ? place < SlideStart : side > 0 && place > 1 - SlideStart;
        if (!_uniform)
        {
            Bump(-along.Sign, 0);
            if (ownFree || !Report(blocker, along.Sign, canPush, nearSide) || (sideFree && nearSide))
                _player.ClearPushing();
            return false;
        }

        // The cell ahead may be closed only because the player would touch a fence at its side. They can enter if they go
        // to the middle of the row first.
        if (ownFree || (side != 0 && Ask(along.Next, across.Cell, along.Sign, onMainAxis: true, 0, out _)))
        {
            across.Sign = -side;
            return Walk(ref across, across.Ahead(across.Cell), ref distance);
        }
        if (side != 0 && sideFree && nearSide)
        {
            across.Sign = side;
            return Walk(ref across, across.Inside(across.Next), ref distance);
        }
        if (!Report(blocker, along.Sign, canPush, nearSide))
            _player.ClearPushing();
        return false;
    }

    private bool EnterOnOtherAxis(ref Axis main, ref Axis other, ref float distance, Vector2 share)
    {
        if (AskBeside(other, main, onMainAxis: false, out _))
            return Corner(ref main, ref other, ref distance, share, main.Target, other.Inside(other.Next));
        if (_uniform)
            return Walk(ref main, main.Target, ref distance);
        Bump(0, -other.Sign);
        return Slide(ref main, main.Target, ref distance, share.X);
    }

    private bool EnterOnMainAxis(ref Axis main, ref Axis other, ref float distance, Vector2 share, bool canPush)
    {
        if (AskBeside(main, other, onMainAxis: true, out var blocker))
        {
            var target = other.Edge is 0 or -1 ? main.Ahead(main.Next) : main.Inside(main.Next);
            return Corner(ref main, ref other, ref distance, share, target, other.Target);
        }
        if (!_uniform)
        {
            Bump(-main.Sign, 0);
            return Slide(ref other, other.Target, ref distance, share.Y);
        }

        var place = other.Centre - other.Cell;
        var slide = other.Edge == -2 ? place < SlideStart : other.Edge == 2 && place > 1 - SlideStart;
        if (!Report(blocker, main.Sign, canPush, slide))
            return Walk(ref other, other.Target, ref distance);
        var more = WalkOrPush(ref other, other.Target, ref distance, share.Y);
        if (slide)
            _player.ClearPushing();
        return more;
    }

    private bool EnterCorner(ref Axis main, ref Axis other, ref float distance, Vector2 share, bool canPush)
    {
        // All these checks are always made, and in this order, because their answers are kept for the tick.
        var upOuter = Ask(main.Cell, other.Next, other.Sign, onMainAxis: false, main.Sign, out _);
        var up = Ask(main.Cell, other.Next, other.Sign, onMainAxis: false, 0, out _);
        var cornerUp = Ask(main.Next, other.Next, other.Sign, onMainAxis: false, -main.Sign, out _);
        var cornerAhead = Ask(main.Next, other.Next, main.Sign, onMainAxis: true, -other.Sign, out _);
        var aheadOuter = Ask(main.Next, other.Cell, main.Sign, onMainAxis: true, other.Sign, out _);
        var ahead = Ask(main.Next, other.Cell, main.Sign, onMainAxis: true, 0, out var blocker);
        var wayAhead = cornerAhead && aheadOuter;

        if (wayAhead && upOuter && cornerUp)
            return Corner(ref main, ref other, ref distance, share, main.Inside(main.Next), other.Inside(other.Next));

        if (!_uniform)
        {
            Bump(-main.Sign, 0);
            _player.ClearPushing();
            if (ahead && !(wayAhead && up))
                return Slide(ref main, main.Inside(main.Next), ref distance, share.X);
            return up && Slide(ref other, other.Inside(other.Next), ref distance, share.Y);
        }
        if (ahead && !(wayAhead && up))
            return Walk(ref main, main.Inside(main.Next), ref distance);
        if (!wayAhead && Report(blocker, main.Sign, canPush, canSlide: false))
            return up && WalkOrPush(ref other, other.Inside(other.Next), ref distance, share.Y);
        _player.ClearPushing();
        return up && Walk(ref other, other.Inside(other.Next), ref distance);
    }

    /// <summary>Whether the player can enter the next cell on one axis with the full width of the square.</summary>
    private bool AskBeside(in Axis into, in Axis across, bool onMainAxis, out TileObjectBase? blocker)
    {
        var side = across.State / 2;
        var free = onMainAxis
            ? Ask(into.Next, across.Cell, into.Sign, true, side, out blocker)
            : Ask(across.Cell, into.Next, into.Sign, false, side, out blocker);
        if (side == 0)
            return free;
        return (onMainAxis
            ? Ask(into.Next, across.Cell + side, into.Sign, true, -side, out blocker)
            : Ask(across.Cell + side, into.Next, into.Sign, false, -side, out blocker)) && free;
    }

    private bool Ask(int cell0, int cell1, int sign, bool onMainAxis, int offset, out TileObjectBase? blocker)
    {
        var direction = Direction(sign, onMainAxis);
        return _swapped
            ? _core.AdvanceChecker(cell1, cell0, direction, offset, _inTheAir, _player.IsIgnoreBubble, out blocker)
            : _core.AdvanceChecker(cell0, cell1, direction, offset, _inTheAir, _player.IsIgnoreBubble, out blocker);
    }

    private EDirectionType Direction(int sign, bool onMainAxis) => (onMainAxis != _swapped, sign > 0) switch
    {
        (true, true) => EDirectionType.kRight,
        (true, false) => EDirectionType.kLeft,
        (false, true) => EDirectionType.kUp,
        (false, false) => EDirectionType.kDown,
    };

    /// <summary>Reports the object in the way, which the player may push or kick. Returns false if there is nothing to report.</summary>
    private bool Report(TileObjectBase? blocker, int sign, bool canPush, bool canSlide)
    {
        if (blocker == null || !canPush)
            return false;
        _core.BlockedPlayer(_player, blocker, Direction(sign, onMainAxis: true), canSlide);
        return true;
    }

    private void Bump(int normal0, int normal1) =>
        _player.ApplyBump(_swapped ? new(normal1, normal0) : new(normal0, normal1));

    private bool Walk(ref Axis axis, float target, ref float distance)
    {
        _player.ClearPushing();
        return AdvanceTo(ref axis.Centre, ref distance, target, axis.Sign);
    }

    /// <summary>
    /// Moves the player sideways along an object. While they push it, they move only by this axis' share of the distance.
    /// </summary>
    private bool WalkOrPush(ref Axis axis, float target, ref float distance, float share) => _player.IsPushing
        ? AdvanceSlideTo(ref axis.Centre, ref distance, target, axis.Sign, share)
        : AdvanceTo(ref axis.Centre, ref distance, target, axis.Sign);

    private bool Slide(ref Axis axis, float target, ref float distance, float share)
    {
        _player.ClearPushing();
        return AdvanceSlideTo(ref axis.Centre, ref distance, target, axis.Sign, share);
    }

    private bool Corner(ref Axis main, ref Axis other, ref float distance, Vector2 share, float target0, float target1)
    {
        _player.ClearPushing();
        return AdvanceToCorner(ref main.Centre, ref other.Centre, ref distance, share, target0, target1);
    }

    /// <summary>Returns true if the target is reached and some distance is left.</summary>
    private static bool AdvanceTo(ref float centre, ref float distance, float target, int sign)
    {
        var end = centre + sign * distance;
        if (FloatUtil.EQ(end, target))
        {
            centre = target;
            return false;
        }
        if (sign * end < sign * target)
        {
            centre = end;
            return false;
        }
        distance = sign * (end - target);
        centre = target;
        return true;
    }

    /// <summary>Moves by this axis' share of the distance. The share of the other axis is lost.</summary>
    private static bool AdvanceSlideTo(ref float centre, ref float distance, float target, int sign, float share)
    {
        var whole = sign * share;
        var rest = whole;
        if (!AdvanceTo(ref centre, ref rest, target, sign))
            return false;
        distance *= rest / whole;
        return true;
    }

    /// <summary>Moves along a straight line until the player reaches the target of one axis.</summary>
    private static bool AdvanceToCorner(ref float centre0, ref float centre1, ref float distance, Vector2 share, float target0, float target1)
    {
        var slope = share.Y / share.X;
        var toCorner = (target1 - centre1) / (target0 - centre0);
        var first = share.X * share.Y > 0 ? toCorner >= slope : toCorner <= slope;
        return first
            ? AdvanceToLine(ref centre0, ref centre1, ref distance, share.X, share.Y, target0)
            : AdvanceToLine(ref centre1, ref centre0, ref distance, share.Y, share.X, target1);
    }

    private static bool AdvanceToLine(ref float lead, ref float follow, ref float distance, float leadShare, float followShare, float target)
    {
        var way = target - lead;
        if (FloatUtil.EQ(leadShare, way))
        {
            lead = target;
            follow += followShare;
            return false;
        }
        if (MathF.Abs(leadShare) < MathF.Abs(way))
        {
            lead += leadShare;
            follow += followShare;
            return false;
        }
        lead = target;
        follow += way * followShare / leadShare;
        distance *= (leadShare - way) / leadShare;
        return true;
    }

    /// <summary>Where the square is on one axis, and in which direction it moves.</summary>
    internal struct Axis
    {
        public float Centre;
        public int Sign;
        public readonly int Cell;
        /// <summary>Where the square is in its cell: ±1 if it touches a border, ±2 if it reaches over a border, 0 if neither.</summary>
        public readonly int State;
        private readonly float _half;

        public Axis(float centre, float half, int sign)
        {
            var whole = MathF.Round(centre);
            Centre = FloatUtil.EQ(centre, whole) ? whole : centre;
            Sign = sign;
            Cell = (int)MathF.Floor(Centre);
            _half = half;
            State = OffsetState(Centre, half);
        }

        public readonly int Next => Cell + Sign;

        /// <summary>
        /// Where the square is in its cell, seen in the direction of the move: 1 if it touches the next cell, 2 if it reaches into it, -2
        /// if it still reaches into the cell behind.
        /// </summary>
        public readonly int Edge => State * Sign;

        /// <summary>Where the step ends on this axis if the player enters no other cell, or is already partly in the next one.</summary>
        public readonly float Target => Edge switch
        {
            -2 => Inside(Cell),
            2 => Inside(Next),
            _ => Ahead(Cell),
        };

        /// <summary>Returns the centre of the square when its front touches the far border of the cell.</summary>
        public readonly float Ahead(int cell) => cell + 0.5f + Sign * (0.5f - _half);

        /// <summary>Returns the centre of the square when it has just come into the cell completely.</summary>
        public readonly float Inside(int cell) => cell + 0.5f - Sign * (0.5f - _half);

        private static int OffsetState(float centre, float half)
        {
            var floor = MathF.Floor(centre);
            var low = centre - half;
            if (FloatUtil.EQ(low, floor))
                return -1;
            if (low < floor)
                return -2;
            var ceiling = MathF.Ceiling(centre);
            var high = centre + half;
            if (FloatUtil.EQ(high, ceiling))
                return 1;
            return high > ceiling ? 2 : 0;
        }
    }
}

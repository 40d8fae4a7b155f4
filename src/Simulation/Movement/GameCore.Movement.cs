namespace Kiv.Simulation.World;

/// <summary>How players move over the board.</summary>
public abstract partial class GameCore
{
    /// <summary>How many seconds a player has to walk against a block to push it.</summary>
    public const float PUSH_MOVE_DURATION = 0.5f;

    /// <summary>How many seconds a player has to walk against a bubble to kick it.</summary>
    public const float PUSH_KICK_DURATION = 0.2f;

    private const int MaxSteps = 10;
    private const float SmallestMove = 0.0001f;

    /// <summary>
    /// Moves a player for one tick. If <paramref name="path"/> isn't null, adds the points through which the player comes.
    /// </summary>
    public void AdvancePlayer(Player player, float speed, float timeDelta, List<StAdvanceFragment>? path = null)
    {
        if (speed <= 0 || timeDelta <= 0)
            return;
        if (!player.CanMove)
        {
            player.ClearPushing();
            return;
        }
        if (!(Player.IsUniformMove(player) ? player.CheckUniformMove() : player.UpdateAcceleration(timeDelta)))
            return;

        if (AdvanceInCell(player, speed, ref timeDelta, out var horizontal, out var vertical))
            path?.Add(new(player.Position, CurrentTime - timeDelta, CurrentTime));
        if (horizontal == EDirectionType.kNone && vertical == EDirectionType.kNone)
            return;

        if (!InBounds(player.TargetCoord))
            player.Position = Vector2.Clamp(player.Position, Vector2.Zero, new(Width - 1, Height - 1));
        var last = player.TargetCoord;
        for (var i = 0; i < MaxSteps && !Advance(vertical, horizontal, player, speed, ref timeDelta); i++)
        {
            last = player.PostAdvance(last, force: false);
            path?.Add(new(player.Position, CurrentTime - timeDelta, CurrentTime));
        }
        player.PostAdvance(last, force: false);
        path?.Add(new(player.Position, CurrentTime, CurrentTime));
    }

    /// <summary>
    /// Finds the axes on which the player can't move at all, not even within the cells that they already touch.
    /// The move leaves these axes out.
    /// </summary>
    private bool AdvanceInCell(Player player, float speed, ref float timeDelta, out EDirectionType horizontal, out EDirectionType vertical)
    {
        var uniform = Player.IsUniformMove(player);
        var move = (uniform, player.Toward != EDirectionType.kNone) switch
        {
            (true, true) => player.FacingAngle.ToVector2() * speed,
            (true, false) => player.ExternalFlow,
            _ => player.Acceleration * speed,
        } * timeDelta;
        var angle = StFacingAngle.FromVector2(uniform ? move : player.Acceleration);
        angle.ToDirections(out horizontal, out vertical);
        if (horizontal == EDirectionType.kNone && MathF.Abs(move.X) > SmallestMove)
            horizontal = move.X > 0 ? EDirectionType.kRight : EDirectionType.kLeft;
        if (vertical == EDirectionType.kNone && MathF.Abs(move.Y) > SmallestMove)
            vertical = move.Y > 0 ? EDirectionType.kUp : EDirectionType.kDown;

        var half = player.AdvanceColliderSize / 2;
        var x = new PlayerCenteredAdvancer.Axis(player.Position.X, half, horizontal == EDirectionType.kRight ? 1 : -1);
        var y = new PlayerCenteredAdvancer.Axis(player.Position.Y, half, vertical == EDirectionType.kUp ? 1 : -1);
        var own = new StCellCoord(x.Cell, y.Cell);
        var isXClosed = horizontal != EDirectionType.kNone && IsClosed(player, x, own, horizontal, angle.CanPushHorz());
        var isYClosed = vertical != EDirectionType.kNone && IsClosed(player, y, own, vertical, angle.CanPushVert());
        if (!isXClosed && !isYClosed)
            return false;
        if (isXClosed)
        {
            horizontal = EDirectionType.kNone;
            move.X = 0;
        }
        if (isYClosed)
        {
            vertical = EDirectionType.kNone;
            move.Y = 0;
        }
        player.Position = new(x.Centre, y.Centre);
        timeDelta = move.Length() / speed;
        return true;
    }

    private bool IsClosed(Player player, in PlayerCenteredAdvancer.Axis axis, StCellCoord own, EDirectionType direction, bool canPush)
    {
        var cell = own;
        if (axis.Edge == 2)
            cell = own.Offset(direction);
        else if (axis.Edge == 1 || (axis.Edge == 0 && axis.Sign * (axis.Centre - axis.Cell) >= axis.Sign * 0.5f))
            return false;

        // An object on the player's own cell doesn't stop them. It may be a bubble that they have just placed.
        if (CanMoveThroughTile(cell, player.InTheAir, player.IsIgnoreBubble, out var blocker) || (blocker != null && cell == own))
            return false;
        if (!canPush)
            return true;
        if (blocker == null)
            player.ClearPushing();
        else
            BlockedPlayer(player, blocker, direction, canSlide: false);
        return true;
    }

    /// <summary>
    /// Moves the player to the next border between cells. Returns true when the move is over. Otherwise
    /// <paramref name="timeDelta"/> is the time that is left.
    /// </summary>
    private bool Advance(EDirectionType vertical, EDirectionType horizontal, Player player, float speed, ref float timeDelta)
    {
        // A sliding player may have been stopped in the step before, by a wall or by firm ground.
        if (Player.IsUniformMove(player) ? !player.CheckUniformMove() : player.Acceleration == Vector2.Zero)
            return true;
        var position = player.Position;
        bool finished;
        float distance;
        if (vertical == EDirectionType.kNone || horizontal == EDirectionType.kNone)
        {
            distance = StraightDistance(player, speed, timeDelta);
            var upright = horizontal == EDirectionType.kNone;
            var advancer = new PlayerCenteredAdvancer(this, player, swapped: upright);
            finished = upright
                ? advancer.AdvanceHorz(ref position.Y, ref position.X, ref distance, canPush: true, vertical == EDirectionType.kUp)
                : advancer.AdvanceHorz(ref position.X, ref position.Y, ref distance, canPush: true, horizontal == EDirectionType.kRight);
        }
        else
        {
            DiagonalMove(player, timeDelta, ref speed, out distance, out var angle, out var direction);
            var upright = IsVerticalFirst(player.FacingAngle.ToAngle(), vertical, horizontal);
            var advancer = new PlayerCenteredAdvancer(this, player, swapped: upright);
            finished = upright
                ? advancer.AdvanceHorzVert(ref position.Y, ref position.X, ref distance, direction.Y, direction.X, angle.CanPushVert())
                : advancer.AdvanceHorzVert(ref position.X, ref position.Y, ref distance, direction.X, direction.Y, angle.CanPushHorz());
        }
        player.Position = position;
        if (!finished)
            timeDelta = distance / speed;
        return finished;
    }

    /// <summary>Whether the vertical axis comes first. It does if the player looks more up or down than to the side.</summary>
    private static bool IsVerticalFirst(float facing, EDirectionType vertical, EDirectionType horizontal) =>
        (vertical == EDirectionType.kUp, horizontal == EDirectionType.kLeft) switch
        {
            (true, true) => facing > 315,
            (true, false) => facing < 45,
            (false, true) => facing < 225,
            (false, false) => facing > 135,
        };

    private static float StraightDistance(Player player, float speed, float timeDelta)
    {
        if (!Player.IsUniformMove(player))
            return speed * timeDelta * player.Acceleration.Length();
        var move = player.Toward == EDirectionType.kNone ? Vector2.Zero : player.Facing.ToVector2() * speed;
        return ((move + Flow(player)) * timeDelta).Length();
    }

    private static void DiagonalMove(Player player, float timeDelta, ref float speed, out float distance, out StFacingAngle angle, out Vector2 direction)
    {
        if (Player.IsUniformMove(player))
        {
            angle = player.FacingAngle;
            var move = player.Toward == EDirectionType.kNone ? Vector2.Zero : angle.ToVector2() * speed;
            move += Flow(player);
            speed = move.Length();
            distance = speed * timeDelta;
            direction = Vector2.Normalize(move);
            return;
        }
        angle = StFacingAngle.FromVector2(player.Acceleration);
        distance = player.Acceleration.Length() * speed * timeDelta;
        direction = Vector2.Normalize(player.Acceleration);
    }

    private static Vector2 Flow(Player player) => player.Riding.IsFlyingVehicle ? Vector2.Zero : player.ExternalFlow;

    /// <summary>
    /// Whether a player may enter the cell in this direction. <paramref name="offset"/> says on which side of the
    /// cell's centre line the player is.
    /// </summary>
    public bool AdvanceChecker(int x, int y, EDirectionType direction, int offset, bool inTheAir, bool ignoreBubble, out TileObjectBase? blocking)
    {
        blocking = null;
        var tile = TileAt(new StCellCoord(x, y));
        return tile != null && (tile.CanAdvanceInto(direction, offset, inTheAir, out blocking) || (ignoreBubble && blocking is Bubble));
    }

    /// <summary>Called while a player walks against an object. After some time this pushes a block or kicks a bubble.</summary>
    public void BlockedPlayer(Player player, TileObjectBase blocker, EDirectionType direction, bool canSlide)
    {
        player.UpdateAnyBlockedTimestamp(CurrentTimestamp);
        if (canSlide)
            return;
        var next = blocker.Coordinate.Offset(direction);
        if (blocker is Bubble bubble)
        {
            if (!Player.CanKickInGame(player))
                return;
            if (CanPlaceBubbleAt(next) != PlayerResultType.kSuccess)
            {
                player.ClearPushing();
                return;
            }
            if (!IsPressedFor(player, bubble, PUSH_KICK_DURATION))
                return;
            PerformKickBubble(player, bubble, direction);
            player.ClearPushing();
            return;
        }

        if (!blocker.CanMove || TileAt(next) is not { } tile || !tile.CanPushInto(direction) || IsOtherPlayerAt(player, next, blocker.CanPassAir))
            return;
        if (!IsPressedFor(player, blocker, PUSH_MOVE_DURATION))
            return;
        OnTileObjectPushDetermined(player, blocker, tile, direction);
        player.ClearPushing();
    }

    /// <summary>Called when a player has walked against a block for long enough, and the block can move.</summary>
    protected abstract void OnTileObjectPushDetermined(Player player, TileObjectBase tileObject, Tile to, EDirectionType direction);

    private bool IsPressedFor(Player player, TileObjectBase blocker, float duration)
    {
        player.PushAgainst(blocker.UID, CurrentTime);
        return CurrentTime >= player.PushingStart + duration;
    }

    /// <summary>Whether another player stands on the cell. A popped player waits on their cell but doesn't block it.</summary>
    public bool IsOtherPlayerAt(Player? excluded, StCellCoord coord, bool checkPassAir)
    {
        foreach (var player in Players)
        {
            if (player != excluded && player.TargetCoord == coord && !(checkPassAir && player.InTheAir)
                && player.State is not Player.PlayerDeadState)
                return true;
        }
        return false;
    }

    public virtual PlayerResultType SetPlayerPosition(Player player, Vector2 position) =>
        PerformSetPlayerPosition(player, position, player.FacingAngle, stopped: true, ignorePass: false);

    public virtual PlayerResultType SetPlayerPosition(Player player, Vector2 position, StFacingAngle angle) =>
        PerformSetPlayerPosition(player, position, angle, stopped: false, ignorePass: false);

    public PlayerResultType PerformSetPlayerPosition(Player? player, Vector2 position, StFacingAngle angle, bool stopped, bool ignorePass)
    {
        if (player == null || GetPlayerByUID(player.UID) != player)
            return PlayerResultType.kInvalidPlayer;
        var coord = new StCellCoord(position);
        if (float.IsNaN(position.X + position.Y) || TileAt(coord) is not { } tile)
            return PlayerResultType.kInvalidPosition;
        var last = player.TargetCoord;
        if (coord != last)
        {
            if (!ignorePass && !(player.InTheAir ? tile.CanPassAir : tile.CanPass))
                return PlayerResultType.kCannotPass;
            position = KeepClearOfClosedCells(player, position, coord);
        }

        player.Position = position;
        player.SetFacingAngle(angle, stopped);
        if (player.Toward == EDirectionType.kNone)
            player.ClearPushing();
        player.PostAdvance(last, force: true);
        return PlayerResultType.kSuccess;
    }

    private Vector2 KeepClearOfClosedCells(Player player, Vector2 position, StCellCoord coord)
    {
        var half = player.AdvanceColliderSize / 2;
        var clear = position;
        if (position.X - half <= coord.X && !CanMoveToCoord(coord.Offset(EDirectionType.kLeft), EDirectionType.kLeft, player.InTheAir))
            clear.X = coord.X + half;
        if (position.X + half >= coord.X + 1 && !CanMoveToCoord(coord.Offset(EDirectionType.kRight), EDirectionType.kRight, player.InTheAir))
            clear.X = coord.X + 1 - half;
        if (position.Y - half <= coord.Y && !CanMoveToCoord(coord.Offset(EDirectionType.kDown), EDirectionType.kDown, player.InTheAir))
            clear.Y = coord.Y + half;
        if (position.Y + half >= coord.Y + 1 && !CanMoveToCoord(coord.Offset(EDirectionType.kUp), EDirectionType.kUp, player.InTheAir))
            clear.Y = coord.Y + 1 - half;
        return clear;
    }

    /// <summary>A point on a player's way: where the player was and when, and the match time at which this was noted.</summary>
    public readonly record struct StAdvanceFragment(Vector2 Position, float Time, float CurrTime);
}

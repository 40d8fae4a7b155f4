namespace Kiv.Simulation.World;

/// <summary>A move that has arrived by UDP, packed into 64 bits.</summary>
#pragma warning disable PBN0013, PBN0014 // This type only marks how the move has arrived, and is never sent.
public sealed class UnpackedUDPSCMatchMove : SCMatchMove
#pragma warning restore PBN0013, PBN0014
{
    public UnpackedUDPSCMatchMove()
    {
    }

    public UnpackedUDPSCMatchMove(SCMatchMove source)
    {
        (id, ts, move) = (source.id, source.ts, source.move);
        if (source.ShouldSerializereason())
            reason = source.reason;
        if (source.ShouldSerializeserver_ts())
            server_ts = source.server_ts;
        if (source.ShouldSerializemseq())
            mseq = source.mseq;
    }
}

/// <summary>
/// Packs and unpacks moves, for the network and for replays. From the lowest bit on, a move has 21 bits for the match time in milliseconds,
/// 6 for the angle, 1 for standing still, 15 each for x and y, 5 for the player and 1 for being stuck.
/// </summary>
public static class NetworkUtil
{
    /// <summary>
    /// Stands for "no player". In a move from a client, it means the client's own player. Where a slot says who
    /// controls a player, it means the server.
    /// </summary>
    public const uint NoSlot = 31;

    private const int AngleShift = 21, StoppedShift = 27, XShift = 28, YShift = 43, PlayerShift = 58, StuckShift = 63;
    private const ulong TimeMask = (1 << 21) - 1, AngleMask = 63, PlaceMask = (1 << 15) - 1, PlayerMask = 31;

    /// <summary>Whether a computer on this device controls the player. Requests to the server must then name the player.</summary>
    public static bool CheckAI(this Player player) => player is { IsAI: true, Role.IsDrivenHere: true };

    public static CharacterMove CreateCharacterMove(Player player) =>
        new() { posX = player.Position.X, posY = player.Position.Y, dir = player.Toward.ToServer(), angle = player.FacingAngle.Value };

    public static CSMatchMove CreateMatchMove(Player player, uint gameTimestamp)
    {
        var move = new CSMatchMove { client_ts = gameTimestamp, move = CreateCharacterMove(player) };
        if (player.CheckAI())
            move.user_id = player.UID;
        return move;
    }

    public static ulong PackUDPMove(CSMatchMove move) => Pack(
        move.client_ts, move.ShouldSerializeuser_id() ? move.user_id : NoSlot, move.move.GetPosition(), move.move.angle, move.move.dir == Direction.NONE);

    public static ulong Pack(uint timestamp, uint uid, Vector2 position, int angle, bool isStopped) =>
        timestamp & TimeMask | ((uint)angle & AngleMask) << AngleShift | (isStopped ? 1ul : 0) << StoppedShift
        | PackPlace(position.X) << XShift | PackPlace(position.Y) << YShift | (uid & PlayerMask) << PlayerShift;

    public static UnpackedUDPSCMatchMove UnpackUDPMove(ulong packed)
    {
        var angle = (int)(packed >> AngleShift & AngleMask);
        var move = new UnpackedUDPSCMatchMove
        {
            ts = (uint)(packed & TimeMask),
            id = (uint)(packed >> PlayerShift & PlayerMask),
            move = new()
            {
                angle = angle,
                dir = (packed >> StoppedShift & 1) != 0 ? Direction.NONE : StFacingAngle.FromValue(angle).ToDirection().ToServer(),
                posX = UnpackPlace(packed >> XShift),
                posY = UnpackPlace(packed >> YShift),
            },
        };
        if (packed >> StuckShift != 0)
            move.reason = MoveReason.MR_STUCK;
        return move;
    }

    public static UnpackedUDPSCMatchMove UnpackUDPMoveWithAppendMseq(SCUDPMatchMove moves, int index)
    {
        var move = UnpackUDPMove(moves.packed_moves[index]);
        if (index < moves.mseq.Count)
            move.mseq = moves.mseq[index];
        return move;
    }

    private static ulong PackPlace(float cells) => (ulong)((cells + 1) * 500) & PlaceMask;

    private static float UnpackPlace(ulong bits) => (bits & PlaceMask) * 0.002f - 1;
}

/// <summary>Converts between the types of the match and those of the protocol.</summary>
public static class NetworkUtilExtensions
{
    public static Direction ToServer(this EDirectionType direction) => direction switch
    {
        EDirectionType.kLeft => Direction.Left,
        EDirectionType.kRight => Direction.Right,
        EDirectionType.kUp => Direction.Up,
        EDirectionType.kDown => Direction.Down,
        _ => Direction.NONE,
    };

    public static EDirectionType ToClient(this Direction direction) => direction switch
    {
        Direction.Left => EDirectionType.kLeft,
        Direction.Right => EDirectionType.kRight,
        Direction.Up => EDirectionType.kUp,
        Direction.Down => EDirectionType.kDown,
        _ => EDirectionType.kNone,
    };

    public static Position ToServer(this StCellCoord cell) => new() { x = (uint)cell.X, y = (uint)cell.Y };

    /// <summary>If the position is missing, returns a cell outside the board.</summary>
    public static StCellCoord ToClient(this Position? position) => position == null ? StCellCoord.InvalidCoord : new((int)position.x, (int)position.y);

    public static Vector2 GetPosition(this CharacterMove move) => new(move.posX, move.posY);

    public static StFacingAngle GetAngle(this CharacterMove move) => StFacingAngle.FromValue(move.angle);

    /// <summary>Returns the kind of rules for a mode, from the table of modes.</summary>
    public static EGameModeType ToGameType(this GameMode mode) => (EGameModeType?)GameModesTable.GetTableRow((int)mode)?.ModeType ?? EGameModeType.kScoring;
}

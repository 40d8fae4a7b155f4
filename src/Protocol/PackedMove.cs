namespace Kiv.Protocol;

/// <summary>
/// A move in one 64-bit word, as datagrams carry it. From the lowest bit: 21 time in ms, 6 angle, 1 standing,
/// 15 x and 15 y in steps of 0.002 cells from -1, 5 player, 1 stuck.
/// </summary>
public static class PackedMove
{
    private const uint NoUser = 31;
    private const float Steps = 500;

    public static ulong Pack(CSMatchMove move)
    {
        var standing = move.move.dir == Direction.NONE ? 1u : 0;
        var user = move.ShouldSerializeuser_id() ? move.user_id : NoUser;
        return Field(move.client_ts, 21, 0) | Field((uint)move.move.angle, 6, 21) | Field(standing, 1, 27)
            | Field(Position(move.move.posX), 15, 28) | Field(Position(move.move.posY), 15, 43) | Field(user, 5, 58);
    }

    /// <param name="angleToDirection">The direction of a player who moves facing that angle.</param>
    public static SCMatchMove Unpack(ulong word, Func<int, Direction> angleToDirection)
    {
        var angle = (int)Read(word, 6, 21);
        var move = new SCMatchMove
        {
            ts = Read(word, 21, 0),
            id = Read(word, 5, 58),
            move = new CharacterMove
            {
                angle = angle,
                dir = Read(word, 1, 27) == 1 ? Direction.NONE : angleToDirection(angle),
                posX = Read(word, 15, 28) / Steps - 1,
                posY = Read(word, 15, 43) / Steps - 1,
            },
        };
        if (Read(word, 1, 63) == 1)
            move.reason = MoveReason.MR_STUCK;
        return move;
    }

    private static uint Position(float cells) => (uint)Math.Max((cells + 1) * Steps, 0);

    // Cut to its width, so that no value spills into the next one.
    private static ulong Field(uint value, int width, int shift) => (value & ((1UL << width) - 1)) << shift;

    private static uint Read(ulong word, int width, int shift) => (uint)(word >> shift & ((1UL << width) - 1));
}

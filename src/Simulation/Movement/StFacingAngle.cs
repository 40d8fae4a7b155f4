namespace Kiv.Simulation.Movement;

/// <summary>The direction in which a player looks, in 36 steps of 10 degrees, clockwise from up.</summary>
public readonly record struct StFacingAngle
{
    /// <summary>If the input is less than this many degrees from an axis, the player moves along the axis.</summary>
    public const float InputLock = 20;

    private const int Steps = 36;
    private static readonly Vector2[] Vectors = CreateVectors();

    public static readonly StFacingAngle Up = new(0);
    public static readonly StFacingAngle Right = new(9);
    public static readonly StFacingAngle Down = new(18);
    public static readonly StFacingAngle Left = new(27);

    private StFacingAngle(int value) => Value = value;

    public int Value { get; }

    public static StFacingAngle FromValue(int value) => new(((value % Steps) + Steps) % Steps);

    /// <summary>Returns the axis if it is less than <paramref name="lockAngle"/> degrees away, or else the nearest step.</summary>
    public static StFacingAngle From360(float degrees, float lockAngle)
    {
        var axis = MathF.Round(degrees / 90) * 90;
        return MathF.Abs(degrees - axis) < lockAngle
            ? FromValue((int)(axis / 10))
            : FromValue((int)MathF.Round(degrees / 10));
    }

    public static StFacingAngle FromVector2(Vector2 vector, float lockAngle = InputLock)
    {
        var degrees = MathF.Atan2(vector.X, vector.Y) * (180 / MathF.PI);
        return From360(degrees < 0 ? degrees + 360 : degrees, lockAngle);
    }

    public static StFacingAngle FromDirectionType(EDirectionType direction) => direction switch
    {
        EDirectionType.kRight => Right,
        EDirectionType.kDown => Down,
        EDirectionType.kLeft => Left,
        _ => Up,
    };

    public StFacingAngle Opposite() => FromValue(Value + Steps / 2);

    public float ToAngle() => Value * 10;

    public Vector2 ToVector2() => Vectors[Value];

    public EDirectionType ToDirection() => Value switch
    {
        < 5 or > 31 => EDirectionType.kUp,
        <= 13 => EDirectionType.kRight,
        < 23 => EDirectionType.kDown,
        _ => EDirectionType.kLeft,
    };

    public void ToDirections(out EDirectionType horizontal, out EDirectionType vertical)
    {
        horizontal = Value is 0 or 18 ? EDirectionType.kNone : Value < 18 ? EDirectionType.kRight : EDirectionType.kLeft;
        vertical = Value is 9 or 27 ? EDirectionType.kNone : Value is > 9 and < 27 ? EDirectionType.kDown : EDirectionType.kUp;
    }

    /// <summary>Whether the direction is at most 20 degrees from left or right. Only then can a player push to the side.</summary>
    public bool CanPushHorz() => Value is >= 7 and <= 11 or >= 25 and <= 29;

    public bool CanPushVert() => Value is <= 2 or >= 16 and <= 20 or >= 34;

    private static Vector2[] CreateVectors()
    {
        var vectors = new Vector2[Steps];
        for (var i = 0; i < Steps; i++)
        {
            // The four axes have exact values, so that a player who walks straight never drifts.
            vectors[i] = i switch
            {
                0 => Vector2.UnitY,
                9 => Vector2.UnitX,
                18 => -Vector2.UnitY,
                27 => -Vector2.UnitX,
                _ => Vector2.Normalize(new(MathF.Sin(i * 10 * MathF.PI / 180), MathF.Cos(i * 10 * MathF.PI / 180))),
            };
        }
        return vectors;
    }
}

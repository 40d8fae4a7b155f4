namespace Kiv.Simulation.MonsterMode;

public static class MMMath
{
    /// <summary>Returns the vector with length 1. A zero vector stays zero.</summary>
    public static Vector2 Unit(this Vector2 vector) => vector.LengthSquared() > 1e-10f ? Vector2.Normalize(vector) : Vector2.Zero;

    public static Vector2 TurnClockwise(this Vector2 vector, float degrees)
    {
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(degrees));
        return new(vector.X * cos + vector.Y * sin, vector.Y * cos - vector.X * sin);
    }

    /// <summary>Returns the direction of an angle: 0 is right, 90 is up.</summary>
    public static Vector2 FromAngle(float degrees) => Vector2.UnitX.TurnClockwise(-degrees);

    public static Vector2 MoveToward(this Vector2 from, Vector2 to, float distance) =>
        Vector2.Distance(from, to) <= distance ? to : from + (to - from).Unit() * distance;

    public static float DistanceToLine(this Vector2 point, Vector2 start, Vector2 direction, float length) =>
        Vector2.Distance(point, start + direction * Math.Clamp(Vector2.Dot(point - start, direction), 0, length));

    /// <summary>Returns an entry of a list of thousandths, divided by 1000. If the list is too short, returns the fallback.</summary>
    internal static float Thousandths(this int[] list, int index, float fallback = 0) => index < list.Length ? list[index] / 1000f : fallback;

    internal static int Percent(this int[] perMilles, int index) => index < perMilles.Length ? perMilles[index] / 10 : 100;

    internal static bool Chance(this SimRandom random, float chance) => random.NextFloat() <= chance;

    internal static bool Roll(this SimRandom random, int percent) => random.Next(100) < percent;

    internal static float Between(this SimRandom random, float least, float most) => least + (most - least) * random.NextFloat();

    internal static T Pick<T>(this SimRandom random, IReadOnlyList<T> list) => list[random.Next(list.Count)];

    /// <summary>Returns the value plus what each filter adds. Every filter gets the original value.</summary>
    internal static T Boost<T>(this List<Func<T, T>> filters, T value) where T : INumber<T>
    {
        var sum = value;
        foreach (var filter in filters)
            sum += filter(value);
        return sum;
    }
}

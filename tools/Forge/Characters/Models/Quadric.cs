namespace Kiv.Forge.Characters.Models;

/// <summary>
/// Measures how far a vertex has moved from its original triangles. Besides x, y and z, colours count as dimensions too. After Garland and
/// Heckbert, "Simplifying surfaces with color and texture using quadric error metrics".
/// </summary>
public sealed class Quadric
{
    /// <summary>The dimensions: position, colour with alpha, and whether a picture shows.</summary>
    public const int Size = 8;

    private readonly double[] _square = new double[Size * (Size + 1) / 2];
    private readonly double[] _linear = new double[Size];
    private double _constant;

    public void Add(Quadric other)
    {
        for (var i = 0; i < _square.Length; i++)
            _square[i] += other._square[i];
        for (var i = 0; i < Size; i++)
            _linear[i] += other._linear[i];
        _constant += other._constant;
    }

    /// <summary>Adds the weighted distance from the plane through three points.</summary>
    public void AddPlane(ReadOnlySpan<double> a, ReadOnlySpan<double> b, ReadOnlySpan<double> c, double weight)
    {
        Span<double> first = stackalloc double[Size];
        Span<double> second = stackalloc double[Size];
        Direction(a, b, first);
        Direction(a, c, second);
        var shared = Dot(first, second);
        for (var i = 0; i < Size; i++)
            second[i] -= shared * first[i];
        Normalize(second);

        var (alongFirst, alongSecond, at) = (Dot(a, first), Dot(a, second), 0);
        for (var i = 0; i < Size; i++)
        {
            for (var j = i; j < Size; j++)
                _square[at++] += weight * ((i == j ? 1 : 0) - first[i] * first[j] - second[i] * second[j]);
            _linear[i] += weight * (alongFirst * first[i] + alongSecond * second[i] - a[i]);
        }
        _constant += weight * (Dot(a, a) - alongFirst * alongFirst - alongSecond * alongSecond);
    }

    public double Error(ReadOnlySpan<double> place)
    {
        var (sum, at) = (_constant, 0);
        for (var i = 0; i < Size; i++)
        {
            sum += 2 * _linear[i] * place[i] + _square[at++] * place[i] * place[i];
            for (var j = i + 1; j < Size; j++)
                sum += 2 * _square[at++] * place[i] * place[j];
        }
        return Math.Max(sum, 0);
    }

    private static void Direction(ReadOnlySpan<double> from, ReadOnlySpan<double> to, Span<double> result)
    {
        for (var i = 0; i < Size; i++)
            result[i] = to[i] - from[i];
        Normalize(result);
    }

    private static void Normalize(Span<double> values)
    {
        var length = Math.Sqrt(Dot(values, values));
        for (var i = 0; i < Size && length > 0; i++)
            values[i] /= length;
    }

    private static double Dot(ReadOnlySpan<double> a, ReadOnlySpan<double> b)
    {
        var sum = 0.0;
        for (var i = 0; i < Size; i++)
            sum += a[i] * b[i];
        return sum;
    }
}

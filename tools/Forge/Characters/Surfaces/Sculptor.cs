/*
 * Samples a solid's distance function on a cubic grid and builds a triangle mesh where the sign
 * changes. The static Sculpt runs one Sculptor per solid in parallel. Each instance fills
 * _distances, then AddPoint creates vertices and notes their indices in _points, and finally
 * AddQuads joins them into triangles. Describe also gives the vertices their bones and light, for
 * which it looks at the other solids in _all.
 */
using System.Numerics;
using Kiv.Forge.Characters.Solids;

namespace Kiv.Forge.Characters.Surfaces;

/// <summary>
/// Creates the mesh of a solid by surface nets. Each cell that the surface crosses gets one vertex, which is then moved onto the surface.
/// </summary>
public sealed class Sculptor
{
    private readonly Solid[] _all;
    private readonly Solid _solid;
    private readonly float _cell;
    private readonly int _size;
    private readonly Vector3 _corner;
    private readonly float[] _distances;
    private readonly int[] _points;
    private readonly Surface _surface;

    private Sculptor(Solid[] all, Solid solid, float cell)
    {
        (_all, _solid, _cell) = (all, solid, cell);
        // The grid must extend beyond the bounding sphere on both sides, or the mesh would be cut
        // open. With reach 0.25 and cell 0.02, there are 30 samples spanning 0.58, from 0.28
        // before the centre to 0.30 after it.
        _size = (int)(2 * solid.Reach / cell) + 5;
        _corner = solid.Centre - new Vector3(solid.Reach + cell * 1.5f);
        _distances = new float[_size * _size * _size];
        _points = new int[_distances.Length];
        _surface = new(solid, [], []);
    }

    /// <summary>Returns the surfaces of all solids of the figure, in order. Smaller cells give more triangles.</summary>
    public static IReadOnlyList<Surface> Sculpt(Figure figure, float cell = 0.02f)
    {
        var all = figure.Solids.ToArray();
        // Other solids are shaded and buried as if no headwear existed, while headwear itself is
        // compared with the whole figure.
        var bare = Array.FindAll(all, solid => !solid.IsHeadwear);
        var surfaces = new Surface[all.Length];
        Parallel.For(0, surfaces.Length, i =>
        {
            var solid = all[i];
            // Small solids get finer cells, down to 0.6 of the requested size. At the default
            // 0.02, a reach of 0.05 gives 0.015.
            var fine = MathF.Min(cell, MathF.Max(cell * 0.6f, solid.Reach * 0.3f * (cell / 0.02f)));
            // Each run writes only to its own place, so no lock is needed and the order of the
            // solids is kept.
            surfaces[i] = new Sculptor(solid.IsHeadwear ? all : bare, solid, fine).Sculpt();
        });
        return surfaces;
    }

    private Surface Sculpt()
    {
        // The distances must be complete first, because a cell also reads samples at higher
        // indices.
        Each(0, (x, y, z) => _distances[Index(x, y, z)] = _solid.Distance(_corner + new Vector3(x, y, z) * _cell));
        Array.Fill(_points, -1);
        // There is one cell fewer than samples in each direction, hence the margin of 1.
        Each(1, AddPoint);
        Each(1, AddQuads);
        return _surface;
    }

    private void Each(int margin, Action<int, int, int> visit)
    {
        for (var z = 0; z < _size - margin; z++)
            for (var y = 0; y < _size - margin; y++)
                for (var x = 0; x < _size - margin; x++)
                    visit(x, y, z);
    }

    private int Index(int x, int y, int z) => (z * _size + y) * _size + x;

    private float Corner(int x, int y, int z, int corner) => _distances[Index(x + (corner & 1), y + (corner >> 1 & 1), z + (corner >> 2))];

    private void AddPoint(int x, int y, int z)
    {
        var inside = 0;
        for (var i = 0; i < 8; i++)
            inside += Corner(x, y, z, i) < 0 ? 1 : 0;
        // With all corners on the same side, the cell gets no vertex and keeps its -1.
        if (inside is 0 or 8)
            return;
        _points[Index(x, y, z)] = _surface.Points.Count;
        _surface.Points.Add(Describe(_corner + (new Vector3(x, y, z) + Crossing(x, y, z)) * _cell));
    }

    /// <summary>The average of the points at which the surface cuts the cell's edges.</summary>
    private Vector3 Crossing(int x, int y, int z)
    {
        var (sum, count) = (Vector3.Zero, 0);
        for (var i = 0; i < 8; i++)
            for (var bit = 1; bit < 8; bit <<= 1)
            {
                // Each edge is visited only from its lower end, so none counts twice.
                if ((i & bit) != 0)
                    continue;
                var (a, b) = (Corner(x, y, z, i), Corner(x, y, z, i | bit));
                if (a < 0 == b < 0)
                    continue;
                // Distances of -0.01 and 0.03 give a share of 0.25. The signs differ here, so the
                // divisor can't be 0.
                sum += Vector3.Lerp(Place(i), Place(i | bit), a / (a - b));
                count++;
            }
        return sum / count;
    }

    private static Vector3 Place(int corner) => new(corner & 1, corner >> 1 & 1, corner >> 2);

    private SurfacePoint Describe(Vector3 position)
    {
        // Each step follows the normal by the remaining distance, but by at most half a cell, so
        // that a vertex can't jump far from its cell.
        for (var i = 0; i < 3; i++)
            position -= _solid.Normal(position) * Math.Clamp(_solid.Distance(position), -_cell / 2, _cell / 2);
        var point = new SurfacePoint(position, _solid.Normal(position)) { Pull = BonePull.At(_solid, position) };
        point.Open = Light.Openness(_all, point);
        point.Sky = Light.Sky(_all, point);
        // The cheap sphere test comes first. A point counts as buried only when deeper than 0.03,
        // which keeps some overlap at the seams.
        foreach (var other in _all)
            point.Buried |= other != _solid && Vector3.Distance(position, other.Centre) < other.Reach && other.Distance(position) < -0.03f;
        return point;
    }

    /// <summary>Adds a quad around each edge that the surface cuts. It connects the vertices of the four cells there.</summary>
    private void AddQuads(int x, int y, int z)
    {
        if (x == 0 || y == 0 || z == 0)
            return;
        var inside = _distances[Index(x, y, z)] < 0;
        if (inside != _distances[Index(x + 1, y, z)] < 0)
            AddQuad(!inside, (x, y, z), (x, y - 1, z), (x, y - 1, z - 1), (x, y, z - 1));
        // The cells around a y edge are listed in the opposite sense to those around x and z
        // edges, so the flag is reversed.
        if (inside != _distances[Index(x, y + 1, z)] < 0)
            AddQuad(inside, (x, y, z), (x - 1, y, z), (x - 1, y, z - 1), (x, y, z - 1));
        if (inside != _distances[Index(x, y, z + 1)] < 0)
            AddQuad(!inside, (x, y, z), (x - 1, y, z), (x - 1, y - 1, z), (x, y - 1, z));
    }

    private void AddQuad(bool turned, (int X, int Y, int Z) a, (int X, int Y, int Z) b, (int X, int Y, int Z) c, (int X, int Y, int Z) d)
    {
        int At((int X, int Y, int Z) cell) => _points[Index(cell.X, cell.Y, cell.Z)];
        if (turned)
            (b, d) = (d, b);
        AddTriangle(At(a), At(b), At(c));
        AddTriangle(At(a), At(c), At(d));
    }

    private void AddTriangle(int a, int b, int c)
    {
        // A triangle with even one visible corner stays, so no gap opens where solids meet. The
        // points remain in the list, which keeps the indices valid.
        if (_surface.Points[a].Buried && _surface.Points[b].Buried && _surface.Points[c].Buried)
            return;
        _surface.Triangles.AddRange([a, b, c]);
    }
}

/*
 * Reduces a triangle mesh to a wanted number of triangles by merging one vertex into a neighbour
 * at a time, the cheapest merge first. The constructor gathers an error quadric for each vertex
 * and queues the possible merges with their costs. Simplify takes steps from the queue, Collapse
 * carries them out and queues new ones around the merged vertex, and Result packs what is left. A
 * merge only rewires triangles and never changes vertex data. The lists in _around decide which
 * triangles still exist.
 */
using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Forge.Characters.Models;

/// <summary>Simplifies a mesh by collapsing the cheapest edges one at a time. The remaining vertices keep their attributes.</summary>
public sealed class Simplifier
{
    /// <summary>A complete change of colour counts as much as a move by this fraction of the figure's height.</summary>
    private const double ColourWeight = 0.06;

    private readonly MeshVertex[] _vertices;
    /// <summary>
    /// Entries are never removed, so an index stays valid as the triangle's number. The arrays are
    /// chunks made by the constructor, so Collapse can rewrite them in place without changing the
    /// caller's indices.
    /// </summary>
    private readonly List<int[]> _triangles = [];
    private readonly List<int>[] _around;
    private readonly double[][] _places;
    private readonly Quadric[] _quadrics;
    /// <summary>
    /// Counts the merges each vertex took part in. Ages only grow, so a queued sum equals the
    /// current sum only if neither end has changed since.
    /// </summary>
    private readonly int[] _age;
    private readonly PriorityQueue<(int From, int To, int Age), double> _queue = new();
    private int _count;

    private Simplifier(MeshVertex[] vertices, int[] indices)
    {
        _vertices = vertices;
        _around = [.. vertices.Select(_ => new List<int>())];
        _places = [.. vertices.Select(PlaceOf)];
        _quadrics = [.. vertices.Select(_ => new Quadric())];
        _age = new int[vertices.Length];
        foreach (var triangle in indices.Chunk(3))
            AddTriangle(triangle);
        // Needs all triangles, since an edge is open only if no other triangle shares it. Costs
        // come last, because they read the finished quadrics.
        AddOpenEdges();
        for (var corner = 0; corner < vertices.Length; corner++)
            Offer(corner);
    }

    public static (MeshVertex[] Vertices, int[] Indices) Simplify(MeshVertex[] vertices, int[] indices, int triangles)
    {
        var simplifier = new Simplifier(vertices, indices);
        // Most merges inside a surface remove two triangles, so the result can fall slightly below
        // the target. It stays above it if the queue runs empty first, because refused steps are
        // dropped.
        while (simplifier._count > triangles && simplifier._queue.TryDequeue(out var step, out _))
            if (step.Age == simplifier._age[step.From] + simplifier._age[step.To])
                simplifier.Collapse(step.From, step.To);
        return simplifier.Result();
    }

    private static double[] PlaceOf(MeshVertex vertex)
    {
        // Colour and texture use are extra coordinates beside the position, so one quadric
        // measures all of them. A channel of 255 becomes 0.06, and one of 0 stays 0.
        var place = new double[Quadric.Size];
        for (var i = 0; i < 3; i++)
            place[i] = vertex.Position[i];
        for (var i = 0; i < 4; i++)
            place[3 + i] = (vertex.Color >> 8 * i & 255) / 255.0 * ColourWeight;
        place[7] = vertex.Uv == FigureModel.Bare ? 0 : ColourWeight;
        return place;
    }

    private void AddTriangle(int[] corners)
    {
        // Triangles without area are kept as well, since they connect their neighbours.
        var area = Cross(corners).Length() / 2;
        foreach (var corner in corners)
        {
            _around[corner].Add(_triangles.Count);
            _quadrics[corner].AddPlane(_places[corners[0]], _places[corners[1]], _places[corners[2]], area);
        }
        _triangles.Add(corners);
        _count++;
    }

    /// <summary>Preserves boundary edges by adding a perpendicular constraint plane along each.</summary>
    private void AddOpenEdges()
    {
        // Edges are stored with their direction. Neighbours with the same winding run along a
        // shared edge in opposite directions, so a missing (b, a) marks (a, b) as open.
        var edges = new HashSet<(int, int)>(_triangles.SelectMany(corners => Enumerable.Range(0, 3).Select(i => (corners[i], corners[(i + 1) % 3]))));
        foreach (var corners in _triangles)
            for (var i = 0; i < 3; i++)
            {
                var (a, b) = (corners[i], corners[(i + 1) % 3]);
                var up = Cross(corners);
                // A triangle without area faces nowhere.
                if (edges.Contains((b, a)) || up == Vector3.Zero)
                    continue;
                up = Vector3.Normalize(up);
                // A third point straight above a, with a's colour, makes the plane stand upright
                // on the triangle. Moving along the border then costs little, and moving away from
                // it costs much.
                var above = (double[])_places[a].Clone();
                for (var j = 0; j < 3; j++)
                    above[j] += up[j];
                // The squared length has the unit of an area, so these planes weigh in on the same
                // scale as those of the triangles.
                var length = Vector3.DistanceSquared(_vertices[a].Position, _vertices[b].Position);
                _quadrics[a].AddPlane(_places[a], _places[b], above, length);
                _quadrics[b].AddPlane(_places[a], _places[b], above, length);
            }
    }

    private Vector3 Cross(int[] corners) => Cross(_vertices[corners[0]].Position, _vertices[corners[1]].Position, _vertices[corners[2]].Position);

    private static Vector3 Cross(Vector3 a, Vector3 b, Vector3 c) => Vector3.Cross(b - a, c - a);

    private IEnumerable<int> Neighbours(int corner) => _around[corner].SelectMany(triangle => _triangles[triangle]).Where(other => other != corner).Distinct();

    /// <summary>Adds the possible collapses of this vertex into its neighbours to the queue, sorted by cost.</summary>
    private void Offer(int corner)
    {
        foreach (var other in Neighbours(corner))
        {
            // The vertex disappears and the neighbour stays where it is, so both quadrics are
            // measured at the neighbour's place.
            var cost = _quadrics[corner].Error(_places[other]) + _quadrics[other].Error(_places[other]);
            // Makes it more expensive to join vertices that follow different bones, since joints need vertices at which they can bend.
            if (_vertices[corner].Bones != _vertices[other].Bones || _vertices[corner].Weights != _vertices[other].Weights)
                cost *= 1.5;
            _queue.Enqueue((corner, other, _age[corner] + _age[other]), cost);
        }
    }

    private void Collapse(int from, int to)
    {
        // A refused step is not tried again until a merge changes one of its ends and queues it
        // anew.
        if (_around[from].Count == 0 || TurnsOver(from, to))
            return;
        // Works on a copy, because removing a triangle below also shortens the list of this
        // vertex.
        foreach (var triangle in _around[from].ToArray())
        {
            var corners = _triangles[triangle];
            if (corners.Contains(to))
            {
                foreach (var corner in corners)
                    _around[corner].Remove(triangle);
                _count--;
                continue;
            }
            corners[Array.IndexOf(corners, from)] = to;
            _around[to].Add(triangle);
        }
        _around[from].Clear();
        // The remaining vertex inherits the planes, so later costs still count the distance to the
        // surface that was merged away.
        _quadrics[to].Add(_quadrics[from]);
        _age[from]++;
        _age[to]++;
        // The new ages make all queued steps of this vertex stale. Offer queues the steps away
        // from it, and Reoffer those towards it.
        Offer(to);
        foreach (var neighbour in Neighbours(to))
            Reoffer(neighbour, to);
    }

    private void Reoffer(int corner, int to) =>
        _queue.Enqueue((corner, to, _age[corner] + _age[to]), _quadrics[corner].Error(_places[to]) + _quadrics[to].Error(_places[to]));

    private bool TurnsOver(int from, int to)
    {
        // If the two had more than two neighbours in common, the surface would fold onto itself.
        if (Neighbours(from).Intersect(Neighbours(to)).Count() > 2)
            return true;
        foreach (var triangle in _around[from])
        {
            var corners = _triangles[triangle];
            if (corners.Contains(to))
                continue;
            var before = Cross(corners);
            var moved = corners.Select(corner => _vertices[corner == from ? to : corner].Position).ToArray();
            var after = Cross(moved[0], moved[1], moved[2]);
            // Refuses turns of more than about 78 degrees, whose cosine is 0.2. If either area is
            // zero, both sides are 0 and the triangle does not block the merge.
            if (Vector3.Dot(before, after) < 0.2f * before.Length() * after.Length())
                return true;
        }
        return false;
    }

    private (MeshVertex[] Vertices, int[] Indices) Result()
    {
        var numbers = new Dictionary<int, int>();
        var indices = new List<int>();
        for (var i = 0; i < _triangles.Count; i++)
        {
            // Collapse takes a removed triangle out of the lists of its corners, so asking the
            // first corner is enough.
            if (!_around[_triangles[i][0]].Contains(i))
                continue;
            foreach (var corner in _triangles[i])
            {
                // Numbers vertices by first use, which drops unused ones. Triangles (7, 2, 9) and
                // (2, 7, 4) become 0, 1, 2, 1, 0, 3. The vertices must follow in the same order,
                // so this relies on the keys being listed as they were added.
                numbers.TryAdd(corner, numbers.Count);
                indices.Add(numbers[corner]);
            }
        }
        return ([.. numbers.Keys.Select(corner => _vertices[corner])], [.. indices]);
    }
}

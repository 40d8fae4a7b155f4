using System.Numerics;
using Kiv.Client.View.Water;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.World;

namespace Kiv.Lab.Match;

/// <summary>Two linked bubbles on an empty board, over and over: placed, burning, marked, bursting, drying. Beside them a trap.</summary>
internal sealed class WaterScene : Component, IUpdate
{
    private const float Fuse = 2.4f, Pause = 1.4f;
    private const int Columns = 15, Rows = 9;

    private static readonly (StCellCoord Cell, int Team, int Reach)[] Placed = [(new(4, 4), 1, 4), (new(8, 4), 3, 3), (new(8, 6), 0, 2)];

    private readonly List<BubbleRenderer> _bubbles = [];
    private BurstRenderer _water = null!;
    private DangerRenderer _danger = null!;
    private float _time;

    [LabScene("Match/Water")]
    private static void Build(Host host)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#86DFE3");
        camera.Height = Rows + 1.7f;
        camera.Transform.Position = new Vector3(Columns / 2f, Rows / 2f, -40);

        var templates = new TemplateFactory(host.Resources, typeof(SpriteRenderer).Assembly);
        var scenery = templates.Create($"Ingame/Map/forest/deco/deco_{Columns}x{Rows}")!;
        scenery.Transform.Position = new Vector3(Columns / 2f, Rows / 2f, 384);
        for (var row = 0; row < Rows; row++)
            for (var column = 0; column < Columns; column++)
                Add("tile/floor_" + ((row + column) % 2 == 0 ? "a" : "b"), column + 0.5f, row + 0.5f, 3 * (row + 64));
        Add($"deco/light_{Columns}x{Rows}", Columns / 2f, Rows / 2f, 190);
        Add("object/rock", 4.5f, 7.5f, 20);
        Add("object/box", 9.5f, 6.5f, 17);
        Add("object/rock_2", 8.5f, 2.5f, 5);
        new SceneObject("Trap").Add<TrapRenderer>().Transform.Position = new Vector3(12.5f, 2.125f, 5);
        new SceneObject("Water").Add<WaterScene>();

        void Add(string sprite, float x, float y, float z)
        {
            var renderer = new SceneObject(sprite).Add<SpriteRenderer>();
            renderer.Sprite = host.Resources.Load<Sprite>("Ingame/Map/forest/" + sprite);
            renderer.Transform.Position = new Vector3(x, y, z);
        }
    }

    protected override void OnCreate()
    {
        _water = Object.Add<BurstRenderer>();
        _danger = Object.Add<DangerRenderer>();
        foreach (var (cell, team, _) in Placed)
        {
            var bubble = new SceneObject("Bubble").Add<BubbleRenderer>();
            bubble.Transform.Position = new Vector3(cell.Center, 3 * cell.Y - 0.85f);
            bubble.Team = team;
            _bubbles.Add(bubble);
        }
    }

    public void Update()
    {
        var before = _time;
        _time += Host.Clock.Delta;
        if (before == 0)
            foreach (var bubble in _bubbles)
            {
                bubble.Object.ActiveSelf = true;
                bubble.Light(Fuse, Fuse);
            }
        if (before < Fuse - DangerRenderer.Ahead && _time >= Fuse - DangerRenderer.Ahead)
            _danger.Show(Placed.SelectMany(Cells));
        if (before < Fuse && _time >= Fuse)
        {
            _water.Show(Placed.SelectMany(Cells));
            foreach (var bubble in _bubbles)
                bubble.Object.ActiveSelf = false;
        }
        if (_time > Fuse + Pause)
            _time = 0;
    }

    private static IEnumerable<StBurst> Cells((StCellCoord Cell, int Team, int Reach) bubble)
    {
        var source = new Source(bubble.Cell);
        yield return StBurst.CreateCenter(bubble.Cell, source, 0, piercing: false);
        foreach (var direction in new[] { EDirectionType.kLeft, EDirectionType.kRight, EDirectionType.kUp, EDirectionType.kDown })
            for (var step = 1; step <= bubble.Reach; step++)
            {
                var cell = bubble.Cell.Offset(direction, step);
                var stops = cell == new StCellCoord(4, 7) || cell == new StCellCoord(9, 6) || cell == new StCellCoord(8, 2);
                yield return new StBurst(cell, source, direction, stops ? EBurst.kBlocked : step == bubble.Reach ? EBurst.kEnd : EBurst.kNormal, 0, Piercing: false);
                if (stops)
                    break;
            }
    }

    private sealed record Source(StCellCoord Coordinate) : IExplosive
    {
        public uint UID => 0;
        public uint OwnerUID => 0;
        public uint ExplodeTimestamp { get; set; }
        public void AppendBurst(IGameWorld world, uint explodeTimestamp, List<IExplosive>? affected, List<StBurst> result) { }
        public void SetExploded(IGameWorld world) { }
    }
}

using System.Numerics;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;

namespace Kiv.Client.View.Modes;

/// <summary>An aeroplane that flies over the board from the left, and what it drops onto marked cells.</summary>
public sealed class DropPart : MatchPart
{
    private const float Beyond = 5;

    /// <summary>It lands so long before its item can be taken.</summary>
    private const float LandingSeconds = 0.2f;

    private readonly Sprite? _plane = MatchArt.Load("Ingame/mode/airplane");
    private readonly Sprite? _propeller = MatchArt.Load("Ingame/mode/airplane_propeller");
    private readonly Sprite? _shadow = MatchArt.Load("Ingame/mode/airplane_shadow");
    private readonly Sprite? _parachute = MatchArt.Load("Ingame/mode/parachute");
    private readonly Sprite? _mark = MatchArt.Load("Ingame/mode/drop_mark");
    private readonly List<Flight> _flights = [];

    public DropPart(MatchView view) : base(view) => Listen<AirPlaneStartEventData>(Start);

    /// <summary>Where something will come down.</summary>
    public IEnumerable<StCellCoord> Targets => _flights.SelectMany(flight => flight.Drops).Select(drop => drop.Coord);

    private float Speed => MathF.Max(1, Core.InGame.AirplaneSpeed);
    private float FallSeconds => Core.InGame.AirplaneItemDropDurationInMs * 0.001f;

    public override void Update(float delta)
    {
        for (var i = _flights.Count - 1; i >= 0; i--)
        {
            var flight = _flights[i];
            flight.Place += new Vector2(Speed * delta, 0);
            while (flight.Drops.TryPeek(out var drop) && drop.TimeToShoot <= Core.CurrentTime)
                Throw(flight.Place, flight.Drops.Dequeue());
            if (flight.Place.X >= flight.End)
                _flights.RemoveAt(i);
        }
    }

    public override void Draw(in Painter painter)
    {
        foreach (var flight in _flights)
        {
            var at = flight.Place + new Vector2(0, 0.08f * MathF.Sin(View.Time * 4));
            painter.Put(_shadow, flight.Place - new Vector2(-0.3f, 1.2f), Depth.Air + 0.5f);
            painter.Put(_plane, at, Depth.Air - 1);
            painter.Put(_propeller, at + new Vector2(0.85f, 0), new Vector2(1, MathF.Cos(View.Time * 40)), Depth.Air - 1, 1, 0, Look.Plain);
            foreach (var drop in flight.Drops)
                painter.Put(_mark, drop.Coord.Center, Depth.Marks, order: 3, scale: 1 + 0.06f * MathF.Sin(View.Time * 8));
        }
    }

    private void Start(AirPlaneStartEventData start)
    {
        if (!View.IsRecent(start) || start.DropItemList.Count == 0)
            return;
        View.PlaySound("airplane_flying");
        var open = View.Field.Open;
        var row = MathF.Min(Core.Height - 1, start.DropItemList[0].Coord.Y + 1) + 0.5f;
        _flights.Add(new Flight
        {
            Place = new Vector2(open.Left - 1, row), End = open.Right + Beyond,
                Drops = new Queue<AirPlaneStartEventData.StItemDrop>(start.DropItemList.OrderBy(drop => drop.TimeToShoot)),
        });
    }

    private void Throw(Vector2 from, AirPlaneStartEventData.StItemDrop drop)
    {
        View.PlaySound("airplane_item_drop");
        var seconds = MathF.Max(1 / 60f, drop.TimeToShoot + FallSeconds - Core.CurrentTime - LandingSeconds);
        View.Items.Throw(View.Items.SpriteOf(drop.ItemID), from, drop.Coord.Center, seconds, parachute: _parachute);
        View.Effects.Play(EEffect.Landing, drop.Coord, delay: seconds);
    }

    private sealed class Flight
    {
        public Vector2 Place { get; set; }
        public float End { get; init; }
        public required Queue<AirPlaneStartEventData.StItemDrop> Drops { get; init; }
    }
}

using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using static Kiv.Simulation.Events.AirPlaneStartEventData;

namespace Kiv.Client.Match;

/// <summary>
/// Draws an aeroplane that crosses the board from the right, and the boxes that it drops onto marked cells.
/// </summary>
public sealed class DropPart : MatchPart
{
    private const float Beyond = 5;

    /// <summary>In seconds. A box lands and opens so long before players can take its item.</summary>
    private const float OpenSeconds = 0.2f;

    private readonly Sprite? _plane = MatchArt.Load("Ingame/mode/airplane");
    private readonly Sprite? _propeller = MatchArt.Load("Ingame/mode/airplane_propeller");
    private readonly Sprite? _shadow = MatchArt.Load("Ingame/mode/airplane_shadow");
    private readonly Sprite? _parachute = MatchArt.Load("Ingame/mode/parachute");
    private readonly Sprite? _box = MatchArt.Load("Ingame/mode/drop_box");
    private readonly Sprite? _mark = MatchArt.Load("Ingame/mode/drop_mark");
    private readonly List<Flight> _flights = [];

    /// <summary>The seconds since the end of the match.</summary>
    private float _over;

    public DropPart(MatchView view) : base(view) => Listen<AirPlaneStartEventData>(Start);

    /// <summary>The boxes from their announcement until their items are on the board. Other classes only read this list.</summary>
    public List<Drop> Drops { get; } = [];

    /// <summary>The current positions of the aeroplanes.</summary>
    public IEnumerable<Vector2> Planes => _flights.Select(PlaceOf);

    /// <summary>The time of the match, which goes on after its end. So nothing stays in the air.</summary>
    private float Now => Core.CurrentTime + _over;

    private float Speed => MathF.Max(1, Core.InGame.AirplaneSpeed);
    private float FallSeconds => Core.InGame.AirplaneItemDropDurationInMs * 0.001f;

    /// <summary>
    /// Returns the start and the end of the flight. It leads over the row above the first drop, across the part of the board that is still
    /// in the safe zone.
    /// </summary>
    public (Vector2 Start, Vector2 End) DetermineAirplaneRoute(IReadOnlyList<StItemDrop> drops)
    {
        var (open, y) = (View.Field.Open, Math.Min(Core.Height - 1, drops[0].Coord.Y + 1) + 0.5f);
        return (new Vector2(open.Right - (View.Field.IsClosing ? 1 : 0), y), new Vector2(open.Left - Beyond, y));
    }

    public float FlightSeconds((Vector2 Start, Vector2 End) route) => Vector2.Distance(route.Start, route.End) / Speed;

    public override void Update(float delta)
    {
        if (View.Sight.IsOver)
            _over += delta;
        for (var i = _flights.Count - 1; i >= 0; i--)
            if (PlaceOf(_flights[i]).X <= _flights[i].End)
                _flights.RemoveAt(i);
        if (_over > 0 && _flights.Count == 0)
            Drops.RemoveAll(static drop => !drop.IsLaunched);
        for (var i = Drops.Count - 1; i >= 0; i--)
        {
            var drop = Drops[i];
            var age = (drop.IsLaunched ? Now : Core.CurrentTime) - drop.Item.TimeToShoot;
            if (age >= FallSeconds)
                Drops.RemoveAt(i);
            else if (age >= 0 && !drop.IsLaunched)
                Launch(drop);
            else if (age >= FallSeconds - OpenSeconds && !drop.HasLanded)
                Land(drop);
        }
    }

    public override void Draw(in Painter painter)
    {
        var mirrored = new Vector2(-1, 1);
        foreach (var flight in _flights)
        {
            var at = PlaceOf(flight) + new Vector2(0, 0.08f * MathF.Sin(View.Time * 4));
            painter.Put(_shadow, PlaceOf(flight) + new Vector2(0.3f, -1.2f), mirrored, Depth.Air + 0.5f, 0, 0, Look.Plain);
            painter.Put(_plane, at, mirrored, Depth.Air - 1, 0, 0, Look.Plain);
            painter.Put(_propeller, at - new Vector2(0.85f, 0), new Vector2(1, MathF.Cos(View.Time * 40)), Depth.Air - 1, 1, 0, Look.Plain);
        }
        foreach (var drop in Drops)
            Draw(painter, drop);
    }

    private void Draw(in Painter painter, Drop drop)
    {
        var target = drop.Item.Coord.Center;
        if (!drop.IsLaunched)
            painter.Put(_mark, target, Depth.Marks, order: 3, scale: 1 + 0.06f * MathF.Sin(View.Time * 8));
        if (drop.HasLanded)
            painter.Put(View.Items.SpriteOf(drop.Item.ItemID), target, Depth.Air);
        if (!drop.IsLaunched || drop.HasLanded)
            return;
        var done = Math.Clamp((Now - drop.Item.TimeToShoot) / MathF.Max(1 / 60f, FallSeconds - OpenSeconds), 0, 1);
        var at = ItemPart.Arc(drop.From, target, done, 0.5f, 1);
        var swing = 9 * MathF.Sin(View.Time * 4 + target.X);
        painter.Put(Art.Item("shadow_00"), target + ItemPart.ShadowPlace, Depth.Marks, order: 4, scale: done);
        painter.Put(_parachute, at + new Vector2(0, 0.15f), Depth.Air, scale: MathF.Min(1, 5 * done), turn: swing);
        painter.Put(_box, at, Depth.Air, order: 1, turn: swing);
    }

    private Vector2 PlaceOf(Flight flight) => flight.Start - new Vector2(Speed * (Now - flight.Since), 0);

    private void Start(AirPlaneStartEventData start)
    {
        if (!View.IsRecent(start) || start.DropItemList.Count == 0)
            return;
        var (entry, exit) = DetermineAirplaneRoute(start.DropItemList);
        _flights.Add(new Flight(entry, exit.X, Core.CurrentTime));
        // Lower rows come last, so that their marks cover those above. Some items may be due after the end of the flight. They are thrown from the
        // end point, so that they always arrive.
        foreach (var item in start.DropItemList.OrderByDescending(static item => item.Coord.Y))
            Drops.Add(new Drop(item, entry with { X = Math.Clamp(entry.X - Speed * (item.TimeToShoot - Core.CurrentTime), exit.X, entry.X) }));
    }

    private void Launch(Drop drop)
    {
        drop.IsLaunched = true;
        View.PlaySound("airplane_item_drop");
    }

    private void Land(Drop drop)
    {
        drop.HasLanded = true;
        View.Effects.Play(EEffect.Landing, drop.Item.Coord);
        View.Effects.Play(EEffect.ObjectBreak, drop.Item.Coord);
    }

    public sealed class Drop(StItemDrop item, Vector2 from)
    {
        public StItemDrop Item => item;

        /// <summary>The position of the aeroplane when it drops the box.</summary>
        public Vector2 From => from;
        public bool IsLaunched { get; internal set; }
        public bool HasLanded { get; internal set; }
    }

    private readonly record struct Flight(Vector2 Start, float End, float Since);
}

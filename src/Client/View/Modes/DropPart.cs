using System.Numerics;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;

namespace Kiv.Client.View.Modes;

/// <summary>An aeroplane that flies over the board from the right, and the presents that it throws onto marked cells.</summary>
public sealed class DropPart : MatchPart
{
    private const float Beyond = 5;

    /// <summary>A present opens so long before its item lies there.</summary>
    private const float OpeningSeconds = 0.2f;

    private readonly Sprite? _plane = MatchArt.Load("Ingame/effect/airplane");
    private readonly Sprite? _shadow = MatchArt.Load("Ingame/effect/airplane_shadow");
    private readonly Sprite? _present = MatchArt.Load("Ingame/effect/present");
    private readonly Sprite? _mark = MatchArt.Load("Ingame/mark/drop");
    private readonly List<Flight> _flights = [];

    public DropPart(MatchView view) : base(view) => Listen<AirPlaneStartEventData>(Start);

    private float Speed => MathF.Max(1, Core.InGame.AirplaneSpeed);
    private float FallSeconds => Core.InGame.AirplaneItemDropDurationInMs * 0.001f;

    public override void Update(float delta)
    {
        for (var i = _flights.Count - 1; i >= 0; i--)
        {
            var flight = _flights[i];
            flight.Place -= new Vector2(Speed * delta, 0);
            while (flight.Drops.TryPeek(out var drop) && drop.TimeToShoot <= Core.CurrentTime)
                Throw(flight.Place, flight.Drops.Dequeue());
            if (flight.Place.X <= flight.End)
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
            Place = new Vector2(open.Right, row), End = open.Left - Beyond, Drops = new Queue<AirPlaneStartEventData.StItemDrop>(start.DropItemList.OrderBy(drop => drop.TimeToShoot)),
        });
    }

    private void Throw(Vector2 from, AirPlaneStartEventData.StItemDrop drop)
    {
        View.PlaySound("airplane_item_drop");
        var seconds = MathF.Max(1 / 60f, drop.TimeToShoot + FallSeconds - Core.CurrentTime - OpeningSeconds);
        View.Items.Throw(_present ?? View.Items.SpriteOf(drop.ItemID), from, drop.Coord.Center, seconds);
        View.Effects.Play(EEffect.Landing, drop.Coord, delay: seconds);
    }

    private sealed class Flight
    {
        public Vector2 Place { get; set; }
        public float End { get; init; }
        public required Queue<AirPlaneStartEventData.StItemDrop> Drops { get; init; }
    }
}

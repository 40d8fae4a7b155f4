namespace Kiv.Simulation.MonsterMode;

/// <summary>The dangers that a player could see coming. Rates each possible move by them.</summary>
internal sealed class MMDangers(SimRandom random, float attention)
{
    /// <summary>A move with this rating or a higher one will probably get the hero hurt.</summary>
    public const float Hit = 20;

    private const float ReactionTime = 0.25f;
    private const float Margin = 0.2f;
    private const float Foresight = 0.1f;
    private const int Glances = 5;

    private readonly List<Danger> _all = [];

    public void LookAt(MMGameLevel level)
    {
        _all.Clear();
        foreach (var thing in level.Things)
            if (thing.Age >= ReactionTime && random.Chance(attention))
                Note(thing);
    }

    public float Rate(MMPlayer hero, Vector2 move)
    {
        var (rating, position, board) = (0f, hero.Position, hero.GameLevel.Board);
        for (var glance = 1; glance <= Glances && _all.Count > 0; glance++)
        {
            var step = board.CalcMovePos(position, move * hero.MoveSpeed, Foresight) - position;
            position = board.Slide(position, step, MMPlayer.BodyRadius, hero.Passage, out _);
            foreach (var danger in _all)
            {
                var start = danger.Position + danger.Velocity * (glance * Foresight);
                var depth = danger.Radius + hero.HitBoxRadius + Margin - position.DistanceToLine(start, danger.Direction, danger.Length);
                if (depth > 0)
                    rating += danger.IsWarning ? 1 + depth * 3 : depth * Hit / Margin / 2;
            }
        }
        return rating;
    }

    private void Note(MMThing thing)
    {
        switch (thing)
        {
            case MMBulletBasic { IsDestroyed: false, Traits.Owner: MMMonster } bullet:
                _all.Add(new(bullet.Position, bullet.Radius, IsWarning: false, bullet.Velocity));
                break;
            case MMBulletMeteor { IsDestroyed: false } meteor:
                _all.Add(new(meteor.Position, meteor.Radius));
                break;
            // Nothing marks where something will land. A player only sees it when it comes down.
            case MMBulletCannonball { IsDestroyed: false, Progress: > 0.5f } ball:
                _all.Add(new(ball.Target, ball.Reach));
                break;
            case MMZone zone:
                _all.Add(new(zone.Position, zone.Radius, Direction: zone.Direction, Length: zone.Length));
                break;
            case MMMonster { JumpProgress: > 0.5f, State: MMMStateLeap jump } jumper:
                _all.Add(new(jump.Target, jumper.HitBoxRadius));
                break;
            case MMMonster { CanBeHit: true } monster:
                _all.Add(new(monster.Position, monster.HitBoxRadius, IsWarning: false, (monster.Position - monster.PreviousPosition) / MMRun.StepTime));
                if (monster.State is MMMStateDash { IsWindingUp: true } dash && dash.StartDashTime - monster.GameLevel.Time < 0.5f)
                    _all.Add(new(monster.Position, monster.HitBoxRadius, Direction: dash.DashVector, Length: dash.DashRange));
                break;
        }
    }

    /// <summary>A dangerous area: a circle that may move, or a line with round ends.</summary>
    /// <param name="IsWarning">Whether the danger is only announced. The hero can still cross the area.</param>
    private readonly record struct Danger(
        Vector2 Position, float Radius, bool IsWarning = true, Vector2 Velocity = default, Vector2 Direction = default, float Length = 0);
}

namespace Kiv.Simulation.Referee;

/// <summary>
/// The mode with worms, of which there are as many as players. Water traps a worm. The player who then touches it gets a point and a gift.
/// Now and then a purple worm comes, which is worth more and can be taken without water.
/// </summary>
internal sealed class Worms : ModeRule
{
    private const int Worm = 1000;
    private const int PurpleWorm = 2000;
    private const int PurpleValue = 3;

    /// <summary>How many cells a new worm must be away from all players.</summary>
    private const int SpawnDistance = 3;

    private readonly SingleGameCore _core;
    private readonly Scoreboard? _scores;
    private readonly Loot _loot;
    private int _sincePurple;

    /// <param name="scores">Null in modes that count other points.</param>
    public Worms(SingleGameCore core, Scoreboard? scores, Loot loot)
    {
        (_core, _scores, _loot) = (core, scores, loot);
        core.Events.RegisterEventCallback<InvokeBurstEventData>(OnBurst);
        core.Events.RegisterEventCallback<ReqTouchMonsterEventData>(OnTouch);
    }

    public override void Update(float timeDelta)
    {
        if (_core.Monsters.Count < _core.PlayerCount)
            TrySpawn();
        foreach (var worm in _core.Monsters)
        {
            if (worm is { State: Monster.EMonsterState.kWalk, NextMoveTime: null })
                SendOn(worm);
        }
    }

    /// <summary>Returns false if the tile that was picked is too near to a player.</summary>
    public bool TrySpawn()
    {
        if (_core.FindRandomEmptyTile(1) is not [var tile]
            || _core.Players.Exists(player => StCellCoord.CalcBetweenCellCount(player.TargetCoord, tile.Coordinate) < SpawnDistance))
            return false;
        var isPurple = _sincePurple >= _core.GameModeConfig.WormPurpleGauge;
        _sincePurple = isPurple ? 0 : _sincePurple;
        _core.SpawnMonster(UIDHolder.NewLocalUID(_core, UIDBase.Monster), isPurple ? PurpleWorm : Worm, tile.Coordinate, EDirectionType.kDown,
            _core.CurrentTimestamp + _core.GameModeConfig.WormGenTime);
        return true;
    }

    /// <summary>Sends the worm to a free neighbouring cell. It turns back only in a dead end.</summary>
    private void SendOn(Monster worm)
    {
        var (here, back) = (new StCellCoord(worm.Position), worm.FacingAngle.ToDirection().Opposite());
        var ways = DirectionExtension.FourDirections.ToArray()
            .Where(way => _core.TileAt(here.Offset(way))?.CanAdvanceInto(way, 0, inTheAir: false, out _) == true).ToList();
        if (ways.Count > 1)
            ways.Remove(back);
        var direction = ways.Count > 0 ? ways[_core.Environment.Random.Next(ways.Count)] : back;
        var to = ways.Count > 0 ? here.Offset(direction) : here;
        var arrival = _core.CurrentTimestamp + _core.GameModeConfig.WormMoveSpeed;
        _core.UpdateMonsterMove(worm.UID, direction, to.Center, arrival);
        _core.Events.SendEvent(new MonsterMoveEventData(worm, direction, to, arrival));
    }

    private void OnBurst(InvokeBurstEventData water)
    {
        foreach (var worm in _core.Monsters)
        {
            var cell = new StCellCoord(worm.Position);
            if (worm.State is Monster.EMonsterState.kWalk or Monster.EMonsterState.kStand
                && water.BurstList.Any(burst => burst.Coordinate == cell && burst.BurstType is EBurst.kNormal or EBurst.kEnd))
                _core.BubbledMonster(worm.UID);
        }
    }

    private void OnTouch(ReqTouchMonsterEventData touch)
    {
        var worm = touch.Monster;
        if (worm.State == Monster.EMonsterState.kDeath)
            return;
        _core.KillMonster(worm.UID);
        _sincePurple += worm.MonsterID == PurpleWorm ? 0 : 1;
        _scores?.AddScore(touch.Player, worm.MonsterID == PurpleWorm ? PurpleValue : 1);
        _core.Events.SendEvent(new MonsterKilledEventData(worm, _loot.DropGift(worm.Position)));
    }
}

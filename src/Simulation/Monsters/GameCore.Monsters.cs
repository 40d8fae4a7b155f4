namespace Kiv.Simulation.World;

/// <summary>The monsters on the board. The judge creates and moves them.</summary>
public abstract partial class GameCore
{
    private readonly List<Monster> _monsters = [];

    /// <summary>The monsters, in the order in which they appeared.</summary>
    public IReadOnlyList<Monster> Monsters => _monsters;

    public Monster SpawnMonster(uint uid, int monsterId, StCellCoord cell, EDirectionType direction, long moveTime)
    {
        var monster = new Monster(this, uid, monsterId, cell);
        monster.ReserveNextMove(direction, monster.Position, moveTime);
        _monsters.Add(monster);
        Events.SendEvent(new SpawnMonsterEventData(monster));
        return monster;
    }

    public void UpdateMonsterMove(uint uid, EDirectionType direction, Vector2 position, long time) =>
        FindMonster(uid)?.ReserveNextMove(direction, position, time);

    public void KillMonster(uint uid) => FindMonster(uid)?.SwitchState(Monster.EMonsterState.kDeath);

    public void BubbledMonster(uint uid) => FindMonster(uid)?.SwitchState(Monster.EMonsterState.kLock);

    /// <summary>Takes a monster off the board, and lets the view know.</summary>
    public void RemoveMonster(Monster monster)
    {
        if (_monsters.Remove(monster))
            Events.SendEvent(new RemoveMonsterEventData(monster));
    }

    /// <summary>Called when a player touches a monster. In an online match this sends a report to the server.</summary>
    public virtual void TouchMonster(Player player, Monster monster)
    {
    }

    private void UpdateMonsters(float timeDelta)
    {
        // Monsters that are gone are removed during the loop, so it goes backwards.
        for (var i = _monsters.Count - 1; i >= 0; i--)
            _monsters[i].Update(timeDelta);
    }

    /// <summary>Checks whether the player touches a monster. This is called in every tick while the player isn't trapped.</summary>
    public void CheckMonsterTouch(Player player)
    {
        if (_monsters.Count == 0 || !player.CanInteraction)
            return;
        foreach (var monster in _monsters)
        {
            var reach = player.TouchColliderRadius + Monster.TouchColliderRadius;
            if (!monster.CanBeTouched || Vector2.DistanceSquared(player.Position, monster.Position) >= reach * reach)
                continue;
            monster.TriggerTouch();
            TouchMonster(player, monster);
        }
    }

    private Monster? FindMonster(uint uid) => _monsters.Find(monster => monster.UID == uid);
}

/*
 * Summons in two phases, so that the hero sees where monsters will appear. PlaceMarks fills
 * _marks, and after a pause Act spawns one monster at each mark. RemoveMarks empties the list
 * after the spawning and again on exit, so an interrupted summon leaves no marks on the floor.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A mark on the floor, where a summoned monster is about to appear.</summary>
public sealed class MMSummonMark(MMGameLevel level, Vector2 position, int monsterID) : MMThing(level, position)
{
    public int MonsterID { get; } = monsterID;
}

/// <summary>The monster marks cells, anywhere or in a ring round the hero, and summons monsters there.</summary>
public sealed class MMMStateSummon(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly float[] _delays = [row.Times[0] / 1000f, row.Times[1] / 1000f, row.Times[2] / 1000f];
    /// <summary>
    /// Zero turns the ring off, and then any passable cell will do.
    /// </summary>
    private readonly float _rangeFromPlayer = row.Flags[0] ? row.Ranges[0] / 1000f : 0;
    private readonly List<MMSummonMark> _marks = [];

    internal override IEnumerable<float> Act()
    {
        Self.LockHitAnimation = true;
        yield return _delays[0];
        PlaceMarks();
        yield return _delays[1];
        GameLevel.PlaySound("skill_pet_common");
        foreach (var mark in _marks)
            if (GameLevel.Spawn(mark.MonsterID, mark.Position) is { } monster)
                GameLevel.Report(new MMEffect("summon", mark.Position, monster.HitBoxRadius));
        RemoveMarks();
        yield return _delays[2];
        Self.SetState(NextState());
    }

    internal override void ExitState()
    {
        base.ExitState();
        RemoveMarks();
    }

    private void PlaceMarks()
    {
        var (air, ground) = (GetRandomPositions(EMMPassage.All), GetRandomPositions(EMMPassage.None));
        // Fliers and walkers draw from separate lists. The remainder reuses places when they run
        // out: with 2 places, index 2 gets the first again. An ID without a table row or a place
        // is skipped.
        foreach (var (i, id) in Row.MonsterIDs.Index())
            if (MMMonsterTable.GetTableRow(id) is { } monster && (monster.MovementType == (int)EMMMonsterMovementType.kFlying ? air : ground) is [_, ..] places)
                _marks.Add(GameLevel.Add(new MMSummonMark(GameLevel, places[i % places.Count], id)));
    }

    private void RemoveMarks()
    {
        _marks.ForEach(mark => mark.Remove());
        _marks.Clear();
    }

    private List<Vector2> GetRandomPositions(EMMPassage passage)
    {
        // The ring is one unit wide: a range of 3 accepts centres from 2.5 to 3.5 away from the
        // hero.
        List<Vector2> places =
        [
            .. from cell in GameLevel.Board.Cells
               where GameLevel.Board.IsPassable(cell, passage)
               where _rangeFromPlayer <= 0 || Math.Abs(Vector2.Distance(cell.Center, Player.Position) - _rangeFromPlayer) <= 0.5f
               select cell.Center,
        ];
        // Callers take places by index, so the shuffle is what makes them random.
        Random.Shuffle(places);
        return places;
    }
}

/*
 * Spawns a monster on a one-row board and checks its state and position just before and just after
 * each time limit, with moves given in match time as milliseconds.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Simulation.Monsters;
using Xunit;

namespace Kiv.Simulation.Tests.Monsters;

public class MonsterTests
{
    private const int OpenKind = 2000;

    [Fact]
    public void A_monster_arrives_on_time_and_not_beyond()
    {
        var match = TestMatch.On("....A");
        var monster = match.Core.SpawnMonster(400001, OpenKind, new StCellCoord(0, 0), EDirectionType.kRight, moveTime: 2000);
        match.Run(1.9f);
        Assert.Equal((Monster.EMonsterState.kStand, new Vector2(0.5f, 0.5f)), (monster.State, monster.Position));
        match.Run(0.2f);
        Assert.Equal(Monster.EMonsterState.kWalk, monster.State);

        // The clock stands at 2.1 seconds, so the two cells take one second: halfway after 0.5,
        // and exactly on the target once 3.1 has passed.
        match.Core.UpdateMonsterMove(monster.UID, EDirectionType.kUp, new Vector2(2.5f, 0.5f), time: 3100);
        match.Run(0.5f);
        Assert.Equal(1.5f, monster.Position.X, 0.05f);
        match.Run(0.6f);
        Assert.Equal(new Vector2(2.5f, 0.5f), monster.Position);
    }

    [Fact]
    public void A_blocked_monster_turns_back_and_a_trapped_one_gets_out()
    {
        var match = TestMatch.On(".#..A");
        var monster = match.Core.SpawnMonster(400001, 1, new StCellCoord(0, 0), EDirectionType.kRight, moveTime: 1600);
        match.Run(1.7f);
        // The target is the wall's cell. Without the wall, 0.6 of the one-second way would put the
        // monster at 1.1, in cell 1.
        match.Core.UpdateMonsterMove(monster.UID, EDirectionType.kUp, new Vector2(1.5f, 0.5f), time: 2700);
        match.Run(0.6f);
        Assert.Equal(0, new StCellCoord(monster.Position).X);

        match.Core.BubbledMonster(monster.UID);
        Assert.True(monster.CanBeTouched);
        // The bubble holds for about 4 seconds: still locked at 3.9, walking at 4.2.
        match.Run(3.9f);
        Assert.Equal(Monster.EMonsterState.kLock, monster.State);
        match.Run(0.3f);
        Assert.Equal(Monster.EMonsterState.kWalk, monster.State);
    }
}

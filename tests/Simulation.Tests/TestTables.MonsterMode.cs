using Kiv.Tables.Monster;

namespace Kiv.Simulation.Tests;

public static partial class TestTables
{
    /// <summary>
    /// Monsters with 10,000 HP and an attack of 100 that do nothing. The first one walks and fights at
    /// close range, and the second one flies and shoots.
    /// </summary>
    public const int Dummy = 901, FlyingDummy = 902;

    /// <summary>A monster whose state names a clip that doesn't exist.</summary>
    public const int Faulty = 903;

    /// <summary>A monster that splits into the <see cref="Faulty"/> one.</summary>
    public const int FaultyMother = 904;

    /// <summary>A chapter whose only stage has no map.</summary>
    public const int ChapterWithoutMap = 99;

    private static void ExtendMonsterMode()
    {
        Extend(new MMStagesTable(), """[{"ID":9901,"ChapterID":99,"StageNo":1,"MapJsonPath0":"NULL"}]""");
        Extend(new MMMonsterStatesTable(), """
            [{"ID":901,"StateType":6,"KnockbackMultiplier":1000,"Animations":["kStand"]}, {"ID":903,"StateType":6,"Animations":["kFly"]}]
            """);
        Extend(new MMMonsterTable(), """
            [
            {"ID":901,"MonsterType":1,"MovementType":1,"AttackType":1,"HitboxRadius":400,"ColliderRadius":350,"BalloonTime":3000,
             "BaseHP":10000,"BaseAD":100,"StartState":901,"States":[901],"CanBeKilledByCommaShot":true},
            {"ID":902,"MonsterType":1,"MovementType":2,"AttackType":2,"HitboxRadius":400,"ColliderRadius":350,"BalloonTime":3000,"BaseHP":10000,"BaseAD":100},
            {"ID":903,"States":[903]},
            {"ID":904,"BaseHP":100,"CanBeKilledByCommaShot":true,"MonsterIDsOnDie":[903]}
            ]
            """);
    }
}

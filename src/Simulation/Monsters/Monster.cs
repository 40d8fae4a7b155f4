namespace Kiv.Simulation.Monsters;

/// <summary>A creature that walks the board by itself.</summary>
public sealed class Monster(UIDProvider provider, uint uid, int monsterID)
    : UIDHolder(provider, UIDBase.Monster, uid)
{
    public int MonsterID { get; } = monsterID;

    public Vector2 Position { get; set; }
}

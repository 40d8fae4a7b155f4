/*
 * Works out which cells a skill's explosion covers and appends them to the caller's list. The
 * caller passes the world and the lists to AppendBurst, which adds the centre and lets a BurstLine
 * carry the water outwards.
 */
namespace Kiv.Simulation.Skills;

/// <summary>An explosion of a skill, without a bubble.</summary>
/// <param name="particleId">The effect that the view shows on the cells.</param>
public sealed class ExplosionFromSkill(UIDProvider provider, StCellCoord cell, Player owner, bool isPiercing, int power, int particleId = 0)
    : UIDHolder(provider, UIDBase.ExplosionFromSkill), IExplosive
{
    public uint OwnerUID { get; } = owner.UID;

    public StCellCoord Coordinate { get; } = cell;

    public bool IsPiercing { get; } = isPiercing;

    public int ParticleId { get; } = particleId;

    /// <summary>Whether the water does nothing to the player who caused it.</summary>
    public bool SparesOwner { get; init; }

    public uint ExplodeTimestamp { get; set; }

    public void AppendBurst(IGameWorld world, uint explodeTimestamp, List<IExplosive>? affected, List<StBurst> result)
    {
        // A missing or blocked centre tile ends everything here, so no arm starts from it.
        if (world.TileAt(Coordinate) is not { } tile)
            return;
        var test = tile.TestBurst(EDirectionType.kNone, null);
        if (test.Result == Tile.TileBurstTestType.kBlocked)
            return;
        result.Add(StBurst.CreateCenter(Coordinate, this, explodeTimestamp, IsPiercing));
        if (test.ObjectInstance is IExplosive reached)
            affected?.Add(reached);
        // With power 0 only the centre bursts, as in the source that KivSkill.Warn creates.
        if (power < 1)
            return;
        // All four arms write to the same lists through one BurstLine, and its pipes are followed
        // only after them.
        var water = new BurstLine(world, this, explodeTimestamp, affected, result);
        foreach (var direction in DirectionExtension.FourDirections)
            water.Flow(Coordinate, direction, power, piercing: false);
        water.FlowThroughPipes();
    }

    public void SetExploded(IGameWorld world)
    {
    }
}

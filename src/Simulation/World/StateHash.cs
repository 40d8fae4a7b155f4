/*
 * Folds the clock, the state of the random generator, the UID counter, the players, the tile
 * objects, the bubbles and the positions of projectiles and monsters into one 64-bit number. Of
 * creates a Hasher and hands it by reference to the two private Add methods, so that they extend
 * the same running value and not a copy. Each step depends on the value before it, so the order of
 * the calls and of the collections counts as well as their contents.
 */
namespace Kiv.Simulation.World;

/// <summary>
/// Calculates a hash of everything that the next ticks of a match depend on. Two matches with the same input have the same hash after each
/// tick. The first difference shows where they went apart.
/// </summary>
public static class StateHash
{
    public static ulong Of(GameCore core)
    {
        var hash = new Hasher();
        hash.Add(core.CurrentTime);
        hash.Add(core.Environment.Random.State);
        hash.Add(core.UIDCounter);
        foreach (var player in core.Players)
            Add(ref hash, player);
        foreach (var tile in core.AllTiles)
        {
            foreach (var tileObject in tile.ObjectCaches)
                Add(ref hash, tileObject);
        }
        foreach (var bubble in core.GetAllBubbles())
            Add(ref hash, bubble);
        foreach (var projectile in core.ProjectileList)
        {
            hash.Add(projectile.CurrentPos.X);
            hash.Add(projectile.CurrentPos.Y);
        }
        foreach (var monster in core.Monsters)
        {
            hash.Add(monster.Position.X);
            hash.Add(monster.Position.Y);
        }
        return hash.Value;
    }

    private static void Add(ref Hasher hash, Player player)
    {
        hash.Add(player.UID);
        hash.Add(player.Position.X);
        hash.Add(player.Position.Y);
        hash.Add(player.FacingAngle.Value);
        hash.Add((int)player.Toward);
        hash.Add(player.HP);
        hash.Add(player.Power);
        hash.Add(player.SpeedLevel);
        hash.Add(player.BubbleLeft);
        hash.Add(player.KillCount);
        foreach (var container in player.AbnormalityContainers)
        {
            hash.Add(container.FromSkillId);
            hash.Add(container.ExpireTimestamp);
        }
        foreach (var skill in player.ActivedSkillList)
            hash.Add((int)skill.CurrentSkillState);
        // The characters go in one by one because string.GetHashCode gives different results in
        // different .NET processes. A player without a state adds nothing here.
        foreach (char letter in player.State?.GetType().Name ?? "")
            hash.Add(letter);
    }

    private static void Add(ref Hasher hash, TileObjectBase tileObject)
    {
        hash.Add(tileObject.UID);
        hash.Add(tileObject.HP);
        hash.Add(tileObject.Coordinate.GetHashCode());
        if (tileObject is not Bubble bubble)
            return;
        hash.Add(bubble.ExpireGameTime);
        hash.Add(bubble.KickingExpiresGameTime);
    }

    private ref struct Hasher()
    {
        public ulong Value { get; private set; } = 14695981039346656037;

        /// <summary>
        /// The rotation brings high bits down, because a multiplication alone carries a change only
        /// upwards.
        /// </summary>
        public void Add(ulong value) => Value = ulong.RotateLeft((Value ^ value) * 1099511628211, 29);

        public void Add(int value) => Add((ulong)(uint)value);

        /// <summary>
        /// Takes the exact bits, so even the smallest difference in a position goes into the hash.
        /// </summary>
        public void Add(float value) => Add((ulong)BitConverter.SingleToUInt32Bits(value));
    }
}

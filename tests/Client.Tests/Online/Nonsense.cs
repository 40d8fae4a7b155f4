/*
 * Fills messages of a given type with random values through reflection. InventRecord walks the
 * properties and asks Invent for each value, and Invent calls InventRecord again for nested
 * messages. The player's match supplies the plausible values and the caller's Random makes the
 * choices, so a fixed seed repeats a run.
 */
using System.Collections;
using Kiv.Protocol;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Tests.Online;

/// <summary>Creates valid messages with values that no real client would send.</summary>
internal static class Nonsense
{
    public static object InventRecord(Type type, Player player, Random random)
    {
        var record = Activator.CreateInstance(type)!;
        // On average one property in eight keeps its default, but user_id does so half of the
        // time.
        foreach (var field in type.GetProperties().Where(field => random.Next(field.Name == "user_id" ? 2 : 8) > 0))
        {
            // A list gets one element in place, which also works where the property has no setter.
            if (field.GetValue(record) is IList list)
                list.Add(Invent(field.PropertyType.GetGenericArguments()[0], field.Name, player, random));
            else if (field.CanWrite)
                field.SetValue(record, Invent(field.PropertyType, field.Name, player, random));
        }
        return record;
    }

    /// <summary>Returns an extreme value, or quite often one from the match, so that the message passes the first checks.</summary>
    private static object? Invent(Type type, string name, Player player, Random random)
    {
        var core = player.CoreLogic!;
        if (type == typeof(CSMatchMove) && random.Next(3) > 0)
            return NetworkUtil.CreateMatchMove(player, core.CurrentTimestamp);
        if (type == typeof(Position) && random.Next(2) == 0)
            return player.TargetCoord.ToServer();
        if (type.IsEnum)
            return Enum.ToObject(type, random.Next(-2, 6));
        // An array type counts as a class too, so this case must come before the next one, which
        // would try to build it as a message.
        if (type == typeof(byte[]))
            return null;
        if (type.IsClass)
            return type == typeof(string) ? null : InventRecord(type, player, random);
        long[] known = name.Contains("skill", StringComparison.Ordinal) ? [.. player.PlayerSkillStatusInfos.Keys]
            : name is "user_id" or "id" or "object_id" or "touched_id" or "target_x" or "target_y" ? [0, 1, 2, 3, 5, 8]
            : name == "client_ts" ? [core.CurrentTimestamp]
            : [.. core.TilesAround(player.TargetCoord, 1).SelectMany(tile => tile.Objects).Select(thing => thing.UID)];
        // Three picks in four are known values, if there are any.
        var number = Pick(known.Length > 0 && random.Next(4) > 0 ? known : [0, -1, int.MaxValue, int.MinValue, random.Next(100), random.NextInt64()]);
        // The value is boxed in the property's own type, because reflection refuses a long for an
        // int property. In C#'s default unchecked context -1 becomes 4294967295 as a uint.
        return Type.GetTypeCode(type) switch
        {
            TypeCode.Boolean => random.Next(2) == 0,
            TypeCode.Single => Pick([float.NaN, float.PositiveInfinity, -1, 1e30f, player.Position.X, player.Position.Y]),
            TypeCode.Int32 => (int)number,
            TypeCode.UInt32 => (uint)number,
            TypeCode.UInt64 => (ulong)number,
            _ => (object)number,
        };

        T Pick<T>(T[] choices) => choices[random.Next(choices.Length)];
    }
}

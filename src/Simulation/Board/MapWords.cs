/*
 * Translates between flag values and space-separated keywords, with one table of pairs for each
 * kind of flag that serves both directions. The parsers look words up with TryFind and combine
 * their bits, except that a surface is a single value. The writers go through the same table and
 * pick the entries that are set. An unknown word makes a parser return false, perhaps with some
 * bits already set, so callers must check the result before they use the value.
 */
namespace Kiv.Simulation.Board;

/// <summary>Parses and writes the keywords that map files and the map object table use for flags.</summary>
public static class MapWords
{
    /// <summary>
    /// The order of the entries is the order in which Write lists them: "down left" is written back
    /// as "left down".
    /// </summary>
    private static readonly (string Word, ECellGridSet Value)[] Sides =
    [
        ("left", ECellGridSet.kLeft),
        ("right", ECellGridSet.kRight),
        ("up", ECellGridSet.kUp),
        ("down", ECellGridSet.kDown),
    ];

    /// <summary>
    /// kNormal has no entry, so Array.Find returns a default tuple for it, whose null Word becomes
    /// the result of Write.
    /// </summary>
    private static readonly (string Word, EMapSurfaceType Value)[] Surfaces =
    [
        ("flow_left", EMapSurfaceType.kFlowLeft),
        ("flow_right", EMapSurfaceType.kFlowRight),
        ("flow_up", EMapSurfaceType.kFlowUp),
        ("flow_down", EMapSurfaceType.kFlowDown),
        ("ice", EMapSurfaceType.kIce),
        ("road", EMapSurfaceType.kRoad),
        ("spike", EMapSurfaceType.kSpikeUp),
    ];

    private static readonly (string Word, ETriggerSet Value)[] Triggers =
    [
        ("player_enter", ETriggerSet.kPlayerEnter),
        ("player_exit", ETriggerSet.kPlayerExit),
        ("player_stay", ETriggerSet.kPlayerStay),
        ("object_enter", ETriggerSet.kObjectEnter),
        ("object_exit", ETriggerSet.kObjectExit),
        ("object_stay", ETriggerSet.kObjectStay),
    ];

    /// <summary>
    /// kHpConn is 12288, the bits of kSpitBubble (4096) and kFlagBase (8192) together, so "hpcon"
    /// and "spit_bubble flag_base" parse to the same value.
    /// </summary>
    private static readonly (string Word, EMapObjectSpecialty Value)[] Specialties =
    [
        ("pipe_left", EMapObjectSpecialty.kWaterLeft),
        ("pipe_right", EMapObjectSpecialty.kWaterRight),
        ("pipe_up", EMapObjectSpecialty.kWaterUp),
        ("pipe_down", EMapObjectSpecialty.kWaterDown),
        ("spike_left", EMapObjectSpecialty.kSpikeLeft),
        ("spike_right", EMapObjectSpecialty.kSpikeRight),
        ("spike_up", EMapObjectSpecialty.kSpikeUp),
        ("spike_down", EMapObjectSpecialty.kSpikeDown),
        ("ceiling", EMapObjectSpecialty.kCeiling),
        ("pass_projectile", EMapObjectSpecialty.kPassProjectile),
        ("content_trigger", EMapObjectSpecialty.kContentTrigger),
        ("water_movable", EMapObjectSpecialty.kWaterMovable),
        ("spit_bubble", EMapObjectSpecialty.kSpitBubble),
        ("flag_base", EMapObjectSpecialty.kFlagBase),
        ("hpcon", EMapObjectSpecialty.kHpConn),
        ("zombie_warp", EMapObjectSpecialty.kZombieWarp),
    ];

    /// <summary>Reads the keywords from left to right; "all" and "none" replace what came before. Empty text opens all sides.</summary>
    public static bool TryParseSides(string? text, out ECellGridSet sides)
    {
        sides = string.IsNullOrEmpty(text) ? ECellGridSet.kAll : ECellGridSet.kNone;
        if (string.IsNullOrEmpty(text))
            return true;
        // Two spaces in a row, or one at the end, give an empty word, which isn't in the table and
        // makes the parse fail.
        foreach (string word in text.ToLowerInvariant().Split(' '))
        {
            if (word is "all" or "none")
                sides = word == "all" ? ECellGridSet.kAll : ECellGridSet.kNone;
            else if (TryFind(Sides, word, out var side))
                sides |= side;
            else
                return false;
        }
        return true;
    }

    /// <summary>Reads a single keyword. Upper and lower case matter.</summary>
    public static bool TryParseSurface(string? text, out EMapSurfaceType surface)
    {
        surface = EMapSurfaceType.kNormal;
        // For an unknown word, TryFind sets the surface to its default, which is again kNormal.
        return string.IsNullOrEmpty(text) || TryFind(Surfaces, text, out surface);
    }

    public static bool TryParseTrigger(string? text, out ETriggerSet trigger)
    {
        trigger = ETriggerSet.kNone;
        // Only null stands for no trigger. Empty text splits into one empty word and fails, unlike
        // in the other parsers.
        if (text == null)
            return true;
        foreach (string word in text.ToLowerInvariant().Split(' '))
        {
            if (!TryFind(Triggers, word, out var found))
                return false;
            trigger |= found;
        }
        return true;
    }

    public static bool TryParseSpecialty(string text, out EMapObjectSpecialty specialty)
    {
        specialty = EMapObjectSpecialty.kNone;
        if (text.Length == 0)
            return true;
        foreach (string word in text.ToLowerInvariant().Split(' '))
        {
            if (!TryFind(Specialties, word, out var found))
                return false;
            specialty |= found;
        }
        return true;
    }

    /// <summary>
    /// No sides must be written as "none", since empty text would be read back as all sides.
    /// </summary>
    public static string Write(ECellGridSet sides) => sides switch
    {
        ECellGridSet.kNone => "none",
        ECellGridSet.kAll => "all",
        _ => Join(Sides, side => sides.HasFlag(side)),
    };

    /// <summary>Returns null for the plain floor.</summary>
    public static string? Write(EMapSurfaceType surface) =>
        Array.Find(Surfaces, entry => entry.Value == surface).Word;

    /// <summary>Returns null when nothing fires the trigger.</summary>
    public static string? Write(ETriggerSet trigger) =>
        trigger == ETriggerSet.kNone ? null : Join(Triggers, found => trigger.HasFlag(found));

    /// <summary>
    /// Returns empty text for kNone, which TryParseSpecialty reads back as kNone. A bit without a
    /// keyword, such as kSpikeIn, isn't written.
    /// </summary>
    public static string Write(EMapObjectSpecialty specialty)
    {
        // Two bits mark an object that shares hit points, but the map has one keyword for both.
        bool isConnected = specialty.IsSpecialty(EMapObjectSpecialty.kHpConn);
        // For 12288, HasFlag holds for spit_bubble, flag_base and hpcon alike; the second
        // condition drops the first two, so only "hpcon" is written. For 4096 alone, isConnected
        // is false and "spit_bubble" stays.
        return Join(Specialties, found => specialty.HasFlag(found)
            && (found == EMapObjectSpecialty.kHpConn || !isConnected || (found & EMapObjectSpecialty.kHpConn) == 0));
    }

    private static bool TryFind<T>((string Word, T Value)[] words, string word, out T value)
    {
        int index = Array.FindIndex(words, entry => entry.Word == word);
        value = index < 0 ? default! : words[index].Value;
        return index >= 0;
    }

    private static string Join<T>((string Word, T Value)[] words, Func<T, bool> isSet) =>
        string.Join(' ', words.Where(entry => isSet(entry.Value)).Select(entry => entry.Word));
}

/*
 * Converts the rows of the chosen region's table to a common Entry, so that callers needn't handle
 * two row types.
 */
namespace Kiv.Tables.Match;

/// <summary>Invented names and profiles for computer opponents. They come from the player's own region.</summary>
public static class AIFakeUserUnion
{
    public enum ERegion
    {
        kAsia = 1,
        kSouthAmerica = 2,
    }

    /// <summary>
    /// Gives an empty sequence, not null, if the region is unknown or its table is missing.
    /// </summary>
    public static IEnumerable<Entry> AIFakeUsers(ERegion region) => region switch
    {
        ERegion.kAsia => AIFakeUserAsiaTable.Get()?.Rows.Select(row => new Entry(row.CharacterId, row.Nickname, row.Group, row.PlayerLevel)) ?? [],
        ERegion.kSouthAmerica => AIFakeUserSouthAmericaTable.Get()?.Rows.Select(row => new Entry(row.CharacterId, row.Nickname, row.Group, row.PlayerLevel))
            ?? [],
        _ => [],
    };

    /// <summary>
    /// Three of the values are int, so swapped arguments would still compile.
    /// </summary>
    public sealed record Entry(int CharacterID, string Nickname, int Group, int PlayerLevel);
}

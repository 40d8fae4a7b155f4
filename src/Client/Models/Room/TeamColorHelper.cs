/*
 * Works out colour indexes for players and teams as one viewer sees them. Both Calculate methods
 * first choose the viewer, return empty maps if there are no players, and then use either the
 * fixed pair, if the device setting asks for it, or the rule that ByType applies. Each path ends
 * in Paint, which builds the maps by UID and by team. The remaining public methods turn a
 * character or a colour into indexes through the tables, and fall back to the fixed pair when a
 * row is missing.
 */
using Kiv.Tables.Characters;
using Kiv.Tables.Config;
using Kiv.Tables.Match;

namespace Kiv.Client.Models;

/// <summary>
/// Chooses the colours that distinguish teammates from opponents. An observer sees the colours that the first player sees.
/// </summary>
public static class TeamColorHelper
{
    private static readonly (int Owner, int Opponent) FixedColors = (0, 1);

    public static StTeamColorData CalculateTeamColors(GameMode mode, IEnumerable<PlayerSlotData?> players, int myPlayerUID, bool isTreasureIsland)
    {
        var (present, viewer) = ChooseViewer(players, myPlayerUID);
        if (viewer == null)
            return Paint([], _ => 0);
        var row = GameModesTable.GetTableRow((int)mode) ?? throw new ArgumentException($"Cannot find mode data from table! mode - {mode}");
        // The setting has no effect under the flag rule, nor in custom modes outside Treasure
        // Island. With the setting on, a custom room thus still uses the type from its table row,
        // while the same mode on Treasure Island gets the fixed pair.
        if (DevicePreferences.Instance.IsTeamColorFixed && row.GameRule != (int)GameRule.GR_FLAG && (isTreasureIsland || !mode.IsCustomType()))
            return BySide(present, viewer, FixedColors);
        var type = isTreasureIsland ? ETeamColorType.kDefault : EnumUtility.CastEnumOrDefault(row.TeamColorType, ETeamColorType.kDefault);
        return ByType(type, present, viewer);
    }

    /// <summary>
    /// Needs no mode, so the setting applies without exceptions here. The number is cast unchecked,
    /// and one that ByType doesn't handle ends in an ArgumentException.
    /// </summary>
    public static StTeamColorData CalculateTeamColorsByColorType(int teamColorType, IEnumerable<PlayerSlotData?> players, int myPlayerUID)
    {
        var (present, viewer) = ChooseViewer(players, myPlayerUID);
        return viewer == null ? Paint([], _ => 0)
            : DevicePreferences.Instance.IsTeamColorFixed ? BySide(present, viewer, FixedColors)
            : ByType((ETeamColorType)teamColorType, present, viewer);
    }

    /// <summary>
    /// Returns the team colours that belong to a character's colour: one for the player's side, and one for the opponents.
    /// </summary>
    public static (int Owner, int Opponent) GetTeamColorIndex(int colorID) =>
        ConfigColorsTable.GetTableRow(colorID) is { } row ? (row.OwnerColorIndex, row.OpponentColorIndex) : FixedColors;

    public static (int Owner, int Opponent) GetTeamColorIndex(PlayerSlotData? slot) => Lookup(slot?.Character.Id, slot?.Character.ColorID);

    public static (int Owner, int Opponent) GetTeamColorIndex(CharacterDataContainer? character) => Lookup(character?.Characterid, character?.ColorID);

    public static (int Owner, int Opponent) GetTeamColorIndex(PbCharacter? character) => Lookup(character?.char_id, character?.char_color);

    /// <summary>
    /// Goes straight to the colour table instead of through Lookup, so a default colour of 0 can't
    /// lead back here.
    /// </summary>
    public static (int Owner, int Opponent) GetDefaultColorIndex(int characterID) =>
        CharacterTable.GetTableRow(characterID) is { } row ? GetTeamColorIndex(row.DefaultColorID) : FixedColors;

    public static int GetOwnerColorIndex(PbCharacter? character) => GetTeamColorIndex(character).Owner;

    public static int GetOwnerColorIndex(StSlotCharacter figure) => Lookup(figure.Id, figure.ColorID).Owner;

    public static int GetOwnerColorIndex(CharacterData.CharacterInfo? characterInfo) => Lookup(characterInfo?.Id, characterInfo?.ColorID).Owner;

    /// <summary>
    /// The order of the cases matters. Character 5 with colour 0 gets the default colour of
    /// character 5, with colour 3 it gets row 3 of the colour table whatever the character is, and
    /// a null object gets the fixed pair.
    /// </summary>
    private static (int Owner, int Opponent) Lookup(int? characterID, int? colorID) => (characterID, colorID) switch
    {
        ({ } character, 0) => GetDefaultColorIndex(character),
        (_, { } color) => GetTeamColorIndex(color),
        _ => FixedColors,
    };

    private static (List<PlayerSlotData> Present, PlayerSlotData? Viewer) ChooseViewer(IEnumerable<PlayerSlotData?> players, int uid)
    {
        List<PlayerSlotData> present = [.. players.OfType<PlayerSlotData>()];
        // If nobody has this UID, the first player in the list's order becomes the viewer. The
        // viewer is null only for an empty list.
        return (present, present.Find(player => player.UID == uid) ?? present.FirstOrDefault());
    }

    private static StTeamColorData ByType(ETeamColorType type, List<PlayerSlotData> players, PlayerSlotData viewer)
    {
        switch (type)
        {
            case ETeamColorType.kDefault:
                // All members of a party see the colour of the party's leader.
                var source = viewer.IsParty ? players.Find(player => player.Team == viewer.Team && player.IsPartyLeader) : null;
                // Without a party, or if its leader isn't in the list, the viewer's own character
                // decides.
                return BySide(players, viewer, GetTeamColorIndex(source ?? viewer));
            case ETeamColorType.kTeamSpecifiedColor:
                // The team number itself serves as the colour. With teams 2, 2 and 5 and a viewer
                // in team 2, the results are 2 and 5; without opponents the second is 0.
                var otherTeam = players.Find(player => player.Team != viewer.Team)?.Team ?? 0;
                return Paint(players, player => player.Team) with { MyTeamColor = viewer.Team, AnyOtherTeamColor = otherTeam };
            case ETeamColorType.kAvatarCharacteristic:
                // Players whose character isn't in the table are left out and get no entry, which
                // is why the viewer's colour is looked up with a default.
                var own = Paint(players.Where(player => CharacterTable.GetTableRow(player.Character.Id) != null), player => GetTeamColorIndex(player).Owner);
                return own with { MyTeamColor = own.ColorsByUID.GetOrDefault(viewer.UID) };
            default:
                throw new ArgumentException($"Invalid coloring type - {(int)type}");
        }
    }

    /// <summary>
    /// Knows just two sides: with three or more teams, all opponents share one colour.
    /// </summary>
    private static StTeamColorData BySide(List<PlayerSlotData> players, PlayerSlotData viewer, (int Owner, int Opponent) colors)
    {
        var painted = Paint(players, player => player.Team == viewer.Team ? colors.Owner : colors.Opponent);
        return painted with { MyTeamColor = colors.Owner, AnyOtherTeamColor = colors.Opponent };
    }

    private static StTeamColorData Paint(IEnumerable<PlayerSlotData> players, Func<PlayerSlotData, int> colorOf)
    {
        Dictionary<int, int> byUID = [], byTeam = [];
        // Later players overwrite earlier ones. If two members of team 0 have the colours 4 and 6,
        // each UID keeps its own, but the team's entry is 6.
        foreach (var player in players)
            byUID[player.UID] = byTeam[player.Team] = colorOf(player);
        return new StTeamColorData(byUID, byTeam);
    }
}

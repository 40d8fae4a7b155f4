using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>The players of the match with their places and colours at its start. The room itself forgets players who leave.</summary>
public sealed class MatchCast
{
    public MatchCast(MatchDataContainer room)
    {
        var all = room.Copy().Slots;
        Slots = [.. all.Where(static slot => !slot.IsEmptySlot())];
        SlotsByPlaceIndex = PlaceIndexHelper.SortSlotsForGameMode(room.Mode, all, room.PlayerIndex, out _, room.PartnerInfo)
            .Where(static place => !place.Value.IsEmptySlot()).ToDictionary(static place => place.Key, static place => place.Value!);
        // Some modes define fewer places than the match has players. The remaining players get the next numbers.
        foreach (var slot in Slots.Except(SlotsByPlaceIndex.Values).ToList())
            SlotsByPlaceIndex[SlotsByPlaceIndex.Keys.DefaultIfEmpty().Max() + 1] = slot;

        var type = EnumUtility.CastEnumOrDefault(GameModesTable.GetTableRow((int)room.Mode)?.TeamColorType ?? 0, ETeamColorType.kDefault);
        // The colours of a custom match are those of its room, which don't follow the setting for fixed team colours.
        Colors = room.Mode.IsCustomType() ? TeamColorHelper.CalculateTeamColors(room.Mode, Slots, room.PlayerIndex, isTreasureIsland: false)
            : TeamColorHelper.CalculateTeamColorsByColorType((int)type, Slots, room.PlayerIndex);
    }

    public PlayerSlotDatas Slots { get; }
    public Dictionary<int, PlayerSlotData> SlotsByPlaceIndex { get; }
    public StTeamColorData Colors { get; }

    /// <summary>The player whose side a spectator sees as their own.</summary>
    public uint FirstUID => (uint)SlotsByPlaceIndex.MinBy(static place => place.Key).Value.UID;

    public MatchViewOptions ToViewOptions() => new()
    {
        Names = Slots.ToDictionary(static slot => (uint)slot.UID, static slot => slot.Name),
        Slots = [.. Slots.Select(static slot => new StSlotInfo((uint)slot.UID) { PartIDs = slot.Character.Parts, BalloonIDs = slot.Character.Balloons })],
        TeamColorData = Colors,
    };
}

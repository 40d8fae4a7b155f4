/*
 * Checks at which place each player of a match is shown and in which colour. Slots turns a string
 * of team digits into player slots for the first two theories, and the results are joined into
 * strings again, so that an expectation can be read digit by digit. The last theory takes the
 * longer way, from a joined room through the match data to MatchCast, and must arrive at the same
 * colours. Indices, teams and colours have to stay below 10 wherever a string holds them.
 */
using Kiv.Client.Match;
using Kiv.Client.Models;
using Kiv.Client.Util;
using Kiv.Protocol;
using Kiv.Tables.Match;
using Xunit;
using static Kiv.Tables.Match.ESortType;

namespace Kiv.Client.Tests.Models;

public sealed class PlaceAndColorTests : ModelTest
{
    /// <param name="teams">The team in each slot, with a dot for an empty slot.</param>
    /// <param name="places">The slot at each place, counted from 0.</param>
    [Theory]
    [InlineData(kBySlotIndex, "0.01", 2, "", "0.23", 2)]
    [InlineData(kMeFirst, "0101", 3, "", "3120", 0)]
    [InlineData(kMeFirst, "0101", -1, "", "0123", -1)]
    [InlineData(kMeSecond, "0.01", 3, "", "032", 1)]
    [InlineData(kSeparatedTeam, "01011", 2, "", "0213", 1)]
    [InlineData(kTwinCooperation, "00", 0, "", ".01", 1)]
    [InlineData(kTwinCooperation, "00", 1, "", ".10", 1)]
    [InlineData(kSurvivalDuo, "1212121233333333", 3, "", "35702146", 0)]
    [InlineData(kSurvivalDuo, "0..0112", 4, "", "4036.5", 0)]
    [InlineData(kSurvivalDuo, "0..0112", 6, "", "60345", 0)]
    [InlineData(kScoringTeam4vs4, "01..............", 0, "", "0...1", 0)]
    [InlineData(kScoringTeam4vs4, "0.010101........", 0, "", "0246357", 0)]
    [InlineData(kScoringTeam4vs4, "0.010101........", 3, "", "357.0246", 0)]
    [InlineData(kScoringTeam4vs4, "0101", -1, "", "02..13", 0)]
    [InlineData(kScoringTeam4vs4, "01010101", 3, "", "31570246", 0)]
    [InlineData(kScoringTeam4vs4, "01010101", 2, "26 57", "26045713", 0)]
    [InlineData(kScoringTeam4vs4, "0101010", 1, "", "135.0246", 0)]
    [InlineData(kLeftSoringForScoringMode, "010101", 3, "35 04", "351.042", 0)]
    [InlineData(k2vs_2vs_2vs_2ForScoringMode, "012012", 5, "", "520314", 0)]
    public void Slots_take_the_places_of_their_order(ESortType order, string teams, int me, string pairs, string places, int myPlace)
    {
        // Each pair is two slot digits, so "26 57" joins 2 with 6 and 5 with 7. With player 2 in
        // teams "01010101" this gives "26045713": the player, the partner, the rest of the team,
        // then the opponents with their pair in front. An empty string gives no pairs.
        var partners = pairs.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Select(pair => new SCMatchRoomJoinComplete.PartnerJoinedEffect { first_slot = pair[0] - '0', second_slot = pair[1] - '0' });
        var sorted = PlaceIndexHelper.SortSlots(order, Slots(teams), me, out var place, partners);
        // Reads the places 0 to 7 and writes a dot for a missing or empty one. The dots at the end
        // are trimmed below, so an expected string never ends in one: teams "0.01" in slot order
        // give "0.23".
        var shown = Enumerable.Range(0, 8).Select(index => sorted.GetValueOrDefault(index)).Select(slot => slot.IsEmptySlot() ? "." : $"{slot.SlotIndex}");
        Assert.Equal((places, myPlace), (string.Concat(shown).TrimEnd('.'), place));
    }

    /// <param name="colors">The colours of three slots in the teams 0, 1 and 0. The third player has chosen colour
    /// 2, and leads the party if there is one.</param>
    [Theory]
    [InlineData(2001, false, false, false, "373")]
    [InlineData(2001, false, false, true, "454")]
    [InlineData(2001, true, false, false, "010")]
    [InlineData(405, true, false, false, "373")]
    [InlineData(103, true, false, false, "373")]
    [InlineData(103, true, true, false, "010")]
    [InlineData(601, false, false, false, "334")]
    [InlineData(601, false, true, false, "373")]
    [InlineData(602, false, false, false, "010")]
    public void Colours_follow_mode_setting_and_party(int mode, bool isFixed, bool isIsland, bool isParty, string colors)
    {
        // The third player has colour 2 in every case, but it counts only in a party. Without one,
        // the default row 1 gives "373", 3 for the own team and 7 for the opponent; with one, row
        // 2 gives "454".
        var slots = Slots("010");
        (slots[0].IsParty, slots[2].IsPartyLeader, slots[2].Character.ColorID) = (isParty, isParty, 2);
        // The fixed setting turns "373" into the plain team numbers "010" in mode 2001. Modes 405
        // and 103 keep "373" despite it, and 103 gives way only on the island.
        DevicePreferences.Instance.IsTeamColorFixed = isFixed;
        // An observer must see the same as the first player.
        foreach (var viewer in new[] { 0, -1 })
        {
            // The leading null stands for a slot without data. It must neither throw nor add a
            // colour, since three digits are expected.
            var painted = TeamColorHelper.CalculateTeamColors((GameMode)mode, [null, .. slots], viewer, isIsland);
            Assert.Equal((colors, colors[0] - '0'), (string.Concat(painted.ColorsByUID!.Values), painted.MyTeamColor));
        }
    }

    [Theory]
    [InlineData(2001, "010")]
    [InlineData(103, "373")]
    public void With_fixed_colours_a_match_looks_like_its_room(int mode, string colors)
    {
        DevicePreferences.Instance.IsTeamColorFixed = true;
        var room = RoomOf(0, Player(0, "", 0), Player(1, "", 1), Player(2, "", 0));
        room.game_mode = (GameMode)mode;
        // Publishing the joined room is what fills the match data that MatchCast reads on the next
        // line. The expected colours are those of the theory above for the same modes with the
        // fixed setting.
        DataManager.Match.ServerData.MatchRoomJoined.Value = room;
        Assert.Equal(colors, string.Concat(new MatchCast(DataManager.Match.CustomData.Data).Colors.ColorsByUID!.Values));
    }

    /// <summary>
    /// Makes one slot per character and fills those without a dot. "0.01" gives players of team 0
    /// in the slots 0 and 2, one of team 1 in slot 3, and leaves slot 1 empty.
    /// </summary>
    private static PlayerSlotDatas Slots(string teams)
    {
        var slots = PlayerSlotData.CreateList(teams.Length);
        foreach (var slot in slots.Where(slot => teams[slot.SlotIndex] != '.'))
        {
            slot.Set(Player(slot.SlotIndex, "", teams[slot.SlotIndex] - '0'));
            slot.Set(new MatchSlotState());
        }
        // In a room, empty slots have a UID too.
        slots.ForEach(slot => slot.UID = slot.SlotIndex);
        return slots;
    }
}

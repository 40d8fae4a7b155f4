/*
 * Runs the models against the full tables, to catch rows that the small tables of other tests
 * don't have. The constructor loads the tables from the host's resources for each test, and
 * Dispose ends the host. The tests cover the shop's fitting room, the inventories and the places
 * and colours in every game mode. Most expectations are computed from the tables themselves and
 * follow changes in the data; the hood test instead relies on three fixed item ids.
 */
using Kiv.Client.Models;
using Kiv.Client.Shops;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using Kiv.Tables.Match;
using Xunit;
using static Kiv.Client.Models.InventoryData;

namespace Kiv.Client.Tests.Models;

/// <summary>Tests the models with the game's own tables.</summary>
public sealed class RealRowsTests : IDisposable
{
    private readonly ClientHost _game = new();

    public RealRowsTests() => GameTables.Load(_game.Host.Resources);

    public void Dispose() => _game.Dispose();

    [Fact]
    public void The_shops_character_wears_nothing_that_is_made_for_another()
    {
        // Each piece has a different Type3, so none pushes another out by taking its position on
        // the body. Only the character it is made for can decide.
        var clothes = ItemTable.Get()!.Rows.Where(static row => row.IsPartsItem()).DistinctBy(static row => row.Type3).Take(4).ToList();
        var (plain, ofThird, ofFifth, alsoOfFifth) = (Goods(0, 0), Goods(1, 3), Goods(2, 5), Goods(3, 5));
        var room = new FittingRoom();

        // The plain piece has character 0 and fits everyone. Of the two others the later wins, so
        // the piece for character 3 removes the one for 5. The next call turns this round, and the
        // plain piece stays on both times.
        room.PutOn([plain, ofFifth, ofThird]);
        Assert.Equal([plain, ofThird], room.CurrentPreviewEquips);
        room.PutOn([alsoOfFifth]);
        Assert.Equal([plain, alsoOfFifth], room.CurrentPreviewEquips);

        ShopTable.ShopData Goods(int item, int character) => new() { ItemID = clothes[item].ID, CharacterID = character };
    }

    [Fact]
    public void Trying_on_a_hood_replaces_a_hood_and_no_hat()
    {
        const int partyHat = 120001, spaceHelmet = 120105, bunnyHood = 120103;
        var (stranger, room) = (new CharacterDataContainer(), new FittingRoom());
        // The steps build on each other, as neither the stranger nor the room is emptied in
        // between. The helmet and the hood displace each other but leave the hat alone. Putting
        // the hat on again moves it to the end instead of adding a second one. Both ways of
        // dressing must give the same order.
        foreach (var (item, worn) in new[] { (partyHat, new[] { partyHat }), (spaceHelmet, [partyHat, spaceHelmet]), (bunnyHood, [partyHat, bunnyHood]),
            (partyHat, [bunnyHood, partyHat]) })
        {
            stranger.EquipEphemeralPartItem(item);
            room.PutOn([new ShopTable.ShopData { ItemID = item }]);
            Assert.Equal(worn, stranger.PartIDs);
            Assert.Equal(worn, room.Items);
        }
    }

    [Fact]
    public void Every_item_is_taken_and_plenty_of_everything_marks_what_can_grow()
    {
        var (inventory, rows) = (DataManager.Inventory, ItemTable.Get()!.Rows);
        // Has to be set before the items arrive, so that no row is held back as too new for the
        // client.
        DataManager.Version.ServerData.ContentVersion = int.MaxValue;
        var plenty = rows.OrderBy(row => row.Type1).Select(row => new PbAddedItem { item = new() { item_id = row.ID, item_count = 99_999 } }).ToList();
        inventory.UpdateItems(plenty);
        // No check on this inventory follows: the call itself is the test, and it must take every
        // row without throwing.
        DataManager.MonsterModeInventory.UpdateItems(plenty);

        Assert.Equal(CountOf(EItemType1.kEmoticon), inventory.CustomData.Emoticons.Value.Count);
        // The guest star belongs to the player too, but can't be upgraded.
        Assert.Equal(CharacterTable.Get()!.Rows.Count(row => !row.IsGuestStar), inventory.CustomData.NewTagList.Value[ENewTagType.kCharacter].Count);
        Assert.Equal(CountOf(EItemType1.kPetPiece), inventory.CustomData.NewTagList.Value[ENewTagType.kPet].Count);
        Assert.Equal(CountOf(EItemType1.kSkillPiece), inventory.CustomData.NewTagList.Value[ENewTagType.kSuperSkill].Count);

        int CountOf(EItemType1 kind) => rows.Count(row => row.Type1 == (int)kind);
    }

    [Fact]
    public void In_every_mode_each_player_of_a_full_or_half_full_room_has_a_place_and_a_colour()
    {
        foreach (var mode in GameModesTable.Get()!.Rows)
        {
            // The division drops the remainder, so a mode for 5 would be tried with 5 and 2
            // players.
            foreach (var count in new[] { mode.PlayerCount, mode.PlayerCount / 2 })
            {
                // The player is the last user, so the own place has to be worked out and isn't
                // simply the first.
                var joined = new SCMatchRoomJoined { game_mode = (GameMode)mode.ID, slot_index = count - 1 };
                // The teams take turns: with two of them, four players get 0, 1, 0, 1. In a mode
                // without teams each player is a team alone, which also avoids dividing by zero.
                joined.users.AddRange(Enumerable.Range(0, count)
                    .Select(uid => new MatchSlot { uid = uid, character_id = 1, team = mode.TeamCount > 0 ? uid % mode.TeamCount : uid }));
                DataManager.Match.ServerData.MatchRoomJoined.Value = joined;

                var room = DataManager.Match.CustomData.Data.Value;
                var colors = TeamColorHelper.CalculateTeamColors(room.Mode, room.Slots, room.PlayerIndex, false).ColorsByUID!;
                var shown = room.PlaceIndexSortedSlots.Values.Count(slot => !slot.IsEmptySlot() && colors.ContainsKey(slot.UID));
                // The mode's id is on both sides only so that a failure names the mode. The last
                // pair checks that the own place leads back to the own slot.
                Assert.Equal((mode.ID, count, room.MySlot), (mode.ID, shown, room.GetPlayerSlotDataFromPlaceIndex(room.MyPlayerPlaceIndex)));
            }
        }
    }
}

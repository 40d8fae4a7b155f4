/*
 * Builds the same line-up of eight slots on each call, so that the room, the match and the result
 * agree on order, team and UID. CreateSlot fills a slot from its position in Characters, and
 * CreateMatchingData then puts the user's own name, login ID and level into slot 0.
 */
using Kiv.Tables.Characters;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>The eight players of the second tutorial, for its room, its match and its result. The first one is the user.</summary>
internal static class TutoScript_Tutorial2_MatchingData
{
    public const int MY_TEAM = 0, ENEMY_TEAM = 1, Needle = 2002011, Shield = 2003011;

    /// <summary>First the user's team, then the rivals.</summary>
    private static readonly ECharacterIds[] Characters = [kPemmo, kVop, kVop, kVop, kPemmo, kPemmo, kVop, kVop];

    public static string MakeFakePlatformID(string key) => $"{ComputerAccount.Prefix}{key}";

    public static List<PlayerSlotData> CreateMatchingData()
    {
        var user = DataManager.User.ServerData;
        var room = Characters.Select(CreateSlot).ToList();
        (room[0].Nickname, room[0].PlatformId, room[0].UserLevel) = (user.Nickname, user.LoginID, user.Level);
        return room;
    }

    private static PlayerSlotData CreateSlot(ECharacterIds character, int index)
    {
        // With eight characters, indexes 0 to 3 are the user's team and 4 to 7 the rivals.
        var team = index < Characters.Length / 2 ? MY_TEAM : ENEMY_TEAM;
        var name = I18N.Get(team == MY_TEAM ? "TUTORIAL_02:WORD_NPC_RED_VOP"
            : character == kPemmo ? "TUTORIAL_02:WORD_NPC_BLUE_PEMMO" : "TUTORIAL_02:WORD_NPC_BLUE_VOP");
        // Several players share a name, so the index is added to keep their platform IDs apart.
        return new()
        {
            SlotIndex = index, UID = index, Team = team, LadderTier = -1, UserLevel = 1,
            Nickname = name, PlatformId = MakeFakePlatformID($"{name}_{index}"), State = default, Character = new() { Id = (int)character, Parts = [] },
            Skill = new() { Slot1 = Needle, Slot2 = Shield },
        };
    }
}

using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>The eight players of the second tutorial, for its room, its match and its result. The first one is the user.</summary>
internal static class TutoScript_Tutorial2_MatchingData
{
    public const int MY_TEAM = 0, ENEMY_TEAM = 1, Needle = 2002011, Shield = 2003011;

    public static string MakeFakePlatformID(string key) => $"fake_{key}";

    public static List<PlayerSlotData> CreateMatchingData()
    {
        var room = Enumerable.Range(0, 8).Select(CreateSlot).ToList();
        var user = DataManager.User.ServerData;
        // The result shows all players at the user's level, so the room does the same.
        room.ForEach(slot => slot.UserLevel = user.Level);
        room[0].Nickname = user.Nickname;
        room[0].PlatformId = user.LoginID;
        return room;
    }

    private static PlayerSlotData CreateSlot(int index)
    {
        var (team, character, name) = index switch
        {
            0 => (MY_TEAM, kPemmo, ""),
            < 4 => (MY_TEAM, kVop, I18N.Format("TUTORIAL_02:WORD_NPC_RED_VOP", index)),
            < 6 => (ENEMY_TEAM, kPemmo, I18N.Format("TUTORIAL_02:WORD_NPC_BLUE_PEMMO", index - 3)),
            _ => (ENEMY_TEAM, kVop, I18N.Format("TUTORIAL_02:WORD_NPC_BLUE_VOP", index - 5)),
        };
        return new()
        {
            SlotIndex = index, UID = index, Team = team, LadderTier = -1, Nickname = name, PlatformId = MakeFakePlatformID($"{name}_{index}"),
            State = default, Character = new() { Id = (int)character }, Skill = new() { Slot1 = Needle, Slot2 = Shield },
        };
    }
}

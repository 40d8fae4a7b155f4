using Kiv.Tables.Match;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>The eight players of the second tutorial, for its room, its match and its result. The first one is the user.</summary>
internal static class TutoScript_Tutorial2_MatchingData
{
    public const int MY_TEAM = 0, ENEMY_TEAM = 1, Needle = 2002011, Shield = 2003011;

    /// <summary>Several players have the same character. Each computer player wears another hat, so that people can tell them apart.</summary>
    private static readonly int[] Hats = [120001, 120002, 120003, 120004, 120005, 120014, 120016];

    public static string MakeFakePlatformID(string key) => $"fake_{key}";

    public static List<PlayerSlotData> CreateMatchingData()
    {
        // These players have the same names as in other matches, if possible with their usual characters.
        var names = AIFakeUserAsiaTable.Get()!.Rows.ToList();
        var room = Enumerable.Range(0, 8).Select(index => CreateSlot(index, names)).ToList();
        var user = DataManager.User.ServerData;
        // The result shows all players at the user's level, so the room does the same.
        room.ForEach(slot => slot.UserLevel = user.Level);
        room[0].Nickname = user.Nickname;
        room[0].PlatformId = user.LoginID;
        return room;
    }

    private static PlayerSlotData CreateSlot(int index, List<AIFakeUserAsiaTable.AIFakeUserAsiaData> names)
    {
        var (team, character) = index switch { 0 => (MY_TEAM, kPemmo), < 4 => (MY_TEAM, kVop), < 6 => (ENEMY_TEAM, kPemmo), _ => (ENEMY_TEAM, kVop) };
        var known = names.Find(row => row.CharacterId == (int)character) ?? names[0];
        names.Remove(known);
        var name = I18N.Get(known.Nickname);
        return new()
        {
            SlotIndex = index, UID = index, Team = team, LadderTier = -1, Nickname = name, PlatformId = MakeFakePlatformID($"{name}_{index}"),
            State = default, Character = new() { Id = (int)character, Parts = index == 0 ? [] : [Hats[index - 1]] },
            Skill = new() { Slot1 = Needle, Slot2 = Shield },
        };
    }
}

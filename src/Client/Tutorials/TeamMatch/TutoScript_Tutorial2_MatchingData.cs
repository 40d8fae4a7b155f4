using Kiv.Tables.Match;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>The eight players of the second tutorial, for its room, its match and its result. The first one is the user.</summary>
internal static class TutoScript_Tutorial2_MatchingData
{
    public const int MY_TEAM = 0, ENEMY_TEAM = 1, Needle = 2002011, Shield = 2003011;

    /// <summary>
    /// What the computer players wear, and how many levels they are above the user. Several have the same character, so they are dressed
    /// differently from head to foot.
    /// </summary>
    private static readonly (int[] Parts, int Levels)[] Looks =
    [
        ([120101, 120201], 1), ([120105, 120205], 0), ([120103, 120203], 2),
        ([120102, 120202], 1), ([900302, 900303, 120018], -1), ([120104, 120204], 2), ([900102, 900103, 900105], 0),
    ];

    public static string MakeFakePlatformID(string key) => $"fake_{key}";

    public static List<PlayerSlotData> CreateMatchingData()
    {
        // These players have the same names as in other matches, if possible with their usual characters.
        var names = AIFakeUserAsiaTable.Get()!.Rows.ToList();
        var room = Enumerable.Range(0, 8).Select(index => CreateSlot(index, names)).ToList();
        var user = DataManager.User.ServerData;
        room.ForEach(slot => slot.UserLevel = Math.Max(1, user.Level + (slot.SlotIndex == 0 ? 0 : Looks[slot.SlotIndex - 1].Levels)));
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
            State = default, Character = new() { Id = (int)character, Parts = index == 0 ? [] : [.. Looks[index - 1].Parts] },
            Skill = new() { Slot1 = Needle, Slot2 = Shield },
        };
    }
}

using Kiv.Tables.Characters;
using Kiv.Tables.Match;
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
        // These players have names from other matches, but never the user's own one.
        var names = AIFakeUserAsiaTable.Get()!.Rows.Where(row => !I18N.Get(row.Nickname).Equals(user.Nickname, StringComparison.OrdinalIgnoreCase)).ToList();
        var room = Characters.Select((character, index) => CreateSlot(character, index, names)).ToList();
        (room[0].Nickname, room[0].PlatformId, room[0].UserLevel) = (user.Nickname, user.LoginID, user.Level);
        return room;
    }

    private static PlayerSlotData CreateSlot(ECharacterIds character, int index, List<AIFakeUserAsiaTable.AIFakeUserAsiaData> names)
    {
        var known = names.Find(row => row.CharacterId == (int)character) ?? names[0];
        names.Remove(known);
        var name = I18N.Get(known.Nickname);
        return new()
        {
            SlotIndex = index, UID = index, Team = index < Characters.Length / 2 ? MY_TEAM : ENEMY_TEAM, LadderTier = -1, UserLevel = 1,
            Nickname = name, PlatformId = MakeFakePlatformID($"{name}_{index}"), State = default, Character = new() { Id = (int)character, Parts = [] },
            Skill = new() { Slot1 = Needle, Slot2 = Shield },
        };
    }
}

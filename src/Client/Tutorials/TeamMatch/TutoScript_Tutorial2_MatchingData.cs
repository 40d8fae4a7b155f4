using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

/// <summary>The eight players of the second tutorial, for its room, its match and its result. The first one is the user.</summary>
internal static class TutoScript_Tutorial2_MatchingData
{
    public const int MY_TEAM = 0, ENEMY_TEAM = 1, Needle = 2002011, Shield = 2003011;

    /// <summary>
    /// First the user's team, then the rivals. The user's mates begin with two bubbles and the rivals with one, so that most beginners win.
    /// </summary>
    private static readonly ECharacterIds[] Characters = [kPemmo, kVop, kZeviz, kVaziv, kLumi, kDurozi, kRodov, kVediz];

    public static string MakeFakePlatformID(string key) => $"{ComputerAccount.Prefix}{key}";

    public static List<PlayerSlotData> CreateMatchingData()
    {
        var room = Characters.Select(CreateSlot).ToList();
        var user = DataManager.User.ServerData;
        (room[0].Nickname, room[0].PlatformId, room[0].UserLevel) = (user.Nickname, user.LoginID, user.Level);
        return room;
    }

    /// <summary>
    /// Creates a computer player with the name that this character has in other matches. If the user has that name, the character gets its next
    /// one.
    /// </summary>
    private static PlayerSlotData CreateSlot(ECharacterIds character, int index)
    {
        var known = AIFakeUserAsiaTable.Get()!.Rows.First(row => row.CharacterId == (int)character
            && !I18N.Get(row.Nickname).Equals(DataManager.User.ServerData.Nickname, StringComparison.OrdinalIgnoreCase));
        var name = I18N.Get(known.Nickname);
        return new()
        {
            SlotIndex = index, UID = index, Team = index < Characters.Length / 2 ? MY_TEAM : ENEMY_TEAM, LadderTier = -1, UserLevel = 1,
            Nickname = name, PlatformId = MakeFakePlatformID($"{name}_{index}"), State = default, Character = new() { Id = (int)character, Parts = [] },
            Skill = new() { Slot1 = Needle, Slot2 = Shield },
        };
    }
}

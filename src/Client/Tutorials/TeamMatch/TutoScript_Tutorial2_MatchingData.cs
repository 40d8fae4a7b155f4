using Kiv.Tables.Match;

namespace Kiv.Client.Tutorials;

/// <summary>The eight players of the second tutorial, for its room, its match and its result. The first one is the user.</summary>
internal static class TutoScript_Tutorial2_MatchingData
{
    public const int MY_TEAM = 0, ENEMY_TEAM = 1, Needle = 2002011, Shield = 2003011;

    private const int PlayerCount = 8;

    public static string MakeFakePlatformID(string key) => $"fake_{key}";

    /// <summary>Each player has a character of their own. The computer players are the same ones as in other matches.</summary>
    public static List<PlayerSlotData> CreateMatchingData()
    {
        // The levels in the table rise, so every other player joins the user. Both teams then look equally strong.
        var room = AIFakeUserAsiaTable.Get()!.Rows.Take(PlayerCount).OrderBy(static row => row.Index % 2 == 0).Select(CreateSlot).ToList();
        var user = DataManager.User.ServerData;
        (room[0].Nickname, room[0].PlatformId, room[0].UserLevel) = (user.Nickname, user.LoginID, user.Level);
        return room;
    }

    private static PlayerSlotData CreateSlot(AIFakeUserAsiaTable.AIFakeUserAsiaData known, int index) => new()
    {
        SlotIndex = index, UID = index, Team = index < PlayerCount / 2 ? MY_TEAM : ENEMY_TEAM, LadderTier = -1, UserLevel = known.PlayerLevel,
        Nickname = I18N.Get(known.Nickname), PlatformId = MakeFakePlatformID($"{I18N.Get(known.Nickname)}_{index}"),
        State = default, Character = new() { Id = known.CharacterId, Parts = [] }, Skill = new() { Slot1 = Needle, Slot2 = Shield },
    };
}

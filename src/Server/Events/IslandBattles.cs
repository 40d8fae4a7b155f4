/*
 * Runs a treasure island battle from its start to its effect on the island. Start seats the player
 * and the land's keepers in a room made for this battle and hands the order to Matches. Later,
 * OnEnded or OnQuit passes the result to Conclude, which lets the player roll the dice again and
 * records a won land. The is_treasure_island mark on the described room ties both halves together,
 * as the listeners are called for other matches too.
 */
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

/// <summary>The matches on the treasure island: the player fights the keepers of a land, without a room or a result screen.</summary>
internal static class IslandBattles
{
    /// <summary>
    /// The team of the keepers' seats. The player's seat keeps its default team.
    /// </summary>
    private const int Keepers = 1;

    public static void Start(Account account, TreasureIslandMapTable.TreasureIslandMapData land)
    {
        var call = account.Call;
        call.Raise(new SearchAsked(account));
        var room = new Room { Id = $"island-{Guid.NewGuid():N}", Mode = (GameMode)land.GameMode, MapId = land.MapId, Rotation =
            SkillRotation.Current(call) };
        var own = new Seat { OpenId = account.OpenId, IsReady = true, IsPresent = true };
        room.Seats.Add(own);
        // Building this list also adds the keepers to the room, so it must be done before the room
        // is described.
        List<MatchSeat> seats =
        [
            new(own.Slot, own.OpenId, Equipment.Equip(account, own, room)) { Boosts = [.. HotTimes.BoostsFor(account)] },
            .. land.AiIndex.Select(index => SeatKeeper(call, room, index)),
        ];
        var described = room.Describe(call, own.Slot);
        // Must be set before the match starts, because Conclude ignores orders without it.
        described.is_treasure_island = true;
        account.Push(described);
        Matches.Start(call, new MatchOrder(described, seats));
    }

    private static MatchSeat SeatKeeper(Call call, Room room, int index)
    {
        // The table must have a row for each index of the land, and the region at least one user
        // of the keeper's group, otherwise the battle can't start.
        var keeper = AITable.GetTableRow(index)!;
        var face = AIFakeUserUnion.AIFakeUsers(call.Client.Region).First(user => user.Group == keeper.FakeuserGroup);
        // Bots.Add makes a complete bot first. Its name, level and skills are then replaced with
        // those from the tables.
        var seat = Bots.Add(call, room, CustomAiMode.CAM_NONE, face.PlayerLevel, face.CharacterID);
        seat.Team = Keepers;
        seat.IsReady = true;
        seat.Bot!.nickname = face.Nickname;
        seat.Bot.user_level = face.PlayerLevel;
        seat.Bot.skills = new PbSkill { super_skill = keeper.SuperSkill, skills = { keeper.NormalSkill1, keeper.NormalSkill2 } };
        var grade = AIEquipLevelTable.GetTableRow(keeper.EquipDataIndex)!.CharGrade + 1;
        return new(seat.Slot, seat.OpenId, Bots.Equip(seat, room.Mode) with { CharacterGrade = grade });
    }

    [Listener]
    private static void OnEnded(Call call, MatchEnded end)
    {
        // Players who quit are left to OnQuit. Those who were absent at the end are concluded here
        // but can't win.
        foreach (var seat in end.People.Where(seat => end.Result.results[seat.Slot].result != MatchResultType.MRT_QUIT))
            Conclude(call, end.Order, seat, end.Result, canWin: !end.Absent.Contains(seat.Slot));
    }

    [Listener]
    private static void OnQuit(Call call, MatchQuit quit) => Conclude(call, quit.Order, quit.Seat, quit.Result, canWin: false);

    /// <summary>Ends the battle. The player may roll the dice again, even after a loss.</summary>
    private static void Conclude(Call call, MatchOrder order, MatchSeat seat, SCMatchResult result, bool canWin)
    {
        // Checking for TIAT_ENTER_STAGE makes this work once per battle, since the next action
        // changes right after it. Seats without an account are skipped here as well.
        if (!order.Room.is_treasure_island || call.Find(seat.OpenId)?.Get<TreasureIsland>() is not { NextAction: TreasureActionType.TIAT_ENTER_STAGE } island)
            return;
        (result.skip_result, island.NextAction) = (true, TreasureActionType.TIAT_ROLL_DICE);
        // LandId is still the land of this battle, as the player couldn't roll the dice until now.
        if (canWin && result.results[seat.Slot].result == MatchResultType.MRT_WIN)
            island.WonLandId = island.LandId;
    }
}

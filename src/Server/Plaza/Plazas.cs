/*
 * Holds the list of open plazas and handles what people do there: join, move, change a cell of a
 * game board and quit. Each request finds the caller's plaza through Of, which searches the shared
 * Open list for the player's id. Join picks or opens a room with FindPlace, and Act checks a board
 * change with Change, saves it and shows it after the commit. The listeners keep plaza and
 * matchmaking apart and take people out when they log out or move.
 */
using System.Numerics;
using Kiv.Tables.Menus;

namespace Kiv.Server;

/// <summary>The plazas with people in them. A new one opens when the others are full.</summary>
internal sealed class Plazas
{
    private const int MapId = 1;

    public List<PlazaRoom> Open { get; } = [];

    public static PlazaRoom? Of(Account account) => account.Call.Server.Service<Plazas>().Open.Find(plaza => plaza.People.Contains(account.OpenId));

    [Handler]
    private static SCPlazaJoin Join(Call call, CSPlazaJoin request)
    {
        Refusal.If(Matchmaker.IsSearching(call.Me) || Room.Of(call.Me) != null, EC_PLAZA_IN_MATCHING);
        var left = Of(call.Me);
        var plaza = FindPlace(call, left);
        plaza.CountFigure(call);
        left?.Exit(call.Me);
        // Checked after the exit and before the entry, so a player who rejoins the same plaza
        // alone also counts as finding it empty.
        if (!plaza.People.Any())
            call.Data.Get<PlazaBoards>(plaza.Id).EndOldGames(call.Now);
        plaza.Enter(call.Me);
        var reply = new SCPlazaJoin { plaza_id = plaza.Id, map_id = MapId, server_ts = (int)call.Now };
        var boards = call.Data.Get<PlazaBoards>(plaza.Id);
        reply.users.AddRange(plaza.Users);
        reply.boards.AddRange(PlazaMap.Boards.Select(kind => PlazaBoards.Describe(boards.Load(plaza.Map, kind))));
        return reply;
    }

    [Handler]
    private static SCPlazaQuit Quit(Call call, CSPlazaQuit request)
    {
        Of(call.Me)?.Exit(call.Me);
        return new();
    }

    [Handler]
    private static SCPlazaAction? Act(Call call, CSPlazaAction request)
    {
        var plaza = Of(call.Me) ?? throw new Refusal(EC_PLAZA_NOT_JOINED);
        // The pattern also refuses a request whose action is null.
        Refusal.Unless(request.action is { type: PlazaActionType.PAT_MOVE or PlazaActionType.PAT_ACT }, EC_PLAZA_INVALID_ACT);
        var position = new Vector2(request.action.pos_x, request.action.pos_y);
        Refusal.Unless(plaza.Map.CanPass(position), EC_PLAZA_INVALID_COORD);
        if (request.action.type == PlazaActionType.PAT_MOVE)
        {
            plaza.Move(call.Me.OpenId, position);
            return null;
        }
        var cell = new StCellCoord(position);
        // The two lowest bits hold the value and the rest the board's kind: 18 gives kind 16 and
        // value 2.
        var (kind, value) = (request.action.data & ~3, request.action.data & 3);
        // The kind must belong to the board under the position, so a request can't name one board
        // and point at another.
        Refusal.Unless(plaza.Map[cell]!.BoardID == kind, EC_PLAZA_INVALID_DATA);
        var boards = call.Data.Get<PlazaBoards>(plaza.Id);
        var board = boards.Load(plaza.Map, kind);
        Change(board, cell, value);
        boards.Save(board, call.Now);
        // Waits for the commit, so that nobody is shown a change that wasn't stored.
        call.AfterCommit(() => plaza.Show(PlazaBoards.Describe(board)));
        if (value is PlazaMap.Black or PlazaMap.White)
            call.AfterCommit(() => plaza.Rivals.NoteStone(call.Me.OpenId, kind, value));
        return new() { action = request.action };
    }

    private static PlazaRoom FindPlace(Call call, PlazaRoom? left)
    {
        var open = call.Server.Service<Plazas>().Open;
        // A full plaza still fits the player who is in it, since Join takes them out before they
        // enter again.
        if (open.Find(other => other == left || !other.IsFull) is { } plaza)
            return plaza;
        // Takes the lowest free number: with 1 and 3 open, this is 2. The range has one number
        // more than there are plazas, so First finds one.
        var id = Enumerable.Range(1, open.Count + 1).Select(number => $"{number}").First(free => !open.Exists(other => other.Id == free));
        open.Add(plaza = new PlazaRoom(call, id, PlazaMap.Load(MapId) ?? throw new Refusal(EC_PLAZA_NOT_FOUND)));
        return plaza;
    }

    private static void Change(PlazaBoard board, StCellCoord cell, int value)
    {
        if (value == PlazaMap.Empty)
        {
            board.Clear(cell);
            return;
        }
        // A flip depends on the kind of board, any other value on the board's own rules. Clearing
        // a cell has returned above without a check.
        Refusal.Unless(value == PlazaMap.Flip ? board.Kind == PlazaMap.CheckerID : board.CanPlace(cell, value), EC_PLAZA_INVALID_DATA);
        if (value == PlazaMap.Flip)
            board.Flip(cell);
        else
            PlazaBoards.Place(board, cell, value);
    }

    [Listener]
    private static void PassChat(Call call, ChatSaid said)
    {
        if (said.Request.chat_type == ChatType.CT_PLAZA)
            said.PassTo(Of(said.Sender)?.People ?? []);
    }

    /// <summary>
    /// The counterpart of the check in Join, which refuses players who are searching or in a room.
    /// </summary>
    [Listener]
    private static void OnSearch(Call call, SearchAsked search) => Refusal.If(Of(search.Account) != null, EC_PLAZA_ALREADY_IN);

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => Of(logout.Account)?.Exit(logout.Account);

    [Listener]
    private static void OnMove(Call call, Moved move)
    {
        if (Of(move.Account) is not { } plaza)
            return;
        plaza.Exit(move.Account);
        // The room may have closed or removed the player on the way. This message brings them from the plaza to the lobby.
        move.Account.Push(new SCPlazaUpdate { exits = { move.Account.OpenId }, server_ts = (int)call.Now });
    }
}

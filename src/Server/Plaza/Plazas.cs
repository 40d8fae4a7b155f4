using System.Numerics;
using Kiv.Tables.Menus;

namespace Kiv.Server;

/// <summary>The plazas that have people in them. One fills up before the next opens.</summary>
internal sealed class Plazas
{
    private const int MapId = 1;

    public List<PlazaRoom> Open { get; } = [];

    public static PlazaRoom? Of(Account account) => account.Call.Server.Service<Plazas>().Open.Find(plaza => plaza.People.Contains(account.OpenId));

    [Handler]
    private static SCPlazaJoin Join(Call call, CSPlazaJoin request)
    {
        Refusal.If(Matchmaker.IsSearching(call.Me) || Room.Of(call.Me) != null, EC_PLAZA_IN_MATCHING);
        Of(call.Me)?.Exit(call.Me);
        var open = call.Server.Service<Plazas>().Open;
        if (open.Find(other => other.Users.Count < PlazaRoom.Capacity) is not { } plaza)
        {
            var id = Enumerable.Range(1, open.Count + 1).Select(number => $"{number}").First(free => !open.Exists(other => other.Id == free));
            open.Add(plaza = new PlazaRoom(call, id, PlazaMap.Load(MapId) ?? throw new Refusal(EC_PLAZA_NOT_FOUND)));
        }
        plaza.Enter(call.Me);
        var reply = new SCPlazaJoin { plaza_id = plaza.Id, map_id = MapId, server_ts = (int)call.Now };
        var boards = call.Data.Get<Boards>(plaza.Id);
        reply.users.AddRange(plaza.Users);
        reply.boards.AddRange(PlazaMap.Boards.Select(kind => Boards.Describe(kind, boards.Load(plaza.Map, kind))));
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
        Refusal.Unless(request.action is { type: PlazaActionType.PAT_MOVE or PlazaActionType.PAT_ACT }, EC_PLAZA_INVALID_ACT);
        var position = new Vector2(request.action.pos_x, request.action.pos_y);
        Refusal.Unless(plaza.Map.CanPass(position), EC_PLAZA_INVALID_COORD);
        if (request.action.type == PlazaActionType.PAT_MOVE)
        {
            plaza.Move(call.Me.OpenId, position);
            return null;
        }
        var board = call.Data.Get<Boards>(plaza.Id).Set(plaza.Map, new StCellCoord(position), request.action.data);
        call.AfterCommit(() => plaza.Show(board));
        return new() { action = request.action };
    }

    [Listener]
    private static void PassChat(Call call, ChatSaid said)
    {
        if (said.Request.chat_type == ChatType.CT_PLAZA)
            said.PassTo(Of(said.Sender)?.People ?? []);
    }

    [Listener]
    private static void OnSearch(Call call, SearchAsked search) => Refusal.If(Of(search.Account) != null, EC_PLAZA_ALREADY_IN);

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => Of(logout.Account)?.Exit(logout.Account);

    [Listener]
    private static void OnMove(Call call, Moved move) => Of(move.Account)?.Exit(move.Account);

    /// <summary>The stones of one plaza. Anybody may make the next move.</summary>
    [Stored("plaza-boards")]
    private sealed class Boards
    {
        public Dictionary<int, int[]> Words { get; set; } = [];

        public static PbPlazaBoard Describe(int kind, PlazaBoard board)
        {
            var described = new PbPlazaBoard { type = kind };
            described.data.AddRange(board.Words);
            return described;
        }

        public PlazaBoard Load(PlazaMap map, int kind) => new(map, kind, Words.GetValueOrDefault(kind));

        public PbPlazaBoard Set(PlazaMap map, StCellCoord cell, int data)
        {
            var (kind, value) = (data & ~3, data & 3);
            Refusal.Unless(map[cell]!.BoardID == kind && (value != PlazaMap.Flip || kind == PlazaMap.CheckerID), EC_PLAZA_INVALID_DATA);
            var board = Load(map, kind);
            if (value == PlazaMap.Flip)
                board.Flip(cell);
            else if (value == PlazaMap.Empty)
                board.Clear(cell);
            else
            {
                Refusal.Unless(board.CanPlace(cell, value), EC_PLAZA_INVALID_DATA);
                board.Place(cell, value);
            }
            Words[kind] = [.. board.Words];
            return Describe(kind, board);
        }
    }
}

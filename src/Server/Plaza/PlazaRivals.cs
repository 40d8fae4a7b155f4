using System.Numerics;
using Kiv.Tables.Menus;
using static Kiv.Tables.Menus.PlazaMap;

namespace Kiv.Server;

/// <summary>
/// The neighbours who play at the boards of one plaza. When a person has put down a stone and is alone at the board, the nearest neighbour
/// walks to the board, puts down a stone too, and waits beside it for the next move.
/// </summary>
internal sealed class PlazaRivals(PlazaRoom plaza)
{
    private const double WalkedPerSecond = 2.5;

    private static readonly TimeSpan Thinking = TimeSpan.FromSeconds(0.8);

    /// <summary>The open ids of the playing neighbours, by the kind of their board.</summary>
    private readonly Dictionary<int, string> _rivals = [];
    private readonly HashSet<int> _answering = [];

    /// <summary>The stones of people that nobody has answered yet, by the kind of their board.</summary>
    private readonly Dictionary<int, (string Player, int Colour)> _unanswered = [];

    public bool IsPlaying(string openId) => _rivals.ContainsValue(openId);

    public void NoteStone(string player, int kind, int colour) => _unanswered[kind] = (player, colour);

    /// <summary>Answers the people who wait alone, also if somebody else has left their game.</summary>
    public void AnswerPeople(Call call)
    {
        foreach (var (kind, stone) in _unanswered)
            if (!_answering.Contains(kind) && PeopleAt(kind).Select(static user => user.open_id).SequenceEqual([stone.Player]))
                Answer(call, kind, PlazaBoard.Other(stone.Colour));
    }

    /// <param name="colour">The neighbour's colour. If it can't play, the person moves again.</param>
    private void Answer(Call call, int kind, int colour) => call.AfterCommit(() =>
    {
        if (_answering.Add(kind))
            call.Server.Schedule(Thinking, later => Approach(later, kind, colour));
    });

    /// <summary>Lets neighbours walk on from boards that no person uses any more.</summary>
    public void LetGo()
    {
        foreach (var kind in _rivals.Keys.Where(kind => !PeopleAt(kind).Any()).ToList())
            _rivals.Remove(kind);
    }

    private IEnumerable<PbPlazaUser> PeopleAt(int kind) => plaza.Users.Where(user => !ComputerAccount.Is(user.open_id) && BoardBelow(user) == kind);

    private int? BoardBelow(PbPlazaUser user) => plaza.Map[new StCellCoord(PositionOf(user))]?.BoardID;

    private void Approach(Call call, int kind, int colour)
    {
        var boards = call.Data.Get<PlazaBoards>(plaza.Id);
        var board = boards.Load(plaza.Map, kind);
        var isAsked = PeopleAt(kind).Count() == 1 && board.Turn == colour;
        var choice = isAsked ? PlazaTactics.ChooseCell(board, call.Random) : null;
        if (choice is not { } cell || FindRival(kind, cell.Center) is not { } rival)
        {
            _answering.Remove(kind);
            if (board.Turn != colour || isAsked && choice == null)
                _unanswered.Remove(kind);
            if (isAsked && choice == null)
                Pass(call, boards, board);
            return;
        }
        _unanswered.Remove(kind);
        _rivals[kind] = rival.open_id;
        var way = Vector2.Distance(PositionOf(rival), cell.Center);
        plaza.Move(rival.open_id, cell.Center);
        call.Later(TimeSpan.FromSeconds(way / WalkedPerSecond), later => Play(later, kind, colour, rival.open_id, cell));
    }

    /// <summary>If the neighbour has no sensible move, it is the person's turn again.</summary>
    private void Pass(Call call, PlazaBoards boards, PlazaBoard board)
    {
        board.Pass();
        boards.Save(board, call.Now);
        call.AfterCommit(() => plaza.Show(PlazaBoards.Describe(board)));
    }

    private void Play(Call call, int kind, int colour, string rival, StCellCoord cell)
    {
        var boards = call.Data.Get<PlazaBoards>(plaza.Id);
        var board = boards.Load(plaza.Map, kind);
        // The person may have moved for both colours in the meantime.
        if (board.Turn == colour && board[cell] == Empty && board.CanPlace(cell, colour))
        {
            PlazaBoards.Place(board, cell, colour);
            boards.Save(board, call.Now);
        }
        call.AfterCommit(() =>
        {
            plaza.Show(PlazaBoards.Describe(board));
            plaza.Move(rival, plaza.Map.NearestOffBoards(cell));
            _answering.Remove(kind);
        });
        // If the person can't move, it is the neighbour's turn again.
        if (board.Turn == colour)
            Answer(call, kind, colour);
    }

    private PbPlazaUser? FindRival(int kind, Vector2 goal) => plaza.Users.Find(user => user.open_id == _rivals.GetValueOrDefault(kind))
        ?? plaza.Users.Where(user => ComputerAccount.Is(user.open_id) && !IsPlaying(user.open_id)).MinBy(user => Vector2.Distance(PositionOf(user), goal));

    private static Vector2 PositionOf(PbPlazaUser user) => new(user.pos_x, user.pos_y);
}

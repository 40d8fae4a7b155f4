using System.Numerics;
using Kiv.Tables.Menus;

namespace Kiv.Server;

/// <summary>
/// One plaza and the people in it. Moves are collected before they are sent, because a player who holds a button sends one in each frame,
/// and clients apply only one update in each frame.
/// </summary>
internal sealed class PlazaRoom
{
    private const int Capacity = 30, Strollers = 6, TicksBetweenStrolls = 70;
    private static readonly TimeSpan Pace = TimeSpan.FromSeconds(0.1);

    private SCPlazaUpdate _news = new();

    public PlazaRoom(Call call, string id, PlazaMap map)
    {
        (Id, Map, Rivals) = (id, map, new PlazaRivals(this));
        Users.AddRange(Neighbours.All(call).Take(Strollers).Select(neighbour => Describe(neighbour, map.RandomStrollPosition(call.Random))));
        call.Later(Pace, Tick);
    }

    public string Id { get; }
    public PlazaMap Map { get; }
    public List<PbPlazaUser> Users { get; } = [];
    public IEnumerable<string> People => Users.Select(user => user.open_id).Where(id => !ComputerAccount.Is(id));
    public bool IsFull => Users.Count >= Capacity;
    public PlazaRivals Rivals { get; }

    public void Enter(Account account)
    {
        var user = Describe(account, Map.RandomStartingPosition(account.Call.Random));
        user.owner = !People.Any();
        Tell(account.Call, new SCPlazaUpdate { enters = { user } });
        Users.Add(user);
    }

    /// <summary>Removes the player. If the owner leaves, the person who has been there longest becomes the owner.</summary>
    public void Exit(Account account)
    {
        var wasOwner = Users.Exists(user => user.open_id == account.OpenId && user.owner);
        Users.RemoveAll(user => user.open_id == account.OpenId);
        _news.changes.RemoveAll(user => user.open_id == account.OpenId);
        var update = new SCPlazaUpdate { exits = { account.OpenId } };
        if (wasOwner && Users.Find(static user => !ComputerAccount.Is(user.open_id)) is { } heir)
        {
            heir.owner = true;
            update.changes.Add(new PbPlazaUser { open_id = heir.open_id, owner = true });
        }
        Tell(account.Call, update);
    }

    /// <summary>Refuses a player who makes the others' clients draw a figure again and again.</summary>
    public void CountFigure(Call call)
    {
        foreach (var openId in People)
            call.CountMessageTo(openId);
    }

    /// <summary>Shows the player's new look. Clients replace the figure of a player who enters again.</summary>
    public void Redraw(Account account)
    {
        CountFigure(account.Call);
        var index = Users.FindIndex(user => user.open_id == account.OpenId);
        var user = Describe(account, new(Users[index].pos_x, Users[index].pos_y));
        user.owner = Users[index].owner;
        Users[index] = user;
        Tell(account.Call, new SCPlazaUpdate { enters = { user } });
    }

    public void Move(string openId, Vector2 to)
    {
        var user = Users.Find(other => other.open_id == openId)!;
        (user.pos_x, user.pos_y) = (to.X, to.Y);
        _news.changes.RemoveAll(change => change.open_id == openId);
        _news.changes.Add(new PbPlazaUser { open_id = openId, pos_x = to.X, pos_y = to.Y });
    }

    public void Show(PbPlazaBoard board)
    {
        _news.boards.RemoveAll(old => old.type == board.type);
        _news.boards.Add(board);
    }

    private static PbPlazaUser Describe(Account account, Vector2 position)
    {
        var profile = account.Profile;
        var character = account.DescribeCharacter(account.Get<Loadout>().Character);
        PbItem?[] worn = [character.item_head, character.item_body, character.item_hat, character.item_rear, character.item_face, character.item_effect];
        var user = new PbPlazaUser
        {
            open_id = account.OpenId, nickname = profile.Nickname, level = profile.Level, char_id = character.char_id, char_color = character.char_color,
            profile_image_idx = profile.Image, profile_border = profile.Border, pos_x = position.X, pos_y = position.Y,
            uploaded_picture_url = Album.PhotoOf(account),
        };
        user.parts.AddRange(worn.Append(character.item_probs).OfType<PbItem>().Select(item => item.item_id));
        return user;
    }

    private void Tick(Call call)
    {
        foreach (var lost in People.Select(id => new Account(call, id)).Where(account => account.Client is not { IsLost: false }).ToList())
        {
            Exit(lost);
            // If the player's session resumes, this message sends them back to the lobby.
            lost.Push(new SCPlazaUpdate { exits = { lost.OpenId }, server_ts = (int)call.Now });
        }
        if (!People.Any())
        {
            call.Server.Service<Plazas>().Open.Remove(this);
            return;
        }
        Rivals.LetGo();
        Rivals.AnswerPeople(call);
        var strollers = Users.Where(user => ComputerAccount.Is(user.open_id) && !Rivals.IsPlaying(user.open_id));
        foreach (var stroller in strollers.Where(_ => call.Random.Next(TicksBetweenStrolls) == 0))
            Move(stroller.open_id, Map.RandomStrollPosition(call.Random));
        if (_news.changes.Count + _news.boards.Count > 0)
            Tell(call, _news);
        _news = new();
        call.Later(Pace, Tick);
    }

    /// <summary>Unlike <see cref="Account.Push"/>, this refuses nothing, because <see cref="Users"/> has already changed.</summary>
    private void Tell(Call call, SCPlazaUpdate update)
    {
        update.server_ts = (int)call.Now;
        foreach (var client in People.Select(call.Server.FindClient).OfType<Client>())
            call.Push(client, update);
    }
}

using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Journeys.Online;

/// <summary>A match between <see cref="MatchClient"/>s and computer players on a stepped server, for tests and the benchmark.</summary>
public sealed class WiredMatch
{
    public const double Frame = 1 / 60.0;

    private readonly SteppedServer _world;

    /// <summary>
    /// Things that are still falling. They land by each machine's own clock, and a client's clock runs a moment longer than the judge's.
    /// </summary>
    private readonly HashSet<uint> _inTheAir = [];
    private List<string> _judgeAtEnd = [];

    /// <param name="people">The people, who take the first slots. Computer players take the others.</param>
    /// <param name="seed">Chooses the map, the characters and the skills.</param>
    public WiredMatch(SteppedServer world, GameMode mode, IReadOnlyList<ProtocolClient> people, int seed = 1, Func<MatchOrder, MatchOrder>? amend = null)
    {
        _world = world;
        var order = Order(mode, [.. people.Select(person => person.OpenId)], seed);
        Room = order.Room;
        Clients = [.. people.Select(person => new MatchClient(person, world.Time) { Room = Room })];
        world.Server.Run(call => Matches.Start(call, amend?.Invoke(order) ?? order));
        Judge = Matches.JudgeOf(world.Server, people[0].OpenId)!;
        Judge.Core.Events.RegisterEventCallback<PlacedBubbleEventData>(placed => _inTheAir.Add(placed.BubbleUID));
        Judge.Core.Events.RegisterEventCallback<TileObjectChangeEventData>(change => _inTheAir.Remove(change.TileObj.UID));
        Judge.Core.OnCoreUpdate += _ =>
        {
            if (!Judge.IsOver)
                return;
            var snapshot = Judge.TakeSnapshot();
            _inTheAir.UnionWith(snapshot.WaitingItems.Select(item => item.ItemUID));
            _judgeAtEnd = Describe(Judge.Core, snapshot.Records.OfType<ScoreInfoEventData>().First());
        };
    }

    public SCMatchRoomJoined Room { get; }
    public LocalMatch Judge { get; }
    public List<MatchClient> Clients { get; }

    public static MatchOrder Order(GameMode mode, IReadOnlyList<string> people, int seed = 1)
    {
        var random = new Random(seed);
        var maps = MapsTable.Get()!.Rows.Where(map => map.EnableGameMode.Contains((int)mode) && LocalMatch.CountStarts(map.ID) >= mode.PlayerCount()).ToList();
        var map = maps[random.Next(maps.Count)].ID;
        var room = new SCMatchRoomJoined { game_mode = mode, map_id = map, map_hash = MatchMaps.HashOf(map), match_id = $"match-{seed}" };
        var seats = new List<MatchSeat>();
        for (var slot = 0; slot < mode.PlayerCount(); slot++)
        {
            var (isBot, character) = (slot >= people.Count, CharacterTable.GetTableRow(random.Next(1, 13))!);
            var (super, basics) = (Draw(ESkillClassType.kSuperSkill)[0], Draw(ESkillClassType.kNormalSkill));
            var player = new MatchPlayer(character.ID, mode.TeamCount() > 0 ? slot % mode.TeamCount() : slot)
            {
                AI = isBot ? new AIPattern(1, 0, 6) : null,
                CharacterGrade = random.Next(1, 6),
                Skills = new(super, basics[0], basics[1], character.CharacterSkillId),
                SkillLevels = new Dictionary<int, int> { [super] = random.Next(1, 11) },
            };
            seats.Add(new(slot, isBot ? $"bot-{slot}" : people[slot], player));
            room.users.Add(new()
            {
                uid = slot, character_id = (uint)character.ID, team = player.Team, platform_id = seats[^1].OpenId, nickname = seats[^1].OpenId, user_level = 1,
                type = isBot ? MatchSlotUserType.MUT_AI : MatchSlotUserType.MUT_USER,
            });
        }
        room.slots.AddRange(Enumerable.Range(0, GameConfig.MATCH_SLOT_COUNT).Select(slot => new MatchSlotState { available = slot >= seats.Count }));
        return new(room, seats);

        int[] Draw(ESkillClassType type) =>
            [.. SkillDescriptionTable.Get()!.Rows.Where(row => row.SkillAvailable && row.GetSkillClassType() == type).Select(row => row.ID)
                .OrderBy(_ => random.Next())];
    }

    public void Step()
    {
        _world.Run(Frame);
        Clients.ForEach(client => client.Update());
    }

    public void Run(double seconds)
    {
        for (var left = seconds; left > 0; left -= Frame)
            Step();
    }

    public void Until(Func<bool> condition, double seconds = 400)
    {
        for (; !condition(); seconds -= Frame)
        {
            if (seconds < 0)
                throw new TimeoutException("Waited in vain in a match.");
            Step();
        }
    }

    public void UntilPlaying() => Until(() => Clients.TrueForAll(client => client.Core is { IsInitialControlAllocationComplete: true }));

    public void UntilOver() => Until(() => Clients.TrueForAll(client => client.Result != null));

    /// <summary>
    /// Returns the differences between a client's board and the judge's at the end. Players who have left are
    /// ignored, since they stay on a client's board.
    /// </summary>
    public List<string> Disagreements(GameCore core)
    {
        core.TryGetScoreInfo(out var scores);
        var own = Describe(core, scores ?? new()).Where(line => !line.StartsWith("player", StringComparison.Ordinal) || IsKnownToJudge(line)).ToList();
        return [.. _judgeAtEnd.Except(own).Select(line => $"judge: {line}"), .. own.Except(_judgeAtEnd).Select(line => $"client: {line}")];

        bool IsKnownToJudge(string line) => _judgeAtEnd.Exists(other => other.Split(':')[0] == line.Split(':')[0]);
    }

    /// <summary>
    /// Describes everything that must be equal on all boards, with one line for each thing. The players'
    /// positions are left out, since they are always late.
    /// </summary>
    private List<string> Describe(GameCore core, ScoreInfoEventData scores) =>
    [
        // A trap that goes off in the last tick is still on the judge's board.
        .. core.Tiles.SelectMany(tile => tile.Objects)
            .Where(thing => !_inTheAir.Contains(thing.UID) && thing is not SkillTrapObject { IsTriggered: true }).Select(Describe),
        .. core.Players.Select(player => $"player {player.UID}: {Describe(player)}"),
        .. scores.TeamScoreMap.Select(team => $"team {team.Key}: {team.Value}"),
        .. scores.UserScoreMap.Select(user => $"score of {user.Key}: {user.Value}"),
    ];

    private static string Describe(TileObjectBase thing) =>
        $"{thing.Coordinate} {thing.GetType().Name} {thing.UID} {(thing as ItemObject)?.ItemID ?? (thing as TileObject)?.HP}";

    private static string Describe(Player player) =>
        $"{(player.State is Player.PlayerDeadState ? "popped" : player.IsInBalloonState ? "trapped" : $"free, hp {player.HP}")}, "
        + $"levels {player.BubbleStatLevel} {player.PowerStatLevel} {player.SpeedStatLevel}, kick {player.CanKick}, throw {player.CanThrow}, "
        + $"skills {string.Join(' ', SkillButtons.Select(button => Math.Max(0, player.GetSkillIdFromInputType(button))))}, super {player.SuperSkillId}, "
        + $"ride {player.Riding.TableID}, flag {player.HasFlag}, bubbles out {player.UsedBubbleCount - CountShown(player)}";

    private static readonly EInputType[] SkillButtons = [EInputType.kSuperSkillButton, EInputType.kNormalSkill01Button, EInputType.kNormalSkill02Button];

    /// <summary>
    /// The number of bubbles that the client shows before the judge's answer. The match ended before these could be answered.
    /// </summary>
    private static int CountShown(Player player) =>
        player.CoreLogic!.GetPendingBubbles().Count(pending => pending.PlayerUID == player.UID && pending.BubbleContext != null);
}

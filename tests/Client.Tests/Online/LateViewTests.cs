/*
 * Checks that a MatchView drawn from a client's core comes out right even when that client missed
 * messages or joined late. The tests step the match and then draw one frame of the ClientHost, so
 * game and picture advance together. In the long test, Compare holds the words that ViewWords
 * gives for a late view against those of the first view, counts lasting differences in _differing
 * and collects them in _faults, which is asserted at the end. The two shorter tests look at single
 * things in the picture after a cut line or a death.
 */
using Kiv.Client.Match;
using Kiv.Client.Tests.View;
using Kiv.Common;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;
using Xunit;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Tests.Online;

/// <summary>
/// Ann plays on although her connection breaks off several times. A viewer who joins later and watches her must see
/// the same as she does, whatever skills are used.
/// </summary>
public sealed class LateViewTests : OnlineTest
{
    /// <summary>
    /// For how many frames the pictures may differ: messages arrive late, and only those who were there see a popped player fade for two
    /// seconds.
    /// </summary>
    private const int Patience = 150;

    /// <summary>
    /// Counts for how many compared frames in a row one word of one player in one view has
    /// differed; an equal frame sets it back to 0.
    /// </summary>
    private readonly Dictionary<string, int> _differing = [];
    private readonly List<string> _faults = [];

    [Theory]
    [InlineData(26)]
    [InlineData(42)]
    public void Late_comers_see_the_same_as_who_stayed_through_cut_lines(int seed)
    {
        using var host = new ClientHost();
        // One Random draws both the skills and the lengths of the cuts, so changing the order of
        // its calls changes what a seed plays.
        var random = new Random(seed);
        var match = new WiredMatch(World, GM_21_STANDARD_2V2, [Ann, Bob], seed, order => order with
        {
            Duration = 60, Seats = [.. order.Seats.Select(seat => seat with { Player = seat.Player with { Skills = DrawSkills(random) } })],
        });
        match.UntilPlaying();
        List<MatchView> views = [new(host.Host, match.Clients[0].Core!)];
        for (var i = 0; i < 4; i++)
        {
            World.Network.IsDown = true;
            World.Network.Cut();
            // Next leaves out its upper bound: the line is cut for 2 to 7 seconds, and 3 to 5
            // seconds pass before and after the next viewer joins.
            Run(random.Next(2, 8));
            World.Network.IsDown = false;
            match.Clients.ForEach(client => client.Connection.Session.Reconnect());
            Run(random.Next(3, 6));
            views.Add(new(host.Host, Join(match, $"Cid{i}")));
            Run(random.Next(3, 6));
        }
        views.ForEach(view => view.Dispose());
        Assert.True(_faults.Count == 0, string.Join('\n', _faults));

        void Run(int seconds)
        {
            for (var frames = 60 * seconds; frames > 0; frames--)
            {
                match.Step();
                host.Run(1, 1 / 60.0);
                // While the line is down, and in the last three seconds, nothing is compared and
                // the counts stay as they are.
                if (!World.Network.IsDown && match.Judge.TimeLeft > 3)
                    views.ForEach(view => Compare(view, views[0], views.IndexOf(view)));
            }
        }
    }

    [Fact]
    public void What_ended_while_the_line_was_cut_is_over_in_the_picture()
    {
        const int Smoke = 1013011;
        using var host = new ClientHost();
        var match = StartDuel();
        var (judge, core) = (match.Judge.Core, match.Clients[0].Core!);
        using var view = new MatchView(host.Host, core);
        // Players can't be harmed before this.
        match.Until(() => !judge.Players[0].IsSpawnBarrierActive);
        judge.Events.SendEvent(new EffectOfSkillEventData(1, Smoke, 1, judge.Players[0].TargetCoord, SkillScopes.Calculate(
            judge, judge.Players[0].TargetCoord, new(EScopeType.kNone, 0), EDirectionType.kNone)));
        Run(1);
        // The smoke hides this point now, which gives the same question at the end its meaning.
        Assert.False(view.Fog.Shows(new(-50, -50)));

        World.Network.IsDown = true;
        World.Network.Cut();
        Run(1);
        // The pop begins and ends on the judge while the line is cut, so Ann's client hears of
        // neither as it happens.
        Assert.True(judge.TryPop(judge.Players[1]));
        Run(12);
        Assert.IsType<Player.PlayerNeutralState>(judge.Players[1].State);
        World.Network.IsDown = false;
        match.Clients.ForEach(client => client.Connection.Session.Reconnect());
        Run(4);
        Assert.True(view.Fog.Shows(new(-50, -50)));
        Assert.False(view.Players.Find(1)!.Motion.IsHeld);

        void Run(int seconds)
        {
            for (var frames = 60 * seconds; frames > 0; frames--)
            {
                match.Step();
                host.Run(1, 1 / 60.0);
            }
        }
    }

    [Fact]
    public void Only_who_was_there_sees_somebody_go()
    {
        using var host = new ClientHost();
        var match = StartDuel();
        using var first = new MatchView(host.Host, match.Clients[0].Core!);
        Step();
        // In a slow frame, a player may leave the bubble and disappear at once.
        var leaver = (NetworkPlayerRole)match.Clients[0].Core!.Players[1].Role!;
        // Both changes fall between two drawn frames and are made in this client's core, not in
        // the judge's.
        leaver.ProceedNext<Player.PlayerOutBalloonState>();
        leaver.SetPlayerInitiallyDead(isPermanentDeath: true);
        Step();
        Step();
        Assert.IsType<Player.PlayerDeadState>(leaver.State);
        Assert.True(first.Players.Find(1)!.IsVisible);

        match.Judge.Core.ChangePlayerStateForcibly<Player.PlayerDeadState>(match.Judge.Core.Players[1]);
        using var late = new MatchView(host.Host, Join(match, "Cid"));
        // Draws the first picture before the match continues.
        host.Run(1, 1 / 60.0);
        Assert.False(late.Players.Find(1)!.IsVisible);
        Step();
        Assert.False(late.Players.Find(1)!.IsVisible);

        void Step()
        {
            match.Step();
            host.Run(1, 1 / 60.0);
        }
    }

    private static GameCore.StSkillConfig DrawSkills(Random random)
    {
        var (super, basic) = (Of(ESkillClassType.kSuperSkill), Of(ESkillClassType.kNormalSkill));
        return GameCore.StSkillConfig.CreateForTraining(super[0], basic[0], basic[1], 0);

        // Random sort keys shuffle the list, so basic[0] and basic[1] are different skills. It
        // takes at least one super skill and two normal ones.
        int[] Of(ESkillClassType type) => [.. SkillDescriptionTable.Get()!.Rows
            .Where(row => row.SkillAvailable && row.GetSkillClassType() == type).Select(row => row.ID).OrderBy(_ => random.Next())];
    }

    private GameCore Join(WiredMatch match, string name)
    {
        var client = new MatchClient(AddClubMate(name), World.Time);
        client.Connection.Send(new CSWatchMatch { target_openid = Bob.OpenId });
        match.Clients.Add(client);
        match.Until(() =>
        {
            // Room is null until it has arrived. Then its first user gets the watcher's own id,
            // again at each check until the core exists.
            client.Room?.users[0].platform_id = client.Connection.OpenId;
            return client.Core != null;
        }, seconds: 5);
        return client.Core!;
    }

    private void Compare(MatchView late, MatchView first, int number)
    {
        foreach (var player in late.Core.Players)
        {
            var same = first.Core.GetPlayerByUID(player.UID)!;
            // With the player in different cells the pictures can't agree, so the counts are left
            // alone.
            if (same.TargetCoord != player.TargetCoord)
                continue;
            var wanted = ViewWords.Of(first, same);
            foreach (var (word, seen) in ViewWords.Of(late, player))
            {
                var id = $"view {number}, player {player.UID}, {word}";
                _differing[id] = Equals(seen, wanted[word]) ? 0 : _differing.GetValueOrDefault(id) + 1;
                // Testing for equality reports a lasting difference once: the 150th frame in a
                // row, after 2.5 seconds, adds a fault and the 151st none. After 149 frames, one
                // equal frame starts the count again.
                if (_differing[id] == Patience)
                    _faults.Add($"{late.Core.CurrentTime:0.0} {id}: {seen}, not {wanted[word]}");
            }
        }
    }
}

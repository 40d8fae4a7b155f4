/*
 * Checks that what clients report about their use of the game is added up into readable lines, and
 * that invented or endless reports can't make the totals grow without limit.
 */
namespace Kiv.Server.Tests;

public sealed class UsageTests : ServerTest
{
    [Fact]
    public void Reports_add_up_for_the_operator_and_inventions_come_to_an_end()
    {
        var ann = World.AddPlayer("Ann");
        // The -3 seconds count as a visit of 0, so the lobby has (10 + 0) / 2 = 5 s on average. In
        // the same way the huge delay below is cut to 60000.
        ann.Send(new CSLogUserBehavior { feature_name = { "lobby", "mail", "lobby" }, tab_name = { "", "2", "" }, stay_time_in_seconds = { 10, 5, -3 } });
        ann.Send(new CSMatchUpdateUserPref { pref_info = { new() { pref_type = MatchPreferenceType.MPT_CONTROLL, pref_value = 2 } } });
        ann.Send(new CSQuitMatch { udp_stats = { new PbLatencyStat { avg_ms = 40, max_ms = 90 }, new PbLatencyStat { avg_ms = 60, max_ms = int.MaxValue } } });
        ann.Send(new CSLogTrialField());
        ann.Send(new CSLogTrialField { playtime = 59, playcount = 1, is_finish = true });
        ann.Send(new CSTutorialEventLog { tutorial_id = 1, tutorial_type = 3 });
        World.Run(0.1);
        Assert.Equal(["free practice: 1 visits of 59 s", "lobby: 2 visits of 5 s", "mail/2: 1 visits of 5 s", "touch: 1 times",
            "tutorial 1, step 3: 1 times", "UDP: 50 ms late, 60000 at worst"], Describe());

        for (var i = 0; i < 1000; i++)
            ann.Send(new CSLogUserBehavior { feature_name = { $"invented {i}" }, tab_name = { "" }, stay_time_in_seconds = { 0 } });
        World.Run(1);
        // A thousand invented names leave at most 500 entries.
        Assert.InRange(World.Server.Run(call => call.Data.Get<Usage>().Stays.Count), 100, 500);
        var ben = World.AddPlayer("Ben");
        // Ann's inventions mustn't crowd out Ben's visit. The second name starts with an escape
        // character and mustn't be listed ahead of the club.
        ben.Send(new CSLogUserBehavior { feature_name = { "club", "\u001b[2J" }, tab_name = { "", "" }, stay_time_in_seconds = { 9999, 9999 } });
        World.Run(0.1);
        Assert.Equal("club: 1 visits of 9999 s", Describe()[0]);
        Assert.Contains("lobby: 2 visits of 5 s", Describe());

        // These reports wait in a queue, which mustn't fill up.
        for (var i = 0; i < 1000; i++)
            ben.Send(new CSQuitMatch { tcp_stats = { new PbLatencyStat() } });
        World.Run(1);
        // A thousand reports from one player raise the count to just 20.
        Assert.Equal(20, World.Server.Run(call => call.Data.Get<Usage>().Delays["TCP"].Count));

        string[] Describe() => World.Server.Run(Usage.Describe).Split('\n');
    }
}

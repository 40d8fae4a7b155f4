using Kiv.Simulation.Referee;

namespace Kiv.Server.Tests;

/// <summary>
/// New accounts play their first matches alone, in the mode that Play offers. A weak computer player moves for them, but stands still
/// for two out of five seconds.
/// </summary>
public sealed class BeginnerTests : ServerTest
{
    private static readonly AIPattern Weak = new(Type: 1, Time: 0, Level: 2);

    [Theory]
    [InlineData(10)]
    [InlineData(100, Explicit = true)]
    public void Beginners_pop_somebody_within_two_matches(int beginners)
    {
        World.Server.Options.ServesOnePlayer = true;
        var successful = Enumerable.Range(0, beginners).Count(i =>
        {
            var beginner = World.AddPlayer($"Ann{i}");
            var mode = GameMode.GM_21_CASUAL_MODE;
            return PopsSomebody(beginner, ref mode) || PopsSomebody(beginner, ref mode);
        });
        // Nine out of ten beginners succeed. With only ten beginners, bad luck may lower this to eight.
        Assert.InRange(successful, (beginners > 10 ? 0.9 : 0.8) * beginners, beginners);
    }

    /// <param name="mode">A mode or a group of modes. For a group, the server chooses the mode, and Play then offers it again.</param>
    private bool PopsSomebody(ProtocolClient player, ref GameMode mode)
    {
        mode = player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = mode }).game_mode;
        Play(player, Weak, static second => second % 5 >= 2);
        return With(player, account => account.Get<MatchRecords>().History[0].kill > 0);
    }
}

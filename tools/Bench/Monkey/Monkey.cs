using Kiv.Client.Net;
using Kiv.Common;
using Kiv.Journeys.Driving;

namespace Kiv.Bench.Monkey;

/// <summary>
/// A player who presses random controls, has mishaps, and must regularly find the way back to the lobby. The seed determines the whole run.
/// </summary>
internal sealed class Monkey
{
    private const int Presses = 4000, MostFaults = 12;

    /// <summary>The average number of presses between two such events.</summary>
    private const int MishapEvery = 100, MishapEveryRequest = 12, CompanionEvery = 2, HomeEvery = 200;

    private readonly int _seed;
    private readonly Driver _game;
    private readonly Random _random;
    private readonly Diary _diary;
    private readonly Hands _hands;
    private readonly Mishaps _mishaps;
    private readonly Companion _companion;
    private readonly Witness _witness;
    private readonly List<Fault> _faults = [];

    private Monkey(int seed, Driver game, bool isWatched)
    {
        (_seed, _game, _random, _diary) = (seed, game, new Random(seed), new Diary(game, isWatched));
        (_hands, _mishaps, _companion) = (new(game, _random, _diary), new(game, _random, _diary), new(game, _random, _diary));
        _witness = new(game);
    }

    /// <param name="isWatched">Whether every press is printed, and the run stops at the first fault.</param>
    public static Outcome Play(int seed, bool isWatched)
    {
        using var game = Computer.Start(seed);
        GlobalRandom.Seed(seed);
        var monkey = new Monkey(seed, game, isWatched);
        monkey.Try(() => Players.Begin(game, seed, monkey._random));
        for (var isWell = true; monkey._diary.Presses < Presses && monkey._faults.Count < (isWatched ? 1 : MostFaults);)
        {
            // Restarts the program after a fault, since the broken state would only cause more faults.
            isWell = monkey.Try(isWell ? monkey.TakeTurn : monkey._mishaps.Restart);
        }
        if (isWatched)
            monkey._faults.ForEach(Console.Error.WriteLine);
        return new Outcome(monkey._diary.Presses, [.. Driver.EverOpened], monkey._faults);
    }

    private void TakeTurn()
    {
        if (_game.Host.IsQuitting)
            _mishaps.Restart();
        _hands.PressAnything();
        // A mishap is most likely right after a press, while its request is on the way.
        if (_random.Next(KivGameServerManager.Instance.IsWaitingReply ? MishapEveryRequest : MishapEvery) == 0)
            _mishaps.Happen();
        if (_random.Next(CompanionEvery) == 0)
            _companion.Act();
        _hands.Rest();
        Balances.CheckNoneIsNegative(_game);
        _witness.CheckOutcomesAreTold();
        if (_game.Host.IsQuitting || _random.Next(HomeEvery) != 0 && _diary.Presses != Presses)
            return;
        _mishaps.MendNetwork();
        new WayHome(_game, _random, _diary, _hands).Walk();
        Balances.CheckBothSidesAgree(_game);
    }

    private bool Try(Action act)
    {
        try
        {
            act();
            return true;
        }
        catch (Exception failure)
        {
            var message = failure is JourneyException or FaultException ? failure.Message : failure.ToString();
            _faults.Add(new Fault((failure as FaultException)?.Kind ?? FaultKind.Error, _seed, _diary.Presses, message, _diary.Last));
            return false;
        }
    }
}

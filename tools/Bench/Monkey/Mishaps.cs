/*
 * Causes trouble from outside the player's control: a failing network, server restarts, jumps of
 * the clock, window events and closed content. Monkey calls Happen at random after a press,
 * Restart after a fault or when the game is quitting, and MendNetwork before the walk home. Most
 * mishaps act at once, but an outage lasts until the time in _downUntil, which a handler of the
 * driver's Stepping event checks.
 */
using Kiv.Client.Models;
using Kiv.Engine.Input;
using Kiv.Journeys.Driving;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Bench.Monkey;

/// <summary>Events that the player can't control, such as a lost connection.</summary>
internal sealed class Mishaps
{
    private static readonly int[] LatenciesInMs = [0, 80, 250, 400, 800];
    private static readonly (int Width, int Height)[] Windows = [(1280, 720), (1024, 768), (2560, 1080)];

    private readonly Driver _game;
    private readonly Random _random;
    private readonly Diary _diary;
    /// <summary>
    /// In seconds of the game's time, like Now. With 0 there is no outage.
    /// </summary>
    private double _downUntil;

    public Mishaps(Driver game, Random random, Diary diary)
    {
        (_game, _random, _diary) = (game, random, diary);
        // Evaluated at each step, so an outage ends by itself, and MendNetwork takes effect at the
        // next step.
        game.Stepping += () => game.Server.Network.IsDown = Now < _downUntil;
    }

    private double Now => _game.Time.GetElapsedTime(0).TotalSeconds;

    public void Happen()
    {
        // The number of entries is the weight: Cut has 5 of 22, PullCable 3 and Kick 1.
        Action[] all =
        [
            Cut, Cut, Cut, Cut, Cut, PullCable, PullCable, PullCable, ChangeLatency, ChangeLatency, ChangeLatency, RestartServer, Restart, Kick,
            PassDays, PassHours, PassHours, LoseFocus, LoseFocus, Resize, CloseWindow, CloseContent,
        ];
        all[_random.Next(all.Length)]();
    }

    public void MendNetwork() => _downUntil = 0;

    public void Restart()
    {
        // A walk home that ends in an exception leaves its held log behind. Dropping it keeps that
        // old copy out of later faults.
        _diary.LetGo();
        _diary.Note("the program restarts");
        _game.Restart();
    }

    private void Cut()
    {
        _diary.Note("the connection is cut");
        _game.Server.Network.Cut();
    }

    private void PullCable()
    {
        // Lasts 3 to 60 seconds. A new outage replaces the end of a running one, and may thus
        // shorten it.
        _downUntil = Now + _random.Next(3, 61);
        _diary.Note($"the network is down until {_downUntil:0} s");
    }

    private void ChangeLatency()
    {
        _game.Server.Network.Latency = TimeSpan.FromMilliseconds(LatenciesInMs[_random.Next(LatenciesInMs.Length)]);
        _diary.Note($"the latency is {_game.Server.Network.Latency.TotalMilliseconds} ms");
    }

    private void RestartServer()
    {
        _diary.Note("the server restarts");
        _game.Server.Restart();
    }

    private void Kick()
    {
        _diary.Note("the operator sends the player away");
        _game.Server.Server.Run(call =>
        {
            // Without an account for the client's login ID, only the diary's note remains.
            if (call.Find(DataManager.User.ServerData.LoginID) is { } account)
                Switches.Kick(account);
        });
    }

    private void CloseContent()
    {
        var closed = _game.Server.Server.Switches.ClosedContents;
        closed.Clear();
        // Draws 0 to 3 items, and the set drops repeated ones. As the set was cleared before, a
        // draw of 0 opens everything again.
        closed.UnionWith(_random.GetItems(Enum.GetValues<MaintenanceContent>(), _random.Next(4)));
        _diary.Note($"closed for maintenance: {string.Join(", ", closed)}");
    }

    private void PassDays()
    {
        var days = _random.Next(3) == 0 ? _random.Next(2, 45) : 1;
        _diary.Note($"{days} days pass");
        _game.Server.Restart(TimeSpan.FromDays(days));
        Restart();
    }

    private void PassHours()
    {
        var hours = _random.Next(1, 24);
        _diary.Note($"{hours} hours pass");
        _game.Server.MoveClock(TimeSpan.FromHours(hours));
    }

    private void LoseFocus()
    {
        _diary.Note("the window is minimised for a moment");
        // The events on return mirror this order: visible first, then focused.
        _game.Tell(new FocusEvent(false), new VisibilityEvent(false));
        _game.Step(_random.Next(1, 10));
        _game.Tell(new VisibilityEvent(true), new FocusEvent(true));
    }

    private void Resize()
    {
        var (width, height) = Windows[_random.Next(Windows.Length)];
        _diary.Note($"the window is {width}x{height}");
        _game.Tell(new ResizeEvent(width, height, 1));
    }

    private void CloseWindow()
    {
        _diary.Note("the window's close button");
        // If this makes the host quit, the monkey's next turn starts with a restart.
        _game.Tell(new QuitEvent());
    }
}

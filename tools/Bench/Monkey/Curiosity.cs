using Kiv.Client.Stages;

namespace Kiv.Bench.Monkey;

/// <summary>
/// Prefers controls that were rarely pressed, or that previously led towards a screen with such controls. Without the second rule the monkey
/// would get stuck in a shop's thousand rows, and never reach deeply nested screens.
/// </summary>
internal sealed class Curiosity(Random random)
{
    /// <summary>The factor by which a screen's score decays for each press needed to reach it.</summary>
    private const double Discount = 0.75;

    /// <summary>For a number of presses, one part of the game gets this much extra weight, so that its deepest screens are reached too.</summary>
    private const int Favour = 200, PressesOfFavour = 400;

    private static readonly string[][] Parts =
    [
        ["kMM", "ModeSwitch"], ["Club"], ["Profile", "Partner"], ["Training", "Practice", "Guide_"], ["Plaza", "Chatting"], ["Bingo", "Minigame", "Island"],
        ["MatchingRoom_Custom", "Arcade"], ["Match", "Result", "Replay"], ["Shop", "Gacha"], ["Core"], ["Pet", "Skill", "Character"],
        ["Preference", "Menu"], ["Friend", "Invit", "Mail"], ["Pass", "Event", "Quest"], ["Rank", "Season"],
    ];

    private readonly Dictionary<string, int> _presses = [];
    private readonly Dictionary<string, string> _leadsTo = [];
    private readonly Dictionary<string, double> _appeal = [];
    private string _screen = "";
    private string? _lastPressed;
    private string[] _favourite = [];
    private int _choices;

    public void Arrive(List<Target> targets)
    {
        if (targets.Count == 0)
            return;
        _screen = $"{UISceneManager.GetLastScene()?.GetType().Name} {string.Join(' ', targets.Select(target => target.Slot).Distinct())}";
        if (_lastPressed != null)
            _leadsTo[_lastPressed] = _screen;
        _lastPressed = null;
        _appeal[_screen] = targets.Max(Appeal);
    }

    public Target? Choose(List<Target> targets)
    {
        if (_choices++ % PressesOfFavour == 0)
            _favourite = random.GetItems(Parts, 1)[0];
        var isWhim = random.Next(6) == 0;
        if (targets.MaxBy(target => isWhim ? random.NextDouble() : Appeal(target) * (1 + random.NextDouble())) is not { } chosen)
            return null;
        foreach (var name in new[] { chosen.Name, chosen.Kind, $"{chosen.Slot}" }.Distinct())
            _presses[name] = _presses.GetValueOrDefault(name) + 1;
        _lastPressed = _screen + chosen.Name;
        return chosen;
    }

    private double Appeal(Target target)
    {
        double Rarity(string name) => 1.0 / (1 + _presses.GetValueOrDefault(name));
        var own = Rarity(target.Name) * Rarity(target.Kind) * Math.Pow(Rarity($"{target.Slot}"), 0.25) * (_favourite.Any(target.Kind.Contains) ? Favour : 1);
        return _leadsTo.TryGetValue(_screen + target.Name, out var next) && next != _screen ? Math.Max(own, Discount * _appeal[next]) : own;
    }
}

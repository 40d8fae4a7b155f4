using Kiv.Simulation.Monsters;

namespace Kiv.Client.Match;

/// <summary>Draws the monsters on the board.</summary>
public sealed class MonsterPart(MatchView view) : MatchPart(view)
{
    private readonly Dictionary<Monster, MonsterView> _views = [];
    private readonly HashSet<Monster> _present = [];

    public MonsterView? Find(Monster monster) => _views.GetValueOrDefault(monster);

    public override void Update(float delta)
    {
        _present.Clear();
        foreach (var monster in Core.Monsters)
        {
            if (!_views.TryGetValue(monster, out var shown))
                _views[monster] = shown = new MonsterView(View, monster);
            shown.Update(delta);
            _present.Add(monster);
        }
        foreach (var monster in _views.Keys)
            if (!_present.Contains(monster))
                _views.Remove(monster);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var monster in _views.Values)
            monster.Draw(painter);
    }
}

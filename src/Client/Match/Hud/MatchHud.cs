using System.Reflection;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>All parts of the interface that one match has.</summary>
public sealed class MatchHud : IDisposable
{
    private readonly List<GameUISystem> _systems = [];

    /// <param name="rows">The ids of the rows in <see cref="GamePlayUITable"/> that the game mode lists.</param>
    public MatchHud(HudToken token, IEnumerable<int> rows)
    {
        Token = token;
        foreach (var id in rows)
            Add(GameUISystem.CreateFromTable(id, token));
    }

    public HudToken Token { get; }
    public IReadOnlyList<GameUISystem> Systems => _systems;

    public bool IsActivated
    {
        get;
        set
        {
            field = value;
            foreach (var system in _systems)
                system.IsActivated = value;
        }
    }

    public T? Find<T>() where T : class => _systems.OfType<T>().FirstOrDefault();

    public bool Has(EGameUISystemType type) => _systems.Exists(system => system.GetType().GetCustomAttribute<HudSystemAttribute>()?.Type == type);

    /// <summary>Adds a part that the game mode doesn't list. Scripts use this.</summary>
    /// <param name="token">Replaces the match's own token, for example to set other <see cref="HudToken.SideColors"/>.</param>
    public T Add<T>(HudToken? token = null, GamePlayUITable.GamePlayUIData? row = null) where T : GameUISystem, new()
    {
        var system = new T();
        system.Initialize(token ?? Token, row ?? new());
        Add(system);
        return system;
    }

    /// <summary>Updates all parts. If one part throws, the others still run.</summary>
    public void Update(float delta)
    {
        foreach (var system in _systems)
            Token.View.Host.Guard((system, delta), static call => call.system.Update(call.delta));
    }

    public void Dispose()
    {
        foreach (var system in _systems)
            system.Dispose();
        _systems.Clear();
    }

    private void Add(GameUISystem? system)
    {
        if (system == null)
            return;
        _systems.Add(system);
        (system.Hud, system.IsActivated) = (this, IsActivated);
    }
}

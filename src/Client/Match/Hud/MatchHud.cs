using System.Reflection;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>All parts of the interface that a match has.</summary>
public sealed class MatchHud : IDisposable
{
    private readonly List<GameUISystem> _systems = [];

    /// <param name="rows">Ids in the table of parts, as a mode lists them.</param>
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

    /// <summary>Makes a part without a row in the table, for scripts.</summary>
    /// <param name="token">In place of the match's own, such as with other <see cref="HudToken.SideColors"/>.</param>
    public T Add<T>(HudToken? token = null, GamePlayUITable.GamePlayUIData? row = null) where T : GameUISystem, new()
    {
        var system = new T();
        system.Initialize(token ?? Token, row ?? new());
        Add(system);
        return system;
    }

    /// <summary>If a part fails, the others go on.</summary>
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

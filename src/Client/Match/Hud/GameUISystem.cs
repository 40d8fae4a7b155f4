using System.Reflection;
using Kiv.Simulation.World;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// One part of the interface over a match. Which parts a match has, and with which parameters, is told by the rows of
/// the game's table; they run until disposed, which may happen after the match itself is gone.
/// </summary>
public abstract class GameUISystem : IDisposable
{
    private static readonly Dictionary<EGameUISystemType, Type> UITypeToSystemType = typeof(GameUISystem).Assembly.GetTypes()
        .Where(static type => type.IsSubclassOf(typeof(GameUISystem)) && type.IsDefined(typeof(HudSystemAttribute)))
        .ToDictionary(static type => type.GetCustomAttribute<HudSystemAttribute>()!.Type);

    private readonly List<IDisposable> _held = [];

    /// <summary>Switched for all parts together, such as off during the start show.</summary>
    public virtual bool IsActivated { get; set; }

    /// <summary>Null until this part has been initialised.</summary>
    protected internal MatchHud Hud { get; internal set; } = null!;

    protected HudToken Token { get; private set; } = null!;
    protected GameCore Core => Token.Core;
    protected ProxyData_InGameInfo Info => Token.Info;

    /// <summary>Null for a row that is missing or names no kind, and for a part that fails, which is logged.</summary>
    public static GameUISystem? CreateFromTable(int id, HudToken token) => GamePlayUITable.GetTableRow(id) is { } row ? Create(row, token) : null;

    /// <inheritdoc cref="CreateFromTable"/>
    public static GameUISystem? Create(GamePlayUITable.GamePlayUIData row, HudToken token)
    {
        if (!UITypeToSystemType.TryGetValue((EGameUISystemType)row.UIType, out var type))
            return null;
        GameUISystem? system = null;
        try
        {
            system = (GameUISystem)Activator.CreateInstance(type)!;
            system.Initialize(token, row);
            return system;
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            system?.Dispose();
            return null;
        }
    }

    public void Initialize(HudToken token, GamePlayUITable.GamePlayUIData row)
    {
        Token = token;
        OnInitialize(row);
    }

    /// <summary>Once a frame, after the match.</summary>
    public virtual void Update(float delta) { }

    /// <summary>The match is decided; its result is still to be shown.</summary>
    public virtual void OnMatchEnd() { }

    public virtual void Dispose()
    {
        foreach (var held in _held)
            held.Dispose();
        _held.Clear();
    }

    protected abstract void OnInitialize(GamePlayUITable.GamePlayUIData row);

    protected void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData => Hold(Core.Events.RegisterEventCallback(callback));

    /// <summary>Disposes it together with this part.</summary>
    protected void Hold(IDisposable? held)
    {
        if (held != null)
            _held.Add(held);
    }
}

/// <summary>A board of scores; scripts may set them: the own side's first.</summary>
public interface IScoreBoardUISystem
{
    void SetScoresForcibly(IReadOnlyList<int> scores);

    /// <summary>Empties the slots for points of both sides until a score changes.</summary>
    void ClearMarks();
}

public enum ENicknameColorType { kTeamColor, kCommonColor }

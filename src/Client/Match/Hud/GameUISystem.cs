using System.Reflection;
using Kiv.Simulation.World;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// One part of the interface over a match. The rows of <see cref="GamePlayUITable"/> define which parts a match has, and their parameters.
/// A part runs until it is disposed, which may happen after the match itself was disposed.
/// </summary>
public abstract class GameUISystem : IDisposable
{
    private static readonly Dictionary<EGameUISystemType, Type> UITypeToSystemType = ReflectionHelper.GetSubclassTypeList<GameUISystem>()
        .Where(static type => type.IsDefined(typeof(HudSystemAttribute)))
        .ToDictionary(static type => type.GetCustomAttribute<HudSystemAttribute>()!.Type);

    private readonly List<IDisposable> _held = [];

    /// <summary>
    /// Whether the interface is switched on. This is set for all parts together: they are off during the start sequence, for example.
    /// </summary>
    public virtual bool IsActivated { get; set; }

    /// <summary>Null until this part has been initialised.</summary>
    protected internal MatchHud Hud { get; internal set; } = null!;

    protected HudToken Token { get; private set; } = null!;
    protected GameCore Core => Token.Core;
    protected ProxyData_InGameInfo Info => Token.Info;

    /// <summary>Returns null if the row is missing, has an unknown type, or if the part fails to start. Failures are logged.</summary>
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

    /// <summary>Called once a frame, after the match has been updated.</summary>
    public virtual void Update(float delta) { }

    /// <summary>Called when the match is decided but its result isn't shown yet.</summary>
    public virtual void OnMatchEnd() { }

    public virtual void Dispose()
    {
        foreach (var held in _held)
            held.Dispose();
        _held.Clear();
    }

    protected abstract void OnInitialize(GamePlayUITable.GamePlayUIData row);

    protected void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData => Hold(Core.Events.RegisterEventCallback(callback));

    /// <summary>Keeps an object that is disposed together with this part.</summary>
    protected void Hold(IDisposable? held)
    {
        if (held != null)
            _held.Add(held);
    }
}

/// <summary>A scoreboard whose scores a script can set. The score of the user's side comes first.</summary>
public interface IScoreBoardUISystem
{
    void SetScoresForcibly(IReadOnlyList<int> scores);

    /// <summary>Empties the point marks of both sides until a score changes.</summary>
    void ClearMarks();
}

public enum ENicknameColorType { kTeamColor, kCommonColor }

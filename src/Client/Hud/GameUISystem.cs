using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Simulation.World;
using Kiv.Tables.Guides;

namespace Kiv.Client.Hud;

/// <summary>
/// One part of the interface over a match. Which parts a match has, and with which parameters, is told by the rows of
/// the game's table; they run until disposed, which happens after the match itself is gone.
/// </summary>
public abstract class GameUISystem : IDisposable
{
    private readonly List<IDisposable> _callbacks = [];

    protected HudToken Token { get; private set; } = null!;
    protected GameCore Core => Token.Core;

    /// <summary>The view model of the whole interface over the match.</summary>
    protected static ProxyData_InGameInfo Info =>
        KivUIs.Instance.FindProxyBySlotType<ProxyData_InGameInfo>(UISlotType.kInGame_InGameInfo)
        ?? throw new InvalidOperationException("the interface of the match isn't loaded");

    /// <summary>Switched for all parts together, such as off during the start show.</summary>
    public virtual bool IsActivated { get; set; }

    public void Initialize(HudToken token, GamePlayUITable.GamePlayUIData row)
    {
        Token = token;
        OnInitialize(row);
    }

    /// <summary>Once a frame, after the match.</summary>
    public virtual void Update(float delta) { }

    public virtual void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
    }

    protected abstract void OnInitialize(GamePlayUITable.GamePlayUIData row);

    protected void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData =>
        _callbacks.Add(Core.Events.RegisterEventCallback(callback));

    /// <summary>Loads the template that belongs to a part and returns its view model.</summary>
    protected static T Load<T>(ProxyData.GameControlHolderField holder) where T : ProxyData
    {
        holder.Load();
        return holder.GetProxyData<T>() ?? throw new InvalidOperationException($"the template of {typeof(T).Name} isn't there");
    }
}

/// <summary>A board of scores; scripts may set them: the own side's first.</summary>
public interface IScoreBoardUISystem
{
    void SetScoresForcibly(IReadOnlyList<int> scores);
}

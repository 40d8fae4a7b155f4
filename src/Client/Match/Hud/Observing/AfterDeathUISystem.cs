using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>A window for an eliminated player. While the window is open, the keyboard and the game pad operate its buttons.</summary>
public abstract class AfterDeathUISystem : GameUISystem
{
    /// <summary>
    /// The seconds in which input is ignored after the window opens. A player who was just popped is still pressing keys and could leave
    /// the match or spend gems by accident.
    /// </summary>
    private const float DeafSeconds = 1;

    private float _openFor;

    protected ProxyData_AfterDeathUI Model { get; private set; } = null!;
    protected bool IsResultNotified { get; private set; }

    private InGameObserverUISystem? Observer => Hud.Find<InGameObserverUISystem>();

    public override void OnMatchEnd()
    {
        IsResultNotified = true;
        Hide();
    }

    public override void Update(float delta)
    {
        if (!Model.Shown)
            return;
        var wasDeaf = _openFor < DeafSeconds;
        _openFor += delta;
        if (wasDeaf && _openFor >= DeafSeconds)
            EventSystem.Current?.UsesKeys = true;
    }

    protected void Load(ProxyData.GameControlHolderField holder, Func<ESpectateMode> whomToWatch)
    {
        Model = holder.Open<ProxyData_AfterDeathUI>();
        Model.SpectateButton.Value = () =>
        {
            Hide();
            Observer?.OnClickWatch(whomToWatch());
        };
    }

    protected void Show(string message, string watch)
    {
        if (IsResultNotified)
            return;
        Model.Message.Value = I18N.Get(message);
        Model.SpectateLabel.Value = I18N.Get(watch);
        Model.Shown.Value = Token.AsksToWatch = true;
        _openFor = 0;
        Observer?.OnDeadWindowOpen();
    }

    protected void Hide()
    {
        if (Model.Shown)
            EventSystem.Current?.UsesKeys = false;
        Model.Shown.Value = Token.AsksToWatch = false;
    }
}

public sealed class ProxyData_AfterDeathUI : ProxyData
{
    public readonly BoolField Shown = new(), LeaveActive = new(), ReviveActive = new(), KeepsReward = new();
    public readonly StringField Message = new(), SpectateLabel = new(), ReviveCostLabel = new();
    public readonly ButtonField SpectateButton = new(), LeaveButton = new(), ReviveButton = new();
}

using Kiv.Client.Input;
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>Escape stops a match on this machine and asks whether to leave it; Escape again goes on.</summary>
public sealed class LeaveMenu : IDisposable
{
    private readonly Host _host;
    private readonly Action _leave;
    private readonly IDisposable _update;
    private IDisposable? _pause;
    private bool _usedKeys;
    private long _closedIn = -1;

    public LeaveMenu(Host host, Action leave) => (_host, _leave, _update) = (host, leave, host.On(FramePhase.Match, Update, order: -1));

    public bool IsOpen => _pause != null;

    public void Dispose()
    {
        _update.Dispose();
        Close();
    }

    private void Update()
    {
        // The press that closed the popup has already been used.
        if (!IsOpen && _host.Input.WasStopPressed() && _closedIn != _host.Clock.Frame)
            Open();
    }

    public void Open()
    {
        if (IsOpen)
            return;
        (_pause, _usedKeys) = (_host.Clock.Pause(), EventSystem.Current?.UsesKeys ?? false);
        EventSystem.Current?.UsesKeys = true;
        var menu = KivUIs.Instance.Open<ProxyData_LeaveMatch>(UISlotType.kInGame_LeavePopup);
        EventSystem.Current?.FocusDefault();
        menu.Stay.Value = Close;
        menu.Leave.Value = _leave;
    }

    private void Close()
    {
        if (_pause == null)
            return;
        _pause.Dispose();
        (_pause, _closedIn) = (null, _host.Clock.Frame);
        EventSystem.Current?.UsesKeys = _usedKeys;
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_LeavePopup);
    }
}

public sealed class ProxyData_LeaveMatch : ProxyData
{
    public readonly ButtonField Stay = new();
    public readonly ButtonField Leave = new();
}

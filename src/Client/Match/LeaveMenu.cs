using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Client.Match;

/// <summary>Escape stops the match and asks whether to leave it; Escape again goes on.</summary>
public sealed class LeaveMenu(Host host, Action leave) : IDisposable
{
    private IDisposable? _pause;
    private long _closedIn = -1;

    public bool IsOpen => _pause != null;

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        // The press that closed the popup has already been used.
        if (!IsOpen && host.Input.WasPressed(Key.Escape) && _closedIn != host.Clock.Frame)
            Open();
    }

    public void Dispose() => Close();

    private void Open()
    {
        _pause = host.Clock.Pause();
        EventSystem.Current?.UsesKeys = true;
        var menu = KivUIs.Instance.LoadUI<ProxyData_LeaveMatch>(UISlotType.kGlobal_QuitGamePopup)!;
        KivUIs.Instance.UpdateProxyAndControls(menu);
        menu.Stay.Value = Close;
        menu.Leave.Value = leave;
    }

    private void Close()
    {
        if (_pause == null)
            return;
        _pause.Dispose();
        (_pause, _closedIn) = (null, host.Clock.Frame);
        EventSystem.Current?.UsesKeys = false;
        KivUIs.Instance.UnloadUI(UISlotType.kGlobal_QuitGamePopup);
    }
}

public sealed class ProxyData_LeaveMatch : ProxyData
{
    public readonly ButtonField Stay = new();
    public readonly ButtonField Leave = new();
}

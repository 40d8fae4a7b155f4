using Kiv.Engine.Input;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// The base of buttons and toggles. Only one of them can be pressed at a time: the first one blocks all others until the player releases
/// it.
/// </summary>
public abstract class JOVButtonBase : Button
{
    private static int _downCount;
    private static bool _readyForNextClick = true;

    /// <summary>Whether the control works even while another one is pressed.</summary>
    [Authored]
    public bool DontRegister { get; set; }

    public static JOVButtonBase? RegisteredControl { get; private set; }

    public bool CanClick => DontRegister || RegisteredControl == null || RegisteredControl == this;

    public uint GetTouchCount()
    {
        var count = 0u;
        foreach (var touch in Host.Input.Touches)
            if (touch.Phase is not (TouchPhase.Ended or TouchPhase.Canceled))
                count++;
        return count;
    }

    public void UnregisterControl()
    {
        if (CanClick && !DontRegister)
            (_readyForNextClick, RegisteredControl) = (true, null);
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        // If this is the only finger on the screen, the release of the earlier press got lost, so the block ends.
        if (RegisteredControl != null && GetTouchCount() == 1)
            (_readyForNextClick, RegisteredControl) = (true, null);
        if (DontRegister)
        {
            base.OnPointerDown(pointer);
        }
        else if (_readyForNextClick)
        {
            (_readyForNextClick, RegisteredControl, _downCount) = (false, this, 1);
            base.OnPointerDown(pointer);
        }
        else if (RegisteredControl == this)
        {
            _downCount++;
        }
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        if (!DontRegister && RegisteredControl == this)
        {
            if (--_downCount > 0)
                return;
            _downCount = 0;
            _readyForNextClick = true;
        }
        // Also runs for a control that was disabled during the press and no longer blocks the others. Otherwise it would still look
        // pressed.
        base.OnPointerUp(pointer);
    }

    public override void OnPointerClick(PointerEvent pointer)
    {
        if (!DontRegister && (!CanClick || _downCount != 0))
            return;
        base.OnPointerClick(pointer);
    }

    public override void OnSubmit()
    {
        // The control that was clicked last only blocks the others while it is held.
        if (_readyForNextClick)
            RegisteredControl = null;
        if (CanClick)
            base.OnSubmit();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        UnregisterControl();
        // The button may come back in the row of another record.
        EventSystem.Current?.DropClickOn(Object);
    }
}

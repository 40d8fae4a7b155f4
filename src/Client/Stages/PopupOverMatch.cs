using Kiv.Engine.Ui;

namespace Kiv.Client.Stages;

/// <summary>A popup that may open during a match. While it is open, the keys answer it instead of steering the player.</summary>
public abstract class PopupOverMatch(UISlotType slotType) : PopupImpl<AllowBackBtn>(slotType)
{
    /// <summary>In seconds. A player who is steering presses on for a moment.</summary>
    private const double TimeToStopSteering = 1;

    private bool _usedKeys;

    public override bool OutlivesStage => true;

    public override void Show()
    {
        _usedKeys = EventSystem.Current?.UsesKeys != false;
        EventSystem.Current?.UsesKeys = true;
        base.Show();
        if (_usedKeys)
            return;
        EventSystem.Current?.HoldBack(TimeToStopSteering);
        EventSystem.Current?.FocusDefault();
    }

    public override void Unload()
    {
        base.Unload();
        EventSystem.Current?.UsesKeys = _usedKeys;
    }
}

using Kiv.Engine.Ui;

namespace Kiv.Client.Stages;

/// <summary>A popup that can open during a match. While it is open, the keys control the popup and not the player's character.</summary>
public abstract class PopupOverMatch(UISlotType slotType) : PopupImpl<AllowBackBtn>(slotType)
{
    /// <summary>How long the popup ignores the keys at first, in seconds, because the player may still be steering.</summary>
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

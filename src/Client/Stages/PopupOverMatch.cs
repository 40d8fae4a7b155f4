using Kiv.Engine.Ui;

namespace Kiv.Client.Stages;

/// <summary>A popup that can open during a match. While it is open, the keys control the popup and not the player's character.</summary>
public abstract class PopupOverMatch(UISlotType slotType) : PopupImpl<AllowBackBtn>(slotType)
{
    private bool _usedKeys;

    public override bool OutlivesStage => true;

    public override void Show()
    {
        _usedKeys = EventSystem.Current?.UsesKeys != false;
        EventSystem.Current?.UsesKeys = true;
        base.Show();
        if (!_usedKeys)
            EventSystem.Current?.FocusDefault();
    }

    public override void Unload()
    {
        base.Unload();
        EventSystem.Current?.UsesKeys = _usedKeys;
    }
}

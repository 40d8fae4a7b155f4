/*
 * Base for windows offered to a player who is out. A derived class calls Load once to bind the
 * model, then Show and Hide; both need that model. Opening and closing also hand the keys to the
 * event system and back, and tell the observer part, if the HUD has one.
 */
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Client.Hud.Observing;

/// <summary>A window for whoever is out of the match. While it is open the keys and the game pad work its buttons.</summary>
public abstract class AfterDeathUISystem : GameUISystem
{
    protected ProxyData_AfterDeathUI Model { get; private set; } = null!;
    /// <summary>
    /// Once true it stays so, and Show does nothing from then on.
    /// </summary>
    protected bool IsResultNotified { get; private set; }

    private InGameObserverUISystem? Observer => Hud.Find<InGameObserverUISystem>();

    public override void OnMatchEnd()
    {
        IsResultNotified = true;
        Hide();
    }

    protected void Load(ProxyData.GameControlHolderField holder, Func<ESpectateMode> whomToWatch)
    {
        Model = holder.Open<ProxyData_AfterDeathUI>();
        Model.SpectateButton.Value = () =>
        {
            // Closes first, so the keys are free again before watching begins. whomToWatch is
            // asked at the click, not when loading.
            Hide();
            Observer?.OnClickWatch(whomToWatch());
        };
    }

    protected void Show(string message, string watch)
    {
        if (IsResultNotified)
            return;
        (Model.Message.Value, Model.SpectateLabel.Value, Model.Shown.Value) = (I18N.Get(message), I18N.Get(watch), true);
        EventSystem.Current?.UsesKeys = true;
        Observer?.OnDeadWindowOpen();
    }

    protected void Hide()
    {
        // Only an open window gives the keys back; hiding a closed one must not take them from
        // something else.
        if (Model.Shown)
            EventSystem.Current?.UsesKeys = false;
        Model.Shown.Value = false;
    }
}

public sealed class ProxyData_AfterDeathUI : ProxyData
{
    public readonly BoolField Shown = new(), LeaveActive = new(), ReviveActive = new();
    public readonly StringField Message = new(), SpectateLabel = new(), ReviveCostLabel = new();
    public readonly ButtonField SpectateButton = new(), LeaveButton = new(), ReviveButton = new();
}

/*
 * Shows the menu of a paused run with the player's abilities, the sound settings and the choice to
 * quit or go on. The caller supplies the abilities, the warning and the action for quitting, and
 * FrozenPopup holds the pause until the window is unloaded.
 */
using Kiv.Client.Settings;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

public sealed class MMGamePausePopup : FrozenPopup
{
    public MMGamePausePopup(IEnumerable<int> addOnIDs, string quitWarning, Action onClickQuitGame) : base(UISlotType.kMMPause_Popup)
    {
        var view = Open<ProxyData_MMPauseGamePopup>();
        view.QuitWarning.Value = quitWarning;
        // Closing unloads the window and so ends its pause before the quit action runs, and a
        // second click has no effect. Going back needs no action, so that button simply unloads.
        view.QuitGameButton.Value = Closing(onClickQuitGame);
        view.BackToGameButton.Value = Unload;
        // Leaves out IDs without a table row and abilities not marked as inspectable. An ID that
        // occurs twice gets two entries.
        view.AddOnList.Value = [.. addOnIDs.Where(id => MMAddOnTable.GetTableRow(id) is { PlayerInspectable: true }).Select(id =>
            new MMAddOnScrollItemData(id))];
        SoundSettings.BindMusic(view.SoundBgmOnOffToggle, view.SoundBgmVolumeSlider, view.ActiveBgmSoundMute);
        SoundSettings.BindEffects(view.SoundEffectOnOffToggle, view.SoundEffectVolumeSlider, view.ActiveEffectSoundMute);
    }
}

public sealed class ProxyData_MMPauseGamePopup : ProxyData
{
    public readonly ButtonField QuitGameButton = new(), BackToGameButton = new();
    public readonly StringField QuitWarning = new();
    public readonly ItemDataListField AddOnList = new();
    public readonly ToggleField SoundBgmOnOffToggle = new(), SoundEffectOnOffToggle = new();
    public readonly SliderField SoundBgmVolumeSlider = new(), SoundEffectVolumeSlider = new();
    public readonly BoolField ActiveBgmSoundMute = new(), ActiveEffectSoundMute = new();
}

/// <summary>
/// Carries only the ID; the item looks up the icon when it is shown.
/// </summary>
public sealed class MMAddOnScrollItemData(int addOnID) : JOVScrollItemData
{
    public int AddOnID => addOnID;
}

public sealed class MMAddOnScrollItem : JOVScrollItem<MMAddOnScrollItemData>
{
    public JOVImage Icon = null!;

    protected override void Show(MMAddOnScrollItemData data) =>
        Icon.Sprite = JOVResources.Load<Sprite>(MMAddOnTable.GetTableRow(data.AddOnID)?.IconPath);
}

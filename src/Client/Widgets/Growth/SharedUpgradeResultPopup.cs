/*
 * Plays the presentation of a finished upgrade or acquirement as a routine over several frames. A
 * derived popup calls InitializeUI and then Open, which starts Present; that calls ShowPrevItem,
 * waits, and calls ShowItem, where ShowView gives access to the view of the popup's kind. The skip
 * button only sets a flag that the waiting loop checks. Closing is refused through CanClosePopup
 * until the routine has ended, and Close stops a routine that still runs.
 */
using System.Collections;
using R3;

namespace Kiv.Client.Widgets;

/// <summary>
/// Shows something before and after its upgrade. Between the two, an animation runs for two seconds, unless the player skips it.
/// </summary>
public abstract class SharedUpgradeResultPopup() : SharedPopup<ProxyData_UpgradeResultPopup>(UISlotType.kGlobal_UpgradeResultPopup)
{
    public const string SOUNDCLIP_CORE_UPGRADE = "core_upgrade", SOUNDCLIP_CORE_UPGRADE_SKIP = "core_upgrade_skip";

    /// <summary>
    /// In seconds. The second wait also applies after a skip.
    /// </summary>
    private const float BuildUp = 2, AfterBuildUp = 1;

    private Routine? _routine;
    private bool _toSkip;

    protected abstract ProxyData_UpgradePopup.EIcon PopupType { get; }

    protected virtual string TitleKey => "CORE:WORD_UPGRADE_COMPLETE";

    public override void Open()
    {
        base.Open();
        _routine = Proxy.StartRoutine(Present());
    }

    public override void Close()
    {
        // Otherwise the routine could go on writing to the view model, which the next popup of
        // this slot shares.
        _routine?.Stop();
        _routine = null;
        base.Close();
    }

    public override bool CanClosePopup() => Proxy.EnableCloseButton;

    protected virtual void ShowPrevItem() { }

    protected abstract void ShowItem();

    /// <summary>
    /// Whole runs during the build-up, and Skipped replaces it after a skip. Both must belong to
    /// the given set, since InitializeUI resets only those.
    /// </summary>
    protected virtual (ProxyData.BoolField Whole, ProxyData.BoolField Skipped) ChooseEffects(ProxyData_UpgradeResultPopup.UpgradeEffectSet effects) =>
        (effects.EnableUpgrade, effects.EnableUpgradeSkip);

    protected TView ShowView<TView>() where TView : ProxyData
    {
        var view = Proxy.ResultViewSets[(int)PopupType];
        view.EnableRoot.Value = true;
        return view.Desc.GetProxyData<TView>()!;
    }

    /// <summary>
    /// Call it before ShowView, as it hides the views of all kinds.
    /// </summary>
    protected void InitializeUI()
    {
        (Proxy.SkipButton.Value, Proxy.CloseButton.Value) = (() => _toSkip = true, Close);
        foreach (var view in Proxy.ResultViewSets)
            view.EnableRoot.Value = false;
        foreach (var set in Proxy.EffectSets)
            set.EnableGet.Value = set.EnableGetSkip.Value = set.EnableUpgrade.Value = set.EnableUpgradeSkip.Value = false;
    }

    private IEnumerator Present()
    {
        var (whole, skipped) = ChooseEffects(Proxy.EffectSets[(int)PopupType]);
        Proxy.TitleText.Value = I18N.Get(TitleKey);
        Proxy.EnableCloseButton.Value = false;
        whole.Value = true;
        // Cleared when the routine starts, so only clicks during this presentation count.
        _toSkip = false;
        var sound = SoundClipController.Instance.PlayFXClip(SOUNDCLIP_CORE_UPGRADE);
        ShowPrevItem();
        // Checked once per frame, so a skip takes effect on the next frame after the click.
        for (var time = 0f; time <= BuildUp && !_toSkip; time += Proxy.Host.Clock.Delta)
            yield return null;
        if (_toSkip)
        {
            // Ends the use of the long sound before the short one starts, and swaps the effects in
            // the same way.
            sound.Dispose();
            (whole.Value, skipped.Value) = (false, true);
            SoundClipController.Instance.PlayFXClip(SOUNDCLIP_CORE_UPGRADE_SKIP);
        }
        ShowItem();
        // Even a skipped presentation lasts this second before the popup can be closed.
        yield return Wait.Seconds(AfterBuildUp);
        (whole.Value, skipped.Value, Proxy.EnableCloseButton.Value) = (false, false, true);
    }
}

/// <summary>Shows something that the player has newly acquired, with the same animation as an upgrade.</summary>
public abstract class SharedAcuirerementResultPopup : SharedUpgradeResultPopup
{
    /// <summary>Runs one frame after the popup has closed, because it covers the screen until then.</summary>
    public Action? OnClosed { get; init; }

    protected override string TitleKey => "PIECE:WORD_UPGRADE_COMPLETE_1";

    public override void Close()
    {
        base.Close();
        // OnClosed is optional, and is subscribed after the base class has hidden the popup.
        Observable.NextFrame().Subscribe(_ => OnClosed?.Invoke());
    }

    /// <summary>
    /// Swaps in the effects for acquiring; the timing and the skipping stay those of Present.
    /// </summary>
    protected override (ProxyData.BoolField Whole, ProxyData.BoolField Skipped) ChooseEffects(ProxyData_UpgradeResultPopup.UpgradeEffectSet effects) =>
        (effects.EnableGet, effects.EnableGetSkip);
}

/*
 * Shows one core as a row in a scrolling list. CoreListScrollItemData carries the values and the
 * actions and works out the level limit, the texts and the length of the bar from its GrowthPlan.
 * CoreListScrollItem binds its buttons once in Init and copies the data into the controls in Show.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;

namespace Kiv.Client.Growth;

/// <summary>A row for a core, with the player's level and pieces. The row's id is the core's id.</summary>
public sealed class CoreListScrollItemData : JOVScrollItemData
{
    /// <summary>The shortest bar. A shorter one would be narrower than its rounded ends.</summary>
    private const float LeastRatio = 0.187f;

    public required GrowthPlan Plan { get; init; }
    public int Level { get; init; }
    public int CoreCount { get; init; }
    public bool Owned { get; init; }
    public bool Selected { get; init; }
    public bool Upgradable { get; init; }
    public Action? SelectAction { get; init; }
    public Action? UpgradeFunction { get; init; }
    public Action? AcquireFunction { get; init; }
    public Action? InfoFunction { get; init; }
    public Action? ExtractionFunction { get; init; }

    public int CoreID => ContentsItemId;
    public ItemTable.ItemData Item => ItemTable.GetTableRow(CoreID)!;
    public bool IsMaxLevel => Level >= Plan.MaxLevel;
    /// <summary>
    /// At the highest level this is false however many pieces there are. Below it, a plan that asks
    /// for 20 pieces is met by exactly 20.
    /// </summary>
    public bool HasEnoughPieces => !IsMaxLevel && CoreCount >= Plan.PiecesFrom(Level);
    /// <summary>
    /// At level 0 there is no ability to work out, so the item's general description stands in.
    /// </summary>
    public string Ability => Level > 0 ? CorePopupHelper.AbilityAt(CoreID, Level) : I18N.Get(Item.Desc);
    public string CoreCountText =>
        string.Format(IsMaxLevel ? ProxyData_CoreIcon.CORE_COUNT_KEY_MAX : ProxyData_CoreIcon.CORE_COUNT_KEY, CoreCount, Plan.PiecesFrom(Level));
    /// <summary>
    /// A share below the limit is drawn as an empty bar, not stretched to the limit: 0.1 gives 0,
    /// while 0.187 and 0.5 stay as they are.
    /// </summary>
    public float CoreCountRatio => PieceGauge.Of(CoreCount, Plan.PiecesFrom(Level), IsMaxLevel).Share is >= LeastRatio and var share ? share : 0;
}

public sealed class CoreListScrollItem : JOVScrollItem<CoreListScrollItemData>
{
    public JOVButton SelectButton = null!, ExtractButton = null!, UpgradeButton = null!, AcquireButton = null!, InfoButton = null!;
    public JOVImage CoreImage = null!;
    public JOVText CoreLevel = null!, CoreName = null!, CoreAbilityDesc = null!, CoreCount = null!;
    public JOVSlider CoreCountSlider = null!;
    public SceneObject SelectedBg = null!, CoreLevelRoot = null!, LockImage = null!, NocoreText = null!, AcquireFx = null!, UpgradeFx = null!;

    public override void Init()
    {
        // The handlers read Data at the time of the click, so they need no new binding when the
        // row shows another core.
        SelectButton.Clicked += () =>
        {
            // Without a single piece there is nothing to select, but the price tells what is missing.
            (Data.SelectAction ?? Data.AcquireFunction)?.Invoke();
            // A core with pieces but no level is selected first, and then the focus moves on to
            // the button that acquires it.
            if (Data is { Level: 0, SelectAction: not null })
                EventSystem.Current?.LeadOn(AcquireButton.Object);
        };
        ExtractButton.Clicked += () => Data.ExtractionFunction?.Invoke();
        UpgradeButton.Clicked += () => Data.UpgradeFunction?.Invoke();
        AcquireButton.Clicked += () => Data.AcquireFunction?.Invoke();
        InfoButton.Clicked += () => Data.InfoFunction?.Invoke();
    }

    /// <summary>
    /// Indexes other than 0 and 1 have no button and give null.
    /// </summary>
    public JOVButton? GetTargetButton(int subIndex) => subIndex switch { 0 => AcquireButton, 1 => SelectButton, _ => null };

    protected override void Show(CoreListScrollItemData core)
    {
        var isAcquired = core.Level > 0;
        CoreImage.Sprite = UIResourceWrapper.LoadCoreSprite(core.CoreID);
        CoreImage.Color = isAcquired ? Color.White : PieceGauge.NotOwned;
        CoreName.Text = I18N.Get(core.Item.Name);
        CoreAbilityDesc.Text = core.Ability;
        CoreLevel.Text = $"{core.Level}";
        CoreCountSlider.Value = core.CoreCountRatio;
        CoreCount.Text = core.CoreCountText;
        // Shown only when the player has neither the core nor a piece of it. With pieces alone,
        // the lock is shown without this text.
        NocoreText.ActiveSelf = !isAcquired && core.CoreCount == 0;
        SelectedBg.ActiveSelf = core.Selected;
        CoreLevelRoot.ActiveSelf = isAcquired;
        LockImage.ActiveSelf = !isAcquired;
        // Level 0 and higher levels use separate effects and buttons, and exactly one of the two
        // buttons is active.
        AcquireFx.ActiveSelf = core.Upgradable && !isAcquired;
        UpgradeFx.ActiveSelf = core.Upgradable && isAcquired;
        UpgradeButton.Object.ActiveSelf = isAcquired;
        AcquireButton.Object.ActiveSelf = !isAcquired;
        // Both can be the default, because the inactive one isn't on screen.
        AcquireButton.IsDefault = UpgradeButton.IsDefault = core.Upgradable;
        UpgradeButton.SetEnable(!core.IsMaxLevel);
        // Extraction depends on the pieces and not on the level, so it is also open to a core that
        // hasn't been acquired yet.
        ExtractButton.SetEnable(core.CoreCount > 0);
    }
}

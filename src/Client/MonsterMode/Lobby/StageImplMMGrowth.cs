/*
 * Lets the player spend account levels on passive skills, either at random or, once the bonus
 * skill is learned, on a skill of their choice. Refresh rebuilds the whole view from the user's
 * data, and Upgrade sends the request and refreshes on the reply. A random upgrade needs one
 * click, while a direct one first switches the screen to a selecting state and then waits for a
 * click on a skill and a confirmation. The remaining steps and the prices are derived from
 * passive_skill_depth on each read, so the screen keeps no progress of its own.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The training screen. Each level of the account lets the player raise one skill. The skill is random at first; after learning the bonus
/// skill, the player can choose it.
/// </summary>
[ScreenOf(StageEnum.kMMLobby)]
public sealed class StageImplMMGrowth() : MMScreen<ProxyData_MMGrowth>(UISlotType.kMMGrowth, "MM_GROWTH:WORD_TITLE")
{
    private const int MAX_SKILL_LEVEL = 10;
    /// <summary>
    /// The bonus skill's ID lies apart from those of the ordinary skills, which Skills numbers from
    /// 1 by their position.
    /// </summary>
    private const int SKILL_ID_MM_GROWTH_BONUS = 10;

    /// <summary>
    /// Written only by Refresh, together with the buttons that depend on it, so the flag and the
    /// view stay in step.
    /// </summary>
    private bool _isSelectingDirectUpgradeTarget;

    /// <summary>
    /// One step per account level, less those already taken: level 7 with a depth of 5 leaves 2.
    /// </summary>
    private static int StepsLeft => Me.MMLevel - User.passive_skill_depth;

    private static PbMMUser User => Me.MMUser.Value;

    /// <summary>The price of the next step. After the last step, a price of 0.</summary>
    private static MMAccountAddOnPriceTable.MMAccountAddOnPriceData Price => MMAccountAddOnPriceTable.GetTableRow(User.passive_skill_depth + 1)
        ?? new() { RandomPriceID = LastPrice.RandomPriceID, SelectPriceID = LastPrice.SelectPriceID };

    /// <summary>
    /// Price takes only the two currencies from this row when no further step exists; the amounts
    /// then keep their default of 0. The table must have at least one row.
    /// </summary>
    private static MMAccountAddOnPriceTable.MMAccountAddOnPriceData LastPrice => MMAccountAddOnPriceTable.Get()!.Rows[^1];

    /// <summary>
    /// Pairs each slot with its skill ID: positions 0 to 4 become IDs 1 to 5, and the bonus skill
    /// follows with 10. It reads Proxy, so it needs an open view.
    /// </summary>
    private IEnumerable<(int ID, ProxyData_MMGrowth.SkillSet Set)> Skills =>
        [.. Proxy!.Skills.Select((set, index) => (index + 1, set)), (SKILL_ID_MM_GROWTH_BONUS, Proxy.BonusSkill)];

    protected override void InitializeUI(ProxyData_MMGrowth view, StageContext? context)
    {
        view.ButtonRandomUpgrade.Value = OnClickRandomUpgrade;
        view.ButtonDirectUpgrade.Value = OnClickDirectUpgrade;
        view.ButtonCancelUpgrade.Value = () => Refresh();
        foreach (var (id, set) in Skills)
        {
            set.Button.Value = () => OnClickSkillButton(id);
            // The row is looked up when the hold begins, so the tooltip follows the skill's level
            // at that time and not the one at opening.
            set.Button.OnPointerHold = () => SharedTooltip.OpenMMAccountAddOnTooltip(RowOf(id)?.ID ?? 0);
            set.Button.OnPointerRelease = SharedTooltip.CloseTooltip;
        }
        Refresh();
    }

    /// <summary>
    /// A skill that the user's list doesn't contain counts as level 0, meaning not learned.
    /// </summary>
    private static int LevelOf(int skill) => User.passive_skills.Find(held => held.skill_id == skill)?.skill_level ?? 0;

    /// <summary>The skill's row for its current level. If the player hasn't learned the skill yet, the row for its first level.</summary>
    private static MMAccountAddOnTable.MMAccountAddOnData? RowOf(int skill) => MMAccountAddOnTable.Get()!.GetRow(skill, Math.Max(1, LevelOf(skill)));

    /// <summary>
    /// The bonus skill can't be picked directly, even below the maximum level.
    /// </summary>
    private static bool CanBeChosen(int skill) => skill != SKILL_ID_MM_GROWTH_BONUS && LevelOf(skill) < MAX_SKILL_LEVEL;

    private void Refresh(bool isSelecting = false)
    {
        // Refresh also runs from the server's reply, when there may be no view to fill.
        if (Proxy is not { } view)
            return;
        // Since the parameter defaults to false, a plain Refresh leaves the selecting state.
        // Cancelling and the reply to an upgrade both rely on this.
        _isSelectingDirectUpgradeTarget = isSelecting;
        view.StringAvailableUpgradeCount.Value = $"{StepsLeft}";
        view.BoolButtonRandomUpgrade.Value = !isSelecting;
        view.BoolButtonCancelUpgrade.Value = isSelecting;
        view.BoolButtonDirectUpgrade.Value = !isSelecting && LevelOf(SKILL_ID_MM_GROWTH_BONUS) > 0;
        // Training needs both an unused step and a skill below the maximum; the bonus skill counts
        // here too.
        var canTrain = StepsLeft > 0 && Skills.Any(skill => LevelOf(skill.ID) < MAX_SKILL_LEVEL);
        view.ButtonRandomUpgrade.Enable = view.ButtonDirectUpgrade.Enable = canTrain;
        view.RandomPrice.Show((EMoneyType)Price.RandomPriceID, Price.RandomPriceValue, isForSale: canTrain);
        view.DirectPrice.Show((EMoneyType)Price.SelectPriceID, Price.SelectPriceValue, isForSale: canTrain);
        foreach (var (id, set) in Skills)
        {
            var (level, addOn) = (LevelOf(id), MMAddOnTable.GetTableRow(RowOf(id)?.AddOnID ?? 0));
            // Level 0 shows no text, 1 to 9 show the number, and 10 shows the word for the
            // maximum.
            set.StringLevel.Value = level == 0 ? "" : level < MAX_SKILL_LEVEL ? I18N.Format("MM:WORD_LEVEL", level) : I18N.Get("MM:WORD_LEVEL_MAX");
            set.BoolDim.Value = level == 0;
            set.BoolEffect.Value = set.Button.IsDefault.Value = isSelecting && CanBeChosen(id);
            set.Name.Value = I18N.Get(addOn?.Name ?? "");
        }
    }

    private void OnClickRandomUpgrade()
    {
        if (MMOutgameHelper.CanPay((EMoneyType)Price.RandomPriceID, Price.RandomPriceValue, Lobby!.OpenShop))
            Upgrade(null);
    }

    private void OnClickDirectUpgrade()
    {
        // Nothing is sent or paid yet. This only marks the skills that can be chosen, and the
        // request follows from OnClickSkillButton.
        if (MMOutgameHelper.CanPay((EMoneyType)Price.SelectPriceID, Price.SelectPriceValue, Lobby!.OpenShop))
            Refresh(isSelecting: true);
    }

    private void OnClickSkillButton(int skill)
    {
        // The skill buttons keep their handler at all times, so this check makes clicks outside
        // the selecting state do nothing.
        if (_isSelectingDirectUpgradeTarget && CanBeChosen(skill))
            MMOutgameHelper.Ask(I18N.Format("MM_POPUP:MSG_DIAMOND_TRAINING", Price.SelectPriceValue), () => Upgrade(skill));
    }

    /// <summary>
    /// A null skill asks for a random one. The reply's content is ignored, because Refresh reads
    /// the new levels from the user's data.
    /// </summary>
    private void Upgrade(int? skill) => Server.SendCSSCUpgradePassiveSkill(skill, _ => Refresh());
}

public sealed class ProxyData_MMGrowth : ProxyData
{
    public const int SKILL_COUNT = 5;

    public readonly StringField StringAvailableUpgradeCount = new();
    public readonly BoolField BoolButtonRandomUpgrade = new(), BoolButtonDirectUpgrade = new(), BoolButtonCancelUpgrade = new();
    public readonly ButtonField ButtonRandomUpgrade = new(), ButtonDirectUpgrade = new(), ButtonCancelUpgrade = new();
    [FieldCapacity(SKILL_COUNT)] public readonly SkillSet[] Skills = Populate<SkillSet>(SKILL_COUNT);
    public readonly SkillSet BonusSkill = new();

    /// <summary>
    /// Refresh calls Show on both price tags, so they must be set before InitializeUI runs.
    /// </summary>
    public PriceTag RandomPrice { get; set; } = null!;

    public PriceTag DirectPrice { get; set; } = null!;

    public sealed class SkillSet
    {
        public readonly ButtonField Button = new();
        public readonly BoolField BoolEffect = new(), BoolDim = new();
        public readonly StringField StringLevel = new(), Name = new();
    }
}

/*
 * Lets the user change the practice match while it is paused. Load fills the lists and connects
 * the buttons, and Show loads on demand, takes the pause and brings the window up to date. Each
 * choice goes through Then, which applies the change to the match and calls Refresh, so the window
 * displays what the match holds and not what was clicked. The proxy class holds the bindable
 * fields, and the character list has its own row data and item view at the end.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// A window in which the user sets the character, skills, stats and whether the rival places bubbles. The match is paused, and each choice
/// applies immediately.
/// </summary>
internal sealed class TrainingSettingPopup(TrainingMatch match, GamePadView pad, Action<int> changeCharacter)
    : PopupImpl<AllowBackBtn>(UISlotType.kTrainingGround_SettingPopup)
{
    /// <summary>
    /// Stops the clock and holds the pad while the window is open. It is null while the window is
    /// closed.
    /// </summary>
    private IDisposable? _pause;

    /// <summary>
    /// Valid only once Load has run, because there is no proxy before that.
    /// </summary>
    private ProxyData_TrainingSettingPopupUI Model => (ProxyData_TrainingSettingPopupUI)ProxyRef!;

    public override void Show()
    {
        if (ProxyRef == null)
            Load();
        base.Show();
        // A second Show while the window is open keeps the existing pause. One Hide is therefore
        // enough to release it.
        _pause ??= Disposable.Combine(Host.Current.Clock.Pause(), pad.Hold());
        EventSystem.Current?.UsesKeys = true;
        Refresh();
        Model.ListCharacters.JumpTo(match.Me.CharacterType);
        Model.ListSuperSkills.JumpTo(match.SuperSkillId);
        Model.ListBasicSkills1.JumpTo(match.BasicSkillId01);
        Model.ListBasicSkills2.JumpTo(match.BasicSkillId02);
    }

    public override void Hide()
    {
        base.Hide();
        // The field has to be null again afterwards, or the next Show would not pause the match.
        DisposableHelper.Emptify(ref _pause);
        EventSystem.Current?.UsesKeys = false;
    }

    public override bool ClosePopup()
    {
        Hide();
        return true;
    }

    public override void Load()
    {
        base.Load();
        Model.ButtonCloseWindow.Value = Hide;
        // Index 1 is the toggle that means on. This handler and the stat handlers below look up
        // the bot and the user's player when they run, because a character change replaces both.
        Model.ToggleAiSetting.OnChangedToggleEvent = () => match.Bot.IsAllowedToPutBubble = Model.ToggleAiSetting.Value[1];
        Bind(Model.Bubble, amount => match.Me.BubbleLevel = match.Me.BubbleStatLevel + amount);
        Bind(Model.Power, amount => match.Me.Power = match.Me.PowerStatLevel + amount);
        Bind(Model.Speed, amount => match.Me.SpeedLevel = match.Me.SpeedStatLevel + amount);

        // Guest stars and characters that do not belong to this version are left out.
        Model.ListCharacters.Value =
        [
            .. CharacterTable.Get()!.Rows.Where(static row => !row.IsGuestStar && DataManager.Characters.IsInVersionCharacter(row.ID))
                .Select(row => new TrainingCharacterData { ContentsItemId = row.ID, Choose = Then(changeCharacter) }),
        ];
        // Each list replaces its own skill and passes on the other two as they are at the moment
        // of the click.
        Model.ListSuperSkills.Value = CreateRows(ESkillClassType.kSuperSkill, id => match.ChangeSkills(id, match.BasicSkillId01, match.BasicSkillId02));
        Model.ListBasicSkills1.Value = CreateRows(ESkillClassType.kNormalSkill, id => match.ChangeSkills(match.SuperSkillId, id, match.BasicSkillId02));
        Model.ListBasicSkills2.Value = CreateRows(ESkillClassType.kNormalSkill, id => match.ChangeSkills(match.SuperSkillId, match.BasicSkillId01, id));
    }

    /// <param name="other">The item that is chosen in the other list. It is marked here too and can't be picked.</param>
    private static void Mark(ProxyData.ItemDataListField list, int chosen, int other = 0)
    {
        // The list must have been filled by Load. The super skill list has no counterpart and
        // leaves the other item at 0.
        foreach (var row in list.Value!.Cast<QuickSlotItemData>())
        {
            // If 2001011 is chosen here and 2002011 in the other list, both rows look selected,
            // but only the first has the check mark and only the second is disabled.
            row.IsSelected.Value = row.ContentsItemId == chosen || row.ContentsItemId == other;
            row.IsDisabled.Value = row.ContentsItemId == other;
            row.NeedCheckImage = row.ContentsItemId == chosen;
        }
        list.RefreshVisibleItemViews();
    }

    /// <summary>
    /// Refreshing after the change also covers a choice that the match turned down: the marks then
    /// simply stay where they were.
    /// </summary>
    private Action<int> Then(Action<int> change) => value =>
    {
        change(value);
        Refresh();
    };

    /// <summary>
    /// Both buttons use the same action, with -1 for less and 1 for more, and the window is
    /// refreshed after each click.
    /// </summary>
    private void Bind(ProxyData_TrainingSettingPopupUI.Stat stat, Action<int> add)
    {
        stat.ButtonDecrease.Value = () => Then(add)(-1);
        stat.ButtonIncrease.Value = () => Then(add)(1);
    }

    private List<JOVScrollItemData> CreateRows(ESkillClassType type, Action<int> pick) =>
    [
        .. DataTableWrapper.GetSkillDescriptionTableData(type).Select(skill => new QuickSlotItemData
        {
            ContentsItemId = skill.ID,
            SkillType = type == ESkillClassType.kSuperSkill ? InventoryData.ESimpleSkillType.kSuperSkill : InventoryData.ESimpleSkillType.kNormalSkill,
            SlotModeType = QuickSlotItemData.EQuickSlotMode.kNoDisplayDescription,
            SlotSprite = { Value = UIResourceWrapper.LoadSkillSlotSprite(skill.ID) },
            OnSelectMsg = row => Then(pick)(row.ContentsItemId),
        }),
    ];

    /// <summary>
    /// Reads everything from the match again. It therefore also picks up side effects, such as the
    /// stats of a newly chosen character.
    /// </summary>
    private void Refresh()
    {
        var me = match.Me;
        foreach (var row in Model.ListCharacters.Value!.Cast<TrainingCharacterData>())
            row.IsSelected = row.ContentsItemId == me.CharacterType;
        Model.ListCharacters.RefreshVisibleItemViews();
        Mark(Model.ListSuperSkills, match.SuperSkillId);
        Mark(Model.ListBasicSkills1, match.BasicSkillId01, match.BasicSkillId02);
        Mark(Model.ListBasicSkills2, match.BasicSkillId02, match.BasicSkillId01);

        Model.CharacterName.Value = I18N.Get(CharacterTable.GetTableRow(me.CharacterType)!.DispName);
        Model.SuperSkillName.Value = NameOf(match.SuperSkillId);
        Model.BasicSkillName1.Value = NameOf(match.BasicSkillId01);
        Model.BasicSkillName2.Value = NameOf(match.BasicSkillId02);
        Model.Bubble.Show(me.BubbleStatLevel, me.MaxBubbleLevel);
        Model.Power.Show(me.PowerStatLevel, me.MaxPowerLevel);
        Model.Speed.Show(me.SpeedStatLevel, me.MaxSpeedLevel);
        Model.ToggleAiSetting.Value[0].Value = !match.Bot.IsAllowedToPutBubble;
        Model.ToggleAiSetting.Value[1].Value = match.Bot.IsAllowedToPutBubble;

        // A skill without a description row gets an empty name instead of an exception.
        static string NameOf(int skill) => SkillDescriptionTable.GetTableRow(skill) is { } row ? I18N.Get(row.Name) : "";
    }
}

/// <summary>
/// The fields that the popup fills and listens to. The popup writes all values; nothing here knows
/// about the match.
/// </summary>
public sealed class ProxyData_TrainingSettingPopupUI : ProxyData
{
    public readonly ButtonField ButtonCloseWindow = new();
    public readonly ItemDataListField ListCharacters = new(), ListSuperSkills = new(), ListBasicSkills1 = new(), ListBasicSkills2 = new();
    public readonly StringField CharacterName = new(), SuperSkillName = new(), BasicSkillName1 = new(), BasicSkillName2 = new();
    public readonly Stat Bubble = new(), Power = new(), Speed = new();

    /// <summary>Whether the rival places bubbles: the first toggle switches this off, the second one on.</summary>
    public readonly ToggleGroupField ToggleAiSetting = new();

    public sealed class Stat
    {
        public readonly ButtonField ButtonDecrease = new(), ButtonIncrease = new();
        /// <summary>
        /// The capacity and the number of created steps are both 8 and have to stay equal. Levels
        /// above 8 have no step to show them.
        /// </summary>
        [FieldCapacity(8)] public readonly Step[] Steps = Populate<Step>(8);

        /// <summary>
        /// Splits the steps into reached, reachable and neither. With level 3 and highest 5, steps
        /// 0 to 2 are current, 3 and 4 are marked as possible, and 5 to 7 show nothing.
        /// </summary>
        public void Show(int level, int highest)
        {
            foreach (var (index, step) in Steps.Index())
            {
                step.ActiveCurrent.Value = index < level;
                step.ActiveMax.Value = index >= level && index < highest;
            }
        }
    }

    public sealed class Step
    {
        public readonly BoolField ActiveCurrent = new(), ActiveMax = new();
    }
}

public sealed class TrainingCharacterData : JOVScrollItemData
{
    public required Action<int> Choose { get; init; }
    /// <summary>
    /// A plain property that notifies nobody, so the list's visible views have to be refreshed
    /// after it changes.
    /// </summary>
    public bool IsSelected { get; set; }
}

/// <summary>
/// Draws one row of the character list and passes a click on to the action stored in the row's
/// data, which leads back into the popup.
/// </summary>
public sealed class TrainingCharacterItem : JOVScrollItem<TrainingCharacterData>
{
    public JOVImage Picture = null!;
    public SceneObject Selected = null!;

    public void Choose() => Data.Choose(Data.ContentsItemId);

    protected override void Show(TrainingCharacterData data)
    {
        Picture.Sprite = UIResourceWrapper.LoadCharacterSprite(data.ContentsItemId);
        Selected.ActiveSelf = data.IsSelected;
    }
}

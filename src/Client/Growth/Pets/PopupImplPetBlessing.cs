/*
 * Lets the player pick one of a pet's skills and buy a normal or premium blessing for it. Refresh
 * rebuilds the rows and both buttons from the selected skill, the waiting flag and the player's
 * data, so each change of that state must be followed by a Refresh. A purchase goes from Offer's
 * button through RequestToBless to the server. A successful reply goes to Reveal, which closes
 * this popup and hands a result popup to onRolled. Skill numbers count from 1 in rows and helpers,
 * but slots count from 0 in table calls and requests.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Characters;

namespace Kiv.Client.Growth;

/// <summary>Sells a random blessing for one of a pet's skills.</summary>
/// <param name="onRolled">Gets the popup that shows the new blessing.</param>
public sealed class PopupImplPetBlessing(int petID, Action<PopupImplPetBlessingResult> onRolled) : PopupImpl<AllowBackBtn>(UISlotType.kPet_BlessingPopup)
{
    private ProxyData_Pet_BlessingPopup _view = null!;
    /// <summary>
    /// 0 means that no skill is selected. Otherwise it is the slot plus 1, so skill 2 is sent as
    /// skill_index 1.
    /// </summary>
    private int _selectedSkillNum;
    /// <summary>
    /// True from sending a request until its reply. It keeps both buttons disabled, so one popup
    /// can't pay for two blessings at once.
    /// </summary>
    private bool _isWaiting;

    public void Open()
    {
        _view = Open<ProxyData_Pet_BlessingPopup>();
        _view.CloseButton.Value = Unload;
        // Matches only a list of exactly one row that isn't locked, and spares the player a choice
        // without alternatives. It must come before Refresh, which draws the selection.
        if (Options() is [{ IsLocked: false } only])
            _selectedSkillNum = only.ContentsItemId;
        Refresh();
    }

    private void Refresh()
    {
        _view.BlessingOptionsList.Value = [.. Options()];
        Offer(PetBlessingOption.PBO_NORMAL, _view.BlessButtonNormal, _view.NormalPrice);
        Offer(PetBlessingOption.PBO_PREMIUM, _view.BlessButtonPremium, _view.PremiumPrice);
    }

    private void Offer(PetBlessingOption option, ProxyData.ButtonField button, PriceTag tag)
    {
        var (money, price) = PetTableExtension.GetBlessingPrice(option);
        tag.Show(money, price);
        // The button is enabled only with a skill selected, so an enabled button doesn't send slot
        // -1.
        button.Value = () => RequestToBless(_selectedSkillNum - 1, option);
        // The check for a selection comes first, because HasBest would otherwise look up the
        // outcomes of slot -1.
        var isBest = _selectedSkillNum > 0 && HasBest(_selectedSkillNum - 1);
        button.Enable = _selectedSkillNum > 0 && !_isWaiting && !isBest && tag.IsAffordable;
        // Picks the message for a refused press. Having the best blessing outranks a lack of
        // money, so the player isn't told to get money for something that can't be bought. With
        // neither reason there is no message.
        button.Refused = isBest ? () => Tell.Line(I18N.Get("PET:MSG_BEST_IMPROVEMENT"), isModal: false)
            : tag.IsAffordable ? null : () => Tell.Line(money.ToShortage(), isModal: false);
    }

    /// <summary>
    /// Skills that don't exist or have no outcomes get no row. Locked ones stay in the list but
    /// can't be clicked. Ids come from the slot and not from the row's position: if slot 1 is left
    /// out, the rows have ids 1 and 3.
    /// </summary>
    private List<PetBlessingScrollItemData> Options() =>
    [
        .. from slot in Enumerable.Range(0, PetTableExtension.SkillCount)
           let skill = PetPopupHelper.SkillOf(petID, slot + 1)
           where skill != null && PetTable.GetTableRow(petID)!.GetOutcomes(slot).Length > 0
           let isLocked = DataManager.Pet.GetPetLevel(petID) < PetTableExtension.GetUnlockLevel(slot)
           select new PetBlessingScrollItemData
           {
               ContentsItemId = slot + 1,
               Skill = skill,
               Description = PetPopupHelper.GetSkillDescWithMyBlessing(petID, slot + 1),
               OptionsLabel = DescribeRange(slot, skill),
               IsLocked = isLocked,
               IsSelected = _selectedSkillNum == slot + 1,
               IsGuideArrowActive = !isLocked && (_selectedSkillNum == 0 || _selectedSkillNum == slot + 1),
               OnClick = isLocked ? null : () => Select(slot + 1),
           },
    ];

    /// <summary>
    /// The last outcome in the table counts as the best. With 4 outcomes, that is blessing index 3.
    /// </summary>
    private bool HasBest(int slot) => PetPopupHelper.MyBlessing(petID, slot + 1) == PetTable.GetTableRow(petID)!.GetOutcomes(slot).Length - 1;

    private string DescribeRange(int slot, PetSkillDescriptionTable.PetSkillDescriptionData skill)
    {
        if (HasBest(slot))
            return I18N.Get("PET:MSG_BEST_IMPROVEMENT");
        var pet = PetTable.GetTableRow(petID)!;
        var outcomes = pet.GetOutcomes(slot);
        // OneMoreUse is a marker and not a gain in chance, so it must not take part in the minimum
        // and maximum.
        var gains = outcomes.Where(gain => gain != PetTableExtension.OneMoreUse).ToList();
        var plain = pet.GetSkill(slot, DataManager.Pet.GetPetLevel(petID));
        var key = skill.DescriptionType.Contains(PetPopupHelper.OtherChanceArgument) ? "PET:WORD_OBTAIN_INCREASE_RANGE"
            : outcomes.Contains(PetTableExtension.OneMoreUse) ? "PET:WORD_INCREASE_PROBABILITY" : "PET:WORD_INCREASE_ONLY_PROBABILITY";
        // An empty list returns early, because Min and Max would throw. Otherwise the range is the
        // gains plus the unblessed chance, divided by 10: gains of 20 and 50 on a chance of 100
        // show 12 and 15.
        return gains.Count == 0 ? "" : I18N.Format(key, (gains.Min() + plain.Chance) / 10f, (gains.Max() + plain.Chance) / 10f, plain.Count);
    }

    private void Select(int skillNumber)
    {
        _selectedSkillNum = skillNumber;
        Refresh();
    }

    private void RequestToBless(int slot, PetBlessingOption option)
    {
        _isWaiting = true;
        // Disables both buttons before the request goes out.
        Refresh();
        // A successful reply is handled even if the popup has been closed meanwhile, since the
        // blessing has been rolled. After a failure, Refresh runs only while the popup still
        // shows.
        KivGameServerManager.Instance.SendCSSCPetBless(new() { pet_id = petID, skill_index = slot, blessing_option = option }, reply =>
        {
            _isWaiting = false;
            if (reply.result == ErrorCode.EC_OK)
                Reveal(slot, reply.blessing_index);
            else if (IsShowing)
                Refresh();
        });
    }

    private void Reveal(int slot, int blessing)
    {
        // Without an earlier blessing there is nothing to choose between, so the new one is
        // accepted here at once. The result popup then sends no answer of its own.
        var isFirst = PetPopupHelper.MyBlessing(petID, slot + 1) == PetPopupHelper.NoBlessing;
        if (isFirst)
            KivGameServerManager.Instance.SendCSSCPetBlessConfirm(new() { is_change = true, pet_id = petID, skill_index = slot });
        // This popup closes first. The receiver of onRolled decides whether and where the result
        // opens.
        Unload();
        onRolled(new PopupImplPetBlessingResult(petID, slot, blessing, isFirst));
    }
}

public sealed class ProxyData_Pet_BlessingPopup : ProxyData
{
    public readonly ItemDataListField BlessingOptionsList = new();
    public readonly ButtonField CloseButton = new(), BlessButtonNormal = new(), BlessButtonPremium = new();
    public PriceTag NormalPrice = null!, PremiumPrice = null!;
}

/// <summary>A row for a skill of a pet. The row's id is the skill's number.</summary>
public sealed class PetBlessingScrollItemData : JOVScrollItemData
{
    public required PetSkillDescriptionTable.PetSkillDescriptionData Skill { get; init; }
    public string Description { get; init; } = "";
    public string OptionsLabel { get; init; } = "";
    public bool IsLocked { get; init; }
    public bool IsSelected { get; init; }
    /// <summary>
    /// Set on every unlocked row while nothing is selected, and afterwards only on the selected
    /// one.
    /// </summary>
    public bool IsGuideArrowActive { get; init; }
    /// <summary>
    /// Null for a locked row, which makes a click on it do nothing.
    /// </summary>
    public Action? OnClick { get; init; }
}

public sealed class PetBlessingScrollItem : JOVScrollItem<PetBlessingScrollItemData>
{
    public JOVButton ButtonComponent = null!;
    public JOVImage SkillIcon = null!;
    public JOVText SkillName = null!, DescriptionLabel = null!, ConditionDescLabel = null!, UnlockConditionLabel = null!, OptionsLabel = null!;
    public SceneObject Locked = null!, Selected = null!, GuideArrowObject = null!, Tick = null!;

    public override void Init() => ButtonComponent.Clicked += () => Data.OnClick.SafeInvoke();

    protected override void Show(PetBlessingScrollItemData data)
    {
        SkillIcon.Sprite = UIResourceWrapper.LoadPetSkillSlotSprite(data.Skill.ID);
        SkillName.Text = I18N.Get(data.Skill.Name);
        DescriptionLabel.Text = data.Description;
        ConditionDescLabel.Text = I18N.Get(data.Skill.ConditionDescription);
        OptionsLabel.Text = data.OptionsLabel;
        Locked.ActiveSelf = data.IsLocked;
        Selected.ActiveSelf = Tick.ActiveSelf = data.IsSelected;
        GuideArrowObject.ActiveSelf = data.IsGuideArrowActive;
        // The row's id counts from 1 and the unlock levels from slot 0, hence the subtraction.
        UnlockConditionLabel.Text = I18N.Format("COMMON:WORD_LV", PetTableExtension.GetUnlockLevel(data.ContentsItemId - 1));
    }
}

/*
 * Edits a computer player's character, level, team and skills in a popup. Show keeps the given
 * data as _original and works on a separate _current. Each button or list choice goes through
 * Edit, which changes _current and redraws the popup with RefreshAISpec. ClosePopup compares the
 * two and either unloads at once or hands _current to the send callback, with Unload to be run on
 * the reply.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using R3;

namespace Kiv.Client.Rooms;

/// <summary>The settings of a computer player. The popup changes a copy, and sends all changes when it closes.</summary>
internal sealed class AISettingPopup(Action<AIData, Action> send) : PopupImpl<AllowBackBtn>(UISlotType.kMatchingRoom_AISettingPopup)
{
    /// <summary>
    /// Levels run from 1 to this number, so it is both the highest level and the count used for
    /// wrapping.
    /// </summary>
    private const int Difficulties = (int)CustomAiMode.CAM_HARD;

    private AIData _original = new(), _current = new();
    private bool _isSaving;

    private ProxyData_AISetting View => (ProxyData_AISetting)ProxyRef!;
    /// <summary>
    /// Lists the values that can be edited, for the comparison in ClosePopup. A new editable
    /// setting must be added here, or a change to it alone would not be sent.
    /// </summary>
    private static (int, CustomAiMode, int, int, int, int) Values(AIData data) =>
        (data.CharacterID, data.DifficultyMode, data.TeamIndex, data.Skill.SuperSkill, data.Skill.BasicSkill1, data.Skill.BasicSkill2);

    public void Show(AIData bot, GameMode mode)
    {
        var old = bot.Skill;
        // A with expression copies only the reference to Skill. Without this new object, choosing
        // a skill would also alter _original, and ClosePopup would find no difference.
        var skills = new InventoryData.EquipSkills { SuperSkill = old.SuperSkill, BasicSkill1 = old.BasicSkill1, BasicSkill2 = old.BasicSkill2 };
        (_original, _current, _isSaving) = (bot, bot with { Skill = skills }, false);
        // At least one team is assumed, because the team buttons divide by this number.
        var (view, teams) = (Open<ProxyData_AISetting>(), Math.Max(1, mode.TeamCount()));
        view.EnableTeamUI.Value = !mode.IsIndividualMatch();
        view.DisableTeamUI.Value = mode.IsIndividualMatch();
        view.EnableSuperSkillUI.Value = mode.IsSuperSkillBrought();
        view.DisableSuperSkillUI.Value = !mode.IsSuperSkillBrought();
        view.CloseButton.Value = () => ClosePopup();
        // A step of one less than the count goes back by one after wrapping, which keeps the
        // remainder from becoming negative.
        view.PrevAIDifficultyButton.Value = () => Edit(() => StepDifficulty(Difficulties - 1));
        view.NextAIDifficultyButton.Value = () => Edit(() => StepDifficulty(1));
        // With two teams, going back from index 0 gives (0 + 2 - 1) % 2 = 1, the last team.
        view.PrevTeamButton.Value = () => Edit(() => _current.TeamIndex = (_current.TeamIndex + teams - 1) % teams);
        view.NextTeamButton.Value = () => Edit(() => _current.TeamIndex = (_current.TeamIndex + 1) % teams);
        RefreshAISpec(jumps: true);
    }

    /// <summary>
    /// With changes, the popup stays open until the reply runs Unload. Meanwhile _isSaving stops a
    /// second press from sending the same changes again; Show resets it.
    /// </summary>
    public override bool ClosePopup()
    {
        if (Values(_current) == Values(_original))
            Unload();
        else if (!_isSaving)
            send(_current, Unload);
        _isSaving = true;
        return true;
    }

    /// <summary>
    /// Levels start at 1, so the value is shifted to 0 for the remainder and back afterwards. If
    /// there were three levels, a step of 1 from level 3 would give (2 + 1) % 3 + 1 = 1.
    /// </summary>
    private void StepDifficulty(int step) => _current.DifficultyMode = (CustomAiMode)(((int)_current.DifficultyMode - 1 + step) % Difficulties + 1);

    private void Edit(Action change)
    {
        change();
        RefreshAISpec(jumps: false);
    }

    /// <summary>
    /// Set jumps when the popup opens, to fill the lists and go to the chosen rows. After an edit,
    /// the rows are replaced in place instead.
    /// </summary>
    private void RefreshAISpec(bool jumps)
    {
        var skills = _current.Skill;
        View.AIDifficultyLabel.Value = _current.DifficultyMode.GetAIDifficultyString();
        View.AITeamColorLabel.Value = DataTableWrapper.GetTeamColorString(_current.TeamIndex);
        View.AITeamColorSprite.ColorValue = DataTableWrapper.GetTeamColor(_current.TeamIndex);
        Fill(View.CharacterItemList, ListCharacters(), _current.CharacterID);
        Fill(View.SuperSkillItemList, ListSkills(ESkillClassType.kSuperSkill, skills.SuperSkill, 0, id => skills.SuperSkill = id), skills.SuperSkill);
        // Each basic skill list gets the other slot's skill as unavailable, so one skill can't
        // fill both. If the slots hold 5 and 7, the first list checks 5 and disables 7.
        Fill(View.BasicSkill1ItemList,
            ListSkills(ESkillClassType.kNormalSkill, skills.BasicSkill1, skills.BasicSkill2, id => skills.BasicSkill1 = id), skills.BasicSkill1);
        Fill(View.BasicSkill2ItemList,
            ListSkills(ESkillClassType.kNormalSkill, skills.BasicSkill2, skills.BasicSkill1, id => skills.BasicSkill2 = id), skills.BasicSkill2);

        void Fill(ProxyData.ItemDataListField list, IEnumerable<JOVScrollItemData> rows, int chosen)
        {
            if (jumps)
            {
                list.ShowAt(rows, chosen);
                return;
            }
            // Rows hold their selected and disabled state from creation, so they are built anew
            // after each edit. Replacing by index relies on the same rows coming back in the same
            // order as when the list was first filled.
            foreach (var (index, row) in rows.Index())
                list.Value![index] = row;
            list.RefreshVisibleItemViews();
        }
    }

    private IEnumerable<JOVScrollItemData> ListCharacters() =>
        from row in CharacterTable.Get()!.Rows
        where DataManager.Characters.IsInVersionCharacter(row.ID) && !row.IsGuestStar
        orderby row.ID
        select new FigureChoiceData
        {
            ContentsItemId = row.ID,
            IsSelected = row.ID == _current.CharacterID,
            OnSelect = id => Edit(() => _current.CharacterID = id),
        };

    /// <summary>
    /// The choose callback writes to the skills object of _current, and Edit then rebuilds the
    /// lists, which moves the check mark and updates the disabled row in the other list.
    /// </summary>
    private IEnumerable<JOVScrollItemData> ListSkills(ESkillClassType type, int chosen, int unavailable, Action<int> choose) =>
        DataTableWrapper.GetAIAvaliableSkillDescriptionTableData(type, aiAvaliable: true).Select(row => new QuickSlotItemData
        {
            ContentsItemId = row.ID,
            SlotModeType = QuickSlotItemData.EQuickSlotMode.kNoDisplayDescription,
            SkillType = type == ESkillClassType.kSuperSkill ? InventoryData.ESimpleSkillType.kSuperSkill : InventoryData.ESimpleSkillType.kNormalSkill,
            SlotSprite = { Value = UIResourceWrapper.LoadSkillSlotSprite(row.ID) },
            IsSelected = { Value = row.ID == chosen },
            NeedCheckImage = true,
            IsDisabled = { Value = row.ID == unavailable },
            OnSelectMsg = _ => Edit(() => choose(row.ID)),
        });
}

public sealed class ProxyData_AISetting : ProxyData
{
    /// <summary>
    /// Show sets each Enable and Disable pair to opposite values, so one of the two is active
    /// depending on the game mode.
    /// </summary>
    public readonly BoolField EnableTeamUI = new(), DisableTeamUI = new(), EnableSuperSkillUI = new(), DisableSuperSkillUI = new();
    public readonly StringField AIDifficultyLabel = new(), AITeamColorLabel = new();
    public readonly SpriteField AITeamColorSprite = new();
    public readonly ButtonField CloseButton = new(), PrevAIDifficultyButton = new(), NextAIDifficultyButton = new(), PrevTeamButton = new(),
        NextTeamButton = new();
    public readonly ItemDataListField CharacterItemList = new(), SuperSkillItemList = new(), BasicSkill1ItemList = new(), BasicSkill2ItemList = new();
}

/*
 * Lists what a character's worn equipment adds up to, beside the character's skill. The
 * constructor does all the work once: it turns each total stat into a row of data, and the scroll
 * list hands these rows to MMStatDetailScrollItem for drawing. Training isn't part of the list, so
 * it can differ from the attack and health on the equipment screen.
 */
using Kiv.Engine.Drawing;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>Shows a character's skill, and the total effect of the equipment for each kind of effect.</summary>
public sealed class PopupImplMMStatDetail : PopupImpl<AllowBackBtn>
{
    /// <summary>
    /// The StatTextBoxType for which the value gets a text of its own beside the description.
    /// </summary>
    private const int TextAndValue = 1;

    public PopupImplMMStatDetail(int characterID) : base(UISlotType.kMMEquipment_StatDetailPoppup)
    {
        var view = Open<ProxyData_MMStatDetail>();
        view.ClosePopup.Value = Unload;
        view.ClosePopup.CheckOnMouseUp.Value = true;
        view.CloseButton.Value = Unload;
        // A character without a skill row leaves the skill's picture and texts unset; the list
        // below is still filled.
        if (MMPlayerSkillTable.GetTableRow(MMPlayerCharacterTable.GetTableRow(characterID)?.SkillID ?? 0) is { } skill)
        {
            view.CharacterSkillSprite.Value = JOVResources.Load<Sprite>(skill.IconPath);
            view.CharacterSkillNameText.Value = I18N.Get(skill.Name);
            view.CharacterSkillDescText.Value = I18N.Get(skill.Description);
        }
        view.CharacterStatList.Value = [.. MMInventoryHelper.GetStatFromEquipment(characterID).GetTotalStat().Select(Describe)];
    }

    private static MMStatDetailScrollItemData Describe(MMAddonStat stat, int index)
    {
        // AddedValue goes first, and the first parameter stands in when it is null, so such a stat
        // needs at least one parameter. The description must exist, too.
        var (row, value) = (stat.Description!, stat.AddedValue ?? stat.Params[0]);
        // Rows with an odd index get the background, so it appears on every second row, starting
        // with the second.
        return new()
        {
            AddOnDescText = MMInventoryHelper.Describe(row.StatDescText, row.StatParamType, stat.Params), ActiveBG = index % 2 == 1,
            AddOnParamValueText = row.StatTextBoxType == TextAndValue ? MMInventoryHelper.ShowParam(row.StatParamType, 0, value) : "",
        };
    }
}

public sealed class ProxyData_MMStatDetail : ProxyData
{
    public readonly MiniPopupField ClosePopup = new();
    public readonly ButtonField CloseButton = new();
    public readonly SpriteField CharacterSkillSprite = new();
    public readonly StringField CharacterSkillNameText = new(), CharacterSkillDescText = new();
    public readonly ItemDataListField CharacterStatList = new();
}

public sealed class MMStatDetailScrollItemData : JOVScrollItemData
{
    public string AddOnDescText { get; init; } = "";

    /// <summary>The effect's values; empty if the description already contains them.</summary>
    public string AddOnParamValueText { get; init; } = "";
    public bool ActiveBG { get; init; }
}

public sealed class MMStatDetailScrollItem : JOVScrollItem<MMStatDetailScrollItemData>
{
    public JOVText AddOnDescText = null!, AddOnParamValueText = null!;
    public SceneObject BackGroundObject = null!;

    protected override void Show(MMStatDetailScrollItemData data)
    {
        AddOnDescText.Text = data.AddOnDescText;
        AddOnParamValueText.Text = data.AddOnParamValueText;
        BackGroundObject.ActiveSelf = data.ActiveBG;
    }
}

/*
 * Supplies and draws the guards of a land on the island, as a button with silhouette and grade or
 * as a list item with level, name and equipment. Both items share
 * TreasureIslandEnemyButtonItemData and read its Keeper when shown; a null Keeper makes them
 * return before they change anything.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using static Kiv.Client.Platform.HostSetting;

namespace Kiv.Client.Events;

/// <summary>A computer player who guards a land. A guard who is missing from the tables isn't drawn.</summary>
public sealed class TreasureIslandEnemyButtonItemData(int aiIndex, Action showDetail) : JOVScrollItemData
{
    public Action ShowDetail => showDetail;

    /// <summary>
    /// Goes from the AI row to the first fake user of its group in the player's region, then to the
    /// equipment row; a miss in one gives null. The lookup runs at each access, so callers read it
    /// once. Grade is CharGrade plus 1, so 0 becomes 1.
    /// </summary>
    public (AITable.AIData AI, AIFakeUserUnion.Entry User, int Grade)? Keeper =>
        AITable.GetTableRow(aiIndex) is { } ai && AIFakeUserUnion.AIFakeUsers(Region).FirstOrDefault(user => user.Group == ai.FakeuserGroup) is { } user
        && AIEquipLevelTable.GetTableRow(ai.EquipDataIndex) is { } equipment ? (ai, user, equipment.CharGrade + 1) : null;

    private static AIFakeUserUnion.ERegion Region => (AIFakeUserUnion.ERegion)GlobalValue.GetRegionType(GlobalValue.GetCountryName());
}

public sealed class TreasureIslandEnemyButtonItem : JOVScrollItem<TreasureIslandEnemyButtonItemData>
{
    public JOVButton Button = null!;
    public JOVImage CharacterSilhouette = null!;
    public JOVText CharacterGrade = null!;

    /// <summary>
    /// Data is read at the click, so this one handler serves whatever row the item shows then.
    /// </summary>
    public override void Init() => Button.Clicked += () => Data.ShowDetail();

    protected override void Show(TreasureIslandEnemyButtonItemData enemy)
    {
        if (enemy.Keeper is not var (_, user, grade))
            return;
        CharacterSilhouette.Sprite = UIResourceWrapper.LoadCharacterSprite(user.CharacterID);
        CharacterGrade.Text = $"{grade}";
    }
}

public sealed class TreasureIslandEnemyListItem : JOVScrollItem<TreasureIslandEnemyButtonItemData>
{
    public JOVGameControlHolder HolderCharacter = null!, HolderSuperSkill = null!, HolderGameItem1 = null!, HolderGameItem2 = null!;
    public JOVText TextLevel = null!, TextName = null!;

    protected override void Show(TreasureIslandEnemyButtonItemData enemy)
    {
        if (enemy.Keeper is not var (ai, user, grade))
            return;
        HolderCharacter.ClearedIcon().SetCharacter(user.CharacterID, grade);
        HolderSuperSkill.ClearedIcon().SetSuperSkill(ai.SuperSkill);
        HolderGameItem1.ClearedIcon().SetGameItem(ai.NormalSkill1, canShowLockedReason: false);
        HolderGameItem2.ClearedIcon().SetGameItem(ai.NormalSkill2, canShowLockedReason: false);
        TextLevel.Text = I18N.Format("COMMON:WORD_LV", user.PlayerLevel);
        TextName.Text = I18N.Get(user.Nickname);
    }
}

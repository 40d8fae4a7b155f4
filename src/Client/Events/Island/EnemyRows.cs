using Kiv.Client.Widgets;
using Kiv.Tables.Match;

namespace Kiv.Client.Events;

/// <summary>A keeper of a land.</summary>
public sealed class TreasureIslandEnemyButtonItemData(int aiIndex, Action showDetail) : JOVScrollItemData
{
    public Action ShowDetail => showDetail;

    public AITable.AIData AI => AITable.GetTableRow(aiIndex)!;

    public AIFakeUserUnion.Entry User => AIFakeUserUnion.AIFakeUsers(AIFakeUserUnion.ERegion.kAsia).First(user => user.Group == AI.FakeuserGroup);

    public int Grade => AIEquipLevelTable.GetTableRow(AI.EquipDataIndex)!.CharGrade + 1;
}

public sealed class TreasureIslandEnemyButtonItem : JOVScrollItem<TreasureIslandEnemyButtonItemData>
{
    public JOVButton Button = null!;
    public JOVImage CharacterSilhouette = null!;
    public JOVText CharacterGrade = null!;

    public override void Init() => Button.Clicked += () => Data.ShowDetail();

    protected override void Show(TreasureIslandEnemyButtonItemData enemy)
    {
        CharacterSilhouette.Sprite = UIResourceWrapper.LoadCharacterSprite(enemy.User.CharacterID);
        CharacterGrade.Text = $"{enemy.Grade}";
    }
}

public sealed class TreasureIslandEnemyListItem : JOVScrollItem<TreasureIslandEnemyButtonItemData>
{
    public JOVGameControlHolder HolderCharacter = null!, HolderSuperSkill = null!, HolderGameItem1 = null!, HolderGameItem2 = null!;
    public JOVText TextLevel = null!, TextName = null!;

    protected override void Show(TreasureIslandEnemyButtonItemData enemy)
    {
        HolderCharacter.ClearedIcon().SetCharacter(enemy.User.CharacterID, enemy.Grade);
        HolderSuperSkill.ClearedIcon().SetSuperSkill(enemy.AI.SuperSkill);
        HolderGameItem1.ClearedIcon().SetGameItem(enemy.AI.NormalSkill1, canShowLockedReason: false);
        HolderGameItem2.ClearedIcon().SetGameItem(enemy.AI.NormalSkill2, canShowLockedReason: false);
        TextLevel.Text = I18N.Format("COMMON:WORD_LV", enemy.User.PlayerLevel);
        TextName.Text = I18N.Get(enemy.User.Nickname);
    }
}

using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Items;
using Kiv.Tables.Skills;

namespace Kiv.Client.Widgets;

/// <summary>Combines the tables with the player's own data, such as their level and items, for use by screens.</summary>
public static class DataTableWrapper
{
    public static long GetMoneyQuantity(EMoneyType type) =>
        type == EMoneyType.kRedVirir ? DataManager.MMUser.ServerData.MMVirir : DataManager.User.GetMoneyQuantity(type);

    public static ItemTable.ItemData? GetItem(int id) => ItemTable.GetTableRow(id);

    /// <summary>The name of an item in a list of gains. Pieces have the name of what they are pieces of, so it says that they are pieces.</summary>
    public static string NameOf(ItemTable.ItemData? item) => item == null ? ""
        : (EItemType1)item.Type1 is EItemType1.kCharacterPiece or EItemType1.kSkillPiece or EItemType1.kPetPiece
        ? I18N.Format("COMMON:WORD_PIECES_OF", I18N.Get(item.Name)) : I18N.Get(item.Name);

    public static EItemType1 GetItemType(int id) => ItemTable.GetItemType(id);

    public static bool IsWearableItem(int id) => GetItem(id)?.IsWearable() == true;

    public static bool IsExpirableItem(int id) => GetItem(id)?.IsExpirable() == true;

    public static SkillDescriptionTable.SkillDescriptionData? GetSkill(int id) => SkillDescriptionTable.GetTableRow(id);

    public static SkillTable.SkillData? GetInGameSkillTable(int id) => SkillTable.GetTableRow(id);

    public static List<SkillDescriptionTable.SkillDescriptionData> GetSkillDescriptionTableData(ESkillClassType type) =>
        SkillChoice.GetSkills(type, ContentVersion);

    public static List<SkillDescriptionTable.SkillDescriptionData> GetAIAvaliableSkillDescriptionTableData(ESkillClassType type, bool aiAvaliable) =>
        SkillChoice.GetSkills(type, ContentVersion, aiAvaliable);

    public static bool IsSelectableSkill(int id) => SkillChoice.IsSelectableSkill(id, DataManager.Inventory, DataManager.User);

    public static string GetTeamColorString(int index) => GraphicConstant.Instance.GetTeamName(index);

    public static Color GetTeamColor(int index) => GraphicConstant.Instance.TeamBgColors is var all && (uint)index < all.Length ? all[index] : Color.White;

    /// <summary>Returns whether the player has unlocked the content.</summary>
    /// <param name="level">The level to check. The default is the player's own level.</param>
    public static bool IsUnlock(this ContentsUnlockTable table, ContentsUnlockTable.EContentType type, int id, int? level = null) =>
        table.IsUnlock(type, id, level ?? DataManager.User.ServerData.Level.Value, DataManager.Inventory);

    public static bool IsUnlock(this EUnlockIdForContents feature) =>
        ContentsUnlockTable.GetDefault().IsUnlock(ContentsUnlockTable.EContentType.kContents, (int)feature);

    /// <summary>Returns whether the player can use a basic skill, and the condition for unlocking it.</summary>
    public static (bool IsAvailable, ContentsUnlockTable.EConditionType ConditionType, int Satisfaction) GetItemAvailabilityInfo(
        this ContentsUnlockTable table, int itemID) => table.GetContentsUnlock(ContentsUnlockTable.EContentType.kSkill, itemID) is { } row
        ? (table.IsUnlock(ContentsUnlockTable.EContentType.kSkill, itemID), (ContentsUnlockTable.EConditionType)row.Condition, row.Value)
        : (true, ContentsUnlockTable.EConditionType.kUndefined, 0);

    private static int ContentVersion => DataManager.Version.ServerData.ContentVersion;
}

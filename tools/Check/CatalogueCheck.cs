/*
 * Checks the loaded item tables against the tables and pictures that belong to them, and reports
 * each fault to the shared Findings. Run loads the tables first, since the checks look up rows in
 * them. It then goes through the item files, the items and skills that code refers to, the
 * characters, and last the rewards and prices of all loaded tables. The item files are also parsed
 * as plain JSON, because that gives the line at which a fault is reported.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Kiv.Client.Widgets;
using Kiv.Engine.Content;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Tables;
using Kiv.Tables.Characters;
using Kiv.Tables.Chat;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;
using Kiv.Tables.Paths;
using Kiv.Tables.Skills;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Check;

/// <summary>Checks that every item can be shown and used, and that every reward and price names an existing item.</summary>
internal sealed partial class CatalogueCheck(Findings findings)
{
    private const string Items = "content/tables/json/item/supplies.json";
    private const int ShortestPeriod = 30;

    [Check("catalogue")]
    public static void Run(Findings findings)
    {
        findings.LoadTables();
        var check = new CatalogueCheck(findings);
        using var host = new Host(new HostOptions(new HeadlessPlatform(), findings.Resources, new Preferences()));
        foreach (var path in findings.Texts.PathsBelow(ItemTable.Get()!.GetLocalDataPath() + "/"))
            check.LookAtFile(path);
        check.LookAtNamedItems();
        check.LookAtCharacters();
        foreach (var table in DataTableLoader.Instance.Tables)
            check.LookAtRewardsAndPrices(table);
    }

    /// <summary>
    /// The JSON gives the ID and the line, the table gives the typed row that is examined. Rows
    /// whose ID is no whole number, or that the table doesn't know, are passed over here.
    /// </summary>
    private void LookAtFile(string path)
    {
        foreach (var row in LocatedJson.Parse(findings.Texts.Read(path)).Items)
        {
            var id = row.Members.Find(member => member.Name == nameof(ItemTable.ItemData.ID)).Value?.Text;
            if (int.TryParse(id, out var number) && ItemTable.GetTableRow(number) is { } item && FindFault(item) is { } fault)
                findings.Add(path, row.Line, $"item {id} {fault}");
        }
    }

    /// <summary>
    /// Returns the end of a sentence that starts with "item" and the ID, or null if nothing is
    /// wrong. The first fault wins, so an item without a name is not also reported for a missing
    /// row or picture.
    /// </summary>
    private string? FindFault(ItemTable.ItemData item)
    {
        if (item.Name == "" || item.Desc == "" || item.MaxCount < 1)
            return "needs a Name, a Desc and a MaxCount";
        if (FindMissingRow(item) is { } table)
            return $"has no row in {table}";
        var sprite = UIResourceWrapper.LoadItemSprite(item.ID);
        // A profile border passes by its type alone. For other items, IconMask counts as no
        // picture, just like null. Missing pictures are reported only if the content is forged.
        var hasPicture = item.Type1 == (int)EItemType1.kProfileBorder || sprite != null && sprite != UIResourceWrapper.IconMask;
        return hasPicture || !findings.IsForged ? null : "has no picture; docs/economy.md lists the folder for each kind of item";
    }

    /// <summary>
    /// The order of the arms matters: bubbles, footholds and the regions from kEmojiKill upwards
    /// must come before the arm that takes all other equipment as character parts. Tickets, cores
    /// and borders are looked up by their own ID, but pieces by Type2, which holds the ID of the
    /// skill, character or pet. Types without an arm need no further row.
    /// </summary>
    private static string? FindMissingRow(ItemTable.ItemData item) => ((EItemType1)item.Type1, (EPartsEquipRegion)item.Type3) switch
    {
        (EItemType1.kEquip, EPartsEquipRegion.kBubble) => Missing(ResourcePathBubblesTable.GetTableRow(item.ID)),
        (EItemType1.kEquip, EPartsEquipRegion.kFootHold) => Missing(ResourcePathDecorationUIsTable.GetTableRow(item.ID)),
        (EItemType1.kEquip, >= EPartsEquipRegion.kEmojiKill) => Missing(AutoEmojiTable.GetTableRow(item.ID)),
        (EItemType1.kEquip, _) => Missing(CharacterPartTable.GetTableRow(item.ID)),
        (EItemType1.kEmoticon, _) => Missing(ChatBubbleEmojisTable.Get()?.FindOfItem(item.Type1, item.Type2, item.Type3)),
        (EItemType1.kProfileBorder, _) => Missing(ResourcePathProfileImagesTable.GetTableRow(item.ID)),
        (EItemType1.kCore, _) => Missing(CoreTable.GetTableRow(item.ID)),
        (EItemType1.kSkillTicket, _) => Missing(SkillDescriptionTable.GetTableRow(item.ID)),
        (EItemType1.kSkillPiece, _) => Missing(SkillDescriptionTable.GetTableRow(item.Type2)),
        (EItemType1.kCharacterPiece, _) => Missing(CharacterTable.GetTableRow(item.Type2)),
        (EItemType1.kPetPiece, _) => Missing(PetTable.GetTableRow(item.Type2)),
        _ => null,
    };

    /// <summary>
    /// Row types are nested in their table class, so the declaring type gives the name for the
    /// message: a missing CharacterPartData yields "CharacterPartTable". A row type declared
    /// outside a class would fail here.
    /// </summary>
    private static string? Missing<TRow>(TRow? row) where TRow : class => row == null ? typeof(TRow).DeclaringType!.Name : null;

    private void LookAtNamedItems()
    {
        // The values of these enums are item IDs. Unboxing them with (int) works only for enums
        // based on int, so an enum with another base type can't simply be added.
        foreach (var names in new[] { typeof(EMoneyItemIds), typeof(EBoostItem), typeof(EBubblePassIds), typeof(EBingoItemIds) })
            foreach (var id in Enum.GetValues(names))
                Need(Items, (int)id, $"{names.Name}.{id}");
        foreach (var skill in SkillDescriptionTable.Get()!.Rows.Where(skill => skill.SkillAvailable))
        {
            // A normal skill needs an item with the same ID as the skill itself, while a super
            // skill needs a piece that refers to it. Other classes of skills are not checked, nor
            // are skills that aren't available.
            if (skill.GetSkillClassType() == ESkillClassType.kNormalSkill)
                Need("content/tables/json/item/skills.json", skill.ID, "a basic skill");
            else if (skill.GetSkillClassType() == ESkillClassType.kSuperSkill && ItemTable.Get()!.GetSkillPiece(skill.ID) == null)
                findings.Add("content/tables/json/item/pieces.json", 1, $"super skill {skill.ID} has no piece");
        }
    }

    /// <summary>Without these rows, players don't find the character in the lists.</summary>
    private void LookAtCharacters()
    {
        foreach (var character in CharacterTable.Get()!.Rows)
        {
            if (ConfigCharacterGradeTable.GetTableRow(character.ID) == null)
                Report("configcharactergrade", "its grades");
            if (BalloonSlotTable.Find(character.ID, slotNumber: 1) == null)
                Report("balloonslot", "its bubbles");
            if (MMPlayerCharacterTable.GetTableRow(character.ID) == null)
                Report("mmplayercharacter", "Monster Mode");

            void Report(string table, string purpose) =>
                findings.Add(CharacterTable.Get()!, character, $"character {character.ID} has no row in {table}.json, which it needs for {purpose}");
        }
    }

    /// <summary>Finds rewards and prices by the names of columns and settings, so that new tables are checked automatically.</summary>
    private void LookAtRewardsAndPrices(TableDataBase table)
    {
        // Columns with RowOfAttribute are left out here. Only plain int columns remain, which is
        // why the cast of the value below can't fail.
        var columns = table.RowType.GetProperties().Where(column => column.PropertyType == typeof(int) && !column.IsDefined(typeof(RowOfAttribute))).ToList();
        foreach (var row in table.AllRows)
        {
            LookAtPeriods(table, row);
            // In the global configuration, the ID of a row says what its value means, so it takes
            // the place of the column name. In other tables this is null and the column name is
            // used.
            var setting = (row as ConfigGlobalTable.ConfigGlobalData)?.ID;
            foreach (var column in columns)
            {
                var (name, value) = (setting ?? column.Name, (int)column.GetValue(row)!);
                // A reward column holds an item ID directly. A money column holds a kind of money,
                // which is first turned into the ID of its item; payment with real money has none
                // and is left out. Everything else becomes 0, which the next condition ignores.
                var item = RewardColumn().IsMatch(name) ? value
                    : MoneyColumn().IsMatch(name) && value is > 0 and not (int)ShopPriceType.SPT_PAYMENT ? ((EMoneyType)value).ToItemID() : 0;
                if (item > 0 && ItemTable.GetTableRow(item) == null)
                    findings.Add(table, row, $"{name}: there is no item {item}");
            }
        }
    }

    /// <summary>
    /// Checks the rewards that are given for a limited time. Their count means minutes, so a count of 1 would give a hat for a minute.
    /// </summary>
    private void LookAtPeriods(TableDataBase table, object row)
    {
        // The count is found by name: RewardItemID2 belongs to RewardCount2. For an expirable
        // item, counts from 1 to 29 are reported, while 0 and anything from 30 up pass. Without a
        // matching int column, nothing is reported.
        foreach (var column in table.RowType.GetProperties().Where(column => RewardColumn().IsMatch(column.Name)))
            if (column.GetValue(row) is int id && ItemTable.GetTableRow(id)?.IsExpirable() == true
                && table.RowType.GetProperty(column.Name.Replace("ItemID", "Count"))?.GetValue(row) is int minutes and > 0 and < ShortestPeriod)
                findings.Add(table, row, $"{column.Name}: item {id} is given for {minutes} min; a count of 0 gives it for good");
    }

    private void Need(string path, int id, string namedBy)
    {
        if (id > 0 && ItemTable.GetTableRow(id) == null)
            findings.Add(path, 1, $"{namedBy}: there is no item {id}");
    }

    /// <summary>
    /// The name must end this way: RewardItem, RewardItemID and RewardItemID2 match,
    /// RewardItemCount doesn't.
    /// </summary>
    [GeneratedRegex(@"RewardItem(ID)?\d*$", RegexOptions.IgnoreCase)]
    private static partial Regex RewardColumn();

    /// <summary>
    /// The start is open, so RedrawPriceType matches as well as PriceType2.
    /// </summary>
    [GeneratedRegex(@"(Money|Price)Type\d*$")]
    private static partial Regex MoneyColumn();
}

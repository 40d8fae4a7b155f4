/*
 * Finds table rows that nothing in a match refers to, and skills whose chain of next skills
 * returns to them. Run loads the tables first, because both searches read them. LookForUnused
 * gathers ids from columns of other tables, from the map files and from numbers in the rules'
 * source code, then has Report subtract them from each table's keys. Both searches only add to the
 * shared findings and change no table.
 */
using System.Text.Json;
using System.Text.RegularExpressions;
using Kiv.Simulation.Board;
using Kiv.Tables;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Check;

/// <summary>
/// Checks that each buff, item, ride and map object is used in some match, by another row, a map or a rule. Lessons don't count, since they
/// would teach players things that never appear in a match.
/// </summary>
internal sealed partial class UsageCheck(Findings findings)
{
    [Check("uses")]
    public static void Run(Findings findings)
    {
        findings.LoadTables();
        var check = new UsageCheck(findings);
        check.LookForUnused();
        check.LookForCircles();
    }

    private void LookForUnused()
    {
        // A bare number of 4 to 7 digits anywhere in these source files counts as a use, even in a
        // comment. Report looks only at keys of its own table, so numbers that aren't ids do no
        // harm there.
        var inRules = findings.SourceFiles("src/Simulation", "src/Client/Match")
            .SelectMany(file => Id().Matches(File.ReadAllText(file))).Select(match => int.Parse(match.Value)).ToHashSet();
        // The folder is the part of JsonPath before the first underscore. OfType drops the maps
        // for which Read gives null, so their items and objects don't count as used.
        var maps = MapsTable.Get()!.Rows.Select(map => findings.Texts.Read($"Ingame/Map/{map.JsonPath.Split('_')[0]}/map/{map.JsonPath}"))
            .OfType<byte[]>().Select(text => JsonDocument.Parse(text).RootElement).ToList();

        var buffs = SkillBuffTable.Get()!.Rows;
        // The Params of these two buff types count as ids of other buffs. RowOf columns alone
        // would miss them.
        var usedBuffs = FindReferences<SkillBuffTable>().Concat(
            buffs.Where(buff => buff.GetBuffType() is EBuffType.kRandomBuff or EBuffType.kIncreaseRandomStat).SelectMany(buff => buff.Params));
        Report(SkillBuffTable.Get()!, usedBuffs.Concat(inRules), "no skill gives this buff");

        // The first parameter of a kTakeVehicle buff counts as an item id, so the ride's item is
        // in use even if no map holds it.
        var rides = buffs.Where(buff => buff.GetBuffType() == EBuffType.kTakeVehicle).Select(buff => buff.Params[0]);
        // Tiles don't matter here: items are listed at the top of a map. An item without a whole
        // number as its id becomes 0.
        var onMaps = maps.SelectMany(map => map.TryGetProperty("items", out var items) ? items.EnumerateArray() : [])
            .Select(item => item.TryGetProperty("item_id", out var id) && id.TryGetInt32(out var number) ? number : 0);
        // This is a set because it is read twice: for the items themselves and for the rides they
        // bring.
        var usedItems = FindReferences<IngameItemTable>().Concat(rides).Concat(onMaps).Concat(inRules).ToHashSet();
        Report(IngameItemTable.Get()!, usedItems, "no match drops this item");
        Report(VehicleTable.Get()!, usedItems.Select(ItemObject.GetVehicleID), "no item or skill brings this ride");

        // Maps name an object by theme and key, not by ID. The pair is compared as a whole, so the
        // same key under another theme is no use.
        var standing = (from map in maps
                        from tile in map.GetProperty("tiles").EnumerateArray()
                        where tile.TryGetProperty("objects", out _)
                        from thing in tile.GetProperty("objects").EnumerateArray()
                        select (map.GetProperty("theme").GetString(), thing.GetProperty("key").GetString())).ToHashSet();
        var objects = MapObjectsTable.Get()!.Rows;
        Report(MapObjectsTable.Get()!, objects.Where(thing => standing.Contains((thing.Theme, thing.Key))).Select(thing => thing.ID),
            "this object stands on no map");
    }

    private void LookForCircles()
    {
        // Only a skill that is itself part of the circle is reported. If 1 leads to 2, and 2 and 3
        // lead to each other, no step leads to 1, so 1 isn't reported.
        var leadingBack = SkillTable.Get()!.Rows.Where(skill => SkillUtility.GetChainedSkills(skill.ID).Select(SkillTable.GetTableRow)
            .Any(step => step != null && (step.NextSkillId01 == skill.ID || step.NextSkillId02 == skill.ID)));
        foreach (var skill in leadingBack)
            findings.Add(SkillTable.Get()!, skill, $"{skill.ID}: this skill leads back to itself: {Markup().Replace(SkillUtility.Summarize(skill.ID), "")}");
    }

    private void Report<TTable, TRow>(KeyedTable<TTable, int, TRow> table, IEnumerable<int> used, string message)
        where TTable : KeyedTable<TTable, int, TRow>
        where TRow : class
    {
        // Except keeps the keys that aren't in used, so every id here has a row, and used ids
        // without a row are ignored.
        foreach (var id in table.Keys.Except(used))
            findings.Add(table, table.GetRow(id)!, $"{id}: {message}");
    }

    /// <summary>The rows that columns of other tables refer to.</summary>
    private static IEnumerable<int> FindReferences<TTable>() where TTable : TableDataBase =>
        from table in DataTableLoader.Instance.Tables
        from row in table.AllRows
        from id in FindReferences(row, typeof(TTable).Name)
        select id;

    /// <summary>
    /// Looks for RowOf columns that name this table, and goes down into arrays of objects, whose
    /// own columns can refer to it too.
    /// </summary>
    private static IEnumerable<int> FindReferences(object row, string table)
    {
        foreach (var column in TableJson.GetColumns(row.GetType()).Where(column => column.Get != null))
        {
            var value = column.Get!(row);
            // A column holds either one id or an array of them. Any other value, such as null,
            // gives 0.
            if (column.AttributeProvider!.GetCustomAttributes(typeof(RowOfAttribute), true) is [RowOfAttribute reference] && reference.TableName == table)
                foreach (var id in value as int[] ?? [value as int? ?? 0])
                    yield return id;
            else if (value is Array parts && column.PropertyType.GetElementType() is { IsClass: true } type && type != typeof(string))
                foreach (var id in parts.Cast<object>().SelectMany(part => FindReferences(part, table)))
                    yield return id;
        }
    }

    /// <summary>
    /// The word boundaries leave out digits that touch a letter or an underscore, so 12345 matches
    /// but 12345f and 12_345 don't. Seven digits always fit into an int.
    /// </summary>
    [GeneratedRegex(@"\b\d{4,7}\b")]
    private static partial Regex Id();

    [GeneratedRegex("<[^>]+>")]
    private static partial Regex Markup();
}

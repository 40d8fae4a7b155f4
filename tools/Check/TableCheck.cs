/*
 * Checks the game's tables in two ways: through their loaded rows, for levels and experience, and
 * through their JSON text, which gives the lines for the findings. For the text, Look goes through
 * the parts of a table, LookAtColumns compares a record with the properties of its row type, and
 * LookAtValue applies the rules that attributes on a property ask for. Nested objects lead from
 * LookAtValue back to LookAtColumns, so records of any depth get the same checks. What depends on
 * forged content runs only if findings.IsForged is set.
 */
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using System.Text.RegularExpressions;
using Kiv.Client.Platform;
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Common;
using Kiv.Simulation.World;
using Kiv.Tables;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Match;
using Kiv.Tables.Paths;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;

namespace Kiv.Check;

/// <summary>
/// Checks the tables' texts: they must be readable and not empty, without repeated keys or unknown columns,
/// and all references must lead to existing rows.
/// </summary>
internal sealed partial class TableCheck(Findings findings)
{
    private const int MostValues = 16;

    /// <summary>The enums of the match and the client, which the tables can name only by a text.</summary>
    private static readonly ILookup<string, Type> Enums = new[] { typeof(GameCore).Assembly, typeof(KivUIs).Assembly }
        .SelectMany(assembly => assembly.GetTypes()).Where(type => type.IsEnum)
        .ToLookup(type => type.DeclaringType == null ? type.Name : $"{type.DeclaringType.Name}.{type.Name}");

    [Check("tables")]
    public static void Run(Findings findings)
    {
        var check = new TableCheck(findings);
        foreach (var table in DataTableLoader.Instance.Tables)
        {
            check.Look(table);
            // LookForGaps and LookAtExperience pick out the rows that are IExpLevel, so both find
            // nothing in a table of another kind.
            check.LookForGaps(table, static (IExpLevel row) => row.Level);
            check.LookAtExperience(table);
        }
        foreach (var sprite in AnimatableSpriteTable.Get()!.Rows.Where(static sprite => AnimatableSpriteTable.Get()!.GetTriggers(sprite).Count == 0))
            findings.Add(AnimatableSpriteTable.Get()!, sprite, $"ID {sprite.ID}, StateDatas: there is no table {sprite.StateDatas}, so the monster is never seen");
        // Levels start anew for each skill, so they are grouped by InitialSkillID. Without that,
        // level 3 of one skill would hide a missing level 3 of another.
        check.LookForGaps(SkillLevelTable.Get()!, static (SkillLevelTable.SkillLevelData row) => row.Level, static row => row.InitialSkillID);
        if (!findings.IsForged)
            return;
        check.LookForEmptyTables();
        check.LookAtBuffIcons();
        check.LookAtEmojis();
    }

    /// <param name="owner">What the levels belong to, if the table has the levels of several things.</param>
    private void LookForGaps<TRow>(TableDataBase table, Func<TRow, int> level, Func<TRow, int>? owner = null)
        where TRow : class
    {
        // Without an owner, all rows fall into group 0 and count as one sequence.
        foreach (var rows in table.AllRows.OfType<TRow>().GroupBy(row => owner?.Invoke(row) ?? 0))
        {
            var levels = rows.Select(level).ToHashSet();
            // Levels 1, 2 and 4 give a finding at the row of level 4, because 3 is missing. Levels
            // up to 1 need no row before them, so a table may start at 0 or 1, but one that starts
            // at 5 is reported for lacking 4.
            foreach (var row in rows.Where(row => level(row) > 1 && !levels.Contains(level(row) - 1)))
                findings.Add(table, row, $"Level {level(row)}: there is no row for level {level(row) - 1}");
        }
    }

    private void LookAtExperience(TableDataBase table)
    {
        // The sum grows inside the condition below, so the rows must come in the order of their
        // levels and be looked at once each. NeedExp 0, 100, 150 demands AccrueExp 0, 100, 250.
        // The search stops at the first wrong row, which leaves in sum the very total that the
        // message needs.
        var sum = 0;
        if (table.AllRows.OfType<IExpLevel>().FirstOrDefault(row => row.AccrueExp != (sum += row.NeedExp)) is { } wrong)
            findings.Add(table, wrong, $"Level {wrong.Level}: the whole experience is {wrong.AccrueExp}, but the levels up to here need {sum}");
    }

    private void LookAtBuffIcons()
    {
        foreach (var buff in SkillBuffTable.Get()!.Rows)
        {
            // OfType drops nulls, so a buff without an icon for a theme passes. A buff gets one
            // finding at most, for the first icon that is missing.
            var icons = MapThemesTable.Get()!.Rows.Select(theme => buff.GetIconSprite(theme.Symbol)).OfType<string>();
            if (icons.FirstOrDefault(icon => !findings.Resources.Exists(icon)) is { } missing)
                findings.Add(SkillBuffTable.Get()!, buff, $"ID {buff.ID}, IconSpriteName: there is no resource {missing}");
        }
    }

    private void LookAtEmojis()
    {
        // The "is var" part matches whatever the path is and only gives it a name for the message.
        // Of an emoji's folder, just the picture named 1 is looked up.
        foreach (var emoji in ChatBubbleEmojisTable.Get()!.Rows)
            if (Emoji.Of(emoji).Folder + "/1" is var picture && !findings.Resources.Exists(picture))
                findings.Add(ChatBubbleEmojisTable.Get()!, emoji, $"ID {emoji.ID}, EmojiPath: there is no resource {picture}");
    }

    private void LookForEmptyTables()
    {
        // CreateInstance below needs a public constructor without parameters, so classes that lack
        // one are passed over.
        var classes = ReflectionHelper.GetSubclassTypeList<TableDataBase>().Where(type => type.GetConstructor([]) != null);
        foreach (var type in classes)
        {
            var table = DataTableLoader.Instance.Tables.FirstOrDefault(type.IsInstanceOfType);
            // A class without a loaded table gives null here, which also differs from true, so it
            // counts as empty. [MayBeEmpty] must stand on the class itself, since inherited
            // attributes are not searched.
            var (isEmpty, isExcused) = (table?.AllRows.Any() != true, type.IsDefined(typeof(MayBeEmptyAttribute), false));
            // A table with faults has been reported by Look already. If no table was loaded, an
            // instance is created just to ask it for its path.
            if (isEmpty && !isExcused && table is not { Faults.Count: > 0 })
                findings.Add((table ?? (TableDataBase)Activator.CreateInstance(type)!).GetLocalDataPath(), 1,
                    $"{type.Name} has no rows; write some, or say why not with [MayBeEmpty]");
        }
    }

    private void Look(TableDataBase table)
    {
        foreach (var fault in table.Faults)
            findings.Add(fault.Path, fault.Line, fault.Message);
        // Only the text of a whole table is parsed again below; for others, the faults are all
        // that is reported.
        if (!table.IsWhole)
            return;

        // RepeatedRows numbers the rows through all parts of a table, but the index in LookAtRows
        // starts at 0 in each part. If the first part has 40 rows, index 3 of the second is looked
        // up as 43.
        var firstRow = 0;
        foreach (var part in findings.PathsOf(table))
        {
            var text = LocatedJson.Parse(findings.Texts.Read(part));
            if (text.Type == JsonTokenType.StartArray)
                LookAtRows(table, part, text.Items, firstRow);
            else
                LookAtRecord(table, part, text);
            firstRow += text.Items.Count;
        }
    }

    private void LookAtRows(TableDataBase table, string path, List<LocatedJson> rows, int firstRow)
    {
        foreach (var (index, row) in rows.Index())
        {
            if (table.RepeatedRows.Contains(firstRow + index))
                findings.Add(path, row.Line, "an earlier row has the same key, so this one is never read; give it a key of its own");
            LookAtColumns(path, row, table.RowType);
        }
    }

    private void LookAtRecord(TableDataBase table, string path, LocatedJson text)
    {
        // The record is either the whole text, or the only member of it.
        var record = text.Members is [(_, { Type: JsonTokenType.StartObject } only)] ? only : text;
        LookAtColumns(path, record, table.RowType);
    }

    /// <summary>
    /// Looks at each member by itself, then at pairs that form a range, then at lists. The last
    /// pass goes over the columns instead of the members, so a list that must not be empty is also
    /// reported if the row leaves it out.
    /// </summary>
    private void LookAtColumns(string path, LocatedJson row, Type rowType)
    {
        var columns = TableJson.GetColumns(rowType).ToList();
        foreach (var (name, value) in row.Members)
        {
            if (columns.Find(column => column.Name.Equals(name, StringComparison.OrdinalIgnoreCase)) is { } column)
                LookAtValue(path, value, column, PlaceOf(name));
            else
                findings.Add(path, value.Line, $"{rowType.Name} has no column \"{name}\"; nearest is \"{FindNearest(name, columns)}\"");
        }
        // Pairs From with To, and a name containing Min with the same name containing Max:
        // MinLevel 10 with MaxLevel 5 is reported. A pair is skipped if its other end is missing
        // or one of the two is not a whole number.
        foreach (var (name, least) in row.Members.Where(static member => member.Name == "From" || member.Name.Contains("Min", StringComparison.Ordinal)))
            // A range without an end has 0 or -1 there.
            if (row.Members.FirstOrDefault(member => member.Name == (name == "From" ? "To" : name.Replace("Min", "Max"))) is (var other, { } most)
                && int.TryParse(least.Text, out var from) && int.TryParse(most.Text, out var to) && to > 0 && from > to)
                findings.Add(path, most.Line, $"{PlaceOf(other)}: {to} is below {name} {from}");

        foreach (var list in columns)
        {
            var length = LengthOf(list.Name);
            if (Find<NotEmptyAttribute>(list) != null && length == 0)
                findings.Add(path, row.Line, $"{PlaceOf(list.Name)}: the list is empty; it needs at least one entry");
            if (Find<AsLongAsAttribute>(list) is { Column: var other } && length != LengthOf(other))
                findings.Add(path, row.Line, $"{PlaceOf(list.Name)}: it has {length} entries, but {other} has {LengthOf(other)}");
        }

        // For a column that the row lacks, Find returns a pair with a null Value, which makes the
        // length 0. Two lists that must be equally long may therefore both be left out.
        int LengthOf(string column) => row.Members.Find(member => member.Name.Equals(column, StringComparison.OrdinalIgnoreCase)).Value?.Items.Count ?? 0;

        // Labels a finding with the first member of the row, whatever its name: a row that starts
        // with ID 12 gives "ID 12, Price". If that member has no text, the column stands alone.
        string PlaceOf(string column) => row.Members is [(var key, { Text: not "" } id), ..] ? $"{key} {id.Text}, {column}" : column;
    }

    private void LookAtValue(string path, LocatedJson value, JsonPropertyInfo column, string place)
    {
        // A single value is treated as a list of one, so the rules below need no second form for
        // lists. GetElementType is null for a column that is not an array, and then the column's
        // own type describes the nested object.
        var values = value.Type == JsonTokenType.StartArray ? value.Items : [value];
        foreach (var row in values.Where(row => row.Type == JsonTokenType.StartObject))
            LookAtColumns(path, row, column.PropertyType.GetElementType() ?? column.PropertyType);

        if (Find<TextKeyAttribute>(column) != null)
            foreach (var key in values)
                if (key.Text != "" && !I18N.Contains(key.Text))
                    findings.Add(path, key.Line, $"{place}: no text has the key {key.Text}");

        if (FindAll<ResourcePathAttribute>(column).Select(resource => resource.Pattern).ToList() is [_, ..] patterns)
            foreach (var part in values)
                LookAtResource(path, part, place, patterns);

        // With several ValueOf attributes, a value passes if one of them accepts it, but the
        // message lists only the values of the first.
        if (FindAll<ValueOfAttribute>(column).ToList() is [var choice, ..] choices)
            foreach (var part in values.Where(part => part.Text is not ("" or "null") && !choices.Exists(choice => IsValueOf(choice, part.Text))))
                findings.Add(path, part.Line, $"{place}: {choice.Name} has no value {part.Text}; it has {ListValues(choice, part.Text)}");

        // Text that is not a whole number passes this rule and the two below.
        if (Find<OneOfAttribute>(column) is { Numbers: var numbers })
            foreach (var part in values.Where(part => int.TryParse(part.Text, out var number) && !numbers.Contains(number)))
                findings.Add(path, part.Line, $"{place}: {part.Text} means nothing here; the column can have {string.Join(", ", numbers)}");

        // A stated range replaces the rule that goes by the column's name, so a Cost may be
        // negative if its range allows that.
        if (Find<BetweenAttribute>(column) is { } range)
            foreach (var part in values.Where(part => int.TryParse(part.Text, out var number) && (number < range.Least || number > range.Most)))
                findings.Add(path, part.Line, $"{place}: {part.Text} makes no sense here; the column can have {range.Least} to {range.Most}");
        // -1 stands for an option that the shop doesn't have, and for purchases without a limit.
        else if (AmountColumn().Match(column.Name) is { Success: true } amount)
            foreach (var part in values.Where(part => int.TryParse(part.Text, out var number) && number < (amount.Groups["open"].Success ? -1 : 0)))
                findings.Add(path, part.Line, $"{place}: {part.Text} makes no sense here; it can't be negative");

        var reference = Find<RowOfAttribute>(column);
        // Skips references to tables that were only partly read or that the forge hasn't made yet.
        if (reference?.Table is not { IsWhole: true } table)
            return;
        // A text key must have a row unless it is empty. A number must have one only if it is
        // above 0, so 0 and -1 can stand for no row.
        foreach (var key in values)
            if (key.Type == JsonTokenType.String ? key.Text != "" && !table.HasKey(key.Text) : int.TryParse(key.Text, out var id) && id > 0
                && !table.HasKey(id))
                findings.Add(path, key.Line, $"{place}: {reference.TableName} has no row {key.Text}");
    }

    private void LookAtResource(string file, LocatedJson part, string place, List<string> patterns)
    {
        if (part.Text is "" or "NONE" || !findings.IsForged || Web.ParseAddress(part.Text) != null)
            return;
        // Filling in {0} first matters, since the value itself may contain {MAP_THEME}, which the
        // second step then turns into {theme} too. With the patterns ui/{0} and fx/{0}, the value
        // star passes if either ui/star or fx/star exists; the finding names only the first.
        var paths = patterns.ConvertAll(pattern => pattern.Replace("{0}", part.Text).Replace("{MAP_THEME}", "{theme}"));
        // A path with a theme must exist for each theme in the table. Other paths get one empty
        // theme, so that the loop below runs once.
        var themes = paths[0].Contains("{theme}") ? MapThemesTable.Get()?.Rows.Select(theme => theme.Symbol) ?? [] : [""];
        foreach (var theme in themes)
            if (!paths.Exists(path => findings.Resources.Exists(path.Replace("{theme}", theme))))
                findings.Add(file, part.Line, $"{place}: there is no resource {paths[0].Replace("{theme}", theme)}");
    }

    /// <summary>
    /// Goes by the end of a column's name: ItemCount2 and PriceValue match, CostType does not. The
    /// group "open" is set only for SaleCount and PurchaseCount, where LookAtValue lets -1 pass.
    /// </summary>
    [GeneratedRegex(@"((?<open>(Sale|Purchase)Count)|Counts?|Amounts?|Price|Cost|Weight)(Value)?\d?$")]
    private static partial Regex AmountColumn();

    private static bool IsValueOf(ValueOfAttribute choice, string text)
    {
        var values = ValuesOf(choice);
        // A text that is no number must equal a name as ValuesOf gives it, without the prefix and
        // in the same case.
        if (!long.TryParse(text, out var number))
            return values.Exists(value => value.Name == text);
        // Flags may be combined, so a number passes if it has no bit outside the known ones. With
        // the values 1, 2 and 4 the mask is 7: 5 passes, but 9 fails because of its bit 8.
        return EnumOf(choice).IsDefined(typeof(FlagsAttribute), false)
            ? (number & ~values.Aggregate(0L, (all, value) => all | value.Number)) == 0
            : values.Exists(value => value.Number == number);
    }

    /// <summary>Lists the values of an enum, or the nearest ones if there are many.</summary>
    private static string ListValues(ValueOfAttribute choice, string text)
    {
        var values = ValuesOf(choice);
        var isNumber = long.TryParse(text, out var number);
        // Sorts twice: by nearness, to choose which values stay, then by number, so that the
        // message lists them in a steady order. Nearness is the difference for a number and the
        // edit distance for a name.
        var nearest = values.OrderBy(value => isNumber ? Math.Abs(value.Number - number) : Distance(value.Name, text)).Take(MostValues)
            .OrderBy(value => value.Number).Select(value => isNumber ? $"{value.Number} {value.Name}" : value.Name);
        return string.Join(", ", nearest) + (values.Count > MostValues ? " and others" : "");
    }

    /// <summary>The values of an enum, without the one that only marks its end.</summary>
    private static List<(long Number, string Name)> ValuesOf(ValueOfAttribute choice) =>
        [.. from name in Enum.GetNames(EnumOf(choice))
            where name != "kMax"
            select (Convert.ToInt64(Enum.Parse(EnumOf(choice), name)), name[(name.StartsWith(choice.Prefix) ? choice.Prefix.Length : 0)..])];

    /// <summary>
    /// The attribute gives either the enum or its name, where a nested enum goes by Outer.Inner.
    /// Single throws if no enum or more than one has that name, rather than picking one.
    /// </summary>
    private static Type EnumOf(ValueOfAttribute choice) => choice.Enum ?? Enums[choice.Name].Single();

    private static TAttribute? Find<TAttribute>(JsonPropertyInfo column) where TAttribute : Attribute => FindAll<TAttribute>(column).FirstOrDefault();

    /// <summary>
    /// A property without an AttributeProvider counts as having no attributes, so no rule applies
    /// to it.
    /// </summary>
    private static IEnumerable<TAttribute> FindAll<TAttribute>(JsonPropertyInfo column) where TAttribute : Attribute =>
        column.AttributeProvider?.GetCustomAttributes(typeof(TAttribute), true).OfType<TAttribute>() ?? [];

    /// <summary>
    /// Lower case on both sides keeps a different case from counting as a distance. The result is
    /// null only if the type has no columns.
    /// </summary>
    private static string? FindNearest(string name, List<JsonPropertyInfo> columns) =>
        columns.MinBy(column => Distance(name.ToLowerInvariant(), column.Name.ToLowerInvariant()))?.Name;

    /// <summary>The edit distance between two words.</summary>
    private static int Distance(string from, string to)
    {
        // After round i, row[j] is the distance from the first i letters of one word to the first
        // j of the other. It starts as 0, 1, 2 and so on, because making j letters out of none
        // takes j insertions. Cost to Count gives 2: one letter replaced and one added.
        var row = Enumerable.Range(0, to.Length + 1).ToArray();
        for (var i = 1; i <= from.Length; i++)
        {
            var diagonal = row[0];
            row[0] = i;
            for (var j = 1; j <= to.Length; j++)
            {
                // The diagonal is the value for both words without their last letter. It comes
                // from the round before and would be lost once row[j] is overwritten, so it is
                // carried along separately.
                var changed = diagonal + (from[i - 1] == to[j - 1] ? 0 : 1);
                diagonal = row[j];
                // At this point row[j] is still from the round before, which means dropping a
                // letter, and row[j - 1] is already from this round, which means adding one.
                row[j] = Math.Min(changed, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}

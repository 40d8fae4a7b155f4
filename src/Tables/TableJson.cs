using System.Reflection;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Kiv.Tables;

/// <summary>Converts JSON to the rows of tables. Upper and lower case don't matter in names, and numbers can be in quotes.</summary>
public static class TableJson
{
    private static readonly JsonSerializerOptions Options = new()
    {
        PropertyNameCaseInsensitive = true,
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { ApplySnakeCase, KeepDefaultForNull } },
    };

    /// <summary>Returns the columns of a row, with their names in the JSON.</summary>
    public static IEnumerable<JsonPropertyInfo> GetColumns(Type rowType) => Options.GetTypeInfo(rowType).Properties;

    /// <summary>
    /// Reads an array and passes its rows on. If there is a fault, passes on the rows before it, unless only a complete text is allowed.
    /// </summary>
    internal static void ReadRows<TRow>(ReadOnlySpan<byte> utf8, bool onlyWhole, Action<IReadOnlyList<TRow>> take)
    {
        var rows = new List<TRow>();
        try
        {
            var reader = new Utf8JsonReader(utf8);
            Expect(reader.Read() && reader.TokenType == JsonTokenType.StartArray, "the text must be an array of rows");
            while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                rows.Add(ReadValue<TRow>(ref reader, utf8));
            Expect(!reader.Read(), "nothing may follow the array");
        }
        catch (JsonException error)
        {
            if (!onlyWhole)
                take(rows);
            throw Located(error, utf8, valueStart: 0);
        }
        catch (TableException) when (!onlyWhole)
        {
            take(rows);
            throw;
        }
        take(rows);
    }

    /// <summary>Reads the record in a member of the main object. If no member is named, reads the whole object.</summary>
    internal static TRow ReadRecord<TRow>(ReadOnlySpan<byte> utf8, string? member)
    {
        try
        {
            var reader = new Utf8JsonReader(utf8);
            Expect(reader.Read() && reader.TokenType == JsonTokenType.StartObject, "the text must be an object");
            if (member == null)
                return ReadValue<TRow>(ref reader, utf8);
            while (reader.Read() && reader.TokenType == JsonTokenType.PropertyName)
            {
                var isWanted = reader.ValueTextEquals(member);
                reader.Read();
                if (isWanted)
                    return ReadValue<TRow>(ref reader, utf8);
                reader.Skip();
            }
            throw new JsonException($"the object has no member \"{member}\" with the record");
        }
        catch (JsonException error)
        {
            throw Located(error, utf8, valueStart: 0);
        }
        catch (InvalidOperationException error)
        {
            // The reader throws this exception if a name isn't valid text.
            throw new TableException(1, error.Message);
        }
    }

    /// <summary>
    /// Returns a copy of the row. Members of <paramref name="changes"/> replace the values of columns with exactly the same name.
    /// </summary>
    internal static TRow CopyWith<TRow>(TRow source, JsonElement changes) where TRow : class, new()
    {
        var copy = new TRow();
        foreach (var column in Options.GetTypeInfo(typeof(TRow)).Properties)
            column.Set!(copy, changes.ValueKind == JsonValueKind.Object && changes.TryGetProperty(column.Name, out var change)
                ? change.Deserialize(column.PropertyType, Options)
                : column.Get!(source));
        return copy;
    }

    private static TRow ReadValue<TRow>(ref Utf8JsonReader reader, ReadOnlySpan<byte> utf8)
    {
        var start = (int)reader.TokenStartIndex;
        reader.Skip();
        try
        {
            return JsonSerializer.Deserialize<TRow>(utf8[start..(int)reader.BytesConsumed], Options) ?? throw new JsonException("null is no row");
        }
        catch (JsonException error)
        {
            throw Located(error, utf8, start);
        }
    }

    private static void Expect(bool condition, string rule)
    {
        if (!condition)
            throw new JsonException(rule);
    }

    private static TableException Located(JsonException error, ReadOnlySpan<byte> utf8, int valueStart)
    {
        var line = utf8[..valueStart].Count((byte)'\n') + (int)(error.LineNumber ?? 0) + 1;
        // The message ends with a position in the row, which would only confuse the reader. So this part is cut off.
        var message = error.Message.Split([" Path: ", " LineNumber: ", " Change the reader options"], StringSplitOptions.None)[0];
        return new TableException(line, error.Path is { Length: > 2 } path ? $"{path[2..]}: {message}" : message);
    }

    private static void ApplySnakeCase(JsonTypeInfo type)
    {
        if (!type.Type.IsDefined(typeof(SnakeCaseAttribute)))
            return;
        foreach (var property in type.Properties)
            if (property.AttributeProvider?.IsDefined(typeof(JsonPropertyNameAttribute), false) != true)
                property.Name = JsonNamingPolicy.SnakeCaseLower.ConvertName(property.Name);
    }

    // If the text has null for a column that can't be null, the column keeps its default value.
    private static void KeepDefaultForNull(JsonTypeInfo type)
    {
        foreach (var property in type.Properties)
            if (!property.IsSetNullable && !property.PropertyType.IsValueType && property.Set is { } set)
                property.Set = (row, value) =>
                {
                    if (value != null)
                        set(row, value);
                };
    }
}

internal sealed class TableException(int line, string message) : Exception(message)
{
    public int Line { get; } = line;
}

/// <summary>The columns of this row have names such as "max_count" in the JSON.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class SnakeCaseAttribute : Attribute;

/*
 * Parses JSON into a tree whose nodes remember the line on which they start. Parse moves a
 * Utf8JsonReader to the first token, and ReadValue then calls itself for each array item and
 * member value. The reader and the line counter are structs, so both are passed by reference: a
 * copy would lose the progress made in nested values. Faulty JSON leaves as the reader's
 * JsonException.
 */
using System.Text.Json;

namespace Kiv.Check;

/// <summary>A JSON value and the line on which it stands.</summary>
public sealed class LocatedJson
{
    private LocatedJson(int line, JsonTokenType type)
    {
        Line = line;
        Type = type;
    }

    public int Line { get; }
    public JsonTokenType Type { get; }

    /// <summary>A text or number, as it is written in the file.</summary>
    public string Text { get; private set; } = "";

    public List<LocatedJson> Items { get; } = [];
    /// <summary>
    /// A list keeps the order of the members and also repeated names; a search with Find gives the
    /// first.
    /// </summary>
    public List<(string Name, LocatedJson Value)> Members { get; } = [];

    public static LocatedJson Parse(ReadOnlySpan<byte> utf8)
    {
        var reader = new Utf8JsonReader(utf8);
        var lines = new LineCounter(utf8);
        reader.Read();
        return ReadValue(ref reader, ref lines);
    }

    /// <summary>
    /// On entry the reader stands on the first token of the value, on return on its last. The
    /// caller's next Read therefore reaches the next item, the next name or the closing bracket.
    /// </summary>
    private static LocatedJson ReadValue(ref Utf8JsonReader reader, ref LineCounter lines)
    {
        var value = new LocatedJson(lines.At(reader.TokenStartIndex), reader.TokenType);
        switch (reader.TokenType)
        {
            case JsonTokenType.StartArray:
                while (reader.Read() && reader.TokenType != JsonTokenType.EndArray)
                    value.Items.Add(ReadValue(ref reader, ref lines));
                break;
            case JsonTokenType.StartObject:
                while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
                {
                    var name = reader.GetString()!;
                    reader.Read();
                    value.Members.Add((name, ReadValue(ref reader, ref lines)));
                }
                break;
            case JsonTokenType.String:
                value.Text = reader.GetString()!;
                break;
            default:
                // Numbers, true, false and null keep their spelling: 1.50 stays "1.50".
                value.Text = System.Text.Encoding.UTF8.GetString(reader.ValueSpan);
                break;
        }
        return value;
    }

    /// <summary>Counts the lines up to a value. Values are read in order, so the count continues from the previous one.</summary>
    private ref struct LineCounter(ReadOnlySpan<byte> utf8)
    {
        private readonly ReadOnlySpan<byte> _utf8 = utf8;
        private int _position;
        private int _line = 1;

        public int At(long position)
        {
            _line += _utf8[_position..(int)position].Count((byte)'\n');
            _position = (int)position;
            return _line;
        }
    }
}

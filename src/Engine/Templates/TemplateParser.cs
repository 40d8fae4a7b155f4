using System.Text;

namespace Kiv.Engine.Templates;

/// <summary>One line of a template with what is indented below it.</summary>
public sealed record TemplateElement(string Kind, IReadOnlyList<TemplateToken> Tokens, int Line)
{
    public List<TemplateElement> Children { get; } = [];

    /// <summary>The value behind <c>name=</c>, or null.</summary>
    public string? Attribute(string name)
    {
        foreach (var token in Tokens)
            if (token.Type == TokenType.Attribute && token.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
                return token.Value;
        return null;
    }

    public TemplateToken? First(TokenType type)
    {
        foreach (var token in Tokens)
            if (token.Type == type)
                return token;
        return null;
    }
}

/// <param name="Name">What the token says without its sign; the name of an attribute.</param>
/// <param name="Value">The value of an attribute; the arguments behind a localised text.</param>
public readonly record struct TemplateToken(TokenType Type, string Name, string Value = "");

public enum TokenType
{
    /// <summary>A bare word: a switch of the element or a style.</summary>
    Word,

    /// <summary><c>name=value</c></summary>
    Attribute,

    /// <summary><c>80x40</c></summary>
    Size,

    /// <summary><c>#Name</c> of the object.</summary>
    Name,

    /// <summary><c>=Path</c>: the field the element follows.</summary>
    Binding,

    /// <summary><c>?Path</c>: shown while the field says so, hidden at first.</summary>
    ShownBy,

    /// <summary><c>!Path</c>: the same, shown at first.</summary>
    HiddenBy,

    /// <summary><c>.Member</c> of the nearest component above that receives this element.</summary>
    Member,

    /// <summary><c>"CAT:KEY"(A,B)</c>: localised text with the fields it is formatted with.</summary>
    Key,

    /// <summary><c>'text'</c> as it stands.</summary>
    Literal,
}

/// <summary>
/// Reads templates: one element a line, its kind first, then tokens in any order; what belongs to an element is
/// indented below it. <c>//</c> starts a comment.
/// </summary>
public static class TemplateParser
{
    /// <param name="file">Named in errors.</param>
    /// <returns>The top elements, in a root without kind.</returns>
    public static TemplateElement Parse(string text, string file)
    {
        var root = new TemplateElement("", [], 0);
        var open = new Stack<(int Indent, TemplateElement Element)>();
        open.Push((-1, root));
        var lineNumber = 0;
        foreach (var line in text.Split('\n'))
        {
            lineNumber++;
            var content = line.TrimStart(' ');
            var indent = line.Length - content.Length;
            content = content.TrimEnd();
            if (content.Length == 0 || content.StartsWith("//", StringComparison.Ordinal))
                continue;
            if (content[0] == '\t')
                throw new TemplateException(file, lineNumber, "indent with blanks, not with tabs");
            while (open.Peek().Indent >= indent)
                open.Pop();
            var element = ParseLine(content, file, lineNumber);
            open.Peek().Element.Children.Add(element);
            open.Push((indent, element));
        }
        return root;
    }

    private static TemplateElement ParseLine(string line, string file, int lineNumber)
    {
        var words = SplitWords(line, file, lineNumber);
        return new TemplateElement(words[0], [.. words.Skip(1).Select(word => ParseToken(word, file, lineNumber))], lineNumber);
    }

    private static TemplateToken ParseToken(string word, string file, int line)
    {
        var rest = word[1..];
        switch (word[0])
        {
            case '=': return new TemplateToken(TokenType.Binding, rest);
            case '?': return new TemplateToken(TokenType.ShownBy, rest);
            case '!': return new TemplateToken(TokenType.HiddenBy, rest);
            case '#': return new TemplateToken(TokenType.Name, rest);
            case '.': return new TemplateToken(TokenType.Member, rest);
            case '\'': return new TemplateToken(TokenType.Literal, Unquote(word));
            case '"':
                var end = word.LastIndexOf('"');
                var arguments = word[(end + 1)..];
                if (arguments.Length > 0 && (arguments[0] != '(' || arguments[^1] != ')'))
                    throw new TemplateException(file, line, $"after {word[..(end + 1)]} only (Field,Field) may follow, without a blank");
                return new TemplateToken(TokenType.Key, word[1..end], arguments.Trim('(', ')'));
        }
        var equals = word.IndexOf('=');
        if (equals > 0)
            return new TemplateToken(TokenType.Attribute, word[..equals], Unquote(word[(equals + 1)..]));
        return IsSize(word) ? new TemplateToken(TokenType.Size, word) : new TemplateToken(TokenType.Word, word);
    }

    private static bool IsSize(string word)
    {
        var x = word.IndexOf('x');
        return x > 0 && x < word.Length - 1 && word.All(character => char.IsAsciiDigit(character) || character is 'x' or '.');
    }

    private static string Unquote(string word)
    {
        if (word.Length < 2 || word[0] is not ('\'' or '"') || word[^1] != word[0])
            return word;
        var text = new StringBuilder();
        for (var i = 1; i < word.Length - 1; i++)
        {
            if (word[i] == '\\' && i + 1 < word.Length - 1)
                text.Append(word[++i] == 'n' ? '\n' : word[i]);
            else
                text.Append(word[i]);
        }
        return text.ToString();
    }

    /// <summary>Blanks part words, except inside quotes.</summary>
    private static List<string> SplitWords(string line, string file, int lineNumber)
    {
        var words = new List<string>();
        var start = -1;
        var quote = '\0';
        for (var i = 0; i <= line.Length; i++)
        {
            var character = i < line.Length ? line[i] : ' ';
            if (quote != '\0' && i < line.Length)
            {
                if (character == '\\')
                    i++;
                else if (character == quote)
                    quote = '\0';
            }
            else if (character == ' ')
            {
                if (quote != '\0')
                    throw new TemplateException(file, lineNumber, $"a text that starts with {quote} must end with it");
                if (start >= 0)
                    words.Add(line[start..i]);
                start = -1;
            }
            else
            {
                if (start < 0)
                {
                    if (character == '/' && line.AsSpan(i).StartsWith("// "))
                        break;
                    start = i;
                }
                if (character is '\'' or '"')
                    quote = character;
            }
        }
        return words;
    }
}

public sealed class TemplateException(string file, int line, string message) : Exception($"{file}:{line}: {message}")
{
    public string File { get; } = file;
    public int Line { get; } = line;

    /// <summary>What is wrong, without the place.</summary>
    public string Problem { get; } = message;
}

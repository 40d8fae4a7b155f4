using System.Text;

namespace Kiv.Engine.Templates;

/// <summary>One line of a template, together with the indented lines below it.</summary>
public sealed record TemplateElement(string Kind, IReadOnlyList<TemplateToken> Tokens, int Line)
{
    public List<TemplateElement> Children { get; } = [];

    /// <summary>Returns the value after <c>name=</c>, or null.</summary>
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

/// <param name="Name">The text of the token without its sign, or the name of an attribute.</param>
/// <param name="Value">The value of an attribute, or the arguments of a localised text.</param>
public readonly record struct TemplateToken(TokenType Type, string Name, string Value = "");

public enum TokenType
{
    /// <summary>A single word. It switches something on, or names a style.</summary>
    Word,

    /// <summary><c>name=value</c></summary>
    Attribute,

    /// <summary><c>80x40</c></summary>
    Size,

    /// <summary><c>#Name</c>: the name of the object.</summary>
    Name,

    /// <summary><c>=Path</c>: the field to which the element is bound.</summary>
    Binding,

    /// <summary><c>?Path</c>: the field that shows the element. The element is hidden at first.</summary>
    ShownBy,

    /// <summary><c>!Path</c>: the field that shows and hides the element. The element is visible at first.</summary>
    HiddenBy,

    /// <summary><c>.Member</c>: the member of the nearest component above to which the element is assigned.</summary>
    Member,

    /// <summary><c>"CAT:KEY"(A,B)</c>: a localised text, and the fields whose values it contains.</summary>
    Key,

    /// <summary><c>'text'</c>: a text that is shown unchanged.</summary>
    Literal,
}

/// <summary>
/// Reads templates. Each line is an element and begins with its kind, followed by tokens in any order. Indented lines belong to the element
/// above them. <c>//</c> starts a comment.
/// </summary>
public static class TemplateParser
{
    /// <param name="file">The name of the file, for error messages.</param>
    /// <returns>An element without a kind, which contains the top elements.</returns>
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

    /// <summary>Splits a line at its spaces, except for those inside quotes.</summary>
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

    /// <summary>The description of the error, without its place.</summary>
    public string Problem { get; } = message;
}

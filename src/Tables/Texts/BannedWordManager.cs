using Kiv.Common;

namespace Kiv.Tables.Texts;

/// <summary>Finds banned and reserved words in the texts that players type, also inside longer words.</summary>
public sealed class BannedWordManager : DisposableSingleton<BannedWordManager>
{
    private readonly Dictionary<int, string> _masks = [];
    private AhoCorasickTrie? _bannedWords;
    private AhoCorasickTrie? _reservedWords;

    public bool IsInitiailzed => _reservedWords != null;

    /// <summary>Reads the words from the loaded tables. This happens only once.</summary>
    public void Initialize()
    {
        if (IsInitiailzed)
            return;
        if (KivmbannedWordsClientTable.Get() is not { } banned || KivmreservedWordsClientTable.Get() is not { } reserved)
        {
            Debug.LogError("The word filter has no word lists, so chats stay closed.");
            return;
        }
        _bannedWords = Build(banned.Rows.Select(row => row.BannedWords));
        _reservedWords = Build(reserved.Rows.Select(row => row.ReservedWords));
    }

    /// <summary>Returns the banned words in a text, in small letters. A word is listed as often as it occurs.</summary>
    public IEnumerable<string> FindBannedWordIncluded(string? text) => Find(_bannedWords, text);

    /// <summary>Returns the words in a text that can't be in a nickname.</summary>
    public IEnumerable<string> FindReservedWordIncluded(string? text) => Find(_reservedWords, text);

    /// <summary>Replaces each letter of a banned word with an asterisk. Longer words come first.</summary>
    public string ReplaceBannedWordToAsterisk(string text)
    {
        foreach (var word in FindBannedWordIncluded(text).Distinct().OrderByDescending(word => word.Length).ToList())
            text = text.Replace(word, _masks.GetOrAddString(word.Length, () => new string('*', word.Length)), StringComparison.OrdinalIgnoreCase);
        return text;
    }

    private static AhoCorasickTrie Build(IEnumerable<string> words) =>
        new AhoCorasickTrie().AddRange(words.Select(word => word.ToLowerInvariant()).Distinct()).Build();

    private static IEnumerable<string> Find(AhoCorasickTrie? words, string? text) =>
        (words ?? throw new ObjectNotInitializedException(nameof(BannedWordManager))).Find((text ?? "").ToLowerInvariant());
}

using Kiv.Common;

namespace Kiv.Tables.Texts;

/// <summary>Finds banned and reserved words in what players type. Words inside longer words count.</summary>
public sealed class BannedWordManager : Singleton<BannedWordManager>
{
    private AhoCorasickTrie? _bannedWords;
    private AhoCorasickTrie? _reservedWords;

    public bool IsInitiailzed => _reservedWords != null;

    /// <summary>Takes the words from the loaded tables, once.</summary>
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

    /// <summary>The banned words in a text, in lower case, one for each occurrence.</summary>
    public IEnumerable<string> FindBannedWordIncluded(string? text) => Find(_bannedWords, text);

    /// <summary>The words in a text that no nickname may contain.</summary>
    public IEnumerable<string> FindReservedWordIncluded(string? text) => Find(_reservedWords, text);

    /// <summary>The text with an asterisk for each character of a banned word, the longest words first.</summary>
    public string ReplaceBannedWordToAsterisk(string text)
    {
        foreach (var word in FindBannedWordIncluded(text).Distinct().OrderByDescending(word => word.Length).ToList())
            text = text.Replace(word, new string('*', word.Length), StringComparison.OrdinalIgnoreCase);
        return text;
    }

    private static AhoCorasickTrie Build(IEnumerable<string> words) =>
        new AhoCorasickTrie().AddRange(words.Select(word => word.ToLowerInvariant()).Distinct()).Build();

    private static IEnumerable<string> Find(AhoCorasickTrie? words, string? text) =>
        (words ?? throw new ObjectNotInitializedException(nameof(BannedWordManager))).Find((text ?? "").ToLowerInvariant());
}

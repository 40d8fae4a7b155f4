namespace Kiv.Client.Ui;

/// <summary>
/// A list of Chinese words and their spelling in Latin letters. Each line holds one word, and the most frequent words come first.
/// </summary>
internal sealed class Pinyin(string lines)
{
    /// <summary>The largest number of suggested words that begin with the letters but are longer.</summary>
    private const int MostBegun = 20;

    private readonly Entry[] _entries = [.. lines.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(Entry.Parse)];

    /// <summary>
    /// Returns the words that the letters can stand for, in three groups: words with exactly this spelling, longer words that begin like
    /// this, and words that only the first letters spell. If there are none, returns the letters themselves.
    /// </summary>
    public List<Entry> Find(string letters)
    {
        var begun = _entries.Where(entry => entry.Spelling.Length > letters.Length && entry.Spelling.StartsWith(letters, StringComparison.Ordinal));
        var parts = Enumerable.Range(1, Math.Max(0, letters.Length - 1)).Reverse().SelectMany(length => Spelled(letters[..length]));
        return [.. Spelled(letters).Concat(begun.Take(MostBegun)).Concat(parts).DistinctBy(static entry => entry.Word).DefaultIfEmpty(new(letters, letters))];
    }

    private IEnumerable<Entry> Spelled(string letters) => _entries.Where(entry => entry.Spelling == letters);

    public readonly record struct Entry(string Word, string Spelling)
    {
        public static Entry Parse(string line)
        {
            var parts = line.Split(' ');
            return new(parts[0], parts[1]);
        }
    }
}

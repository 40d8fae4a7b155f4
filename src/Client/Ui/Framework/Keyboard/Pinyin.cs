namespace Kiv.Client.Ui;

/// <summary>Chinese words with their spelling in Latin letters, one a line, the most frequent first.</summary>
internal sealed class Pinyin(string lines)
{
    /// <summary>How many words are offered that the letters only begin.</summary>
    private const int MostBegun = 20;

    private readonly Entry[] _entries = [.. lines.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(Entry.Parse)];

    /// <summary>
    /// What the letters may mean: first what they spell, then what they begin, then what only their beginning spells. Letters that spell nothing
    /// stand for themselves.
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

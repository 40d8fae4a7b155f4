namespace Kiv.Common;

/// <summary>
/// Finds many words in a text in one pass, and returns the values that were added with them. Words and texts can consist of any symbols.
/// Add the words, call <see cref="Build"/>, and then search.
/// </summary>
public class AhoCorasickTrie<T, TValue> where T : notnull
{
    private readonly Node _root = new();

    public void Add(IEnumerable<T> word, TValue value)
    {
        var node = _root;
        foreach (var symbol in word)
        {
            node.Children ??= [];
            node = node.Children.GetOrAdd(symbol);
        }
        if (node != _root)
            (node.Values ??= []).Add(value);
    }

    /// <summary>Prepares the search. Call it when all words have been added.</summary>
    public virtual AhoCorasickTrie<T, TValue> Build()
    {
        var queue = new Queue<Node>([_root]);
        while (queue.TryDequeue(out var parent))
        {
            foreach (var (symbol, child) in parent.Children ?? [])
            {
                child.Fail = parent == _root ? _root : Next(parent.Fail!, symbol);
                child.NextWithValues = child.Fail.Values != null ? child.Fail : child.Fail.NextWithValues;
                queue.Enqueue(child);
            }
        }
        return this;
    }

    /// <summary>
    /// Returns the values of the words that the text contains, in the order in which the words end. If several end at the same place,
    /// the longest comes first. Words can overlap.
    /// </summary>
    public IEnumerable<TValue> Find(IEnumerable<T> text)
    {
        var state = _root;
        foreach (var symbol in text)
        {
            state = Next(state, symbol);
            for (var node = state; node != null; node = node.NextWithValues)
            {
                if (node.Values == null)
                    continue;
                foreach (var value in node.Values)
                    yield return value;
            }
        }
    }

    private Node Next(Node node, T symbol)
    {
        while (true)
        {
            if (node.Children != null && node.Children.TryGetValue(symbol, out var child))
                return child;
            if (node == _root)
                return _root;
            node = node.Fail!;
        }
    }

    private sealed class Node
    {
        // Most nodes have no children and no values, so these are created only when needed.
        public Dictionary<T, Node>? Children;
        public List<TValue>? Values;
        public Node? Fail;
        public Node? NextWithValues;
    }
}

/// <summary>Finds words in a text. Upper and lower case matter.</summary>
public class AhoCorasickTrie<TValue> : AhoCorasickTrie<char, TValue>;

/// <summary>Finds words in a text, and returns the words themselves.</summary>
public sealed class AhoCorasickTrie : AhoCorasickTrie<string>
{
    public AhoCorasickTrie Add(string word)
    {
        Add(word, word);
        return this;
    }

    public AhoCorasickTrie AddRange(IEnumerable<string> words)
    {
        foreach (var word in words)
            Add(word);
        return this;
    }

    public override AhoCorasickTrie Build()
    {
        base.Build();
        return this;
    }
}

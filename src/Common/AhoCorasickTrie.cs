namespace Kiv.Common;

/// <summary>
/// Finds many words in a text in one pass. Add the words, call <see cref="Build"/>, and then search. Upper and lower case matter.
/// </summary>
public sealed class AhoCorasickTrie
{
    private readonly Node _root = new();

    public AhoCorasickTrie Add(string word)
    {
        var node = _root;
        foreach (var character in word)
        {
            node.Children ??= [];
            node = node.Children.GetOrAdd(character);
        }
        if (node != _root)
            (node.Words ??= []).Add(word);
        return this;
    }

    public AhoCorasickTrie AddRange(IEnumerable<string> words)
    {
        foreach (var word in words)
            Add(word);
        return this;
    }

    /// <summary>Prepares the search. Call it when all words have been added.</summary>
    public AhoCorasickTrie Build()
    {
        var queue = new Queue<Node>([_root]);
        while (queue.TryDequeue(out var parent))
        {
            foreach (var (character, child) in parent.Children ?? [])
            {
                child.Fail = parent == _root ? _root : Next(parent.Fail!, character);
                child.NextWithWords = child.Fail.Words != null ? child.Fail : child.Fail.NextWithWords;
                queue.Enqueue(child);
            }
        }
        return this;
    }

    /// <summary>
    /// Returns the words that the text contains, in the order in which they end. If several end at the same place, the longest
    /// comes first. Words can overlap.
    /// </summary>
    public IEnumerable<string> Find(string text)
    {
        var state = _root;
        foreach (var character in text)
        {
            state = Next(state, character);
            for (var node = state; node != null; node = node.NextWithWords)
            {
                if (node.Words == null)
                    continue;
                foreach (var word in node.Words)
                    yield return word;
            }
        }
    }

    private Node Next(Node node, char character)
    {
        while (true)
        {
            if (node.Children != null && node.Children.TryGetValue(character, out var child))
                return child;
            if (node == _root)
                return _root;
            node = node.Fail!;
        }
    }

    private sealed class Node
    {
        // Most nodes have no children and no words, so these are created only when needed.
        public Dictionary<char, Node>? Children;
        public List<string>? Words;
        public Node? Fail;
        public Node? NextWithWords;
    }
}

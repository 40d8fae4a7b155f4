/*
 * Checks the shared helpers for lists, dictionaries, word search, null replacement, reflection and
 * enums. The tests are independent of one another and mostly probe the edges: empty or null input,
 * missing keys, duplicates and values out of range. The private types at the end are samples for
 * the reflection, enum and null replacement tests.
 */
namespace Kiv.Common.Tests;

public class CollectionTests
{
    /// <summary>
    /// An exact hit is its own neighbour on both sides. Beyond either end the search returns false,
    /// which the test turns into null.
    /// </summary>
    [Theory]
    [InlineData(20, 20, 20)]
    [InlineData(25, 20, 30)]
    [InlineData(35, 30, null)]
    [InlineData(5, null, 10)]
    public void Search_gives_the_nearest_neighbour(int value, int? smaller, int? larger)
    {
        List<int> list = [10, 20, 30];
        Assert.Equal(smaller, list.BinarySearchOrSmaller(value, out var found) ? found : null);
        Assert.Equal(larger, list.BinarySearchOrLarger(value, out found) ? found : null);
        Assert.False(((List<int>?)null).BinarySearchOrLarger(value, out _));
    }

    [Fact]
    public void Resize_cuts_and_fills_up()
    {
        List<int> list = [1, 2, 3, 4, 5];
        list.Resize(2);
        Assert.Equal([1, 2], list);
        var next = 10;
        // The filler is called once for each added place, so growing from 2 to 4 gives 10 and 11.
        list.Resize(4, () => next++);
        Assert.Equal([1, 2, 10, 11], list);
    }

    [Fact]
    public void Missing_places_and_keys_give_the_default()
    {
        int[] list = [4, 5];
        // Index 1 is the last valid place, 2 lies just past the end and -1 before the start.
        Assert.Equal([5, -1, -1], new[] { 1, 2, -1 }.Select(index => list.GetOrDefault(index, -1)));
        Assert.Equal(-1, ((int[]?)null).GetOrDefault(0, -1));
        Assert.Equal(3, ((Dictionary<string, int>?)null).GetOrDefault("a", 3));
    }

    [Fact]
    public void Weighted_pick_never_takes_what_weighs_nothing()
    {
        string[] list = ["none", "always", "nothing"];
        // The pick is random, so it is repeated. The weightless entries lie on both sides of the
        // only valid one, to catch a slip at either end.
        for (var i = 0; i < 100; i++)
            Assert.Equal("always", list.RandomPickOrDefault(element => element == "always" ? 5 : 0));
        Assert.Null(Array.Empty<string>().RandomPickOrDefault(_ => 1));
    }

    [Fact]
    public void A_small_list_grows_and_shrinks_at_both_ends()
    {
        var list = new SmallList<int>();
        // An empty list answers with the default value and does not throw.
        Assert.Equal((0, 0, 0), (list.RemoveEnd(), list.RemoveStart(), list.Last()));
        for (var i = 0; i < 65; i++)
            list.Add(i);
        // The list now holds 64 at both ends, around 0 to 63.
        list.AddStart(64);
        Assert.Equal((66, 64, 64), (list.Count, list.First(), list.Last()));
        // Remove takes the first match, the 64 at the start: the next line finds 0 in front and
        // still a 64 at the end.
        Assert.Equal(64, list.Remove(64));
        Assert.Equal((0, 1, 64), (list.RemoveStart(), list.First(), list.RemoveEnd()));
        // What is left is 1 to 63, so place 29 holds 30.
        Assert.Equal((30, true, false), (list.RemoveAt(29), list.Contains(31), list.Contains(64)));
        list.Clear();
        list.Add(7);
        Assert.Equal((1, 7), (list.Count, list[0]));
    }

    [Fact]
    public void Swap_needs_both_keys()
    {
        var map = new Dictionary<int, string> { [1] = "a", [2] = "b" };
        Assert.True(map.TrySwap(1, 2));
        // Key 3 is missing, and the failed swap must leave the value of key 1 as it was.
        Assert.False(map.TrySwap(1, 3));
        Assert.Equal(("b", "a"), (map[1], map[2]));
    }

    /// <summary>
    /// In "abacab" the a repeats at index 2 and the b at index 5. The third a adds nothing, and c
    /// occurs only once.
    /// </summary>
    [Fact]
    public void Duplicate_gives_keys_in_the_order_of_their_second_occurrence() =>
        Assert.Equal(["a", "b"], "abacab".Duplicate(character => character.ToString()));

    [Fact]
    public void Trie_finds_overlapping_words_longest_first()
    {
        // The word "he" is added twice and so is reported twice, while the empty word is never
        // reported. Matches come by where they end, the longest first: "she" and "he" end together
        // in "ushers", before "hers".
        var trie = new AhoCorasickTrie().AddRange(["he", "she", "his", "hers", "", "he"]).Build();
        Assert.Equal(["she", "he", "he", "hers"], trie.Find("ushers"));
        // The text becomes "his he", where the space keeps "she" from matching.
        Assert.Equal(["his", "he", "he"], trie.Find("hishe".Replace("she", "s he")));
        Assert.Empty(trie.Find("h"));

        // The search is three letters into "abcd" when the e breaks it off, yet the shorter words
        // inside must still be found.
        trie = new AhoCorasickTrie().AddRange(["abcd", "bc", "c"]).Build();
        Assert.Equal(["bc", "c"], trie.Find("abce"));
    }

    [Fact]
    public void Trie_finds_words_of_any_symbols()
    {
        var combos = new AhoCorasickTrie<ConsoleKey, int>();
        combos.Add([ConsoleKey.UpArrow, ConsoleKey.UpArrow, ConsoleKey.A], 1);
        combos.Add([ConsoleKey.UpArrow, ConsoleKey.A], 2);
        combos.Add([ConsoleKey.A], 3);
        // The third arrow must fall back to the last two instead of starting over, so the first A
        // completes all three combos. The second A completes only the shortest.
        Assert.Equal([1, 2, 3, 3], combos.Build().Find([ConsoleKey.UpArrow, ConsoleKey.UpArrow, ConsoleKey.UpArrow, ConsoleKey.A, ConsoleKey.A]));
    }

    /// <summary>
    /// Among equal values the first place counts, so 3 gives 1. A value above all others gives the
    /// count, 5, but an empty list gives -1.
    /// </summary>
    [Theory]
    [InlineData(3, 1)]
    [InlineData(4, 4)]
    [InlineData(6, 5)]
    [InlineData(0, 0)]
    public void Binary_search_finds_the_first_that_is_not_less(int value, int place)
    {
        IReadOnlyList<int> sorted = [1, 3, 3, 3, 5];
        Assert.Equal(place, sorted.BinarySearch(value));
        Assert.Equal(-1, ((IReadOnlyList<int>)[]).BinarySearch(value));
    }

    [Fact]
    public void A_missing_record_is_replaced_by_an_empty_one()
    {
        // Null strings become empty and a missing Owner is created. Player refers to its own type,
        // so its Friend is the same instance, which ends the chain.
        var empty = ((Club?)null).MakeNullSafe();
        Assert.Equal(("", 0, ""), (empty.Name, empty.Members, empty.Owner.Name));
        Assert.Same(empty.Owner, empty.Owner.Friend);
        Assert.Same(empty, NullSafeInstance<Club>.Instance);
    }

    [Fact]
    public void Kinds_of_a_thing_are_found()
    {
        using var log = new LogCapture();
        // Round is abstract and left out, but Circle is still found through it.
        Assert.Equal([typeof(Circle), typeof(Faulty), typeof(Sized)], ReflectionHelper.GetSubclassTypeList<Shape>().OrderBy(type => type.Name));
        // Faulty throws in its constructor and Sized has none without parameters, so only Circle
        // can be made. Just one log entry is expected for the two.
        Assert.IsType<Circle>(Assert.Single(ReflectionHelper.GetInstanceList<Shape>()));
        Assert.Single(log.Entries);
        Assert.Contains(typeof(Circle), TypeUtility.Instantiatables<IDrawn>());
    }

    [Fact]
    public void Enumeration_values_are_checked_and_shared()
    {
        // DayOfWeek runs from 0 to 6, so 5 is Friday and 7 falls back to the given default.
        Assert.Equal(DayOfWeek.Friday, EnumUtility.CastEnumOrDefault(5, DayOfWeek.Sunday));
        Assert.Equal(DayOfWeek.Monday, EnumUtility.CastEnumOrDefault(7, DayOfWeek.Monday));
        Assert.Same(EnumUtility.GetEnumEntries<DayOfWeek>(), EnumUtility.GetEnumEntries<DayOfWeek>());
        Assert.Equal(13, Shelf.Package.GetDisplayIndex());
        Assert.Equal(-1, Shelf.Other.GetDisplayIndex());
        Assert.Equal((-1, 2), (Shelf.Package.GetDisplayGroup(), Shelf.Other.GetDisplayGroup()));
    }

    /// <summary>
    /// Each member carries only one of the two attributes, so each also tests the -1 for the one it
    /// lacks.
    /// </summary>
    private enum Shelf
    {
        [EnumDisplayIndex(13)]
        Package,

        [EnumDisplayGroup(2)]
        Other,
    }

    private interface IDrawn;

    private abstract class Shape;

    private abstract class Round : Shape;

    private sealed class Circle : Round, IDrawn;

    private sealed class Faulty : Shape
    {
        public Faulty() => throw new TimeoutException();
    }

    private sealed class Sized(int size) : Shape
    {
        public int Size => size;
    }

    /// <summary>
    /// Name is a field and Owner a property, so the replacement has to fill both kinds of member.
    /// </summary>
    private sealed class Club
    {
        public string? Name = null;
        public int Members = 0;

        public Player Owner { get; set; } = null!;
    }

    private sealed class Player
    {
        public string? Name { get; init; }
        public Player? Friend { get; init; }
    }
}

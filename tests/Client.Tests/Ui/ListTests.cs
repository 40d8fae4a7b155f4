/*
 * Tests a scrolling list that shows many records through a few reused rows. Open builds a template
 * around the list. The tests then act on the model's list field (new values, additions, jumps) or
 * on the view (scroll position, pointer, keys) and read the result from the view's active rows.
 * Records carry their own index as text, so Seen can tell which of them are in view. Drags, glides
 * and animated jumps need frames from the shared driver, so the order of input, change and Run
 * matters. The last two tests check the easing curves as plain functions.
 */
using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;
using Xunit;

namespace Kiv.Client.Tests.Ui;

public sealed class ListTests : IDisposable
{
    /// <summary>
    /// The row height of 50 is the base of the positions expected below: records lie 50 apart, or
    /// 60 with gap=10. The rows differ only in what takes the pointer: nothing, a button or a hold
    /// button.
    /// </summary>
    private readonly UiTest _test = new(
        ("rows/row", "template RowItem 180x50\ntext .Text fill"),
        ("rows/button", "template RowItem 180x50\nbutton fill\n  +look\n  text .Text fill"),
        ("rows/hold", "template RowItem 180x50\nhold fill\n  +look\n  text .Text fill"));

    public sealed class ListModel : ProxyData
    {
        public readonly ItemDataListField List = new();
    }

    public sealed class Record(string text) : JOVScrollItemData
    {
        public string Text { get; set; } = text;
    }

    /// <summary>
    /// The row templates name this type in their first line, so renaming it means changing them
    /// too.
    /// </summary>
    public sealed class RowItem : JOVScrollItem
    {
        /// <summary>
        /// Filled by the .Text token in the row templates, which is why it starts as null.
        /// </summary>
        public Label Text = null!;

        /// <summary>
        /// A null record or one of another type would throw here, so these lists must hold only
        /// Record objects.
        /// </summary>
        public override void RefreshItemView(JOVScrollItemData? itemData) => Text.Text = ((Record)itemData!).Text;
    }

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Only_what_is_seen_has_rows_and_they_are_used_again()
    {
        var (model, view) = Open("200x200 gap=10");
        // The content is 10,000 * 60 - 10 = 599,990 high, as no gap follows the last row. In a
        // view of 200 the position therefore ends at 599,790.
        model.List.Value = Records(10_000);
        Assert.Equal("0 1 2 3", Seen(view));
        view.ScrollPosition = 300_000;
        Assert.Equal("5000 5001 5002 5003", Seen(view));
        // Fewer than five views may exist beyond index 4 however far the list jumps: the record at
        // 300,000 / 60 = 5000 must be shown by a view that served an earlier one.
        Assert.True(view.ActiveItemViews.All(static row => row.ViewIndex < 5));
        view.ScrollPosition = float.MaxValue;
        Assert.Equal("9996 9997 9998 9999", Seen(view));
        // Scrolling back brings in row 9995 at the top. The sibling order must follow the order on
        // screen, even though the view for that row was used elsewhere before.
        view.ScrollPosition -= 70;
        Assert.Equal([0, 1, 2, 3], view.ActiveItemViews.Select(static row => row.Object.SiblingIndex));
        // The view limits the position itself, so an oversized value is a simple way to reach the
        // end.
        view.ScrollPosition = float.MaxValue;
        Assert.Equal(10_000 * 60 - 10 - 200, view.ScrollPosition);

        // The mouse wheel scrolls the list as well.
        _test.Tell(new PointerMoveEvent(new Vector2(640, 360)));
        // A wheel delta of 100 takes 5000 off the position, which is 50 for each unit.
        _test.Tell(new WheelEvent(new Vector2(0, 100)));
        Assert.Equal(10_000 * 60 - 210 - 5000, view.ScrollPosition, 1f);
    }

    [Fact]
    public void Changes_keep_the_position_or_go_to_the_start_or_the_end()
    {
        var (model, view) = Open("200x200");
        model.List.Value = Records(20);
        view.ScrollPosition = 300;
        model.List.SetValueExtension(Records(30), new StRefreshConfig(KeepPosition: true));
        Assert.Equal(300, view.ScrollPosition);
        model.List.Add(new Record("new"), keepPosition: true);
        Assert.Equal(300, view.ScrollPosition);
        // Without keepPosition an addition scrolls to the end: 32 records of 50 less the view of
        // 200 give 1400, so record 28 is the first in view.
        model.List.Add(new Record("newer"), keepPosition: false);
        Assert.Equal("28 29 new newer", Seen(view));
        // Assigning the same list again still counts as a new value and goes back to the start.
        // Only the first seven characters are compared, so a further row at the lower edge does no
        // harm.
        model.List.Value = model.List.Value;
        Assert.Equal("0 1 2 3", Seen(view)[..7]);

        ((Record)model.List.Value![1]).Text = "changed";
        // A record doesn't report its own changes. The new text appears because this call has the
        // visible rows read their records again.
        model.List.RefreshVisibleItemViews();
        Assert.StartsWith("0 changed 2", Seen(view));
    }

    [Fact]
    public void A_click_on_a_row_counts_unless_the_row_gets_another_record()
    {
        var (model, view) = Open("200x200", "", "rows/button");
        model.List.Value = Records(2);
        var clicks = 0;
        // The handlers are attached once, to the buttons that exist now. The clicks below go to
        // the first row, which has one of them.
        foreach (var button in view.Object.FindAll<JOVButton>())
            button.Clicked += () => clicks++;
        Assert.Equal(1, ClicksDuring(() => model.List.Add(new Record("new"), keepPosition: false)));
        // The spread makes a new list of the same record objects, so the pressed row keeps its
        // record and the click counts.
        Assert.Equal(1, ClicksDuring(() => model.List.Value = [.. model.List.Value!]));
        // Here the record objects are new, but their ContentsItemId values match those set before
        // the press, which is enough to make them the same.
        Assert.Equal(1, ClicksDuring(() => model.List.SetValueExtension(Skills(), new StRefreshConfig(KeepPosition: true)), Skills()));
        // These records are new objects and set no ContentsItemId, so nothing ties them to the
        // pressed one and the click is dropped.
        Assert.Equal(0, ClicksDuring(() => model.List.Value = Records(2)));

        // Changes the list between press and release and returns the clicks that came of it. The
        // optional list is set before the press, so that only the change itself can disturb the
        // click.
        int ClicksDuring(Action change, List<JOVScrollItemData>? before = null)
        {
            if (before != null)
                model.List.Value = before;
            clicks = 0;
            // The second press of a double click must not count as one.
            _test.Run(1);
            _test.MovePointer(Looks.AreaOf(view.ActiveItemViews.First().Object).Center);
            _test.PressPointer();
            change();
            _test.Release();
            return clicks;
        }

        // The screen has made new records for the same things.
        static List<JOVScrollItemData> Skills() => [.. Enumerable.Range(0, 2).Select(static i => new Record($"{i}") { ContentsItemId = i + 1 })];
    }

    [Fact]
    public void A_click_counts_although_a_new_row_moves_the_list_on()
    {
        var (model, view) = Open("200x200", "", "rows/button");
        model.List.Value = Records(20);
        view.ScrollPosition = float.MaxValue;
        var clicked = new List<int>();
        // The handler reads DataIndex when the click arrives, not now, so it would show if the
        // pressed row had been given another record.
        foreach (var row in view.ActiveItemViews)
            row.Object.Find<JOVButton>()!.Clicked += () => clicked.Add(row.DataIndex);
        _test.Run(1);
        _test.MovePointer(Looks.AreaOf(view.ActiveItemViews.Last().Object).Center);
        _test.PressPointer();
        // The list follows the new record and moves up by 50, from position 800 to 850. The
        // pointer stays where it was and is now over the new row, yet the click belongs to record
        // 19, where the press began.
        model.List.Add(new Record("new"), keepPosition: false);
        _test.Run(1);
        _test.Release();
        Assert.Equal([19], clicked);
    }

    [Fact]
    public void Rows_leave_only_when_their_last_edge_has_left()
    {
        var (model, view) = Open("200x200 margin=8");
        model.List.Value = Records(20);
        // With the margin, row 0 reaches from 8 to 58. At 57 its last unit is still in view, so it
        // must stay active although StartDataIndex is already 1. At 59 it has gone.
        view.ScrollPosition = 57;
        Assert.Equal(("0", 1), (FirstText(), view.StartDataIndex));
        view.ScrollPosition = 59;
        Assert.Equal(("1", 1), (FirstText(), view.StartDataIndex));

        string FirstText() => ((RowItem)view.ActiveItemViews.First()).Text.Text;
    }

    [Fact]
    public void A_jump_aims_one_gap_before_the_record()
    {
        var (model, view) = Open("200x200 gap=10");
        model.List.Value = Records(100);
        var done = 0;
        model.List.JumpDataIndex(30, complete: () => done++);
        // Without a tween the jump is done at once: position and callback are checked before
        // another frame runs.
        Assert.Equal((30 * 60 - 10, 1), (view.ScrollPosition, done));
        model.List.JumpDataIndex(50, centerFocusing: true, tweenType: ETweenType.kEaseOutCubic, tweenTime: 0.3f, complete: () => done++);
        _test.Run(0.15f);
        Assert.InRange(view.ScrollPosition, 1800, 2900);
        _test.Run(0.3f);
        // Centring takes off half of the free space, (200 - 50) / 2 = 75, in addition to the gap,
        // which gives 2915. The callback has run once more.
        Assert.Equal((50 * 60 - 10 - 75, 2), (view.ScrollPosition, done));
    }

    [Fact]
    public void A_grid_fills_its_lines_and_scrolls_by_them()
    {
        var (model, view) = Open("400x200 gap=10 group=kMulti");
        model.List.Value = Records(7);
        // Two columns need 180 + 10 + 180 = 370 of the 400, and a third would need 560. Seven
        // records thus make four lines, 4 * 60 - 10 = 230 high.
        Assert.Equal(2, view.ItemLineCount);
        Assert.Equal("0 1 2 3 4 5 6", Seen(view));
        view.ScrollPosition = float.MaxValue;
        Assert.Equal(230 - 200, view.ScrollPosition);
        var last = view.ActiveItemViews.Last().Object.Get<UiRect>()!;
        // Record 6 is alone in the fourth line: first column, 3 * 60 = 180 down.
        Assert.Equal(new Vector2(0, -180), last.AnchoredPosition);
    }

    [Fact]
    public void An_endless_list_goes_on_without_a_jerk()
    {
        var (model, view) = Open("200x200 gap=10 loop=true");
        model.List.Value = Records(5);
        var seen = Seen(view);
        // 80 steps of 25 make 2000, more than six rounds of the 5 * 60 = 300 that the records take
        // up, so the list has to pass its seam several times.
        for (var i = 0; i < 80; i++)
        {
            var before = FirstPlace(view);
            view.Scroller.Content!.AnchoredPosition += new Vector2(0, 25);
            _test.Run();
            var moved = FirstPlace(view) - before;
            // The rows have moved by a multiple of their distance, whichever row is the first now.
            Assert.Equal(25, (moved % 60 + 60) % 60, 0.01f);
            Assert.InRange(view.ActiveItemViews.Count(), 4, 5);
        }
        Assert.NotEqual("", seen);

        float FirstPlace(JOVScrollView list) => list.ActiveItemViews.First().Transform.WorldPosition.Y;
    }

    [Theory]
    [InlineData("rows/button")]
    [InlineData("rows/hold")]
    public void A_gliding_list_stops_for_a_press_a_jump_and_new_records(string row)
    {
        var (model, view) = Open("200x200", "", row);
        model.List.Value = Records(200);
        // The press made here is still held when GlideAfter returns, so it must be released before
        // the next call presses again.
        Assert.Equal(0, GlideAfter(() => _test.PressAt("List")));
        _test.Release();
        Assert.Equal(0, GlideAfter(() => model.List.JumpDataIndex(50)));
        Assert.Equal(0, GlideAfter(() => model.List.Value = Records(100)));
        // An addition that keeps the position must not stop the glide, unlike a whole new list.
        Assert.InRange(GlideAfter(() => model.List.Add(new Record("new"), keepPosition: true)), 50, 500);

        // Throws the list with a drag of 160, acts, and returns how far it moves in the next half
        // second. The position is read after the action, so a jump or reset isn't mistaken for
        // gliding.
        float GlideAfter(Action act)
        {
            _test.PressAt("List");
            for (var i = 0; i < 8; i++)
                _test.Drag(new Vector2(0, 20));
            _test.Release();
            act();
            var before = view.ScrollPosition;
            _test.Run(0.5f);
            return view.ScrollPosition - before;
        }
    }

    [Fact]
    public void What_moves_the_list_neither_clicks_nor_holds_a_row()
    {
        var (model, view) = Open("200x200", "", "rows/hold");
        model.List.Value = Records(20);
        var told = 0;
        foreach (var button in view.Object.FindAll<JOVButtonEx>())
        {
            button.Clicked += () => told++;
            button.OnPointerHoldHandler = () => told++;
        }
        // The first drag is made of very small steps, and the second ends where it began. Neither
        // the size of one step nor the distance from start to end would be enough to recognise
        // both as drags.
        foreach (var steps in new float[][] { [1, 1, 1, 1, 1, 1, 1, 1], [20, 20, -20, -20] })
        {
            _test.PressAt("List");
            foreach (var step in steps)
                _test.Drag(new Vector2(0, step));
            // The pointer stays down for a while after the drag, to give a hold the chance to be
            // reported wrongly.
            _test.Run(0.3f);
            _test.Release();
        }
        Assert.Equal(0, told);
        // A plain click must be heard exactly once, which also proves that the handlers above were
        // attached.
        _test.ClickAt("List");
        Assert.Equal(1, told);
    }

    [Fact]
    public void Keys_move_on_to_rows_that_are_not_in_view_yet()
    {
        var (model, view) = Open("200x200 gap=10", "", "rows/button");
        model.List.Value = Records(50);
        for (var i = 0; i < 8; i++)
            _test.Key(Key.Down);
        Assert.Equal("7", SelectedText());
        // Row 7 ends at 7 * 60 + 50 = 470, so 270 just shows it in a view of 200. Up to one gap
        // more is allowed.
        Assert.InRange(view.ScrollPosition, 270, 280);
        for (var i = 0; i < 3; i++)
            _test.Key(Key.Up);
        Assert.Equal("4", SelectedText());

        // The focus stays on its record when the list gets new ones, however far it has scrolled.
        for (var record = 4; record > 0; record--)
            _test.Key(Key.Up);
        for (var record = 0; record < 12; record++)
        {
            /// <summary>
            /// The records are new objects with the same texts, so the text of the selected row
            /// shows whether the focus has stayed in place.
            /// </summary>
            model.List.SetValueExtension(Records(50), new StRefreshConfig(KeepPosition: true));
            Assert.Equal($"{record}", SelectedText());
            _test.Key(Key.Down);
        }

        string SelectedText() => EventSystem.Current!.Selected!.FindAbove<RowItem>()!.Text.Text;
    }

    [Fact]
    public void Empty_lists_say_so_and_a_list_that_is_gone_leaves_its_field_usable()
    {
        var (model, view) = Open("200x200", "  text #Empty .NoItemObject 'nothing'");
        model.List.Value = [];
        Assert.True(_test.Find<UiRect>("Empty").Object.ActiveSelf);
        model.List.Value = Records(3);
        Assert.False(_test.Find<UiRect>("Empty").Object.ActiveSelf);
        // Destroying the view also empties the field, but leaves it with a list that isn't null
        // and can take additions without a view.
        view.Object.Destroy();
        _test.Run();
        Assert.Empty(model.List.Value!);
        model.List.Add(new Record("later"), false);
        Assert.Single(model.List.Value!);
    }

    /// <summary>
    /// The expected values come from the usual easing formulas. Bounce at 0.5 is in its second arc,
    /// between 1 / 2.75 and 2 / 2.75, and gives 0.765625. Back gives about -0.088, below its start.
    /// Expo gives 1 - 2^(-10 * 0.3) = 0.875.
    /// </summary>
    [Theory]
    [InlineData(ETweenType.kEaseOutBounce, 0.5f, 7.5625f * (0.5f - 1.5f / 2.75f) * (0.5f - 1.5f / 2.75f) + 0.75f)]
    [InlineData(ETweenType.kEaseInOutElastic, 0.5f, 0.5f)]
    [InlineData(ETweenType.kEaseInBack, 0.5f, 0.25f * (2.70158f * 0.5f - 1.70158f))]
    [InlineData(ETweenType.kEaseOutExpo, 0.3f, 0.875f)]
    [InlineData(ETweenType.kEaseInOutSine, 0.25f, 0.14644661f)]
    public void Curves_pass_known_points(ETweenType type, float progress, float expected) =>
        Assert.Equal(expected, ScrollCurves.Evaluate(type, 0, 1, progress), 0.0001f);

    [Fact]
    public void Every_curve_leads_from_its_start_to_its_end()
    {
        // Going through the enum covers new types without a change here. The tolerance leaves room
        // for curves with an exponential term, where 20 / 1024 is about 0.02.
        foreach (var type in Enum.GetValues<ETweenType>())
        {
            Assert.Equal(10, ScrollCurves.Evaluate(type, 10, 30, 0), 0.05f);
            Assert.Equal(30, ScrollCurves.Evaluate(type, 10, 30, 1), 0.05f);
        }
    }

    /// <summary>
    /// The tokens go on the line of the list itself. The inside text becomes a line of its own
    /// below it and must bring its own indentation to belong to the list.
    /// </summary>
    private (ListModel ListModel, JOVScrollView View) Open(string tokens, string inside = "", string row = "rows/row")
    {
        var model = _test.Open<ListModel>($"list #List bare =List row={row} at=center {tokens}\n{inside}");
        return (model, _test.Find<JOVScrollView>("List"));
    }

    /// <summary>
    /// Sets no ContentsItemId, so two calls give records that have only their texts in common.
    /// </summary>
    private static List<JOVScrollItemData> Records(int count) => [.. Enumerable.Range(0, count).Select(static i => new Record($"{i}"))];

    /// <summary>
    /// Active rows can lie outside the range from StartDataIndex to EndDataIndex, for example one
    /// that is just leaving, so they are filtered out here.
    /// </summary>
    private static string Seen(JOVScrollView view) => string.Join(' ', view.ActiveItemViews
        .Where(row => row.DataIndex >= view.StartDataIndex && row.DataIndex <= view.EndDataIndex).Select(static row => ((RowItem)row).Text.Text));
}

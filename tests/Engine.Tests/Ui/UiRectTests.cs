/*
 * Checks how interface elements get their place and size: from anchors, a change of parent, line
 * breaking, the shape of the window, and automatic layout. xUnit creates a new instance for each
 * test, so each test has a UiTestHost of its own with a canvas of 1280 by 720, and Dispose ends
 * it. Sizes that follow from anchors are read at once. Those that StackLayout and ContentFit work
 * out are read after Run has played a frame.
 */
using System.Numerics;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Engine.Tests.Ui;

public sealed class UiRectTests : IDisposable
{
    private readonly UiTestHost _test = new();

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Anchors_that_lie_apart_let_an_element_grow_with_its_parent()
    {
        var parent = _test.Add("Parent", Vector2.Zero, new Vector2(200, 100));
        var child = UiRect.Create("Child", parent.Object);
        (child.AnchorMin, child.AnchorMax) = (Vector2.Zero, new Vector2(1, 0));
        // The offsets are counted from the two anchors, here the parent's lower corners. So the
        // width is 200 - 10 - 10 = 180, and the height is 25 - 5 = 20 whatever the parent's
        // height.
        child.SetOffsets(new Vector2(10, 5), new Vector2(-10, 25));
        Assert.Equal(new Vector2(180, 20), child.Size);

        var told = 0;
        child.SizeChanged += () => told++;
        // Both sides of the parent change in one assignment, and the child must report this once.
        // Its width becomes 300 - 20 = 280.
        parent.SizeDelta = new Vector2(300, 400);
        Assert.Equal((new Vector2(280, 20), 1), (child.Size, told));
        // The parent's lower edge is now at -200, so the child reaches from -195 to -175, with its
        // middle at -185.
        Assert.Equal(new Vector3(0, -185, 0), child.WorldPosition);
    }

    [Fact]
    public void A_new_parent_moves_an_element_or_leaves_it_in_sight()
    {
        var left = _test.Add("Left", new Vector2(-200, 0), new Vector2(100, 100));
        var right = _test.Add("Right", new Vector2(200, 0), new Vector2(100, 100));
        var child = _test.Add("Child", new Vector2(10, 0), new Vector2(20, 20), left.Object);
        child.Object.SetParent(right.Object, keepWorld: true);
        // The child stays at -200 + 10 = -190 on the screen. Seen from its new parent at 200, that
        // is -390.
        Assert.Equal((-190, -390), (child.WorldPosition.X, child.AnchoredPosition.X));
        child.Object.SetParent(left.Object, keepWorld: false);
        // This time the -390 is kept and the place on the screen gives way: -200 - 390 = -590.
        Assert.Equal(-590, child.WorldPosition.X);
    }

    [Fact]
    public void A_players_name_stays_on_one_line_where_other_words_use_two()
    {
        var label = _test.Add("Name", Vector2.Zero, new Vector2(70, 40)).Object.Add<Label>();
        (label.FontSize, label.Overflow, label.Text) = (20, TextOverflow.Fit, "Brave Whale");
        Assert.Equal(2, label.GetLayout().Lines.Count);
        (label.RichText, label.Text) = (false, "Whale2191");
        // With RichText off, a name with digits must not be broken between letters and digits.
        Assert.Single(label.GetLayout().Lines);
        Assert.False(label.IsCut);
        (label.RichText, label.Text) = (true, "88888888");
        Assert.Single(label.GetLayout().Lines);
        var greeting = _test.Add("Greeting", Vector2.Zero, new Vector2(140, 40)).Object.Add<Label>();
        (greeting.FontSize, greeting.Overflow, greeting.RichText, greeting.Text) = (20, TextOverflow.Fit, false, "你好朋友我们一起去海边玩水球吧明天见");
        // Text without spaces must still break when RichText is off, or these 18 characters would
        // have to fit on one line.
        Assert.Equal(2, greeting.GetLayout().Lines.Count);
    }

    [Fact]
    public void The_canvas_shows_more_on_other_window_shapes_and_never_less()
    {
        Assert.Equal(new Vector2(1280, 720), _test.Canvas.Get<UiRect>()!.Size);
        _test.Send(new Input.ResizeEvent(2520, 1080, 1));
        // The smaller ratio sets the scale: 1080 / 720 = 1.5 is less than 2520 / 1280, so the
        // width shows 2520 / 1.5 = 1680 units. In the next case 1024 / 1280 = 0.8 is smaller, and
        // 768 / 0.8 gives 960.
        Assert.Equal(new Vector2(1680, 720), _test.Canvas.Get<UiRect>()!.Size);
        _test.Send(new Input.ResizeEvent(1024, 768, 1));
        Assert.Equal(new Vector2(1280, 960), _test.Canvas.Get<UiRect>()!.Size);
    }

    [Fact]
    public void A_row_gives_what_is_left_to_those_that_grow()
    {
        var row = _test.Add("Row", Vector2.Zero, new Vector2(300, 50));
        row.Object.Add(new StackLayout { Gap = 10, Padding = new Padding(5) });
        var (fixedItem, first, second) = (AddItem(row, 60, 0), AddItem(row, -1, 1), AddItem(row, -1, 3));
        _test.Run();
        // Padding and two gaps leave 300 - 10 - 20 = 270. The fixed item takes 60, and the other
        // 210 are shared 1 to 3.
        Assert.Equal((60f, 52.5f, 157.5f), (fixedItem.Width, first.Width, second.Width));
        Assert.Equal(40, first.Height);
        Assert.Equal(-145 + 30, fixedItem.LocalPosition.X);

        first.Object.ActiveSelf = false;
        _test.Run();
        // A hidden item gives up its gap as well as its width: 300 - 10 - 10 - 60 = 220.
        Assert.Equal(220, second.Width);
    }

    [Fact]
    public void An_element_that_fits_its_content_follows_it_through_several_levels()
    {
        var outer = _test.Add("Outer", Vector2.Zero, Vector2.Zero);
        outer.Object.Add<ContentFit>();
        outer.Object.Add(new StackLayout { IsColumn = true, Padding = new Padding(10) });
        var inner = UiRect.Create("Inner", outer.Object);
        inner.Object.Add(new StackLayout { Gap = 5 });
        AddItem(inner, 40, 0);
        var second = AddItem(inner, 30, 0);
        _test.Run();
        // The inner row needs 40 + 5 + 30 = 75, and the outer padding adds 20.
        Assert.Equal(95, outer.Width);
        second.Object.Get<LayoutElement>()!.PreferredWidth = 130;
        _test.Run();
        Assert.Equal(195, outer.Width);
    }

    private static UiRect AddItem(UiRect row, float width, float grow)
    {
        var item = UiRect.Create("Item", row.Object);
        // A width of -1 means that the item asks for none, and then it asks for no height either.
        item.Object.Add(new LayoutElement { PreferredWidth = width, FlexibleWidth = grow, PreferredHeight = width >= 0 ? 20 : -1 });
        return item;
    }
}

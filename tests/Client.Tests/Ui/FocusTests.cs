/*
 * Opens small layouts written as text, sends keys to them and compares the names of the controls
 * that hold the focus afterwards. xUnit builds the class anew for each test case, so every case
 * starts with its own UiTest and disposes it at the end. Most tests open a page on FocusModel,
 * fill its list or choose a tab where the layout has one, place the first focus with Tab and then
 * move it with arrows. Offsets in the layouts grow to the right and downwards, and the expected
 * arrows depend on that.
 */
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;
using Xunit;

namespace Kiv.Client.Tests.Ui;

/// <summary>
/// Tests where the arrow keys lead in unusual layouts, and what the journeys' check says about these layouts. A comment names the screen that
/// stands beside the tested rule in <see cref="FocusMap"/>.
/// </summary>
public sealed class FocusTests : IDisposable
{
    /// <summary>
    /// Each pair is a resource path and its text. The style makes a button, hold or toggle 100x48
    /// unless its line gives another size, so the distances in the tests' layouts rest on these
    /// numbers. The shop page has Far at the top, Near 100 below the centre and Ok at the bottom. A
    /// control without # takes the name of the field it is bound to, which is why tests can expect
    /// "Ok" or "List".
    /// </summary>
    private readonly UiTest _test = new(
        ("ui/styles", "button 100x48\n  +look\nhold 100x48\n  +look\ntoggle 100x48\n  +look"),
        ("ui/slots/all", "kShop_Main test/shop"),
        ("test/shop", "template FocusModel\nbutton #Far at=top\nbutton #Near at=center+0,100\nbutton at=bottom =Ok"),
        ("rows/text", "template RowItem 180x50\ntext .Text fill"),
        ("rows/card", "template RowItem 180x150\nbutton #Card fill\n  text .Text fill\nbutton #Buy at=bottom"),
        ("rows/quest", "template RowItem 600x60\nbutton #Reward 50x50 at=left\n  +aside\nbutton #Claim at=right\ntext .Text 100x50 at=center"),
        ("rows/path", "template RowItem 600x200\nbutton #Left at=top-left\nbutton #Right at=bottom-right\ntext .Text 100x50 at=center"));

    /// <summary>
    /// A layout binds a field by writing =Name. One model serves all layouts here, so a field that
    /// a layout doesn't mention simply stays unbound.
    /// </summary>
    public sealed class FocusModel : ProxyData
    {
        public readonly ButtonField Ok = new();
        public readonly ToggleGroupField Tabs = new();
        public readonly ItemDataListField List = new();
        public readonly InputField Reply = new(), Words = new();
    }

    /// <summary>
    /// Null as long as nothing has the focus.
    /// </summary>
    private string? Focused => _test.Focused?.Object.Name;

    public void Dispose() => _test.Dispose();

    /// <summary>Presses the keys, and returns the name of the focused control after each.</summary>
    private List<string?> Press(params Key[] keys)
    {
        // Tests usually pass Tab as the first key, so the first name in the result is the control
        // where the walk begins and not yet the target of an arrow.
        var passed = new List<string?>();
        foreach (var key in keys)
        {
            _test.Key(key);
            passed.Add(Focused);
        }
        return passed;
    }

    [Fact]
    public void Every_control_is_reached_however_they_are_strewn()
    {
        // The seed is also the source of the sizes and places, so a failing layout comes out the
        // same on every run. The number of buttons grows with it, from 3 for seed 0 to 42 for seed
        // 39.
        for (var seed = 0; seed < 40; seed++)
        {
            var random = new Random(seed);
            var page = _test.Open<FocusModel>(string.Join('\n', Enumerable.Range(0, 3 + seed).Select(_ =>
                $"button {random.Next(30, 400)}x{random.Next(30, 160)} at=center+{random.Next(-600, 600)},{random.Next(-320, 320)}")));
            // Buttons strewn at random may cover each other, which can be a flaw of another kind.
            // Only the flaws about arrows count here.
            Assert.DoesNotContain(Reach.FindFlaws(page.Object), flaw => flaw.StartsWith("no arrows"));
            // All seeds share one UiTest, so a page has to go before the next one opens, or its
            // buttons would be candidates for the next layout's arrows.
            page.Object.Destroy();
        }
    }

    /// <summary>The nearest control above Below is Beside, although Down leads there from Above.</summary>
    [Fact]
    public void The_opposite_arrow_leads_back()
    {
        // Below spans 15 to 65 in height, Beside ends at -35 and Above at -75. Going up from
        // Below, Beside is therefore only 50 away and Above 90, yet Up has to return to Above
        // because Down came from there.
        _test.Open<FocusModel>("""
            button #Above at=center+-100,-100 200x50
            button #Beside at=center+100,-60 100x50
            button #Below at=center+20,40 200x50
            """);
        _test.Key(Key.Tab);
        var passed = new List<string?> { Focused };
        foreach (var arrow in (Key[])[Key.Down, Key.Up])
        {
            _test.Key(arrow);
            passed.Add(Focused);
        }
        Assert.Equal(["Above", "Below", "Above"], passed);
    }

    [Fact]
    public void The_opposite_arrow_leads_on_in_a_row_of_buttons()
    {
        // Left from Start enters the box at First, its default, although Second stands nearer to
        // Start. Right would then lead back to Start by the rule of the opposite arrow, but Second
        // stands in the same row as First and comes before the way back.
        _test.Open<FocusModel>("""
            button #Start at=center+250,50
            box 400x400 at=center+-100,0
              button #First at=center+-100,-100 isdefault
              button #Second at=center+100,-100
            """);
        Assert.Equal(["Start", "First", "Second"], Press(Key.Tab, Key.Left, Key.Right));
    }

    /// <summary>
    /// From stands at x -500, only 100 to the left of Bar. In the first case Screen is 500 to the
    /// side but 100 above, and Up still prefers it to Bar. In the second, Screen is level with
    /// From, and Bar, 80 higher, is passed over. In the third, nothing of the screen is above From,
    /// so Up does reach Bar: the bar yields to the screen but isn't shut off.
    /// </summary>
    [Theory]
    [InlineData(300, 200, Key.Up, "Screen")]
    [InlineData(-250, -250, Key.Right, "Screen")]
    [InlineData(-250, -250, Key.Up, "Bar")]
    public void The_top_bar_does_not_catch_arrows_that_are_meant_for_the_screen(int fromY, int toY, Key arrow, string next)
    {
        _test.Open<FocusModel>($"""
            button #From at=center+-500,{fromY}
            button #Screen at=center+0,{toY}
            box fill
              +aside isbar=true
              button #Bar at=center+-400,-330
            """);
        _test.Key(Key.Tab);
        _test.Key(arrow);
        Assert.Equal(next, Focused);
    }

    /// <summary>
    /// A spans -50 to 50 across and -24 to 24 down. Below at 60,60 begins at x 10, still under A,
    /// so Right stays. Near at 110,60 is wholly to the right but begins at 36, under the row, so
    /// Far in the row wins. With an empty row, a control 120 lower will do, and the nearer of two.
    /// It won't do if a control under A shares its row. A box is entered at its default: Upper and
    /// Main are equally far from A's height, 126 each. The bar's Menu is not entered at all.
    /// </summary>
    [Theory]
    [InlineData("button #A at=center\nbutton #Below at=center+60,60", "A")]
    [InlineData("button #A at=center\nbutton #Near at=center+110,60\nbutton #Far at=center+500,0", "Far")]
    // Mail
    [InlineData("button #A at=center\nbutton #Beside at=center+400,120", "Beside")]
    // Lobby: the nearer control in the row
    [InlineData("button #A at=center\nbutton #Near at=center+200,120\nbutton #Beside at=center+400,120", "Near")]
    // Characters
    [InlineData("button #A at=center\nbutton #Below at=center+20,60\nbutton #BesideIt at=center+400,60", "A")]
    // All screens
    [InlineData("button #A at=center\nbutton #Next at=center+200,0\nbox 200x300 at=center+450,0\n  button #Main at=top isdefault", "Next")]
    // Lobby: Play
    [InlineData("button #A at=center\nbox 200x300 at=center+450,0\n  button #Upper at=top\n  button #Main at=bottom isdefault", "Main")]
    [InlineData("button #A at=center+400,-200\nbox fill\n  +aside isbar=true\n  button #Menu at=center+560,-270", "A")]
    public void Right_stays_in_the_row_unless_something_is_clearly_beside_it(string lines, string next)
    {
        _test.Open<FocusModel>(lines);
        _test.Key(Key.Tab);
        _test.Key(Key.Right);
        Assert.Equal(next, Focused);
    }

    /// <summary>
    /// OnCard shares its centre with Card and still comes before Below, so a control on a card
    /// isn't jumped over. InPanel is nearer than Below, but its box begins at x 60, to the right of
    /// A's edge at 50, and so stands beside the way. Claim is 500 to the side of Tab, yet begins
    /// above the list, which would otherwise be entered first. In the winding row, Right is the
    /// next control further down.
    /// </summary>
    [Theory]
    // Modes
    [InlineData("button #Card 200x200 at=center\nbutton #OnCard at=center\nbutton #NextCard 200x200 at=center+250,0\nbutton #Below at=center+0,200", "OnCard")]
    // Custom room
    [InlineData("button #A at=center\nbox 100x400 at=center+110,0\n  button #InPanel at=center+0,80\nbutton #Below at=center+0,200", "Below")]
    // Trophies
    [InlineData("button #Tab at=center+-250,-250\nbutton #Claim at=center+250,-180 isdefault\nlist 600x300 at=center =List row=rows/card", "Claim")]
    // Levels
    [InlineData("list 600x500 at=center =List row=rows/path", "Right")]
    public void Down_jumps_over_nothing_and_avoids_panels_beside_the_way(string lines, string next)
    {
        // The records matter only to the layouts that contain a list; the others have nothing
        // bound to the field.
        _test.Open<FocusModel>(lines).List.Value = [new ListTests.Record("0"), new ListTests.Record("1")];
        _test.Key(Key.Tab);
        _test.Key(Key.Down);
        Assert.Equal(next, Focused);
    }

    [Fact]
    public void Right_stays_in_a_wide_list_until_its_end()
    {
        // Beside is placed at the height of Left: in a row 200 high, a button 48 high at the top
        // has its centre at -76. Right must still go to the list's own Right button, which is 152
        // lower, before the list may be left.
        var page = _test.Open<FocusModel>("list 600x200 at=center direction=kHorizontal =List row=rows/path\nbutton #Beside at=center+450,-76");
        page.List.Value = [new ListTests.Record("0")];
        Assert.Equal(["Left", "Right"], Press(Key.Tab, Key.Right));
    }

    // Levels
    [Fact]
    public void Arrows_follow_a_winding_path_to_its_end()
    {
        var page = _test.Open<FocusModel>("list 600x500 at=center =List row=rows/path\nbutton #Below at=center+250,300");
        page.List.Value = [new ListTests.Record("0"), new ListTests.Record("1")];
        // The second Left is that of the next row. The third comes from pressing Right, which
        // leads nowhere there, because the other end of the row is too far below; only Down
        // follows the path. The last two steps pass the second row's Right and leave the list for
        // Below.
        Assert.Equal(["Left", "Right", "Left", "Left", "Right", "Below"], Press(Key.Tab, Key.Down, Key.Down, Key.Right, Key.Down, Key.Down));
    }

    // Modes
    [Fact]
    public void Arrows_lead_from_card_to_card_or_between_the_controls_on_them()
    {
        _test.Open<FocusModel>("""
            button #Card 200x200 at=center
            button #OnCard at=center+0,60
            button #NextCard 200x200 at=center+250,0
            button #OnNextCard at=center+250,60
            button #Below at=center+250,200
            """);
        // From OnCard the edge of NextCard is 100 away and OnNextCard 150, yet Right goes from
        // control to control. Down enters the card's controls and Up leaves them for the card
        // itself.
        Assert.Equal(["Card", "OnCard", "OnNextCard", "NextCard"], Press(Key.Tab, Key.Down, Key.Right, Key.Up));
    }

    // Quests
    [Fact]
    public void Up_and_Down_go_from_button_to_button_and_pass_what_explains_a_row()
    {
        // Tab stands right above the Reward buttons, 500 to the left of the Claim buttons. Down
        // still goes to Claim0, because Reward is marked +aside and is only reached sideways.
        var page = _test.Open<FocusModel>("button #Tab at=center+-250,-200\nlist 600x300 at=center =List row=rows/quest");
        page.List.Value = [new ListTests.Record("0"), new ListTests.Record("1"), new ListTests.Record("2")];
        _test.Key(Key.Tab);
        var passed = new List<string?>();
        foreach (var arrow in (Key[])[Key.Down, Key.Left, Key.Down, Key.Down, Key.Left, Key.Up, Key.Down])
        {
            _test.Key(arrow);
            // The rows repeat the same control names, so the text of the row is added to tell them
            // apart. Outside a list the row is null and adds nothing.
            passed.Add($"{Focused}{_test.Focused?.Object.FindAbove<ListTests.RowItem>()?.Text.Text}");
        }
        // Down from Reward0 leads to Claim1, not to Reward1 beneath it. The last Down goes to
        // Claim2 although Up came from Reward2, so what is aside is not returned to by the
        // opposite arrow either.
        Assert.Equal(["Claim0", "Reward0", "Claim1", "Claim2", "Reward2", "Claim1", "Claim2"], passed);
    }

    // Training
    [Fact]
    public void Left_leads_back_to_the_chosen_row()
    {
        var page = _test.Open<FocusModel>("button #Start at=center+450,0\nlist 600x300 at=center =List row=rows/quest");
        page.List.Value = [new ListTests.Record("0"), new ListTests.Record("1"), new ListTests.Record("2")];
        _test.Key(Key.Tab);
        foreach (var arrow in (Key[])[Key.Left, Key.Up, Key.Up])
            _test.Key(arrow);
        // The focus is on the first row's Claim at this point, and that button is marked as
        // chosen. The arrows after it leave the list from a lower row, so the way back and the
        // choice point to different rows.
        _test.Focused!.Object.Get<Selectable>()!.IsChosen = true;
        foreach (var arrow in (Key[])[Key.Down, Key.Down, Key.Right])
            _test.Key(arrow);
        Assert.Equal("Start", Focused);
        // The opposite arrow would lead to the row that was left last. The chosen one has
        // precedence, so the focus lands on Claim0.
        _test.Key(Key.Left);
        Assert.Equal("Claim0", $"{Focused}{_test.Focused?.Object.FindAbove<ListTests.RowItem>()?.Text.Text}");
    }

    [Fact]
    public void Right_turns_to_the_next_page_and_its_button()
    {
        // A row is as wide as the list, so the second one begins 40 beyond the window's edge and
        // is out of sight until the list turns. Its Reward comes first from the left but is
        // +aside, so the second Right ends on Claim1.
        var page = _test.Open<FocusModel>("list 600x60 at=center direction=kHorizontal gap=40 padding=0 snap =List row=rows/quest");
        page.List.Value = [new ListTests.Record("0"), new ListTests.Record("1")];
        _test.Key(Key.Tab);
        _test.Key(Key.Right);
        Assert.Equal("Claim", Focused);
        _test.Key(Key.Right);
        Assert.Equal("Claim1", $"{Focused}{_test.Focused?.Object.FindAbove<ListTests.RowItem>()?.Text.Text}");
    }

    // Shop
    [Fact]
    public void Up_and_Down_lead_to_the_open_tab()
    {
        // The toggles have their centres at x -150, 0 and 150. First is the nearest to Above and
        // stands straight over Page, so a rule that goes by distance alone would choose it both
        // times. Select counts from zero and opens Third.
        _test.Open<FocusModel>("""
            button #Above at=center+-250,-250
            toggles at=center+0,-150 400x50 =Tabs
              toggle #First at=left 100x50
              toggle #Second at=center 100x50
              toggle #Third at=right 100x50
            button #Page at=center+-150,0
            """).Tabs.Select(2);
        _test.Key(Key.Tab);
        var passed = new List<string?>();
        foreach (var arrow in (Key[])[Key.Down, Key.Left, Key.Down, Key.Up])
        {
            _test.Key(arrow);
            passed.Add(Focused);
        }
        // Left moves the focus to Second without opening it. Up from Page therefore goes to Third,
        // which is still open, and not to the tab that was left.
        Assert.Equal(["Third", "Second", "Page", "Third"], passed);
    }

    [Fact]
    public void The_focus_begins_at_the_open_tab()
    {
        _test.Open<FocusModel>("""
            toggles at=center+0,-150 400x50 =Tabs
              toggle #First at=left 100x50
              toggle #Second at=center 100x50
            button #Page at=center+-150,0
            """).Tabs.Select(1);
        // Nothing has the focus yet, so this arrow only places it, at the open tab and not at the
        // first control.
        _test.Key(Key.Down);
        Assert.Equal("Second", Focused);
    }

    // Purchase
    [Theory]
    [InlineData("", "Card")]
    [InlineData("\n  +aside", "First")]
    public void Down_leads_to_the_next_step_only_past_what_costs_something(string token, string next)
    {
        // The two buttons share 500 less the gap of 20, so each is 240 wide and Card spans 10 to
        // 250. Turn at x 200 stands right above it, and Down leads there. Marked +aside, Card is
        // passed over in favour of First, the default.
        _test.Open<FocusModel>($"button #Turn at=center+200,-150\nhbox 500x200 at=center gap=20\n  button #First isdefault=true grow\n  button #Card grow{token}");
        _test.Key(Key.Tab);
        _test.Key(Key.Down);
        Assert.Equal(next, Focused);
    }

    // Cores
    [Fact]
    public void Right_enters_a_card_at_its_main_button()
    {
        // Both small buttons lie on the card. Dust is nearer to its centre, 180 against 220, but
        // is +aside, so Right enters at Get.
        _test.Open<FocusModel>("""
            button #Card 600x110 at=center
            button #Get at=center+220,-24
            button #Dust at=center+180,28
              +aside
            """);
        _test.Key(Key.Tab);
        _test.Key(Key.Right);
        Assert.Equal("Get", Focused);
        // Being aside doesn't put Dust out of reach; an arrow from the button next to it still
        // leads there.
        _test.Key(Key.Down);
        Assert.Equal("Dust", Focused);
    }

    [Fact]
    public void Arrows_enter_a_list_from_wherever_its_window_is()
    {
        // The only card is 180 wide and lies at the left end of a window 1000 wide, far from the
        // way between Tab and Below. Down must count the whole window as the thing that is next,
        // and not jump from Tab to Below.
        var page = _test.Open<FocusModel>("""
            button #Tab 200x50 at=center+400,-200
            list 1000x200 at=center direction=kHorizontal =List row=rows/card
            button #Below 200x50 at=center+400,200
            """);
        page.List.Value = [new ListTests.Record("0")];
        _test.Key(Key.Tab);
        _test.Key(Key.Down);
        Assert.Equal("Card", Focused);
    }

    // Skills
    [Fact]
    public void Left_leads_from_a_long_list_to_its_open_tab()
    {
        var page = _test.Open<FocusModel>("""
            toggles at=top+0,20 400x50 =Tabs
              toggle #First at=left 100x50
              toggle #Second at=right 100x50
            list 200x300 at=center =List row=rows/card
            """);
        page.Tabs.Select(1);
        page.List.Value = [.. Enumerable.Range(0, 20).Select(index => new ListTests.Record($"{index}"))];
        // Ten records now lie above the window, so the tabs can't be reached by Up without passing
        // them.
        page.List.JumpDataIndex(10);
        _test.Key(Key.Tab);
        _test.Key(Key.Down);
        Assert.Equal("Card", Focused);
        // Second stands to the right of the list, whose edge is at 100. Left leads to it all the
        // same, because it is the open tab.
        _test.Key(Key.Left);
        Assert.Equal("Second", Focused);
    }

    // Quests
    [Fact]
    public void Left_leads_from_a_list_to_its_open_tab_and_not_to_a_nearer_one()
    {
        // First has its centre at -550 and Second at 550, so First is the one that really lies to
        // the left of the list. Only the open tab explains why Left ends on Second.
        var page = _test.Open<FocusModel>("""
            toggles at=center+0,-200 1200x50 =Tabs
              toggle #First at=left 100x50
              toggle #Second at=right 100x50
            list 200x300 at=center =List row=rows/card
            """);
        page.Tabs.Select(1);
        page.List.Value = [new ListTests.Record("0")];
        Assert.Equal(["First", "Card", "Second"], Press(Key.Tab, Key.Down, Key.Left));
    }

    [Fact]
    public void Arrows_that_come_and_go_within_a_slow_frame_count()
    {
        _test.Open<FocusModel>("button #A at=center+-300,0 isdefault\nbutton #B at=center+-100,0\nbutton #C at=center+100,0\nbutton #D at=center+300,0");
        _test.Key(Key.Tab);
        // Press and release arrive in one call, so whoever asked only which keys are down at the
        // end of the frame would see nothing.
        InputEvent[] tap = [new KeyEvent(Key.Right, IsDown: true), new KeyEvent(Key.Right, IsDown: false)];
        _test.Tell(tap);
        Assert.Equal("B", Focused);
        // Two whole taps at once have to count as two steps, from B over C to D.
        _test.Tell([.. tap, .. tap]);
        Assert.Equal("D", Focused);
    }

    /// <summary>
    /// In the first case the button is on the screen, but the images catch what hits its middle and
    /// a strip from 21 to 41 below it. In the second it lies 200 above the top edge. Assert.Single
    /// also demands that the judge finds no further flaw.
    /// </summary>
    [Theory]
    [InlineData("button 300x90 #Ok at=center\nimage 20x20 at=center hit=true\nimage 300x20 at=center+0,31 hit=true", "takes no focus")]
    [InlineData("button #Ok at=top+0,-200", "can't be seen")]
    public void The_judge_names_what_is_out_of_reach(string lines, string flaw) =>
        Assert.Contains(flaw, Assert.Single(Reach.FindFlaws(_test.Open<FocusModel>(lines).Object)));

    /// <summary>
    /// Rows of rows/text hold no control, so the list itself has the focus while Down scrolls it.
    /// Rows of rows/card hold Card and Buy, and the focus goes through them. Both must show the
    /// last record before Down leads out, with and without snapping.
    /// </summary>
    [Theory]
    [InlineData("rows/text", "", "List")]
    [InlineData("rows/text", "snap", "List")]
    [InlineData("rows/card", "", "Buy")]
    [InlineData("rows/card", "snap", "Buy")]
    public void A_list_is_read_to_its_end_and_then_left(string row, string tokens, string last)
    {
        var page = _test.Open<FocusModel>($"button #Above at=top isdefault\nlist 200x300 at=center =List row={row} {tokens}\nbutton #Below at=bottom");
        page.List.Value = [.. Enumerable.Range(0, 20).Select(index => new ListTests.Record($"{index}"))];
        var (list, passed) = (_test.Find<JOVScrollView>("List"), new List<string?>());
        // The limit ends the loop if the focus gets stuck; the comparison below then fails instead
        // of the test hanging. Twenty cards with two stops each need about 40 presses.
        while (Focused != "Below" && passed.Count < 60)
        {
            _test.Key(Key.Down);
            // Gives the list time to scroll before the next key, so the steps don't depend on a
            // row that is still moving in.
            _test.Run(0.3f);
            passed.Add(Focused);
        }
        // The last but one stop must be in the list and the last one Below, with the list showing
        // index 19, the last of 20 records.
        Assert.Equal((last, "Below", 19), (passed[^2], passed[^1], list.EndDataIndex));
        // Exactly 20 means that no card's button was skipped or visited twice.
        Assert.Equal(last == "Buy" ? 20 : 0, passed.Count(name => name == "Buy"));
    }

    [Fact]
    public void A_control_that_is_used_up_hands_the_focus_to_its_neighbour()
    {
        var page = _test.Root.Open<FocusModel>(UISlotType.kShop_Main);
        // The handler disables the very button that has the focus, so the focus must move on by
        // itself. Near is closer to Ok than Far.
        page.Ok.Value = () => page.Ok.Enable = false;
        _test.Hands = Hands.Keys;
        _test.Click("Ok");
        _test.Run(0.2f);
        Assert.Equal("Near", Focused);
    }

    [Fact]
    public void A_disabled_button_that_says_why_is_reached_by_arrows_only()
    {
        var reasons = 0;
        var page = _test.Root.Open<FocusModel>(UISlotType.kShop_Main);
        page.Ok.Enable = false;
        _test.Key(Key.Tab);
        _test.Key(Key.Down);
        _test.Key(Key.Down);
        // The second Down finds nothing to go to: Ok is disabled and has no handler that could
        // give a reason.
        Assert.Equal("Near", Focused);
        // With Refused set, the disabled button can be reached, and Return calls Refused instead
        // of Value.
        page.Ok.Refused = () => reasons++;
        _test.Key(Key.Down);
        _test.Key(Key.Return);
        Assert.Equal(("Ok", 1), (Focused, reasons));
        // This press goes to Value, which disables the button again. The count stays at 1, and the
        // focus stays on Ok, because it still has a reason to tell; without one it would go to a
        // neighbour.
        page.Ok.Enable = true;
        page.Ok.Value = () => page.Ok.Enable = false;
        _test.Key(Key.Return);
        Assert.Equal(("Ok", 1), (Focused, reasons));
    }

    [Fact]
    public void The_Enter_that_presses_a_reply_button_does_not_end_the_writing()
    {
        // Return presses the default button, whose handler moves the writing into the field. Taken
        // for the field's own Enter, the same key would end the writing at once, and the typed
        // text would go nowhere.
        var page = _test.Open<FocusModel>("button at=top isdefault =Ok\ninput 300x46 at=center =Reply\n  +look\n  text .TextComponent fill");
        page.Ok.Value = () => page.Reply.SetFocus!();
        _test.Key(Key.Return);
        _test.Type("Thanks");
        Assert.Equal("Thanks", _test.Find<Engine.Ui.InputField>("Reply").Text);
    }

    [Fact]
    public void Typing_on_a_field_with_the_focus_ring_writes_over_its_text()
    {
        var page = _test.Open<FocusModel>("input 300x46 at=center =Reply\n  +look\n  text .TextComponent fill\nbutton #Dice at=center+300,0 isdefault");
        page.Reply.Value = "HappyFox";
        _test.Key(Key.Left);
        _test.Key(Key.Left);
        // The ring is on the field, but InputField.Focused is null, so nobody is writing in it
        // yet.
        Assert.Equal(("Reply", null), (Focused, Engine.Ui.InputField.Focused));
        // The text itself starts the writing and replaces "HappyFox" as a whole; it isn't
        // appended. The result is read from the model, so it has also found its way back there.
        _test.Tell(new TextEvent("Mila"));
        Assert.Equal("Mila", page.Reply.Value);
    }

    [Fact]
    public void A_form_is_filled_in_by_keys_alone()
    {
        _test.Open<FocusModel>("""
            input 300x46 at=center+0,-200 =Reply
              +look
              text .TextComponent fill
            input #Words 300x120 multiline at=center+0,-80 =Words
              +look
              text .TextComponent fill
            button #Choice at=center+-100,40
            hbox 300x50 at=center+0,120
              button #Back iscancel=true
              button #Next w=200 isdefault=true
            """);
        // Tab goes straight into writing, so no Return is needed before typing.
        _test.Key(Key.Tab);
        _test.Type("Ben");
        // In a field of one line, Down has no line to move to and leaves it. The next field gets
        // the ring only, and Return then begins the writing.
        _test.Key(Key.Down);
        Assert.Equal(("Words", null), (Focused, Engine.Ui.InputField.Focused));
        _test.Key(Key.Return);
        _test.Type("first");
        // In a multiline field, Return makes a new line and doesn't end the writing.
        _test.Key(Key.Return);
        _test.Type("second");
        // With two lines written, Up moves within the text. The first Down then returns to the
        // second line, and only the next one leaves the field.
        _test.Key(Key.Up);
        Assert.NotNull(Engine.Ui.InputField.Focused);
        _test.Key(Key.Down);
        _test.Key(Key.Down);
        Assert.Equal("Choice", Focused);
        // Choice stands above Back, but the row is entered at its default, Next.
        _test.Key(Key.Down);
        Assert.Equal("Next", Focused);
        _test.Key(Key.Left);
        Assert.Equal("Back", Focused);
    }

    [Fact]
    public void A_key_holds_a_button_for_as_long_as_it_is_down()
    {
        var log = new List<string>();
        var button = _test.Open<FocusModel>("hold at=center peeks=false =Ok").Ok;
        (button.OnPointerDown, button.OnPointerHold, button.OnPointerUp) = (() => log.Add("down"), () => log.Add("hold"), () => log.Add("up"));
        _test.Hands = Hands.Pad;
        _test.Press("Ok");
        _test.Run(1);
        // One second of holding tells "down" once and "hold" once; "up" must wait for the release.
        Assert.Equal(["down", "hold"], log);
        _test.Release();
        Assert.Equal("up", log[^1]);
    }
}

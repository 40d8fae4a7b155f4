/*
 * Plays a user of the keyboard and checks which control has the focus after keys, clicks, windows
 * and changes of the screen. Open builds the screens from a template, fills the list and turns the
 * focus display on; tests then press keys and compare the names of focused controls. LeadOn stands
 * for a screen that sends the player to the next step, from which Escape may lead back. Show waits
 * until the change has taken effect, while Set doesn't and so suits click handlers.
 */
using Kiv.Client.Ui;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Client.Tests.Ui;

/// <summary>Tests where the focus begins, and where it returns to. A comment names the screen that needs the tested rule.</summary>
public sealed class FocusReturnTests : IDisposable
{
    /// <summary>
    /// The styles give buttons, holds and toggles a size and a look, so the templates below need to
    /// state just names and places. The rows differ in height and in their controls, as the rules
    /// for lists depend on both.
    /// </summary>
    private readonly UiTest _test = new(
        ("ui/styles", "button 100x48\n  +look\nhold 100x48\n  +look\ntoggle 100x48\n  +look"),
        ("rows/card", "template RowItem 180x90\nbutton #Card 180x90\n  text .Text fill"),
        ("rows/offer", "template RowItem 600x100\nbutton #Card 600x100\nbutton #Price at=right\n  +aside\ntext .Text 100x50 at=center"),
        ("rows/quest", "template RowItem 600x150\nbutton #Claim at=top-right\ntext .Text 100x50 at=center"),
        ("rows/tall", "template RowItem 600x600\nbutton #Left at=center+-100,0\nbutton #Right at=center+100,0\ntext .Text 100x50 at=bottom"));

    /// <summary>
    /// Counts presses of the Back button. Escape either moves the focus back or presses Back, and
    /// this number tells which.
    /// </summary>
    private int _backs;

    public sealed class ScreensModel : ProxyData
    {
        public readonly ButtonField Tip = new();
        public readonly ToggleGroupField Tabs = new();
        public readonly ItemDataListField List = new();
        public readonly MiniPopupField Menu = new();
    }

    /// <summary>
    /// Null if nothing is focused.
    /// </summary>
    private string? Focused => _test.Focused?.Object.Name;

    /// <summary>The focused control, with the text of its row.</summary>
    private string FocusedInList => $"{Focused}{_test.Focused?.Object.FindAbove<ListTests.RowItem>()?.Text.Text}";

    public void Dispose() => _test.Dispose();

    /// <summary>Opens screens for a player who uses the keys. Each box at the top is a screen of its own.</summary>
    private ScreensModel Open(string lines, int rows = 0)
    {
        // Runs in a fixed order: build the screen, fill the list, let the rows appear, then show
        // the focus, so that it is chosen among controls that exist.
        var model = _test.Open<ScreensModel>(lines);
        // Buttons and other controls at the top stay plain children. The rest get a canvas each,
        // so that they count as separate screens.
        foreach (var screen in model.Object.Children.Where(static child => child.Get<Selectable>() == null))
            screen.Add<Canvas>();
        // The text of a row is its index, which makes names such as "Price1" for the price in the
        // second row.
        model.List.Value = [.. Enumerable.Range(0, rows).Select(static index => new ListTests.Record($"{index}"))];
        _test.Run();
        EventSystem.Current!.ShowsFocus = true;
        _test.Run(0.5f);
        return model;
    }

    private void Set(string part, bool isShown) => _test.Find<UiRect>(part).Object.ActiveSelf = isShown;

    /// <summary>Shows or hides a part of the screen, and waits until presses on it count.</summary>
    private void Show(string part, bool isShown = true)
    {
        Set(part, isShown);
        _test.Run(0.5f);
    }

    private void On(string button, Action click) => _test.Find<Button>(button).Clicked += click;

    private void LeadOn(string control) => EventSystem.Current!.LeadOn(_test.Find<UiRect>(control).Object);

    /// <summary>Presses the keys, and returns the name of the focused control after each.</summary>
    private List<string?> Press(params Key[] keys)
    {
        // A pause after each key lets the focus settle before its name is noted.
        var passed = new List<string?>();
        foreach (var key in keys)
        {
            _test.Key(key);
            _test.Run(0.2f);
            passed.Add(Focused);
        }
        return passed;
    }

    private void MoveTo(string control)
    {
        // Compares with the row's text included, so "Claim1" finds one certain row. The limit of
        // 20 steps turns a control that Tab can't reach into a failure instead of an endless loop.
        for (var steps = 0; FocusedInList != control; steps++)
        {
            Assert.True(steps < 20, $"Tab leads to {control}");
            _test.Key(Key.Tab);
        }
    }

    /// <summary>
    /// Prepares the screen shared by several tests: a choice, a next step, a cancel button and a
    /// hidden popup that covers everything. It ends with the focus on Skill and no press of Back.
    /// </summary>
    private void OpenSkills()
    {
        Open("""
            box #Page fill
              button #Back at=top-left iscancel=true
              button #Skill at=center+-200,0
              button #Slot at=center+200,0
            box #Popup fill
              image fill hit=true
              button #Ok at=center
            """);
        Show("Popup", false);
        On("Back", () => _backs++);
        Press(Key.Left);
        Assert.Equal("Skill", Focused);
    }

    // Skills
    [Fact]
    public void Escape_leads_from_the_next_step_back_to_the_choice_unless_the_player_has_gone_on()
    {
        OpenSkills();
        On("Skill", () => LeadOn("Slot"));
        // Return on Skill leads on to Slot. The first Escape undoes that step, and Back isn't
        // pressed until the second.
        Assert.Equal(["Slot", "Skill"], Press(Key.Return, Key.Escape));
        Assert.Equal(0, _backs);
        Press(Key.Escape);
        Assert.Equal(1, _backs);
        // Here the player walks back to Skill with the arrow. The step is used up by that, so
        // Escape leaves the page at once.
        Assert.Equal(["Slot", "Skill", "Skill"], Press(Key.Return, Key.Left, Key.Escape));
        Assert.Equal(2, _backs);
        // Pressing Slot itself means that the player has gone on, so there is no way back to the
        // choice either.
        Assert.Equal(["Slot", "Slot", "Slot"], Press(Key.Return, Key.Return, Key.Escape));
        Assert.Equal(3, _backs);
        MoveTo("Skill");
        Press(Key.Return);
        // The control to return to is gone. Escape then must not move the focus into nothing, but
        // press Back.
        Show("Skill", false);
        Press(Key.Escape);
        Assert.Equal(("Slot", 4), (Focused, _backs));
    }

    // Skills: a window shows the new skill. Cores: the game waits for the server.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Escape_leads_back_to_the_choice_also_after_a_window_or_a_wait(bool hasWindow)
    {
        OpenSkills();
        // Without Ok the popup is a mere cover with no control, which is how a wait looks to the
        // player.
        Show("Ok", hasWindow);
        On("Skill", () => Set("Popup", true));
        On("Ok", () =>
        {
            Set("Popup", false);
            LeadOn("Slot");
        });
        Press(Key.Return);
        if (hasWindow)
            Press(Key.Return);
        else
        {
            // The screen leads on while the cover is still up. The step has to be remembered until
            // the cover goes, and so does the choice it came from.
            LeadOn("Slot");
            Show("Popup", false);
        }
        Assert.Equal("Slot", Focused);
        Assert.Equal(["Skill"], Press(Key.Escape));
        // Escape has moved the focus in both cases and hasn't pressed Back.
        Assert.Equal(0, _backs);
    }

    // Training: the lesson that is next has the focus only until the screen leads on to Start.
    [Fact]
    public void Escape_leaves_a_screen_that_has_led_on_by_itself()
    {
        Open("button #Back at=top-left iscancel=true\nbutton #Lesson at=center+-200,0\nbutton #Start at=center+200,0");
        On("Back", () => _backs++);
        Assert.Equal("Lesson", Focused);
        // The player has pressed nothing on Lesson, so there is no choice to return to, and Escape
        // goes straight to Back.
        LeadOn("Start");
        Press(Key.Escape);
        Assert.Equal(("Start", 1), (Focused, _backs));
    }

    // Skills
    [Fact]
    public void After_a_click_Escape_leads_back_at_once()
    {
        OpenSkills();
        On("Skill", () => LeadOn("Slot"));
        Press(Key.Return);
        // A click with the pointer drops the remembered step, even though it hits the very control
        // the screen has led to.
        _test.Click("Slot");
        Press(Key.Escape);
        Assert.Equal(1, _backs);
    }

    // Skills
    [Fact]
    public void After_a_window_the_focus_returns_to_the_next_step_that_has_opened_it()
    {
        OpenSkills();
        On("Skill", () => LeadOn("Slot"));
        On("Slot", () => Set("Popup", true));
        // Two steps are open now: Skill led to Slot, and Slot opened the popup. Closing it has to
        // return to Slot and not to Skill, where the chain began.
        Assert.Equal(["Slot", "Ok"], Press(Key.Return, Key.Return));
        Show("Popup", false);
        Assert.Equal("Slot", Focused);
    }

    // Lobby and shop
    [Fact]
    public void Only_another_page_takes_the_focus_from_the_bar_and_it_returns_there_with_the_first_page()
    {
        var tips = 0;
        // The order matters: Offer lies below Lobby and covers nothing, Shop covers both with a
        // picture that takes hits, and Bar stays on top of them all.
        var page = Open("""
            box #Offer fill
              button #Look at=bottom-left
            box #Lobby fill
              button #Play at=bottom-right isdefault=true
            box #Shop fill
              image fill hit=true
              button #Card at=center
            box #Bar fill
              +aside isbar=true
              hold #Money at=top =Tip
            """);
        page.Tip.OnPointerHold = () => tips++;
        Show("Offer", false);
        Show("Shop", false);
        MoveTo("Money");
        Show("Offer");
        _test.Run(2);
        // Resting on Money opens its tooltip once. A second tip would mean that the focus had left
        // and come back when Offer appeared.
        Assert.Equal(("Money", 1), (Focused, tips));
        Show("Shop");
        // Shop covers the page behind it, so it counts as another page and takes the focus, though
        // the bar is still visible.
        Assert.Equal("Card", Focused);
        Show("Shop", false);
        Assert.Equal("Money", Focused);
    }

    // Chat: the ready-made sentences. Lobby: the menu in the top bar.
    [Theory]
    [InlineData("")]
    [InlineData(" isbar=true")]
    public void The_focus_moves_into_a_menu_and_back_to_its_button(string token)
    {
        var page = Open($"""
            button #Play at=bottom isdefault=true
            box fill
              +aside{token}
              button #Open at=top-left
              box #Menu 200x200 at=top-right
                +mini =Menu
                image fill hit=true
                button #Settings at=top
                button #Help at=bottom
            """);
        Show("Menu", false);
        page.Menu.Value = () => Set("Menu", false);
        On("Open", () => Set("Menu", true));
        MoveTo("Open");
        // Return opens the menu and the focus goes to its first button. Escape closes the menu
        // through its field and gives the focus back to Open, as no cancel button is there to
        // press.
        Assert.Equal(["Settings", "Help", "Open"], Press(Key.Return, Key.Down, Key.Escape));
    }

    // Pass: an explanation without controls
    [Fact]
    public void Enter_on_another_control_closes_an_explanation()
    {
        var page = Open("button #Claim at=center+-200,0\nbox #Menu 200x200 at=center+200,0\n  +mini =Menu\n  image fill hit=true");
        page.Menu.Value = () => Set("Menu", false);
        // Claim has no action of its own, so the menu can be closed only by its own reaction to
        // the key.
        Press(Key.Return);
        Assert.False(_test.Find<UiRect>("Menu").Object.IsActive);
    }

    [Theory]
    // Windows
    [InlineData("button #Explain at=center+-200,0\n  +aside\nbutton #Back at=center iscancel=true\nbutton #Next at=center+200,0", "Next")]
    // Lists that open in the middle
    [InlineData("list 200x200 at=center =List row=rows/card", "Card1")]
    public void The_focus_begins_at_the_first_control_that_leads_on_and_is_well_visible(string lines, string first)
    {
        // Keeps the focus from being chosen while the list is still being filled and scrolled.
        EventSystem.Current!.ShowsFocus = false;
        var page = _test.Open<ScreensModel>(lines);
        if (_test.Canvas.FindName("List") != null)
        {
            page.List.Value = [.. Enumerable.Range(0, 5).Select(static index => new ListTests.Record($"{index}"))];
            _test.Run();
            // The rows are 90 high, so after scrolling by 70 just about 20 of the first one can be
            // seen. The focus has to begin at the second, Card1.
            _test.Find<JOVScrollView>("List").ScrollPosition = 70;
            _test.Run();
        }
        EventSystem.Current.ShowsFocus = true;
        _test.Run(0.2f);
        Assert.Equal(first, FocusedInList);
    }

    // Rooms: the controls appear one after another
    [Fact]
    public void The_focus_moves_on_to_a_main_button_that_appears_later_but_not_from_the_next_step()
    {
        Open("button #First at=center+-200,0\nbutton #Second at=center\nbutton #Main at=center+200,0 isdefault=true");
        Show("Main", false);
        // Open has already chosen a focus while Main was visible. Forgetting it lets the choice
        // start afresh without Main.
        EventSystem.Current!.ForgetFocus();
        _test.Run(0.2f);
        Assert.Equal("First", Focused);
        Show("Main");
        // First had the focus merely because nothing better was there, so the main button may take
        // it.
        Assert.Equal("Main", Focused);
        Show("Main", false);
        // This time the screen itself has led to First, so the main button must not draw the focus
        // away when it appears.
        LeadOn("First");
        Show("Main");
        Assert.Equal("First", Focused);
    }

    // Rewards
    [Fact]
    public void An_arrow_back_to_the_first_control_opens_its_tooltip()
    {
        var tips = 0;
        Open("hold #First at=center+-200,0 =Tip\nbutton #Second at=center+200,0").Tip.OnPointerHold = () => tips++;
        _test.Run(2);
        // The focus has rested on First for two seconds, but nobody has moved it there, so no
        // tooltip opens.
        Assert.Equal(("First", 0), (Focused, tips));
        // The player now reaches the same control by key, and that does open it.
        Press(Key.Right, Key.Left);
        _test.Run(2);
        Assert.Equal(("First", 1), (Focused, tips));
    }

    // Shop
    [Fact]
    public void After_a_click_Enter_presses_the_main_button()
    {
        var pressed = new List<string>();
        Open("button #Card at=center+-200,0\nbutton #Buy at=center+200,0 isdefault=true");
        On("Card", () => pressed.Add("Card"));
        On("Buy", () => pressed.Add("Buy"));
        _test.Click("Card");
        // Enter goes to the main button and not to Card, which was clicked last: a click doesn't
        // leave the keyboard focus on its target.
        Press(Key.Return);
        Assert.Equal(["Card", "Buy"], pressed);
    }

    [Theory]
    // Lobby: another button stands in the place of the day's gift, and the next Enter starts no match
    [InlineData("button #Other at=center+-200,0\nbutton #Used at=center\nbutton #New at=center\nbutton #Main at=center+200,0 isdefault=true", "New")]
    // Windows: one main button follows the other
    [InlineData("button #Used at=center isdefault=true\nbutton #New at=center\nbutton #Main at=center+200,0 isdefault=true", "Main")]
    // Cards with a reward: the card itself is no next step
    [InlineData("button #Card 300x200 at=center\nbox 300x200 at=center\n  button #Used at=center\nbutton #New at=top\nbutton #Main at=bottom isdefault=true", "Main")]
    // Mail: another Enter on a closed tab would lead to another page
    [InlineData("toggles at=center+0,-60 400x50 =Tabs\n  toggle #Open at=left 100x50\n  toggle #Closed at=right 100x50\nbutton #Used at=center+150,0\nbutton #New at=bottom", "Open")]
    public void The_focus_moves_from_a_used_up_control_to_the_next_step(string lines, string next)
    {
        // The lines are indented one level deeper to become children of the box. Select(0) opens
        // the first tab where a case has toggles; in the others the group has none.
        Open($"box fill\n  {lines.Replace("\n", "\n  ")}").Tabs.Select(0);
        Show("New", false);
        On("Used", () =>
        {
            // Used disappears and New appears within the same click, so the focus loses its
            // control and has to be placed anew.
            Set("Used", false);
            Set("New", true);
        });
        MoveTo("Used");
        Press(Key.Return);
        Assert.Equal(next, Focused);
    }

    // Shop
    [Fact]
    public void After_a_purchase_the_focus_stays_in_its_row_and_does_not_move_to_another_price()
    {
        const string Lines = """
            box #Page fill
              list 600x350 at=center =List row=rows/offer
            box #Popup fill
              image fill hit=true
              button #Ok at=center
            """;
        var page = Open(Lines, rows: 3);
        Show("Popup", false);
        MoveTo("Price1");
        Show("Popup");
        Show("Popup", false);
        // The popup had no link to the row. The focus finds its way back to the same price by
        // itself.
        Assert.Equal("Price1", FocusedInList);

        // The screen is created again behind the window.
        page.Object.Destroy();
        Open(Lines, rows: 3);
        Show("Popup", false);
        // The old buttons are destroyed, so the place can't be remembered as an object. The new
        // control with the same name in the same row has to be found.
        Assert.Equal("Price1", FocusedInList);

        var price = _test.Focused!.Object.Get<Button>()!;
        // The price can't be bought twice. The focus falls back to the card in the same row, as a
        // price in the next row would invite a purchase by mistake with another Enter.
        price.Clicked += () => price.Interactable = false;
        Press(Key.Return);
        Assert.Equal("Card1", FocusedInList);
    }

    // Quests
    [Fact]
    public void After_a_claim_the_focus_moves_to_the_next_one()
    {
        Open("box fill\n  button #Main at=bottom isdefault=true\n  list 600x450 at=center =List row=rows/quest", rows: 3);
        MoveTo("Claim1");
        // The inner Focused is read during the click, while Claim1 still has the focus, so this is
        // the button that hides itself.
        _test.Focused!.Object.Get<Button>()!.Clicked += () => _test.Focused!.Object.ActiveSelf = false;
        Press(Key.Return);
        // Another open claim in the list comes before the main button, and the search finds the
        // first row.
        Assert.Equal("Claim0", FocusedInList);
    }

    // Quests and levels
    [Theory]
    [InlineData("rows/quest", "Claim1", true)]
    [InlineData("rows/tall", "Right0", false)]
    public void A_list_shows_the_whole_row_of_the_focus_and_rests_if_the_row_is_too_high(string row, string next, bool scrolls)
    {
        Open($"list 600x220 at=center =List row={row}", rows: 3);
        var list = _test.Find<JOVScrollView>("List");
        // The buttons of the first row stand at about 300 of its 600. Scrolled by 200, the list
        // shows 200 to 420 and has them in view from the start.
        if (!scrolls)
            list.ScrollPosition = 200;
        _test.Run(0.2f);
        // Read after a pause, so that a later difference comes from the key and not from scrolling
        // that was still going on.
        var before = list.ScrollPosition;
        Press(scrolls ? Key.Down : Key.Right);
        Assert.Equal(next, FocusedInList);
        Assert.Equal(scrolls, list.ScrollPosition != before);
        // A row of 150 fits into the 220 of the list and must be seen whole. A row of 600 can't,
        // so it fills the list, and scrolling would gain nothing.
        Assert.Equal(scrolls ? 150 : 220, _test.Focused!.Object.FindAbove<ListTests.RowItem>()!.Object.Get<UiRect>()!.GetSeenArea().Height, 1f);
    }
}

/*
 * Drives pages with clicks, wheel, drags and keys, and checks how controls behave when they meet
 * popups, layouts, lists and animations. Tests either open a slot from the Slots table, which
 * brings its template and background, or open a layout written on the spot. Handlers on PageModel
 * write into _log, so a test can compare what was called and in which order. Changes to a page are
 * usually followed by Run, because layout, scrolling and motion need time to pass.
 */
using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Text;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Client.Tests.Ui;

/// <summary>Tests controls in combination: under popups, inside layouts, and with mouse and keys in turn.</summary>
public sealed class InteractionTests : IDisposable
{
    /// <summary>
    /// A line gives the slot, its template and its options. The shop brings the lobby background
    /// with it, and slots that aren't listed can't be opened.
    /// </summary>
    private const string Slots = """
        kGlobal_MessageBox test/box popup
        kShop_Main test/shop bg=kBackground_Lobby
        kBackground_Lobby test/plain
        kGlobal_Network_OkMessageBox test/shade popup
        """;

    private readonly List<string> _log = [];
    /// <summary>
    /// The message box has a default and a cancel button for Return and Escape to answer, and Lost,
    /// which lies 200 above the top edge for the driver to miss. The shade is an image over the
    /// whole screen without any control.
    /// </summary>
    private readonly UiTest _test = new(
        ("ui/styles", "button h=48\n  +look\nlist\n  scrollbar .ScrollBar w=16 at=right fill=0"), ("ui/slots/all", Slots), ("test/plain", "node #Plain"),
        ("test/shade", "template PageModel\nimage fill hit=true"),
        ("test/shop", "template PageModel\nbutton 200x48 at=top =Ok\nslider 200x30 at=bottom =Volume\n  image fill hit=true"),
        ("test/box", "template PageModel\nbutton 200x48 at=left =Ok isdefault\nbutton 200x48 at=right =Cancel iscancel\nbutton #Lost 200x48 at=top+0,-200"),
        ("rows/row", "template RowItem 180x50\ntext .Text fill"), ("rows/page", "template RowItem 180x300\ntext .Text fill"));

    /// <summary>
    /// Serves all templates and layouts here; each binds only the fields it names with =.
    /// </summary>
    public sealed class PageModel : ProxyData
    {
        public readonly ButtonField Ok = new();
        public readonly ButtonField Cancel = new();
        public readonly SliderField Volume = new();
        public readonly InputField Name = new();
        public readonly StringField Price = new();
        public readonly ObjectAnchorField Figure = new();
        public readonly ItemDataListField List = new();
        public readonly ScrollBarField Bar = new();
        public readonly AnimatorField Animator = new();
        public readonly RectTransformAnimatorField Wheel = new();
    }

    public void Dispose() => _test.Dispose();

    [Theory]
    [InlineData(Key.Return, "buy yes")]
    [InlineData(Key.Escape, "buy no")]
    public void After_a_click_keys_answer_the_popup_and_not_the_button_behind_it(Key key, string expected)
    {
        // The box opens inside the click's handler, so the clicked button is covered while it may
        // still have the focus. A key that went to it would log a second "buy".
        _test.Root.Open<PageModel>(UISlotType.kShop_Main).Ok.Value = () =>
        {
            _log.Add("buy");
            var box = _test.Root.Open<PageModel>(UISlotType.kGlobal_MessageBox);
            (box.Ok.Value, box.Cancel.Value) = (() => _log.Add("yes"), () => _log.Add("no"));
        };
        _test.Click("Shop/Ok");
        _test.Key(key);
        Assert.Equal(expected, string.Join(' ', _log));
    }

    [Fact]
    public void Arrows_leave_a_covered_slider_alone()
    {
        _test.Root.Open<PageModel>(UISlotType.kShop_Main);
        // The click makes the slider the last control used. The value is read only afterwards,
        // since the click itself may change it.
        _test.Click("Volume");
        var before = _test.Find<Slider>("Volume").Value;
        _test.Root.Open<PageModel>(UISlotType.kGlobal_MessageBox);
        _test.Key(Key.Right);
        Assert.Equal(before, _test.Find<Slider>("Volume").Value);
    }

    [Fact]
    public void Marks_on_the_edge_of_a_control_stay_in_front_of_the_focus_ring()
    {
        // Dot lies across the button's corner and Sign, which begins at 40, across its lower edge
        // at 48; the ring would cut through both. Icon lies wholly inside the button and needs no
        // canvas of its own.
        _test.Open<PageModel>("""
            button 200x48 at=top =Ok
              image #Dot 18x18 at=top-right+-4,-4
              image #Icon 18x18 at=left+10,0
            image #Sign 100x18 at=top+0,40
            box 200x48 at=bottom
              button fill =Cancel
            image #Corner 18x18 at=bottom+100,39
            """);
        _test.Key(Key.Tab);
        _test.Run(0.5f);
        var mark = _test.Find<Canvas>("Dot");
        var ring = _test.Find<FocusRing>("FocusRing").Object.Get<Canvas>()!.SortingOrder;
        // A mark is lifted by its own canvas, sorted above that of the ring.
        Assert.All([mark, _test.Find<Canvas>("Sign")], front => Assert.True(front.Enabled && front.SortingOrder > ring));
        Assert.Null(_test.Find<Image>("Icon").Object.Get<Canvas>());
        _test.Key(Key.Tab);
        _test.Run(0.5f);
        // When the focus moves on, the marks at the new control are lifted, and Dot's canvas is
        // switched off but stays in place.
        Assert.True(_test.Find<Canvas>("Corner").Enabled && !mark.Enabled);
    }

    [Fact]
    public void Focus_ring_does_not_shine_through_a_window()
    {
        _test.Root.Open<PageModel>(UISlotType.kShop_Main);
        _test.Run(0.1f);
        _test.Key(Key.Tab);
        _test.Run(0.5f);
        var ring = _test.Find<FocusRing>("FocusRing").Object.Get<Image>()!;
        Assert.True(ring.Enabled);
        _test.Root.Open<PageModel>(UISlotType.kGlobal_Network_OkMessageBox);
        _test.Run();
        // The shade offers no control that could take the ring over, so the ring has to vanish,
        // and without the half second it was given to appear.
        Assert.False(ring.Enabled);
    }

    [Theory]
    [InlineData("Shop/Nothing", "There is no")]
    [InlineData("Shop/Ok", "is covered")]
    [InlineData("MessageBox/Lost", "outside the view")]
    [InlineData("MessageBox/Cancel", "is disabled")]
    [InlineData("MessageBox/Ok", "the handler's own fault")]
    public void The_driver_fails_where_a_player_would(string path, string expected)
    {
        _test.Root.Open<PageModel>(UISlotType.kShop_Main);
        // The box is set up alike for all cases, and the path decides which obstacle the click
        // meets. Shop/Ok is covered by this box. The fault thrown by the handler must come out in
        // the driver's message and not get lost.
        var box = _test.Root.Open<PageModel>(UISlotType.kGlobal_MessageBox);
        (box.Ok.Value, box.Cancel.Enable) = (() => throw new InvalidOperationException("the handler's own fault"), false);
        Assert.Contains(expected, Assert.Throws<JourneyException>(() => _test.Click(path)).Message);
    }

    [Fact]
    public void The_driver_hits_a_button_that_slides_in()
    {
        _test.Open<PageModel>("button 100x48 at=center =Ok").Ok.Value = () => _log.Add("ok");
        var button = _test.Find<UiRect>("Ok");
        button.AnchoredPosition = new Vector2(1200, 0);
        // The button starts 1200 to the side and comes 80 nearer with each step, so it needs 15
        // steps. The driver must follow it there and press exactly once.
        _test.Stepping += () => button.AnchoredPosition = new Vector2(Math.Max(0, button.AnchoredPosition.X - 80), 0);
        _test.Click("Ok");
        Assert.Equal(["ok"], _log);
    }

    /// <summary>
    /// Tab begins the writing at once, so the second key is none. An arrow only puts the ring on
    /// the field, and Return has to open it.
    /// </summary>
    [Theory]
    [InlineData(Key.Tab, Key.None)]
    [InlineData(Key.Down, Key.Return)]
    public void An_input_is_written_in_without_a_pointer(Key first, Key second)
    {
        _test.Open<PageModel>("input 300x46 at=center =Name\n  +look\n  text .TextComponent fill");
        _test.Key(first);
        _test.Key(second);
        _test.Type("Pemmo");
        _test.Key(Key.Return);
        Assert.Equal(("Pemmo", null), (_test.Find<InputField>("Name").Text, InputField.Focused));
    }

    [Fact]
    public void What_stands_in_an_anchor_takes_the_size_that_the_layout_gives()
    {
        // The row is inactive when the figure is set, so its size isn't known yet and has to be
        // applied later.
        var model = _test.Open<PageModel>("hbox #Row 400x200 at=center active=false\n  anchor grow =Figure\n  box #Other w=100");
        var figure = new SceneObject("Doll");
        model.Figure.SetObject(figure);
        _test.Find<UiRect>("Row").Object.ActiveSelf = true;
        _test.Run();
        // The row's 400 less the 100 of Other leaves 300 for the anchor. The depth takes the same
        // scale as the width. Without Other the anchor grows to 400.
        Assert.Equal(new Vector3(300, 200, 300), figure.Transform.Scale);
        _test.Find<UiRect>("Other").Object.ActiveSelf = false;
        _test.Run();
        Assert.Equal(400, figure.Transform.Scale.X);
    }

    [Fact]
    public void A_jump_in_the_frame_of_loading_finds_its_record_clear_of_the_bar()
    {
        var top = _test.Make<PageModel>("vbox 740x400 at=center\n  list grow =List row=rows/row group=kMulti");
        top.List.Value = Records(1000);
        // No Run comes between the records and the jump, so the list has to keep the target until
        // it is laid out.
        top.List.JumpDataIndex(60);
        _test.Run(0.2f);
        var view = _test.Find<JOVScrollView>("List");
        Assert.Equal((60, 3), (view.StartDataIndex, view.ItemLineCount));
        Assert.Equal("900", _test.Row(900).Text);
    }

    [Fact]
    public void A_short_list_stays_centred_and_rolls_in_without_jumping()
    {
        var model = _test.Open<PageModel>("list 200x400 at=center =List row=rows/row centered");
        model.List.Value = Records(2);
        _test.Run(1);
        float First() => Looks.AreaOf(_test.Find<JOVScrollView>("List").ActiveItemViews.First().Object).Top;
        // The area is measured from the centre upwards. Two rows of 50 make 100, so the first one
        // begins at 50.
        Assert.Equal(50, First(), 0.1f);

        var (tops, isDone) = (new List<float>(), false);
        model.List.ScrollContainer(3, 0.2f, ETweenType.kLinear, () => isDone = true);
        _test.Stepping += () => tops.Add(First());
        _test.Until(() => isDone);
        // Tops that are already in order prove that the row moves one way only, without a jump
        // back.
        Assert.Equal(tops.Order(), tops);
        // The window's lower edge is at -200, where the first row enters. At -100 both rows stand
        // right above that edge.
        Assert.Equal((-200, -100), (MathF.Round(tops[0]), MathF.Round(tops[^1])));
    }

    [Fact]
    public void A_list_that_snaps_rests_on_a_row_after_wheel_and_drag()
    {
        _test.Open<PageModel>("list 200x300 at=center =List row=rows/page snap").List.Value = Records(5);
        var view = _test.Find<JOVScrollView>("List");
        _test.Wheel("List", 1);
        // The second turn comes while the first is still moving and must be added to it: two rows
        // of 300 make 600.
        _test.Wheel("List", 1);
        _test.Run(1);
        Assert.Equal(600, view.ScrollPosition, 0.1f);
        _test.Press("List");
        // A drag of 200 from 600 ends between two rows, and the list then settles on the one at
        // 300.
        _test.Drag(new Vector2(0, -200));
        _test.Run(1);
        _test.Release();
        _test.Run(1);
        Assert.Equal(300, view.ScrollPosition, 0.1f);
    }

    [Fact]
    public void The_bar_tells_of_the_wheel_and_a_list_emptied_in_place_takes_it()
    {
        var model = _test.Open<PageModel>("list bare 200x200 at=center =List row=rows/row\n  scrollbar .ScrollBar =Bar w=16 at=right fill=0");
        model.List.Value = Records(8);
        _test.Run();
        // Starts at a value other than the expected one, so the check can't pass without a call.
        var told = 1f;
        model.Bar.OnChangedScrollValue = value => told = value;
        _test.Wheel("List", 2);
        // Eight rows of 50 in a window of 200 leave 200 to scroll, so 0.5 stands for half of that.
        Assert.Equal(0.5f, told, 0.01f);
        // The list is emptied without a new value being set on the field. The view still has rows
        // when the wheel turns, and must drop them instead of asking for records that are gone.
        model.List.Value.Clear();
        _test.Wheel("List", 2);
        Assert.Empty(_test.Find<JOVScrollView>("List").ActiveItemViews);
    }

    [Fact]
    public void A_background_without_view_model_goes_with_its_screen_and_slots_lie_by_layer()
    {
        _test.Root.Open<PageModel>(UISlotType.kShop_Main);
        _test.Root.UnloadUI(UISlotType.kShop_Main);
        // Inactive objects are searched too, so a background that was merely hidden would fail the
        // test.
        Assert.Null(_test.Canvas.FindName("Plain", includeInactive: true));
        Assert.Equal(
            [UISlotType.kBackground_Lobby, UISlotType.kShop_Main, UISlotType.kGlobal_MessageBox, UISlotType.kGlobal_Network_OkMessageBox],
            SlotTable.Read(_test.Host.Resources).OrderBy(row => row.StartSortingOrder).Select(row => row.Type));
        // This slot has no line in Slots.
        Assert.Throws<InvalidOperationException>(() => _test.Root.Open<PageModel>(UISlotType.kGacha_Main));
    }

    [Fact]
    public void A_colour_written_to_a_disabled_button_stays()
    {
        var model = _test.Open<PageModel>("button 200x48 at=center =Ok\n  text =Price");
        var red = new Common.Color(1, 0, 0, 1);
        // The colour is written while the button is disabled. Enabling it again must not bring
        // back the colour from before.
        model.Ok.Enable = false;
        model.Price.ColorValue = red;
        model.Price.GradientStartColorValue = Common.Color.Black;
        model.Ok.Enable = true;
        Assert.Equal(red, _test.Find<Label>("Price").Color);
    }

    [Fact]
    public void Motions_tell_their_events_when_they_loop_and_when_they_are_hidden()
    {
        var model = _test.Open<PageModel>("""
            box #Box
              +spin field=Wheel duration=0.5
              +animator =Animator
                clip Idle start
                  1 event idle
                clip Beat on=beat loop
                  0 event beat
                  0.13 scale 1
            """);
        (model.Animator.OnReceive, model.Wheel.OnFinished) = (_log.Add, () => _log.Add("stopped"));
        var box = _test.Find<UiRect>("Box").Object;
        model.Wheel.Play!();
        // Hiding the box ends the spin, which gives "stopped". The trigger sent next reaches a
        // hidden animator, which keeps it until the box is shown.
        box.ActiveSelf = false;
        model.Animator.SendTriggerCondition("beat");
        _test.Run(1);
        box.ActiveSelf = true;
        _test.Run(0.6f);
        // The clip lasts 0.13, so within 0.6 it begins at 0, 0.13, 0.26, 0.39 and 0.52, five beats
        // in all. The hidden second adds none.
        Assert.Equal("stopped beat beat beat beat beat", string.Join(' ', _log));
    }

    [Fact]
    public void Fonts_follow_a_language_that_was_chosen_before_the_interface()
    {
        var before = I18N.Locale;
        I18N.Locale = I18N.Localization.kTraditionalChinese;
        // Sets another language first, so the expected one can only come from the locale when the
        // interface starts.
        Fonts.Speak("en");
        _test.Start(_ => KivUIs.Instance.Initialize());
        _test.Restart();
        var language = Fonts.Language;
        // The locale is static, so it is put back before the assertion, which may fail and would
        // skip whatever follows it.
        I18N.Locale = before;
        Assert.Equal("zh-Hant", language);
    }

    /// <summary>
    /// The text of a record is its index, so a row's text tells which record it shows.
    /// </summary>
    private static List<JOVScrollItemData> Records(int count) => [.. Enumerable.Range(0, count).Select(index => new ListTests.Record($"{index}"))];
}

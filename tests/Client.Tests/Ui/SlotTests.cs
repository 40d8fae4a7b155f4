/*
 * Tests how screens are loaded into named slots, shown, hidden and unloaded, and what their view
 * models can do with anchors, holders and popups. The slot table and templates below are handed to
 * UiTest, which writes them to a folder and starts the interface from it before a test runs. The
 * tests then go through the root object or through the small Load helper, and check slot states,
 * returned models and the elements on the canvas. The last test covers the queue that opens
 * reserved popups one after another.
 */
using Kiv.Client.Ui;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Client.Tests.Ui;

public sealed class SlotTests : IDisposable
{
    /// <summary>
    /// Each line gives a slot, its template and options: bg names the slot behind it, and a key
    /// such as Tutorial names another template for the same slot. Two lines are there to fail:
    /// test/broken throws, and test/none is never written. Slots without a line, such as
    /// kGacha_Main, are left out on purpose.
    /// </summary>
    private const string Slots = """
        kBackground_Lobby test/back
        kLobby_Main test/screen bg=kBackground_Lobby
        kShop_Main test/screen bg=kBackground_Lobby Tutorial=test/other
        kGlobal_MessageBox test/screen popup preload
        kMail_Main test/broken
        kBingo_Main test/none
        """;

    /// <summary>
    /// The order inside test/screen matters: the After text follows the anchor, and the sorting
    /// test compares the two.
    /// </summary>
    private readonly UiTest _test = new(
        ("ui/styles", "sheet\nbutton h=48\n  +look"), ("ui/slots/all", Slots), ("test/back", "template ProxyData_FullBlockScreen"),
        ("test/screen", "template ScreenModel 400x300\nbutton #Ok fill =Ok\nanchor #Anchor 100x200 at=top =Anchor\ntext #After 'after'\nholder #Holder =Holder test/part"),
        ("test/other", "template ScreenModel\ntext #Other 'other'"),
        ("test/part", "template PartModel 50x50\ntext #Part =Text"),
        ("test/broken", "template ScreenModel\n+FailingControl"));

    public sealed class ScreenModel : ProxyData
    {
        public readonly ButtonField Ok = new();
        public readonly ObjectAnchorField Anchor = new();
        public readonly GameControlHolderField Holder = new();
    }

    /// <summary>
    /// The holder in test/screen loads test/part, whose first line names this type.
    /// </summary>
    public sealed class PartModel : ProxyData
    {
        public readonly StringField Text = new();
    }

    /// <summary>
    /// Throws while its template is being set up, to break a load halfway.
    /// </summary>
    public sealed class FailingControl : Component, IJOVControl
    {
        public void Init() => throw new InvalidOperationException("broken");

        public bool UpdateBindingProxy() => false;
    }

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Backgrounds_are_shared_and_go_with_the_last_that_stands_on_them()
    {
        var root = _test.Root;
        root.LoadUI<ProxyData>(UISlotType.kLobby_Main);
        var background = root.FindProxyBySlotType<ProxyData>(UISlotType.kBackground_Lobby);
        // Both screens name the same background. The second load must find the one that is there
        // instead of making another, hence the check for the same object.
        root.LoadUI<ProxyData>(UISlotType.kShop_Main);
        Assert.Same(background, root.FindProxyBySlotType<ProxyData>(UISlotType.kBackground_Lobby));
        root.UnloadUI(UISlotType.kLobby_Main);
        Assert.Equal(UISlotStatus.kLoadedAndActive, root.GetSlotStatus(UISlotType.kBackground_Lobby));
        // A screen can be unloaded by its view model as well as by its slot. With the shop gone
        // nothing uses the background any more, so it goes too.
        root.UnloadUI(root.FindProxyBySlotType<ProxyData>(UISlotType.kShop_Main));
        Assert.Equal(UISlotStatus.kUnloaded, root.GetSlotStatus(UISlotType.kBackground_Lobby));
    }

    [Fact]
    public void Loading_shows_hides_or_leaves_alone()
    {
        // The error comes from the last load in this test, but has to be announced before it
        // happens.
        _test.ExpectError("kGacha_Main has no line");
        var root = _test.Root;
        Assert.Equal(UISlotStatus.kLoadedButInactive, root.GetSlotStatus(UISlotType.kGlobal_MessageBox));
        // The message box is preloaded and still hidden. Loading it again returns its view model
        // but doesn't show it; that takes Activate.
        Assert.NotNull(root.LoadUI<ScreenModel>(UISlotType.kGlobal_MessageBox));
        Assert.Equal(UISlotStatus.kLoadedButInactive, root.GetSlotStatus(UISlotType.kGlobal_MessageBox));
        UISlotType.kGlobal_MessageBox.Activate();
        Assert.Equal(UISlotStatus.kLoadedAndActive, root.GetSlotStatus(UISlotType.kGlobal_MessageBox));
        root.InActivePopupUIAll();
        Assert.Equal(UISlotStatus.kLoadedButInactive, root.GetSlotStatus(UISlotType.kGlobal_MessageBox));
        // The lobby's template has a ScreenModel, so asking for another type gives null instead of
        // an exception.
        Assert.Null(root.LoadUI<PartModel>(UISlotType.kLobby_Main));
        Assert.Null(root.LoadUI<ScreenModel>(UISlotType.kGacha_Main));
    }

    [Fact]
    public void A_variant_is_chosen_by_its_key_and_an_unknown_key_means_the_default()
    {
        _test.Root.LoadUI<ScreenModel>(UISlotType.kShop_Main, subspeciesKey: "Tutorial");
        Assert.NotNull(_test.Find<Label>("Other"));
        // The slot is emptied first, so that the next load has to choose a template again.
        _test.Root.UnloadUI(UISlotType.kShop_Main);
        _test.Root.LoadUI<ScreenModel>(UISlotType.kShop_Main, subspeciesKey: "Unknown");
        Assert.NotNull(_test.Find<Label>("After"));
    }

    [Fact]
    public void A_template_that_fails_leaves_nothing_behind()
    {
        // The exception from Init reaches the caller. The half-built elements must be removed all
        // the same, and the slot must count as unloaded, not as something in between.
        Assert.Throws<InvalidOperationException>(() => _test.Root.LoadUI<ScreenModel>(UISlotType.kMail_Main));
        Assert.Empty(_test.Root.GetSlotFromAllBones(UISlotType.kMail_Main)!.Object.Children);
        Assert.Equal(UISlotStatus.kUnloaded, _test.Root.GetSlotStatus(UISlotType.kMail_Main));
    }

    [Fact]
    public void A_slot_without_a_file_shows_its_view_model_all_the_same()
    {
        // Without a template the elements are made from the view model, so its Ok field still gets
        // a button that works.
        var model = Load(UISlotType.kBingo_Main);
        var clicks = 0;
        model.Ok.Value = () => clicks++;
        // The button has no name known to the test, and ClickAt looks elements up by name.
        _test.Canvas.Find<JOVButton>()!.Object.Name = "Found";
        _test.Run(0.5f);
        _test.ClickAt("Found");
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void What_stands_in_an_anchor_is_drawn_between_what_comes_before_and_after_it()
    {
        var model = Load(UISlotType.kLobby_Main);
        var start = _test.Root.GetSlotFromAllBones(UISlotType.kLobby_Main)!.Row.StartSortingOrder;
        var thing = new SceneObject("Thing");
        // The orders 3 and 9 are far apart on purpose. The anchor keeps their sequence but closes
        // the gap, so they end up next to each other.
        var (low, high) = (thing.Add(new SpriteRenderer { SortOrder = 3 }), new SceneObject("Child", thing).Add(new SpriteRenderer { SortOrder = 9 }));
        model.Anchor.SetObject(thing);
        var after = _test.Find<Canvas>("After").SortingOrder;
        Assert.True(start < ((Renderer)low).SortOrder);
        Assert.Equal(((Renderer)low).SortOrder + 1, ((Renderer)high).SortOrder);
        // Beyond the highest renderer, at least 28 more orders must stay free before the text that
        // follows.
        Assert.True(((Renderer)high).SortOrder + 28 < after);
        // The thing takes over the layer of the interface and the anchor's size of 100x200 as its
        // scale.
        Assert.Equal((Layers.Ui, 100, 200), (thing.Layer, thing.Transform.Scale.X, thing.Transform.Scale.Y));
        // Popping hands back the same object and leaves the anchor empty.
        Assert.Same(thing, model.Anchor.PopObject());
        Assert.Null(model.Anchor.GetObject());
    }

    [Fact]
    public void A_holder_has_a_view_model_of_its_own()
    {
        // A holder of a model that no template has bound can't give a view model and throws.
        Assert.Throws<NotImplementedException>(() => new ScreenModel().Holder.GetProxyData<PartModel>());
        var model = Load(UISlotType.kLobby_Main);
        model.Holder.GetProxyData<PartModel>()!.Text.Value = "part";
        Assert.Equal("part", _test.Find<Label>("Part").Text);
        // Unloading isn't final: a later Load gives the holder a view model again.
        model.Holder.Unload();
        Assert.False(model.Holder.IsLoaded());
        model.Holder.Load();
        Assert.NotNull(model.Holder.GetProxyData<PartModel>());
    }

    [Fact]
    public void Popups_open_in_the_order_of_the_rules_each_after_the_last()
    {
        var opened = new List<string>();
        (string, string)[] rules = [("kLobby", "kAttendance"), ("kLobby", "kNoSuchSlot"), ("kShop", "kShop_Main"), ("kLobby", "kEventCenter")];
        var flow = PopupUIFlowController.For("kLobby", rules);
        foreach (var type in new[] { UISlotType.kEventCenter, UISlotType.kAttendance, UISlotType.kMail_Main })
            Assert.True(flow.Reserve(type, () => opened.Add($"{type}")));
        // A slot can be reserved only once, so the second try is refused.
        Assert.False(flow.Reserve(UISlotType.kAttendance));
        flow.AttachFinishedCallback(() => opened.Add("finished"));

        flow.Suspended = true;
        // While suspended, the flow opens nothing for false. Passing true opens the first popup in
        // spite of it.
        Assert.False(flow.OpenFirst(false));
        flow.Suspended = true;
        Assert.False(flow.InOperation);
        Assert.True(flow.OpenFirst(true));
        // OpenFirst must refuse while a popup of the flow is open. The loop ends when OpenNext
        // finds nothing left.
        while (flow.OpenNext())
            Assert.False(flow.OpenFirst(false));
        // One call too many must not report the end a second time.
        flow.OpenNext();
        // kMail_Main has no rule and comes first. The other two follow the order of the rules, not
        // the order in which they were reserved.
        Assert.Equal("kMail_Main kAttendance kEventCenter finished", string.Join(' ', opened));
    }

    /// <summary>
    /// Loads a screen, binds its view model and runs a frame for the layout. It suits only slots
    /// whose view model is a ScreenModel, as null isn't handled.
    /// </summary>
    private ScreenModel Load(UISlotType type)
    {
        var model = _test.Root.LoadUI<ScreenModel>(type)!;
        _test.Root.UpdateProxyAndControls(model);
        _test.Run();
        return model;
    }
}

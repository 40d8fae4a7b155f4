/*
 * Checks how ProxyData fields are found by path, when they report a change, and how the controls
 * of a template are tied to them. The path tests need no screen: GetFieldInst walks a live model,
 * while ModelPaths walks types and explains a wrong path. The binding tests open a template
 * through UiTest, which builds the model and binds it, and then change fields and look at the
 * controls.
 */
using Kiv.Client.Ui;
using Xunit;

namespace Kiv.Client.Tests.Ui;

public sealed class BindingTests
{
    /// <summary>
    /// Serves as an array index: kFirst to kThird stand for 0 to 2. kNone and kMax frame the range
    /// and lead to no element.
    /// </summary>
    public enum Place { kNone = -1, kFirst, kSecond, kThird, kMax }

    public class Model : ProxyData
    {
        public readonly BoolField Flag = new();
        public readonly StringField Title = new("start");
        public readonly Record A = new();

        [FieldCapacity(3)]
        public readonly IntField[] X = Populate<IntField>(3);

        [FieldIndexer(typeof(Place))]
        public readonly Record[] Y = Populate<Record, Place>();

        public class Record
        {
            public readonly IntField B = new();
        }
    }

    /// <summary>
    /// Declares nothing itself, so each path in the tests has to reach fields that are inherited
    /// from Model.
    /// </summary>
    public sealed class Derived : Model;

    [Fact]
    public void Paths_lead_to_fields_records_and_elements()
    {
        // An array takes the kind of index it was declared with: X wants numbers and Y wants names
        // of Place, so Y@1 and X@kFirst give null. A name that Place doesn't have gives element 0,
        // unlike kNone.
        var model = new Derived();
        (string Path, object? Expected)[] cases =
        [
            ("A", model.A), ("A.B", model.A.B), ("X", model.X), ("X@2", model.X[2]), ("X@3", null), ("X@-1", null), ("Y@kSecond", model.Y[1]),
            ("Y@kSecond.B", model.Y[1].B), ("Y@kUnknown", model.Y[0]), ("Y@kNone", null), ("Y@1", null), ("X@kFirst", null),
            ("X@0@1.A", model.A), ("A.", null), ("", null), ("a", null), ("Flag@0", null),
        ];
        // Assert.Same compares references, so a path must return the model's own instance and not
        // an equal one. Assert.Multiple reports all failing paths at once.
        Assert.Multiple([.. cases.Select(test => (Action)(() => Assert.Same(test.Expected, model.GetFieldInst(test.Path))))]);
    }

    [Fact]
    public void Paths_over_types_say_what_would_be_right()
    {
        Assert.Equal(typeof(ProxyData.IntField), ModelPaths.Find(typeof(Derived), "Y@kThird.B", out _));
        Assert.Equal(["kFirst", "kSecond", "kThird"], ModelPaths.GetIndices(typeof(Derived), "Y"));
        // Unlike GetFieldInst, the search over types refuses an index with a reason that lists the
        // right names. A misspelt field is answered with the existing name, Title.
        Assert.Null(ModelPaths.Find(typeof(Derived), "Y@kMax", out var problem));
        Assert.Contains("kFirst, kSecond, kThird", problem);
        Assert.Null(ModelPaths.Find(typeof(Derived), "Titel", out problem));
        Assert.Contains("Title", problem);
    }

    [Fact]
    public void Only_changes_are_told()
    {
        // Collects the reports of both fields, so the final comparison also covers their order.
        var told = new List<object?>();
        var number = new ProxyData.FloatField();
        number.OnChangedEvent += value => told.Add(value);
        (number.Value, number.Value, number.Value) = (float.NaN, float.NaN, 0);
        // -0 equals the 0 that is already stored, so nothing is told. The second NaN is silent
        // too, which a comparison with == wouldn't achieve, as NaN == NaN is false.
        number.Value = -0f;
        // Tuple assignments run from left to right. The second "a" is a new string object with
        // equal text, so the comparison has to go by content, not by reference.
        var text = new ProxyData.StringField();
        text.OnChangedEvent += told.Add;
        (text.Value, text.Value, text.Value) = (null, "a", new string('a', 1));
        // The two calls with "b" together must add exactly one entry.
        text.SetValue("b", false);
        text.SetValue("b", true);
        Assert.Equal([float.NaN, 0f, null, "a", "b"], told);

        // OnChangedEnable is assigned after the subscription and yet has to run first, so
        // followers find the control already updated.
        var enabled = new ProxyData.EnabledField(true);
        enabled.OnChangedEvent += _ => told.Add("follower");
        enabled.OnChangedEnable = _ => told.Add("control");
        told.Clear();
        enabled.Value = true;
        Assert.Equal(["control", "follower"], told);
    }

    [Fact]
    public void Controls_follow_the_nearest_model_and_bind_once()
    {
        using var test = new UiTest();
        // Other has a JOVProxyRoot of its own, so the text inside it belongs to that root and must
        // not follow the outer model's Title.
        var model = test.Open<Model>("""
            text #Title =Title 'authored'
            box #Shown !Flag
            box #Hidden ?Flag
            box #Other active=false
              +JOVProxyRoot
              text #Unbound =Title
            """);
        // Binds a second time on purpose. The authored text has to survive it, although the field
        // began as "start".
        test.Find<JOVProxyRoot>("text").UpdateBindingProxy();
        var title = test.Find<Kiv.Engine.Ui.Label>("Title");
        Assert.Equal("authored", title.Text);

        var told = 0;
        model.Title.OnChangedEvent += _ => told++;
        model.Title.Value = "new";
        // Checks three things at once: the bound label follows, the label below the inner root
        // stays empty, and one change is told once.
        Assert.Equal(("new", "", 1), (title.Text, test.Find<Kiv.Engine.Ui.Label>("Unbound").Text, told));
        // When a template is bound, its values are written into the fields. If several controls share a field, the last one wins.
        Assert.False(model.Flag.Value);
        // Hidden is bound after Shown and leaves Flag at false, and that switches Shown off as
        // well.
        Assert.False(test.Find<JOVActive>("Shown").Object.ActiveSelf);
        // The marks ! and ? don't invert each other: true shows both boxes.
        model.Flag.Value = true;
        Assert.True(test.Find<JOVActive>("Hidden").Object.ActiveSelf && test.Find<JOVActive>("Shown").Object.ActiveSelf);
    }

    [Fact]
    public void A_field_of_the_wrong_kind_is_refused_with_both_names()
    {
        using var test = new UiTest();
        // The fault comes up while the template is opened, not at the first click. The message has
        // to name both the kind the button needs and the field it was given.
        var error = Assert.Throws<InvalidCastException>(() => test.Open<Model>("button =Title"));
        Assert.Contains("ButtonField", error.Message);
        Assert.Contains("Model.Title is a StringField", error.Message);
    }
}

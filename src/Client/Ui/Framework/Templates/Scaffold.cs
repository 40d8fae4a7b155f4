using System.Text;

namespace Kiv.Client.Ui;

/// <summary>
/// Writes a simple first template for a view model, with a working control for each field. Popups get a dark background. Screens show the
/// lobby behind them and leave room for the top bar. A slot uses this as long as its template file doesn't exist.
/// </summary>
public static class Scaffold
{
    private static readonly (Type Field, string Line)[] Lines =
    [
        (typeof(ProxyData.ButtonField), "button =$ '$'"), (typeof(ProxyData.ToggleField), "toggle =$"),
        (typeof(ProxyData.SliderField), "slider w=200 =$"), (typeof(ProxyData.InputField), "input w=200 =$"),
        (typeof(ProxyData.ItemDataListField), "list 300x200 =$ row=UI/$"), (typeof(ProxyData.StringField), "text =$ '$'"),
        (typeof(ProxyData.AnimatedImageField), "anim 48x48 =$"), (typeof(ProxyData.SpriteField), "image 48x48 =$"),
        (typeof(ProxyData.TextureField), "raw 48x48 =$"), (typeof(ProxyData.ObjectAnchorField), "anchor 100x100 =$"),
        (typeof(ProxyData.GameControlHolderField), "holder 100x100 =$"),
        (typeof(ProxyData.ToggleGroupField), "toggles =$\n  toggle tab '1'\n  toggle tab '2'\n  toggle tab '3'"),
        (typeof(ProxyData.AnimatorField), "box 10x10\n  +animator field=$"), (typeof(ProxyData.JOVRectTransformField), "box 10x10\n  +rect field=$"),
    ];

    /// <summary>Returns null if there is no view model of this name.</summary>
    public static string? Write(string modelName) => UiTemplates.GameAssemblies().SelectMany(static assembly => assembly.GetTypes())
        .FirstOrDefault(type => type.Name == modelName && type.IsSubclassOf(typeof(ProxyData))) is { } model ? Write(model) : null;

    public static string Write(Type model)
    {
        var ground = model.Name.EndsWith("Popup", StringComparison.Ordinal) ? "box shade\nbox sheet at=center 1120x600"
            : "image at=center sprite=ui/scene/lobby hit=true\nbox sheet at=center+0,30 1120x600";
        var text = new StringBuilder();
        Write(model, "", "", text);
        // The cells of the grid are too low for lists, so these come below it.
        var lines = text.ToString().Split('\n', StringSplitOptions.RemoveEmptyEntries)
            .ToLookup(static line => line.StartsWith("    list ", StringComparison.Ordinal));
        string[] lists = lines[true].Any() ? ["  hbox at=bottom+0,24 gap=12", .. lines[true]] : [];
        return string.Join('\n', [$"template {model.Name}", ground, "  grid fill=24 cell=260x56 gap=12", .. lines[false], .. lists, ""]);
    }

    private static void Write(Type type, string path, string shownBy, StringBuilder text)
    {
        var fields = type.GetFields(ProxyData.BINDING_OPTIONS);
        foreach (var field in fields)
        {
            // The field ActiveX shows and hides the control of the field X.
            var switched = Array.Find(fields, other => other.Name == "Active" + field.Name && other.FieldType == typeof(ProxyData.BoolField));
            var visible = switched == null ? shownBy : $" !{path}{switched.Name}";
            if (field.FieldType.IsArray && ModelPaths.GetIndices(type, field.Name) is { } indices)
                foreach (var index in indices)
                    WriteField(field.FieldType.GetElementType()!, $"{path}{field.Name}@{index}", visible, text);
            else
                WriteField(field.FieldType, path + field.Name, visible, text);
        }
    }

    private static void WriteField(Type type, string path, string visible, StringBuilder text)
    {
        var line = Array.Find(Lines, entry => entry.Field == type).Line;
        if (line != null)
        {
            var lines = line.Replace("$", path).Split('\n');
            text.Append("    ").Append(lines[0]).Append(visible).Append('\n');
            foreach (var below in lines.Skip(1))
                text.Append("    ").Append(below).Append('\n');
        }
        else if (type is { IsClass: true, IsArray: false } && type.Namespace?.StartsWith("Kiv.", StringComparison.Ordinal) == true && !IsField(type))
        {
            Write(type, path + ".", visible, text);
        }
    }

    private static bool IsField(Type type)
    {
        for (var at = type; at != null; at = at.BaseType)
            if (at.IsGenericType && at.GetGenericTypeDefinition() == typeof(ProxyData.ProxyField<>))
                return true;
        return false;
    }
}

using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// The pictures of a control's part for each state, such as "ui/kit/knob_pressed". If a picture is missing, the normal one is used.
/// </summary>
internal sealed class StatePictures(Host host, string name)
{
    private static readonly string[] Endings = ["normal", "hovered", "pressed", "disabled", "selected"];
    private readonly Sprite?[] _sprites = new Sprite?[Endings.Length];

    public Sprite? this[ControlState state] => Load(0) is var normal && state == ControlState.Normal ? normal : Load((int)state) ?? normal;

    private Sprite? Load(int state) => _sprites[state] ??=
        host.Resources.Load<Sprite>($"{name}_{Endings[state]}") ?? (state == 0 ? host.Resources.Load<Sprite>(name) : null);
}

/// <summary>Shows the state of a control on one of its parts, such as the knob of a slider.</summary>
[TemplateKind("states")]
public sealed class StateSprites : Component, IControlLook
{
    private StatePictures? _pictures;

    /// <summary>The path of the pictures, without the name of the state.</summary>
    [Authored("of")]
    public string Path { get; set; } = "";

    public void ShowState(ControlState state, bool instant)
    {
        _pictures ??= new StatePictures(Host, Path);
        if (Object.Get<Image>() is { } image)
            image.Sprite = _pictures[state];
    }
}

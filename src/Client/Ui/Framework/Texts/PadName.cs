using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui.Framework.Texts;

/// <summary>With a game pad at hand, the text of its object names the pad's button in place of a key.</summary>
[TemplateKind("padname")]
public sealed class PadName : Component, IUpdate
{
    [Authored]
    public string Key { get; set; } = "";

    [Authored]
    public string Pad { get; set; } = "";

    public void Update()
    {
        if (Host.Input.Pads.Count > 0 && Object.Get<Label>() is { } label && label.Text.Contains(Key))
            label.Text = label.Text.Replace(Key, Pad);
    }
}

using Kiv.Engine.Input;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Ui;

/// <summary>
/// Adapts a text to the player's device. With a gamepad, it names the gamepad's button instead of the key. It also replaces [confirm], and
/// changes when the player switches to another device.
/// </summary>
[TemplateKind("padname")]
public sealed class PadName : Component, ILateUpdate
{
    private string _written = "", _shown = "";
    private Device? _device;

    [Authored]
    public string Key { get; set; } = "";

    [Authored]
    public string Pad { get; set; } = "";

    /// <summary>What replaces the key for a player who uses the mouse. If it is empty, the key stays.</summary>
    [Authored]
    public string Mouse { get; set; } = "";

    /// <summary>Fills in the text at once, so that the first frame doesn't show the placeholder.</summary>
    protected override void OnEnable() => LateUpdate();

    public void LateUpdate()
    {
        if (Object.Get<Label>() is not { } label || label.Text == _shown && Host.Input.Device == _device)
            return;
        if (label.Text != _shown)
            _written = label.Text;
        var device = Host.Input.Device;
        _device = device;
        var text = DeviceWords.Fill(device, _written);
        var own = device switch { Device.Pad => Pad, Device.Mouse when Mouse != "" => Mouse, _ => NameOf(Key) };
        label.Text = _shown = Key != "" ? text.Replace(Key, own) : text;
    }

    /// <summary>Only the name of the space bar differs between the languages. Letters differ between the keyboards.</summary>
    private string NameOf(string key) => key switch
    {
        "Space" => I18N.Get("DEVICE:WORD_SPACE"),
        [var letter] => Host.Platform.NameOf(Enum.Parse<Engine.Input.Key>($"{letter}")),
        _ => key,
    };
}

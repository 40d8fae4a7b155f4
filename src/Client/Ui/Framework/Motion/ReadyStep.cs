using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>
/// Changes the colour of the control around it while its object is active. The default colour marks the player's next step.
/// </summary>
[TemplateKind("ready")]
public sealed class ReadyStep : Component
{
    private string _usual = "";

    [Authored]
    public string Tone { get; set; } = "sun";

    private ControlLook Look => Object.FindAbove<ControlLook>()!;

    protected override void OnEnable() => (_usual, Look.Tone) = (Look.Tone, Tone);

    protected override void OnDisable() => Look.Tone = _usual;
}

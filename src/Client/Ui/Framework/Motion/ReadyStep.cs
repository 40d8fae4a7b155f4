using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>While its object is active, the control around it has another tone: by default that of the next step to take.</summary>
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

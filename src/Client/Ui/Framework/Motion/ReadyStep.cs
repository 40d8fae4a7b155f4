using Kiv.Client.Ui.Framework.Controls;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui.Framework.Motion;

/// <summary>While its object is active, the control around it looks like the next step to take; else like any other.</summary>
[TemplateKind("ready")]
public sealed class ReadyStep : Component
{
    protected override void OnEnable() => Show("sun");

    protected override void OnDisable() => Show("foam");

    private void Show(string tone) => Object.FindAbove<ControlLook>()!.Tone = tone;
}

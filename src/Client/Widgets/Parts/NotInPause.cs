using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>Hides its element while the game is paused. The countdown after a pause would otherwise cover it.</summary>
[TemplateKind("notinpause")]
public sealed class NotInPause : Component, ILateUpdate
{
    public void LateUpdate() => Object.GetOrAdd<Fade>().Alpha = Host.Clock.IsPaused ? 0 : 1;
}

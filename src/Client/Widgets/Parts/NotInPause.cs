using Kiv.Engine.Templates;
using Kiv.Engine.Ui;

namespace Kiv.Client.Widgets;

/// <summary>Hides its element while the game is paused, so that the countdown after a pause is the only one on the screen.</summary>
[TemplateKind("notinpause")]
public sealed class NotInPause : Component, ILateUpdate
{
    public void LateUpdate() => Object.GetOrAdd<Fade>().Alpha = Host.Clock.IsPaused ? 0 : 1;
}

/*
 * Builds a sample lobby with fixed amounts, a mail count and a greeting character. Build shows it
 * alone, while the settings and shop scenes call Open first and put their own view on the canvas
 * that it returns.
 */
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.View.Mesh;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Ui;

/// <summary>
/// Open fills the amounts, the mail, the experience and the hero. The buttons get no action from
/// it.
/// </summary>
public sealed class ProxyData_LabLobby : ProxyData
{
    public readonly ObjectAnchorField Hero = new();
    public readonly ButtonField Profile = new();
    public readonly SliderField Experience = new();
    public readonly StringField Coins = new();
    public readonly StringField Gems = new();
    public readonly StringField Shells = new();
    public readonly ButtonField Mail = new();
    public readonly BoolField HasMail = new();
    public readonly StringField MailCount = new();
    public readonly ButtonField Menu = new();
    public readonly ButtonField Shop = new();
    public readonly ButtonField Skills = new();
    public readonly ButtonField Pets = new();
    public readonly ButtonField Friends = new();
    public readonly ButtonField Club = new();
    public readonly ButtonField Play = new();
    public readonly ButtonField ChangeMode = new();
}

internal static class LobbyScene
{
    [LabScene("Ui/Lobby")]
    private static void Build(Host host) => Open(UiScenes.OpenCanvas(host));

    /// <summary>Popups stand on it too, to be seen in their place.</summary>
    internal static SceneObject Open(SceneObject canvas)
    {
        var model = UiScenes.Open<ProxyData_LabLobby>(canvas, "lab/lobby");
        (model.Coins.Value, model.Gems.Value, model.Shells.Value) = ("12 480", "365", "48");
        (model.HasMail.Value, model.MailCount.Value) = (true, "3");
        // A share of the whole bar, so 0.62 fills 62 percent if the slider runs from 0 to 1.
        model.Experience.Value = 0.62f;
        var hero = JOVMeshCreator.Instance.CreateCharacter(1)!;
        // The hero is placed in the anchor of the opened view, so the view has to exist first.
        model.Hero.SetObject(hero);
        hero.PlayAnimation(JOVMeshCharacter.EState.kGreeting);
        // Returns the same canvas that came in, so that a caller can open a popup on it in one
        // expression.
        return canvas;
    }
}

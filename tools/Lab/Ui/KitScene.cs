using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Controls;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;

namespace Kiv.Lab.Ui;

public sealed class ProxyData_LabKit : ProxyData
{
    public enum Tone { sun, foam, leaf, coral }
    public enum Size { large, medium, small }

    [FieldCapacity(6)]
    public readonly StringField[] States = Populate<StringField>(6);

    [FieldIndexer(typeof(Tone))]
    public readonly IntField[] Tones = Populate<IntField, Tone>();

    [FieldIndexer(typeof(Size))]
    public readonly IntField[] Cuts = Populate<IntField, Size>();
}

/// <summary>All parts of the interface in all their states, held still. They are live all the same: point at them.</summary>
internal static class KitScene
{
    private static readonly string[] _names = ["NORMAL", "HOVERED", "PRESSED", "FOCUSED", "DISABLED", "SELECTED"];

    [LabScene("Ui/Kit")]
    private static void Build(Host host)
    {
        var canvas = UiScenes.OpenCanvas(host);
        var model = UiScenes.Open<ProxyData_LabKit>(canvas, "lab/kit");
        for (var i = 0; i < _names.Length; i++)
            model.States[i].Value = I18N.Get($"LAB:{_names[i]}");
        var shown = false;
        host.On(FramePhase.Update, () =>
        {
            if (shown)
                return;
            shown = true;
            foreach (var look in canvas.FindAll<ControlLook>())
                if (look.Object.Name.Split('_') is ["State", var state])
                    Hold(host, look, int.Parse(state));
        });
    }

    private static void Hold(Host host, ControlLook look, int state)
    {
        if (state == 3)
        {
            var ring = UiRect.Create("Ring", look.Object).Fill().Object.Add<Image>();
            ring.Sprite = host.Resources.Load<Sprite>($"ui/kit/focus_{look.Cut}");
            return;
        }
        look.ShowState(state switch
        {
            1 => ControlState.Hovered,
            2 => ControlState.Pressed,
            4 => ControlState.Disabled,
            5 => ControlState.Selected,
            _ => ControlState.Normal,
        }, instant: true);
    }
}

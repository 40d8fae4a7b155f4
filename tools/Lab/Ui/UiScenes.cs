using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Ui.Framework.Templates;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;

namespace Kiv.Lab.Ui;

internal static class UiScenes
{
    [LabScene("Ui/First")]
    private static void First(Host host)
    {
        var canvas = OpenCanvas(host);
        UiTemplates.Current.CreateFromText("""
            box fill
              vbox at=center 420x480 gap=12 padding=20 sheet
                text heading 'Leave the match?'
                text 'Your team plays on with one player fewer.'
                hbox gap=12
                  button large grow 'Stay'
                  button large leave grow 'Leave'
                button next 'Next step'
                button small buy 'Buy'
                hbox gap=8 h=46
                  text form grow 'Full screen'
                  toggle
                slider value=0.4
                input
                button buy lay=row
                  image icon 24x24 sprite=ui/icon/coin
                  text label '240'
            """, canvas);
    }

    internal static SceneObject OpenCanvas(Host host)
    {
        host.Graphics.Background = Color.Parse("#2FB7F0");
        var root = KivUIs.Instance;
        root.Initialize();
        return UiRect.Create("Lab", root.UICamera.Object.Children[0]).Fill().Object;
    }
}

/*
 * Fills a sheet of interface controls with sample texts, pictures and names, and then freezes the
 * controls in fixed states. Build opens the template, writes one value per column into the model,
 * and registers an update step that looks for controls by their object name. Hold turns the number
 * in that name into a state. The same numbers are the places in StateKeys, so the labels and the
 * states have to keep one order.
 */
using Kiv.Client.Ui;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;

namespace Kiv.Lab.Ui;

public sealed class ProxyData_LabKit : ProxyData
{
    public enum Tone { sun, foam, leaf, coral }

    [FieldCapacity(6)]
    public readonly StringField[] States = Populate<StringField>(6);

    /// <summary>
    /// Has one field for each Tone, while the other arrays have six fields to match the six states.
    /// </summary>
    [FieldIndexer(typeof(Tone))]
    public readonly IntField[] Tones = Populate<IntField, Tone>();

    [FieldCapacity(6)]
    public readonly SpriteField[] Goods = Populate<SpriteField>(6);

    [FieldCapacity(6)]
    public readonly StringField[] GoodNames = Populate<StringField>(6);

    [FieldCapacity(6)]
    public readonly SpriteField[] Faces = Populate<SpriteField>(6);

    [FieldCapacity(6)]
    public readonly StringField[] FaceNames = Populate<StringField>(6);

    [FieldCapacity(6)]
    public readonly InputField[] Names = Populate<InputField>(6);
}

/// <summary>Shows all interface controls in all their states. The states are fixed, but the controls still react to the pointer.</summary>
internal static class KitScene
{
    /// <summary>
    /// The place of a key is the state number that Hold receives, such as 3 for FOCUSED. Build also
    /// uses this length for all arrays, so Wares and FaceKeys need at least as many entries.
    /// </summary>
    private static readonly string[] StateKeys = ["NORMAL", "HOVERED", "PRESSED", "FOCUSED", "DISABLED", "SELECTED"];
    private static readonly int[] Wares = [120001, 120002, 120003, 120005, 120006, 120008];
    private static readonly string[] FaceKeys = ["tiko", "conga", "dot", "fenn", "marlo", "olo"];

    [LabScene("Ui/Kit")]
    private static void Build(Host host)
    {
        var canvas = UiScenes.OpenCanvas(host);
        var model = UiScenes.Open<ProxyData_LabKit>(canvas, "lab/kit");
        for (var i = 0; i < StateKeys.Length; i++)
        {
            model.States[i].Value = I18N.Get($"LAB:{StateKeys[i]}");
            model.Goods[i].Value = host.Resources.Load<Sprite>($"ui/icons/equipments/image/slice/{Wares[i]}");
            model.GoodNames[i].Value = I18N.Get(ItemTable.GetTableRow(Wares[i])!.Name);
            model.Faces[i].Value = host.Resources.Load<Sprite>($"ui/jovscenes/ingame/image/slice/ingame_top_{FaceKeys[i]}");
            // Makes a name from the file key, such as "Tiko" from "tiko".
            model.FaceNames[i].Value = char.ToUpperInvariant(FaceKeys[i][0]) + FaceKeys[i][1..];
            // The first input stays empty, so the sheet shows one without text beside the filled
            // ones.
            model.Names[i].Value = i == 0 ? "" : "Nemi";
        }

        // Controls show their own state in the first frame, so the fixed state is set after that.
        var isHeld = false;
        host.On(FramePhase.Update, () =>
        {
            // The step stays registered but works once. Later frames leave the controls alone, so
            // they can react to the pointer.
            if (isHeld)
                return;
            isHeld = true;
            // An object called "State_4" gives state 4. Names with fewer or more parts are passed
            // over, and a second part that is not a number makes Parse throw.
            foreach (var control in canvas.FindAll<Selectable>())
                if (control.Object.Name.Split('_') is ["State", var state])
                    Hold(control, int.Parse(state));
        });
    }

    private static void Hold(Selectable control, int state)
    {
        // Focus is shown by a ring that fills the control's FocusRect, so the control keeps the
        // state it already has.
        if (state == 3)
        {
            UiRect.Create("Ring", control.FocusRect.Object).Fill().Object.Add<Image>().Sprite = FocusRing.LoadSprite(control.Object);
            return;
        }
        // Comes before ShowState, so that the state given there is the last one to be set.
        control.Interactable = state != 4;
        control.ShowState(state switch
        {
            1 => ControlState.Hovered,
            2 => ControlState.Pressed,
            4 => ControlState.Disabled,
            5 => ControlState.Selected,
            _ => ControlState.Normal,
        }, instant: true);
    }
}

/*
 * Times a screen of text, button and toggle controls, each bound to its own array element, in a
 * host that runs without a window. Run first measures frames before its screen is open, then opens
 * the screen many times, and last measures idle frames of the screen that stays open. The local
 * functions share the clock, the host, the plan and the current screen. Step is the one place
 * where time moves on and a frame runs.
 */
using Kiv.Client.Ui;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

namespace Kiv.Bench;

public sealed class ProxyData_Bench : ProxyData
{
    [FieldCapacity(100)]
    public readonly StringField[] Texts = Populate<StringField>(100);

    [FieldCapacity(100)]
    public readonly ButtonField[] Buttons = Populate<ButtonField>(100);

    [FieldCapacity(100)]
    public readonly ToggleField[] Toggles = Populate<ToggleField>(100);
}

/// <summary>Measures a screen with three hundred controls, each of which is bound to its own field.</summary>
internal static class UiBench
{
    private const int Frames = 600;

    /// <summary>
    /// The loop counts over Texts but also indexes Buttons and Toggles with the same $i, so the
    /// three arrays need equal lengths.
    /// </summary>
    private const string Screen = """
        template ProxyData_Bench
        grid fill cell=125x70
          each i in Texts
            vbox
              text =Texts@$i 'A text'
              hbox h=48 gap=4
                button grow =Buttons@$i 'OK'
                toggle =Toggles@$i
        """;

    [Bench("ui")]
    private static void Run(Report report)
    {
        var time = new SteppedTime();
        using var host = new Host(
            new HostOptions(new HeadlessPlatform { Device = new RecordingDevice() }, Resources.OfProgram(), new Preferences()) { Time = time });
        KivUIs.Instance.Initialize();
        var canvas = KivUIs.Instance.UICamera.Object.Children[0];
        var plan = UiTemplates.Current.Prepare(Screen, "bench");
        Step(120);
        var empty = Report.MedianMs(9, () => Step(Frames)) / Frames;

        // The first openings are slower, since the program is still being compiled.
        SceneObject? screen = null;
        for (var i = 0; i < 100; i++)
            Open();
        report.Add("ui.open_ms", Report.MedianMs(25, Open), "ms");

        Step(120);
        // Subtracting the empty frame leaves the cost of the screen itself. If 600 frames take 90
        // ms with it and 60 ms without, the result is 0.15 - 0.10 = 0.05 ms.
        report.Add("ui.idle_ms", Report.MedianMs(9, () => Step(Frames)) / Frames - empty, "ms");
        report.Add("ui.idle_alloc_bytes", Report.AllocatedBytes(Frames, () => Step(1)), "bytes");

        void Open()
        {
            // Destroying the previous screen first keeps one screen on the canvas, so openings
            // don't get slower as they add up. This work is part of the measured time.
            screen?.Destroy();
            screen = plan(canvas);
            var root = screen.Get<JOVProxyRoot>()!;
            root.Init();
            root.UpdateBindingProxy();
            Step(1);
        }

        void Step(int frames)
        {
            for (; frames > 0; frames--)
            {
                time.Advance(TimeSpan.FromSeconds(1 / 60.0));
                host.RunFrame();
            }
        }
    }
}

/*
 * Shows a settings form over the sample lobby and connects its controls to each other, without
 * saving anything. Build sets the change handlers before the first values, so that the texts
 * beside the controls can follow from the start. Texts that depend on the language are written by
 * ShowTexts, at once and again after each change of the locale. What is registered outside the
 * view is removed when the host is disposed.
 */
using Kiv.Client.Ui.Framework.Binding;
using Kiv.Client.Ui.Framework.Texts;
using Kiv.Engine.Scene;
using Kiv.Tables.Texts;

namespace Kiv.Lab.Ui;

/// <summary>A form with every control that holds a value.</summary>
public sealed class ProxyData_LabSettings : ProxyData
{
    public readonly ToggleGroupField Tabs = new();

    [FieldCapacity(3)]
    public readonly StringField[] VolumeNames = Populate<StringField>(3);

    [FieldCapacity(3)]
    public readonly SliderField[] Volumes = Populate<SliderField>(3);

    [FieldCapacity(3)]
    public readonly StringField[] VolumeValues = Populate<StringField>(3);

    public readonly ToggleField FullScreen = new();
    public readonly ToggleField Shapes = new();
    public readonly ToggleField Shaking = new();
    public readonly ButtonField Language = new();
    public readonly StringField LanguageName = new();
    public readonly InputField Name = new();
    public readonly ButtonField Standard = new();
    public readonly ButtonField Cancel = new();
    public readonly ButtonField Ok = new();
    public readonly ButtonField Close = new();
}

internal static class SettingsScene
{
    /// <summary>
    /// One volume for each slider, in the order music, effects, voices. They are both the first
    /// values and those that the Standard button brings back.
    /// </summary>
    private static readonly float[] _standard = [0.7f, 0.9f, 0.35f];

    [LabScene("Ui/Settings")]
    private static void Build(Host host)
    {
        var model = UiScenes.Open<ProxyData_LabSettings>(LobbyScene.Open(UiScenes.OpenCanvas(host)), "lab/settings");
        var letters = LocalizeModelHandler.CreateHandler("LabSettings")!;
        // The handler is registered under a name outside this scene, so it is deleted together
        // with the host.
        host.Disposed += () => LocalizeModelHandler.DeleteHandler(ref letters);
        letters.CreateModel<int>("LabLimit")!.Value = 12;
        var count = letters.CreateModel<int>("LabLetters")!;

        model.Tabs.Value[0].ExecuteToggle!();
        for (var i = 0; i < _standard.Length; i++)
        {
            // A local of its own for each turn, so that each slider writes to its own text. The
            // loop variable i would be 3 by the time a handler runs.
            var value = model.VolumeValues[i];
            // Shows a whole percentage without a sign: 0.35 becomes "35".
            model.Volumes[i].OnChangeNotify = volume => value.Value = $"{volume * 100:0}";
            model.Volumes[i].Value = _standard[i];
        }
        // Counts the letters while the name changes. "Nemi" gives 4.
        model.Name.OnChangeNotify = (name, _) => count.Value = name.Length;
        model.Name.Value = "Nemi";
        model.Standard.Value = () =>
        {
            for (var i = 0; i < _standard.Length; i++)
                model.Volumes[i].Value = _standard[i];
        };
        // Goes to the next language and returns to the first after the last one, because kMaxLocal
        // is the divisor.
        model.Language.Value = () => I18N.Locale = (I18N.Localization)(((int)I18N.Locale + 1) % (int)I18N.Localization.kMaxLocal);
        I18N.LocaleChanged += ShowTexts;
        // LocaleChanged is static and outlives the host. Without this it would keep the model
        // alive and write to it after the end.
        host.Disposed += () => I18N.LocaleChanged -= ShowTexts;
        ShowTexts();

        void ShowTexts()
        {
            string[] names = ["LAB:MUSIC", "LAB:EFFECTS", "LAB:VOICES"];
            for (var i = 0; i < names.Length; i++)
                model.VolumeNames[i].Value = I18N.Get(names[i]);
            model.LanguageName.Value = I18N.GetName(I18N.Locale);
        }
    }
}

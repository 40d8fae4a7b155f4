/*
 * Lists the names of all loaded sound clips in columns and plays them one by one, with a colour
 * for waiting, playing and played. Clips loads the sounds, writes the names and starts PlayAll as
 * a routine, which then moves through the same list over many frames. The place of a name in the
 * sorted list decides where it stands and which page the camera shows.
 */
using System.Collections;
using System.Numerics;
using Kiv.Client.Util;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Text;
using Kiv.Tables;

namespace Kiv.Lab.Sound;

internal static class ClipScene
{
    /// <summary>
    /// One page holds 28 * 5 = 140 names. Write and PlayAll both count with these numbers, so the
    /// camera stays in step with the text.
    /// </summary>
    private const int Rows = 28, Columns = 5;
    private const float ColumnWidth = 10.3f;
    private static readonly Color Waiting = Color.Parse("#8FA6D8");
    private static readonly Color Playing = Color.Parse("#FFD23F");
    private static readonly Color Played = Color.Parse("#EAF8FF");

    /// <summary>Plays every sound after the other and shows its name. Music plays for a few seconds.</summary>
    [LabScene("Sound/Clips")]
    private static void Clips(Host host)
    {
        GameTables.Load(host.Resources);
        var sound = SoundClipController.Instance;
        sound.Initialize();
        sound.LoadSoundClipPackage("GLOBAL");

        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#2B2F6B");
        camera.Height = 30;
        // ToList creates the text objects once, and PlayAll later recolours these same objects.
        var names = sound.ClipNames.Order().Select((name, i) => Write(name, i)).ToList();
        if (names.Count == 0)
            Write("No sounds yet: run tools/Forge first", 0);
        host.StartRoutine(PlayAll(sound, names, camera));
    }

    private static TextRenderer Write(string text, int place)
    {
        var name = new SceneObject(text).Add<TextRenderer>();
        (name.Text, name.Size, name.Color) = (text, 0.75f, Waiting);
        name.Layout.Align = TextAlign.Left;
        // Fills a column downwards before the next one begins. Place 30 gives column 1 and row 2,
        // so x is -15.2 and y is 11.5.
        name.Transform.Position = new Vector3(-25.5f + place / Rows * ColumnWidth, 13.5f - place % Rows, 0);
        return name;
    }

    private static IEnumerator PlayAll(SoundClipController sound, List<TextRenderer> names, Camera camera)
    {
        foreach (var (i, name) in names.Index())
        {
            // The integer division gives the page: names 0 to 139 stay at x 0, and name 140 moves
            // the camera by 51.5.
            camera.Transform.Position = new Vector3(i / (Rows * Columns) * Columns * ColumnWidth, 0, 0);
            name.Color = Playing;
            var playing = sound.PlayFXClip(name.Text);
            // A clip that does not start as an effect is played as music, which has to be stopped
            // by hand before the next name.
            if (playing.IsValid)
            {
                yield return Wait.RealSeconds(Math.Min(playing.TotalPlayTime, 3));
            }
            else
            {
                sound.PlayBGM(name.Text);
                yield return Wait.RealSeconds(4);
                sound.StopBGM();
            }
            name.Color = Played;
        }
    }
}

using Kiv.Engine.Drawing;

namespace Kiv.Client.MonsterMode;

/// <summary>The sprites of a room. Each one is loaded only once.</summary>
public sealed class RunArt
{
    private readonly Dictionary<string, Sprite?> _known = [];

    /// <summary>PERF: with all sprites on one texture, the room and its projectiles need few draw calls.</summary>
    public RunArt(Host host)
    {
        string[] folders = ["monstermode/rooms", "monstermode/bullets", "monstermode/things", "ingame/effect", "ingame/mark"];
        host.Graphics.Renderer?.Gather(folders.SelectMany(host.Resources.PathsBelow).Select(JOVResources.Load<Sprite>).OfType<Sprite>().Select(one =>
            one.Texture));
    }

    public Sprite? Shadow => this["Ingame/mark/shadow"];
    public Sprite? Disc => this["MonsterMode/Things/disc"];
    public Sprite? Arrow => this["MonsterMode/Rooms/way_out"];

    public Sprite? this[string path] => _known.TryGetValue(path, out var sprite) ? sprite : _known[path] = JOVResources.Load<Sprite>(path);
}

using System.Numerics;
using Kiv.Client.Match;

namespace Kiv.Client.MonsterMode;

/// <summary>Finds where the hero and the monsters are on the screen, so that panels above them become transparent.</summary>
internal sealed class RoomBehindPanels : BoardBehindPanels
{
    private const float HeroRadius = 0.55f;

    /// <summary>Around a monster, because wings, spines and ice are wider than its body is high.</summary>
    private const float MonsterRoom = 0.2f;

    /// <summary>The view of the current room; null between two rooms.</summary>
    public LevelView? View { get; set; }

    protected override void Collect()
    {
        if (View == null)
            return;
        var camera = View.Camera.Camera;
        Add(camera, View.HeroMiddle, HeroRadius);
        Add(camera, View.HeroMiddle + new Vector2(0, HeroRadius), HeroRadius);
        for (var i = 0; i < View.Level.Monsters.Count; i++)
            if (View.Find(View.Level.Monsters[i]) is MonsterView { Root.ActiveSelf: true } monster)
                Add(camera, (monster.Ground + monster.Head) / 2, (monster.Head.Y - monster.Ground.Y) / 2 + MonsterRoom);
    }
}

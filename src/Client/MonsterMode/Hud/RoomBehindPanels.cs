using System.Numerics;
using Kiv.Client.Match;

namespace Kiv.Client.MonsterMode;

/// <summary>Finds where the hero and the boss are on the screen, so that panels above them become transparent.</summary>
internal sealed class RoomBehindPanels : BoardBehindPanels
{
    private const float HeroRadius = 0.55f, BossRadius = 1.2f;

    /// <summary>The view of the current room; null between two rooms.</summary>
    public LevelView? View { get; set; }

    protected override void Collect()
    {
        if (View == null)
            return;
        var camera = View.Camera.Camera;
        Add(camera, View.HeroMiddle, HeroRadius);
        Add(camera, View.HeroMiddle + new Vector2(0, HeroRadius), HeroRadius);
        if (View.Level.BossMonster is { IsGone: false } boss)
            Add(camera, View.PlaceOf(boss) + new Vector2(0, BossRadius / 2), BossRadius);
    }
}

/*
 * Draws one thing per call of Draw, which chooses the picture by the thing's type and ignores
 * types it has no case for. Update goes through the level's things and plays an effect, once, for
 * each bullet that was destroyed. Draw skips such bullets, so the effect takes the place of the
 * picture. Heights are faked: a shadow stays at the thing's place on the floor while the picture
 * is moved up.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>Draws the things that consist only of pictures: bullets, loot, items, the turret and the wave.</summary>
public sealed class ThingPainter(LevelView view)
{
    /// <summary>Moves bullets up to the height of bodies.</summary>
    private static readonly Vector2 Raised = new(0, 0.2f);

    private static readonly Color Ice = Color.Parse("#C8F6FF"), Poison = Color.Parse("#9BE03A"), Spark = Color.Parse("#FFE04A"), Gold = Color.Parse("#FFC928");

    /// <summary>
    /// Destroyed bullets whose end has been shown already. Without it, the effect would start again
    /// in each Update until the bullet is gone.
    /// </summary>
    private readonly HashSet<MMBullet> _ended = [];
    /// <summary>
    /// Sprites of loot by item. A null is kept too, so a picture that can't be loaded isn't
    /// requested again in each frame.
    /// </summary>
    private readonly Dictionary<int, Sprite?> _loot = [];

    public void Update()
    {
        // Forgets bullets that are gone, so that the set doesn't grow with every shot.
        _ended.RemoveWhere(static bullet => bullet.IsGone);
        var things = view.Level.Things;
        for (var i = 0; i < things.Count; i++)
            if (things[i] is MMBullet { IsDestroyed: true } bullet && _ended.Add(bullet))
                ShowEnd(bullet);
    }

    public void Draw(in Painter painter, MMThing thing)
    {
        var at = view.PlaceOf(thing);
        switch (thing)
        {
            case MMBullet { IsDestroyed: false } bullet:
                DrawBullet(painter, at, bullet);
                break;
            case MMOrb orb:
                DrawOrb(painter, at, orb);
                break;
            case MMGameItemObject item:
                at.Y += 0.3f + 0.06f * MathF.Sin(view.Time * 6);
                painter.Put(view.Art["MonsterMode/Things/item"], at, Depth.Air);
                painter.Put(view.Art[MMGameItemTable.GetTableRow((int)item.GameItemType)?.DropObjectIcon ?? ""], at, Depth.Air, 1, 0.62f);
                break;
            case MMTurret turret:
                // The nozzle jumps back by 0.14 at the shot and returns within 0.2 s: after 0.1 s,
                // 0.07 is left. This uses the level's time, like LastAttackTime, and not the
                // view's.
                var recoil = 0.14f * MathF.Max(0, 1 - 5 * (view.Level.Time - turret.LastAttackTime));
                // The turret is where the hero stood. Draw it beside that place, so that neither hides the other.
                at += new Vector2(at.X < view.Level.Board.Width / 2f ? 0.7f : -0.7f, 0.1f);
                painter.Put(view.Art["MonsterMode/Things/turret"], at - Raised, Depth.Walker(at.Y));
                painter.Put(view.Art["MonsterMode/Things/nozzle"], at + 1.6f * Raised - turret.Facing * recoil, Depth.Walker(at.Y), 1, 1,
                    -VectorUtil.AngleFromUp(turret.Facing));
                break;
            case MMHaeil wave:
                // One picture per row of the board, each swaying a little out of step with the
                // next. In its last sixth of a second the wave fades: with 0.1 s left, the alpha
                // is 0.6.
                for (var y = 0; y < view.Level.Board.Height; y++)
                    painter.Put(view.Art["MonsterMode/Things/wave"], new Vector2(at.X + 0.12f * MathF.Sin(view.Time * 14 + y * 1.7f), y + 0.5f), Depth.Air, 0,
                        1.08f, -90, MathF.Min(1, 6 * (wave.Duration - wave.Age)));
                break;
        }
    }

    private void ShowEnd(MMBullet bullet)
    {
        if (bullet is MMBulletMeteor or MMBulletCannonball)
        {
            // The explosion has the size of the hit area, but at least 0.8, so that a small radius
            // can still be seen.
            view.Play(EEffect.MMExplosion, bullet.Position - Raised, MathF.Max(0.8f, bullet.Radius));
            SoundClipController.Instance.PlayFXClip("bubble-burst", overrideVolume: 0.6f * SoundClipController.Instance.EffectVolume);
        }
        else
            view.PlayHit(bullet.Traits.Owner is MMPlayer ? EEffect.MMSpray : EEffect.MMSparks, bullet.Position - Raised);
    }

    private void DrawBullet(in Painter painter, Vector2 at, MMBullet bullet)
    {
        const float FallSeconds = 0.45f, FallHeight = 9;
        var sprite = view.Art[bullet.Row.TemplatePath];
        if (bullet is MMBulletMeteor meteor)
        {
            // Is 1 when the fall begins and 0 at the moment of the hit. With 0.225 s left it is
            // 0.5, so the stone is 4.5 above its target. Until the fall begins, the stone is
            // invisible and only its warning mark shows.
            var left = (meteor.JudgeTime - meteor.Age) / FallSeconds;
            painter.Put(sprite, at + new Vector2(0, FallHeight * left), Depth.Air, 1, 1.4f, alpha: left < 1 ? 1 : 0);
            return;
        }
        painter.Put(view.Art.Shadow, at - Raised, Depth.Marks, 3, 0.35f);
        if (bullet is MMBulletCannonball ball)
        {
            // The height moves only the ball. The shadow drawn before stays below it and shows
            // where the ball is over the floor.
            painter.Put(sprite, at + new Vector2(0, ball.Height), Depth.Air, 1, 1.2f, ball.Age * 400);
            return;
        }
        var enchant = bullet.Traits.EnchantFlags;
        // Flags can be combined, but a bullet has only one glow, and freezing goes before poison.
        var glow = (enchant & EBulletEnchant.kFreeze) != 0 ? Ice : (enchant & EBulletEnchant.kPoison) != 0 ? Poison : default(Color?);
        var look = glow == null ? Look.Plain : Look.Plain with { Overlay = glow.Value.WithAlpha(0.6f) };
        // A frozen bullet has the colour of ice. If it is also poisoned, only this trail shows it.
        if (glow == Ice && (enchant & EBulletEnchant.kPoison) != 0)
            painter.Put(view.Art["Ingame/effect/puff"], at + Raised - bullet.Velocity.Unit() * 0.3f, new Vector2(0.3f), Depth.Air, 0, view.Time * 300,
                new Look(Poison));
        // The order puts bullets of other owners above the hero's at the same depth, so the hero's
        // shots don't cover them.
        painter.Put(sprite, at + Raised, Vector2.One, Depth.Air, bullet.Traits.Owner is MMPlayer ? 0 : 2, -VectorUtil.AngleFromUp(bullet.Velocity), look);
        // Independent of the glow, so a frozen or poisoned bullet can carry the sparkle as well.
        if ((enchant & EBulletEnchant.kLightning) != 0)
            painter.Put(view.Art["Ingame/effect/sparkle"], at + Raised, new Vector2(0.5f), Depth.Air, 1, view.Time * 900, new Look(Spark));
    }

    /// <summary>Draws loot. It jumps out of the dead monster, and rises when it flies to the hero.</summary>
    private void DrawOrb(in Painter painter, Vector2 at, MMOrb orb)
    {
        if (!_loot.TryGetValue(orb.ItemID, out var sprite))
            _loot[orb.ItemID] = sprite = UIResourceWrapper.LoadItemSprite(orb.ItemID);
        // Bounces that die away, plus a steady lift in flight or a faint bobbing on the floor. At
        // an age of 0.2 s, the bounce is about 0.9 * 1 * 0.55 = 0.49.
        var hop = 0.9f * MathF.Abs(MathF.Sin(orb.Age * 8)) * MathF.Exp(-3 * orb.Age) + (orb.IsFlying ? 0.3f : 0.04f * MathF.Sin(orb.Age * 4));
        painter.Put(view.Art.Shadow, at - Raised, Depth.Marks, 3, 0.45f);
        var depth = orb.IsFlying ? Depth.Air : Depth.Walker(at.Y);
        // Draw a golden disc behind the loot, because red loot alone would look like a monster's shot.
        painter.Put(view.Art.Disc, at + new Vector2(0, hop), new Vector2(0.34f), depth, 0, 0, new Look(Gold));
        // Scales each picture to the same height of 0.52, whatever its own size: a height of 2
        // gives the scale 0.26. Without a sprite, the divisor is 1.
        painter.Put(sprite, at + new Vector2(0, hop), depth, 1, 0.52f / (sprite?.Size.Y ?? 1));
    }
}

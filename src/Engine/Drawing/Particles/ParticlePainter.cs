using System.Numerics;
using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing.Particles;

/// <summary>Writes the vertices of all particles of a system, so that they are drawn as one item.</summary>
internal static class ParticlePainter
{
    public static void Draw(Renderer2D renderer, ParticleSystem system, ReadOnlySpan<Particle> particles)
    {
        var sprite = system.Sprite!;
        var corners = renderer.AddQuads(sprite.Texture, particles.Length, system.SortKey, new Look(system.Color) { Material = system.Material }, out var place);
        var world = system.World ? Matrix3x2.Identity : system.Transform.World.Flat();
        var shape = sprite.Size / MathF.Max(sprite.Size.X, sprite.Size.Y);
        var next = 0;
        foreach (ref readonly var particle in particles)
        {
            var life = particle.Age / particle.Lifetime;
            var color = (system.Colors == null ? system.Color : system.Color * system.Colors.At(life)).Premultiplied(system.Additive);
            var uv = FrameOf(system, particle, sprite.Uv);
            var size = particle.Size * (system.Growth?.At(life) ?? 1) * shape;
            var angle = particle.Angle;
            if (system.Stretch > 0 && particle.Velocity != Vector2.Zero)
            {
                angle = MathF.Atan2(particle.Velocity.Y, particle.Velocity.X);
                size.X += particle.Velocity.Length() * system.Stretch;
            }
            var (sin, cos) = MathF.SinCos(angle);
            var across = new Vector2(cos, sin) * size.X / 2;
            var up = new Vector2(-sin, cos) * size.Y / 2;
            Write(corners.Slice(next, 4), particle.Position, across, up, world, place.Map(uv), color);
            next += 4;
        }
    }

    private static void Write(Span<Vertex> corners, Vector2 middle, Vector2 across, Vector2 up, in Matrix3x2 world, Rect uv, uint color)
    {
        corners[0] = new Vertex { Position = Vector2.Transform(middle - across - up, world), Uv = new(uv.Left, uv.Top), Color = color };
        corners[1] = new Vertex { Position = Vector2.Transform(middle + across - up, world), Uv = new(uv.Right, uv.Top), Color = color };
        corners[2] = new Vertex { Position = Vector2.Transform(middle + across + up, world), Uv = new(uv.Right, uv.Bottom), Color = color };
        corners[3] = new Vertex { Position = Vector2.Transform(middle - across + up, world), Uv = new(uv.Left, uv.Bottom), Color = color };
    }

    /// <summary>Returns the picture that the particle shows. Pictures are counted row by row from the upper left.</summary>
    private static Rect FrameOf(ParticleSystem system, in Particle particle, Rect uv)
    {
        var (columns, rows) = ((int)system.Frames.X, (int)system.Frames.Y);
        if (columns * rows <= 1)
            return uv;
        var frame = Math.Min((int)(particle.Choice * columns * rows), columns * rows - 1);
        var (width, height) = (uv.Width / columns, uv.Height / rows);
        return new Rect(uv.X + frame % columns * width, uv.Top - (frame / columns + 1) * height, width, height);
    }
}

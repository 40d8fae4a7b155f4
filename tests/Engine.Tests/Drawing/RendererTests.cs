/*
 * Checks how the renderer orders, batches, clips and stores what it draws, by reading the calls,
 * triangles and held bytes that a recording device took down. Many tests go through CallsFor,
 * which draws one frame and counts its draw calls, so the count tells how many batches were
 * formed. Places on pages and the time a picture was unseen live on in the renderer from frame to
 * frame, so the order of the frames within a test matters. xUnit makes a new instance for each
 * test, so nothing carries over between them.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Xunit;

namespace Kiv.Engine.Tests.Drawing;

public sealed class RendererTests
{
    private readonly RecordingDevice _device = new() { KeepTriangles = true };
    private readonly Renderer2D _renderer;
    private readonly Sprite _red = Square(), _blue = Square(), _large = Square(1500);

    public RendererTests() => _renderer = new Renderer2D(_device);

    [Fact]
    public void Layers_then_depth_then_order_then_age_decide_what_covers_what()
    {
        // The lower layer lies further back, then the greater depth, then the lower order. Entries
        // 5 and 6 have equal keys, so only the order of their Draw calls can decide between them.
        SortKey[] backToFront =
        [
            new(0, 1e6f), new(0, 300), new(0, 2.5f), new(0, 2.4f), new(0, 0, -5), new(0), new(0), new(0, 0, 3), new(0, -0.1f, -9), new(0, -30, 2),
                new(1, 384), new(1, 0, 311),
        ];
        Begin();
        // Multiplying by 7 modulo 12 mixes the places, but 5 and 6 keep their numbers and so stay
        // in order. Place 11 also gets a 5 and comes after place 5, because OrderBy is stable. The
        // sprites are drawn as 0, 7, 2, 9, 4, 5, 11, 6, 1, 8, 3, 10.
        var shuffled = Enumerable.Range(0, backToFront.Length).OrderBy(i => i is 5 or 6 ? i : i * 7 % 12).ToArray();
        foreach (var place in shuffled)
            _renderer.Draw(_red, Matrix3x2.CreateTranslation(place, 0), backToFront[place], Look.Plain);
        _renderer.End();

        // The sprites are one unit wide and stand side by side, so the left edge of a sprite shows which one it is.
        var drawn = _device.Indices.Chunk(6).Select(quad => (int)MathF.Round(_device.Vertices[quad[0]].Position.X + 0.5f));
        Assert.Equal(Enumerable.Range(0, backToFront.Length), drawn);
    }

    [Fact]
    public void Neighbours_go_out_together_unless_page_material_or_clip_differ()
    {
        Assert.Equal(1, CallsFor(() => Draw(_red, _blue, _red)));
        // The large picture is on another page and comes between the small ones, so these can't be
        // joined without changing what covers what.
        Assert.Equal(3, CallsFor(() => Draw(_red, _large, _blue)));
        var material = new Material("Plain");
        Assert.Equal(2, CallsFor(() =>
        {
            Draw(_red);
            _renderer.Draw(_red, Matrix3x2.Identity, default, Look.Plain with { Material = material });
            _renderer.Draw(_blue, Matrix3x2.Identity, default, Look.Plain with { Material = material });
        }));
        Assert.Equal(3, CallsFor(() =>
        {
            Draw(_red);
            _renderer.Clip = new Rect(0, 0, 5, 5);
            Draw(_red, _blue);
            _renderer.Clip = null;
            Draw(_red);
        }));
    }

    [Fact]
    public void Clips_become_pixels_and_an_empty_one_hides_all()
    {
        Begin();
        _renderer.Clip = new Rect(2, 1, 3, 4);
        Draw(_red);
        _renderer.Clip = new Rect(50, 50, 5, 5);
        Draw(_red);
        _renderer.End();
        // A unit is ten pixels and the view starts at pixel 100, so x is 100 + 2 * 10 = 120 and y
        // is 100 + 1 * 10 = 110.
        Assert.Equal(new PixelArea(120, 110, 30, 40), _device.Calls[0].Clip);
        // This clip lies outside the view of 10 x 10 units. The call still goes out, but its area
        // is one pixel wide and left of pixel 0, so nothing shows.
        Assert.True(_device.Calls[1].Clip is { X: < 0, Width: 1 });
    }

    [Fact]
    public void Gathered_textures_share_one_call_and_stay_drawable_when_others_are_gathered()
    {
        var many = Enumerable.Range(0, 6).Select(_ => Square(900)).ToArray();
        Assert.Equal(6, CallsFor(() => Draw(many)));
        _renderer.Gather(many.Append(_large).Select(sprite => sprite.Texture));
        Assert.Equal(1, CallsFor(() => Draw(many)));
        _renderer.Gather([_red.Texture]);
        // A new Gather ends the sharing of the earlier group. The six need a call each again, and
        // the red one makes seven.
        Assert.Equal(7, CallsFor(() => Draw([.. many, _red])));
    }

    [Fact]
    public void Pictures_beyond_a_frames_share_come_later_and_to_the_page_they_were_gathered_on()
    {
        _renderer.Streams = true;
        Sprite[] gathered = [FromFile(600), FromFile(700), FromFile(20)];
        var (small, scenery) = (FromFile(20), FromFile(1100));
        _renderer.Gather(gathered.Select(sprite => sprite.Texture));
        // While Streams is on, pictures from files may come later. The small one gets its place
        // within this frame, the large scenery doesn't.
        CallsFor(() => Draw(small, scenery));
        Assert.NotNull(small.Texture.Place);
        Assert.Null(scenery.Texture.Place);
        Assert.True(_renderer.LacksPictures);

        // Repeated calls of BeginFrame bring in the waiting pictures, including the gathered ones,
        // which haven't been drawn yet. The minute is only an upper limit.
        Assert.True(SpinWait.SpinUntil(() =>
        {
            _renderer.BeginFrame();
            return gathered.Append(scenery).All(sprite => sprite.Texture.Place != null);
        }, TimeSpan.FromMinutes(1)));
        Assert.Equal(1, CallsFor(() => Draw(gathered)));
        Assert.False(_renderer.LacksPictures);
    }

    [Fact]
    public void Large_pictures_leave_the_card_when_unseen_unless_prepared_and_come_back()
    {
        var (seen, unseen, prepared) = (FromFile(1100), FromFile(1100), FromFile(1100));
        _renderer.Prepare(prepared.Texture);
        CallsFor(() => Draw(seen, unseen));
        var held = _device.HeldBytes;
        // Both pictures were drawn just before this call, so neither is due yet. At the next call
        // the unseen one has missed a frame and goes, while the prepared one stays although it was
        // never drawn.
        _renderer.ReleaseUnused(patience: 1);
        CallsFor(() => Draw(seen));
        _renderer.ReleaseUnused(patience: 1);
        Assert.Null(unseen.Texture.Place);
        // One picture has left, which is 1100 * 1100 pixels of four bytes, or 4,840,000 bytes.
        Assert.Equal(held - 1100 * 1100 * 4, _device.HeldBytes);
        CallsFor(() => Draw(unseen));
        Assert.Equal(held, _device.HeldBytes);
    }

    [Fact]
    public void Full_pages_give_the_rooms_of_long_unseen_pictures_to_new_ones()
    {
        // A page has room for thirty-six pictures of this size.
        var (seen, prepared) = (Square(308), Square(308));
        // Together with the seen and the prepared picture these fill exactly one page.
        var unseen = Enumerable.Range(0, 34).Select(_ => Square(308)).ToArray();
        _renderer.Prepare(prepared.Texture);
        CallsFor(() => Draw([seen, .. unseen]));
        var (held, places) = (_device.HeldBytes, (seen.Texture.Place, prepared.Texture.Place));
        _renderer.ReleaseUnused(patience: 1);
        CallsFor(() => Draw(seen));
        _renderer.ReleaseUnused(patience: 1);

        // These are slightly smaller, so they fit into the 34 rooms of the unseen pictures. The
        // held bytes stay equal only if no page is added.
        var fresh = Enumerable.Range(0, 34).Select(_ => Square(306)).ToArray();
        CallsFor(() => Draw(fresh));
        Assert.Equal(held, _device.HeldBytes);
        Assert.Equal(places, (seen.Texture.Place, prepared.Texture.Place));

        Sprite[] all = [seen, prepared, .. unseen, .. fresh];
        CallsFor(() => Draw(all));
        // The unseen pictures have lost their rooms and get new ones when all 70 are drawn. The
        // same page and origin twice would mean that two pictures share a room.
        Assert.Equal(all.Length, all.Select(sprite => (sprite.Texture.Place!.Page, sprite.Texture.Place.Origin)).Distinct().Count());
    }

    [Fact]
    public void Beyond_six_pages_a_picture_takes_little_more_than_its_own_size()
    {
        var picture = new Picture(308, 308, new byte[308 * 308 * 4]);
        // The textures share one picture, but each takes a room of its own, so 216 of them fill
        // six pages and need six calls.
        Assert.Equal(6, CallsFor(() => Draw([.. Enumerable.Range(0, 6 * 36).Select(_ => new Sprite(new Texture(picture)))])));
        var held = _device.HeldBytes;
        CallsFor(() => Draw(Square(308)));
        // The picture has 308 * 308 * 4 = 379,456 bytes, so one more may add at most 758,912.
        Assert.InRange(_device.HeldBytes - held, 1, 2 * picture.Pixels.Length);
    }

    [Fact]
    public void Meshes_are_drawn_apart_and_shown_between_the_sprites()
    {
        var material = new Material("Mesh");
        // Each corner hangs with its full weight on the first bone, so the single matrix of a
        // MeshPlace moves the whole triangle.
        MeshVertex[] body = [new() { Weights = 255 }, new() { Position = Vector3.UnitX, Weights = 255 }, new() { Position = Vector3.UnitY, Weights = 255 }];
        Begin();
        Draw(_red);
        _renderer.DrawMesh(body, [0, 1, 2], null, new MeshPlace(new[] { Matrix4x4.CreateTranslation(2, 3, 0) }, 0, 1), default, material);
        _renderer.DrawMesh(body, [0, 1, 2], null, new MeshPlace(new[] { Matrix4x4.CreateTranslation(500, 0, 0) }, 0, 1), default, material);
        Draw(_red);
        _renderer.End();
        // Two sprites and one quad for each mesh make 24 indices. The mesh out of sight keeps its
        // quad, though it gets no mesh call.
        Assert.Equal(4 * 6, Assert.Single(_device.Calls).IndexCount);
        // The meshes are drawn into another target first, because the quads in target 0 show the
        // result.
        Assert.Equal([false, true], _device.Passes.Select(pass => pass.Target == 0));

        // One unit is ten pixels here. With a pixel of space around it and at double size, the mesh needs about this many pixels.
        // The second mesh is out of sight and isn't drawn.
        var clip = Assert.Single(_device.MeshCalls).Clip;
        Assert.InRange(clip.Width, 24, 28);
        Assert.InRange(clip.Height, 24, 28);
    }

    [Theory]
    [InlineData(5)]
    [InlineData(9)]
    public void A_mesh_can_be_drawn_with_fewer_pixels_than_it_covers(int side)
    {
        MeshVertex[] body = [new() { Weights = 255 }, new() { Position = Vector3.UnitX, Weights = 255 }, new() { Position = Vector3.UnitY, Weights = 255 }];
        Begin();
        _renderer.DrawMesh(body, [0, 1, 2], null, new MeshPlace(new[] { Matrix4x4.CreateTranslation(2, 3, 0) }, 0, 1) { Side = side }, default, new("Mesh"));
        _renderer.End();
        // Without Side, the same mesh would take at least 24 pixels.
        Assert.InRange(Assert.Single(_device.MeshCalls).Clip.Width, side, side + 1);
    }

    [Fact]
    public void A_still_mesh_is_drawn_once_and_again_after_large_ones_took_its_place()
    {
        MeshVertex[] body = [new() { Weights = 255 }, new() { Position = Vector3.UnitX, Weights = 255 }, new() { Position = Vector3.UnitY, Weights = 255 }];
        var (material, still) = (new Material("Mesh"), new MeshPlace(new[] { Matrix4x4.Identity }, 0, 1) { Still = new MeshStill() });
        var large = new MeshPlace(new[] { Matrix4x4.CreateScale(90) }, 0, 1);
        // Draws the places in one frame and returns how many meshes were really drawn. A mesh that
        // was kept needs no mesh call, but its place still gives a quad of six indices.
        int MeshCalls(params MeshPlace[] places)
        {
            _device.Forget();
            _renderer.Begin(View.Of(new Rect(0, 0, 100, 100), new PixelArea(0, 0, 1000, 1000)));
            foreach (var place in places)
                _renderer.DrawMesh(body, [0, 1, 2], null, place, default, material);
            _renderer.End();
            Assert.Equal(places.Length * 6, _device.Calls.Sum(call => call.IndexCount));
            return _device.MeshCalls.Count;
        }

        // The elements are evaluated from left to right, and each frame depends on those before.
        // The still mesh is drawn once and then shown twice as it was kept. Beside the large mesh
        // both are drawn, the next frame has to draw the still one anew, and the last one can keep
        // it again.
        Assert.Equal([1, 0, 0, 2, 1, 0], [MeshCalls(still), MeshCalls(still), MeshCalls(still), MeshCalls(still, large), MeshCalls(still), MeshCalls(still)]);
    }

    [Fact]
    public void Busy_frames_allocate_nothing()
    {
        var quiet = new Renderer2D(new RecordingDevice());
        Assert.Equal(0, Garbage.Of(Quiet));

        void Quiet()
        {
            ((RecordingDevice)quiet.Device).Forget();
            quiet.Begin(View.Of(new Rect(0, 0, 10, 10), new PixelArea(0, 0, 100, 100)));
            // A greater depth lies further back, so these come from front to back and the renderer
            // has to reverse them all within the measured frame.
            for (var i = 0; i < 500; i++)
                quiet.Draw(null, new Rect(0, 0, 1, 1), default, Matrix3x2.Identity, new SortKey(0, i), Look.Plain);
            quiet.End();
        }
    }

    private void Begin() => _renderer.Begin(View.Of(new Rect(0, 0, 10, 10), new PixelArea(100, 100, 100, 100)));

    private void Draw(params ReadOnlySpan<Sprite> sprites)
    {
        foreach (var sprite in sprites)
            _renderer.Draw(sprite, Matrix3x2.Identity, default, Look.Plain);
    }

    /// <summary>
    /// Clears the record first, so that calls of earlier frames don't count, and reads it after
    /// End, when the frame is complete.
    /// </summary>
    private int CallsFor(Action draw)
    {
        _device.Forget();
        Begin();
        draw();
        _renderer.End();
        return _device.Calls.Count;
    }

    /// <summary>
    /// Goes through the bytes of a PNG, so that the renderer can bring the picture in later when
    /// Streams is on.
    /// </summary>
    private static Sprite FromFile(int size) => new(Texture.FromFile("file", new Picture(size, size, new byte[size * size * 4]).ToPng())!);

    /// <summary>
    /// PixelsPerUnit equals the size, so the sprite is one unit wide whatever its picture measures.
    /// </summary>
    private static Sprite Square(int size = 64) =>
        new(new Texture(new Picture(size, size, new byte[size * size * 4]))) { PixelsPerUnit = size };
}

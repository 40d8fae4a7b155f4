/*
 * Tests how the mesh animator picks, times and ends its clips, without any real models. The
 * constructor writes three small clips to a temporary folder, opens a host on that folder, and
 * builds an animator over a pose with a single bone. Tests ask for states, advance time with Run,
 * and read the state from the animator or the clip from the pose. The three clips differ in
 * length, so a length alone tells which one plays.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Content;
using Kiv.Engine.Meshes;
using Kiv.Tables.Characters;
using Xunit;

namespace Kiv.Client.Tests.View;

public sealed class MeshAnimatorTests : IDisposable
{
    /// <summary>
    /// Zero is left out because CurrentState is 0 when nothing plays.
    /// </summary>
    private const int Stand = 1, Walk = 2, Jump = 3, Lost = 4;

    private readonly string _folder = Directory.CreateTempSubdirectory("kiv").FullName;
    private readonly ClientHost _host;
    private readonly SkinnedPose _pose = new([new MeshBone("root", -1, Vector3.Zero)]);
    private readonly JOVMeshAnimator _animator;

    public MeshAnimatorTests()
    {
        Save("stand", 1, loops: true);
        Save("walk", 0.5f, loops: true);
        Save("jump", 0.4f, loops: false);
        _host = new ClientHost(new Resources(_folder));
        // The second face starts at 0.9 seconds with an offset of 256 pixels, which on the 1024
        // wide sheet of NewState makes 0.25. Lost names a clip that is never saved.
        _animator = new(_pose, new[]
        {
            NewState(Stand, 1, new() { Loop = "stand", LoopFaceUV = "0(0,0);0.9(256,0)" }),
            NewState(Walk, 5, new() { Loop = "walk" }),
            NewState(Jump, 5, new() { Start = "jump" }),
            NewState(Lost, 5, new() { Start = "nowhere/lost" }),
        }.ToDictionary(state => state.ID));
    }

    public void Dispose()
    {
        // The host goes first, since its resources read from the folder.
        _host.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>
    /// PlayAnimation returns the clip's length, 0.4. At 0.39 seconds the jump still runs, at 0.41
    /// the default state has taken over, and three more seconds of looping must not call the
    /// listener again.
    /// </summary>
    [Fact]
    public void What_plays_once_ends_in_the_default_state_and_tells_so_once()
    {
        var told = new List<int>();
        _animator.SetDefaultAnimation(Stand);
        Assert.Equal(0.4f, _animator.PlayAnimation(Jump, onFinished: told.Add));
        Run(0.39f);
        Assert.Equal((Jump, 0), (_animator.CurrentState, told.Count));
        Run(0.02f);
        Assert.Equal(Stand, _animator.CurrentState);
        Run(3);
        Assert.Equal([Jump], told);
    }

    /// <summary>
    /// The callback empties the animator in the middle of its own update, which must neither throw
    /// nor start another state.
    /// </summary>
    [Fact]
    public void A_listener_to_the_end_may_remove_all_clips()
    {
        _animator.PlayAnimation(Jump, onFinished: _ => _animator.RemoveAllClips());
        Run(0.5f);
        Assert.Equal(0, _animator.CurrentState);
    }

    /// <summary>
    /// Loading and finding the clip each report an error, both expected here. The state counts as
    /// having length 0, so the next update moves on to the default.
    /// </summary>
    [Fact]
    public void A_missing_clip_ends_its_state_at_once()
    {
        _host.ExpectError("failed load nowhere/lost");
        _host.ExpectError("couldn't find clip lost");
        _animator.SetDefaultAnimation(Stand);
        Assert.Equal(0, _animator.PlayAnimation(Lost));
        Run(0.02f);
        Assert.Equal(Stand, _animator.CurrentState);
    }

    /// <summary>
    /// At 0.95 seconds the second face shows. At 1.15 the one-second clip has wrapped to 0.15, so
    /// the first face is back.
    /// </summary>
    [Fact]
    public void Loops_run_on_and_show_the_faces_of_their_time()
    {
        _animator.PlayAnimation(Stand);
        Run(0.5f);
        Assert.Equal(Vector2.Zero, _animator.FaceUV);
        Run(0.45f);
        Assert.Equal(new Vector2(0.25f, 0), _animator.FaceUV);
        Run(0.2f);
        Assert.Equal(Vector2.Zero, _animator.FaceUV);
        Assert.Equal(0.15f, _pose.Time, 0.001f);
    }

    /// <summary>
    /// Stand has priority 1 and Walk 5. With usingPriority the lower number wins: Walk is refused
    /// with a length of 0 while Stand plays, but Stand may replace Walk. Without it, anything is
    /// replaced.
    /// </summary>
    [Fact]
    public void A_state_of_lower_priority_number_gives_way_only_when_nobody_asks()
    {
        _animator.PlayAnimation(Stand);
        Assert.Equal(0, _animator.PlayAnimation(Walk, usingPriority: true));
        Assert.Equal(Stand, _animator.CurrentState);
        _animator.PlayAnimation(Walk);
        Assert.NotEqual(0, _animator.PlayAnimation(Stand, usingPriority: true));
    }

    /// <summary>
    /// Length 1 is Stand, still held after five seconds. On release the pose gets Jump with 0.4,
    /// and Walk, asked for earlier, is forgotten.
    /// </summary>
    [Fact]
    public void Frozen_it_remembers_the_last_clip_asked_for()
    {
        _animator.PlayAnimation(Stand);
        _animator.FreezeAnimating();
        _animator.PlayAnimation(Walk);
        _animator.PlayAnimation(Jump);
        Run(5);
        Assert.Equal(1, _pose.Clip!.Length);
        _animator.ReleaseAnimating();
        Assert.Equal(0.4f, _pose.Clip!.Length);
    }

    /// <summary>
    /// Speed is the clip's length over the wanted duration: 0.4 / 0.2 = 2 and 0.4 / 0.8 = 0.5. A
    /// duration of 0 can't be divided by and means normal speed.
    /// </summary>
    [Theory]
    [InlineData(0.2f, 2)]
    [InlineData(0.8f, 0.5f)]
    [InlineData(0, 1)]
    public void By_duration_the_speed_follows(float duration, float speed)
    {
        _animator.PlayAnimationByDuration(Jump, duration, isReserved: true);
        Assert.Equal(speed, _animator.PlayingSpeed, 0.001f);
    }

    private static JOVMeshAnimator.State NewState(int id, int priority, ModelsTable.AnimationTablePathData row) =>
        new(id, $"{id}", priority, [ClipGroup.Create(row, new Vector2(1024))!]);

    /// <summary>
    /// The track bears the name of the pose's only bone and moves nothing, as the tests look at
    /// time and not at shape.
    /// </summary>
    private void Save(string name, float length, bool loops)
    {
        using var file = File.Create(Path.Combine(_folder, name + MeshClip.Extension));
        new MeshClip(length, loops, [new("root", [BoneMove.None, BoneMove.None])]).Write(file);
    }

    /// <summary>
    /// Steps of at most 0.01 seconds imitate frames. A rest below 0.0001 is rounding left by the
    /// subtraction and gets no step of its own.
    /// </summary>
    private void Run(float seconds)
    {
        for (var left = seconds; left > 0.0001f; left -= 0.01f)
            _animator.Update(MathF.Min(left, 0.01f));
    }
}

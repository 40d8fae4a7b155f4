using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Client.Match;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The view of a character who waits in a cleared room. They appear in a puff of smoke, wait under an arrow, and jump away after the
/// meeting.
/// </summary>
public sealed class NpcView : FigureView
{
    private const float Size = 2.5f;
    private const float Girth = 1.8f;

    private readonly MMNPC _npc;
    private readonly JOVMeshCharacter _mesh;
    private float? _leavingFor;

    public NpcView(LevelView view, MMNPC npc) : this(view, npc, EventCharacter.Of(npc.Type)) { }

    private NpcView(LevelView view, MMNPC npc, EventCharacter look) : base(view, npc, Dress(look.CharacterId, look.Clothes), Girth)
    {
        (_npc, _mesh) = (npc, (JOVMeshCharacter)Mesh);
        _mesh.SetDefaultAnimation(look.Animation);
        _mesh.PlayAnimation(look.Animation);
        view.Play(EEffect.MMSummon, Ground, Girth);
    }

    public override void Update(float delta)
    {
        if (_npc.IsLeaving && _leavingFor == null)
        {
            _mesh.PlayAnimation(JOVMeshCharacter.EState.kReadyJump, 1.5f);
            View.Play(EEffect.MMSummon, Ground, Girth);
            _leavingFor = 0;
        }
        _leavingFor += delta;
        var gone = MathF.Min(1, (_leavingFor ?? 0) / MMNPC.LeaveTime);
        _mesh.SetLocalScale(new Vector3(Size / Girth * MathF.Max(0.02f, MathF.Min(_npc.Age * 6, 1) - gone * gone * gone)));
        Stand(delta, 180, 2 * gone * gone);
    }

    public override void Draw(in Painter painter)
    {
        if (!_npc.IsLeaving)
            painter.Put(View.Art.Arrow, Ground + new Vector2(0, Size * 1.15f + 0.45f + 0.1f * MathF.Sin(View.Time * 7)), Depth.Signs, scale: 0.8f, turn: -90);
    }
}

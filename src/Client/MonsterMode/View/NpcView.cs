/*
 * Shows a waiting character, dressed and animated according to the NPC's type. Update keeps the
 * figure in place and starts the jump when the simulation says that the character is leaving.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The view of a character who waits in a cleared room, and jumps away after the meeting.
/// </summary>
public sealed class NpcView : FigureView
{
    private const float Size = 2.5f;
    private const float Girth = 1.8f;

    private readonly MMNPC _npc;
    private readonly JOVMeshCharacter _mesh;
    private bool _isLeaving;

    public NpcView(LevelView view, MMNPC npc) : this(view, npc, EventCharacter.Of(npc.Type)) { }

    private NpcView(LevelView view, MMNPC npc, EventCharacter look) : base(view, npc, Dress(look.CharacterId, look.Clothes), Girth)
    {
        (_npc, _mesh) = (npc, (JOVMeshCharacter)Mesh);
        _mesh.SetDefaultAnimation(look.Animation);
        _mesh.PlayAnimation(look.Animation);
        _mesh.SetLocalScale(new Vector3(Size / Girth));
    }

    public override void Update(float delta)
    {
        // Comparing with the value from the last update starts the jump only once, when IsLeaving
        // turns true; otherwise the clip would restart on each update.
        if (_npc.IsLeaving && !_isLeaving)
            _mesh.PlayAnimation(JOVMeshCharacter.EState.kReadyJump, 1.5f);
        _isLeaving = _npc.IsLeaving;
        // The angle counts from up, so 180 makes the character face down the screen.
        Stand(180);
    }
}

using System.Numerics;
using Kiv.Client.View.Mesh;
using Kiv.Engine.Meshes;
using Kiv.Tables.Characters;

namespace Kiv.Check;

/// <summary>Whether the models, clips and faces that the tables name are there and fit each other.</summary>
internal sealed class FigureCheck(Findings findings)
{
    [Check("figures")]
    private static void Run(Findings findings)
    {
        findings.LoadTables();
        if (!findings.IsForged)
            return;
        findings.Resources.AddLoader(SkinnedMesh.Extension, SkinnedMesh.Read);
        findings.Resources.AddLoader(MeshClip.Extension, MeshClip.Read);
        var check = new FigureCheck(findings);
        foreach (var model in ModelsTable.Get()!.Rows)
            check.CheckModel(model);
        foreach (var part in CharacterPartTable.Get()!.Rows)
            check.CheckPart(part);
    }

    private void CheckModel(ModelsTable.ModelsData model)
    {
        var bones = BonesOf(model);
        foreach (var bone in new[] { model.BonePelvis, model.BoneShadowPoint, model.BoneSeat, model.BoneHeadTop, model.BoneHeadFront, model.BoneBodyrear,
            model.BoneRIghtHand })
            if (AnimationData.IsPresent(bone) && !bones.Contains(bone))
                findings.Add("Tables/Json/Models", 1, $"model {model.ModelID}: its mesh has no bone {bone}; it has {string.Join(", ", bones)}");
        foreach (var row in model.AnimationTablePathDataList)
        {
            CheckClip(model, row, row.Start, row.StartFaceUV);
            CheckClip(model, row, row.Loop, row.LoopFaceUV);
            CheckClip(model, row, row.Random0, row.Random0FaceUV);
        }
    }

    private IReadOnlyCollection<string> BonesOf(ModelsTable.ModelsData model)
    {
        var path = CharacterPartTable.GetTableRow(model.HeadID) is { } head
            ? $"{head.RootPath}/Characters/Parts/Meshes/mesh_{head.FileName}"
            : $"{model.RootPath}/{(model.StateType == 4 ? "Pets" : "Vehicles")}/Parts/Meshes/mesh_{model.SubData1}";
        if (findings.Resources.Load<SkinnedMesh>(path) is { } mesh)
            return [.. mesh.Bones.Select(bone => bone.Name)];
        findings.Add("Tables/Json/Models", 1, $"model {model.ModelID}: there is no mesh {path}");
        return [];
    }

    private void CheckClip(ModelsTable.ModelsData model, ModelsTable.AnimationTablePathData row, string path, string faces)
    {
        if (!AnimationData.IsPresent(path))
            return;
        var table = $"Tables/Json/{model.AnimationTablePath}";
        if (findings.Resources.Load<MeshClip>(path) == null)
            findings.Add(table, 1, $"state {row.StateID}: there is no clip {path}");
        // Before its first key a text shows the face of its last one.
        if (new AnimationData(path, faces, Vector2.One).FaceDatas is [{ Time: not 0 }, ..])
            findings.Add(table, 1, $"state {row.StateID}: the faces of {path} should begin at 0: {faces}");
    }

    private void CheckPart(CharacterPartTable.CharacterPartData part)
    {
        var folder = part.PartType is "head" or "body" ? "Characters" : "Accessories";
        foreach (var name in new[] { part.FileName, part.SubMeshPath, part.SubMesh2Path })
            if (AnimationData.IsPresent(name) && findings.Resources.Load<SkinnedMesh>($"{part.RootPath}/{folder}/Parts/Meshes/mesh_{name}") == null)
                findings.Add("Tables/Json/CharacterPart", 1, $"item {part.ItemID}: there is no mesh {name}");
    }
}

/*
 * Checks the figure tables against the forged models, clips, faces and textures. Run registers the
 * loaders for meshes and clips, then checks the models, the character parts and the surfaces of
 * the meshes. Has answers whether a resource exists and also notes in _named that a table asked
 * for it. ReportUnused relies on these notes, so it must run after the other checks.
 */
using System.Numerics;
using Kiv.Client.Figures;
using Kiv.Engine.Meshes;
using Kiv.Tables.Characters;

namespace Kiv.Check;

/// <summary>
/// Checks that the models, clips and faces in the tables exist and fit together, and that no mesh is torn. A strict run also lists those that no table uses.
/// </summary>
internal sealed class FigureCheck(Findings findings)
{
    private const string Models = "Tables/Json/Models", Parts = "Tables/Json/CharacterPart";

    /// <summary>
    /// Holds the paths that Has was asked for, whether they exist or not. Case is ignored, so a
    /// difference in case doesn't make a file look unused.
    /// </summary>
    private readonly HashSet<string> _named = new(StringComparer.OrdinalIgnoreCase);

    [Check("figures")]
    private static void Run(Findings findings)
    {
        findings.LoadTables();
        // The checks below read made files, so without them there is nothing to compare.
        if (!findings.IsForged)
            return;
        // The loaders must be known before BonesOf and SurfaceOf load the first mesh.
        findings.Resources.AddLoader(SkinnedMesh.Extension, SkinnedMesh.Read);
        findings.Resources.AddLoader(MeshClip.Extension, MeshClip.Read);
        var check = new FigureCheck(findings);
        foreach (var model in ModelsTable.Get()!.Rows)
            check.CheckModel(model);
        foreach (var part in CharacterPartTable.Get()!.Rows)
            check.CheckPart(part);
        check.CheckSurfaces();
        if (findings.IsStrict)
            check.ReportUnused();
    }

    private void CheckModel(ModelsTable.ModelsData model)
    {
        var bones = BonesOf(model);
        string[] needed =
            [model.BonePelvis, model.BoneShadowPoint, model.BoneSeat, model.BoneHeadTop, model.BoneHeadFront, model.BoneBodyrear, model.BoneRIghtHand];
        // Columns that name no bone are left out. Except also removes duplicates, so a bone that
        // is named in two columns is reported once.
        foreach (var bone in needed.Where(AnimationData.IsPresent).Except(bones))
            findings.Add(Models, 1, $"model {model.ModelID}: its mesh has no bone {bone}; it has {string.Join(", ", bones)}");
        var templates = $"{model.RootPath}/{(model.StateType == 4 ? "Pets" : "Vehicles")}/Templates/";
        if (AnimationData.IsPresent(model.AdditionalObject) && !Has(templates + model.AdditionalObject))
            findings.Add(Models, 1, $"model {model.ModelID}: there is no template {templates}{model.AdditionalObject}");
        if (AnimationData.IsPresent(model.BonePath))
            findings.Add(Models, 1, $"model {model.ModelID}: BonePath has no effect, since every mesh brings its own bones; leave it out");
        foreach (var row in model.AnimationTablePathDataList)
            foreach (var (path, faces) in new[]
            {
                (row.Start, row.StartFaceUV), (row.Loop, row.LoopFaceUV), (row.Random0, row.Random0FaceUV), (row.Random1, row.Random1FaceUV),
                (row.Random2, row.Random2FaceUV), (row.Random3, row.Random3FaceUV), (row.Random4, row.Random4FaceUV), (row.Random5, row.Random5FaceUV),
            })
                CheckClip(model, row, path, faces);
    }

    /// <summary>
    /// A model whose HeadID has a row in the part table takes its bones from the mesh of that head.
    /// Others use the mesh named by SubData1, in a folder chosen by StateType: 2 gives Vehicles, 4
    /// gives Pets, the rest Monsters. A missing mesh is reported here and gives an empty list.
    /// </summary>
    private IReadOnlyCollection<string> BonesOf(ModelsTable.ModelsData model)
    {
        var path = CharacterPartTable.GetTableRow(model.HeadID) is { } head
            ? $"{head.RootPath}/Characters/Parts/Meshes/mesh_{head.FileName}"
            : $"{model.RootPath}/{model.StateType switch { 2 => "Vehicles", 4 => "Pets", _ => "Monsters" }}/Parts/Meshes/mesh_{model.SubData1}";
        if (Has(path) && findings.Resources.Load<SkinnedMesh>(path) is { } mesh)
            return [.. mesh.Bones.Select(bone => bone.Name)];
        findings.Add(Models, 1, $"model {model.ModelID}: there is no mesh {path}");
        return [];
    }

    private void CheckClip(ModelsTable.ModelsData model, ModelsTable.AnimationTablePathData row, string path, string faces)
    {
        // A state need not fill all its clips, so an absent path is no fault.
        if (!AnimationData.IsPresent(path))
            return;
        var table = $"Tables/Json/{model.AnimationTablePath}";
        if (!Has(path))
            findings.Add(table, 1, $"state {row.StateID}: there is no clip {path}");
        // The first face must be at time 0. Otherwise the animation would show its last face before that time.
        if (new AnimationData(path, faces, Vector2.One).FaceDatas is [{ Time: not 0 }, ..])
            findings.Add(table, 1, $"state {row.StateID}: the faces of {path} should begin at 0: {faces}");
    }

    private void CheckPart(CharacterPartTable.CharacterPartData part)
    {
        if (ItemResource.Of(part) is not { } item)
        {
            findings.Add(Parts, 1, $"item {part.ItemID}: {part.PartType} is no type of part");
            return;
        }
        foreach (var decal in new[] { part.DecalTexturePath, part.Decal2TexturePath }.Where(path => AnimationData.IsPresent(path) && !Has(path)))
            findings.Add(Parts, 1, $"item {part.ItemID}: there is no decal {decal}");
        if (part.IsSubmeshCombinable || part.IsSubmesh2Combinable)
            findings.Add(Parts, 1, $"item {part.ItemID}: sub-meshes are always drawn on their own; leave out that they can be combined");
        // An accessory can be shown by a template instead of a mesh, so its missing meshes are
        // accepted below if the template exists.
        var hasTemplate = item.IsAccessory && Has(item.TemplatePath);
        var wearers = ModelsTable.Get()!.Rows.Where(model => model.HeadID != 0).ToList();
        // A file name can contain a placeholder for the model, so one name stands for a mesh per
        // wearer. With two wearers, a name with the placeholder gives two meshes; one without it
        // gives the same name twice, which Distinct reduces to one.
        var names = from name in new[] { part.FileName, part.SubMeshPath, part.SubMesh2Path }.Where(AnimationData.IsPresent)
                    from model in wearers
                    select name.Replace(ItemResource.ModelName, model.Name);
        // Has must stay in front of hasTemplate. The other way round, it would not be called for
        // accessories with a template, and a strict run would list their meshes as unused.
        foreach (var name in names.Distinct().Where(name => !Has($"{item.PartsFolder}Meshes/mesh_{name}") && !hasTemplate))
            findings.Add(Parts, 1, $"item {part.ItemID}: there is no mesh {name}");
        foreach (var path in item.AdditionalObjectPaths.Where(path => !Has(path)))
            findings.Add(Parts, 1, $"item {part.ItemID}: there is no template {path}");
    }

    /// <summary>The meshes for matches have fewer triangles, but almost the same surface as the fine ones. Only a hole takes away more than a tenth.</summary>
    private void CheckSurfaces()
    {
        const string Fine = "_fine";
        // Each fine mesh is compared with the mesh of the same name without the suffix. If the
        // fine one measures 100, the other is reported below 88.
        foreach (var path in findings.Resources.PathsBelow("Models/").Where(path => path.EndsWith(Fine, StringComparison.Ordinal)))
            if (SurfaceOf(path[..^Fine.Length]) < 0.88f * SurfaceOf(path))
                findings.Add(Models, 1, $"{path[..^Fine.Length]} has a hole: {path} has much more surface");
    }

    /// <summary>
    /// The length of the cross product is twice the area of a triangle: sides of 3 and 4 at a right
    /// angle give 12, not 6. The sum is thus double the surface, which doesn't matter as long as
    /// only two such sums are compared.
    /// </summary>
    private float SurfaceOf(string path)
    {
        var mesh = findings.Resources.Load<SkinnedMesh>(path)!;
        Vector3 At(int index) => mesh.Vertices[mesh.Indices[index]].Position;
        return Enumerable.Range(0, mesh.Indices.Length / 3).Sum(i => Vector3.Cross(At(3 * i + 1) - At(3 * i), At(3 * i + 2) - At(3 * i)).Length());
    }

    /// <summary>
    /// Besides answering, this marks the path as used, together with its fine mesh and its texture:
    /// Meshes/mesh_a also marks Meshes/mesh_a_fine and Textures/tex_a. Checking existence in
    /// another way would make used files show up in ReportUnused.
    /// </summary>
    private bool Has(string path)
    {
        // A mesh also uses its texture.
        _named.UnionWith([path, path + "_fine", path.Replace("Meshes/mesh_", "Textures/tex_")]);
        return findings.Resources.Exists(path);
    }

    private void ReportUnused()
    {
        // Only files in these folders are expected to be named by a table, so unnamed files
        // elsewhere below Models are not reported.
        string[] kinds = ["/meshes/", "/textures/", "/decals/", "/animations/", "/template/", "/templates/"];
        foreach (var path in findings.Resources.PathsBelow("Models/").Where(path => !_named.Contains(path)))
            if (kinds.Any(kind => path.Contains(kind, StringComparison.OrdinalIgnoreCase)))
                findings.Add(Models, 1, $"no table names {path}");
    }
}

using Kiv.Tables.Characters;

namespace Kiv.Client.Figures;

/// <summary>The data that one kind of mesh, such as characters or pets, uses from the tables.</summary>
internal sealed record MeshKind(string Folder, Func<ModelsTable.ModelsData, IEnumerable<(int Bone, string Name)>> Bones)
{
    public static readonly MeshKind Character = new("Characters", model =>
    [
        ((int)JOVMeshCharacter.EBoneType.kBodyrear, model.BoneBodyrear),
        ((int)JOVMeshCharacter.EBoneType.kHeadFront, model.BoneHeadFront),
        ((int)JOVMeshCharacter.EBoneType.kHeadTop, model.BoneHeadTop),
        ((int)JOVMeshCharacter.EBoneType.kDummyFxBg, model.BoneFxBg),
        ((int)JOVMeshCharacter.EBoneType.kHeadtopEffect, model.BoneHeadtopEffect),
        ((int)JOVMeshCharacter.EBoneType.kDummyTail, model.BoneTail),
        ((int)JOVMeshCharacter.EBoneType.kBodyFx, model.BoneBodyfx),
        ((int)JOVMeshCharacter.EBoneType.kShadowPoint, model.BoneShadowPoint),
        ((int)JOVMeshCharacter.EBoneType.kPelvis, model.BonePelvis),
        ((int)JOVMeshCharacter.EBoneType.kLeftHand, model.BoneLeftHand),
        ((int)JOVMeshCharacter.EBoneType.kRightHand, model.BoneRIghtHand),
        ((int)JOVMeshCharacter.EBoneType.kDummyHeadtop, model.BoneDummyHeadtop),
        ((int)JOVMeshCharacter.EBoneType.kShotPoint, model.BoneShotPoint),
    ]);

    public static readonly MeshKind Pet = new("Pets", model =>
    [
        ((int)JOVMeshPet.EBoneType.kPelvis, model.BonePelvis),
        ((int)JOVMeshPet.EBoneType.kShadowPoint, model.BoneShadowPoint),
        ((int)JOVMeshPet.EBoneType.kBodyFX, model.BoneBodyfx),
    ]);

    public static readonly MeshKind Vehicle = new("Vehicles", model =>
    [
        ((int)JOVMeshVehicle.EBoneType.kSeat, model.BoneSeat),
        ((int)JOVMeshVehicle.EBoneType.kPelvis, model.BonePelvis),
        ((int)JOVMeshVehicle.EBoneType.kShadowPoint, model.BoneShadowPoint),
    ]);

    public static readonly MeshKind Monster = new("Monsters", model =>
    [
        ((int)JOVMeshMonster.EBoneType.kPelvis, model.BonePelvis),
        ((int)JOVMeshMonster.EBoneType.kShadowPoint, model.BoneShadowPoint),
        ((int)JOVMeshMonster.EBoneType.kBodyFx, model.BoneBodyfx),
        ((int)JOVMeshMonster.EBoneType.kDummyForFx, model.BoneDummyForFx),
        ((int)JOVMeshMonster.EBoneType.kShotPoint, model.BoneShotPoint),
        ((int)JOVMeshMonster.EBoneType.kDummyHeadtop, model.BoneDummyHeadtop),
    ]);

    /// <summary>Returns the folder with the parts of this kind.</summary>
    public string PartsOf(string rootPath) => $"{rootPath}/{Folder}/Parts/";

    /// <summary>Returns the folder with the templates of additional objects. Monsters use the folder of the vehicles.</summary>
    public string TemplatesOf(string rootPath) => $"{rootPath}/{(this == Monster ? Vehicle : this).Folder}/Templates/";
}

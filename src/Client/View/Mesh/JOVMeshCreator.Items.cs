using Kiv.Tables.Characters;

namespace Kiv.Client.View.Mesh;

public sealed partial class JOVMeshCreator
{
    public ItemResource? CreateItemResource(int itemId)
    {
        if (CharacterPartTable.GetTableRow(itemId) is not { } row || MeshSegment.Load(MeshKind.Character.PartsOf(row.RootPath), row.FileName) is not { } segment)
            return null;
        return new(itemId, 0, segment);
    }
}

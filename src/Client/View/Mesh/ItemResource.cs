namespace Kiv.Client.View.Mesh;

/// <summary>What a character can wear in one place: a head, a body, a hat.</summary>
/// <param name="PartType">The place: one item each.</param>
public sealed record ItemResource(int ItemID, int PartType, MeshSegment Segment);

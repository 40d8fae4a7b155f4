/*
 * Sorts scene objects depth-first, parents before their children, by lifting the deeper one to the
 * other's level and then comparing siblings.
 */
using Kiv.Engine.Scene;

namespace Kiv.Engine.Ui;

internal static class TreeOrder
{
    /// <summary>Compares two objects by their order in the scene tree.</summary>
    public static int Compare(SceneObject a, SceneObject b)
    {
        var (depthA, depthB) = (GetDepth(a), GetDepth(b));
        var (upA, upB) = (a, b);
        for (var i = depthA; i > depthB; i--)
            upA = upA.Parent!;
        for (var i = depthB; i > depthA; i--)
            upB = upB.Parent!;
        // One object is the other's ancestor, or both are the same: depths 1 and 3 give -2, equal
        // depths 0.
        if (upA == upB)
            return depthA - depthB;
        // At equal depth, both reach the roots together, where two null parents end the loop.
        while (upA.Parent != upB.Parent)
            (upA, upB) = (upA.Parent!, upB.Parent!);
        return upA.SiblingIndex - upB.SiblingIndex;
    }

    private static int GetDepth(SceneObject at)
    {
        var depth = 0;
        for (var parent = at.Parent; parent != null; parent = parent.Parent)
            depth++;
        return depth;
    }
}

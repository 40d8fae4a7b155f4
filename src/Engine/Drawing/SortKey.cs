namespace Kiv.Engine.Drawing;

/// <summary>
/// What is drawn over what: a higher layer covers a lower one, within it a smaller z covers a larger one,
/// then a higher order a lower one, then the later drawn the earlier.
/// </summary>
public readonly record struct SortKey(int Layer, float Z = 0, int Order = 0)
{
    /// <summary>On the interface the order alone decides, and its screens count far beyond what an order can hold elsewhere.</summary>
    public static SortKey OfInterface(int order) => new(Scene.Layers.Ui, -order);

    /// <summary>Smaller is drawn first.</summary>
    internal ulong Value
    {
        get
        {
            // The bits of a float sort like a number once negative ones are turned round; larger z comes first.
            var bits = BitConverter.SingleToInt32Bits(Z + 0f);
            var rising = (uint)(bits ^ ((bits >> 31) & int.MaxValue)) ^ 0x80000000u;
            return (ulong)(byte)(Math.Clamp(Layer, -128, 127) + 128) << 48
                | (ulong)~rising << 16
                | (ushort)(Math.Clamp(Order, short.MinValue, short.MaxValue) - short.MinValue);
        }
    }
}

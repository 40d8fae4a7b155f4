using System.Collections;

namespace Kiv.Common;

public static class BitArrayExtension
{
    /// <summary>Returns the number in a group of bits, with the lowest bit first. Bits beyond the end of the array count as 0.</summary>
    public static int GetNumeral(this BitArray array, int startIndex, int bitLength)
    {
        if (bitLength > 32)
            return 0;
        var number = 0;
        for (var i = 0; i < bitLength && startIndex + i < array.Length; i++)
            number |= (array[startIndex + i] ? 1 : 0) << i;
        return number;
    }

    /// <summary>Returns all bits as a number; 0 if there are more than 32.</summary>
    public static int ToNumeral(this BitArray? array) => array == null ? 0 : array.GetNumeral(0, array.Length);
}

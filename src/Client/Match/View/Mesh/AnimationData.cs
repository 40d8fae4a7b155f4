using System.Globalization;
using System.Numerics;

namespace Kiv.Client.Match;

/// <summary>A clip by its path, with the places of the face sheet that it shows.</summary>
public sealed class AnimationData
{
    private readonly List<FaceUV> _faces = [];

    /// <param name="faceText">Keys such as "0(0,0);2.4(256,0)": seconds, then pixels on the sheet from its upper left.</param>
    public AnimationData(string path, string faceText, Vector2 faceTextureSize)
    {
        FilePath = path;
        ClipName = path[(path.LastIndexOf('/') + 1)..];
        if (!IsPresent(faceText))
            return;
        foreach (var key in faceText.Split(';', StringSplitOptions.RemoveEmptyEntries))
            if (ReadKey(key, faceTextureSize) is { } face)
                _faces.Add(face);
            else
                Debug.LogError($"{path}: \"{key}\" in \"{faceText}\" is no face key; write one like 2.4(256,0)");
    }

    public readonly record struct FaceUV(float Time, Vector2 Offset);

    public string FilePath { get; }

    /// <summary>What the clip is known by on its mesh.</summary>
    public string ClipName { get; }

    public IReadOnlyList<FaceUV> FaceDatas => _faces;

    /// <summary>Whether a column of the animation tables holds anything.</summary>
    public static bool IsPresent(string text) => text is not ("" or "NONE");

    /// <summary>The offset of the last key at or before the time. Before the first key it is the last one's, as if the clip had run before.</summary>
    public Vector2 GetFaceUV(float time)
    {
        if (_faces.Count == 0)
            return Vector2.Zero;
        for (var i = 0; i < _faces.Count - 1; i++)
            if (_faces[i].Time <= time && time <= _faces[i + 1].Time)
                return _faces[i].Offset;
        return _faces[^1].Offset;
    }

    private static FaceUV? ReadKey(string key, Vector2 size)
    {
        if (key.Trim().TrimEnd(')').Split('(', ',') is not [var time, var x, var y]
            || !float.TryParse(time, CultureInfo.InvariantCulture, out var seconds)
            || !int.TryParse(x, CultureInfo.InvariantCulture, out var across)
            || !int.TryParse(y, CultureInfo.InvariantCulture, out var down))
            return null;
        return new(seconds, new Vector2(across, -down) / Vector2.Max(size, Vector2.One));
    }
}

using System.Globalization;
using System.Numerics;

namespace Kiv.Client.Figures;

/// <summary>An animation clip and the faces that the character shows during the clip.</summary>
public sealed class AnimationData
{
    private readonly List<FaceUV> _faces = [];

    /// <param name="faceText">The faces as text such as "0(0,0);2.4(256,0)". Each one has a time in seconds and a position on the texture,
    /// in pixels from the upper left corner.</param>
    public AnimationData(string path, string faceText, Vector2 faceTextureSize)
    {
        FilePath = path;
        ClipName = path[(path.LastIndexOf('/') + 1)..];
        if (!IsPresent(faceText))
            return;
        foreach (var key in faceText.Split(';', StringSplitOptions.RemoveEmptyEntries))
            if (ReadKey(key, faceText, faceTextureSize) is { } face)
                _faces.Add(face);
            else
                Debug.LogError($"{path}: \"{key}\" in \"{faceText}\" is no face key; write one like 2.4(256,0)");
    }

    public readonly record struct FaceUV(float Time, Vector2 Offset);

    public string FilePath { get; }

    /// <summary>The name of the clip within its mesh.</summary>
    public string ClipName { get; }

    public IReadOnlyList<FaceUV> FaceDatas => _faces;

    /// <summary>Whether a column of the animation tables contains a value.</summary>
    public static bool IsPresent(string text) => text is not ("" or "NONE");

    /// <summary>
    /// Returns the texture offset of the face at this time. Before the time of the first face it is the last one, as if the clip were
    /// repeating.
    /// </summary>
    public Vector2 GetFaceUV(float time)
    {
        if (_faces.Count == 0)
            return Vector2.Zero;
        for (var i = 0; i < _faces.Count - 1; i++)
            if (_faces[i].Time <= time && time <= _faces[i + 1].Time)
                return _faces[i].Offset;
        return _faces[^1].Offset;
    }

    /// <summary>Reads one key. A number that can't be read is reported and counts as 0. Returns null if a part of the key is missing.</summary>
    private FaceUV? ReadKey(string key, string faceText, Vector2 size)
    {
        if (key.Trim().TrimEnd(')').Split('(', ',') is not [var time, var x, var y])
            return null;
        if (!float.TryParse(time, CultureInfo.InvariantCulture, out var seconds))
            Debug.LogError($"a time value has been written wrong. failed parse to float. {FilePath},{faceText}");
        if (!int.TryParse(x, CultureInfo.InvariantCulture, out var across))
            Debug.LogError($"failed parse to vector x. {FilePath}{faceText}");
        if (!int.TryParse(y, CultureInfo.InvariantCulture, out var down))
            Debug.LogError($"failed parse to vector y. {FilePath}{faceText}");
        return new(seconds, new Vector2(across, -down) / Vector2.Max(size, Vector2.One));
    }
}

namespace Kiv.Engine.Drawing;

/// <summary>The engine's own shaders. Colours are multiplied by their alpha throughout.</summary>
internal static class ShaderText
{
    public const string SpriteVertex = """
        uniform mat4 view;
        layout(location = 0) in vec2 corner;
        layout(location = 1) in vec2 cornerUv;
        layout(location = 2) in vec4 cornerColor;
        layout(location = 3) in vec4 cornerEffect;
        out vec2 uv;
        out vec4 color;
        out vec4 effect;
        void main()
        {
            gl_Position = view * vec4(corner, 0.0, 1.0);
            uv = cornerUv;
            color = cornerColor;
            effect = cornerEffect;
        }
        """;

    /// <summary>What shaders of flat things may read. With a material, `effect.xy` runs from 0 to 1 over each sprite, y up.</summary>
    public const string SpriteInputs = """
        uniform sampler2D picture;
        in vec2 uv;
        in vec4 color;
        in vec4 effect;
        out vec4 result;

        """;

    /// <summary>The texture in the tint, with a colour laid over it.</summary>
    public const string Sprite = """
        void main()
        {
            result = texture(picture, uv) * color;
            result.rgb = mix(result.rgb, effect.rgb * result.a, effect.a);
        }
        """;

    /// <summary>Sprites with pictures of meshes among them; those have their uv four to the left.</summary>
    public const string Figures = """
        uniform sampler2D figures;
        void main()
        {
            if (uv.x < -2.0)
                result = textureLod(figures, uv + vec2(4.0, 0.0), 0.0) * color;
            else
                result = texture(picture, uv) * color;
            result.rgb = mix(result.rgb, effect.rgb * result.a, effect.a);
        }
        """;

    /// <summary>The texture in the tint only: what most materials start from.</summary>
    public const string Plain = """
        void main()
        {
            result = texture(picture, uv) * color;
        }
        """;

    /// <summary>Letters from their distance field: `effect.x` is where the edge lies, `effect.y` how far it is blurred.</summary>
    public const string Text = """
        void main()
        {
            float distance = texture(picture, uv).r;

            // Half a pixel of the screen, in the field's measure: pages of 2048, 28 pixels from none to all.
            float pixel = length(fwidth(uv)) * (2048.0 * 0.5 / 28.0);
            float blur = pixel + effect.y;
            result = color * smoothstep(effect.x - blur, effect.x + blur, distance);
        }
        """;

    /// <summary>
    /// Moves a mesh by its bones; `bones` holds three rows for each. With OUTLINE the mesh grows by `_Outline.x` units,
    /// and only what looks away is drawn, so that a rim stays round it.
    /// </summary>
    public const string MeshVertex = """
        uniform mat4 view;
        uniform vec4 bones[192];
        uniform vec2 depth;
        uniform vec4 _Outline;
        uniform vec4 _FaceUV;
        uniform vec4 _TeamColor = vec4(1.0);
        uniform vec4 _OutlineColor = vec4(0.17, 0.14, 0.31, 1.0);
        uniform vec4 _OutlineColorRatio = vec4(0.7);
        uniform vec4 laid = vec4(0.0, 0.0, 0.0, 1.0);
        layout(location = 0) in vec3 corner;
        layout(location = 1) in vec3 cornerNormal;
        layout(location = 2) in vec2 cornerUv;
        layout(location = 3) in vec4 cornerColor;
        layout(location = 4) in vec4 cornerBones;
        layout(location = 5) in vec4 cornerWeights;
        out vec2 uv;
        out vec3 color;

        void main()
        {
            vec4 rows[3] = vec4[3](vec4(0.0), vec4(0.0), vec4(0.0));
            for (int i = 0; i < 4; i++)
            {
                int bone = int(cornerBones[i]) * 3;
                for (int row = 0; row < 3; row++)
                    rows[row] += cornerWeights[i] * bones[bone + row];
            }
            vec4 value = vec4(corner, 1.0);
            vec3 place = vec3(dot(rows[0], value), dot(rows[1], value), dot(rows[2], value));
        #ifdef OUTLINE
            vec3 normal = normalize(vec3(dot(rows[0].xyz, cornerNormal), dot(rows[1].xyz, cornerNormal), dot(rows[2].xyz, cornerNormal)));
            place.xy += normal.xy / max(length(normal.xy), 0.4) * _Outline.x;

            // A little behind its solid, so that lines end where solids touch.
            place.z += max(_Outline.x, _Outline.y);
        #endif
            gl_Position = view * vec4(place, 1.0);
            gl_Position.z = clamp((place.z - depth.x) / depth.y, -1.0, 1.0);
        #ifdef ENABLE_DECAL
            uv = cornerUv.y < -50.0 ? cornerUv : cornerUv + _FaceUV.xy;
        #else
            uv = cornerUv + _FaceUV.xy;
        #endif

            // Grey of one half shows the team's colour as it is; darker greys shade it, lighter ones light it.
            vec3 own = cornerColor.rgb;
            vec3 team = mix(2.0 * own * _TeamColor.rgb, 1.0 - 2.0 * (1.0 - own) * (1.0 - _TeamColor.rgb), step(0.5, own));
            vec3 shown = mix(own, team, cornerColor.a);
        #ifdef OUTLINE
            shown = mix(shown * 0.45, _OutlineColor.rgb, _OutlineColorRatio.x);
        #endif
            color = shown * laid.w + laid.rgb;
        }

        """;

    /// <summary>`laid` is what all colours laid over the mesh add, and in `w` what they leave of its own.</summary>
    public const string MeshInputs = """
        uniform sampler2D picture;
        uniform vec4 laid = vec4(0.0, 0.0, 0.0, 1.0);
        in vec2 uv;
        in vec3 color;
        out vec4 result;

        """;

    /// <summary>
    /// Corner colours hold the light; their alpha is the share by which the team's colour replaces the mesh's own.
    /// The texture lies over both, or one of the decals where the uv are a hundred or more below it.
    /// PERF: the triangles are tiny, so all that can be is done for their corners.
    /// </summary>
    public const string Mesh = """
        // MESH
        #ifdef ENABLE_DECAL
        uniform sampler2D _DecalTex;
        uniform sampler2D _Decal2Tex;
        uniform sampler2D _Decal3Tex;
        uniform sampler2D _Decal4Tex;
        vec4 paint()
        {
            float number = floor(0.5 - uv.y / 100.0);
            if (number < 0.5)
                return texture(picture, uv);
            vec2 at = uv + vec2(0.0, 100.0 * number);
            if (any(greaterThan(abs(at - 0.5), vec2(0.5))))
                return vec4(0.0);
            return number < 1.5 ? texture(_DecalTex, at) : number < 2.5 ? texture(_Decal2Tex, at)
                : number < 3.5 ? texture(_Decal3Tex, at) : texture(_Decal4Tex, at);
        }
        #else
        vec4 paint()
        {
            return texture(picture, uv);
        }
        #endif

        void main()
        {
        #ifdef OUTLINE
            result = vec4(color, 1.0);
        #else
            vec4 painted = paint();
            result = vec4(painted.rgb * laid.w + laid.rgb * painted.a + color * (1.0 - painted.a), 1.0);
        #endif
        }
        """;

    public static string? Find(string name) => name switch
    {
        "Sprite" => Sprite,
        "Figures" => Figures,
        "Plain" => Plain,
        "Text" => Text,
        "Mesh" => Mesh,
        _ => null,
    };
}

namespace Kiv.Engine.Drawing;

/// <summary>The shaders of the engine. All colours are multiplied by their alpha.</summary>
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

    /// <summary>
    /// The values that shaders for flat items can read. If there is a material, `effect.xy` runs from 0 to 1 over each sprite, from its
    /// lower left corner.
    /// </summary>
    public const string SpriteInputs = """
        uniform sampler2D picture;
        in vec2 uv;
        in vec4 color;
        in vec4 effect;
        out vec4 result;

        """;

    /// <summary>Multiplies the texture by the tint, and puts the overlay colour over it.</summary>
    public const string Sprite = """
        void main()
        {
            result = texture(picture, uv) * color;
            result.rgb = mix(result.rgb, effect.rgb * result.a, effect.a);
        }
        """;

    /// <summary>Draws sprites and mesh pictures in the same call. The uv of mesh pictures are shifted to the left by four.</summary>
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

    /// <summary>Multiplies the texture by the tint, and does nothing else. Most materials start from this shader.</summary>
    public const string Plain = """
        void main()
        {
            result = texture(picture, uv) * color;
        }
        """;

    /// <summary>Draws letters from their distance field. `effect.x` is the position of the edge.</summary>
    public const string Text = """
        void main()
        {
            float distance = texture(picture, uv).r;

            // Half a pixel of the screen, in units of the field. A page has 2048 pixels, and the field rises from 0 to 1 within 28 of them.
            float pixel = length(fwidth(uv)) * (2048.0 * 0.5 / 28.0);

            // Where the field ends, it is 0. There the letter must be invisible, or small letters with a wide outline would have a grey box.
            result = color * smoothstep(max(effect.x - pixel, 0.0), effect.x + pixel, distance);
        }
        """;

    /// <summary>
    /// Moves the vertices of a mesh by its bones. `bones` contains three rows for each bone. With OUTLINE, the mesh becomes larger by
    /// `_Outline.x` units and only its back faces are drawn, so that a border remains visible around it.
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

            // Moves the outline slightly back, so that it is hidden where two meshes touch.
            place.z += max(_Outline.x, _Outline.y);
        #endif
            gl_Position = view * vec4(place, 1.0);
            gl_Position.z = clamp((place.z - depth.x) / depth.y, -1.0, 1.0);
        #ifdef ENABLE_DECAL
            uv = cornerUv.y < -50.0 ? cornerUv : cornerUv + _FaceUV.xy;
        #else
            uv = cornerUv + _FaceUV.xy;
        #endif

            // A grey of 0.5 shows the team's colour unchanged. Darker greys make it darker, and lighter ones make it lighter.
            vec3 own = cornerColor.rgb;
            vec3 team = mix(2.0 * own * _TeamColor.rgb, 1.0 - 2.0 * (1.0 - own) * (1.0 - _TeamColor.rgb), step(0.5, own));
            vec3 shown = mix(own, team, cornerColor.a);
        #ifdef OUTLINE
            shown = mix(shown * 0.45, _OutlineColor.rgb, _OutlineColorRatio.x);
        #endif
            color = shown * laid.w + laid.rgb;
        }

        """;

    /// <summary>`laid.rgb` is the sum of all colours over the mesh, and `laid.w` is how much of the mesh's own colour remains.</summary>
    public const string MeshInputs = """
        uniform sampler2D picture;
        uniform vec4 laid = vec4(0.0, 0.0, 0.0, 1.0);
        in vec2 uv;
        in vec3 color;
        out vec4 result;

        """;

    /// <summary>
    /// The colours of the vertices contain the light. Their alpha is the proportion of the team's colour. The texture is drawn over both.
    /// If the uv are at least 100 below the texture, a decal is drawn instead. PERF: the triangles are tiny, so as much as possible is
    /// calculated for the vertices and not for each pixel.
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

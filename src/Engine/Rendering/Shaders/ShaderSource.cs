/*
 * Builds the full GLSL text of both stages of a pass. Complete writes a head of version, keywords,
 * shared block and property uniforms, which both stages get alike, then adds the helpers of the
 * stage and the pass's own lines. The light parts asked for decide which lighting functions go in;
 * where shadows are left out, constant versions take their place, so a pass can call the same
 * names either way. For casting shadows the fragment stage shrinks to what is needed to drop
 * pixels.
 */
using System.Text;

namespace Kelmo.Engine;

/// <summary>What stands before every shader's own lines: version, keywords, vertex attributes, shared values, helpers.</summary>
internal static class ShaderSource
{
    /// <summary>
    /// The block is filled from memory by position, not by name, so its order and types must match
    /// the data written to it. With mat4 and vec4 alone, std140 leaves no gaps: three matrices of
    /// 64 bytes put _CameraPosition at byte 192.
    /// </summary>
    const string Shared = """
        layout(std140) uniform Camera
        {
            mat4 _View;
            mat4 _Projection;
            mat4 _ViewProjection;
            vec4 _CameraPosition;
            vec4 _CameraPlanes;
            vec4 _ScreenSize;
            vec4 _Time;
            vec4 _SunDirection;
            vec4 _SunColour;
            vec4 _AmbientSky;
            vec4 _AmbientEquator;
            vec4 _AmbientGround;
            vec4 _FogColour;
            vec4 _Fog;
        };

        """;

    /// <summary>
    /// Each instance owns four texels of _Objects: three rows of its world matrix, then one whose x
    /// is the texel of its first bone, or negative without bones. With _First 40, row 1 of instance
    /// 2 is texel 40 + 2 * 4 + 1 = 49. A bone takes three texels. ToWorldNormal divides by the
    /// squared length of each axis before it multiplies, so a scale of 2 acts on a normal as 2 / 4
    /// = 0.5, which keeps it upright on a stretched surface.
    /// </summary>
    const string Vertex = """
        #define varying out
        // What is drawn twice by different shaders, under a projector for instance, must lie at the same depth.
        invariant gl_Position;
        layout(location = 0) in vec3 aPosition;
        layout(location = 1) in vec3 aNormal;
        layout(location = 2) in vec4 aTangent;
        layout(location = 3) in vec4 aColour;
        layout(location = 4) in vec4 aUv0;
        layout(location = 5) in vec4 aUv1;
        layout(location = 6) in vec4 aUv2;
        layout(location = 7) in vec4 aUv3;
        layout(location = 8) in uvec4 aBones;
        layout(location = 9) in vec4 aWeights;
        uniform samplerBuffer _Objects;
        uniform int _First;

        vec4 ObjectRow(int row) { return texelFetch(_Objects, _First + gl_InstanceID * 4 + row); }

        vec3 ToWorld(vec3 point)
        {
            vec4 p = vec4(point, 1);
            return vec3(dot(ObjectRow(0), p), dot(ObjectRow(1), p), dot(ObjectRow(2), p));
        }

        vec3 ToWorldNormal(vec3 normal)
        {
            vec3 x = ObjectRow(0).xyz, y = ObjectRow(1).xyz, z = ObjectRow(2).xyz;
            vec3 size = x * x + y * y + z * z, n = normal / max(size, vec3(1e-12));
            // Pressed flat, it faces across its other two sides.
            n = min(size.x, min(size.y, size.z)) > 0 ? vec3(dot(x, n), dot(y, n), dot(z, n))
                : normal * mat3(cross(y, z), cross(z, x), cross(x, y));
            return dot(n, n) > 0 ? normalize(n) : vec3(0, 1, 0);
        }

        mat3x4 Bone(uint bone)
        {
            int first = int(ObjectRow(3).x) + int(bone) * 3;
            return mat3x4(texelFetch(_Objects, first), texelFetch(_Objects, first + 1), texelFetch(_Objects, first + 2));
        }

        // Points and normals of a vertex go through the same bones, which are read once.
        mat3x4 pose;
        bool hasPose = false;

        vec3 Skin(vec4 vector)
        {
            if (!hasPose)
                pose = ObjectRow(3).x < 0 ? mat3x4(1) : Bone(aBones.x) * aWeights.x + Bone(aBones.y) * aWeights.y
                    + Bone(aBones.z) * aWeights.z + Bone(aBones.w) * aWeights.w;
            hasPose = true;
            return vector * pose;
        }

        vec3 Skinned(vec3 point) { return Skin(vec4(point, 1)); }
        vec3 SkinnedNormal(vec3 normal) { return Skin(vec4(normal, 0)); }

        """;

    /// <summary>
    /// _Fog.x picks the kind: 0 is none, 1 runs linearly from z to w, 2 is exponential with density
    /// y, and other values square the exponent. Linear fog from 10 to 50 leaves (50 - 20) / 40 =
    /// 0.75 of the colour at distance 20; the lower bound of the divisor keeps equal ends from
    /// dividing by zero. ClipUi includes the lower edges and leaves out the upper ones, so areas
    /// side by side do not share a pixel.
    /// </summary>
    const string Fragment = """
        #define varying in
        uniform vec4 _ClipArea;

        vec3 Ambient(vec3 normal)
        {
            return mix(_AmbientEquator.rgb, normal.y > 0 ? _AmbientSky.rgb : _AmbientGround.rgb, abs(normal.y));
        }

        vec3 Fogged(vec3 colour, vec3 world)
        {
            if (_Fog.x == 0) return colour;
            float far = distance(world, _CameraPosition.xyz), thick = far * _Fog.y;
            float seen = _Fog.x == 1 ? (_Fog.w - far) / max(_Fog.w - _Fog.z, 1e-4) : exp(_Fog.x == 2 ? -thick : -thick * thick);
            return mix(_FogColour.rgb, colour, clamp(seen, 0, 1));
        }

        float ClipUi(vec2 point)
        {
            return point.x >= _ClipArea.x && point.y >= _ClipArea.y && point.x < _ClipArea.z && point.y < _ClipArea.w ? 1.0 : 0.0;
        }

        """;

    /// <summary>With names of their own: a game's materials may well have a _Shadow, and its shaders a function Lights.</summary>
    static readonly string Lights = $$"""
        layout(std140) uniform _LightBlock
        {
            mat4 PixelToWorld;
            mat4 PixelToSun;
            vec4 Shadow;
            vec4 Picture;
            int LampCount;
            vec4 Lamps[{{LightValues.MostLamps * 3}}]; // place, colour and cone of each
            uvec4 Reach[{{2 * LightValues.Columns * LightValues.MostLamps / 128}}]; // a bit a lamp
        } _lights;

        vec4 _PixelSeen()
        {
            float far = 1.0 / gl_FragCoord.w;
            return vec4(gl_FragCoord.xy * far, _Projection[2][3] != 0.0 ? far : gl_FragCoord.z, 1);
        }

        """;

    /// <summary>
    /// Jumps from bit to bit of the lamps that shine into the pixel's column and its row. Where the processor draws, it would
    /// also work out what an "if" or a last round passes over: without a bit it is the first lamp, which does not shine here.
    /// </summary>
    static readonly string Lamps = $$"""
        // The lowest bit alone is a power of two, which a float keeps as its exponent. Without any bit it is 0.
        int _LowestBit(uint bits) { return max((floatBitsToInt(float(bits & -bits)) >> 23) - 127, 0); }

        vec3 _Lamplight(vec3 normal)
        {
            vec3 place = (_lights.PixelToWorld * _PixelSeen()).xyz, light = vec3(0);
            ivec2 part = ivec2((gl_FragCoord.xy - _lights.Picture.xy) * _lights.Picture.zw) * {{LightValues.MostLamps / 32}};
            part.y += {{LightValues.Columns * LightValues.MostLamps / 32}};
            int first = 0;
            do
            {
                uint left = _lights.Reach[part.x >> 2][part.x & 3] & _lights.Reach[part.y >> 2][part.y & 3];
                do
                {
                    int i = 3 * (first + _LowestBit(left));
                    vec3 way = _lights.Lamps[i].xyz - place;
                    float near = max(1.0 - dot(way, way) * _lights.Lamps[i].w, 0.0);
                    way /= max(length(way), 1e-4);
                    float inCone = clamp((dot(-way, _lights.Lamps[i + 2].xyz) - _lights.Lamps[i + 2].w) * 10.0, 0.0, 1.0);
                    light += _lights.Lamps[i + 1].rgb * (near * near * inCone * max(dot(normal, way), 0.0));
                    left &= left - 1u;
                }
                while (left != 0u);
                first += 32;
                part++;
            }
            while (first < _lights.LampCount);
            return light;
        }

        """;

    /// <summary>
    /// One depth texture holds two maps side by side: the fine one in the left half, centred on
    /// Shadow.xy, the coarse one in the right. SunSeen blends them over one unit before the fine
    /// edge: 0.7 inside it, fine is 0.5 and each counts half. The weights in _SunSeen add up to 12
    /// along each axis, hence the division by 144. _FaceSun has to run before SunSeen, as it sets
    /// the place and slope that are read there. ShadowsSeen fades shadows out between 0.8 and 0.97
    /// of the reach.
    /// </summary>
    static readonly string Shadows = $$"""
        uniform sampler2DShadow _SunDepths;

        float ShadowsSeen()
        {
            float far = length((_lights.PixelToSun * _PixelSeen()).xyz) / {{SunShadows.Reach}}.0;
            return _lights.Shadow.z > 0.0 ? 1.0 - smoothstep(0.8, 0.97, far) : 0.0;
        }

        // Nine reads, each between four pixels, count like 5 x 5 pixels that weigh less toward the edge.
        float _SunSeen(vec3 place, vec2 slope, float reach, float left)
        {
            const float side = {{SunShadows.Side}}.0;
            float size = 2.0 * reach / side;
            vec2 pixel = place.xy / size + 0.5 * side, corner = floor(pixel + 0.5), part = pixel + 0.5 - corner;
            vec3 x = vec3(4.0 - 3.0 * part.x, 7.0, 1.0 + 3.0 * part.x), y = vec3(4.0 - 3.0 * part.y, 7.0, 1.0 + 3.0 * part.y);
            vec3 atX = vec3(3.0 - 2.0 * part.x, 3.0 + part.x, part.x) / x + vec3(-2.5, -0.5, 1.5);
            vec3 atY = vec3(3.0 - 2.0 * part.y, 3.0 + part.y, part.y) / y + vec3(-2.5, -0.5, 1.5);
            // The surface goes on beside the pixel, in its plane or somewhat bent: that casts no shadow on it.
            float free = 1.0 + abs(slope.x) + abs(slope.y) + min(0.25 * dot(slope, slope), 2.0), seen = 0.0;
            for (int i = 0; i < 9; i++)
            {
                vec2 at = corner + vec2(atX[i % 3], atY[i / 3]);
                float height = place.z + size * (free + dot(slope, at - pixel));
                float depth = ({{SunShadows.Height}}.0 - height) / {{SunShadows.Height + SunShadows.Reach}}.0;
                seen += x[i % 3] * y[i / 3] * textureLod(_SunDepths, vec3(at / side * vec2(0.5, 1) + vec2(left, 0), depth), 0.0);
            }
            return seen / 144.0;
        }

        vec3 _sunPlace;
        vec2 _sunSlope;

        void _FaceSun()
        {
            _sunPlace = (_lights.PixelToSun * _PixelSeen()).xyz;
            vec3 right = dFdx(_sunPlace), up = dFdy(_sunPlace), facing = cross(right, up);
            // With several samples the middle of a pixel may lie beside its surface, and then below the next one.
            _sunPlace.z += 0.25 * max(length(right), length(up));
            _sunSlope = clamp(-facing.xy / (abs(facing.z) > 1e-20 ? facing.z : 1e-20), -20.0, 20.0);
        }

        float _sunKnown;
        bool _isSunKnown = false;

        // Wet ground and water ask twice: compilers see by the flag that the first answer stands.
        float SunSeen()
        {
            if (_isSunKnown) return _sunKnown;
            _isSunKnown = true;
            const float near = {{SunShadows.FineReach}}.0, far = {{SunShadows.Reach}}.0;
            vec3 fromFine = vec3(_sunPlace.xy - _lights.Shadow.xy, _sunPlace.z);
            float fine = clamp(near - 0.2 - max(abs(fromFine.x), abs(fromFine.y)), 0.0, 1.0), seen = 0.0;
            if (fine > 0.0) seen += fine * _SunSeen(fromFine, _sunSlope, near, 0.0);
            if (fine < 1.0) seen += (1.0 - fine) * _SunSeen(_sunPlace, _sunSlope, far, 0.5);
            return _sunKnown = 1.0 - _lights.Shadow.z * (1.0 - seen) * ShadowsSeen();
        }

        """;

    /// <param name="lights">What else there is than the sun.</param>
    public static (string Vertex, string Fragment) Complete(
        ShaderPass pass, IEnumerable<ShaderProperty> properties, IEnumerable<string> keywords, LightParts lights)
    {
        // GLSL wants the version ahead of everything but comments and white space, so nothing may
        // be put before it.
        var head = new StringBuilder("#version 330 core\n");
        // Keywords come before all other lines, so that any #if further down can test them. Each
        // is defined as 1.
        foreach (var keyword in keywords)
            head.Append("#define ").Append(keyword).Append(" 1\n");
        head.Append(Shared);
        // Properties are declared here for both stages, so a shader's source uses them without
        // declaring them, and their types agree between the stages.
        foreach (var property in properties)
            Declare(head, property);
        // The helpers precede the pass's lines, which call them and rely on "varying" being
        // defined as out here and as in for the fragment stage.
        var vertex = head + Vertex + pass.Vertex;
        // Outside casting, oColour is the stage's output. The lighting follows the Fragment text
        // because it calls Ambient from there.
        if (lights != LightParts.Casting)
            return (vertex, head + "out vec4 oColour;\n" + Fragment + Sunlit(lights) + OwnLines(pass, lights));
        // A shadow map needs depth alone, which comes from the vertex stage, so an empty main will
        // do unless the pass discards. If it does, its own source has to run: oColour is then a
        // plain variable, which lets assignments to it compile without being an output, and
        // _SHADOW lets the source skip work for colour.
        return (vertex, pass.DropsPixels
            ? head + "#define _SHADOW 1\nvec4 oColour;\n" + Fragment + Sunlit(lights) + pass.Fragment
            : "#version 330 core\nvoid main() {}\n");
    }

    /// <summary>Which way a surface faces the sun is found before them: after a discard, slopes are undefined.</summary>
    static string OwnLines(ShaderPass pass, LightParts lights) => (lights & LightParts.Shadows) == 0 ? pass.Fragment : $$"""
        #define main _OwnMain
        {{pass.Fragment}}
        #undef main
        void main()
        {
            _FaceSun();
            _OwnMain();
        }

        """;

    /// <summary>Names that no shader of a game has taken yet begin with a line.</summary>
    static string Sunlit(LightParts lights)
    {
        // The two flags are independent: a variant may have lamps, shadows, both or neither.
        var hasLamps = (lights & LightParts.Lamps) != 0;
        var hasShadows = (lights & LightParts.Shadows) != 0;
        // The order matters, since GLSL needs declarations before use: the block and _PixelSeen
        // first, as lamps and shadows both read them, and Sunlit last. Without shadows, SunSeen
        // answers 1 for full sun and ShadowsSeen 0, and without lamps the call to _Lamplight is
        // left out, as that function does not exist then.
        return (hasLamps || hasShadows ? Lights : "") + (hasLamps ? Lamps : "")
            + (hasShadows ? Shadows : "float SunSeen() { return 1.0; }\nfloat ShadowsSeen() { return 0.0; }\n") + $$"""
            vec3 Sunlit(vec3 normal)
            {
                return Ambient(normal) + _SunColour.rgb * (max(dot(normal, _SunDirection.xyz), 0) * SunSeen()){{(hasLamps ? " + _Lamplight(normal)" : "")}};
            }

            """;
    }

    /// <summary>
    /// Writes the uniform lines for one property into the head; the names must be those that
    /// ShaderProgram looks up later.
    /// </summary>
    static void Declare(StringBuilder head, ShaderProperty property)
    {
        // Vectors and colours both end in the last case as vec4.
        var type = property.Kind switch
        {
            ShaderPropertyKind.Number => "float",
            ShaderPropertyKind.Matrix => "mat4",
            ShaderPropertyKind.Texture => "sampler2D",
            ShaderPropertyKind.Cube => "samplerCube",
            _ => "vec4",
        };
        head.Append("uniform ").Append(type).Append(' ').Append(property.Name).Append(";\n");
        // Only flat textures have a scale, offset and size; a cube map ends here with its sampler
        // alone.
        if (property.Kind != ShaderPropertyKind.Texture)
            return;
        // A texture _Mask gets two more vec4 uniforms, its name with each suffix.
        // ShaderProgram.SlotOf takes the same suffixes off again to find the texture, so both
        // sides must use the constants of PropertyIds.
        head.Append("uniform vec4 ").Append(property.Name).Append(PropertyIds.ScaleOffsetSuffix).Append(";\n");
        head.Append("uniform vec4 ").Append(property.Name).Append(PropertyIds.TexelSizeSuffix).Append(";\n");
    }
}

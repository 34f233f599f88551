keywords = WET | PAINTED
_Texture = texture white
_Color = colour 1 1 1 1
_Shade = colour 0.58 0.6 0.8 1 // of the shadows that are painted in the alpha of a picture
_Sway = number 0

[shared]
varying vec3 vWorld;
varying vec3 vNormal;
varying vec2 vUv;
varying vec4 vFoot; // the origin of the object, and how much it is enlarged
[vertex]
// Set by scripts for all plants: which way they bend, a quick wind for leaves, and how much both count.
uniform vec4 _Wind;
uniform vec4 _WindUV;
uniform float _WindBranch;
uniform float _WindDetail;

// No plant stands still, and no two of them move alike.
vec3 Wind()
{
    float breeze = sin(_Time.y * 1.3 + vWorld.x * 0.35 + vWorld.z * 0.21) + 0.4 * sin(_Time.y * 3.1 + vWorld.x);
    float leaf = sin(vWorld.x * 5.1 + vWorld.y * 3.7 + vWorld.z * 4.3) * _WindDetail * _Wind.w * 10.0;
    return vec3(0.8, 0, 0.5) * breeze * 0.5 + _Wind.xyz * _WindBranch * 4.0 + _WindUV.xyz * leaf * 10.0;
}

void main()
{
    vWorld = ToWorld(aPosition);
    vFoot.xyz = ToWorld(vec3(0));
    vFoot.w = length(ToWorld(vec3(0, 1, 0)) - vFoot.xyz);
    vWorld += Wind() * _Sway * aPosition.y * min(aPosition.y, 1.0) * 0.06;
    vNormal = ToWorldNormal(aNormal);
    vUv = aUv0.xy * _Texture_ScaleOffset.xy + _Texture_ScaleOffset.zw;
    gl_Position = _ViewProjection * vec4(vWorld, 1);
}
[fragment]
// Set by a scene that is entered in wet weather.
uniform sampler2D _WetBumpTex;
uniform vec4 _WetBumpTiling1;
uniform vec4 _WetBumpTiling2;
uniform vec4 _WetSpecular;
uniform float _WetFactor;
uniform sampler2D _RippleTex;
uniform vec4 _RippleTiling;
uniform float _RippleSpeed;
uniform float _RippleStrength;

// Water darkens what it covers, and mirrors the sky and the sun.
vec3 Covered(vec3 colour, vec3 normal, float water, vec3 glint)
{
    vec3 eye = normalize(_CameraPosition.xyz - vWorld);
    float edge = mix(0.35 * water * water, 1.0, pow(1.0 - clamp(dot(normal, eye), 0.0, 1.0), 3.0));
    vec3 sky = mix(_FogColour.rgb, _AmbientSky.rgb, clamp(reflect(-eye, normal).y, 0.0, 1.0));
    float sun = pow(max(dot(reflect(-_SunDirection.xyz, normal), eye), 0.0), 60.0);
    return mix(colour * (1.0 - 0.45 * water), sky, edge * water) + _SunColour.rgb * glint * sun * water * SunSeen();
}

// The picture holds 4 x 4 rings: how near their middle is, and where. Each begins at its own time.
vec2 Ripples()
{
    vec2 place = vWorld.xz * _RippleTiling.xy * 0.01 + _RippleTiling.zw;
    vec3 ring = texture(_RippleTex, place).rgb;
    float start = fract(sin(dot(floor(place * 4.0), vec2(12.9898, 78.233))) * 43758.5453);
    float age = fract(_Time.x * _RippleSpeed * 0.04 + start);
    float wave = sin(clamp((ring.r - 1.0 + age) * 9.0, 0.0, 3.0) * 3.14159) * ring.r * (1.0 - age);
    return (ring.gb * 2.0 - 1.0) * wave * _RippleStrength;
}

vec3 WetScene(vec3 colour, vec3 normal)
{
    float level = clamp(normal.y * 3.0 - 2.0, 0.0, 1.0);
    vec2 slope = texture(_WetBumpTex, vWorld.xz * _WetBumpTiling1.xy + _Time.x * 0.1 * _WetBumpTiling1.zw).xy
        + texture(_WetBumpTex, vWorld.zx * _WetBumpTiling2.xy + _Time.x * 0.1 * _WetBumpTiling2.zw).xy - 1.0;
    vec2 tilt = (slope * 0.2 + Ripples() * 2.0) * level;
    vec3 bent = normalize(normal + vec3(tilt.x, 0, tilt.y));
    // Puddles stand in hollows.
    float hollow = smoothstep(0.45, 0.6, texture(_WetBumpTex, vWorld.xz * 0.07).x) * level;
    return Covered(colour, bent, clamp(_WetFactor * (2.0 + 3.0 * hollow), 0.0, 1.0), _WetSpecular.rgb);
}

vec4 Surface()
{
    vec4 colour = texture(_Texture, vUv) * _Color;
#ifdef PAINTED
    // They give way where the sun casts its own.
    colour = vec4(colour.rgb * mix(_Shade.rgb, vec3(1), max(colour.a, ShadowsSeen())), 1);
#endif
    return colour;
}

vec4 Shaded()
{
    vec4 colour = Surface();
    vec3 normal = normalize(vNormal), lit = colour.rgb * Sunlit(normal);
#ifdef WET
    lit = WetScene(lit, normal);
#endif
    return vec4(Fogged(lit, vWorld), colour.a);
}

// For materials that become wet while it rains.
vec4 Soaked(float water, float shine)
{
    vec4 colour = Surface();
    vec3 normal = normalize(vNormal);
    vec3 lit = Covered(colour.rgb * Sunlit(normal), normal, clamp(water * 4.0, 0.0, 1.0), vec3(shine));
    return vec4(Fogged(lit, vWorld), colour.a);
}


/*
 * Supplies the drawing stages with a camera, a sun with fog and sky, a floor, and textures
 * computed from noise. Objects go into the current world as nodes. Textures all come from Picture,
 * which asks a function for the colour of each pixel and hands it the value of Noise there; Noise
 * adds up four calls of Layer.
 */
using System.Numerics;

namespace Orrin.Engine.Drawing.Stages;

/// <summary>Generated textures, light and objects for the drawing stages.</summary>
internal static class Sample
{
    private const int TextureSize = 128;

    public static Camera Camera(Vector3 position, Vector3 target)
    {
        // ImageEffectsStage finds the camera by this tag and the light by the name "sun", so both
        // must stay as they are.
        var camera = new Node("camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        camera.Node.Position = position;
        // The position must be set before this, since the direction to the target depends on it.
        camera.Node.LookAt(target);
        return camera;
    }

    /// <summary>A low warm sun, haze in the distance and a sky. Returns the sun's node.</summary>
    public static Node Afternoon()
    {
        var atmosphere = World.Current.Atmosphere;
        atmosphere.Fog = FogKind.Linear;
        atmosphere.FogColor = new(0.7f, 0.77f, 0.8f);
        atmosphere.FogStart = 20;
        atmosphere.FogEnd = 150;
        atmosphere.Sky = new Material("Vururodidi/Skybox/Procedural");
        var sun = new Node("sun").AddComponent<Light>();
        sun.Node.EulerAngles = new(32, 112, 0);
        sun.Color = new(1, 0.9f, 0.74f);
        sun.Intensity = 1.05f;
        sun.Shadows = ShadowKind.Soft;
        sun.ShadowStrength = 0.85f;
        return sun.Node;
    }

    /// <summary>Flat, mottled ground up to the haze.</summary>
    public static void Floor(Color dark, Color light)
    {
        var ground = new Material("Vururodidi/Texture") { MainTexture = Ground(dark, light) };
        ground.SetTextureScale("_MainTex", new(40));
        // The cube is 1 high and centred at −0.5, so its top is at y = 0. It reaches to z = 250,
        // past the end of the fog.
        Show(MeshShapes.Cube, ground, new(0, -0.5f, 100), new(400, 1, 300)).CastsShadows = false;
    }

    public static MeshRenderer Show(Mesh mesh, Material material, Vector3 position, Vector3? size = null)
    {
        // The node takes the mesh's name, so a mesh has to be named before it is shown.
        var renderer = new Node(mesh.Name).AddComponent<MeshRenderer>();
        renderer.Node.Position = position;
        renderer.Node.LocalScale = size ?? Vector3.One;
        renderer.Mesh = mesh;
        renderer.Material = material;
        return renderer;
    }

    /// <summary>A texture. The function gets a position (0 to 1) and a seamless noise there, and returns the colour.</summary>
    public static Texture Picture(Func<Vector2, float, Color> color, int grain = 8, int size = TextureSize)
    {
        var texture = new Texture(size, size) { HasMipmaps = true };
        for (int y = 0; y < size; y++)
            for (int x = 0; x < size; x++)
            {
                // Half a pixel is added to sample at the pixels' centres, so the first and last
                // are equally far from the edges and the texture tiles evenly.
                var position = new Vector2(x + 0.5f, y + 0.5f) / size;
                texture.SetPixel(x, y, color(position, Noise(position, grain)));
            }

        return texture;
    }

    public static Texture Ground(Color dark, Color light, int grain = 8) => Picture((_, noise) => Color.Lerp(dark, light, noise), grain);

    /// <summary>The slopes of a seamless noise as a normal map.</summary>
    public static Texture NormalMap(int grain, float strength) => Picture((position, noise) =>
    {
        // One pixel of a texture of the default size, which is the size Picture uses here. At the
        // last pixel the step goes past 1, where the noise starts again, so the map has no seam.
        const float step = 1f / TextureSize;
        float alongX = Noise(position + new Vector2(step, 0), grain) - noise;
        float alongY = Noise(position + new Vector2(0, step), grain) - noise;
        var direction = Vector3.Normalize(new(-alongX * strength, -alongY * strength, 1));
        // Moves each part from −1 to 1 into 0 to 1; flat ground becomes (0.5, 0.5, 1).
        return new(direction.X * 0.5f + 0.5f, direction.Y * 0.5f + 0.5f, direction.Z * 0.5f + 0.5f);
    }, grain);

    /// <summary>Four octaves of smooth noise from 0 to 1, which repeats after 1 in both directions.</summary>
    public static float Noise(Vector2 position, int grain)
    {
        float sum = 0, weight = 0.5f;
        for (int octave = 0; octave < 4; octave++, grain *= 2, weight /= 2)
            sum += weight * Layer(position, grain);
        // The weights 0.5, 0.25, 0.125 and 0.0625 add up to 0.9375, so the division brings the
        // largest sum to 1.
        return Math.Clamp(sum / 0.9375f, 0, 1);
    }

    private static float Layer(Vector2 position, int cells)
    {
        // Only the fraction counts, also below zero: −0.25 is read as 0.75.
        float x = (position.X - MathF.Floor(position.X)) * cells, y = (position.Y - MathF.Floor(position.Y)) * cells;
        int column = (int)x, row = (int)y;
        float partX = x - column, partY = y - row;
        // Eases the blend, 0.25 to 0.156 for instance, so that it is level at both ends and cells
        // meet without creases.
        partX *= partX * (3 - 2 * partX);
        partY *= partY * (3 - 2 * partY);
        float lower = float.Lerp(At(column, row), At(column + 1, row), partX);
        float upper = float.Lerp(At(column, row + 1), At(column + 1, row + 1), partX);
        return float.Lerp(lower, upper, partY);

        float At(int cellX, int cellY)
        {
            // The remainder makes the cell after the last one equal to the first, which closes the
            // seam. The number of cells is part of the hash, so octaves get different patterns.
            // The products rely on uint overflow wrapping round.
            uint hash = (uint)(cellX % cells) * 374761393 + (uint)(cellY % cells) * 668265263 + (uint)cells * 2246822519;
            hash = (hash ^ hash >> 13) * 1274126177;
            return (hash ^ hash >> 16) / (float)uint.MaxValue;
        }
    }
}

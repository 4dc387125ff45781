using System.Numerics;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>
/// Bakes the blended and lit ground of a tile into one texture, which is cheaper to draw. There are no textures until <see cref="AddMaps"/>
/// makes some.
/// </summary>
public static class Terrainmapping
{
    private const int Size = 1024;

    private static readonly List<(RenderTexture Map, bool IsUsed)> s_maps = [];
    private static Camera? s_camera;

    /// <summary>Makes the given number of textures, unless there are as many already.</summary>
    public static void AddMaps(int count)
    {
        if (s_maps.Count >= count)
            return;
        for (int i = 0; i < count; i++)
            s_maps.Add((new(Size, Size, hasDepth: false, name: $"Terrainmapping{i}"), false));
    }

    /// <summary>Returns the index of the baked texture, or -1 when none is free.</summary>
    public static int Bake(LODTerrain terrain)
    {
        int index = s_maps.FindIndex(static map => !map.IsUsed);
        if (index < 0)
            return -1;
        var camera = s_camera.OrNull() ?? MakeCamera();
        var quad = camera.Node.GetChild(0).GetComponent<MeshRenderer>()!;
        var ground = terrain.terrainRenderer!;
        (quad.Material, quad.Lightmap, quad.LightmapPlace) = (ground.Material, ground.Lightmap, ground.LightmapPlace);
        quad.Overrides.Set("_FirstTile", ground.SubMesh);
        camera.Target = s_maps[index].Map;
        camera.Node.Active = true;
        camera.Render();
        camera.Node.Active = false;
        quad.Material = null;
        s_maps[index] = s_maps[index] with { IsUsed = true };
        return index;
    }

    public static Texture MapAt(int index) => s_maps[index].Map;

    /// <summary>Frees a texture.</summary>
    public static void Cancel(int index)
    {
        if (index >= 0)
            s_maps[index] = s_maps[index] with { IsUsed = false };
    }

    /// <summary>Makes a camera that looks down on a quad.</summary>
    private static Camera MakeCamera()
    {
        var node = new Node("SplatsNormalmapCamera")
        {
            KeepsAcrossScenes = true,
            Position = new(0, 0, 1000),
            EulerAngles = new(90, 0, 0),
            Active = false
        };
        var camera = s_camera = node.AddComponent<Camera>(enabled: false);
        (camera.IsOrthographic, camera.OrthographicSize, camera.FixedAspect, camera.Near, camera.Far) = (true, 1, 1, 0.1f, 1000);
        (camera.Clear, camera.Background, camera.BaseMask) = (CameraClear.Color, Color.White, GameLayer.Mask_AmbienceSphere);
        var quad = new Node("quad", node)
        {
            Layer = GameLayer.Layer_AmbienceSphere,
            LocalPosition = Vector3.UnitZ,
            LocalScale = new(2, 2, 1)
        };
        quad.LocalRotation = Quaternion.Identity;
        quad.AddComponent<MeshRenderer>().Mesh = MeshShapes.Quad;
        return camera;
    }
}

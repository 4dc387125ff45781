using System.Numerics;
using Orrin.Client.Scene.Files;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>The settings of a tile's water.</summary>
public sealed class WaterData
{
    private const int AlphaTag = 10015;

    public float height;

    /// <summary>The velocities of the two layers of waves.</summary>
    public Vector4 waveSpeed = new(2, 2, -2, -2);
    public float waveScale = 0.02f;
    public Color horizonColor = Color.Clear;
    public string depthMapPath = "";
    public string colorControlPath = "";
    public string waterBumpMapPath = "";

    /// <summary>The depth from which the water has its full colour.</summary>
    public float waterVisibleDepth;

    /// <summary>A unit counts as under water below this depth.</summary>
    public float waterDiffValue;
    public float refrDistort = 0.2f;
    public float alpha = 1;
    public Texture? colorControlMap;
    public Texture? bumpMap;
    public Texture? depthMap;

    public static WaterData Read(SceneReader reader)
    {
        reader.ReadInt32();
        return new()
        {
            height = reader.ReadSingle(),
            waveSpeed = reader.ReadVector4(),
            waveScale = reader.ReadSingle(),
            horizonColor = reader.ReadColor4(),
            waterVisibleDepth = reader.ReadSingle(),
            waterDiffValue = reader.ReadSingle(),
            alpha = reader.HasBlock(AlphaTag) ? reader.ReadSingle() : 1,
            depthMapPath = reader.ReadString(),
            colorControlPath = reader.ReadString(),
            waterBumpMapPath = reader.ReadString(),
        };
    }
}

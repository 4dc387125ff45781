/*
 * Combines this effect's height and start settings with the density, range and kind of the world's
 * plain fog, and draws the picture through a material that holds them all. OnPicture gathers the
 * values anew for each picture, so changes to the atmosphere show without a call. The two fog
 * switches choose the shader pass.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Fog over the finished picture, by distance and below a height. No scene switches it on.</summary>
public sealed class GlobalFog : PEBase
{
    /// <summary>
    /// Indexes of the shader's passes, so they must follow its order.
    /// </summary>
    private const int BothPass = 0, DistancePass = 1, HeightPass = 2;

    private Material? _material;

    public bool distanceFog = true;

    /// <summary>The sky stays clear.</summary>
    public bool excludeFarPixels = true;

    /// <summary>Measures the distance from the camera's position instead of its plane.</summary>
    public bool useRadialDistance;
    public bool heightFog = true;
    public float height = 1;
    public float heightDensity = 2;
    public float startDistance;
    public Color fogColor = Color.White;

    /// <summary>Takes the colour of the scene's plain fog.</summary>
    public bool syncSysFogColor;

    /// <summary>
    /// Later effects such as the flare, tonemapping and bloom work on the fogged picture.
    /// </summary>
    public override int Order => (int)PictureOrder.DistantFog;

    protected override bool NeedsDepth => true;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Color("_pFogColor", () => fogColor, value => fogColor = value),
        PEParameter.Float("_pHeight", () => height, value => height = value),
        PEParameter.Float("_pHeightDensity", () => heightDensity, value => heightDensity = value),
        PEParameter.Float("_pStartDistance", () => startDistance, value => startDistance = value),
    ];

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, "Vururodidi/Effect/GlobalFog"))
            return;
        var air = World.Atmosphere;
        // This overwrites the field itself, so the effect's former colour is lost even if syncing
        // is turned off later.
        if (syncSysFogColor)
            fogColor = air.FogColor;
        // Z tells the shader whether the camera is at or below the fog's height. With a height of
        // 1, a camera at 10 gives 9 and 0, and one at 0 gives -1 and 1.
        float heightAboveFog = Node.Position.Y - height;
        _material!.Set("_HeightParams", new Vector4(height, heightAboveFog, heightAboveFog <= 0 ? 1 : 0, heightDensity * 0.5f));
        // A negative start counts as 0, and a start of 20 is passed as -20.
        _material.Set("_DistanceParams", new Vector4(-Math.Max(startDistance, 0), excludeFarPixels ? 1 : 2, 0, 0));
        _material.Set("_pFogColor", fogColor);
        _material.Set("_SceneFogParams", FogRange.Of(air.FogDensity, air.FogStart, air.FogEnd, isLinear: air.Fog == FogKind.Linear));
        _material.Set("_SceneFogMode", new Vector4((int)air.Fog, useRadialDistance ? 1 : 0, 0, 0));
        Pictures.Draw(source, destination, _material, distanceFog && heightFog ? BothPass : distanceFog ? DistancePass : HeightPass);
    }
}

/*
 * Draws the picture through a shader that is given a distortion map and two pairs of scroll
 * offsets. Init asks for the map and its callback stores it later; until then ChangesPicture is
 * false. OnPicture moves the scroll on, hands the public fields to the material and draws. The
 * component owns the map and unloads it when destroyed.
 */
using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Distorts the picture like hot air or water. No scene switches it on.</summary>
public sealed class Refractor : PEBase
{
    private const string DistortionMap = "Textures/Shader/HeightMapDistortionMap";

    private Material? _material;
    private Texture? _distortionMap;

    public float _DistortionPower = 0.1f;
    public float _DistortionScaleX = 1;
    public float _DistortionScaleY = 1;
    public float _DistortionScaleX2 = 1;
    public float _DistortionScaleY2 = 1;
    public float speed = 1;
    public float scroll;

    public override int Order => (int)PictureOrder.Refraction;

    protected override bool ChangesPicture => _distortionMap != null;

    /// <summary>
    /// The load can finish after the component is destroyed. OnDestroyed has run by then, so the
    /// callback itself must unload the map.
    /// </summary>
    protected override void Init() => ResourceManagerEx.LoadRes(DistortionMap, loaded =>
    {
        if (IsDestroyed)
            ResourceManager.UnloadAsset(loaded[0]);
        else
            _distortionMap = loaded[0] as Texture;
    }, LoadedWeight.High, TYPERES.ETE_TEXTURE2D_PNG);

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, "Vururodidi/Effect/Refractor"))
            return;
        // Counted per drawn picture: at speed 1, 1000 pictures bring scroll to 1 and the second
        // pair of offsets to -0.2 and -0.5.
        scroll += speed * 0.001f;
        _material!.Set("_DistortionScrollX", scroll);
        _material.Set("_DistortionScrollY", scroll);
        _material.Set("_DistortionScrollX2", -0.2f * scroll);
        _material.Set("_DistortionScrollY2", -0.5f * scroll);
        _material.Set(nameof(_DistortionScaleX), _DistortionScaleX);
        _material.Set(nameof(_DistortionScaleY), _DistortionScaleY);
        _material.Set(nameof(_DistortionScaleX2), _DistortionScaleX2);
        _material.Set(nameof(_DistortionScaleY2), _DistortionScaleY2);
        _material.Set(nameof(_DistortionPower), _DistortionPower * 0.1f);
        _material.Set("_DistortionPower2", _DistortionPower * 0.1f);
        _material.Set("_DistortionMap", _distortionMap);
        Pictures.Draw(source, destination, _material);
    }

    protected override void OnDestroyed() => ResourceManager.UnloadAsset(_distortionMap);
}

/*
 * Draws the picture through a shader that gets the two public fields, which Parameters also offers
 * as named settings. OnPicture copies them to the material each time, so a changed value shows in
 * the next picture drawn.
 */
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Darkens the picture towards its corners, and softens it there.</summary>
public sealed class Vignetting : PEBase
{
    private Material? _material;

    public float _Intensity = 3;
    public float _Blur = 0.2f;

    public override int Order => (int)PictureOrder.Vignette;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Float(nameof(_Intensity), () => _Intensity, value => _Intensity = value),
        PEParameter.Float(nameof(_Blur), () => _Blur, value => _Blur = value),
    ];

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        // The scene is tested first, so no material is prepared before a scene exists.
        if (GameScene.mainScene is null || !Prepare(ref _material, "Vururodidi/Effect/Vignetting"))
            return;
        _material!.Set(nameof(_Intensity), _Intensity);
        _material.Set(nameof(_Blur), _Blur);
        Pictures.Draw(source, destination, _material);
    }
}

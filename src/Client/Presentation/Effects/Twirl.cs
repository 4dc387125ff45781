using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Turns the middle of the picture into a whirl.</summary>
public sealed class Twirl : PEBase
{
    private Material? _material;

    /// <summary>As fractions of the picture, like the centre.</summary>
    public Vector2 radius = new(0.3f, 0.3f);

    /// <summary>In degrees.</summary>
    public float angle = 50;
    public Vector2 center = new(0.5f, 0.5f);

    public override int Order => (int)PictureOrder.Twirl;

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (!Prepare(ref _material, "Vururodidi/Effect/TwirtEffectShader"))
            return;
        _material!.Set("_CenterRadius", new Vector4(center, radius.X, radius.Y));
        _material.Set("_Angle", float.DegreesToRadians(angle));
        Pictures.Draw(source, destination, _material);
    }
}

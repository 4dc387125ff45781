/*
 * Hands colours, gradient values and its node's forward direction to a shader and draws the
 * picture through it. Init prepares the material, and OnPicture draws nothing without it.
 * Parameters ties the public fields to named settings by getter and setter. OnPicture copies the
 * fields to the material at each call, so a change shows in the next picture drawn.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Adjusts the picture's colours, and tints it towards its top.</summary>
public sealed class TopGradualColor : PEBase
{
    private Material? _material;

    /// <summary>
    /// Green is a byte value brought into the range 0 to 1: 55 / 255 is about 0.216.
    /// </summary>
    public Color _GradualColor = new(0, 55 / 255f, 1);
    public Color _GradualBaseColor = Color.White;
    public float _fGradualStart = 2;
    public float _fGradualEnd = 1;
    public float _fGradualExp = 3;
    public Vector4 _vColorAdjustParam = new(1, 0, 3, 1);

    public override int Order => (int)PictureOrder.TopColor;

    /// <summary>
    /// The field names serve as setting names here and as shader property names in OnPicture, so
    /// renaming a field changes both.
    /// </summary>
    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Color(nameof(_GradualColor), () => _GradualColor, value => _GradualColor = value),
        PEParameter.Float(nameof(_fGradualStart), () => _fGradualStart, value => _fGradualStart = value),
        PEParameter.Float(nameof(_fGradualEnd), () => _fGradualEnd, value => _fGradualEnd = value),
        PEParameter.Float(nameof(_fGradualExp), () => _fGradualExp, value => _fGradualExp = value),
        PEParameter.Vector(nameof(_vColorAdjustParam), () => _vColorAdjustParam, value => _vColorAdjustParam = value),
        PEParameter.Color(nameof(_GradualBaseColor), () => _GradualBaseColor, value => _GradualBaseColor = value),
    ];

    protected override void Init() => Prepare(ref _material, "Vururodidi/Effect/TopGradualColor");

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (_material == null)
            return;
        // Read afresh for each picture, since the node can turn between two of them.
        _material.Set("_VecViewDirection", new Vector4(Node.Forward, 0));
        _material.Set(nameof(_GradualColor), _GradualColor);
        _material.Set(nameof(_GradualBaseColor), _GradualBaseColor);
        _material.Set(nameof(_fGradualStart), _fGradualStart);
        _material.Set(nameof(_fGradualEnd), _fGradualEnd);
        _material.Set(nameof(_fGradualExp), _fGradualExp);
        _material.Set(nameof(_vColorAdjustParam), _vColorAdjustParam);
        Pictures.Draw(source, destination, _material);
    }
}

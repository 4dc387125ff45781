/*
 * Computes occlusion into a borrowed texture, blurs it if asked, and draws the picture with it.
 * The shader's passes divide the work: 0 to 2 compute, 3 blurs, 4 applies. OnPicture first clamps
 * the public fields, then passes the camera's far plane and the settings to the material. The
 * occlusion reaches the later passes as _SSAO, and its texture goes back to the pool once it has
 * been read.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// The values are also the indices of the shader passes that compute the occlusion, so they must
/// match the shader.
/// </summary>
public enum SSAOSamples
{
    Low = 0,
    Medium = 1,
    High = 2,
}

/// <summary>Screen-space ambient occlusion: darkens corners. No scene switches it on, since the models have baked occlusion.</summary>
public sealed class SSAO : PEBase
{
    private const int BlurPass = 3, ApplyPass = 4;

    private Material? _material;

    /// <summary>The radius of the occlusion in metres.</summary>
    public float m_Radius = 0.4f;
    public SSAOSamples m_SampleCount = SSAOSamples.High;
    public float m_OcclusionIntensity = 1.5f;
    public int m_Blur = 2;

    /// <summary>The occlusion texture is smaller than the picture by this factor.</summary>
    public int m_Downsampling = 1;
    public float m_OcclusionAttenuation = 1;
    public float m_MinZ = 0.01f;

    public override int Order => (int)PictureOrder.AmbientOcclusion;

    protected override bool NeedsDepth => true;

    protected override IReadOnlyList<PEParameter> Parameters =>
    [
        PEParameter.Float("_pRadius", () => m_Radius, value => m_Radius = value),
        PEParameter.Float("_pOcclusionIntensity", () => m_OcclusionIntensity, value => m_OcclusionIntensity = value),
        PEParameter.Int("_pBlur", () => m_Blur, value => m_Blur = value),
        PEParameter.Int("_pDownsampling", () => m_Downsampling, value => m_Downsampling = value),
        PEParameter.Float("_pOcclusionAttenuation", () => m_OcclusionAttenuation, value => m_OcclusionAttenuation = value),
    ];

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        if (Node.GetComponent<Camera>() is not { } camera || !Prepare(ref _material, "Vururodidi/Effect/SSAO"))
            return;
        // Written back to the fields, so Parameters reads the clamped values too. A factor of at
        // least 1 keeps the divisions below from dividing by zero.
        m_Downsampling = Math.Clamp(m_Downsampling, 1, 6);
        m_Radius = Math.Clamp(m_Radius, 0.05f, 1);
        m_MinZ = Math.Clamp(m_MinZ, 0.00001f, 0.5f);
        m_Blur = Math.Clamp(m_Blur, 0, 4);
        // Half the height of the far plane: dividing by 360 both halves the angle and allows for
        // radians. With 60 degrees and Far 100 it is 100 * tan(30 degrees), about 57.7.
        float height = camera.Far * MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        _material!.Set("_FarCorner", new Vector4(height * camera.Aspect, height, camera.Far, 0));
        _material.Set("_Params", new Vector4(m_Radius, m_MinZ, 1 / Math.Max(m_OcclusionAttenuation, 0.001f), m_OcclusionIntensity));

        var occlusion = Pictures.Borrow(source.Width / m_Downsampling, source.Height / m_Downsampling);
        Pictures.Draw(null, occlusion, _material, (int)m_SampleCount);
        if (m_Blur > 0)
            occlusion = BlurOcclusion(occlusion, source.Width, source.Height);
        _material.Set("_SSAO", occlusion);
        Pictures.Draw(source, destination, _material, ApplyPass);
        Pictures.Return(occlusion);
    }

    /// <summary>
    /// Returns the given texture to the pool and hands back another of the given size, so the
    /// caller must go on with the result alone.
    /// </summary>
    private RenderTexture BlurOcclusion(RenderTexture occlusion, int width, int height)
    {
        // First sideways, then vertically, where the second round reads the first one's result.
        // With m_Blur 2 and a width of 1000 the first offset is 0.002.
        foreach (var offset in (ReadOnlySpan<Vector4>)[new((float)m_Blur / width, 0, 0, 0), new(0, (float)m_Blur / height, 0, 0)])
        {
            var blurred = Pictures.Borrow(width, height);
            _material!.Set("_TexelOffsetScale", offset);
            _material.Set("_SSAO", occlusion);
            Pictures.Draw(null, blurred, _material, BlurPass);
            Pictures.Return(occlusion);
            occlusion = blurred;
        }
        return occlusion;
    }
}

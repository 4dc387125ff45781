using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Tells shaders how the camera of the windows sees, so that they can place things in front of it.</summary>
public sealed class SetUICamVP2Shader : Component
{
    private const float Noticed = 0.01f;

    private float _size;

    /// <summary>Half the height that the camera sees.</summary>
    public float Size
    {
        get => _size;
        set
        {
            if (MathF.Abs(value - _size) <= Noticed)
                return;
            _size = value;
            if (Node.GetComponent<Camera>() is { } camera)
                Shader.Globals.Set("UI_CAM_MATRIX_VP", camera.View * camera.Projection);
        }
    }

    protected override void OnLateFrame()
    {
        if (Node.GetComponent<Camera>() is { } camera)
            Size = camera.OrthographicSize;
    }
}

using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Passes the view and projection of the windows' camera to the shaders.</summary>
public sealed class SetUICamVP2Shader : Component
{
    private const float MinChange = 0.01f;

    private float _size;

    /// <summary>The camera's orthographic size: half the height of its view.</summary>
    public float Size
    {
        get => _size;
        set
        {
            if (MathF.Abs(value - _size) <= MinChange)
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

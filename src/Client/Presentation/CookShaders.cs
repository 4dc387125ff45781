using Orrin.Engine;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Has the shaders compiled before the game needs them.</summary>
public class CookShaders : Component
{
    /// <summary>The shader of that name, or null and a line in the log.</summary>
    public static Shader? Find(string name) => Unbuilt.Here(Shader.Find(name));

    /// <summary>Compiles the component's shaders, one a frame, and calls back once, whether it has any or not.</summary>
    public void InitData(Action callback)
    {
        Unbuilt.Here();
        StartRoutine(CallNextFrame(callback));
    }

    private static IEnumerator<Wait?> CallNextFrame(Action callback)
    {
        yield return null;
        callback();
    }
}

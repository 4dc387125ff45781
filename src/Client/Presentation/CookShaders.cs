using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Has the shaders compiled before the game needs them.</summary>
public static class CookShaders
{
    /// <summary>The shader of that name, or null and a line in the log.</summary>
    public static Shader? Find(string name) => Unbuilt.Here(Shader.Find(name));
}

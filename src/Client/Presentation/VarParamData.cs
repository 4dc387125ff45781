/*
 * Keeps all values as Vector4 in one dictionary, so a name holds one value whichever setter wrote
 * it last, and a number sits in X with the rest zero.
 */
using System.Numerics;

namespace Orrin.Client.Presentation;

/// <summary>The settings that a scene has for one effect of the picture, by name.</summary>
public sealed class VarParamData
{
    private readonly Dictionary<string, Vector4> _values = [];

    public void Clear() => _values.Clear();

    public void SetInt(string name, int value) => SetFloat(name, value);

    public void SetFloat(string name, float value) => SetVector(name, new(value, 0, 0, 0));

    public void SetColor(string name, Color value) => SetVector(name, value.ToVector());

    public void SetVector(string name, Vector4 value) => _values[name] = value;

    /// <summary>
    /// Rounds instead of truncating, so 2.9999 gives 3; a missing name gives 0.
    /// </summary>
    public int GetInt(string name) => (int)MathF.Round(GetFloat(name));

    public float GetFloat(string name) => GetVector(name).X;

    /// <summary>
    /// A missing colour is Color.Black, not the zero vector that GetVector gives.
    /// </summary>
    public Color GetColor(string name) => _values.TryGetValue(name, out var value) ? new(value.X, value.Y, value.Z, value.W) : Color.Black;

    public Vector4 GetVector(string name) => _values.GetValueOrDefault(name);
}

/*
 * Collects named values as delayed writes, which Write then replays into a new SceneWriter in the
 * order of the With calls.
 */
using System.Numerics;
using Orrin.Client.Scene.Files;
using Orrin.Engine;

namespace Orrin.Packer.Scenes;

/// <summary>A scene's settings for one post effect, in the format of scene files.</summary>
internal sealed class EffectSettings
{
    private readonly List<Action<SceneWriter>> _values = [];

    /// <summary>
    /// A switch has no kind of its own: it is stored as the integer 1 or 0.
    /// </summary>
    public EffectSettings With(string name, bool isOn) => Add(0, name, writer => writer.Write(isOn ? 1 : 0));

    public EffectSettings With(string name, int value) => Add(0, name, writer => writer.Write(value));

    public EffectSettings With(string name, float value) => Add(1, name, writer => writer.Write(value));

    public EffectSettings With(string name, Color value) => Add(2, name, writer => writer.WriteColor4(value));

    public EffectSettings With(string name, Vector4 value) => Add(3, name, writer => writer.Write(value));

    public byte[] Write()
    {
        using var writer = new SceneWriter();
        writer.Write(true);
        // The count precedes the entries, so each stored action must write exactly one entry.
        writer.Write(_values.Count);
        _values.ForEach(value => value(writer));
        return writer.ToArray();
    }

    /// <summary>
    /// The kind tells the value's type, so it must match what write puts out: 0 integer, 1 float, 2
    /// colour, 3 vector.
    /// </summary>
    private EffectSettings Add(int kind, string name, Action<SceneWriter> write)
    {
        _values.Add(writer =>
        {
            writer.Write(kind);
            writer.Write(name);
            write(writer);
        });
        return this;
    }
}

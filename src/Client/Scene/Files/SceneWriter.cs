/*
 * Builds a scene file in memory: callers write the fields in the order in which SceneReader takes
 * them, then fetch the result with ToArray.
 */
using System.IO;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Client.Scene.Files;

/// <summary>The counterpart of <see cref="SceneReader"/>.</summary>
public sealed class SceneWriter() : BinaryWriter(new MemoryStream())
{
    public byte[] ToArray()
    {
        Flush();
        return ((MemoryStream)BaseStream).ToArray();
    }

    /// <summary>
    /// The length goes first, as ReadBlob expects, so three bytes take seven in the file.
    /// </summary>
    public void WriteBlob(byte[] bytes)
    {
        Write(bytes.Length);
        Write(bytes);
    }

    /// <summary>
    /// Stores no count, so the reader must already know how many values follow.
    /// </summary>
    public void WriteAll<T>(ReadOnlySpan<T> values) where T : unmanaged => Write(MemoryMarshal.AsBytes(values));

    public void WriteZeros(int bytes) => Write(new byte[bytes]);

    public void Write(Vector3 value)
    {
        Write(value.X);
        Write(value.Y);
        Write(value.Z);
    }

    public void Write(Vector4 value)
    {
        Write(value.X);
        Write(value.Y);
        Write(value.Z);
        Write(value.W);
    }

    /// <summary>
    /// Passing through Vector4 gives the order X, Y, Z, W that ReadQuaternion needs.
    /// </summary>
    public void Write(Quaternion value) => Write(new Vector4(value.X, value.Y, value.Z, value.W));

    /// <summary>Red, green and blue.</summary>
    public void WriteColor3(Color value) => Write(new Vector3(value.R, value.G, value.B));

    public void WriteColor4(Color value) => Write(value.ToVector());
}

using System.IO;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Client.Scene.Files;

/// <summary>
/// Reads the files of scenes. All numbers are little-endian. An optional block starts with a tag, a number that the field after the block
/// never has.
/// </summary>
public sealed class SceneReader(byte[] bytes) : BinaryReader(new MemoryStream(bytes, writable: false))
{
    public int Remaining => (int)(BaseStream.Length - BaseStream.Position);

    /// <summary>Whether a block with this tag follows. If so, the tag is consumed.</summary>
    public bool HasBlock(int tag)
    {
        if (Remaining < sizeof(int))
            return false;
        if (ReadInt32() == tag)
            return true;
        BaseStream.Position -= sizeof(int);
        return false;
    }

    /// <summary>Reads a number of entries and checks that they fit into the rest of the file.</summary>
    public int ReadCount(int entrySize)
    {
        int count = ReadInt32();
        if (count < 0 || count > Remaining / entrySize)
            throw new InvalidDataException($"{count} entries can't follow at {BaseStream.Position}");
        return count;
    }

    public byte[] ReadBlob() => ReadBytes(ReadCount(1));

    public void Skip(int bytes)
    {
        if (bytes > Remaining)
            throw new EndOfStreamException();
        BaseStream.Position += bytes;
    }

    public void ReadAll<T>(Span<T> values) where T : unmanaged => BaseStream.ReadExactly(MemoryMarshal.AsBytes(values));

    public Vector3 ReadVector3() => new(ReadSingle(), ReadSingle(), ReadSingle());

    public Vector4 ReadVector4() => new(ReadSingle(), ReadSingle(), ReadSingle(), ReadSingle());

    public Quaternion ReadQuaternion() => new(ReadSingle(), ReadSingle(), ReadSingle(), ReadSingle());

    /// <summary>Red, green and blue.</summary>
    public Color ReadColor3() => new(ReadSingle(), ReadSingle(), ReadSingle());

    public Color ReadColor4() => new(ReadSingle(), ReadSingle(), ReadSingle(), ReadSingle());
}

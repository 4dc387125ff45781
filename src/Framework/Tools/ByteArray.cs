using System.Buffers.Binary;

namespace Orrin.Framework.Tools;

/// <summary>A small packet: its length in bytes, then 32-bit integers.</summary>
public class ByteArray
{
    public const int maxDataBytes = 1024;

    private const int HeaderSize = sizeof(int);

    public byte[] m_pData { get; } = new byte[maxDataBytes];

    /// <summary>The number of bytes written.</summary>
    public int m_nCurPosi { get; private set; }

    /// <summary>Throws if the packet is full.</summary>
    public void WriteInt(int iVal)
    {
        BinaryPrimitives.WriteInt32LittleEndian(m_pData.AsSpan(m_nCurPosi), iVal);
        m_nCurPosi += sizeof(int);
    }

    /// <summary>Inserts the length at the start. False if there is no space for it.</summary>
    public bool WriteEnd()
    {
        if (m_nCurPosi > maxDataBytes - HeaderSize)
            return false;
        m_pData.AsSpan(0, m_nCurPosi).CopyTo(m_pData.AsSpan(HeaderSize));
        BinaryPrimitives.WriteInt32LittleEndian(m_pData, m_nCurPosi);
        m_nCurPosi += HeaderSize;
        return true;
    }
}

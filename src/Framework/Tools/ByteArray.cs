using System.Buffers.Binary;

namespace Orrin.Framework.Tools;

/// <summary>A small packet of 32-bit numbers behind its own length.</summary>
public class ByteArray
{
    public const int maxDataBytes = 1024;

    private const int Header = sizeof(int);

    public byte[] m_pData { get; } = new byte[maxDataBytes];

    /// <summary>How many bytes are written.</summary>
    public int m_nCurPosi { get; private set; }

    /// <summary>Raises when the packet is full.</summary>
    public void WriteInt(int iVal)
    {
        BinaryPrimitives.WriteInt32LittleEndian(m_pData.AsSpan(m_nCurPosi), iVal);
        m_nCurPosi += sizeof(int);
    }

    /// <summary>Puts the length in front. False when there is no room left for it.</summary>
    public bool WriteEnd()
    {
        if (m_nCurPosi > maxDataBytes - Header)
            return false;
        m_pData.AsSpan(0, m_nCurPosi).CopyTo(m_pData.AsSpan(Header));
        BinaryPrimitives.WriteInt32LittleEndian(m_pData, m_nCurPosi);
        m_nCurPosi += Header;
        return true;
    }
}

namespace Orrin.Framework.Values;

/// <summary>The bytes of a message, and the position at which the next one is read or written.</summary>
public abstract class Archive
{
    protected byte[] m_pData = [];
    protected int m_nLength;
    protected int m_nCurPosi;

    public byte[] GetData() => m_pData;

    /// <summary>The position of the next byte.</summary>
    public int GetOffset() => m_nCurPosi;

    /// <summary>The end of the message to read, or of the buffer to write into.</summary>
    public int GetLength() => m_nLength;

    public bool Seek(int position)
    {
        if (position < 0 || position > m_nLength)
            return false;
        m_nCurPosi = position;
        return true;
    }

    public void IncPosi(int length)
    {
        m_nCurPosi += length;
        if (m_nCurPosi > m_nLength)
            throw new InvalidOperationException($"position {m_nCurPosi} lies past the end {m_nLength}");
    }

    protected void SetBuffer(byte[] buffer, int offset, int end)
    {
        m_pData = buffer;
        m_nLength = end;
        m_nCurPosi = offset;
    }
}

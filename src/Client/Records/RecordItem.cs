using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>
/// The row that an item reads its values from. Missing columns have the default value: 0 or an empty text, unless the caller passes another
/// one. Once the row has been removed, all columns are missing.
/// </summary>
public readonly record struct RecordItem(ValueList? m_pValues)
{
    public bool IsValid() => m_pValues?.GetCount() > 0;

    public int Int(int column, int defaultValue = 0) => ValueListHelper.GetInt32(m_pValues, column, defaultValue);

    public long Long(int column) => ValueListHelper.GetInt64(m_pValues, column);

    public float Float(int column, float defaultValue = 0) => ValueListHelper.GetFloat(m_pValues, column, defaultValue);

    public double Double(int column) => ValueListHelper.GetDouble(m_pValues, column);

    /// <summary>Reads a string or a wide string.</summary>
    public string Text(int column) => ValueListHelper.GetString(m_pValues, column);

    /// <summary>Changes only the local value. Neither the server nor any listener is notified.</summary>
    public void Set(int column, int value) => ValueListHelper.SetInt32(m_pValues, column, value);
}

/// <summary>An item that reads its values from the row.</summary>
public interface IRecordItem
{
    RecordItem Values { get; set; }
}

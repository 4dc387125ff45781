using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>The mirror of one record table of the role.</summary>
public interface IRecordView : IRecordListener
{
    string TableName { get; }

    /// <summary>The rows that count, each with its key as text.</summary>
    IEnumerable<(string Key, ValueList Row)> Rows { get; }
}

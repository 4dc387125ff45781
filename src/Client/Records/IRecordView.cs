using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>Mirrors a record table of the role.</summary>
public interface IRecordView : IRecordListener
{
    string TableName { get; }

    /// <summary>The number of rows, without those that were skipped.</summary>
    int Count { get; }

    /// <summary>The rows, without those that were skipped, each with the item that was made from it.</summary>
    IEnumerable<(ValueList Row, object Item)> Items { get; }
}

using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>The mirror of one record table of the role.</summary>
public interface IRecordView : IRecordListener
{
    string TableName { get; }

    /// <summary>How many rows count.</summary>
    int Count { get; }

    /// <summary>The rows that count, each with what the view has made of it.</summary>
    IEnumerable<(ValueList Row, object Item)> Items { get; }
}

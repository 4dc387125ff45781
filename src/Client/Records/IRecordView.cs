namespace Orrin.Client.Records;

/// <summary>The mirror of one record table of the role.</summary>
public interface IRecordView : IRecordListener, IMirror
{
    string TableName { get; }
}

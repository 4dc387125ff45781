using Orrin.Data.Protocol;

namespace Orrin.Client.Records;

/// <summary>The player's marks.</summary>
public sealed class MarkDataView() : DataViewListener(DataViewRecordNameDefine.MarkViewID);

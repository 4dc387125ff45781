using Orrin.Data.Protocol;

namespace Orrin.Client.Records;

/// <summary>The buffs on the player.</summary>
public sealed class BufferDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_BUFFER);

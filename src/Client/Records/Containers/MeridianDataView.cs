using Orrin.Data.Protocol;

namespace Orrin.Client.Records;

/// <summary>The stones in the player's meridians.</summary>
public sealed class MeridianDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_MERIDIAN_BOX);

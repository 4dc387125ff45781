using Orrin.Client.Records;
using Orrin.Data.Protocol;

namespace Orrin.Client.Features.Partners;

/// <summary>The player's partners.</summary>
public sealed class PartnerDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_PARTNER);

using Orrin.Client.Records;
using Orrin.Data.Protocol;

namespace Orrin.Client.Features.Character;

/// <summary>Where things wait that didn't fit into the bag.</summary>
public sealed class TempPackageDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX);

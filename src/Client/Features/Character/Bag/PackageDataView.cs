using Orrin.Client.Records;
using Orrin.Data.Protocol;

namespace Orrin.Client.Features.Character;

/// <summary>The player's bag.</summary>
public sealed class PackageDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_ITEM_BOX);

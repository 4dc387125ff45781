using Orrin.Client.Records;
using Orrin.Data.Protocol;

namespace Orrin.Client.Features.Partners;

/// <summary>The player's partners.</summary>
public sealed partial class PartnerDataView() : DataViewListener(DataViewRecordNameDefine.VIEWPORT_PARTNER)
{
    /// <summary>Each partner by its id.</summary>
    public readonly OrderedDictionary<string, PartnerDataViewObjectItem> dicPartnerDataViewObject = [];
}

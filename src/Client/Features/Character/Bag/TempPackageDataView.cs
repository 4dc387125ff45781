using System.Linq;
using Orrin.Client.Tables;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Tools;

namespace Orrin.Client.Features.Character;

/// <summary>Where things wait that didn't fit into the bag.</summary>
public sealed class TempPackageDataView() : BagView(DataViewRecordNameDefine.VIEWPORT_ITEM_TEMPBOX)
{
    /// <summary>Whether both bags together have room for so many items.</summary>
    public bool isExistFreeItems(int num_free)
    {
        int most = TemplateManager.GetTemplateData<TempBagData>()?.GetAll().FirstOrDefault()?.numMax ?? 0;
        return Instance.Get<PackageDataView>()!.FreePackBoxCount + most - mPackItems.Count >= num_free;
    }
}

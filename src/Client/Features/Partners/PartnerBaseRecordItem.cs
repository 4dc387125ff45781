using Orrin.Client.Records;

namespace Orrin.Client.Features.Partners;

/// <summary>A row that names a partner.</summary>
public class PartnerBaseRecordItem : IRecordItem
{
    public RecordItem Values { get; set; }

    public virtual string id => Values.Text(0);

    public PartnerMainTpl? GetTpl() => TemplateManager.GetTemplateData<PartnerMainData>()?.Find(id);

    /// <summary>The partner itself; null when the player doesn't have it.</summary>
    public PartnerDataViewObjectItem? GetPartnerVo() => Instance.Get<PartnerDataView>()!.dicPartnerDataViewObject.GetValueOrDefault(id);
}
